import { readNumber } from '../../../domain/format/typed-numbers';
import { parseNonNegativeInteger } from '../../../domain/format/whole-number-input';
import type { AdjustmentReason } from '../../../domain/records/stock';
import { adjustStock } from '../../../inventory/stock/adjust-stock';
import { stockRefusalTexts } from '../../../inventory/stock-refusals';
import { useLocale } from '../../../ui/LocaleProvider';
import { SelectField } from '../../../ui/SelectField';
import { useRecordForm } from '../../../ui/use-record-form';
import { useStateUntil } from '../../../ui/use-state-until';
import { useText } from '../../../ui/use-text';
import { translateProductDetailText } from '../model/detail-texts';
import { PlaceField } from './PlaceField';
import { QuantityField } from './QuantityField';
import { StockFormSheet, type StockSheetProps } from './StockFormSheet';
import { chosenOwnPlace, chosenVariant, variantOptionOnHand } from './stock-choices';

const reasons = {
  'count-correction': 'mobileProductDetail.adjust.reason.countCorrection',
  damage: 'mobileProductDetail.adjust.reason.damage',
  missing: 'mobileProductDetail.adjust.reason.missing',
  other: 'mobileProductDetail.adjust.reason.other',
} as const satisfies Record<AdjustmentReason, string>;
const reasonsInOrder = Object.keys(reasons) as AdjustmentReason[];

interface AdjustmentFields {
  variantId: string | null;
  locationId: string | null;
  reason: AdjustmentReason;
  note: string;
}

const blankAdjustment: AdjustmentFields = {
  variantId: null,
  locationId: null,
  reason: 'count-correction',
  note: '',
};

interface TypedCount {
  text: string;
  /** What the field said before: the count was made against it. */
  shownOnHand: number;
}

export function AdjustStockSheet(sheet: StockSheetProps) {
  const { locale } = useLocale();
  const t = useText(translateProductDetailText);
  const { fields, change } = useRecordForm(() => blankAdjustment);
  const variant = chosenVariant(sheet.choices.variants, fields.variantId);
  const place = chosenOwnPlace(sheet.choices, fields.locationId);
  const onHand = variant && place && variantOptionOnHand(variant, place.id);
  // Until somebody types, the field follows the stock; a count belongs to one variant in one place.
  const [typed, setTyped] = useStateUntil<TypedCount | null>(`${variant?.id} ${place?.id}`, null);
  const countText = typed?.text ?? (onHand !== null && onHand >= 0 ? String(onHand) : '');

  async function save() {
    if (!variant || !place || onHand === null) return;
    try {
      await adjustStock({
        variantId: variant.id,
        locationId: place.id,
        countedOnHand: parseNonNegativeInteger(countText),
        shownOnHand: typed?.shownOnHand ?? onHand,
        reason: fields.reason,
        note: fields.note,
      });
    } catch (failure) {
      // The field now shows the stock as it has become, to be compared with the shelf once more.
      const { changedDuringCount } = stockRefusalTexts;
      if (failure instanceof Error && failure.message === changedDuringCount.ru) setTyped(null);
      throw failure;
    }
  }

  return (
    <StockFormSheet
      {...sheet}
      title={t('mobileProductDetail.adjust.title')}
      submit={{
        save,
        refusal: readNumber(countText, 'whole', locale).error,
        failureText: t('mobileProductDetail.adjust.failure'),
        onSaved: sheet.onClose,
      }}
      submitLabel={t('mobileProductDetail.adjust.save')}
      isDisabled={!place}
      variant={variant}
      onVariant={({ id }) => change({ variantId: id })}
      note={fields.note}
      onNote={(note) => change({ note })}
    >
      <PlaceField
        label={t('mobileProductDetail.actions.location')}
        places={sheet.choices.ownPlaces}
        value={place?.id ?? null}
        onChange={(locationId) => change({ locationId })}
      />
      <QuantityField
        kind="whole"
        label={t('mobileProductDetail.adjust.countedOnHand')}
        disabled={!variant}
        value={countText}
        onText={(text) => setTyped({ text, shownOnHand: typed?.shownOnHand ?? onHand ?? 0 })}
      />
      <SelectField
        label={t('mobileProductDetail.adjust.reason')}
        options={reasonsInOrder.map((reason) => ({ value: reason, label: t(reasons[reason]) }))}
        value={fields.reason}
        onChange={(reason) => change({ reason })}
      />
    </StockFormSheet>
  );
}
