// What the catalogue already says of its products, to choose from instead of typing it anew.
import { groupBy } from '../../domain/collections';
import { compareRussianTexts } from '../../domain/format/collation';
import type { Product, ProductVariant } from '../../domain/records/products';
import { normalizeAttributeText } from './attribute-words';
import { decodeProductTags, type ProductTagGroup, productTagGroups } from './product-tags';
import { normalizeSizeRun } from './size-runs';

export function sizeRunOptions(
  products: readonly Pick<Product, 'mergedIntoProductId' | 'sizeRuns'>[],
  variants: readonly Pick<ProductVariant, 'mergedIntoVariantId' | 'sizeRangeText'>[],
  limit = 6,
): string[] {
  // Thousands of variants share some dozens of texts.
  const variantRuns = groupBy(
    variants.filter((variant) => !variant.mergedIntoVariantId),
    ({ sizeRangeText }) => sizeRangeText,
  );
  const runs = [
    ...products.flatMap((product) => (product.mergedIntoProductId ? [] : (product.sizeRuns ?? []))),
    ...[...variantRuns].flatMap(([text, { length }]) => {
      const run = normalizeSizeRun(text);
      return run === null ? [] : Array.from({ length }, () => run);
    }),
  ];
  return [...groupBy(runs, (run) => run)]
    .sort(
      ([leftRun, left], [rightRun, right]) =>
        right.length - left.length || compareRussianTexts(leftRun, rightRun),
    )
    .slice(0, limit)
    .map(([run]) => run);
}

export interface TagValueInUse {
  group: ProductTagGroup;
  value: string;
}

export function tagValuesInUse(
  products: readonly Pick<Product, 'mergedIntoProductId' | 'tags'>[],
): TagValueInUse[] {
  const firstForms = new Map<string, TagValueInUse>();
  // Thousands of products share some dozens of values.
  const seen = new Set<string>();
  for (const product of products) {
    if (product.mergedIntoProductId) continue;
    const tags = decodeProductTags(product.tags);
    for (const group of productTagGroups) {
      for (const value of [tags[group] ?? []].flat()) {
        const tag = `${group} ${value}`;
        if (seen.has(tag)) continue;
        seen.add(tag);
        const key = `${group} ${normalizeAttributeText(value)}`;
        if (!firstForms.has(key)) firstForms.set(key, { group, value });
      }
    }
  }
  return [...firstForms.values()];
}
