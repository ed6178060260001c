import { lineDisplayLabel } from '../../domain/records/names';
import type { SaleDraftLine } from '../../domain/records/sale-drafts';
import { ConfirmSheet } from '../../ui/ConfirmSheet';
import { useText } from '../../ui/use-text';
import { translateSalesText } from '../texts/sales-texts';

export interface RemoveLineDialogProps {
  line: Pick<SaleDraftLine, 'itemLabel' | 'colorNote'>;
  isConfirming?: boolean;
  hasError?: boolean;
  onCancel: () => void;
  onConfirm: () => void;
}

export function RemoveLineDialog({
  line,
  isConfirming = false,
  hasError = false,
  onCancel,
  onConfirm,
}: RemoveLineDialogProps) {
  const t = useText(translateSalesText);
  const item = lineDisplayLabel(line);
  return (
    <ConfirmSheet
      title={t('sales.new.removeLine.title')}
      description={t('sales.new.removeLine.description', { item })}
      instruction={t('sales.new.removeLine.instruction')}
      confirmLabel={t(`sales.new.removeLine.action.${hasError ? 'retry' : 'confirm'}`)}
      isConfirming={isConfirming}
      confirmingLabel={t('sales.new.removeLine.action.removing')}
      error={hasError && !isConfirming && t('sales.new.removeLine.error.failed', { item })}
      onCancel={onCancel}
      onConfirm={onConfirm}
    />
  );
}
