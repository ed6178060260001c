import { useState } from 'react';
import { updateProduct } from '../../../catalog/editing/save-product';
import { ColorEntry } from '../../../catalog/new-product/ColorEntry';
import type { ProductDetailSummary } from '../../../catalog/summary/product-detail-summary';
import { variantDifference } from '../../../catalog/variant-labels';
import { getCurrencyLabel } from '../../../domain/format/money';
import { productTextLimits } from '../../../domain/records/limits';
import { pieceUnits } from '../../../domain/text/unit-forms';
import { Band } from '../../../ui/Band';
import { Chip } from '../../../ui/Choice';
import { Field, TextAreaField } from '../../../ui/Field';
import { FormSheet } from '../../../ui/FormSheet';
import { useLocale } from '../../../ui/LocaleProvider';
import { NumberField } from '../../../ui/NumberField';
import { type RecordForm, useRecordForm } from '../../../ui/use-record-form';
import { useSheetSubmit } from '../../../ui/use-sheet-submit';
import { useText } from '../../../ui/use-text';
import { translateProductDetailText } from '../model/detail-texts';
import {
  findNumberProblem,
  type ProductForm,
  productFormOf,
  productInputOfForm,
  withPendingColor,
} from './product-form';

interface EditProductSheetProps {
  summary: ProductDetailSummary;
  onClose: () => void;
}

export function EditProductSheet({ summary, onClose }: EditProductSheetProps) {
  const { locale } = useLocale();
  const t = useText(translateProductDetailText);
  const form = useRecordForm(() => productFormOf(summary));
  const { fields, opened, change } = form;
  const submit = useSheetSubmit({
    save: () =>
      updateProduct(summary.product.id, {
        ...productInputOfForm(fields),
        opened: productInputOfForm(opened),
      }),
    refusal: findNumberProblem(fields, locale),
    failureText: t('mobileProductDetail.edit.failure'),
    onSaved: onClose,
  });
  return (
    <FormSheet
      fullScreen
      title={t('mobileProductDetail.edit.title')}
      description={t('mobileProductDetail.edit.description')}
      submit={submit}
      submitLabel={t('mobileProductDetail.actions.save')}
      onClose={onClose}
    >
      <fieldset disabled={submit.isPending} className="contents">
        <Band className="px-4 pb-3">
          <Field
            required
            autoComplete="off"
            label={t('mobileProductDetail.edit.model')}
            maxLength={productTextLimits.modelName}
            value={fields.modelName}
            onText={(modelName) => change({ modelName })}
          />
          <Field
            className="-mt-1"
            autoComplete="off"
            label={t('mobileProductDetail.edit.category')}
            maxLength={productTextLimits.category}
            value={fields.category}
            onText={(category) => change({ category })}
          />
        </Band>
        <ColorsBand form={form} />
        <NumbersBand form={form} hasOneSize={variantDifference(summary.variantRows) !== 'size'} />
        <Band className="px-4 pt-3 pb-2">
          <TextAreaField
            label={t('mobileProductDetail.edit.note')}
            maxLength={productTextLimits.notes}
            value={fields.notes}
            onText={(notes) => change({ notes })}
          />
        </Band>
      </fieldset>
    </FormSheet>
  );
}

function ColorsBand({ form: { fields, change } }: { form: RecordForm<ProductForm> }) {
  const t = useText(translateProductDetailText);
  const [isRefused, setRefused] = useState(false);
  const { colors, pendingColor } = fields;

  function addColor() {
    if (pendingColor.trim() === '') return;
    const extended = withPendingColor(fields);
    const isNew = extended.length > colors.length;
    setRefused(!isNew);
    if (isNew) change({ colors: extended, pendingColor: '' });
  }

  return (
    <Band className="px-4 pt-3 pb-2">
      <ColorEntry
        label={t('mobileProductDetail.edit.color')}
        placeholder={t('mobileProductDetail.edit.colorPlaceholder')}
        addLabel={t('mobileProductDetail.edit.addColor')}
        error={isRefused && t('mobileProductDetail.edit.duplicateColor')}
        value={pendingColor}
        onText={(text) => {
          setRefused(false);
          change({ pendingColor: text });
        }}
        onAdd={addColor}
      />
      {colors.length === 0 && (
        <p className="pb-1 text-small text-ink-muted">{t('mobileProductDetail.edit.colorsEmpty')}</p>
      )}
      <div className="flex flex-wrap gap-2 pb-2">
        {colors.map((color) => (
          <Chip
            key={color}
            removable
            aria-label={t('mobileProductDetail.edit.removeColor', { color })}
            onClick={() => {
              setRefused(false);
              change({ colors: colors.filter((other) => other !== color) });
            }}
          >
            {color}
          </Chip>
        ))}
      </div>
    </Band>
  );
}

function NumbersBand({
  form: { fields, change },
  hasOneSize,
}: {
  form: RecordForm<ProductForm>;
  /** A common one would make a single heap of goods that are told apart by their sizes, put away or not. */
  hasOneSize: boolean;
}) {
  const { locale } = useLocale();
  const t = useText(translateProductDetailText);
  const amountField = { labelAt: 'side', required: true, enterKeyHint: undefined } as const;
  const currency = getCurrencyLabel(locale);
  return (
    <Band className="px-4 pt-3 pb-4">
      {hasOneSize && (
        <Field
          autoComplete="off"
          label={t('mobileProductDetail.edit.size')}
          maxLength={productTextLimits.sizeRangeText}
          value={fields.sizeRangeText}
          onText={(sizeRangeText) => change({ sizeRangeText })}
        />
      )}
      <div className="mt-1 grid gap-2">
        <NumberField
          {...amountField}
          required={false}
          kind="positiveWhole"
          label={t('mobileProductDetail.edit.pack')}
          note={t('mobileProductDetail.edit.packHint')}
          placeholder={t('mobileProductDetail.edit.packPlaceholder')}
          inputClassName="placeholder:text-small"
          unit={pieceUnits[locale]}
          value={fields.piecesPerPack}
          onText={(piecesPerPack) => change({ piecesPerPack })}
        />
        <NumberField
          {...amountField}
          label={t('mobileProductDetail.edit.cost')}
          note={t('mobileProductDetail.edit.costHint')}
          unit={currency}
          value={fields.defaultUnitCost}
          onText={(defaultUnitCost) => change({ defaultUnitCost })}
        />
        <NumberField
          {...amountField}
          label={t('mobileProductDetail.edit.wholesale')}
          unit={currency}
          value={fields.defaultWholesalePrice}
          onText={(defaultWholesalePrice) => change({ defaultWholesalePrice })}
        />
        <NumberField
          {...amountField}
          label={t('mobileProductDetail.edit.retail')}
          unit={currency}
          value={fields.defaultRetailPrice}
          onText={(defaultRetailPrice) => change({ defaultRetailPrice })}
        />
      </div>
    </Band>
  );
}
