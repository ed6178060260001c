import { addToSum } from '../../domain/collections';
import { compareTexts } from '../../domain/format/collation';
import { addSafeIntegers, subtractSafeIntegers } from '../../domain/format/integers';
import type { Payment, PaymentAllocation } from '../../domain/records/payments';
import type { Sale } from '../../domain/records/sales';
import { sumAmounts } from '../ledger/customer-ledger';
import { isLaterReturnCreditAllocation, returnVoidTargetSaleId } from '../ledger/reversal-links';
import type { VoidBlockingCode } from './void-blocking';

/** Credit that the void gives back, to the payment that had funded it. */
export interface CreditRelease {
  payment: Payment;
  amount: number;
  /** After every allocation of the sale, so that the ledger reads them in the right order. */
  notBefore: number;
}

/** What the void does to the customer's money. */
export interface VoidMoney {
  originalPayment: Payment | null;
  originalPaymentAllocations: PaymentAllocation[];
  debtCreditReleases: CreditRelease[];
  customerCreditCancelAmount: number;
}

export type PaymentCheck = { blockingCode: VoidBlockingCode } | ({ blockingCode: null } & VoidMoney);

export const noMoney: VoidMoney = {
  originalPayment: null,
  originalPaymentAllocations: [],
  debtCreditReleases: [],
  customerCreditCancelAmount: 0,
};

export const blocked = (blockingCode: VoidBlockingCode): PaymentCheck => ({ blockingCode });
export const allowed = (money: Partial<VoidMoney>): PaymentCheck => ({
  blockingCode: null,
  ...noMoney,
  ...money,
});

export interface SalePaymentRows {
  sale: Sale;
  payments: readonly Payment[];
  paymentAllocations: readonly PaymentAllocation[];
}

export function paymentsTouchingSale({ sale, payments, paymentAllocations }: SalePaymentRows): Payment[] {
  const allocated = new Set(
    paymentAllocations.filter(({ saleId }) => saleId === sale.id).map(({ paymentId }) => paymentId),
  );
  return payments.filter(({ id, saleId }) => saleId === sale.id || allocated.has(id));
}

function isLaterDebtSettlement(
  sale: Sale,
  payment: Payment | undefined,
  allocation: PaymentAllocation,
): boolean {
  return (
    payment?.kind === 'settlement' &&
    payment.createdAt >= sale.finalizedAt &&
    allocation.createdAt > sale.finalizedAt
  );
}

/** Money that the customer had as credit, spent on this sale when it was made or afterwards. */
function isCreditFundedAllocation(
  sale: Sale,
  payment: Payment | undefined,
  allocation: PaymentAllocation,
): payment is Payment {
  switch (payment?.kind) {
    case 'settlement':
      return !isLaterDebtSettlement(sale, payment, allocation);
    case 'sale-time':
      return payment.saleId !== sale.id;
    case 'return-debt-offset':
      return isLaterReturnCreditAllocation(payment, allocation);
    default:
      return false;
  }
}

