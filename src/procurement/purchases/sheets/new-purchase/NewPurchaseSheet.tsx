// An order as it is dictated on the phone: from whom, and line by line what.
import { memo, useState } from 'react';
import { ProductCatalogPickerSheet } from '../../../../catalog/product-picker/ProductCatalogPickerSheet';
import type { PurchaseMode, SupplierCurrency } from '../../../../domain/records/procurement';
import { Band } from '../../../../ui/Band';
import { Button } from '../../../../ui/Button';
import { Fold } from '../../../../ui/Fold';
import { FormSheet } from '../../../../ui/FormSheet';
import { PlusIcon } from '../../../../ui/icons';
import { useLocale } from '../../../../ui/LocaleProvider';
import { SelectField } from '../../../../ui/SelectField';
import { useText } from '../../../../ui/use-text';
import { PurchaseLineDetailFields, PurchaseLineFields } from '../../../line-form/PurchaseLineFields';
import { linkDraftLine, type PurchaseLineForm } from '../../../line-form/purchase-line-form';
import { translatePurchaseLineText } from '../../../line-form/purchase-line-texts';
import { useCatalogProductOptions } from '../../../line-form/use-catalog-product-options';
import { SupplierSheet } from '../../../supplier/SupplierSheet';
import { BookedDayField } from '../../../ui/BookedDayField';
import { purchaseModeLabel } from '../../../ui/labels';
import { NoteField } from '../../../ui/NoteField';
import { newPurchaseFormName, purchaseFormSummary } from './new-purchase-form';
import { translateNewPurchaseText } from './new-purchase-texts';
import { type NewPurchaseOptions, type NewPurchaseState, useNewPurchase } from './use-new-purchase';

interface ProductPicker {
  line: PurchaseLineForm;
  query: string;
}

export function NewPurchaseSheet(options: NewPurchaseOptions) {
  const { locale } = useLocale();
  const t = useText(translateNewPurchaseText);
  const order = useNewPurchase(options);
  const productOptions = useCatalogProductOptions();
  const [isAddingSupplier, setAddingSupplier] = useState(false);
  const [picker, setPicker] = useState<ProductPicker | null>(null);
  return (
    <>
      <FormSheet
        fullScreen
        title={t('mobileProcurement.purchase.newTitle')}
        description={t('mobileProcurement.purchase.newDescription')}
        submit={order.submit}
        onClose={options.onClose}
        onCancel={order.cancel}
        formName={newPurchaseFormName}
      >
        <OrderHead order={order} onAddSupplier={() => setAddingSupplier(true)} />
        <Band
          title={t('mobileProcurement.purchase.lines')}
          note={purchaseFormSummary(order.purchase, locale)}
          className="border-b! border-b-line!"
        />
        {order.purchase.lines.map((line, index) => (
          <OrderLine
            key={line.id}
            line={line}
            number={index + 1}
            currency={order.supplier?.currency ?? 'CNY'}
            canRemove={order.purchase.lines.length > 1}
            onChange={order.changeLine}
            onRemove={order.removeLine}
            onPickProduct={setPicker}
          />
        ))}
        <Band padded>
          <Button
            look="secondary"
            icon={<PlusIcon className="size-5" />}
            onClick={order.addLine}
            className="w-full"
          >
            {t('mobileProcurement.purchase.addLine')}
          </Button>
        </Band>
        <OrderExtras order={order} />
      </FormSheet>
      {isAddingSupplier && (
        <SupplierSheet
          supplier={null}
          guard={options.guard}
          onSaved={(supplierId) => order.change({ supplierId })}
          onClose={() => setAddingSupplier(false)}
        />
      )}
      {picker && (
        <ProductCatalogPickerSheet
          query={picker.query}
          options={productOptions}
          onQueryChange={(query) => setPicker({ ...picker, query })}
          onSelect={(option) => {
            order.changeLine(linkDraftLine(picker.line, option));
            setPicker(null);
          }}
          onClose={() => setPicker(null)}
        />
      )}
    </>
  );
}

