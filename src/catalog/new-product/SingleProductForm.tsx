import type { RefObject } from 'react';
import { getCurrencyLabel } from '../../domain/format/money';
import { productTextLimits } from '../../domain/records/limits';
import { pieceUnits } from '../../domain/text/unit-forms';
import { AmountRow } from '../../ui/AmountRow';
import { Band } from '../../ui/Band';
import { Chip, Choice } from '../../ui/Choice';
import { ColorDot } from '../../ui/ColorDot';
import { Field } from '../../ui/Field';
import { IconButton } from '../../ui/IconButton';
import { CloseIcon } from '../../ui/icons';
import { useLocale } from '../../ui/LocaleProvider';
import { Money } from '../../ui/Money';
import { NumberField } from '../../ui/NumberField';
import { useText } from '../../ui/use-text';
import { colorSwatchFor } from '../color-swatch';
import { ColorEntry } from './ColorEntry';
import { translateNewProductText } from './new-product-texts';
import { StockPlaceField } from './StockPlaceField';
import { colorStockTotal } from './single-product';
import type { StockEntryPlaces } from './stock-entry-location';
import type { SingleProduct } from './use-single-product';

interface SingleProductFormProps {
  single: SingleProduct;
  places: StockEntryPlaces;
  nameRef: RefObject<HTMLInputElement | null>;
}

export function SingleProductForm({ single, places, nameRef }: SingleProductFormProps) {
  const t = useText(translateNewProductText);
  const { locale } = useLocale();
  const { form, change } = single;
  const pieces = pieceUnits[locale];
  const currency = getCurrencyLabel(locale);
  return (
    <>
      <Band className="px-4 pb-3">
        <Field
          ref={nameRef}
          name="modelName"
          required
          autoComplete="off"
          label={t('mobileProducts.create.field.modelName')}
          placeholder={t('mobileProducts.create.field.modelName.placeholder')}
          maxLength={productTextLimits.modelName}
          value={form.modelName}
          onText={(modelName) => change({ modelName })}
        />
        <Field
          className="-mt-1"
          autoComplete="off"
          label={t('mobileProducts.create.field.category')}
          placeholder={t('mobileProducts.create.field.category.placeholder')}
          maxLength={productTextLimits.category}
          value={form.category}
          onText={(category) => change({ category })}
        />
      </Band>
      <ColorsBand single={single} />
      <Band className="px-4 pt-3 pb-4">
        <Field
          autoComplete="off"
          label={t('mobileProducts.create.field.sizeRange')}
          placeholder="48-52"
          maxLength={productTextLimits.sizeRangeText}
          value={form.sizeRangeText}
          onText={(sizeRangeText) => change({ sizeRangeText })}
        />
        <div className="mt-1 grid gap-2">
          <NumberField
            {...numberField}
            name="piecesPerPack"
            kind="positiveWhole"
            label={t('mobileProducts.create.field.piecesPerPack')}
            placeholder={t('mobileProducts.create.field.piecesPerPack.placeholder')}
            inputClassName="placeholder:text-small"
            unit={pieces}
            value={form.piecesPerPack}
            onText={(piecesPerPack) => change({ piecesPerPack })}
          />
          <NumberField
            {...numberField}
            name="defaultUnitCost"
            label={t('mobileProducts.create.field.unitCost')}
            note={t('mobileProducts.create.field.unitCostHint')}
            unit={currency}
            value={form.defaultUnitCost}
            onText={(defaultUnitCost) => change({ defaultUnitCost })}
          />
          <NumberField
            {...numberField}
            name="defaultWholesalePrice"
            label={t('mobileProducts.create.field.wholesalePrice')}
            unit={currency}
            value={form.defaultWholesalePrice}
            onText={(defaultWholesalePrice) => change({ defaultWholesalePrice })}
          />
          <NumberField
            {...numberField}
            name="defaultRetailPrice"
            label={t('mobileProducts.create.field.retailPrice')}
            unit={currency}
            value={form.defaultRetailPrice}
            onText={(defaultRetailPrice) => change({ defaultRetailPrice })}
          />
        </div>
      </Band>
      <Band className="px-4 pt-3">
        {form.colorStockMode === 'by-color' ? (
          <AmountRow label={t('mobileProducts.create.field.initialStock')} strong>
            <Money size="heading">
              {t('mobileProducts.create.field.piecesShort', { count: colorStockTotal(form.colors) ?? '—' })}
            </Money>
          </AmountRow>
        ) : (
          <NumberField
            {...numberField}
            name="initialQuantity"
            label={t('mobileProducts.create.field.initialStock')}
            unit={pieces}
            value={form.initialQuantity}
            onText={(initialQuantity) => change({ initialQuantity })}
          />
        )}
        <div className="mt-2 grid gap-3">
          <StockPlaceField
            places={places}
            value={form.locationId}
            onChange={(locationId) => change({ locationId })}
          />
          <Field
            autoComplete="off"
            label={t('mobileProducts.create.field.note')}
            placeholder={t('mobileProducts.create.field.optional')}
            maxLength={productTextLimits.notes}
            value={form.notes}
            onText={(notes) => change({ notes })}
          />
        </div>
      </Band>
    </>
  );
}

