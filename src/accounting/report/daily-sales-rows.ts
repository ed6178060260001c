import { groupBy } from '../../domain/collections';
import { formatDayKey } from '../../domain/format/dates';
import { sumMoneyAmounts } from '../../domain/format/money';
import type { Payment } from '../../domain/records/payments';
import type { Sale } from '../../domain/records/sales';
import { collectedTotalOf } from './counted-payments';
import { type ReportTextOptions, reportMoneyLabel, shortDayLabel, weekdayShortLabel } from './report-labels';
import { type ReportRange, rangeDayKeys } from './report-periods';
import type { DailySalesRow } from './report-rows';

/** Every day of the period, also one without sales; none when the period is a single day or too long. */
export function buildDailySalesRows({
  range,
  goodsSales,
  countedPayments,
  options,
}: {
  range: ReportRange;
  goodsSales: readonly Sale[];
  countedPayments: readonly Payment[];
  options: ReportTextOptions;
}): DailySalesRow[] {
  const dayKeys = rangeDayKeys(range);
  if (dayKeys.length < 2) return [];
  const salesByDay = groupBy(goodsSales, ({ dayKey }) => dayKey);
  const paymentsByDay = groupBy(countedPayments, ({ dayKey }) => dayKey);
  return dayKeys.map((dayKey) => {
    const sales = salesByDay.get(dayKey) ?? [];
    const grossSalesTotal = sumMoneyAmounts(sales.map(({ total }) => total));
    const collectedTotal = collectedTotalOf(paymentsByDay.get(dayKey) ?? []);
    return {
      dayKey,
      dayLabel: shortDayLabel(dayKey, options.locale),
      weekdayLabel: weekdayShortLabel(dayKey, options.locale),
      fullDayLabel: formatDayKey(dayKey, options.locale),
      salesCount: sales.length,
      grossSalesTotal,
      grossSalesLabel: reportMoneyLabel(grossSalesTotal, options),
      collectedTotal,
      collectedLabel: reportMoneyLabel(collectedTotal, options),
    };
  });
}
