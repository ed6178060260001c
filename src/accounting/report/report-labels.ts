// How figures read in a report.
import { formatDayKey } from '../../domain/format/dates';
import { type DayKey, parseDayKey } from '../../domain/format/days';
import { formatMoneyAmount, type MoneyConfig } from '../../domain/format/money';
import { formatCount, formatPieceCount, formatSignedCount } from '../../domain/format/numbers';
import type { PaymentMethodLabels } from '../../domain/records/app-settings';
import type { PaymentMethod } from '../../domain/records/payments';
import { labelForPaymentMethod } from '../../domain/text/labels';
import type { UiLocale } from '../../domain/text/translate';
import { pieceUnitForms } from '../../domain/text/unit-forms';

export interface ReportTextOptions {
  locale: UiLocale;
  moneyConfig?: MoneyConfig;
  paymentMethodLabels?: PaymentMethodLabels;
}

export function reportMoneyLabel(amount: number, { locale, moneyConfig }: ReportTextOptions): string {
  return formatMoneyAmount(amount, locale, moneyConfig);
}

export function reportPaymentMethodLabel(
  method: PaymentMethod,
  { locale, paymentMethodLabels }: ReportTextOptions,
): string {
  return labelForPaymentMethod(method, paymentMethodLabels, locale);
}

export function pieceQuantityLabel(quantity: number, locale: UiLocale): string {
  return locale === 'ru' ? formatPieceCount(quantity) : formatCount(quantity, locale, pieceUnitForms);
}

/** Of a change: what was added has a plus. */
export function signedPieceQuantityLabel(quantity: number, locale: UiLocale): string {
  const text = formatSignedCount(quantity, locale, pieceUnitForms);
  return quantity > 0 ? `+${text}` : text;
}

/** Sunday first, as the platform counts weekdays. */
const weekdayShortNames: Readonly<Record<UiLocale, readonly string[]>> = {
  ru: ['Вс', 'Пн', 'Вт', 'Ср', 'Чт', 'Пт', 'Сб'],
  'uz-Latn': ['Yak', 'Dush', 'Sesh', 'Chor', 'Pay', 'Jum', 'Shan'],
};

export function weekdayShortLabel(dayKey: DayKey, locale: UiLocale): string {
  const date = parseDayKey(dayKey);
  return (date && weekdayShortNames[locale][date.getUTCDay()]) ?? '';
}

/** Day and month. */
export function shortDayLabel(dayKey: DayKey, locale: UiLocale): string {
  return parseDayKey(dayKey) ? formatDayKey(dayKey, locale).slice(0, 5) : dayKey;
}
