import { sumSignedMoneyAmounts } from '../../domain/format/money';
import { formatScaledDecimal, scaledDecimalToText } from '../../domain/format/scaled-decimals';
import type { SupplierCurrency } from '../../domain/records/procurement';
import type { UiLocale } from '../../domain/text/translate';

export function sumLedgerAmounts(entries: readonly { amountLocal: number }[]): number {
  return sumSignedMoneyAmounts(entries.map(({ amountLocal }) => amountLocal));
}

/** Without a language the amount reads as it would be typed, with a point and no groups. */
export function formatScaledAmountWithCurrency(
  amount: number,
  currency: SupplierCurrency | 'USD',
  locale?: UiLocale,
): string {
  return `${locale ? formatScaledDecimal(amount, locale) : scaledDecimalToText(amount)} ${currency}`;
}