/** Only a sale with one payment of its own, beside the customer's earlier credit, can be undone exactly. */
export function checkSalePaymentHistory(rows: SalePaymentRows): PaymentCheck {
  const { sale, payments, paymentAllocations } = rows;
  const paymentsById = new Map(payments.map((payment) => [payment.id, payment]));
  const ownAllocations = paymentAllocations
    .filter(({ saleId }) => saleId === sale.id)
    .map((allocation) => ({ allocation, payment: paymentsById.get(allocation.paymentId) }));

  if (ownAllocations.some(({ allocation, payment }) => isLaterDebtSettlement(sale, payment, allocation))) {
    return blocked('later-debt-settlement');
  }
  const reversals = ownAllocations.flatMap(({ payment }) =>
    payment?.kind === 'void-reversal' ? [payment] : [],
  );
  if (reversals.length > 0) {
    const allUndoReturns = reversals.every((reversal) => returnVoidTargetSaleId(reversal, sale.id) !== null);
    return blocked(allUndoReturns ? 'voided-return-offset' : 'already-has-reversal');
  }
  if (ownAllocations.some(({ payment }) => payment === undefined))
    return blocked('payment-history-unavailable');

  const creditFunded = ownAllocations.filter(({ allocation, payment }) =>
    isCreditFundedAllocation(sale, payment, allocation),
  );
  const creditAtSaleTime = sumAmounts(
    creditFunded.map(({ allocation }) => allocation).filter(({ createdAt }) => createdAt <= sale.finalizedAt),
  );
  const cashPaid = subtractSafeIntegers(
    sale.paidTotal,
    creditAtSaleTime,
    'Sale paid total without customer credit',
  );
  if (cashPaid < 0) return blocked('payment-amount-mismatch');
  const debtCreditReleases = saleCreditReleases(rows);
  if (sumAmounts(debtCreditReleases) > sale.total) return blocked('payment-allocation-mismatch');

  const creditPaymentIds = new Set(creditFunded.map(({ allocation }) => allocation.paymentId));
  const otherPayments = paymentsTouchingSale(rows).filter(({ id }) => !creditPaymentIds.has(id));
  if (cashPaid === 0) {
    const hasOtherMoney =
      ownAllocations.length > creditFunded.length || otherPayments.some(({ amount }) => amount > 0);
    return hasOtherMoney ? blocked('unsupported-unpaid-payment-history') : allowed({ debtCreditReleases });
  }

  const [originalPayment, ...furtherPayments] = otherPayments.filter(({ kind }) => kind === 'sale-time');
  if (originalPayment === undefined || furtherPayments.length > 0)
    return blocked('multiple-sale-time-payments');
  if (originalPayment.saleId !== sale.id) return blocked('payment-not-original');
  if (originalPayment.amount !== cashPaid) return blocked('payment-amount-mismatch');

  const originalPaymentAllocations = paymentAllocations.filter(
    ({ paymentId }) => paymentId === originalPayment.id,
  );
  if (originalPaymentAllocations.length === 0) {
    return creditFunded.length > 0
      ? blocked('payment-allocation-mismatch')
      : allowed({ originalPayment, debtCreditReleases });
  }
  if (originalPaymentAllocations.some(({ saleId }) => saleId !== sale.id)) {
    return blocked('payment-shared-across-sales');
  }
  if (sumAmounts(originalPaymentAllocations) !== originalPayment.amount) {
    return blocked('payment-allocation-mismatch');
  }
  if (otherPayments.length > 1) return blocked('later-accounting-actions');
  return allowed({ originalPayment, originalPaymentAllocations, debtCreditReleases });
}

export function saleCreditReleases({ sale, payments, paymentAllocations }: SalePaymentRows): CreditRelease[] {
  const paymentsById = new Map(payments.map((payment) => [payment.id, payment]));
  const ownAllocations = paymentAllocations.filter(({ saleId }) => saleId === sale.id);
  const amounts = new Map<Payment, number>();
  for (const allocation of ownAllocations) {
    const payment = paymentsById.get(allocation.paymentId);
    if (!isCreditFundedAllocation(sale, payment, allocation)) continue;
    addToSum(amounts, payment, allocation.amount, 'Sale credit release amount');
  }
  return toCreditReleases(amounts, ownAllocations, 'Sale credit release time');
}

export function toCreditReleases(
  amounts: ReadonlyMap<Payment, number>,
  rowsOfSale: readonly { createdAt: number }[],
  label: string,
): CreditRelease[] {
  const latest = Math.max(0, ...rowsOfSale.map(({ createdAt }) => createdAt));
  const notBefore = addSafeIntegers(latest, 1, label);
  return [...amounts]
    .map(([payment, amount]) => ({ payment, amount, notBefore }))
    .sort((a, b) => a.payment.createdAt - b.payment.createdAt || compareTexts(a.payment.id, b.payment.id));
}
