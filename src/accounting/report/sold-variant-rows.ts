import { groupBy } from '../../domain/collections';
import { sumSafeIntegers } from '../../domain/format/integers';
import { lazily } from '../../domain/format/lazily';
import { formatSignedCount } from '../../domain/format/numbers';
import { pieceUnitForms } from '../../domain/text/unit-forms';
import type { GoodsLabeller } from './goods-labels';
import { type ReportTextOptions, reportMoneyLabel } from './report-labels';
import type { SoldVariantRow } from './report-rows';
import type { SoldGoods } from './sold-goods';

/** The best seller first; what came back as often as it was sold is not there. */
export function buildSoldVariantRows(
  goods: readonly SoldGoods[],
  labelsOf: GoodsLabeller,
  options: ReportTextOptions,
): SoldVariantRow[] {
  const rows = [...groupBy(goods, ({ variantId }) => variantId)].flatMap(([variantId, ofStores]) => {
    const sumOf = (amountOf: (sold: SoldGoods) => number) =>
      sumSafeIntegers(ofStores.map(amountOf), 'Report sold goods');
    const quantity = sumOf((sold) => sold.quantity);
    const totalAmount = sumOf((sold) => sold.totalAmount);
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
  return rows.sort((left, right) => right.quantity - left.quantity || right.totalAmount - left.totalAmount);
}
