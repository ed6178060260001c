/*
 * Translates between names of periods and ranges of days, in both directions. A quick period or a
 * request from the sheet becomes a range, and a range is traced back to the quick period that
 * covers the same days. Today is passed in by the caller throughout, so results depend on the
 * arguments and not on a clock read here.
 */
import {
  customReportRange,
  monthReportRange,
  periodRangeForPreset,
  type ReportPreset,
  type ReportRange,
} from '../../../accounting/report/report-periods';
import { addDaysToDayKey, type DayKey } from '../../../domain/format/days';
import type { ReportsTextKey } from '../texts/reports-texts';

export type QuickPeriod = 'today' | 'yesterday' | '7d' | 'month';

export const quickPeriodOptions: readonly { value: QuickPeriod; label: ReportsTextKey }[] = [
  { value: 'today', label: 'mobileReports.rangeControls.preset.today' },
  { value: 'yesterday', label: 'mobileReports.quickPeriod.yesterday' },
  { value: '7d', label: 'mobileReports.rangeControls.preset.7d' },
  { value: 'month', label: 'mobileReports.filterSheet.period.month' },
];

/**
 * Relies on the year and month standing at fixed places in the key: "2026-12-24" is cut into 2026
 * and 12.
 */
export function monthRangeOfDayKey(dayKey: DayKey): ReportRange {
  return monthReportRange(Number(dayKey.slice(0, 4)), Number(dayKey.slice(5, 7)));
}

export function quickPeriodRange(period: QuickPeriod, todayDayKey: DayKey): ReportRange {
  if (period === 'month') return monthRangeOfDayKey(todayDayKey);
  if (period !== 'yesterday') return periodRangeForPreset(period, todayDayKey);
  // There is no preset for yesterday, so it becomes a custom range with the same day at both ends.
  const yesterday = addDaysToDayKey(todayDayKey, -1);
  return customReportRange(yesterday, yesterday);
}

/**
 * "All time" goes on with the days. A span of days keeps them after midnight as well: its figures must not turn into
 * those of other days while somebody reads them.
 */
export function rangeOnDay(range: ReportRange, todayDayKey: DayKey): ReportRange {
  // Ranges other than all time are returned as the same object.
  return range.preset === 'all' ? periodRangeForPreset('all', todayDayKey) : range;
}

/** Only the days count, however they were chosen. */
export function quickPeriodOf(range: ReportRange, todayDayKey: DayKey): QuickPeriod | 'all' | 'custom' {
  // Tested first, because none of the quick periods stands for all time.
  if (range.preset === 'all') return 'all';
  const isSamePeriod = ({ value }: { value: QuickPeriod }) => {
    const { startDayKey, endDayKey } = quickPeriodRange(value, todayDayKey);
    return startDayKey === range.startDayKey && endDayKey === range.endDayKey;
  };
  // A range chosen as today on 24 December matches yesterday once today is the 25th, as its days
  // stay put while the quick periods move. A span that matches none is custom.
  return quickPeriodOptions.find(isSamePeriod)?.value ?? 'custom';
}

/** What the period sheet asks for. */
export type ReportPeriodRequest =
  | { mode: Exclude<ReportPreset, 'custom'> }
  | { mode: 'month'; year: number; month: number }
  | { mode: 'day'; dayKey: DayKey }
  | { mode: 'period'; startDayKey: DayKey; endDayKey: DayKey };

/**
 * Today matters only to the presets; the other modes bring their own dates. A single day turns
 * into a custom range that starts and ends on it, which the sheet later recognises as a day again.
 */
export function requestedRange(request: ReportPeriodRequest, todayDayKey: DayKey): ReportRange {
  switch (request.mode) {
    case 'month':
      return monthReportRange(request.year, request.month);
    case 'day':
      return customReportRange(request.dayKey, request.dayKey);
    case 'period':
      return customReportRange(request.startDayKey, request.endDayKey);
    default:
      return periodRangeForPreset(request.mode, todayDayKey);
  }
}
