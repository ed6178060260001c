import type { LocalPendingChange } from '../../domain/commands/sync-records';
import type { Customer } from '../../domain/records/customers';
import { generateUuid } from '../../domain/records/ids';
import type { CustomerDebtProjection } from '../../domain/records/projections';
import { posDatabase } from '../../store/database';
import { effectiveDebtProjectionOf } from '../../store/debt-projections';
import { loadOtherStorePurchases } from '../../store/other-stores';
import { asUserSees } from '../../store/pending-changes';
import { uniqueById } from '../../store/record-lists';
import { loadRecordsWhere, loadRecordsWhereEither } from '../../store/table-readers';
import { customerBalance } from './customer-balance';
import type { AccountingRows } from './customer-ledger';
import { emptyDebtProjection } from './debt-projection-rules';
import { isCustomerDeleted, isCustomerHidden } from './hidden-customers';
import { readStoredLedger } from './stored-ledgers';

export interface AccountingRowsRequest {
  customerId: string;
  pendingChanges: readonly LocalPendingChange[];
  additionalSaleIds?: readonly string[];
  additionalPaymentIds?: readonly string[];
  /** Payments whose allocations are wanted whatever sale they lie on. */
  allocationPaymentIds?: readonly string[];
}

export async function loadCustomerDebtProjection(
  customerId: string,
  pendingChanges: readonly LocalPendingChange[],
): Promise<CustomerDebtProjection | null> {
  const customerDebtProjections = await loadRecordsWhere(
    'customerDebtProjections',
    'customerId',
    [customerId],
    pendingChanges,
  );
  return effectiveDebtProjectionOf({ customerDebtProjections, pendingChanges, customerId });
}

/** The rows of a customer created on this device are all here; any other needs the server's balance. */
export async function loadOrStartDebtProjection(
  customerId: string,
  { businessId }: { businessId: string | null },
  pendingChanges: readonly LocalPendingChange[],
  updatedAt: number,
): Promise<CustomerDebtProjection | null> {
  const projection = await loadCustomerDebtProjection(customerId, pendingChanges);
  if (projection !== null) return projection;
  const isCreatedHere =
    pendingChanges.some(
      ({ table, recordId, operation }) =>
        table === 'customers' && recordId === customerId && operation === 'upsert',
    ) && (await posDatabase.customers.get(customerId)) === undefined;
  if (!isCreatedHere) return null;
  const rows = await loadCustomerAccountingRows({ customerId, pendingChanges });
  const { creditBalance, outstandingBalance } = customerBalance(customerId, rows);
  const empty = emptyDebtProjection({ id: generateUuid(), businessId, customerId, updatedAt });
  return { ...empty, creditBalance, outstandingBalance };
}

/** Everything that the customer's balance follows from, as the user sees it. */
export async function loadCustomerAccountingRows({
  customerId,
  pendingChanges,
  additionalSaleIds = [],
  additionalPaymentIds = [],
  allocationPaymentIds = [],
}: AccountingRowsRequest): Promise<AccountingRows> {
  const stored = await readStoredLedger(customerId);
  const sales = uniqueById([
    ...asUserSees('sales', stored.sales, pendingChanges, (sale) => sale.customerId === customerId),
    ...(await loadRecordsWhere('sales', 'id', additionalSaleIds, pendingChanges)),
  ]);
  const saleIds = new Set(sales.filter((sale) => sale.customerId === customerId).map(({ id }) => id));
  // The server may send what was paid before the sale itself, which only waits here then.
  const saleId = new Set(saleIds);
  for (const { id } of stored.sales) saleId.delete(id);
  const [otherPayments, otherAllocations] = await Promise.all([
    loadRecordsWhereEither('payments', { saleId, id: additionalPaymentIds }, pendingChanges),
    loadRecordsWhereEither('paymentAllocations', { saleId, paymentId: allocationPaymentIds }, pendingChanges),
  ]);
  const payments = asUserSees(
    'payments',
    stored.payments,
    pendingChanges,
    (payment) => payment.customerId === customerId || saleIds.has(payment.saleId ?? ''),
  );
  const paymentAllocations = asUserSees(
    'paymentAllocations',
    stored.paymentAllocations,
    pendingChanges,
    (allocation) => saleIds.has(allocation.saleId),
  );
  return {
    sales,
    payments: uniqueById([...payments, ...otherPayments]),
    paymentAllocations: uniqueById([...paymentAllocations, ...otherAllocations]),
  };
}

/** With what he has bought and paid in other stores, as far as the server tells it, and what this store has paid of it. */
export async function withPurchasesElsewhere(
  customerId: string,
  own: AccountingRows,
  pendingChanges: readonly LocalPendingChange[],
) {
  const elsewhere = await loadOtherStorePurchases({ customerId, ...own });
  const soldElsewhere = new Set(elsewhere.sales.map(({ id }) => id));
  const paidFromHere = await loadRecordsWhere('paymentAllocations', 'saleId', soldElsewhere, pendingChanges);
  return {
    sales: [...own.sales, ...elsewhere.sales],
    payments: [...own.payments, ...elsewhere.payments],
    paymentAllocations: uniqueById([
      ...own.paymentAllocations,
      ...elsewhere.paymentAllocations,
      ...paidFromHere,
    ]),
  };
}

export async function loadCustomerWithAccountingRows(
  request: AccountingRowsRequest,
): Promise<AccountingRows & { customer: Customer | null }> {
  const { customerId, pendingChanges } = request;
  const [customers, rows] = await Promise.all([
    loadRecordsWhere('customers', 'id', [customerId], pendingChanges),
    loadCustomerAccountingRows(request),
  ]);
  return { customer: customers[0] ?? null, ...rows };
}

/** Money passes to or from a customer who is there: a hidden one as long as something is open between him and the shop. */
export async function loadPayingCustomerRows(
  customerId: string,
  pendingChanges: readonly LocalPendingChange[],
): Promise<AccountingRows> {
  const { customer, ...rows } = await loadCustomerWithAccountingRows({ customerId, pendingChanges });
  if (customer !== null && isCustomerDeleted(customer)) {
    const projection = await loadCustomerDebtProjection(customerId, pendingChanges);
    if (!isCustomerHidden(customer, projection ?? customerBalance(customerId, rows))) return rows;
  }
  assertActiveCustomer(customer);
  return rows;
}

/** Nothing new is sold or lent to a customer who is gone or hidden. */
export function assertActiveCustomer(customer: Customer | null | undefined): asserts customer is Customer {
  if (!customer) throw new Error('Клиент не найден.');
  if (isCustomerDeleted(customer)) {
    throw new Error('Этот клиент уже скрыт и недоступен для новых операций.');
  }
}
