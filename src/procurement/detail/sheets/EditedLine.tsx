import { memo } from 'react';
import type { SupplierCurrency } from '../../../domain/records/procurement';
import { Badge } from '../../../ui/Badge';
import { Band } from '../../../ui/Band';
import { Button } from '../../../ui/Button';
import { useText } from '../../../ui/use-text';
import { PurchaseLineDetailFields, PurchaseLineFields } from '../../line-form/PurchaseLineFields';
import { translatePurchaseDetailText } from '../model/purchase-detail-texts';
import type { PurchaseEditDraftLine } from './purchase-edit';

export interface EditedLineActions {
  change: (line: PurchaseEditDraftLine) => void;
  remove: (lineId: string) => void;
  pickProduct: (line: PurchaseEditDraftLine) => void;
}

interface EditedLineProps {
  line: PurchaseEditDraftLine;
  /** Its place in the form, from 1. */
  number: number;
  currency: SupplierCurrency;
  canRemove: boolean;
  actions: EditedLineActions;
}

export const EditedLine = memo(function EditedLine({
  line,
  number,
  currency,
  canRemove,
  actions,
}: EditedLineProps) {
  const t = useText(translatePurchaseDetailText);
  const isLocked = line.lock !== null;
  return (
    <Band
      headingLevel={3}
      title={t('mobilePurchaseDetail.edit.line', { number: String(number) })}
      action={
        line.lock !== null ? (
          <Badge small tone="warning" className="my-2.5">
            {t(`mobilePurchaseDetail.lock.${line.lock}`)}
          </Badge>
        ) : (
          canRemove && (
            <Button look="text" isDanger onClick={() => actions.remove(line.id)}>
              {t('mobilePurchaseDetail.edit.deleteLine')}
            </Button>
          )
        )
      }
    >
      <div className="grid gap-3 px-4 pb-4">
        <PurchaseLineFields
          line={line}
          isLocked={isLocked}
          currency={currency}
          onChange={actions.change}
          onPickProduct={() => actions.pickProduct(line)}
        />
        <PurchaseLineDetailFields line={line} isLocked={isLocked} onChange={actions.change} />
      </div>
    </Band>
  );
});
