// Which sales of a period count for what. A sale belongs to its business day.
import { isDayKeyInRange } from '../../domain/format/days';
import type { Sale } from '../../domain/records/sales';
import type { ReportRange } from './report-periods';

export interface PeriodSales {
  /** All that holds: goods sales, returns and debt entries. */
  finalized: Sale[];
  goodsSales: Sale[];
  returns: Sale[];
  /** The records that voids leave, on the day of the sale that they cancel. */
  voids: Sale[];
}

export function salesOfPeriod(sales: readonly Sale[], range: ReportRange): PeriodSales {
  const ofPeriod = rowsOfPeriod(sales, range);
  const finalized = ofPeriod.filter(({ status }) => status === 'finalized');
  const withGoods = finalized.filter(isNoDebtEntry);
  return {
    finalized,
    goodsSales: withGoods.filter(({ saleType }) => saleType !== 'return'),
    returns: withGoods.filter(({ saleType }) => saleType === 'return'),
    voids: ofPeriod.filter((sale) => sale.status === 'void-reversal' && isNoDebtEntry(sale)),
  };
}

/** The sales history shows voided sales themselves in place of the records of their voids. */
export function isSalesHistorySale(sale: Sale, range: ReportRange): boolean {
  return sale.status !== 'void-reversal' && isNoDebtEntry(sale) && isOfPeriod(sale, range);
}

export function countSalesHistorySales(range: ReportRange, sales: readonly Sale[]): number {
  return sales.filter((sale) => isSalesHistorySale(sale, range)).length;
}

export function rowsOfPeriod<Row extends { dayKey: string }>(
  rows: readonly Row[],
  range: ReportRange,
): Row[] {
  return rows.filter((row) => isOfPeriod(row, range));
}

function isOfPeriod({ dayKey }: { dayKey: string }, { startDayKey, endDayKey }: ReportRange): boolean {
  return isDayKeyInRange(dayKey, startDayKey, endDayKey);
}

function isNoDebtEntry({ originType }: Sale): boolean {
  return originType !== 'opening-balance';
}
