// Reads what the figures of a period are worked out from, of all stores: another choice of stores needs no new reading.
import { loadPeriodBooks, loadSoldGoods } from '../../../accounting/report/load-period-books';
import type { PeriodBooks } from '../../../accounting/report/period-books';
import type { ReportRange } from '../../../accounting/report/report-periods';
import type { ReportNames } from '../../../accounting/report/report-summary-types';
import type { SoldGoods } from '../../../accounting/report/sold-goods';
import type { LocalPendingChange } from '../../../domain/commands/sync-records';
import type { Expense } from '../../../domain/records/expenses';
import { type Goods, loadCurrentGoods, withGoodsOf } from '../../../store/figures/current-goods';
import { loadOverlayPendingChanges } from '../../../store/overlay';
import { isNotVoided } from '../../../store/record-lists';
import {
  loadBusinessStaffProfiles,
  loadLocalAppSettings,
  loadRecordsBetween,
  loadRecordsWhere,
} from '../../../store/table-readers';
import { createQueryProgressTracker, type ReportLoadProgress } from './load-progress';

export interface ReportData {
  books: PeriodBooks;
  expenses: readonly Expense[];
  names: Omit<ReportNames, 'locale'>;
}

export async function loadReportData(
  range: ReportRange,
  onProgress?: (progress: ReportLoadProgress) => void,
): Promise<ReportData> {
  const { startDayKey, endDayKey } = range;
  const pending = await loadOverlayPendingChanges();
  const track = createQueryProgressTracker(onProgress);
  const readBooks = loadPeriodBooks(range, pending);
  const [settings, staffProfiles, expenses] = await Promise.all([
    track(loadLocalAppSettings(pending).then((record) => (record ? [record] : []))),
    track(loadBusinessStaffProfiles()),
    track(loadRecordsBetween('expenses', startDayKey, endDayKey, pending)),
    track(readBooks.then(({ days }) => days)),
  ]);
  const books = await readBooks;
  const customerIds = books.settlements.map(({ customerId }) => customerId);
  const variantIds = books.goods?.map(({ variantId }) => variantId) ?? [];
  const readGoods = loadNames(variantIds, pending);
  const [customers, { products, variants }] = await Promise.all([
    track(loadRecordsWhere('customers', 'id', customerIds, pending)),
    readGoods,
    track(readGoods.then((goods) => goods.variants)),
  ]);
  return {
    books,
    expenses: expenses.filter(isNotVoided),
    names: {
      products,
      variants,
      customers,
      staffProfiles,
      paymentMethodLabels: settings[0]?.paymentMethodLabels,
      moneyConfig: settings[0]?.moneyConfig,
    },
  };
}

/** With the names of the goods, most of which may be archived by now. */
export interface NamedSoldGoods extends Goods {
  sold: readonly SoldGoods[];
}

/** Those of a long period come after its figures. */
export async function loadNamedSoldGoods(range: ReportRange): Promise<NamedSoldGoods> {
  const pending = await loadOverlayPendingChanges();
  const sold = await loadSoldGoods(range, pending);
  const variantIds = sold.map(({ variantId }) => variantId);
  return { sold, ...(await loadNames(variantIds, pending)) };
}

/** Most of what was sold lately is still offered, and so in memory. */
async function loadNames(
  variantIds: readonly string[],
  pending: readonly LocalPendingChange[],
): Promise<Goods> {
  return withGoodsOf(variantIds, await loadCurrentGoods(pending), pending);
}

export function withSoldGoods(data: ReportData, { sold, products, variants }: NamedSoldGoods): ReportData {
  return {
    ...data,
    books: { ...data.books, goods: sold },
    names: { ...data.names, products, variants },
  };
}
