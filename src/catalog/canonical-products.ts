import { groupBy } from '../domain/collections';
import { oncePerList } from '../domain/once-per-list';
import type { Product, ProductVariant } from '../domain/records/products';

/** A product that was merged counts as the one that it was merged into. */
export const canonicalProductIdMap = oncePerList(
  (products: readonly Pick<Product, 'id' | 'mergedIntoProductId'>[]): ReadonlyMap<string, string> =>
    new Map(products.map(({ id, mergedIntoProductId }) => [id, mergedIntoProductId ?? id])),
);

export const variantsByCanonicalProduct = oncePerList((products: readonly Product[]) => {
  const canonicalIds = canonicalProductIdMap(products);
  return oncePerList(
    (variants: readonly ProductVariant[]): ReadonlyMap<string, readonly ProductVariant[]> =>
      groupBy(variants, ({ productId }) => canonicalIds.get(productId) ?? productId),
  );
});
