import type { UiLocale } from '../text/translate';
import { businessTimeZone, type DayKey, type Instant, parseDayKey, toDayKey } from './days';
import { intlLocaleTags, perLocale } from './numbers';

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
export const uzbekWeekdayNames: readonly string[] = [
  'Yakshanba',
  'Dushanba',
  'Seshanba',
  'Chorshanba',
  'Payshanba',
  'Juma',
  'Shanba',
];

const dateSeparators: Readonly<Record<UiLocale, string>> = { ru: '.', 'uz-Latn': '/' };

const timeFormatOf = perLocale(
  (locale) =>
    new Intl.DateTimeFormat(intlLocaleTags[locale], {
      timeZone: businessTimeZone,
      hour: '2-digit',
      minute: '2-digit',
      hourCycle: 'h23',
    }),
);

const longDayFormatOf = perLocale(
  (locale) =>
    new Intl.DateTimeFormat(intlLocaleTags[locale], {
      timeZone: 'UTC',
      weekday: 'long',
      day: 'numeric',
      month: 'long',
    }),
);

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
  if (locale === 'uz-Latn') {
    const month = monthNames[locale][date.getUTCMonth()] ?? '';
    return `${uzbekWeekdayNames[date.getUTCDay()]}, ${date.getUTCDate()}-${month.toLowerCase()}`;
  }
  const text = longDayFormatOf(locale).format(date);
  return text.charAt(0).toUpperCase() + text.slice(1);
}

export function formatMonthYear(year: number, month: number, locale: UiLocale): string {
  const monthName = monthNames[locale][month - 1];
  if (!Number.isSafeInteger(year) || monthName === undefined) {
    throw new Error('Month and year must form a valid calendar month');
  }
  return `${monthName} ${year}`;
}

export function formatTime(instant: Instant, locale: UiLocale): string {
  assertValidInstant(instant);
  return timeFormatOf(locale).format(instant);
}

/** The Russian forms, for texts that stay Russian in either language of the interface. */
export function formatDateRu(instant: Instant): string {
  return formatDate(instant, 'ru');
}

export function formatTimeRu(instant: Instant): string {
  return formatTime(instant, 'ru');
}

export function formatDateTimeRu(instant: Instant): string {
  return `${formatDateRu(instant)} | ${formatTimeRu(instant)}`;
}
