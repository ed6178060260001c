import type { Customer } from '../../domain/records/customers';
import {
  type PaymentAllocation,
  paymentAllocationSchema,
  paymentSchema,
} from '../../domain/records/payments';
import type { CustomerDebtProjection } from '../../domain/records/projections';
import { saleSchema } from '../../domain/records/sales';
import type { LocalPendingChange } from '../../domain/records/sync';
import { posDatabase } from '../../store/database';
import { effectiveDebtProjectionOf } from '../../store/debt-projections';
import { uniqueById } from '../../store/record-lists';
import {
  loadRecordsWhere,
  loadRecordsWithPendingChanges,
  readRecordsByIds,
  readRecordsWhereAnyOf,
} from '../../store/table-readers';
import type { AccountingRows } from './customer-ledger';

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

/** Everything that the customer's balance follows from, as the user sees it. */
export async function loadCustomerAccountingRows({
  customerId,
  pendingChanges,
  additionalSaleIds = [],
  additionalPaymentIds = [],
  allocationPaymentIds = [],
}: AccountingRowsRequest): Promise<AccountingRows> {
  const { sales, payments, paymentAllocations } = posDatabase;
  const isNamedSale = memberTest(additionalSaleIds);
  const customerSales = await loadRecordsWithPendingChanges({
    loadConfirmed: async () => [
      ...(await readRecordsWhereAnyOf(sales, 'customerId', [customerId])),
      ...(await readRecordsByIds(sales, additionalSaleIds)),
    ],
    pendingChanges,
    table: 'sales',
    parseRecord: (payload) => saleSchema.parse(payload),
    isInScope: (sale) => sale.customerId === customerId || isNamedSale(sale.id),
  });

  const saleIds = customerSales.filter((sale) => sale.customerId === customerId).map(({ id }) => id);
  const isCustomerSale = memberTest(saleIds);
  const isNamedPayment = memberTest(additionalPaymentIds);
  const isAllocationPayment = memberTest(allocationPaymentIds);
  const [customerPayments, allocations] = await Promise.all([
    loadRecordsWithPendingChanges({
      loadConfirmed: async () => [
        ...(await readRecordsWhereAnyOf(payments, 'customerId', [customerId])),
        ...(await readRecordsWhereAnyOf(payments, 'saleId', saleIds)),
        ...(await readRecordsByIds(payments, additionalPaymentIds)),
      ],
      pendingChanges,
      table: 'payments',
      parseRecord: (payload) => paymentSchema.parse(payload),
      isInScope: (payment) =>
        payment.customerId === customerId || isCustomerSale(payment.saleId) || isNamedPayment(payment.id),
    }),
    loadRecordsWithPendingChanges<PaymentAllocation>({
      loadConfirmed: async () => [
        ...(await readRecordsWhereAnyOf(paymentAllocations, 'saleId', saleIds)),
        ...(await readRecordsWhereAnyOf(paymentAllocations, 'paymentId', allocationPaymentIds)),
      ],
      pendingChanges,
      table: 'paymentAllocations',
      parseRecord: (payload) => paymentAllocationSchema.parse(payload),
      isInScope: ({ saleId, paymentId }) => isCustomerSale(saleId) || isAllocationPayment(paymentId),
    }),
  ]);
  return {
    sales: uniqueById(customerSales),
    payments: uniqueById(customerPayments),
    paymentAllocations: uniqueById(allocations),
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

function memberTest(ids: readonly string[]): (id: string | null) => boolean {
  const members = new Set(ids);
  return (id) => id !== null && members.has(id);
}
