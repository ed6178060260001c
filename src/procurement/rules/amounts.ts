import { multiplySafeIntegers, sumSafeIntegers } from '../../domain/format/integers';
import { sumSignedMoneyAmounts } from '../../domain/format/money';
import { formatScaledDecimal, scaledDecimalToText } from '../../domain/format/scaled-decimals';
import type { PurchaseLine, SupplierCurrency } from '../../domain/records/procurement';
import type { UiLocale } from '../../domain/text/translate';

export function sumLedgerAmounts(entries: readonly { amountLocal: number }[]): number {
  return sumSignedMoneyAmounts(entries.map(({ amountLocal }) => amountLocal));
}

/** What the lines were ordered for, in the supplier's currency. */
export function orderedTotal(
  lines: readonly Pick<PurchaseLine, 'orderedUnitPriceLocal' | 'orderedQuantityPieces'>[],
): number {
  const label = 'Purchase row ordered total';
  const amounts = lines.map((line) =>
    multiplySafeIntegers(line.orderedUnitPriceLocal, line.orderedQuantityPieces, label),
  );
  return sumSafeIntegers(amounts, label);
}

/** Without a language the amount reads as it would be typed, with a point and no groups. */
export function formatScaledAmountWithCurrency(
  amount: number,
  currency: SupplierCurrency | 'USD',
  locale?: UiLocale,
): string {
  return `${locale ? formatScaledDecimal(amount, locale) : scaledDecimalToText(amount)} ${currency}`;
}

/** On a screen the minus is a minus; a file keeps the hyphen, which a spreadsheet reads. */
export const withMinusSign = (text: string) => text.replace(/^-/, '−');

export function formatSignedScaledAmount(amount: number, unit: SupplierCurrency, locale: UiLocale): string {
  return withMinusSign(formatScaledAmountWithCurrency(amount, unit, locale));
}
