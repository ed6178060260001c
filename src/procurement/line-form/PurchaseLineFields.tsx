// What is typed about one ordered line, the same for a new order and for a stored one.
import { procurementTextLimits } from '../../domain/records/limits';
import type { SupplierCurrency } from '../../domain/records/procurement';
import { Columns } from '../../ui/Columns';
import { Field } from '../../ui/Field';
import { NumberField } from '../../ui/NumberField';
import { useText } from '../../ui/use-text';
import { NoteField } from '../ui/NoteField';
import { CatalogLinkField } from './CatalogLinkField';
import { type PurchaseLineForm, unlinkDraftLine } from './purchase-line-form';
import { translatePurchaseLineText } from './purchase-line-texts';

interface LineFieldsProps<Line extends PurchaseLineForm> {
  line: Line;
  /** What history hangs on stays as it was ordered; the note can still be written. */
  isLocked?: boolean;
  onChange: (line: Line) => void;
}

interface PurchaseLineFieldsProps<Line extends PurchaseLineForm> extends LineFieldsProps<Line> {
  currency: SupplierCurrency;
  onPickProduct: () => void;
}

export function PurchaseLineFields<Line extends PurchaseLineForm>({
  line,
  isLocked = false,
  currency,
  onChange,
  onPickProduct,
}: PurchaseLineFieldsProps<Line>) {
  const t = useText(translatePurchaseLineText);
  const common = { disabled: isLocked, autoComplete: 'off' };
  return (
    <>
      <CatalogLinkField
        label={t('mobilePurchaseDetail.edit.fromCatalog')}
        text={line.productSearchText}
        placeholder={t('mobilePurchaseDetail.edit.findProduct')}
        disabled={isLocked}
        onPick={onPickProduct}
      />
      <Field
        {...common}
        required
        label={t('mobilePurchaseDetail.edit.name')}
        maxLength={procurementTextLimits.productModelName}
        hasCounter={!isLocked}
        value={line.modelName}
        onText={(modelName) => onChange(unlinkDraftLine(line, { modelName }))}
      />
      <Field
        {...common}
        label={t('mobilePurchaseDetail.edit.category')}
        maxLength={procurementTextLimits.category}
        hasCounter={!isLocked}
        value={line.category}
        onText={(category) => onChange(unlinkDraftLine(line, { category }))}
      />
      <Columns>
        <NumberField
          {...common}
          required
          kind="positiveWhole"
          label={t('mobilePurchaseDetail.edit.packSize')}
          value={line.piecesPerPack}
          onText={(piecesPerPack) => onChange({ ...line, piecesPerPack })}
        />
        <NumberField
          {...common}
          required
          kind="positiveWhole"
          label={t('mobilePurchaseDetail.edit.ordered')}
          value={line.orderedQuantityPieces}
          onText={(orderedQuantityPieces) => onChange({ ...line, orderedQuantityPieces })}
        />
      </Columns>
      <NumberField
        {...common}
        required
        kind="decimal"
        label={t('mobilePurchaseDetail.edit.price', { currency })}
        value={line.orderedUnitPriceLocal}
        onText={(orderedUnitPriceLocal) => onChange({ ...line, orderedUnitPriceLocal })}
      />
    </>
  );
}

export function PurchaseLineDetailFields<Line extends PurchaseLineForm>({
  line,
  isLocked = false,
  onChange,
}: LineFieldsProps<Line>) {
  const t = useText(translatePurchaseLineText);
  return (
    <>
      <Field
        disabled={isLocked}
        autoComplete="off"
        label={t('mobilePurchaseDetail.edit.color')}
        maxLength={procurementTextLimits.color}
        hasCounter={!isLocked}
        value={line.color}
        onText={(color) => onChange({ ...line, color })}
      />
      <Field
        disabled={isLocked}
        autoComplete="off"
        label={t('mobilePurchaseDetail.edit.sizeRange')}
        maxLength={procurementTextLimits.sizeRangeText}
        hasCounter={!isLocked}
        value={line.sizeRangeText}
        onText={(sizeRangeText) => onChange({ ...line, sizeRangeText })}
      />
      <NoteField value={line.note} onText={(note) => onChange({ ...line, note })} />
    </>
  );
}
