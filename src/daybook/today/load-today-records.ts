import { reversedSettlementId } from '../../accounting/ledger/reversal-links';
import { findVoidedSettlementIds } from '../../accounting/ledger/voided-payments';
import type { LocalPendingChange } from '../../domain/commands/sync-records';
import type { DayKey } from '../../domain/format/days';
import type { PaymentMethodLabels } from '../../domain/records/app-settings';
import type { Customer } from '../../domain/records/customers';
import type { Expense } from '../../domain/records/expenses';
import type { Payment, PaymentAllocation } from '../../domain/records/payments';
import type { Product, ProductVariant } from '../../domain/records/products';
import type { Sale, SaleLine } from '../../domain/records/sales';
import type { BusinessStaffProfile } from '../../domain/records/staff';
import { uniqueById } from '../../store/record-lists';
import {
  loadBusinessStaffProfiles,
  loadLocalAppSettings,
  loadRecordsBetween,
  loadRecordsWhere,
  loadRecordsWhereEither,
} from '../../store/table-readers';

/** The day's records of all stores, and what they refer to. */
export interface TodayRecords {
  sales: Sale[];
  saleLines: SaleLine[];
  payments: Payment[];
  paymentAllocations: PaymentAllocation[];
  expenses: Expense[];
  variants: ProductVariant[];
  products: Product[];
  customers: Customer[];
  staffProfiles: readonly BusinessStaffProfile[];
  paymentMethodLabels: PaymentMethodLabels | undefined;
  voidedSettlementPaymentIds: ReadonlySet<string>;
}

/** Everything is found by index: a year of sales must not make the day slower. */
export async function loadTodayRecords(
  dayKey: DayKey,
  pendingChanges: readonly LocalPendingChange[],
): Promise<TodayRecords> {
  const [sales, dayPayments, expenses, settings, staffProfiles] = await Promise.all([
    loadRecordsBetween('sales', dayKey, dayKey, pendingChanges),
    loadRecordsBetween('payments', dayKey, dayKey, pendingChanges),
    loadRecordsBetween('expenses', dayKey, dayKey, pendingChanges),
    loadLocalAppSettings(pendingChanges),
    loadBusinessStaffProfiles(),
  ]);
  const saleIds = sales.map(({ id }) => id);
  const reversed = dayPayments.flatMap((payment) => reversedSettlementId(payment) ?? []);
  const [saleLines, otherPayments] = await Promise.all([
    loadRecordsWhere('saleLines', 'saleId', saleIds, pendingChanges),
    loadRecordsWhereEither('payments', { saleId: saleIds, id: reversed }, pendingChanges),
  ]);
  const namedPayments = uniqueById([...dayPayments, ...otherPayments]);
  const [paymentAllocations, variants] = await Promise.all([
    loadRecordsWhereEither(
      'paymentAllocations',
      { saleId: saleIds, paymentId: namedPayments.map(({ id }) => id) },
      pendingChanges,
    ),
    loadRecordsWhere(
      'productVariants',
      'id',
      saleLines.map(({ variantId }) => variantId),
      pendingChanges,
    ),
  ]);
  const allocatedPayments = await loadRecordsWhere(
    'payments',
    'id',
    paymentAllocations.map(({ paymentId }) => paymentId),
    pendingChanges,
  );
  const payments = uniqueById([...namedPayments, ...allocatedPayments]);
  const [products, customers, voidedSettlementPaymentIds] = await Promise.all([
    loadRecordsWhere(
      'products',
      'id',
      variants.map(({ productId }) => productId),
      pendingChanges,
    ),
    loadRecordsWhere(
      'customers',
      'id',
      [...sales, ...payments].map(({ customerId }) => customerId),
      pendingChanges,
    ),
    loadVoidedSettlementIds({ payments, paymentAllocations, reversed }, pendingChanges),
  ]);
  return {
    sales,
    saleLines,
    payments,
    paymentAllocations,
    expenses,
    variants,
    products,
    customers,
    staffProfiles,
    paymentMethodLabels: settings?.paymentMethodLabels,
    voidedSettlementPaymentIds,
  };
}

/** A settlement may have paid sales of any day: those are needed to tell whether all of it was taken back. */
async function loadVoidedSettlementIds(
  {
    payments,
    paymentAllocations,
    reversed,
  }: Pick<TodayRecords, 'payments' | 'paymentAllocations'> & { reversed: readonly string[] },
  pendingChanges: readonly LocalPendingChange[],
): Promise<Set<string>> {
  const involved = payments.filter(
    (payment) => reversed.includes(payment.id) || reversedSettlementId(payment) !== null,
  );
  const involvedIds = new Set(involved.map(({ id }) => id));
  const allocations = paymentAllocations.filter(({ paymentId }) => involvedIds.has(paymentId));
  const saleIds = [...involved, ...allocations].map(({ saleId }) => saleId);
  const sales = await loadRecordsWhere('sales', 'id', saleIds, pendingChanges);
  return findVoidedSettlementIds({ sales, payments: involved, paymentAllocations: allocations });
}
