// How a period is called on the screen.
import { shortDayLabel } from '../../../accounting/report/report-labels';
import { type ReportRange, rangeCalendarMonth } from '../../../accounting/report/report-periods';
import { formatDayKey, formatMonthYear } from '../../../domain/format/dates';
import type { DayKey } from '../../../domain/format/days';
import type { UiLocale } from '../../../domain/text/translate';
import { translateReportsText } from '../texts/reports-texts';
import { quickPeriodOf } from './quick-periods';

/**
 * The order of the tests makes the shortest name win: all time, then a whole calendar month, then
 * a single day, then a span. A range from 1 to 31 March is thus called by its month and not by its
 * two days.
 */
export function formatReportRangeLabel(range: ReportRange, locale: UiLocale): string {
  if (range.preset === 'all') return translateReportsText(locale, 'mobileReports.range.all');
  const month = rangeCalendarMonth(range);
  if (month) return formatMonthYear(month.year, month.month, locale);
  // The formatted days are compared, so a range that starts and ends on the same day names it
  // once.
  const [start, end] = [formatDayKey(range.startDayKey, locale), formatDayKey(range.endDayKey, locale)];
  return start === end ? start : translateReportsText(locale, 'mobileReports.range.span', { start, end });
}

/** The period as one speaks of it today. */
export function reportContextLabel(range: ReportRange, todayDayKey: DayKey, locale: UiLocale): string {
  const label = formatReportRangeLabel(range, locale);
  // Goes by the days alone, so yesterday picked by date in the sheet is still spoken of as
  // yesterday.
  switch (quickPeriodOf(range, todayDayKey)) {
    case 'today':
      return translateReportsText(locale, 'mobileReports.context.today', { range: label });
    case 'yesterday':
      return translateReportsText(locale, 'mobileReports.context.yesterday', { range: label });
    // Writes its own start and end, the start in the short form, instead of using the label from
    // above.
    case '7d':
      return translateReportsText(locale, 'mobileReports.context.week', {
        start: shortDayLabel(range.startDayKey, locale),
        end: formatDayKey(range.endDayKey, locale),
      });
    // A month, all time and any other span have no wording of their own and keep the plain label.
    default:
      return label;
  }
}
