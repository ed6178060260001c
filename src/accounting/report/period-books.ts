// What the books say of a period.
import type { Payment } from '../../domain/records/payments';
import { countReportDays, type DayRows, type ReportDay } from './report-days';
import { type SoldGoods, sumSoldGoods } from './sold-goods';

export interface PeriodBooks {
  days: readonly ReportDay[];
  /** Null where they take longer than the rest. */
  goods: readonly SoldGoods[] | null;
  /** Those that hold. */
  settlements: readonly Payment[];
}

export function countPeriodBooks(rows: DayRows): PeriodBooks {
  return {
    days: countReportDays(rows),
    goods: sumSoldGoods(rows.sales, rows.saleLines),
    settlements: rows.countedPayments.filter(isSettlement),
  };
}

export const isSettlement = ({ kind }: Payment) => kind === 'settlement';
