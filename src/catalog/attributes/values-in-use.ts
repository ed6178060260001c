// What the catalogue already says of its products, to choose from instead of typing it anew.
import { groupBy } from '../../domain/collections';
import { compareRussianTexts } from '../../domain/format/collation';
import { livingProducts, livingVariants } from '../../domain/records/merged-goods';
import type { Product, ProductVariant } from '../../domain/records/products';
import { normalizeAttributeText } from './attribute-words';
import { decodeProductTags, type ProductTagGroup, productTagGroups } from './product-tags';
import { normalizeSizeRun } from './size-runs';

export function sizeRunOptions(
  products: readonly Product[],
  variants: readonly ProductVariant[],
  limit = 6,
): string[] {
  // Thousands of variants share some dozens of texts.
  const variantRuns = groupBy(livingVariants(variants), ({ sizeRangeText }) => sizeRangeText);
  const runs = [
    ...livingProducts(products).flatMap(({ sizeRuns = [] }) => sizeRuns),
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

export function tagValuesInUse(products: readonly Product[]): TagValueInUse[] {
  const firstForms = new Map<string, TagValueInUse>();
  // Thousands of products share some dozens of values.
  const seen = new Set<string>();
  for (const product of livingProducts(products)) {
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
