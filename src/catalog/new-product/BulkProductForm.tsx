// Several new products, one in sight at a time: the fields stand close together, for a list is typed off quickly.
import { type KeyboardEvent, useEffect, useRef } from 'react';
import { getCurrencyLabel } from '../../domain/format/money';
import { productTextLimits } from '../../domain/records/limits';
import { Alert } from '../../ui/Alert';
import { Badge } from '../../ui/Badge';
import { Band } from '../../ui/Band';
import { Button } from '../../ui/Button';
import { Columns } from '../../ui/Columns';
import { Field } from '../../ui/Field';
import { focusWithoutScroll } from '../../ui/focus';
import { IconButton } from '../../ui/IconButton';
import { ChevronRightIcon, CloseIcon } from '../../ui/icons';
import { useLocale } from '../../ui/LocaleProvider';
import { NumberField } from '../../ui/NumberField';
import { ScrollRow } from '../../ui/ScrollRow';
import { classNames } from '../../ui/styles';
import { useText } from '../../ui/use-text';
import { bulkColorsTextMaxLength, summarizeBulkProductRow } from './bulk-rows';
import { translateNewProductText } from './new-product-texts';
import { StockPlaceField } from './StockPlaceField';
import { type StockEntryPlaces, shownStockEntryLocation } from './stock-entry-location';
import type { BulkProducts } from './use-bulk-products';

interface BulkProductFormProps {
  bulk: BulkProducts;
  places: StockEntryPlaces;
}

export function BulkProductForm({ bulk, places }: BulkProductFormProps) {
  const t = useText(translateNewProductText);
  const { locale } = useLocale();
  const { shownRow, shownIndex } = bulk;
  const error = bulk.errors.get(shownRow.id);
  const locationLabels = new Map(places.activeLocations.map(({ id, label }) => [id, label]));
  const locationId = shownStockEntryLocation(shownRow.locationId, places);
  const summary = summarizeBulkProductRow({ ...shownRow, locationId }, locationLabels, locale);
  const number = shownIndex + 1;
  const name = shownRow.modelName.trim();
  return (
    <>
      <RowSteps bulk={bulk} />
      <Band className="px-4 pt-1 pb-3">
        <div className="-mr-3 flex items-center gap-2">
          <h3 className="line-clamp-2 min-w-0 flex-1 text-heading wrap-anywhere">
            {number}. {name || t('mobileProducts.create.status.newProduct')}
          </h3>
          {error && <Badge tone="danger">{t('mobileProducts.create.status.check')}</Badge>}
          <Button look="text" onClick={bulk.duplicate}>
            {t('mobileProducts.create.action.duplicate')}
          </Button>
          {/* With a button of its own for each product, a second quick tap spares the one that comes into its place. */}
          <IconButton
            key={shownRow.id}
            id={shownRow.id}
            label={[t('mobileProducts.create.action.remove', { index: number }), name]
              .filter(Boolean)
              .join(': ')}
            className="text-ink-muted"
            disabled={!bulk.canRemove}
            onClick={bulk.remove}
          >
            <CloseIcon className="size-5" />
          </IconButton>
        </div>
        {error && (
          <Alert key={shownRow.id} ref={bringIntoView} className="mb-2">
            {error}
          </Alert>
        )}
        <RowFields key={`fields-${shownRow.id}`} bulk={bulk} places={places} />
        <div className="mt-2 flex flex-wrap gap-1">
          {[...new Set(summary)].map((text) => (
            <Badge key={text} className="wrap-anywhere">
              {text}
            </Badge>
          ))}
        </div>
      </Band>
    </>
  );
}

/** Whoever tapped on save may have scrolled to the end of another row. */
const bringIntoView = (element: HTMLElement | null) => element?.scrollIntoView({ block: 'nearest' });

function RowSteps({ bulk }: { bulk: BulkProducts }) {
  const t = useText(translateNewProductText);
  const { rows, shownIndex } = bulk;
  return (
    <div className="-mx-3 mb-1 flex items-center">
      <IconButton
        label={t('mobileProducts.create.action.previous')}
        disabled={shownIndex === 0}
        onClick={() => bulk.show(shownIndex - 1)}
      >
        <ChevronRightIcon className="size-5 rotate-180" />
      </IconButton>
      <span className="text-small text-ink-muted">
        {shownIndex + 1}/{rows.length}
      </span>
      <ScrollRow className="flex-1" chosen={bulk.shownRow.id}>
        {rows.map(({ id }, index) => (
          <button
            key={id}
            type="button"
            aria-label={t('mobileProducts.create.action.goTo', { index: index + 1 })}
            aria-current={index === shownIndex || undefined}
            className="group inline-flex size-11 shrink-0 items-center justify-center rounded-full first:ml-auto last:mr-auto"
            onClick={() => bulk.show(index)}
          >
            <span
              className={classNames(
                'h-2 rounded-full',
                index === shownIndex ? 'w-6 bg-action' : 'w-2',
                index !== shownIndex && (bulk.errors.has(id) ? 'bg-danger' : 'bg-line-strong'),
              )}
            />
          </button>
        ))}
      </ScrollRow>
      <IconButton
        label={t('mobileProducts.create.action.next')}
        disabled={shownIndex === rows.length - 1}
        onClick={() => bulk.show(shownIndex + 1)}
      >
        <ChevronRightIcon className="size-5" />
      </IconButton>
    </div>
  );
}

