import { useState } from 'react';
import { recordSettlement, type SettlementResult } from '../../../accounting/payments/settlements';
import type { DayKey } from '../../../domain/format/days';
import { toMoneyInputText } from '../../../domain/format/money';
import { formatNumber } from '../../../domain/format/numbers';
import { readNumber } from '../../../domain/format/typed-numbers';
import type { PaymentMethod } from '../../../domain/records/payments';
import { AmountRow } from '../../../ui/AmountRow';
import { Fold } from '../../../ui/Fold';
import { FormSheet } from '../../../ui/FormSheet';
import { ListRow, RowLine } from '../../../ui/ListRow';
import { useLocale } from '../../../ui/LocaleProvider';
import { Money } from '../../../ui/Money';
import { useToast } from '../../../ui/toasts';
import { useSheetSubmit } from '../../../ui/use-sheet-submit';
import { type Text, useText } from '../../../ui/use-text';
import { moneyText } from '../../balances/balance-labels';
import type { CustomerDetailViewModel } from '../model/customer-detail-model';
import { AmountField, EntryDayField, NoteField, PaymentMethodField } from './entry-fields';
import { moneyToastMs, withServerNotice } from './money-toasts';
import { type PaymentAllocationPreview, previewSettlement } from './payment-previews';
import { type SheetTextKey, translateSheetText } from './sheet-texts';

interface RecordPaymentSheetProps {
  model: CustomerDetailViewModel;
  onRecorded: (result: SettlementResult) => void;
  onClose: () => void;
}

export function RecordPaymentSheet({ model, onRecorded, onClose }: RecordPaymentSheetProps) {
  const { locale } = useLocale();
  const t = useText(translateSheetText);
  const toast = useToast();
  const money = (amount: number) => moneyText(amount, locale);
  const [amountText, setAmountText] = useState(() => toMoneyInputText(Math.max(model.outstandingBalance, 0)));
  const [paymentMethod, setPaymentMethod] = useState<PaymentMethod>('cash');
  const [note, setNote] = useState('');
  const [dayKey, setDayKey] = useState<DayKey | null>(null);
  const { value, error } = readNumber(amountText, 'money', locale);
  const amount = value ?? 0;
  const preview = previewSettlement(amount, model);
  const { balanceAfter, createdCreditAmount } = preview;

  const submit = useSheetSubmit({
    save: async () => {
      const result = await recordSettlement({
        customerId: model.customer.id,
        paymentAmount: amount,
        paymentMethod,
        note,
        dayKey,
      });
      toast.success(t('customers.detail.payment.title'), {
        description: withServerNotice(balanceText(result.balanceAfter, t, money), t),
        durationMs: moneyToastMs,
      });
      onRecorded(result);
    },
    failureText: t('customers.sheet.payment.error'),
    onSaved: onClose,
  });
  const disabled = submit.isPending;

  return (
    <FormSheet
      title={t('customers.sheet.payment.title')}
      submit={submit}
      submitLabel={t('customers.sheet.payment.save')}
      isDisabled={amount === 0}
      onClose={onClose}
    >
      <div>
        <AmountField
          label={t('customers.sheet.payment.amount')}
          error={error}
          value={amountText}
          disabled={disabled}
          onChange={setAmountText}
        />
        {/* Keeps its place, so that the fields below stand still while the amount is typed. */}
        <p role="status" className="mt-1 min-h-5 text-small text-warning">
          {createdCreditAmount > 0 &&
            t('customers.sheet.payment.overpayment', { amount: money(createdCreditAmount) })}
        </p>
        <AmountRow label={t('customers.sheet.payment.currentDebt')}>
          {/* The row says already that it is a debt. */}
          {model.outstandingBalance < 0 ? (
            model.outstandingLabel
          ) : (
            <Money>{money(model.outstandingBalance)}</Money>
          )}
        </AmountRow>
        <AmountRow
          strong
          label={t(
            balanceAfter < 0 ? 'customers.sheet.payment.creditAfter' : 'customers.sheet.payment.debtAfter',
          )}
        >
          <Money size="heading" tone={balanceAfter > 0 ? 'debt' : 'plain'}>
            {money(Math.abs(balanceAfter))}
          </Money>
        </AmountRow>
      </div>
      <PaymentMethodField
        label={t('customers.sheet.payment.method')}
        value={paymentMethod}
        disabled={disabled}
        onChange={setPaymentMethod}
      />
      <NoteField value={note} disabled={disabled} onChange={setNote} />
      <EntryDayField
        label={t('customers.sheet.payment.date')}
        pastDateKey="customers.sheet.payment.pastDate"
        value={dayKey}
        disabled={disabled}
        onChange={setDayKey}
      />
      {preview.allocations.length > 0 && <AllocationFold preview={preview} model={model} />}
    </FormSheet>
  );
}

function AllocationFold({
  preview,
  model,
}: {
  preview: PaymentAllocationPreview;
  model: CustomerDetailViewModel;
}) {
  const { locale } = useLocale();
  const t = useText(translateSheetText);
  const amounts = new Map(preview.allocations.map(({ saleId, amount }) => [saleId, amount]));
  return (
    <div className="-mx-4">
      <Fold
        title={t('customers.sheet.payment.allocationTitle', {
          count: formatNumber(preview.allocations.length, locale),
        })}
      >
        <p className="px-4 pb-1 text-small text-ink-muted">{t('customers.sheet.payment.allocationDetail')}</p>
        {model.openFinalizedSales
          .filter(({ saleId }) => amounts.has(saleId))
          .map(model.describeOpenSale)
          .map(({ id, finalizedLabel, outstandingLabel }) => (
            <ListRow key={id}>
              <RowLine end={<Money>{moneyText(amounts.get(id) ?? 0, locale)}</Money>}>
                {finalizedLabel}
              </RowLine>
              <RowLine quiet>{outstandingLabel}</RowLine>
            </ListRow>
          ))}
      </Fold>
    </div>
  );
}

function balanceText(balance: number, t: Text<SheetTextKey>, money: (amount: number) => string): string {
  if (balance > 0) return t('customers.detail.payment.debtLeft', { amount: money(balance) });
  if (balance < 0) return t('customers.detail.payment.creditNow', { amount: money(-balance) });
  return t('customers.detail.payment.clear');
}
