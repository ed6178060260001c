import { useId } from 'react';
import { Band } from '../../ui/Band';
import { Button } from '../../ui/Button';
import { TrashIcon } from '../../ui/icons';
import { useText } from '../../ui/use-text';
import { customerRemovalMode } from '../editing/delete-customer';
import type { CustomerDetailViewModel } from './model/customer-detail-model';
import { translateSheetText } from './sheets/sheet-texts';

interface CustomerDeleteSectionProps {
  model: CustomerDetailViewModel;
  onDelete: () => void;
}

export function CustomerDeleteSection({ model, onDelete }: CustomerDeleteSectionProps) {
  const t = useText(translateSheetText);
  const reasonId = useId();
  const { isHidden, hasOpenBalance, hasHistory, draftsCount } = model;
  const mode = customerRemovalMode(hasHistory) === 'soft-delete' ? 'soft' : 'hard';
  const state = isHidden ? 'hidden' : hasOpenBalance ? 'openBalance' : mode;
  return (
    <Band title={t('customers.sheet.delete.sectionTitle')} padded>
      <p id={reasonId} className="text-small text-ink-muted">
        {t(`customers.sheet.delete.${state}Section`)}
      </p>
      {!isHidden && (
        <Button
          look="secondary"
          compact
          isDanger
          className="mt-3"
          icon={<TrashIcon className="size-5" />}
          disabled={hasOpenBalance}
          aria-describedby={reasonId}
          onClick={onDelete}
        >
          {t(`customers.sheet.delete.${mode}Action`)}
        </Button>
      )}
      {draftsCount > 0 && !hasOpenBalance && (
        <p className="mt-2 text-small text-ink-muted">{t('customers.sheet.delete.draftsShort')}</p>
      )}
    </Band>
  );
}
