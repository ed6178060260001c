import { compareTexts } from '../../domain/format/collation';
import { assertSafeInteger, subtractSafeIntegers, sumSafeIntegers } from '../../domain/format/integers';
import { sumMoneyAmounts } from '../../domain/format/money';
import type { Sale, SaleLine } from '../../domain/records/sales';

/**
 * What each line of a sale really brought in: its share of the sale's total, after the discount on the whole. The
 * shares are whole amounts and add up to the total exactly; what rounding leaves over goes to those it cost most.
 */
export function realizedLineRevenue({
  sale,
  lines,
  arithmeticLabel = 'Realized sale revenue',
}: {
  sale: Pick<Sale, 'originType' | 'total'>;
  lines: readonly Pick<SaleLine, 'id' | 'lineTotal'>[];
  /** Names the figure in the error of an overflow. */
  arithmeticLabel?: string;
}): Map<string, number> {
  const revenue = new Map(lines.map(({ id }) => [id, 0]));
  const linesTotal = sumLineTotals(lines, arithmeticLabel);
  if (sale.originType === 'opening-balance' || linesTotal === 0) return revenue;
  if (linesTotal === sale.total) return new Map(lines.map(({ id, lineTotal }) => [id, lineTotal]));

  // A large total times a large line is beyond what plain numbers hold exactly.
  const shares = lines.map(({ id, lineTotal }) => {
    const product = BigInt(sale.total) * BigInt(lineTotal);
    return {
      id,
      share: Number(product / BigInt(linesTotal)),
      remainder: Number(product % BigInt(linesTotal)),
    };
  });
  const handedOut = sumSafeIntegers(
    shares.map(({ share }) => share),
    arithmeticLabel,
  );
  const leftOver = subtractSafeIntegers(sale.total, handedOut, arithmeticLabel);
  shares.sort((left, right) => right.remainder - left.remainder || compareTexts(left.id, right.id));
  for (const [position, { id, share }] of shares.entries()) {
    const amount = position < leftOver ? share + 1 : share;
    assertSafeInteger(amount, arithmeticLabel);
    revenue.set(id, amount);
  }
  return revenue;
}

function sumLineTotals(lines: readonly Pick<SaleLine, 'lineTotal'>[], label: string): number {
  try {
    return sumMoneyAmounts(lines.map(({ lineTotal }) => lineTotal));
  } catch {
    throw new RangeError(`${label} must be a safe non-negative integer.`);
  }
}
