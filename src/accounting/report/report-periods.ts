// The spans of business days that figures are asked for, both ends included.
import { formatMonthYear } from '../../domain/format/dates';
import { addDaysToDayKey, type DayKey, dayKeyToDottedDate, parseDayKey } from '../../domain/format/days';

export type ReportPreset = 'today' | '7d' | '30d' | 'all' | 'custom';

export interface ReportRange {
  preset: ReportPreset;
  startDayKey: DayKey;
  endDayKey: DayKey;
}

export interface CalendarMonth {
  year: number;
  /** January is 1. */
  month: number;
}

/** Longer periods are not told day by day. */
export const trendDayLimit = 62;

const beforeTheFirstSale: DayKey = '0000-01-01';
const dayMs = 86_400_000;

/** Of a preset that names no span of its own, today remains. */
export function periodRangeForPreset(preset: ReportPreset, todayDayKey: DayKey): ReportRange {
  const since = (startDayKey: DayKey) => ({ preset, startDayKey, endDayKey: todayDayKey });
  switch (preset) {
    case 'all':
      return since(beforeTheFirstSale);
    case '7d':
      return since(addDaysToDayKey(todayDayKey, -6));
    case '30d':
      return since(addDaysToDayKey(todayDayKey, -29));
    default:
      return { preset: 'today', startDayKey: todayDayKey, endDayKey: todayDayKey };
  }
}

export function customReportRange(startDayKey: DayKey, endDayKey: DayKey): ReportRange {
  return { preset: 'custom', startDayKey, endDayKey };
}

/** A month beyond the year's ends is taken as January or December. */
export function monthReportRange(year: number, month: number): ReportRange {
  const monthInYear = Math.min(Math.max(month, 1), 12);
  const yearAndMonth = `${year}-${String(monthInYear).padStart(2, '0')}`;
  return customReportRange(`${yearAndMonth}-01`, `${yearAndMonth}-${daysInMonth(year, monthInYear)}`);
}

export function daysInMonth(year: number, month: number): number {
  return new Date(Date.UTC(year, month, 0)).getUTCDate();
}

/** The month that the range covers exactly. */
export function rangeCalendarMonth({ startDayKey, endDayKey }: ReportRange): CalendarMonth | null {
  const start = parseDayKey(startDayKey);
  if (start === null) return null;
  const calendarMonth = { year: start.getUTCFullYear(), month: start.getUTCMonth() + 1 };
  const whole = monthReportRange(calendarMonth.year, calendarMonth.month);
  return whole.startDayKey === startDayKey && whole.endDayKey === endDayKey ? calendarMonth : null;
}

export function isValidDayRange(startDayKey: string, endDayKey: string): boolean {
  return startDayKey !== '' && endDayKey !== '' && startDayKey <= endDayKey;
}

/** Russian in either language of the interface. */
export function reportRangeLabelRu(range: ReportRange): string {
  if (range.preset === 'all') return 'Все время';
  const calendarMonth = rangeCalendarMonth(range);
  if (calendarMonth) return formatMonthYear(calendarMonth.year, calendarMonth.month, 'ru');
  const days = new Set([range.startDayKey, range.endDayKey]);
  return [...days].map(dayKeyToDottedDate).join(' - ');
}

export function rangeDayCount({ startDayKey, endDayKey }: ReportRange): number | null {
  const [start, end] = [parseDayKey(startDayKey), parseDayKey(endDayKey)];
  if (start === null || end === null || end < start) return null;
  return (end.getTime() - start.getTime()) / dayMs + 1;
}

/** What a period is compared with: the month before a whole month, otherwise as many days just before it. */
export function previousReportRange(range: ReportRange): ReportRange | null {
  if (range.preset === 'all') return null;
  const calendarMonth = rangeCalendarMonth(range);
  if (calendarMonth) {
    const { year, month } = calendarMonth;
    return month === 1 ? monthReportRange(year - 1, 12) : monthReportRange(year, month - 1);
  }
  const dayCount = rangeDayCount(range);
  if (dayCount === null) return null;
  return customReportRange(
    addDaysToDayKey(range.startDayKey, -dayCount),
    addDaysToDayKey(range.startDayKey, -1),
  );
}

export function rangeDayKeys(range: ReportRange, limit = trendDayLimit): DayKey[] {
  const dayCount = rangeDayCount(range);
  if (dayCount === null || dayCount > limit) return [];
  return Array.from({ length: dayCount }, (_, day) => addDaysToDayKey(range.startDayKey, day));
}
