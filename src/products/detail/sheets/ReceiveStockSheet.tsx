import { readNumber } from '../../../domain/format/typed-numbers';
import { parsePositiveInteger } from '../../../domain/format/whole-number-input';
import { textLengthLimits } from '../../../domain/records/limits';
import { receiveIntoNewContainer, receiveStock } from '../../../inventory/stock/receive-stock';
import { Field } from '../../../ui/Field';
import { useLocale } from '../../../ui/LocaleProvider';
import { useRecordForm } from '../../../ui/use-record-form';
import { useText } from '../../../ui/use-text';
import { translateProductDetailText } from '../model/detail-texts';
import { PlaceField } from './PlaceField';
import { QuantityField } from './QuantityField';
import { StockFormSheet, type StockSheetProps } from './StockFormSheet';
import { chosenOwnPlace, chosenVariant } from './stock-choices';

interface ReceiptFields {
  variantId: string | null;
  locationId: string | null;
  quantity: string;
  /** A warehouse that comes into being with these goods; empty for the place that is chosen. */
  newContainerLabel: string;
  note: string;
}

const blankReceipt: ReceiptFields = {
  variantId: null,
  locationId: null,
  quantity: '1',
  newContainerLabel: '',
  note: '',
};

export function ReceiveStockSheet(sheet: StockSheetProps) {
  const { locale } = useLocale();
  const t = useText(translateProductDetailText);
  const { fields, change } = useRecordForm(() => blankReceipt);
  const { quantity, newContainerLabel, note } = fields;
  const variant = chosenVariant(sheet.choices.variants, fields.variantId);
  const place = chosenOwnPlace(sheet.choices, fields.locationId);
  const isNewContainer = newContainerLabel.trim() !== '';

  async function save() {
    if (!variant) return;
    const goods = { variantId: variant.id, quantity: parsePositiveInteger(quantity), note };
    if (isNewContainer) await receiveIntoNewContainer({ ...goods, containerLabel: newContainerLabel });
    else if (place) await receiveStock({ ...goods, locationId: place.id });
  }

  return (
    <StockFormSheet
      {...sheet}
      title={t('mobileProductDetail.receive.title')}
      submit={{
        save,
        refusal: readNumber(quantity, 'positiveWhole', locale).error,
        failureText: t('mobileProductDetail.receive.failure'),
        onSaved: sheet.onClose,
      }}
      submitLabel={t('mobileProductDetail.receive.save')}
      isDisabled={!isNewContainer && !place}
      variant={variant}
      onVariant={({ id }) => change({ variantId: id })}
      note={note}
      onNote={(text) => change({ note: text })}
    >
      <PlaceField
        label={t('mobileProductDetail.actions.location')}
        places={sheet.choices.ownPlaces}
        disabled={isNewContainer}
        value={place?.id ?? null}
        onChange={(locationId) => change({ locationId })}
      />
      <QuantityField value={quantity} onText={(text) => change({ quantity: text })} />
      <Field
        label={t('mobileProductDetail.receive.container')}
        placeholder={t('mobileProductDetail.receive.containerPlaceholder')}
        autoComplete="off"
        enterKeyHint="done"
        maxLength={textLengthLimits.short}
        value={newContainerLabel}
        onText={(text) => change({ newContainerLabel: text })}
      />
    </StockFormSheet>
  );
}
