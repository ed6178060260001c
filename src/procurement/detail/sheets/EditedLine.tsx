import { memo } from 'react';
import type { SupplierCurrency } from '../../../domain/records/procurement';
import { Alert } from '../../../ui/Alert';
import { Badge } from '../../../ui/Badge';
import { Band } from '../../../ui/Band';
import { Button } from '../../../ui/Button';
import { useText } from '../../../ui/use-text';
import { PurchaseLineDetailFields, PurchaseLineFields } from '../../line-form/PurchaseLineFields';
import type { LineLock } from '../../rules/purchase-locks';
import { translatePurchaseDetailText } from '../model/purchase-detail-texts';
import type { PurchaseEditDraftLine } from './purchase-edit';
import { RefusedChanges } from './RefusedChanges';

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
        {line.lock && <RefusedLineChanges line={line} lock={line.lock} />}
        {line.isGone && (
          <Alert tone="warning" role="note">
            {t('mobilePurchaseDetail.edit.lineGone')}
          </Alert>
        )}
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

const orderedFields = [
  ['modelName', 'name'],
  ['category', 'category'],
  ['color', 'color'],
  ['sizeRangeText', 'sizeRange'],
  ['piecesPerPack', 'packSize'],
  ['orderedQuantityPieces', 'ordered'],
  ['orderedUnitPriceLocal', 'price'],
] as const;

function RefusedLineChanges({ line, lock }: { line: PurchaseEditDraftLine; lock: LineLock }) {
  const t = useText(translatePurchaseDetailText);
  const { typed } = line;
  const changes = typed
    ? orderedFields
        .filter(([name]) => typed[name] !== line[name])
        .map(([name, labelKey]) => {
          const label = t(`mobilePurchaseDetail.edit.${labelKey}`, { currency: '' });
          // Without the star of the field, and without the currency: that may have been another supplier's.
          return `${label.replace(/ (\*|\(\))$/, '')}: ${typed[name] || '—'}`;
        })
    : [t('mobilePurchaseDetail.edit.lineRemoval')];
  return <RefusedChanges changes={changes}>{t(`mobilePurchaseDetail.edit.instead.${lock}`)}</RefusedChanges>;
}
