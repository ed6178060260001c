import { findVoidedSettlements } from '../../accounting/report/day-rows';
import type { LocalPendingChange } from '../../domain/commands/sync-records';
import type { DayKey } from '../../domain/format/days';
import type { PaymentMethodLabels } from '../../domain/records/app-settings';
import type { Customer } from '../../domain/records/customers';
import type { Expense } from '../../domain/records/expenses';
import type { Payment, PaymentAllocation } from '../../domain/records/payments';
import type { Product, ProductVariant } from '../../domain/records/products';
import type { Sale, SaleLine } from '../../domain/records/sales';
import type { BusinessStaffProfile } from '../../domain/records/staff';
import { type CustomerPurchases, hasPaymentsElsewhere, loadPaidElsewhere } from '../../store/other-stores';
import { readTables } from '../../store/read-tables';
import { uniqueById } from '../../store/record-lists';
import type { Tables } from '../../store/stored-tables';
import { loadBusinessStaffProfiles, loadLocalAppSettings } from '../../store/table-readers';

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
  /** What a seller's phone knows of other stores' money for these sales. */
  paidElsewhere: Pick<CustomerPurchases, 'payments' | 'paymentAllocations'>;
}

/** Everything is found by index: a year of sales must not make the day slower. */
export async function loadTodayRecords(
  dayKey: DayKey,
  pendingChanges: readonly LocalPendingChange[],
): Promise<TodayRecords> {
  const [records, settings, staffProfiles, isPaidElsewhere] = await Promise.all([
    readTables(dayTables, pendingChanges, (tables) => readDay(dayKey, tables)),
    loadLocalAppSettings(pendingChanges),
    loadBusinessStaffProfiles(),
    hasPaymentsElsewhere(),
  ]);
  return {
    ...records,
    staffProfiles,
    paymentMethodLabels: settings?.paymentMethodLabels,
    paidElsewhere: isPaidElsewhere
      ? await loadPaidElsewhere(records)
      : { payments: [], paymentAllocations: [] },
  };
}

const dayTables = [
  'sales',
  'saleLines',
  'payments',
  'paymentAllocations',
  'expenses',
  'customers',
  'productVariants',
  'products',
] as const;

async function readDay(dayKey: DayKey, tables: Tables) {
  const [sales, dayPayments, expenses] = await Promise.all([
    tables.byIndex('sales', 'dayKey', [dayKey]),
    tables.byIndex('payments', 'dayKey', [dayKey]),
    tables.byIndex('expenses', 'dayKey', [dayKey]),
  ]);
  const [goods, money] = await Promise.all([readGoods(sales, tables), readMoney(sales, dayPayments, tables)]);
  const customerIds = [...sales, ...money.payments].map(({ customerId }) => customerId);
  return { sales, expenses, ...goods, ...money, customers: await tables.byIds('customers', customerIds) };
}

async function readGoods(sales: readonly Sale[], tables: Tables) {
  const saleLines = await tables.byIndex('saleLines', 'saleId', idsOf(sales));
  const variantIds = saleLines.map(({ variantId }) => variantId);
  const variants = await tables.byIds('productVariants', variantIds);
  const productIds = variants.map(({ productId }) => productId);
  return { saleLines, variants, products: await tables.byIds('products', productIds) };
}

async function readMoney(sales: readonly Sale[], dayPayments: readonly Payment[], tables: Tables) {
  const [ofSales, allocationsOfSales] = await Promise.all([
    tables.byIndex('payments', 'saleId', idsOf(sales)),
    tables.byIndex('paymentAllocations', 'saleId', idsOf(sales)),
  ]);
  const named = uniqueById([...dayPayments, ...ofSales]);
  const [allocated, allocations, voidedSettlementPaymentIds] = await Promise.all([
    tables.byIds(
      'payments',
      allocationsOfSales.map(({ paymentId }) => paymentId),
    ),
    tables.byIndex('paymentAllocations', 'paymentId', idsOf(named)),
    findVoidedSettlements(dayPayments, tables),
  ]);
  return {
    payments: uniqueById([...named, ...allocated]),
    paymentAllocations: uniqueById([...allocationsOfSales, ...allocations]),
    voidedSettlementPaymentIds,
  };
}

const idsOf = (rows: readonly { id: string }[]) => rows.map(({ id }) => id);
