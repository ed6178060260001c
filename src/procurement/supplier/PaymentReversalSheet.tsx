import { useState } from 'react';
import { formatDayKey } from '../../domain/format/dates';
import type { DayKey } from '../../domain/format/days';
import { formatScaledAmountWithCurrency } from '../../domain/format/scaled-decimals';
import type { SupplierCurrency } from '../../domain/records/procurement';
import { AmountRow } from '../../ui/AmountRow';
import { FormSheet } from '../../ui/FormSheet';
import { useLocale } from '../../ui/LocaleProvider';
import { Money } from '../../ui/Money';
import { useLiveTodayDayKey } from '../../ui/use-live-today-day-key';
import { useSheetSubmit } from '../../ui/use-sheet-submit';
import { useText } from '../../ui/use-text';
import { reverseSupplierPayment } from '../commands/supplier-payments';
import { latestBookableDay } from '../rules/moments';
import { BookedDayField } from '../ui/BookedDayField';
import { NoteField } from '../ui/NoteField';
import type { SupplierLedgerRowView } from './supplier-account';
import { translateSupplierText } from './supplier-texts';

interface PaymentReversalSheetProps {
  payment: SupplierLedgerRowView;
  currency: SupplierCurrency;
  onClose: () => void;
}

export function PaymentReversalSheet({ payment, currency, onClose }: PaymentReversalSheetProps) {
  const { locale } = useLocale();
  const t = useText(translateSupplierText);
  const today = useLiveTodayDayKey();
  const [dayKey = latestBookableDay(today, payment.dayKey), setDayKey] = useState<DayKey | ''>();
  const [reason, setReason] = useState('');
  const submit = useSheetSubmit({
    save: () => reverseSupplierPayment({ paymentId: payment.supplierPaymentId ?? '', dayKey, note: reason }),
    failureText: t('mobileSupplier.error.reverse'),
    onSaved: onClose,
  });
  return (
    <FormSheet
      title={t('mobileSupplier.reversal.title')}
      description={t('mobileSupplier.reversal.description')}
      descriptionMode="visible"
      submit={submit}
      cancelLabel={t('mobileSupplier.reversal.action.cancel')}
      submitLabel={t('mobileSupplier.reversal.action.confirm')}
      busyLabel={t('mobileSupplier.reversal.action.saving')}
      isDisabled={dayKey === ''}
      onClose={onClose}
    >
      <AmountRow
        label={`${t('mobileSupplier.ledger.kind.payment')} · ${formatDayKey(payment.dayKey, locale)}`}
      >
        <Money>{formatScaledAmountWithCurrency(Math.abs(payment.amountLocal), currency, locale)}</Money>
      </AmountRow>
      <BookedDayField
        label={t('mobileSupplier.reversal.field.date')}
        value={dayKey}
        standingDayKey={payment.dayKey}
        onChange={setDayKey}
      />
      <NoteField
        label={t('mobileSupplier.reversal.field.reason')}
        placeholder={t('mobileSupplier.reversal.reasonPlaceholder')}
        value={reason}
        onText={setReason}
      />
    </FormSheet>
  );
}
