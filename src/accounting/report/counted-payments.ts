// Which payments are money that really came in or went out.
import { sumSignedMoneyAmounts } from '../../domain/format/money';
import type { Payment, PaymentKind } from '../../domain/records/payments';
import { type AccountingRows, collectedPaymentEffect } from '../ledger/customer-ledger';
import { isImportedOpeningCredit } from '../ledger/reversal-links';
import { findVoidedCreditPayoutIds, findVoidedSettlementIds } from '../ledger/voided-payments';

const countsWithItsSale: ReadonlySet<PaymentKind> = new Set(['sale-time', 'return-cash']);

/**
 * What was voided counts on no day, not even on its own: neither a voided settlement or payout nor the money of a
 * voided sale or return. An imported advance was taken before the books began.
 */
export function countedPaymentsOf({
  sales,
  payments,
  paymentAllocations,
  voidedSettlementPaymentIds = [],
}: AccountingRows & {
  /** Settlements whose void cannot be proven from the given rows alone. */
  voidedSettlementPaymentIds?: Iterable<string> | undefined;
}): Payment[] {
  const voidedIds = new Set([
    ...voidedSettlementPaymentIds,
    ...findVoidedSettlementIds({ sales, payments, paymentAllocations }),
    ...findVoidedCreditPayoutIds(payments),
  ]);
  const finalizedSaleIds = new Set(sales.filter(({ status }) => status === 'finalized').map(({ id }) => id));
  return payments.filter(
    (payment) =>
      !voidedIds.has(payment.id) &&
      !isImportedOpeningCredit(payment) &&
      (!countsWithItsSale.has(payment.kind) || finalizedSaleIds.has(payment.saleId ?? '')),
  );
}

/** Of counted payments: what came in minus what was paid out. */
export function collectedTotalOf(payments: readonly Payment[]): number {
  return sumSignedMoneyAmounts(payments.map(collectedPaymentEffect));
}
