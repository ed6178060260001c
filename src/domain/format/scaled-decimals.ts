import type { UiLocale } from '../text/translate';
import { assertShownInteger, formatWithSpaceGrouping, localeDecimalSeparator } from './numbers';

/** A scaled decimal is a whole number that stands for a value with four decimal places: 125000 is 12.5. */
export const scaledDecimalFactor = 10_000;
const scaledFractionDigits = 4;

export function parseScaledDecimal(text: string, { allowZero = true }: { allowZero?: boolean } = {}): number {
  const match = /^(?<whole>[0-9]+)(?:\.(?<fraction>[0-9]{1,4}))?$/.exec(withDecimalPoint(text));
  if (!match) throw new Error('Введите число в формате 12 или 12.3456.');
  const value = scaledMagnitude(match);
  if (value === 0 && !allowZero) throw new Error('Значение должно быть больше нуля.');
  return value;
}

export function parseSignedScaledDecimal(text: string): number {
  const match = /^(?<sign>[+-]?)(?<whole>[0-9]+)(?:\.(?<fraction>[0-9]{1,4}))?$/.exec(withDecimalPoint(text));
  if (!match) throw new Error('Введите число со знаком в формате -12, +12 или 12.3456.');
  const magnitude = scaledMagnitude(match);
  return match.groups?.sign === '-' && magnitude !== 0 ? -magnitude : magnitude;
}

function withDecimalPoint(text: string): string {
  return text.trim().replace(',', '.');
}

/** The digits are put together as text, so that no fraction ever passes through a double. */
function scaledMagnitude({ groups }: RegExpExecArray): number {
  const value = Number(`${groups?.whole}${(groups?.fraction ?? '').padEnd(scaledFractionDigits, '0')}`);
  if (!Number.isSafeInteger(value)) throw new RangeError('Значение вышло за безопасный числовой диапазон.');
  return value;
}

export function scaledDecimalToNumber(value: number): number {
  return value / scaledDecimalFactor;
}

/** Plain text with a point and no grouping, as input fields want it. */
export function scaledDecimalToText(value: number, fractionDigits = scaledFractionDigits): string {
  const text =
    fractionDigits === scaledFractionDigits
      ? exactText(value)
      : scaledDecimalToNumber(value).toFixed(fractionDigits);
  const shortened = text.includes('.') ? text.replace(/\.?0+$/, '') : text;
  // A small negative value that is rounded away would leave its sign behind.
  return shortened === '-0' ? '0' : shortened;
}

/** Above 549 billion a double no longer tells neighbouring fourth decimals apart. */
function exactText(value: number): string {
  const digits = String(Math.abs(value)).padStart(scaledFractionDigits + 1, '0');
  const sign = value < 0 ? '-' : '';
  return `${sign}${digits.slice(0, -scaledFractionDigits)}.${digits.slice(-scaledFractionDigits)}`;
}

export function formatScaledDecimal(
  value: number,
  locale: UiLocale,
  fractionDigits = scaledFractionDigits,
): string {
  assertShownInteger(value, 'Scaled decimal');
  if (!Number.isSafeInteger(fractionDigits) || fractionDigits < 0 || fractionDigits > scaledFractionDigits) {
    throw new Error('Fraction digits must be an integer between 0 and 4');
  }
  const text = scaledDecimalToText(value, fractionDigits);
  const sign = text.startsWith('-') ? '-' : '';
  const [whole, fraction] = text.slice(sign.length).split('.');
  const decimals = fraction === undefined ? '' : `${localeDecimalSeparator(locale)}${fraction}`;
  return `${sign}${formatWithSpaceGrouping(Number(whole), locale)}${decimals}`;
}

/** Without a language the amount reads as it would be typed, with a point and no groups. */
export function formatScaledAmountWithCurrency(amount: number, currency: string, locale?: UiLocale): string {
  return `${locale ? formatScaledDecimal(amount, locale) : scaledDecimalToText(amount)} ${currency}`;
}

/** On a screen the minus is a minus; a file keeps the hyphen, which a spreadsheet reads. */
export const withMinusSign = (text: string) => text.replace(/^-/, '−');

export function formatSignedScaledAmount(amount: number, unit: string, locale: UiLocale): string {
  return withMinusSign(formatScaledAmountWithCurrency(amount, unit, locale));
}
