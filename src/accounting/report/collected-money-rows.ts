// Where the money of a period came from: by payment method, and by the customers who settled their debts.
import { groupBy } from '../../domain/collections';
import { formatDayKey, formatTime } from '../../domain/format/dates';
import { formatCount } from '../../domain/format/numbers';
import { type Payment, paymentMethodSchema } from '../../domain/records/payments';
import { collectedPaymentEffect, sumAmounts } from '../ledger/customer-ledger';
import { collectedTotalOf } from './counted-payments';
import { type ReportTextOptions, reportMoneyLabel, reportPaymentMethodLabel } from './report-labels';
import type { CollectedByMethodRow, SettlementCustomerRow, SettlementPaymentRow } from './report-rows';
import { settlementCountForms } from './report-unit-forms';
import { compareNewestFirst } from './rows-by-time';

export function summarizeCollectedByMethod(
  countedPayments: readonly Payment[],
  options: ReportTextOptions,
): CollectedByMethodRow[] {
  const movedMoney = countedPayments.filter((payment) => collectedPaymentEffect(payment) !== 0);
  const byMethod = groupBy(movedMoney, ({ method }) => method);
  return paymentMethodSchema.options
    .flatMap((method): CollectedByMethodRow[] => {
      const payments = byMethod.get(method);
      if (!payments) return [];
      const amountTotal = collectedTotalOf(payments);
      return [
        {
          method,
          methodLabel: reportPaymentMethodLabel(method, options),
          paymentCount: payments.length,
          amountTotal,
          amountLabel: reportMoneyLabel(amountTotal, options),
        },
      ];
    })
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
        payments: payments.map((payment) => settlementPaymentRow(payment, options)),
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
