import { addToSum, groupBy } from '../../domain/collections';
import { addSafeIntegers, subtractSafeIntegers } from '../../domain/format/integers';
import { sumMoneyAmounts } from '../../domain/format/money';
import type { Payment, PaymentAllocation } from '../../domain/records/payments';
import type { Sale } from '../../domain/records/sales';
import type { SaleAmount } from './customer-ledger';
import {
  creditPayoutVoidTargetId,
  creditReversalTargetId,
  groupAllocationsByPayment,
  isSaleOfPaymentCustomer,
  reversedSettlementId,
  saleCorrectionCreditSourceId,
  settlementVoidTargetId,
} from './reversal-links';

export function findVoidedCreditPayoutIds(payments: readonly Payment[]): Set<string> {
  const payouts = new Map(
    payments.filter(({ kind }) => kind === 'credit-payout').map((row) => [row.id, row]),
  );
  const voided = new Set<string>();
  for (const reversal of payments) {
    const payout = payouts.get(creditPayoutVoidTargetId(reversal) ?? '');
    if (
      payout?.customerId &&
      payout.customerId === reversal.customerId &&
      payout.amount === reversal.amount &&
      payout.method === reversal.method &&
      reversal.createdAt > payout.createdAt
    ) {
      voided.add(payout.id);
    }
  }
  return voided;
}

/**
 * What the void of a settlement must still reverse on each of its allocations: a sale voided in between has
 * already given its part back to the customer as credit.
 */
export function settlementVoidReversalAmounts<
  Row extends Pick<PaymentAllocation, 'saleId' | 'amount' | 'createdAt'>,
>({
  settlementPaymentId,
  allocations,
  payments,
}: {
  settlementPaymentId: string;
  allocations: readonly Row[];
  payments: readonly Payment[];
}): { allocation: Row; amount: number }[] {
  const released = releasedCreditBySale(settlementPaymentId, payments);
  const amounts = new Map<Row, number>();
  const inOrder = allocations.toSorted((a, b) => a.createdAt - b.createdAt || a.amount - b.amount);
  for (const allocation of inOrder) {
    const left = released.get(allocation.saleId) ?? 0;
    const taken = Math.min(left, allocation.amount);
    released.set(allocation.saleId, subtractSafeIntegers(left, taken, 'Remaining sale correction credit'));
    amounts.set(
      allocation,
      subtractSafeIntegers(allocation.amount, taken, 'Settlement void sale reversal amount'),
    );
  }
  return allocations.flatMap((allocation) => {
    const amount = amounts.get(allocation) ?? 0;
    return amount > 0 ? [{ allocation, amount }] : [];
  });
}

function releasedCreditBySale(settlementId: string, payments: readonly Payment[]): Map<string, number> {
  const released = new Map<string, number>();
  const seen = new Set<string>();
  for (const payment of payments) {
    if (seen.has(payment.id)) continue;
    seen.add(payment.id);
    if (payment.saleId === null || saleCorrectionCreditSourceId(payment) !== settlementId) continue;
    addToSum(released, payment.saleId, payment.amount, 'Sale correction credit amount');
  }
  return released;
}

/** The settlements whose void is complete and consistent; a half-written or foreign one does not count. */
export function findVoidedSettlementIds({
  sales,
  payments,
  paymentAllocations,
}: {
  sales: readonly Sale[];
  payments: readonly Payment[];
  paymentAllocations: readonly PaymentAllocation[];
}): Set<string> {
  const allocationsByPayment = groupAllocationsByPayment(paymentAllocations);
  const salesById = new Map(sales.map((sale) => [sale.id, sale]));
  const reversals = groupBy(
    payments.filter(
      (payment) =>
        settlementVoidTargetId(payment) === null ||
        isSaleOfPaymentCustomer(salesById.get(payment.saleId ?? ''), payment),
    ),
    reversedSettlementId,
  );
  // Each void looks through these; a year has tens of thousands of payments, but few corrections.
  const corrections = payments.filter((payment) => saleCorrectionCreditSourceId(payment) !== null);

  return new Set(
    payments
      .filter((payment) => payment.kind === 'settlement' && payment.customerId !== null)
      .filter((settlement) => {
        const linked = reversals.get(settlement.id);
        return linked !== undefined && isCompleteVoid(settlement, linked, allocationsByPayment, corrections);
      })
      .map(({ id }) => id),
  );
}