/** Without a word for the keyboard's own key a phone goes to the next field with it, and does not send the form. */
const numberField = { labelAt: 'side', placeholder: '0', enterKeyHint: undefined } as const;

function ColorsBand({ single }: { single: SingleProduct }) {
  const t = useText(translateNewProductText);
  const { form, change } = single;
  const isByColor = form.colorStockMode === 'by-color';
  return (
    <Band className="px-4 pt-3 pb-2">
      <Choice
        label={t('mobileProducts.create.field.initialStock')}
        value={form.colorStockMode}
        onChange={(colorStockMode) => change({ colorStockMode })}
        options={[
          { value: 'total', label: t('mobileProducts.create.field.stockMode.total') },
          { value: 'by-color', label: t('mobileProducts.create.field.stockMode.byColor') },
        ]}
      />
      <div className="mt-3">
        <ColorEntry
          label={t('mobileProducts.create.field.color')}
          placeholder={t('mobileProducts.create.field.color.placeholder')}
          addLabel={t('mobileProducts.create.action.addColor')}
          value={form.pendingColor}
          onText={(pendingColor) => change({ pendingColor })}
          onAdd={single.addColor}
        />
      </div>
      {form.colors.length === 0 && (
        <p className="pb-1 text-small text-ink-muted">{t('mobileProducts.create.field.colorsOptional')}</p>
      )}
      {isByColor ? <ColorLines single={single} /> : <ColorChips single={single} />}
    </Band>
  );
}

function ColorLines({ single }: { single: SingleProduct }) {
  const t = useText(translateNewProductText);
  const { locale } = useLocale();
  return (
    <ul>
      {single.form.colors.map(({ id, name, quantity }) => (
        <li key={id} className="-mr-3 flex flex-wrap items-center py-1">
          <ColorDot swatch color={colorSwatchFor(name)} />
          <span className="mx-3 min-w-0 flex-[1_1_5rem] font-medium wrap-anywhere">{name}</span>
          <NumberField
            compact
            name={id}
            className="ml-auto w-26"
            enterKeyHint={undefined}
            label={t('mobileProducts.create.field.colorQuantityAria', { color: name })}
            placeholder="0"
            unit={pieceUnits[locale]}
            value={quantity}
            onText={(text) => single.changeColor(id, text)}
          />
          <IconButton
            label={t('mobileProducts.create.action.removeColor', { color: name })}
            className="text-ink-muted"
            onClick={() => single.removeColor(id)}
          >
            <CloseIcon className="size-5" />
          </IconButton>
        </li>
      ))}
    </ul>
  );
}

function ColorChips({ single }: { single: SingleProduct }) {
  const t = useText(translateNewProductText);
  return (
    <div className="flex flex-wrap gap-2 pb-2">
      {single.form.colors.map(({ id, name }) => (
        <Chip
          key={id}
          removable
          aria-label={t('mobileProducts.create.action.removeColor', { color: name })}
          onClick={() => single.removeColor(id)}
        >
          {name}
        </Chip>
      ))}
    </div>
  );
}
