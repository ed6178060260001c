import { groupBy } from '../../domain/collections';
import { formatDayKey } from '../../domain/format/dates';
import { addPeriodSums, collectedTotalOfMethods, type ReportDay } from './report-days';
import { type ReportTextOptions, reportMoneyLabel, shortDayLabel, weekdayShortLabel } from './report-labels';
import { type ReportRange, rangeDayKeys } from './report-periods';
import type { DailySalesRow } from './report-rows';

/** Every day of the period, also one without sales; none when the period is a single day or too long. */
export function buildDailySalesRows(
  days: readonly ReportDay[],
  range: ReportRange,
  options: ReportTextOptions,
): DailySalesRow[] {
  const dayKeys = rangeDayKeys(range);
  if (dayKeys.length < 2) return [];
  const storesOfDay = groupBy(days, ({ dayKey }) => dayKey);
  return dayKeys.map((dayKey) => {
    const { finalizedSalesCount, grossSalesTotal, methods } = addPeriodSums(storesOfDay.get(dayKey) ?? []);
    const collectedTotal = collectedTotalOfMethods(methods);
    return {
      dayKey,
      dayLabel: shortDayLabel(dayKey, options.locale),
      weekdayLabel: weekdayShortLabel(dayKey, options.locale),
      fullDayLabel: formatDayKey(dayKey, options.locale),
      salesCount: finalizedSalesCount,
      grossSalesTotal,
      grossSalesLabel: reportMoneyLabel(grossSalesTotal, options),
      collectedTotal,
      collectedLabel: reportMoneyLabel(collectedTotal, options),
    };
  });
}
