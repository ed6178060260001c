import type { Payment, PaymentAllocation } from '../domain/records/payments';
import type { CustomerDebtProjection } from '../domain/records/projections';
import type { Sale } from '../domain/records/sales';
import type { LocalPendingChange } from '../domain/records/sync';
import { posDatabase } from '../store/database';
import { uniqueById } from '../store/record-lists';
import { loadCustomerAccountingRows } from './accounting-rows';
import { computeCreditOffsetPlan, toCreditOffsetAllocationRecords } from './credit-offset-rules';

export interface CreditOffsetRequest {
  customerId: string | null;
  pendingChanges: readonly LocalPendingChange[];
  /** What the change itself is about to write. */
  records?: {
    sales?: readonly (Sale | null)[];
    payments?: readonly (Payment | null)[];
    paymentAllocations?: readonly (PaymentAllocation | null)[];
  };
  offsetAt: number;
  fallbackStoreId: string | null;
  /** Absent where nothing else knows the balance; null where the customer has none to compare with. */
  expectedBalanceAfter?: CustomerDebtProjection | null;
}

/**
 * After every change, a customer who holds credit and owes money has the one spent on the other. When this
 * device's rows do not lead to the expected balance, it leaves the offset to the server, which sees all rows.
 */
export async function buildCreditOffsetAllocations({
  customerId,
  pendingChanges,
  records = {},
  offsetAt,
  fallbackStoreId,
  expectedBalanceAfter,
}: CreditOffsetRequest): Promise<PaymentAllocation[]> {
  if (customerId === null || expectedBalanceAfter === null) return [];
  const rows = await loadCustomerAccountingRows({ customerId, pendingChanges });
  const sales = mergeRecordsById(rows.sales, records.sales);
  const plan = computeCreditOffsetPlan({
    customerId,
    sales,
    payments: mergeRecordsById(rows.payments, records.payments),
    paymentAllocations: mergeRecordsById(rows.paymentAllocations, records.paymentAllocations),
  });
  const isExpected =
    expectedBalanceAfter === undefined ||
    (plan.creditBalance - plan.amount === expectedBalanceAfter.creditBalance &&
      plan.outstandingBalance - plan.amount === expectedBalanceAfter.outstandingBalance);
  if (!isExpected) return [];
  return toCreditOffsetAllocationRecords({ pairs: plan.allocations, sales, offsetAt, fallbackStoreId });
}

/** For the demo: runs inside the caller's transaction, after the caller has written its records. */
export async function applyCreditOffsetLocally(
  request: Pick<CreditOffsetRequest, 'customerId' | 'offsetAt' | 'fallbackStoreId'>,
): Promise<PaymentAllocation[]> {
  const allocations = await buildCreditOffsetAllocations({ ...request, pendingChanges: [] });
  if (allocations.length > 0) await posDatabase.paymentAllocations.bulkAdd(allocations);
  return allocations;
}

function mergeRecordsById<Row extends { id: string }>(
  loaded: readonly Row[],
  records: readonly (Row | null)[] = [],
): Row[] {
  return uniqueById([...loaded, ...records.filter((row) => row !== null)]);
}
