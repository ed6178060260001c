// What the period sheet opens with, and what it asks for in the end.
import {
  isValidDayRange,
  type ReportPreset,
  type ReportRange,
  rangeCalendarMonth,
} from '../../../accounting/report/report-periods';
import type { DayKey } from '../../../domain/format/days';
import type { ReportsTextKey } from '../texts/reports-texts';
import type { ReportPeriodRequest } from './quick-periods';

export type PeriodSheetMode = ReportPeriodRequest['mode'];

/**
 * The sheet offers the modes in this order.
 */
export const periodSheetModes: readonly { value: PeriodSheetMode; label: ReportsTextKey }[] = [
  { value: 'today', label: 'mobileReports.rangeControls.preset.today' },
  { value: '7d', label: 'mobileReports.rangeControls.preset.7d' },
  { value: '30d', label: 'mobileReports.rangeControls.preset.30d' },
  { value: 'month', label: 'mobileReports.filterSheet.period.month' },
  { value: 'day', label: 'mobileReports.rangeControls.mode.day' },
  { value: 'period', label: 'mobileReports.rangeControls.mode.period' },
  { value: 'all', label: 'mobileReports.rangeControls.preset.all' },
];

/** The days that were chosen last, offered again where the period in use names none. */
export interface RememberedDays {
  day: DayKey;
  start: DayKey;
  end: DayKey;
}

/**
 * Holds the fields of all modes side by side; the mode says which of them count. An empty string
 * stands for a day that is not filled in.
 */
export interface PeriodForm {
  mode: PeriodSheetMode;
  day: DayKey | '';
  start: DayKey | '';
  end: DayKey | '';
  year: number;
  month: number;
}

/**
 * A preset is its own mode. Custom ranges are told apart by their days: 1 to 30 April opens as a
 * month, 5 to 5 April as a day and 5 to 9 April as a period. The month has to be tested before the
 * rest, or it would open as a period.
 */
export function initialPeriodSheetMode(preset: ReportPreset, range: ReportRange): PeriodSheetMode {
  if (preset !== 'custom') return preset;
  if (rangeCalendarMonth(range)) return 'month';
  return range.startDayKey === range.endDayKey ? 'day' : 'period';
}

export function openPeriodForm(range: ReportRange, remembered: RememberedDays): PeriodForm {
  const { preset, startDayKey, endDayKey } = range;
  // Any range of one day fills this field, the preset for today included.
  const day = startDayKey === endDayKey ? startDayKey : remembered.day;
  // A preset such as seven days leaves the span fields to the remembered days.
  const [start, end] = preset === 'custom' ? [startDayKey, endDayKey] : [remembered.start, remembered.end];
  // Without a whole month in use, the picker starts at the month of the remembered day:
  // "2026-12-24" gives 2026 and 12.
  const { year, month } = rangeCalendarMonth(range) ?? {
    year: Number(remembered.day.slice(0, 4)),
    month: Number(remembered.day.slice(5, 7)),
  };
  return { mode: initialPeriodSheetMode(preset, range), day, start, end, year, month };
}

/**
 * Looks only at the fields of the chosen mode, so an empty day does not block a month.
 */
export function periodFormError({ mode, day, start, end }: PeriodForm): ReportsTextKey | null {
  if (mode === 'day' && day === '') return 'mobileReports.rangeControls.error.invalidDate';
  if (mode === 'period' && !isValidDayRange(start, end)) {
    return 'mobileReports.rangeControls.error.invalidRange';
  }
  return null;
}

/**
 * Drops the fields the mode does not use. Days are passed on as they stand, so the form must have
 * been checked before.
 */
export function buildPeriodRequest({ mode, day, start, end, year, month }: PeriodForm): ReportPeriodRequest {
  switch (mode) {
    case 'month':
      return { mode, year, month };
    case 'day':
      return { mode, dayKey: day };
    case 'period':
      return { mode, startDayKey: start, endDayKey: end };
    default:
      return { mode };
  }
}
