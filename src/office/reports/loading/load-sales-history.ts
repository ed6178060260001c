// Reads the sales behind the figures, and what the list of them says of each.
import { customerNamer } from '../../../accounting/report/customer-names';
import { loadOpenSales } from '../../../accounting/report/open-sales';
import { isSalesHistorySale } from '../../../accounting/report/period-sales';
import type { ReportDay } from '../../../accounting/report/report-days';
import type { SalesHistoryInput } from '../../../accounting/report/sales-history-rows';
import type { LocalPendingChange } from '../../../domain/commands/sync-records';
import type { DayKey } from '../../../domain/format/days';
import { normalizeForSearch } from '../../../domain/records/names';
import type { Sale } from '../../../domain/records/sales';
import type { UiLocale } from '../../../domain/text/translate';
import { loadOverlayPendingChanges } from '../../../store/overlay';
import { readTables } from '../../../store/read-tables';
import { uniqueById } from '../../../store/record-lists';
import type { Tables } from '../../../store/stored-tables';
import { loadLocalCustomers, loadRecordsWhere } from '../../../store/table-readers';
import { isInReportScope, type RecordScope } from '../scope/report-scope';
import { loadNewest } from './load-newest';
import { matchesSalesFilter, type SalesFilter } from './sales-filter';

type SalesHistoryRecords = Required<
  Pick<
    SalesHistoryInput,
    'sales' | 'saleLines' | 'payments' | 'customers' | 'saleBalanceRows' | 'returnOffsets'
  >
>;

export interface SalesRequest {
  /** Of the period and the stores that the report speaks of. */
  days: readonly ReportDay[];
  scope: RecordScope;
}

const historyTables = ['sales', 'saleLines', 'payments', 'paymentAllocations'] as const;

export interface LoadedSales {
  records: SalesHistoryRecords;
  /** Null where these are all. */
  countByFilter: Record<SalesFilter, number> | null;
}

export async function loadSalesHistory({ days, scope }: SalesRequest): Promise<LoadedSales> {
  const pending = await loadOverlayPendingChanges();
  const records = await readHistory(pending, (tables) => readSales(dayKeysOf(days), scope, tables));
  return { records, countByFilter: null };
}

/** What is wanted of a long history, which a phone may not be able to hold. */
export interface WantedSales {
  filter: SalesFilter;
  /** A part of the customer's name. */
  query: string;
  count: number;
}

export const newestSales: WantedSales = { filter: 'all', query: '', count: 100 };

const daysPerPart = 15;

export async function loadNewestSales(
  { days, scope }: SalesRequest,
  { filter, query, count }: WantedSales,
  locale: UiLocale,
): Promise<LoadedSales> {
  const pending = await loadOverlayPendingChanges();
  const dayKeys = dayKeysOf(days);
  const openSales = (await loadOpenSales(pending)).filter(
    (sale) => !sale.isDebtEntry && dayKeys.has(sale.dayKey) && isInReportScope(sale, scope),
  );
  const openIds = new Set(openSales.map(({ id }) => id));
  const { isCalledSo, theirDays } = await findCustomers(query, pending, locale);
  const isWanted = (sale: Sale) =>
    isCalledSo(sale.customerId) &&
    matchesSalesFilter(
      { status: sale.status, isReturn: sale.saleType === 'return', hasOutstandingDebt: openIds.has(sale.id) },
      filter,
    );
  const openDays = new Set(openSales.map(({ dayKey }) => dayKey));
  const mayHaveWanted: Record<SalesFilter, (day: ReportDay) => boolean> = {
    all: ({ salesRowCount }) => salesRowCount > 0,
    debt: ({ dayKey }) => openDays.has(dayKey),
    returns: ({ returnSalesCount }) => returnSalesCount > 0,
    voided: ({ salesRowCount, finalizedSalesCount, returnSalesCount }) =>
      salesRowCount > finalizedSalesCount + returnSalesCount,
  };
  const sales = await loadNewest({
    days: days.filter((day) => mayHaveWanted[filter](day) && (theirDays?.has(day.dayKey) ?? true)),
    daysPerPart,
    count,
    load: async (someDays) => {
      const sales = await readTables(['sales'], pending, (tables) => readSales(someDays, scope, tables));
      return sales.filter(isWanted);
    },
    timeOf: ({ finalizedAt }) => finalizedAt,
    compare: (left, right) => right.finalizedAt - left.finalizedAt,
  });
  const countOf = (countIn: (day: ReportDay) => number) => days.reduce((sum, day) => sum + countIn(day), 0);
  const all = countOf(({ salesRowCount }) => salesRowCount);
  const returns = countOf(({ returnSalesCount }) => returnSalesCount);
  const finalized = countOf(({ finalizedSalesCount }) => finalizedSalesCount);
  return {
    records: await readHistory(pending, async () => sales),
    countByFilter: { all, debt: openSales.length, returns, voided: all - returns - finalized },
  };
}

