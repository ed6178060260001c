import { subtractSafeIntegers } from '../../domain/format/integers';
import { generateUuid } from '../../domain/records/ids';
import { type PaymentAllocation, paymentAllocationSchema } from '../../domain/records/payments';
import type { CustomerDebtProjection } from '../../domain/records/projections';
import type { Sale } from '../../domain/records/sales';
import { type CustomerBalance, customerBalance } from './customer-balance';
import { allocateCustomerCredit } from './customer-credit';
import { type AccountingRows, allocateToOpenSales } from './customer-ledger';
import { creditOffsetAmount } from './debt-projection-rules';

/** Credit of one payment, spent on one open sale. */
export interface CreditOffsetPair {
  paymentId: string;
  saleId: string;
  amount: number;
}

export interface CreditOffsetPlan {
  creditBalance: number;
  outstandingBalance: number;
  amount: number;
  allocations: CreditOffsetPair[];
}

/** Whether this is what he owes and holds once the one has paid the other. */
export function leadsToBalance(
  { creditBalance, outstandingBalance, amount }: CreditOffsetPlan,
  balance: Pick<CustomerDebtProjection, 'creditBalance' | 'outstandingBalance'>,
): boolean {
  return (
    creditBalance - amount === balance.creditBalance &&
    outstandingBalance - amount === balance.outstandingBalance
  );
}

/** The oldest credit pays the oldest debt. */
function pairCreditWithOpenSales(balance: CustomerBalance): CreditOffsetPair[] {
  const amount = creditOffsetAmount(balance);
  const credits = allocateCustomerCredit({ amountToApply: amount, creditBalances: balance.credits });
  const debts = allocateToOpenSales({ paymentAmount: amount, openSales: balance.openSales });

  const pairs: CreditOffsetPair[] = [];
  let credit = credits.shift();
  let debt = debts.shift();
  while (credit && debt) {
    const paid = Math.min(credit.amount, debt.amount);
    pairs.push({ paymentId: credit.paymentId, saleId: debt.saleId, amount: paid });
    credit.amount = subtractSafeIntegers(credit.amount, paid, 'Remaining offset credit');
    debt.amount = subtractSafeIntegers(debt.amount, paid, 'Remaining offset debt');
    if (credit.amount === 0) credit = credits.shift();
    if (debt.amount === 0) debt = debts.shift();
  }
  return pairs;
}

export function computeCreditOffsetPlan({
  customerId,
  ...rows
}: AccountingRows & { customerId: string }): CreditOffsetPlan {
  const sales = rows.sales.filter((sale) => sale.customerId === customerId);
  const saleIds = new Set(sales.map(({ id }) => id));
  const payments = rows.payments.filter(
    (row) => row.customerId === customerId || saleIds.has(row.saleId ?? ''),
  );
  const paymentAllocations = rows.paymentAllocations.filter(({ saleId }) => saleIds.has(saleId));

  const balanceAfter = (offsets: readonly PaymentAllocation[]) =>
    customerBalance(customerId, {
      sales,
      payments,
      paymentAllocations: [...paymentAllocations, ...offsets],
    });

  const balance = balanceAfter([]);
  const allocations: CreditOffsetPair[] = [];
  let pairs = pairCreditWithOpenSales(balance);
  while (pairs.length > 0) {
    allocations.push(...pairs);
    // A payment without allocations turns into credit as soon as its sale has one: that pays debt as well.
    const offsets = { pairs: allocations, sales, offsetAt: 1, fallbackStoreId: null };
    pairs = pairCreditWithOpenSales(balanceAfter(toCreditOffsetAllocationRecords(offsets)));
  }
  const { creditBalance, outstandingBalance } = balance;
  return { creditBalance, outstandingBalance, amount: creditOffsetAmount(balance), allocations };
}

export function toCreditOffsetAllocationRecords({
  pairs,
  sales,
  offsetAt,
  fallbackStoreId,
}: {
  pairs: readonly CreditOffsetPair[];
  sales: readonly Sale[];
  offsetAt: number;
  fallbackStoreId: string | null;
}): PaymentAllocation[] {
  const storeBySale = new Map(sales.map(({ id, storeId }) => [id, storeId]));
  return pairs.map((pair) =>
    paymentAllocationSchema.parse({
      ...pair,
      id: generateUuid(),
      storeId: storeBySale.get(pair.saleId) ?? fallbackStoreId,
      createdAt: offsetAt,
    }),
  );
}

/**
 * What the server will pay of his debts with his credit. Nothing where these rows lead to another balance than the
 * expected one: some are missing.
 */
export function awaitedCreditOffsets(
  customerId: string,
  rows: AccountingRows,
  balance: CustomerDebtProjection,
): PaymentAllocation[] {
  const plan = computeCreditOffsetPlan({ customerId, ...rows });
  if (!leadsToBalance(plan, balance)) return [];
  return plan.allocations.flatMap((pair) => {
    const payment = rows.payments.find(({ id }) => id === pair.paymentId);
    const sale = rows.sales.find(({ id }) => id === pair.saleId);
    // As soon as there are both.
    const offsetAt = Math.max(payment?.createdAt ?? 0, sale?.finalizedAt ?? 0);
    return toCreditOffsetAllocationRecords({
      pairs: [pair],
      sales: rows.sales,
      offsetAt,
      fallbackStoreId: null,
    });
  });
}
