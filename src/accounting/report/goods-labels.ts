import { byId } from '../../domain/collections';
import { lazily } from '../../domain/format/lazily';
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
  const productsById = lazily(() => byId(products));
  const variantsById = lazily(() => byId(variants));
  return (variantId) => {
    const variant = variantsById().get(variantId);
    const product = productsById().get(variant?.productId ?? '');
    return {
      productId: variant?.productId ?? '',
      productLabel: product
        ? formatProductLabel(product.modelName)
        : translateUiText(locale, 'uiText.common.unknownProduct'),
      variantLabel: formatVariantLabel(variant?.color, variant?.sizeRangeText),
    };
  };
}
