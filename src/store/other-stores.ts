import type { LocalPendingChange } from '../domain/commands/sync-records';
import type { Payment, PaymentAllocation } from '../domain/records/payments';
import type {
  CustomerPurchaseLine,
  CustomerPurchaseSale,
  StockOverviewLevel,
  StockOverviewLocation,
  StockOverviewStore,
} from '../domain/records/projections';
import type { Sale, SaleLine } from '../domain/records/sales';
import type { StockMovement } from '../domain/records/stock';
import { posDatabase } from './database';
import { uniqueById } from './record-lists';
import { readAllRows } from './rows';
import { readRecordsByIds, readRecordsWhereAnyOf, unsentMovements } from './table-readers';

// What the server tells a seller's device of other stores. No command changes these rows.

export interface StockOverview {
  stores: readonly StockOverviewStore[];
  locations: readonly StockOverviewLocation[];
  levels: readonly StockOverviewLevel[];
  /** What was moved on this phone, in whichever store, and is not in the levels yet. */
  unsent: readonly StockMovement[];
}

/** Without variants the levels of all. */
export async function loadStockOverview(
  variantIds?: readonly string[],
  pendingChanges: readonly LocalPendingChange[] = [],
): Promise<StockOverview> {
  const { stockOverviewStores, stockOverviewLocations, stockOverviewLevels } = posDatabase;
  const [stores, locations, levels] = await Promise.all([
    readAllRows(stockOverviewStores),
    readAllRows(stockOverviewLocations),
    variantIds
      ? readRecordsWhereAnyOf(stockOverviewLevels, 'variantId', variantIds)
      : readAllRows(stockOverviewLevels),
  ]);
  return { stores, locations, levels, unsent: unsentMovements(pendingChanges, variantIds) };
}

export interface CustomerPurchases {
  sales: Sale[];
  saleLines: SaleLine[];
  payments: Payment[];
  paymentAllocations: PaymentAllocation[];
}

/** What the customer bought and paid elsewhere, as far as this device does not hold it itself. */
export async function loadOtherStorePurchases(
  own: { customerId: string } & {
    readonly [List in keyof Omit<CustomerPurchases, 'saleLines'>]: Readonly<CustomerPurchases[List]>;
  },
): Promise<CustomerPurchases> {
  const {
    customerPurchaseSales,
    customerPurchaseLines,
    customerPurchasePayments,
    customerPurchasePaymentAllocations,
  } = posDatabase;
  const [everySale, everyPayment] = await Promise.all([
    readRecordsWhereAnyOf(customerPurchaseSales, 'customerId', [own.customerId]),
    readRecordsWhereAnyOf(customerPurchasePayments, 'customerId', [own.customerId]),
  ]);
  if (everySale.length === 0 && everyPayment.length === 0) {
    return { sales: [], saleLines: [], payments: [], paymentAllocations: [] };
  }
  const sales = withoutThoseOf(own.sales, everySale.filter(isFullPurchaseSale));
  const payments = withoutThoseOf(own.payments, everyPayment);
  const [lines, allocationsToSales, allocationsOfPayments] = await Promise.all([
    readRecordsWhereAnyOf(customerPurchaseLines, 'saleId', idsOf(sales)),
    readRecordsWhereAnyOf(customerPurchasePaymentAllocations, 'saleId', idsOf([...own.sales, ...sales])),
    readRecordsWhereAnyOf(
      customerPurchasePaymentAllocations,
      'paymentId',
      idsOf([...own.payments, ...payments]),
    ),
  ]);
  return {
    sales,
    saleLines: lines.filter(isFullPurchaseLine),
    payments,
    paymentAllocations: withoutThoseOf(
      own.paymentAllocations,
      uniqueById([...allocationsToSales, ...allocationsOfPayments]),
    ),
  };
}

