import { groupBy } from '../domain/collections';
import type { Product, ProductVariant } from '../domain/records/products';

/** A product that was merged counts as the one that it was merged into. */
export function canonicalProductIdMap(
  products: readonly Pick<Product, 'id' | 'mergedIntoProductId'>[],
): Map<string, string> {
  return new Map(products.map(({ id, mergedIntoProductId }) => [id, mergedIntoProductId ?? id]));
}

export function variantsByCanonicalProduct(
  variants: readonly ProductVariant[],
  canonicalIds: ReadonlyMap<string, string>,
): Map<string, ProductVariant[]> {
  return groupBy(variants, ({ productId }) => canonicalIds.get(productId) ?? productId);
}
