import { compareLocalizedLabels } from '../../domain/format/collation';
import { formatSignedCount } from '../../domain/format/numbers';
import { formatProductLabel, formatVariantLabel } from '../../domain/records/names';
import type { Product, ProductVariant } from '../../domain/records/products';
import type { StockMovement } from '../../domain/records/stock';
import { translateUiText } from '../../domain/text/labels';
import type { UiLocale } from '../../domain/text/translate';
import { pieceUnitForms } from '../../domain/text/unit-forms';
import { stockBalanceByVariant } from '../../store/stock-balances';

export interface StockAlertRow {
  variantId: string;
  productId: string;
  productLabel: string;
  variantLabel: string;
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
  stockMovements = [],
  stockByVariant = stockBalanceByVariant(stockMovements),
  threshold = lowStockThreshold,
  locale,
}: {
  products: readonly Product[];
  variants: readonly ProductVariant[];
  stockMovements?: readonly StockMovement[];
  /** For callers who have counted the stock already. */
  stockByVariant?: ReadonlyMap<string, number>;
  threshold?: number;
  locale: UiLocale;
}): StockAlerts {
  const productsById = new Map(products.map((product) => [product.id, product]));
  const onHandOf = ({ id }: ProductVariant) => stockByVariant.get(id) ?? 0;
  const rows = variants
    .filter((variant) => variant.isActive && onHandOf(variant) <= threshold)
    .map((variant): StockAlertRow => {
      const product = productsById.get(variant.productId);
      const onHand = onHandOf(variant);
      return {
        variantId: variant.id,
        productId: variant.productId,
        productLabel: product
          ? formatProductLabel(product.modelName)
          : translateUiText(locale, 'uiText.common.unknownProduct'),
        variantLabel: formatVariantLabel(variant.color, variant.sizeRangeText),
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