interface OrderPartProps {
  order: NewPurchaseState;
}

function OrderHead({ order, onAddSupplier }: OrderPartProps & { onAddSupplier: () => void }) {
  const t = useText(translateNewPurchaseText);
  return (
    <Band padded className="[&>div]:pt-0">
      <div className="grid gap-3">
        <SelectField
          required
          label={t('mobileProcurement.purchase.supplier')}
          placeholder={t('mobileProcurement.purchase.selectSupplier')}
          options={order.suppliers.map(({ id, name }) => ({ value: id, label: name }))}
          value={order.supplier?.id ?? null}
          onChange={(supplierId) => order.change({ supplierId })}
        />
        {order.suppliers.length === 0 && (
          <p className="text-small text-ink-muted">{t('mobileProcurement.purchase.createSupplierHint')}</p>
        )}
        <Button
          look="text"
          icon={<PlusIcon className="size-5" />}
          onClick={onAddSupplier}
          className="-my-1 justify-self-start"
        >
          {t('mobileProcurement.purchase.addSupplier')}
        </Button>
        <BookedDayField
          required
          label={t('mobileProcurement.purchase.orderDate')}
          value={order.orderedDayKey}
          onChange={(orderedDayKey) => order.change({ orderedDayKey })}
        />
      </div>
    </Band>
  );
}

interface OrderLineProps {
  line: PurchaseLineForm;
  number: number;
  currency: SupplierCurrency;
  canRemove: boolean;
  onChange: (line: PurchaseLineForm) => void;
  onRemove: (lineId: string) => void;
  onPickProduct: (picker: ProductPicker) => void;
}

const OrderLine = memo(function OrderLine({
  line,
  number,
  currency,
  canRemove,
  onChange,
  onRemove,
  onPickProduct,
}: OrderLineProps) {
  const t = useText(translateNewPurchaseText);
  const tLine = useText(translatePurchaseLineText);
  const details = [line.color, line.sizeRangeText, line.note].filter(Boolean).join(' · ');
  return (
    <Band
      headingLevel={3}
      title={tLine('mobilePurchaseDetail.edit.line', { number })}
      action={
        canRemove && (
          <Button look="text" onClick={() => onRemove(line.id)}>
            {t('mobileProcurement.action.delete')}
          </Button>
        )
      }
    >
      <div className="grid gap-3 px-4 pb-4">
        <PurchaseLineFields
          line={line}
          currency={currency}
          onChange={onChange}
          onPickProduct={() => onPickProduct({ line, query: line.modelName })}
        />
      </div>
      <Fold
        title={t('mobileProcurement.purchase.extraCharacteristics')}
        summary={details || t('mobileProcurement.purchase.extraSummary')}
      >
        <div className="grid gap-3 px-4 pt-1 pb-4">
          <PurchaseLineDetailFields line={line} onChange={onChange} />
        </div>
      </Fold>
    </Band>
  );
});

const modes: readonly PurchaseMode[] = ['operational', 'historical'];

function OrderExtras({ order: { purchase, change } }: OrderPartProps) {
  const { locale } = useLocale();
  const t = useText(translateNewPurchaseText);
  const summary = [purchaseModeLabel(purchase.mode, locale), purchase.note].filter(Boolean).join(' · ');
  return (
    <Band>
      <Fold title={t('mobileProcurement.purchase.extra')} summary={summary}>
        <div className="grid gap-3 px-4 pt-1 pb-4">
          <SelectField
            label={t('mobileProcurement.field.mode')}
            options={modes.map((value) => ({ value, label: purchaseModeLabel(value, locale) }))}
            value={purchase.mode}
            onChange={(mode) => change({ mode })}
          />
          <NoteField
            placeholder={t('mobileProcurement.field.optional')}
            value={purchase.note}
            onText={(note) => change({ note })}
          />
        </div>
      </Fold>
    </Band>
  );
}
