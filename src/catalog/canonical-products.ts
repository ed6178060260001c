import { groupBy } from '../domain/collections';
import type { Product, ProductVariant } from '../domain/records/products';

type MergeLink = Pick<Product, 'id' | 'mergedIntoProductId'>;

/** A product that was merged counts as the one that it was merged into. */
export function canonicalProductIdMap(products: readonly MergeLink[]): Map<string, string> {
  return new Map(products.map(({ id, mergedIntoProductId }) => [id, mergedIntoProductId ?? id]));
}

/** The product with all that were merged into it, or into the same one. */
export function mergeGroupProductIds(products: readonly MergeLink[], productId: string): string[] {
  const canonicalIds = canonicalProductIdMap(products);
  const canonicalId = canonicalIds.get(productId) ?? productId;
  return products.map(({ id }) => id).filter((id) => canonicalIds.get(id) === canonicalId);
}

export function variantsByCanonicalProduct(
  variants: readonly ProductVariant[],
  canonicalIds: ReadonlyMap<string, string>,
): Map<string, ProductVariant[]> {
  return groupBy(variants, ({ productId }) => canonicalIds.get(productId) ?? productId);
}
