import type { Expense } from '../domain/records/expenses';
import type { Payment, PaymentAllocation } from '../domain/records/payments';
import type { Sale, SaleLine } from '../domain/records/sales';
import type { LocalCurrentStoreContext } from '../domain/records/session';
import type { StockMovement } from '../domain/records/stock';
import { isNotVoided } from './record-lists';

export type StoreScopedRows = {
  sales: readonly Sale[];
  saleLines: readonly SaleLine[];
  payments: readonly Payment[];
  paymentAllocations: readonly PaymentAllocation[];
  stockMovements: readonly StockMovement[];
  expenses: readonly Expense[];
};

type StoreScopedLists = { [List in keyof StoreScopedRows]: StoreScopedRows[List][number][] };
type StoreStamped = { storeId?: string | null };
type StoreChoice = Pick<LocalCurrentStoreContext, 'storeId' | 'source'> | null | undefined;

/**
 * Records from before there were stores belong to the store that an owner gets without choosing; who
 * works in a chosen store does not see them.
 */
export function isInCurrentStore(record: StoreStamped, currentStoreContext: StoreChoice): boolean {
  if (!currentStoreContext) return true;
  if (!currentStoreContext.storeId) return false;
  if (!record.storeId) return currentStoreContext.source === 'owner-default';
  return record.storeId === currentStoreContext.storeId;
}

export function filterToCurrentStore({
  currentStoreContext,
  ...rows
}: StoreScopedRows & { currentStoreContext: StoreChoice }): StoreScopedLists {
  const isInScope = (record: StoreStamped) => isInCurrentStore(record, currentStoreContext);
  const sales = rows.sales.filter(isInScope);
  const payments = rows.payments.filter(isInScope);
  const saleIds = idsOf(sales);
  const paymentIds = idsOf(payments);
  return {
    sales,
    saleLines: rows.saleLines.filter((line) => saleIds.has(line.saleId) && isInScope(line)),
    payments,
    paymentAllocations: rows.paymentAllocations.filter(
      (allocation) =>
        saleIds.has(allocation.saleId) && paymentIds.has(allocation.paymentId) && isInScope(allocation),
    ),
    stockMovements: rows.stockMovements.filter(isInScope),
    expenses: rows.expenses.filter((expense) => isNotVoided(expense) && isInScope(expense)),
  };
}

/** A payment made together with its sale may have no allocation. */
export function paymentsForSales(input: {
  saleIds: Iterable<string>;
  payments: readonly Payment[];
  paymentAllocations: readonly PaymentAllocation[];
}): { payments: Payment[]; paymentAllocations: PaymentAllocation[] } {
  const saleIds = new Set(input.saleIds);
  const allocationsToSales = input.paymentAllocations.filter(({ saleId }) => saleIds.has(saleId));
  const allocatedPaymentIds = new Set(allocationsToSales.map(({ paymentId }) => paymentId));
  const payments = input.payments.filter(
    ({ id, saleId }) => allocatedPaymentIds.has(id) || (saleId && saleIds.has(saleId)),
  );
  const paymentIds = idsOf(payments);
  return {
    payments,
    paymentAllocations: allocationsToSales.filter(({ paymentId }) => paymentIds.has(paymentId)),
  };
}

function idsOf(records: readonly { id: string }[]): Set<string> {
  return new Set(records.map(({ id }) => id));
}
