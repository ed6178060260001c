import type { UiLocale } from '../text/translate';

export const intlLocaleTags: Readonly<Record<UiLocale, string>> = { ru: 'ru-UZ', 'uz-Latn': 'uz-Latn-UZ' };

/** The word for a counted thing: in Russian as after 1, 3 and 5, in Uzbek the same after every number. */
export type RussianForms = readonly [one: string, few: string, many: string];
export type CountForms = Readonly<{ ru: RussianForms; 'uz-Latn': string }>;

const recordForms: CountForms = { ru: ['запись', 'записи', 'записей'], 'uz-Latn': 'ta yozuv' };

/** Formatters cost milliseconds to build and long lists use them in every row: one per language is kept. */
export function perLocale<Value>(build: (locale: UiLocale) => Value): (locale: UiLocale) => Value {
  const built = new Map<UiLocale, Value>();
  return (locale) => {
    const value = built.get(locale) ?? build(locale);
    built.set(locale, value);
    return value;
  };
}

/**
 * Chromium carries no Uzbek number data and would write 1,234.5 on every phone. Uzbek numbers look like
 * Russian ones, so both languages take the Russian data.
 */
const numberLocaleTags: Readonly<Record<UiLocale, string>> = { ru: 'ru-UZ', 'uz-Latn': 'ru-UZ' };

const numberFormatOf = perLocale((locale) => new Intl.NumberFormat(numberLocaleTags[locale]));

const groupSeparator = '\u00a0';

export const localeDecimalSeparator = perLocale(
  (locale) =>
    numberFormatOf(locale)
      .formatToParts(1.1)
      .find(({ type }) => type === 'decimal')?.value ?? '.',
);

export function formatNumber(value: number, locale: UiLocale): string {
  if (!Number.isFinite(value)) throw new Error('Number must be finite');
  // The phone's own formatter takes so long to build that the first screen would wait for it.
  return Number.isSafeInteger(value) ? groupDigits(value) : numberFormatOf(locale).format(value);
}

/** The negative of a zero balance is −0, which loses its sign here. */
function groupDigits(value: number): string {
  return String(value).replace(/\B(?=(\d{3})+$)/g, groupSeparator);
}

export function formatWithSpaceGrouping(value: number, locale: UiLocale): string {
  return formatNumber(value, locale).replaceAll(groupSeparator, ' ');
}

export function assertShownInteger(value: number, label: string): void {
  if (!Number.isSafeInteger(value)) throw new RangeError(`${label} must be a safe integer`);
}

export function formatCount(count: number, locale: UiLocale, forms: CountForms): string {
  assertShownInteger(count, 'Count');
  if (count < 0) throw new Error('Count must not be negative');
  const unit = locale === 'ru' ? selectRussianPluralForm(count, forms.ru) : forms[locale];
  return `${formatNumber(count, locale)} ${unit}`;
}

export function formatSignedCount(count: number, locale: UiLocale, forms: CountForms): string {
  const text = formatCount(Math.abs(count), locale, forms);
  return count < 0 ? `-${text}` : text;
}

export function selectRussianPluralForm(count: number, [one, few, many]: RussianForms): string {
  const lastTwoDigits = Math.abs(count) % 100;
  const lastDigit = lastTwoDigits % 10;
  if (lastTwoDigits >= 11 && lastTwoDigits <= 19) return many;
  if (lastDigit === 1) return one;
  return lastDigit >= 2 && lastDigit <= 4 ? few : many;
}

export function formatRussianCount(count: number, forms: RussianForms): string {
  return `${count} ${selectRussianPluralForm(count, forms)}`;
}

export function formatPieceCount(count: number): string {
  return `${count} шт.`;
}

export function formatRecordCount(count: number, locale?: UiLocale): string {
  return locale ? formatSignedCount(count, locale, recordForms) : formatRussianCount(count, recordForms.ru);
}

export function formatPercentOf(part: number, total: number): string {
  if (part <= 0 || total <= 0) return '0%';
  return `${Math.min(100, Math.round((part * 100) / total))}%`;
}