const dayKeysOf = (days: readonly ReportDay[]) => new Set(days.map(({ dayKey }) => dayKey));

async function readSales(dayKeys: Iterable<DayKey>, scope: RecordScope, tables: Tables): Promise<Sale[]> {
  const sales = await tables.byIndex('sales', 'dayKey', dayKeys);
  return sales.filter((sale) => isSalesHistorySale(sale) && isInReportScope(sale, scope));
}

/** The days on which so few have bought are known at once. */
const fewCustomers = 100;

async function findCustomers(query: string, pending: readonly LocalPendingChange[], locale: UiLocale) {
  const wanted = normalizeForSearch(query);
  if (wanted === '') return { isCalledSo: () => true, theirDays: null };
  const customers = await loadLocalCustomers(pending);
  const nameOf = customerNamer(customers, locale);
  const found = new Map<string | null, boolean>();
  const isCalledSo = (customerId: string | null) => {
    const isFound = found.get(customerId) ?? normalizeForSearch(nameOf(customerId)).includes(wanted);
    found.set(customerId, isFound);
    return isFound;
  };
  const ids = customers.map(({ id }) => id).filter(isCalledSo);
  const isNobodyInParticular = isCalledSo(null) || isCalledSo('unknown');
  if (isNobodyInParticular || ids.length > fewCustomers) return { isCalledSo, theirDays: null };
  const sales = await readTables(['sales'], pending, (tables) => tables.byIndex('sales', 'customerId', ids));
  return { isCalledSo, theirDays: new Set(sales.map(({ dayKey }) => dayKey)) };
}

async function readHistory(
  pending: readonly LocalPendingChange[],
  readSales: (tables: Tables) => Promise<Sale[]>,
): Promise<SalesHistoryRecords> {
  const records = await readTables(historyTables, pending, async (tables) => {
    const sales = await readSales(tables);
    const saleIds = sales.map(({ id }) => id);
    const [saleLines, paymentAllocations, paymentsOfSales] = await Promise.all([
      tables.byIndex('saleLines', 'saleId', saleIds),
      tables.byIndex('paymentAllocations', 'saleId', saleIds),
      tables.byIndex('payments', 'saleId', saleIds),
    ]);
    const returns = paymentsOfSales.filter(({ kind }) => kind === 'return-debt-offset');
    const [allocatedPayments, returnOffsets] = await Promise.all([
      tables.byIds(
        'payments',
        paymentAllocations.map(({ paymentId }) => paymentId),
      ),
      tables.byIndex(
        'paymentAllocations',
        'paymentId',
        returns.map(({ id }) => id),
      ),
    ]);
    const payments = uniqueById([...allocatedPayments, ...paymentsOfSales]);
    return {
      sales,
      saleLines,
      payments: paymentsOfSales,
      saleBalanceRows: { payments, paymentAllocations },
      returnOffsets,
    };
  });
  const customerIds = records.sales.map(({ customerId }) => customerId);
  return { ...records, customers: await loadRecordsWhere('customers', 'id', customerIds, pending) };
}
