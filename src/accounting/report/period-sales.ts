// Which sales of a period count for what. A sale belongs to its business day.
import { isDayKeyInRange } from '../../domain/format/days';
import type { Sale } from '../../domain/records/sales';
import type { ReportRange } from './report-periods';

export interface SalesByMeaning {
  /** All that holds: goods sales, returns and debt entries. */
  finalized: Sale[];
  goodsSales: Sale[];
  returns: Sale[];
  /** The records that voids leave, on the day of the sale that they cancel. */
  voids: Sale[];
}

export function sortOutSales(sales: readonly Sale[]): SalesByMeaning {
  const finalized = sales.filter(({ status }) => status === 'finalized');
  const withGoods = finalized.filter(isNoDebtEntry);
  return {
    finalized,
    goodsSales: withGoods.filter(({ saleType }) => saleType !== 'return'),
    returns: withGoods.filter(({ saleType }) => saleType === 'return'),
    voids: sales.filter((sale) => sale.status === 'void-reversal' && isNoDebtEntry(sale)),
  };
}

/** The sales history shows voided sales themselves in place of the records of their voids. */
export function isSalesHistorySale(sale: Sale): boolean {
  return sale.status !== 'void-reversal' && isNoDebtEntry(sale);
}

export function rowsOfPeriod<Row extends { dayKey: string }>(
  rows: readonly Row[],
  { startDayKey, endDayKey }: ReportRange,
): Row[] {
  return rows.filter(({ dayKey }) => isDayKeyInRange(dayKey, startDayKey, endDayKey));
}

function isNoDebtEntry({ originType }: Sale): boolean {
  return originType !== 'opening-balance';
}