/** Only a seller's phone is told of them: an owner's has it all in its own tables. */
export async function hasPaymentsElsewhere(): Promise<boolean> {
  const { customerPurchasePayments, customerPurchasePaymentAllocations } = posDatabase;
  const tables = [customerPurchasePayments, customerPurchasePaymentAllocations];
  return (await Promise.all(tables.map((table) => table.count()))).some((count) => count > 0);
}

/** What other stores' money has paid of these sales, and what these payments have paid there. */
export async function loadPaidElsewhere(
  own: { readonly [List in keyof Omit<CustomerPurchases, 'saleLines'>]: Readonly<CustomerPurchases[List]> },
): Promise<Pick<CustomerPurchases, 'payments' | 'paymentAllocations'>> {
  const { customerPurchasePayments, customerPurchasePaymentAllocations } = posDatabase;
  const [ofSales, toSales, ofPayments] = await Promise.all([
    readRecordsWhereAnyOf(customerPurchasePayments, 'saleId', idsOf(own.sales)),
    readRecordsWhereAnyOf(customerPurchasePaymentAllocations, 'saleId', idsOf(own.sales)),
    readRecordsWhereAnyOf(customerPurchasePaymentAllocations, 'paymentId', idsOf(own.payments)),
  ]);
  const paymentAllocations = withoutThoseOf(own.paymentAllocations, uniqueById([...toSales, ...ofPayments]));
  const ownPaymentIds = new Set(idsOf(own.payments));
  const paymentIds = [...own.paymentAllocations, ...paymentAllocations].map(({ paymentId }) => paymentId);
  const allocated = await readRecordsByIds(
    customerPurchasePayments,
    paymentIds.filter((id) => !ownPaymentIds.has(id)),
  );
  return {
    payments: withoutThoseOf(own.payments, uniqueById([...ofSales, ...allocated])),
    paymentAllocations,
  };
}

/** What the customer took and brought back elsewhere, also where the amounts are none of this member's business. */
export async function loadOtherStoreGoods(
  customerId: string,
  ownSales: readonly Sale[],
  isWanted: (sale: CustomerPurchaseSale) => boolean = () => true,
): Promise<{ sales: CustomerPurchaseSale[]; saleLines: CustomerPurchaseLine[] }> {
  const { customerPurchaseSales, customerPurchaseLines } = posDatabase;
  const everySale = await readRecordsWhereAnyOf(customerPurchaseSales, 'customerId', [customerId]);
  const sales = withoutThoseOf(ownSales, everySale).filter(isWanted);
  return { sales, saleLines: await readRecordsWhereAnyOf(customerPurchaseLines, 'saleId', idsOf(sales)) };
}

/** Whether the own tables of a seller's phone may lack part of what the customer has bought and paid. */
export async function isKnownElsewhere(customerId: string): Promise<boolean> {
  const { customerPurchaseSales, customerPurchasePayments } = posDatabase;
  const counts = await Promise.all(
    [customerPurchaseSales, customerPurchasePayments].map((table) =>
      table.where({ customerId }).limit(1).count(),
    ),
  );
  return counts.some((count) => count > 0);
}

/** The goods of one of these sales. */
export async function loadOtherStoreSaleLines(saleIds: Iterable<string>): Promise<SaleLine[]> {
  const lines = await readRecordsWhereAnyOf(posDatabase.customerPurchaseLines, 'saleId', saleIds);
  return lines.filter(isFullPurchaseLine);
}

/** Of stores that the member may not see, the server sends rows without amounts. */
function isFullPurchaseSale(sale: CustomerPurchaseSale): sale is Sale {
  return 'total' in sale;
}

function isFullPurchaseLine(line: CustomerPurchaseLine): line is SaleLine {
  return 'lineTotal' in line;
}

function withoutThoseOf<Row extends { id: string }>(
  own: readonly { id: string }[],
  rows: readonly Row[],
): Row[] {
  const ownIds = new Set(idsOf(own));
  return rows.filter(({ id }) => !ownIds.has(id));
}

function idsOf(rows: readonly { id: string }[]): string[] {
  return rows.map(({ id }) => id);
}
