import { addToSum } from '../../domain/collections';
import { sumSafeIntegers } from '../../domain/format/integers';
import { lazily } from '../../domain/format/lazily';
import { formatSignedCount } from '../../domain/format/numbers';
import type { Sale, SaleLine } from '../../domain/records/sales';
import { pieceUnitForms } from '../../domain/text/unit-forms';
import type { GoodsLabeller } from './goods-labels';
import { type ReportTextOptions, reportMoneyLabel } from './report-labels';
import type { SoldVariantRow } from './report-rows';

/** What was sold minus what came back. Amounts are those of the lines, before a discount on the whole sale. */
export function summarizeSoldVariants({
  sales,
  saleLines,
  labelsOf,
  options,
}: {
  sales: readonly Sale[];
  saleLines: readonly SaleLine[];
  labelsOf: GoodsLabeller;
  options: ReportTextOptions;
}): { totalSoldQuantity: number; topSoldVariants: SoldVariantRow[] } {
  const signs = new Map(sales.map(({ id, saleType }) => [id, saleType === 'return' ? -1 : 1]));
  const quantities = new Map<string, number>();
  const amounts = new Map<string, number>();
  for (const { saleId, variantId, quantity, lineTotal } of saleLines) {
    const sign = signs.get(saleId);
    if (sign === undefined) continue;
    addToSum(quantities, variantId, sign * quantity, 'Sold quantity total');
    addToSum(amounts, variantId, sign * lineTotal, 'Sold amount total');
  }
  const rows = [...quantities].flatMap(([variantId, quantity]): SoldVariantRow[] => {
    const totalAmount = amounts.get(variantId) ?? 0;
    if (quantity <= 0 && totalAmount <= 0) return [];
    const labels = lazily(() => labelsOf(variantId));
    // A year sells thousands of them and a screen shows a dozen: each is put into words when it is looked at.
    return [
      {
        variantId,
        quantity,
        totalAmount,
        get productId() {
          return labels().productId;
        },
        get productLabel() {
          return labels().productLabel;
        },
        get variantLabel() {
          return labels().variantLabel;
        },
        get quantityLabel() {
          return formatSignedCount(quantity, options.locale, pieceUnitForms);
        },
        get totalLabel() {
          return reportMoneyLabel(totalAmount, options);
        },
      },
    ];
  });
  return {
    totalSoldQuantity: sumSafeIntegers([...quantities.values()], 'Report sold quantity'),
    topSoldVariants: rows.sort(
      (left, right) => right.quantity - left.quantity || right.totalAmount - left.totalAmount,
    ),
  };
}
