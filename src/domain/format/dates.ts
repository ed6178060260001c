import type { UiLocale } from '../text/translate';
import { type DayKey, type Instant, parseDayKey, toClockTime, toDayKey } from './days';

export const monthNames: Readonly<Record<UiLocale, readonly string[]>> = {
  ru: [
    'Январь',
    'Февраль',
    'Март',
    'Апрель',
    'Май',
    'Июнь',
    'Июль',
    'Август',
    'Сентябрь',
    'Октябрь',
    'Ноябрь',
    'Декабрь',
  ],
  'uz-Latn': [
    'Yanvar',
    'Fevral',
    'Mart',
    'Aprel',
    'May',
    'Iyun',
    'Iyul',
    'Avgust',
    'Sentabr',
    'Oktabr',
    'Noyabr',
    'Dekabr',
  ],
};

/** Sunday first, as the platform counts weekdays. */
const weekdayNames: Readonly<Record<UiLocale, readonly string[]>> = {
  ru: ['Воскресенье', 'Понедельник', 'Вторник', 'Среда', 'Четверг', 'Пятница', 'Суббота'],
  'uz-Latn': ['Yakshanba', 'Dushanba', 'Seshanba', 'Chorshanba', 'Payshanba', 'Juma', 'Shanba'],
};

const dateSeparators: Readonly<Record<UiLocale, string>> = { ru: '.', 'uz-Latn': '/' };

function assertValidInstant(instant: Instant): void {
  if (Number.isNaN(new Date(instant).getTime())) throw new Error('Invalid date value');
}

export function formatDate(instant: Instant, locale: UiLocale): string {
  assertValidInstant(instant);
  return toDayKey(instant).split('-').reverse().join(dateSeparators[locale]);
}

export function formatDayKey(dayKey: DayKey, locale: UiLocale): string {
  const date = parseDayKey(dayKey);
  return date ? formatDate(date, locale) : dayKey;
}

export function formatDayKeyWithWeekday(dayKey: DayKey, locale: UiLocale): string {
  const date = parseDayKey(dayKey);
  if (!date) return dayKey;
  const day = date.getUTCDate();
  const month = (monthNames[locale][date.getUTCMonth()] ?? '').toLowerCase();
  const dayOfMonth = locale === 'ru' ? `${day} ${russianGenitive(month)}` : `${day}-${month}`;
  return `${weekdayNames[locale][date.getUTCDay()]}, ${dayOfMonth}`;
}

/** «март» gives «марта», «май» gives «мая». */
function russianGenitive(month: string): string {
  return month.endsWith('т') ? `${month}а` : `${month.slice(0, -1)}я`;
}

export function formatMonthYear(year: number, month: number, locale: UiLocale): string {
  const monthName = monthNames[locale][month - 1];
  if (!Number.isSafeInteger(year) || monthName === undefined) {
    throw new Error('Month and year must form a valid calendar month');
  }
  return `${monthName} ${year}`;
}

/** HH:MM, which both languages write alike. */
export function formatTime(instant: Instant): string {
  assertValidInstant(instant);
  return toClockTime(instant);
}
