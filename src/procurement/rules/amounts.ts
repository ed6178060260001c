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
