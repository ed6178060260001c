// What the catalogue already says of its products, to choose from instead of typing it anew.
import { groupBy } from '../../domain/collections';
import { compareRussianTexts } from '../../domain/format/collation';
import { decodeProductTags, type ProductTagGroup, productTagGroups } from '../../domain/records/product-tags';
import { normalizeAttributeText } from './attribute-words';
import type { DescribedProduct, GoodsDescriptions } from './described-products';
import { normalizeSizeRun } from './size-runs';

export function sizeRunOptions({ products, sizes }: GoodsDescriptions, limit = 6): string[] {
  const counts = new Map<string, number>();
  const add = (run: string, count: number) => counts.set(run, (counts.get(run) ?? 0) + count);
  for (const [runs, { length }] of groupBy(products, ({ sizeRuns }) => sizeRuns)) {
    for (const run of runs) add(run, length);
  }
  for (const { id: text, rowCount } of sizes) {
    const run = normalizeSizeRun(text);
    if (run !== null) add(run, rowCount);
  }
  return [...counts]
    .sort(([leftRun, left], [rightRun, right]) => right - left || compareRussianTexts(leftRun, rightRun))
    .slice(0, limit)
    .map(([run]) => run);
}

export interface TagValueInUse {
  group: ProductTagGroup;
  value: string;
}

export function tagValuesInUse(products: readonly Pick<DescribedProduct, 'tags'>[]): TagValueInUse[] {
  const firstForms = new Map<string, TagValueInUse>();
  // Thousands of products share some dozens of values.
  const seen = new Set<string>();
  for (const list of new Set(products.map(({ tags }) => tags))) {
    const tags = decodeProductTags(list);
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