function isCompleteVoid(
  settlement: Payment,
  linked: readonly Payment[],
  allocationsByPayment: ReadonlyMap<string, PaymentAllocation[]>,
  corrections: readonly Payment[],
): boolean {
  const allocations = allocationsByPayment.get(settlement.id) ?? [];
  const allocatedTotal = sumMoneyAmounts(allocations.map(({ amount }) => amount));
  if (allocatedTotal > settlement.amount) return false;

  const creditReversals: Payment[] = [];
  const saleReversals: SaleAmount[] = [];
  for (const reversal of linked) {
    if (!isReversalOf(settlement, reversal)) return false;
    const own = allocationsByPayment.get(reversal.id) ?? [];
    if (creditReversalTargetId(reversal) === settlement.id) {
      if (own.length > 0) return false;
      creditReversals.push(reversal);
    } else {
      const [allocation] = own;
      if (own.length !== 1 || allocation === undefined || !isWholeAllocation(reversal, allocation))
        return false;
      saleReversals.push({ saleId: allocation.saleId, amount: allocation.amount });
    }
  }

  const reversed = signature(saleReversals);
  const expected = settlementVoidReversalAmounts({
    settlementPaymentId: settlement.id,
    allocations,
    payments: corrections,
  });
  const matches =
    reversed ===
      signature(expected.map(({ allocation, amount }) => ({ saleId: allocation.saleId, amount }))) ||
    reversed === signature(allocations) ||
    isPartialSettlementVoid({
      settlementAmount: settlement.amount,
      allocations,
      allocatedTotal,
      saleReversals,
      creditReversals,
    });
  if (!matches || creditReversals.length > 1) return false;

  const unallocated = subtractSafeIntegers(
    settlement.amount,
    allocatedTotal,
    'Verified settlement unallocated credit',
  );
  return unallocated === 0 || (creditReversals[0]?.amount ?? 0) >= unallocated;
}

function isReversalOf(settlement: Payment, reversal: Payment): boolean {
  return (
    reversal.customerId === settlement.customerId &&
    reversal.dayKey === settlement.dayKey &&
    reversal.method === settlement.method &&
    reversal.createdAt > settlement.createdAt &&
    reversal.amount > 0 &&
    reversal.amount <= settlement.amount
  );
}

function isWholeAllocation(reversal: Payment, allocation: PaymentAllocation): boolean {
  return (
    allocation.saleId === reversal.saleId &&
    allocation.amount === reversal.amount &&
    allocation.createdAt === reversal.createdAt
  );
}

function signature(amounts: readonly SaleAmount[]): string {
  return amounts
    .map(({ saleId, amount }) => `${saleId}:${amount}`)
    .sort()
    .join('|');
}

/** Some of the paid sales were voided before, and one credit reversal takes back everything else at once. */
export function isPartialSettlementVoid({
  settlementAmount,
  allocations,
  allocatedTotal,
  saleReversals,
  creditReversals,
}: {
  settlementAmount: number;
  allocations: readonly PaymentAllocation[];
  allocatedTotal: number;
  saleReversals: readonly SaleAmount[];
  creditReversals: readonly Payment[];
}): boolean {
  const [creditReversal] = creditReversals;
  if (creditReversals.length !== 1 || creditReversal === undefined) return false;

  const open = new Map<string, { count: number; amount: number }>();
  for (const { saleId, amount } of allocations) {
    const { count, amount: sum } = open.get(saleId) ?? { count: 0, amount: 0 };
    open.set(saleId, {
      count: count + 1,
      amount: addSafeIntegers(sum, amount, 'Settlement allocation amount'),
    });
  }
  for (const { saleId, amount } of saleReversals) {
    const left = open.get(saleId);
    if (left === undefined || left.count === 0 || amount > left.amount) return false;
    left.count -= 1;
    left.amount -= amount;
  }
  const reversed = sumMoneyAmounts(saleReversals.map(({ amount }) => amount));
  return reversed < allocatedTotal && creditReversal.amount === settlementAmount - reversed;
}