function RowFields({ bulk, places }: BulkProductFormProps) {
  const t = useText(translateNewProductText);
  const { locale } = useLocale();
  const nameRef = useRef<HTMLInputElement>(null);
  const { shownRow: row, change } = bulk;
  const wantsKeyboard = bulk.rowToType === row.id;
  useEffect(() => {
    if (wantsKeyboard && nameRef.current) focusWithoutScroll(nameRef.current);
  }, [wantsKeyboard]);

  /** To the next field, and from the last one to a new product. */
  function goOnWithEnter(event: KeyboardEvent<HTMLElement>) {
    if (event.key !== 'Enter' || event.nativeEvent.isComposing) return;
    event.preventDefault();
    const fields = [...event.currentTarget.querySelectorAll<HTMLElement>('input, select')];
    const next = fields[fields.indexOf(event.target as HTMLElement) + 1];
    if (next) next.focus();
    else bulk.addBlank();
  }

  const currency = getCurrencyLabel(locale);
  const amount = { enterKeyHint: 'next', placeholder: '0' } as const;
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the keys are pressed in its fields
    <div className="grid gap-2" onKeyDown={goOnWithEnter}>
      <Field
        ref={nameRef}
        required
        autoComplete="off"
        enterKeyHint="next"
        label={t('mobileProducts.create.field.modelName')}
        placeholder={t('mobileProducts.create.field.modelName.placeholder')}
        maxLength={productTextLimits.modelName}
        value={row.modelName}
        onText={(modelName) => change({ modelName })}
      />
      <Field
        autoComplete="off"
        enterKeyHint="next"
        label={t('mobileProducts.create.field.category')}
        placeholder={t('mobileProducts.create.field.category.placeholder')}
        maxLength={productTextLimits.category}
        value={row.category}
        onText={(category) => change({ category })}
      />
      <Columns>
        <NumberField
          {...amount}
          label={t('mobileProducts.create.field.bulk.unitCost')}
          unit={currency}
          value={row.defaultUnitCost}
          onText={(defaultUnitCost) => change({ defaultUnitCost })}
        />
        <NumberField
          {...amount}
          label={t('mobileProducts.create.field.bulk.wholesalePrice')}
          unit={currency}
          value={row.defaultWholesalePrice}
          onText={(defaultWholesalePrice) => change({ defaultWholesalePrice })}
        />
        <NumberField
          {...amount}
          label={t('mobileProducts.create.field.bulk.retailPrice')}
          unit={currency}
          value={row.defaultRetailPrice}
          onText={(defaultRetailPrice) => change({ defaultRetailPrice })}
        />
        <NumberField
          {...amount}
          label={t('mobileProducts.create.field.bulk.quantity')}
          value={row.initialQuantity}
          onText={(initialQuantity) => change({ initialQuantity })}
        />
        <Field
          autoComplete="off"
          enterKeyHint="next"
          label={t('mobileProducts.create.field.bulk.size')}
          placeholder="48-52"
          maxLength={productTextLimits.sizeRangeText}
          value={row.sizeRangeText}
          onText={(sizeRangeText) => change({ sizeRangeText })}
        />
        <NumberField
          {...amount}
          kind="positiveWhole"
          label={t('mobileProducts.create.field.bulk.pack')}
          placeholder="12"
          value={row.piecesPerPack}
          onText={(piecesPerPack) => change({ piecesPerPack })}
        />
      </Columns>
      <Field
        autoComplete="off"
        enterKeyHint="next"
        label={t('mobileProducts.create.field.bulk.colors')}
        placeholder={t('mobileProducts.create.field.bulk.colors.placeholder')}
        maxLength={bulkColorsTextMaxLength}
        hasCounter={false}
        value={row.colorsText}
        onText={(colorsText) => change({ colorsText })}
      />
      <StockPlaceField
        places={places}
        value={row.locationId}
        onChange={(locationId) => change({ locationId })}
      />
      <Field
        autoComplete="off"
        enterKeyHint="done"
        label={t('mobileProducts.create.field.note')}
        placeholder={t('mobileProducts.create.field.optional')}
        maxLength={productTextLimits.notes}
        value={row.notes}
        onText={(notes) => change({ notes })}
      />
    </div>
  );
}
