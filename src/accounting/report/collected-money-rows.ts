// Where the money of a period came from: by payment method, and by the customers who settled their debts.
import { groupBy } from '../../domain/collections';
import { formatDayKey, formatTime } from '../../domain/format/dates';
import { formatCount } from '../../domain/format/numbers';
import type { Payment } from '../../domain/records/payments';
import { sumAmounts } from '../ledger/customer-ledger';
import type { MethodSum } from './report-days';
import { type ReportTextOptions, reportMoneyLabel, reportPaymentMethodLabel } from './report-labels';
import type { CollectedByMethodRow, SettlementCustomerRow, SettlementPaymentRow } from './report-rows';
import { settlementCountForms } from './report-unit-forms';
import { compareNewestFirst } from './rows-by-time';

export function buildCollectedByMethodRows(
  methods: readonly MethodSum[],
  options: ReportTextOptions,
): CollectedByMethodRow[] {
  return methods
    .map((sum) => ({
      ...sum,
      methodLabel: reportPaymentMethodLabel(sum.method, options),
      amountLabel: reportMoneyLabel(sum.amountTotal, options),
    }))
    .sort((left, right) => right.amountTotal - left.amountTotal);
}

export function summarizeSettlementsByCustomer({
  settlements,
  customerNameOf,
  options,
}: {
  settlements: readonly Payment[];
  customerNameOf: (customerId: string | null) => string;
  options: ReportTextOptions;
}): SettlementCustomerRow[] {
  const byCustomer = groupBy(settlements.toSorted(compareNewestFirst), ({ customerId }) => customerId);
  return [...byCustomer]
    .map(([customerId, payments]): SettlementCustomerRow => {
      const amountTotal = sumAmounts(payments);
      return {
        customerId: customerId ?? 'unknown-customer',
        customerName: customerNameOf(customerId),
        paymentCount: payments.length,
        paymentCountLabel: formatCount(payments.length, options.locale, settlementCountForms),
        amountTotal,
        amountLabel: reportMoneyLabel(amountTotal, options),
        // Of all the years there are many; they are put into words for the customer who is looked at.
        get payments() {
          return payments.map((payment) => settlementPaymentRow(payment, options));
        },
      };
    })
    .sort((left, right) => right.amountTotal - left.amountTotal);
}

function settlementPaymentRow(payment: Payment, options: ReportTextOptions): SettlementPaymentRow {
  const { id, amount, method, dayKey, createdAt } = payment;
  return {
    paymentId: id,
    amount,
    amountLabel: reportMoneyLabel(amount, options),
    methodLabel: reportPaymentMethodLabel(method, options),
    dayLabel: formatDayKey(dayKey, options.locale),
    timeLabel: formatTime(createdAt),
  };
}
