import { formatProductLabel, formatVariantLabel } from '../../domain/records/names';
import type { Product, ProductVariant } from '../../domain/records/products';
import { translateUiText } from '../../domain/text/labels';
import type { UiLocale } from '../../domain/text/translate';

export interface GoodsLabels {
  /** Empty when the variant is not on this device. */
  productId: string;
  productLabel: string;
  variantLabel: string;
}

/** Answers how a variant is named. */
export type GoodsLabeller = (variantId: string) => GoodsLabels;

export function goodsLabeller({
  products,
  variants,
  locale,
}: {
  products: readonly Product[];
  variants: readonly ProductVariant[];
  locale: UiLocale;
}): GoodsLabeller {
  const productsById = new Map(products.map((product) => [product.id, product]));
  const variantsById = new Map(variants.map((variant) => [variant.id, variant]));
  return (variantId) => {
    const variant = variantsById.get(variantId);
    const product = productsById.get(variant?.productId ?? '');
    return {
      productId: variant?.productId ?? '',
      productLabel: product
        ? formatProductLabel(product.modelName)
        : translateUiText(locale, 'uiText.common.unknownProduct'),
      variantLabel: formatVariantLabel(variant?.color, variant?.sizeRangeText),
    };
  };
}
