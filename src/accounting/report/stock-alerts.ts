import { compareLocalizedLabels } from '../../domain/format/collation';
import { formatSignedCount } from '../../domain/format/numbers';
import type { Product, ProductVariant } from '../../domain/records/products';
import type { UiLocale } from '../../domain/text/translate';
import { pieceUnitForms } from '../../domain/text/unit-forms';
import { type GoodsLabels, goodsLabeller } from './goods-labels';

export interface StockAlertRow extends GoodsLabels {
  variantId: string;
  onHand: number;
  onHandLabel: string;
  isOutOfStock: boolean;
}

export interface StockAlerts {
  lowStockVariants: StockAlertRow[];
  outOfStockVariants: StockAlertRow[];
}

export const lowStockThreshold = 5;

/** Of the variants in use, those that have run out or are about to, the emptiest first. */
export function computeStockAlerts({
  products,
  variants,
  stockByVariant,
  threshold = lowStockThreshold,
  locale,
}: {
  products: readonly Product[];
  variants: readonly ProductVariant[];
  stockByVariant: ReadonlyMap<string, number>;
  threshold?: number;
  locale: UiLocale;
}): StockAlerts {
  const labelsOf = goodsLabeller({ products, variants, locale });
  const onHandOf = ({ id }: ProductVariant) => stockByVariant.get(id) ?? 0;
  const rows = variants
    .filter((variant) => variant.isActive && onHandOf(variant) <= threshold)
    .map((variant): StockAlertRow => {
      const onHand = onHandOf(variant);
      return {
        variantId: variant.id,
        ...labelsOf(variant.id),
        onHand,
        onHandLabel: formatSignedCount(onHand, locale, pieceUnitForms),
        isOutOfStock: onHand <= 0,
      };
    })
    .sort((left, right) => left.onHand - right.onHand || compareGoods(left, right, locale));
  return {
    lowStockVariants: rows.filter(({ isOutOfStock }) => !isOutOfStock),
    outOfStockVariants: rows.filter(({ isOutOfStock }) => isOutOfStock),
  };
}

function compareGoods(left: StockAlertRow, right: StockAlertRow, locale: UiLocale): number {
  const labelOf = ({ productLabel, variantLabel }: StockAlertRow) => `${productLabel} ${variantLabel}`;
  return compareLocalizedLabels({
    left: labelOf(left),
    right: labelOf(right),
    leftStableKey: left.variantId,
    rightStableKey: right.variantId,
    locale,
  });
}
