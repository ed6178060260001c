import { Diff } from 'lucide-react';
import { useState } from 'react';
import type { DayKey } from '../../../domain/format/days';
import { formatScaledAmountWithCurrency } from '../../../domain/format/scaled-decimals';
import { readNumber, requireNumber } from '../../../domain/format/typed-numbers';
import { UnconfirmedStoreNotice } from '../../../inventory/UnconfirmedStoreNotice';
import { Alert } from '../../../ui/Alert';
import { FormSheet } from '../../../ui/FormSheet';
import { IconButton } from '../../../ui/IconButton';
import { NumberField } from '../../../ui/NumberField';
import { SelectField } from '../../../ui/SelectField';
import { useLiveTodayDayKey } from '../../../ui/use-live-today-day-key';
import { useSheetSubmit } from '../../../ui/use-sheet-submit';
import { useText } from '../../../ui/use-text';
import { correctProcurement } from '../../commands/corrections';
import { amountOfCorrectedPieces } from '../../rules/line-quantities';
import { BookedDayField } from '../../ui/BookedDayField';
import { NoteField } from '../../ui/NoteField';
import { useReceivingPlaces } from '../../ui/use-receiving-places';
import type { PurchaseDetailLineRow, PurchaseDetailView } from '../model/purchase-detail';
import { translatePurchaseDetailText } from '../model/purchase-detail-texts';

interface CorrectionSheetProps {
  view: PurchaseDetailView;
  row: PurchaseDetailLineRow;
  syncRefusal: string | null;
  onClose: () => void;
}

export function CorrectionSheet({ view, row, syncRefusal, onClose }: CorrectionSheetProps) {
  const t = useText(translatePurchaseDetailText);
  const { places = [], unconfirmedStoreFor } = useReceivingPlaces();
  const today = useLiveTodayDayKey();
  const [dayKey = today, setDayKey] = useState<DayKey | ''>();
  const [quantity, setQuantity] = useState('');
  const [amount, setAmount] = useState('');
  const [chosenLocationId, setLocationId] = useState(row.receipts[0]?.locationId ?? null);
  const [note, setNote] = useState('');
  // A place that has gone meanwhile must be chosen anew.
  const locationId = places.some(({ id }) => id === chosenLocationId) ? chosenLocationId : null;
  const movesStock = view.bundle.purchase.mode === 'operational' && quantity !== '';
  const unconfirmedStore = movesStock ? unconfirmedStoreFor(locationId) : null;
  const quantityDeltaPieces = readNumber(quantity, 'signedWhole').value ?? 0;
  const amountOfPieces = movesStock ? amountOfCorrectedPieces({ ...row, quantityDeltaPieces }) : 0;
  const isAmountMissing =
    amountOfPieces !== 0 && readNumber(amount, 'signedDecimal').value !== amountOfPieces;
  const submit = useSheetSubmit({
    async save() {
      await unconfirmedStore?.onConfirmCurrentStore();
      await correctProcurement({
        purchaseId: view.bundle.purchase.id,
        purchaseLineId: row.line.id,
        dayKey,
        quantityDeltaPieces: requireNumber(quantity || '0', 'signedWhole'),
        amountLocalDelta: requireNumber(amount || '0', 'signedDecimal'),
        locationId,
        note,
      });
    },
    failureText: t('mobilePurchaseDetail.error.saveCorrection'),
    onSaved: onClose,
    refusal: syncRefusal,
  });
  return (
    <FormSheet
      title={t('mobilePurchaseDetail.correction.title', { product: row.line.modelName })}
      description={t('mobilePurchaseDetail.correction.description')}
      descriptionMode="visible"
      submit={submit}
      isDisabled={dayKey === ''}
      onClose={onClose}
    >
      <BookedDayField label={t('mobilePurchaseDetail.common.date')} value={dayKey} onChange={setDayKey} />
      <DifferenceField
        kind="signedWhole"
        label={t('mobilePurchaseDetail.correction.quantity')}
        value={quantity}
        onText={setQuantity}
      />
      <DifferenceField
        kind="signedDecimal"
        label={t('mobilePurchaseDetail.correction.amount', { currency: view.supplierCurrency })}
        value={amount}
        onText={setAmount}
      />
      {isAmountMissing && (
        <Alert tone="info">
          {t(`mobilePurchaseDetail.correction.${amountOfPieces < 0 ? 'amountStays' : 'amountMissing'}`, {
            // As the field reads it: without groups of digits.
            amount: formatScaledAmountWithCurrency(amountOfPieces, view.supplierCurrency),
          })}
        </Alert>
      )}
      {view.bundle.purchase.mode === 'operational' && (
        <SelectField
          label={t('mobilePurchaseDetail.common.location')}
          placeholder={t('mobilePurchaseDetail.common.selectLocation')}
          options={places.map(({ id, label }) => ({ value: id, label }))}
          value={locationId}
          onChange={setLocationId}
        />
      )}
      {unconfirmedStore && <UnconfirmedStoreNotice currentStoreLabel={unconfirmedStore.currentStoreLabel} />}
      <NoteField value={note} onText={setNote} />
    </FormSheet>
  );
}

interface DifferenceFieldProps {
  kind: 'signedWhole' | 'signedDecimal';
  label: string;
  value: string;
  onText: (text: string) => void;
}

/** Many phones have no minus among their digits, so the field brings it along. */
function DifferenceField({ value, onText, ...field }: DifferenceFieldProps) {
  const t = useText(translatePurchaseDetailText);
  const changeSign = () => onText(value.startsWith('-') ? value.slice(1) : `-${value.replace(/^\+/, '')}`);
  return (
    <NumberField
      {...field}
      placeholder="0"
      value={value}
      onText={onText}
      action={
        <IconButton
          label={`${t('mobilePurchaseDetail.correction.changeSign')}: ${field.label}`}
          onClick={changeSign}
        >
          <Diff className="size-5" />
        </IconButton>
      }
    />
  );
}
