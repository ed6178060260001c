// What the chart of the days is drawn from.
import type { DailySalesRow } from '../../../accounting/report/report-rows';
import type { DayKey } from '../../../domain/format/days';
import { getCurrencyLabel } from '../../../domain/format/money';
import { formatNumber } from '../../../domain/format/numbers';
import type { UiLocale } from '../../../domain/text/translate';
import { translateReportsText } from '../texts/reports-texts';

export interface SalesTrend {
  max: number;
  bestDay: DailySalesRow | null;
  average: number;
  emptyDayCount: number;
  /** The days that average and empty days are counted of. */
  countedDayCount: number;
}

/** Days that are still to come have not been without sales. */
export function summarizeTrend(
  rows: readonly DailySalesRow[],
  grossSalesTotal: number,
  todayDayKey: DayKey,
): SalesTrend {
  const max = Math.max(0, ...rows.map((row) => row.grossSalesTotal));
  const past = rows.filter((row) => row.dayKey <= todayDayKey || row.grossSalesTotal > 0);
  const counted = past.length > 0 ? past : rows;
  return {
    max,
    bestDay: max > 0 ? (rows.find((row) => row.grossSalesTotal === max) ?? null) : null,
    average: Math.round(grossSalesTotal / counted.length),
    emptyDayCount: counted.filter((row) => row.grossSalesTotal === 0).length,
    countedDayCount: counted.length,
  };
}

export interface TrendUnitScale {
  /** «млн сум» */
  unitLabel: string;
  /** Without the unit. */
  format: (value: number) => string;
}

/** One unit for all days, as large as the best of them allows. */
export function trendUnitScale(max: number, locale: UiLocale): TrendUnitScale {
  const currency = getCurrencyLabel(locale);
  if (max >= 1_000_000) {
    return {
      unitLabel: `${translateReportsText(locale, 'mobileReports.trend.unitMillion')} ${currency}`,
      format: (value) => formatNumber(Math.round(value / 100_000) / 10, locale),
    };
  }
  if (max >= 10_000) {
    return {
      unitLabel: `${translateReportsText(locale, 'mobileReports.trend.unitThousand')} ${currency}`,
      format: (value) => formatNumber(Math.round(value / 1_000), locale),
    };
  }
  return { unitLabel: currency, format: (value) => formatNumber(Math.round(value), locale) };
}
