import { formatSignedCount } from '../../../domain/format/numbers';
import { readNumber } from '../../../domain/format/typed-numbers';
import { parsePositiveInteger } from '../../../domain/format/whole-number-input';
import { pieceUnitForms } from '../../../domain/text/unit-forms';
import { transferStockItem } from '../../../inventory/stock/transfer-stock';
import { useLocale } from '../../../ui/LocaleProvider';
import { useRecordForm } from '../../../ui/use-record-form';
import { useText } from '../../../ui/use-text';
import type { DoneTransfer } from '../actions/TransferNotice';
import { translateProductDetailText } from '../model/detail-texts';
import { PlaceField } from './PlaceField';
import { QuantityField } from './QuantityField';
import { StockFormSheet, type StockSheetProps } from './StockFormSheet';
import {
  applyTransferVariantChange,
  chosenVariant,
  defaultTransferRoute,
  type TransferRoute,
  variantOptionOnHand,
} from './stock-choices';

interface TransferFields extends TransferRoute {
  variantId: string | null;
  quantity: string;
  note: string;
}

interface TransferStockSheetProps extends StockSheetProps {
  onTransferred: (transfer: DoneTransfer) => void;
}

export function TransferStockSheet({ onTransferred, ...sheet }: TransferStockSheetProps) {
  const { locale } = useLocale();
  const t = useText(translateProductDetailText);
  const { choices } = sheet;
  const { variants, allPlaces } = choices;
  const { fields, change } = useRecordForm(
    (): TransferFields => ({
      ...defaultTransferRoute(choices, chosenVariant(variants, null)),
      variantId: null,
      quantity: '1',
      note: '',
    }),
  );
  const { quantity, note, fromId, toId } = fields;
  const variant = chosenVariant(variants, fields.variantId);
  const from = allPlaces.find(({ id }) => id === fromId);
  const to = allPlaces.find(({ id }) => id === toId);

  async function save() {
    if (!variant || !from || !to) return;
    const pieces = parsePositiveInteger(quantity);
    await transferStockItem({
      variantId: variant.id,
      fromLocationId: from.id,
      toLocationId: to.id,
      quantity: pieces,
      note,
    });
    onTransferred({ quantity: pieces, from: from.label, to: to.label });
  }

  return (
    <StockFormSheet
      {...sheet}
      title={t('mobileProductDetail.transfer.title')}
      submit={{
        save,
        refusal:
          (!from && t('mobileProductDetail.transfer.fromDenied')) ||
          (!to && t('mobileProductDetail.transfer.toDenied')) ||
          readNumber(quantity, 'positiveWhole', locale).error,
        failureText: t('mobileProductDetail.transfer.failure'),
        onSaved: sheet.onClose,
      }}
      submitLabel={t('mobileProductDetail.transfer.save')}
      confirmLabel={t('mobileProductDetail.transfer.confirmAndSave')}
      isDisabled={fromId === null || toId === null}
      variant={variant}
      onVariant={(chosen) =>
        change({ ...applyTransferVariantChange(fields, choices, chosen), variantId: chosen.id })
      }
      note={note}
      onNote={(text) => change({ note: text })}
    >
      <PlaceField
        label={t('mobileProductDetail.transfer.from')}
        note={
          variant && from && formatSignedCount(variantOptionOnHand(variant, from.id), locale, pieceUnitForms)
        }
        places={allPlaces}
        value={fromId}
        onChange={(id) => change({ fromId: id })}
      />
      <PlaceField
        label={t('mobileProductDetail.transfer.to')}
        places={allPlaces}
        value={toId}
        onChange={(id) => change({ toId: id })}
      />
      <QuantityField value={quantity} onText={(text) => change({ quantity: text })} />
    </StockFormSheet>
  );
}
