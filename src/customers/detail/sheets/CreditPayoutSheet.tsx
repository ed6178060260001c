import { useState } from 'react';
import { recordCreditPayout } from '../../../accounting/payments/credit-payouts';
import { toMoneyInputText } from '../../../domain/format/money';
import { readNumber } from '../../../domain/format/typed-numbers';
import type { PaymentMethod } from '../../../domain/records/payments';
import { AmountRow } from '../../../ui/AmountRow';
import { FormSheet } from '../../../ui/FormSheet';
import { useLocale } from '../../../ui/LocaleProvider';
import { Money } from '../../../ui/Money';
import { useToast } from '../../../ui/toasts';
import { useSheetSubmit } from '../../../ui/use-sheet-submit';
import { useText } from '../../../ui/use-text';
import { moneyText } from '../../balances/balance-labels';
import type { CustomerDetailViewModel } from '../model/customer-detail-model';
import { AmountField, NoteField, PaymentMethodField } from './entry-fields';
import { moneyToastMs, withServerNotice } from './money-toasts';
import { previewCreditPayout } from './payment-previews';
import { translateSheetText } from './sheet-texts';

interface CreditPayoutSheetProps {
  model: CustomerDetailViewModel;
  onClose: () => void;
}

export function CreditPayoutSheet({ model, onClose }: CreditPayoutSheetProps) {
  const { locale } = useLocale();
  const t = useText(translateSheetText);
  const toast = useToast();
  const money = (amount: number) => moneyText(amount, locale);
  const { availableCreditBalance: available } = model;
  const [amountText, setAmountText] = useState(() => toMoneyInputText(available));
  const [method, setMethod] = useState<PaymentMethod>('cash');
  const [note, setNote] = useState('');

  const typed = readNumber(amountText, 'money', locale);
  const { isTooMuch, amount, creditAfter } = previewCreditPayout(typed.value ?? 0, available);
  const amountError = typed.error
    ? t('customers.sheet.creditPayout.invalid')
    : isTooMuch && t('customers.sheet.creditPayout.exceeds', { amount: money(available) });

  const submit = useSheetSubmit({
    save: async () => {
      const paidOut = await recordCreditPayout({
        customerId: model.customer.id,
        amount,
        method,
        note,
      });
      const outcome =
        paidOut.creditAfter > 0
          ? t('customers.detail.creditPayout.left', { amount: money(paidOut.creditAfter) })
          : t('customers.detail.creditPayout.clear');
      toast.success(t('customers.detail.creditPayout.title'), {
        description: withServerNotice(outcome, t),
        durationMs: moneyToastMs,
      });
    },
    failureText: t('customers.sheet.creditPayout.error'),
    onSaved: onClose,
  });
  const disabled = submit.isPending;

  return (
    <FormSheet
      title={t('customers.sheet.creditPayout.title')}
      description={t('customers.sheet.creditPayout.description')}
      descriptionMode="visible"
      submit={submit}
      submitLabel={t('customers.sheet.creditPayout.save', { amount: money(typed.value ?? 0) })}
      isDisabled={amount === 0}
      onClose={onClose}
    >
      <AmountField
        label={t('customers.sheet.creditPayout.amount')}
        error={amountError}
        value={amountText}
        disabled={disabled}
        onChange={setAmountText}
      />
      <div>
        <AmountRow label={t('customers.sheet.creditPayout.current')}>
          <Money>{money(available)}</Money>
        </AmountRow>
        <AmountRow strong label={t('customers.sheet.creditPayout.after')}>
          <Money size="heading">{money(creditAfter)}</Money>
        </AmountRow>
      </div>
      <PaymentMethodField
        label={t('customers.sheet.creditPayout.method')}
        value={method}
        disabled={disabled}
        onChange={setMethod}
      />
      <NoteField value={note} disabled={disabled} onChange={setNote} />
    </FormSheet>
  );
}
