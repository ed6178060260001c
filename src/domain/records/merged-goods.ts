// Two cards of the same goods can be made one. The duplicate's rows stay, as aliases of the main ones, for the books that
// name them; no list offers them.
import { groupBy } from '../collections';
import { oncePerList } from '../once-per-list';
import type { Product, ProductVariant } from './products';

export const livingProducts = oncePerList((products: readonly Product[]): readonly Product[] =>
  products.filter(({ mergedIntoProductId }) => !mergedIntoProductId),
);

export const livingVariants = oncePerList((variants: readonly ProductVariant[]): readonly ProductVariant[] =>
  variants.filter(({ mergedIntoVariantId }) => !mergedIntoVariantId),
);

/** A product that was merged counts as the one that it was merged into. */
export const canonicalProductIdMap = oncePerList(
  (products: readonly Product[]): ReadonlyMap<string, string> =>
    new Map(products.map(({ id, mergedIntoProductId }) => [id, mergedIntoProductId ?? id])),
);

export const variantsByCanonicalProduct = oncePerList((products: readonly Product[]) => {
  const canonicalIds = canonicalProductIdMap(products);
  return oncePerList(
    (variants: readonly ProductVariant[]): ReadonlyMap<string, readonly ProductVariant[]> =>
      groupBy(variants, ({ productId }) => canonicalIds.get(productId) ?? productId),
  );
});

/** The variant that stands for equal ones: an active one before inactive ones, then the oldest. */
export function pickCanonicalVariant(variants: readonly ProductVariant[]): ProductVariant | null {
  const [first] = livingVariants(variants).toSorted(
    (left, right) =>
      Number(right.isActive) - Number(left.isActive) ||
      left.createdAt - right.createdAt ||
      left.id.localeCompare(right.id, 'en'),
  );
  return first ?? null;
}

/** A product goes by the variant that stands for it: when that one is put away, the product is archived. */
export function isArchived(variants: readonly ProductVariant[]): boolean {
  return pickCanonicalVariant(variants)?.isActive === false;
}
