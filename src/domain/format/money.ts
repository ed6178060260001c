import { translateShellText } from '../text/shell-texts';
import type { UiLocale } from '../text/translate';
import { addSafeIntegers, multiplySafeIntegers, subtractSafeIntegers } from './integers';
import { assertShownInteger, formatWithSpaceGrouping } from './numbers';

export const moneyCurrencies = ['UZS', 'KGS'] as const;

export interface MoneyConfig {
  currency: (typeof moneyCurrencies)[number];
  label: string;
  /** By how much one tap raises or lowers a price. */
  priceStep: number;
  /** To what the unit costs of purchases are rounded. */
  costRoundingStep: number;
}

export const defaultMoneyConfig: MoneyConfig = {
  currency: 'UZS',
  label: translateShellText('ru', 'money.uzsShort'),
  priceStep: 5000,
  costRoundingStep: 5000,
};

let activeMoneyConfig = defaultMoneyConfig;

export function setActiveMoneyConfig(config: MoneyConfig | null | undefined): void {
  activeMoneyConfig = config ?? defaultMoneyConfig;
}

export function getActiveMoneyConfig(): MoneyConfig {
  return activeMoneyConfig;
}

export function getCurrencyLabel(locale: UiLocale): string {
  return currencyLabelOf(activeMoneyConfig, locale);
}

/** Only the default label is translated; a label that the business typed itself stays as typed. */
export function currencyLabelOf(config: MoneyConfig, locale: UiLocale): string {
  const isDefault =
    config.currency === defaultMoneyConfig.currency && config.label === defaultMoneyConfig.label;
  return isDefault ? translateShellText(locale, 'money.uzsShort') : config.label;
}

export function assertMoneyAmount(amount: number): void {
  if (!isNonNegativeInteger(amount)) throw new Error('Сумма должна быть целым числом и не меньше нуля.');
}

export function assertSignedMoneyAmount(amount: number): void {
  if (!Number.isSafeInteger(amount)) throw new Error('Сумма должна быть целым числом.');
}

function isNonNegativeInteger(value: number): boolean {
  return Number.isSafeInteger(value) && value >= 0;
}

export function sumMoneyAmounts(amounts: readonly number[]): number {
  return amounts.reduce((sum, amount) => {
    assertMoneyAmount(amount);
    return addSafeIntegers(sum, amount, 'Сумма');
  }, 0);
}

export function sumSignedMoneyAmounts(amounts: readonly number[]): number {
  return amounts.reduce((sum, amount) => {
    assertSignedMoneyAmount(amount);
    return addSafeIntegers(sum, amount, 'Сумма');
  }, 0);
}

/**
 * Whether a price for so many pieces can go into the books: a thousand such amounts still add up. One figure with some
 * digits too many would stop every sum that it is a part of, and nobody could open the books any more to set it right.
 */
export function isCountableAmount(price: number, pieces = 1): boolean {
  return Math.abs(price * pieces) * 1_000 <= Number.MAX_SAFE_INTEGER;
}

export function multiplyMoneyAmount(amount: number, multiplier: number): number {
  assertMoneyAmount(amount);
  if (!isNonNegativeInteger(multiplier)) {
    throw new Error('Множитель суммы должен быть безопасным целым числом и не меньше нуля.');
  }
  return multiplySafeIntegers(amount, multiplier, 'Произведение суммы');
}

export function remainingDebtAmount(total: number, paid: number): number {
  assertMoneyAmount(total);
  assertMoneyAmount(paid);
  return Math.max(subtractSafeIntegers(total, paid, 'Остаток долга'), 0);
}

export function computeLineTotal(quantity: number, unitPrice: number): number {
  if (!isNonNegativeInteger(quantity) || quantity === 0) {
    throw new Error('Quantity must be a positive integer.');
  }
  assertPrice(unitPrice, 'Unit price');
  return multiplyMoneyAmount(unitPrice, quantity);
}

