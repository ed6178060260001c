import { multiplySafeIntegers, sumSafeIntegers } from '../../domain/format/integers';
import { sumSignedMoneyAmounts } from '../../domain/format/money';
import type { PurchaseLine } from '../../domain/records/procurement';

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
