import type { ProductVariantRow } from '../../../catalog/summary/product-detail-summary';
import type { UiLocale } from '../../../domain/text/translate';
import { translateProductDetailText } from './detail-texts';

/** A product without colours and sizes has one variant, which has no name of its own. */
export function variantName(
  { variantLabel }: Pick<ProductVariantRow, 'variantLabel'>,
  locale: UiLocale,
): string {
  return variantLabel || translateProductDetailText(locale, 'mobileProductDetail.variants.base');
}

export type VariantAvailability = 'archived' | 'sellable' | 'otherStore' | 'warehouse' | 'out';

/** Where the nearest piece lies for somebody who wants to sell it now. */
export function variantAvailability(row: ProductVariantRow, hereOnHand: number): VariantAvailability {
  if (!row.isActive) return 'archived';
  if (hereOnHand > 0) return 'sellable';
  if (row.storeOnHand > 0) return 'otherStore';
  return row.warehouseOnHand > 0 ? 'warehouse' : 'out';
}
