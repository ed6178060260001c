// A short period is read from its rows, any other from what is kept of all the years.
import type { LocalPendingChange } from '../../domain/commands/sync-records';
import type { DayKey } from '../../domain/format/days';
import { isKept } from '../../store/kept-states';
import { readTables } from '../../store/read-tables';
import { readDayRows, readDebtPayments } from './day-rows';
import { loadReportDays, reportDays } from './kept-report-days';
import { countPeriodBooks, isSettlement, type PeriodBooks } from './period-books';
import { rowsOfPeriod } from './period-sales';
import { type ReportRange, rangeDayKeys } from './report-periods';
import { loadEverSoldGoods, type SoldGoods, subtractGoods, sumSoldGoods } from './sold-goods';

type PendingChanges = readonly LocalPendingChange[];

export async function loadPeriodBooks(range: ReportRange, pending: PendingChanges): Promise<PeriodBooks> {
  const dayKeys = rangeDayKeys(range);
  const isShort = dayKeys.length > 0 && dayKeys.length <= shortDayCount;
  // A month read from its rows takes a second, but the first count of all the years takes far longer.
  if (isShort || (dayKeys.length > 0 && !isKept(reportDays.name))) {
    return readTables(bookTables, pending, async (tables) =>
      countPeriodBooks(await readDayRows(dayKeys, tables)),
    );
  }
  const days = rowsOfPeriod(await loadReportDays(pending), range);
  const debtPayments = await readTables(bookTables, pending, (tables) => readDebtPayments(tables, dayKeys));
  return { days, goods: null, settlements: rowsOfPeriod(debtPayments.filter(isSettlement), range) };
}

const shortDayCount = 7;
const bookTables = ['sales', 'saleLines', 'payments', 'paymentAllocations'] as const;

/** Where the period is most of all the years, what was sold on the other days is taken off the whole. */
export async function loadSoldGoods(
  range: ReportRange,
  pending: PendingChanges,
): Promise<readonly SoldGoods[]> {
  const everyDay = await loadReportDays(pending);
  const inPeriod = new Set(rowsOfPeriod(everyDay, range).map(({ dayKey }) => dayKey));
  const others = new Set(everyDay.map(({ dayKey }) => dayKey).filter((dayKey) => !inPeriod.has(dayKey)));
  return inPeriod.size <= others.size
    ? readGoodsOfDays([...inPeriod], pending)
    : subtractGoods(await loadEverSoldGoods(pending), await readGoodsOfDays([...others], pending));
}

/** So many days' sales fit well into a cheap phone's memory. */
const daysPerPart = 31;

async function readGoodsOfDays(dayKeys: readonly DayKey[], pending: PendingChanges): Promise<SoldGoods[]> {
  const goods: SoldGoods[] = [];
  for (let from = 0; from < dayKeys.length; from += daysPerPart) {
    const part = dayKeys.slice(from, from + daysPerPart);
    const ofPart = await readTables(['sales', 'saleLines'], pending, async (tables) => {
      const sales = await tables.byIndex('sales', 'dayKey', part);
      const saleIds = sales.map(({ id }) => id);
      return sumSoldGoods(sales, await tables.byIndex('saleLines', 'saleId', saleIds));
    });
    goods.push(...ofPart);
  }
  return goods;
}