export function computeUnitDiscount(baseUnitPrice: number, finalUnitPrice: number): number {
  assertPrice(baseUnitPrice, 'Base unit price');
  assertPrice(finalUnitPrice, 'Final unit price');
  return Math.max(subtractSafeIntegers(baseUnitPrice, finalUnitPrice, 'Unit discount'), 0);
}

function assertPrice(price: number, label: string): void {
  if (!isNonNegativeInteger(price)) throw new Error(`${label} must be a non-negative integer.`);
}

export interface SaleTotals {
  subtotal: number;
  total: number;
  paidTotal: number;
  debtRemaining: number;
}

export function computeSaleTotals(
  lines: readonly Readonly<{ lineTotal: number }>[],
  paidTotal: number,
): SaleTotals {
  const total = sumMoneyAmounts(lines.map((line) => line.lineTotal));
  return { subtotal: total, total, paidTotal, debtRemaining: remainingDebtAmount(total, paidTotal) };
}

export function formatMoneyAmount(amount: number, locale: UiLocale, config = activeMoneyConfig): string {
  return labelledAmount(amount, locale, currencyLabelOf(config, locale));
}

/** For amounts that are in sum by their nature, whatever money the business counts in. */
export function formatUzsAmount(amount: number, locale: UiLocale): string {
  return labelledAmount(amount, locale, translateShellText(locale, 'money.uzsShort'));
}

function labelledAmount(amount: number, locale: UiLocale, label: string): string {
  assertShownInteger(amount, 'Money');
  return `${formatWithSpaceGrouping(amount, locale)} ${label}`;
}

/** A number never wraps between its digit groups; the blank before the currency may still break. */
export function keepDigitGroupsTogether(text: string): string {
  return text.replace(/(?<=[0-9]) (?=[0-9])/g, '\u00a0');
}

const groupSeparator = /[ '\u00a0\u2009\u202f]/g;
const plainOrGroupedDigits = /^(?:[0-9]+|[0-9]{1,3}(?:[ '\u00a0\u2009\u202f][0-9]{3})+)$/;

export function toMoneyInputText(amount: number | null | undefined): string {
  return amount ? String(amount) : '';
}

export function parseMoneyInput(text: string, locale: UiLocale = 'ru'): number {
  const digits = withoutCurrencyLabel(text.trim(), locale);
  if (digits === '') return 0;
  if (!plainOrGroupedDigits.test(digits)) {
    throw new Error(
      translateShellText(locale, 'money.input.invalid', { currency: getCurrencyLabel(locale) }),
    );
  }
  const amount = Number(digits.replace(groupSeparator, ''));
  if (!isCountableAmount(amount)) throw new Error(translateShellText(locale, 'money.input.tooLarge'));
  return amount;
}

/** The business's own label is understood in both languages, the localized one in its own. */
function withoutCurrencyLabel(text: string, locale: UiLocale): string {
  const labels = [getActiveMoneyConfig().label, getCurrencyLabel(locale)].map((label) => label.trim());
  return [...new Set(labels)]
    .filter((label) => label !== '')
    .reduce((rest, label) => rest.replace(trailing(label), ''), text)
    .trim();
}

function trailing(label: string): RegExp {
  const literal = label.replace(/[\\^$.*+?()[\]{}|/]/g, '\\$&');
  return new RegExp(`\\s*${literal}$`, 'iu');
}

export interface MoneyInputReading {
  amount: number;
  errorMessage: string | null;
}

/** For fields that are read at every keystroke and must not fail meanwhile. */
export function tryParseMoneyInput(text: string, locale: UiLocale = 'ru'): MoneyInputReading {
  try {
    return { amount: parseMoneyInput(text, locale), errorMessage: null };
  } catch (error) {
    const message = error instanceof Error ? error.message : '';
    return { amount: 0, errorMessage: message || translateShellText(locale, 'money.input.unreadable') };
  }
}
