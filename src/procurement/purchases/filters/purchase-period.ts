// The days of order that the list and the report of the purchases are held to.
import { addDaysToDayKey, type DayKey } from '../../../domain/format/days';
import type { UiLocale } from '../../../domain/text/translate';
import { translateFiltersText } from './filters-texts';

export type PurchasePeriod =
  { type: 'all' } | { type: 'days'; days: 7 | 30 } | { type: 'custom'; from: DayKey; to: DayKey };

/** Both days are included. */
export interface DayRange {
  startDayKey: DayKey;
  endDayKey: DayKey;
}

/** Null for all time. */
export function purchasePeriodRange(period: PurchasePeriod, today: DayKey): DayRange | null {
  if (period.type === 'all') return null;
  if (period.type === 'custom') return { startDayKey: period.from, endDayKey: period.to };
  return { startDayKey: addDaysToDayKey(today, 1 - period.days), endDayKey: today };
}

export function purchasePeriodLabel(period: PurchasePeriod, locale: UiLocale): string {
  if (period.type === 'custom') return `${monthAndDay(period.from)} — ${monthAndDay(period.to)}`;
  if (period.type === 'all') return translateFiltersText(locale, 'mobileProcurement.period.all');
  return translateFiltersText(
    locale,
    period.days === 7 ? 'mobileProcurement.period.sevenDays' : 'mobileProcurement.period.thirtyDays',
  );
}

const monthAndDay = (dayKey: DayKey) => dayKey.slice(5);
