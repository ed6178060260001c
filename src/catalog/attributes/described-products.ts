// What was ever said of the goods. After ten years nine of ten are archived, and still they tell what new ones are.
import { livingProducts, livingVariants } from '../../domain/records/merged-goods';
import { copyProductAttributes, type ProductAttributeSet } from '../../domain/records/product-attributes';
import type { Product, ProductVariant } from '../../domain/records/products';
import { changedIds, type KeptCount, readKeptCount, rowsBefore } from '../../store/figures/kept-counts';
import { addUp, correctSums, inOrderOfIds, replaceFigures, type Sum } from '../../store/figures/sums';
import { loadOverlayPendingChanges } from '../../store/overlay';

export interface DescribedProduct extends Readonly<ProductAttributeSet> {
  id: string;
  modelName: string;
}

/** By the text of the size, how many variants have it. */
export type VariantSize = Pick<Sum, 'id' | 'rowCount'>;

export interface GoodsDescriptions {
  products: readonly DescribedProduct[];
  sizes: readonly VariantSize[];
}

export async function loadGoodsDescriptions(): Promise<GoodsDescriptions> {
  const pendingChanges = await loadOverlayPendingChanges();
  const [products, sizes] = await Promise.all([
    readKeptCount(describedProducts, pendingChanges),
    readKeptCount(variantSizes, pendingChanges),
  ]);
  return { products, sizes };
}

export const describedProducts: KeptCount<DescribedProduct> = {
  name: 'describedProducts',
  version: '1',
  tables: ['products'],
  maxChanges: 2_000,
  countAll: async (tables) => {
    const described: DescribedProduct[] = [];
    await tables.inParts('products', (products) => described.push(...describeProducts(products)));
    return inOrderOfIds(described);
  },
  correct: async (described, changes, tables) => {
    const ids = new Set(changedIds('products', changes));
    return replaceFigures(described, ids, describeProducts(await tables.byIds('products', ids)));
  },
};

export const variantSizes: KeptCount<Sum> = {
  name: 'variantSizes',
  version: '1',
  tables: ['productVariants'],
  maxChanges: 10_000,
  countAll: async (tables) => {
    const sizes = new Map<string, Sum>();
    await tables.inParts('productVariants', (variants) => addUp(sizes, sizesOf(variants)));
    return inOrderOfIds(sizes.values());
  },
  correct: async (sizes, changes, tables) => {
    const now = await tables.byIds('productVariants', changedIds('productVariants', changes));
    const before = rowsBefore('productVariants', [], changes);
    return correctSums(sizes, { gone: sizesOf(before), come: sizesOf(now) });
  },
};

/** Without those that were merged into others. */
export function describeProducts(products: readonly Product[]): DescribedProduct[] {
  const share = listSharer();
  return livingProducts(products).map((product) => {
    const { seasons, sizeRuns, tags, ...attributes } = copyProductAttributes(product);
    return {
      id: product.id,
      modelName: product.modelName,
      ...attributes,
      seasons: share(seasons),
      sizeRuns: share(sizeRuns),
      tags: share(tags),
    };
  });
}

/** Thousands of products have the same few hundred lists: as one they are kept, read and understood only once. */
function listSharer() {
  const lists = new Map<string, string[]>();
  return <Item extends string>(list: Item[]): Item[] => {
    const text = JSON.stringify(list);
    const known = lists.get(text) ?? list;
    lists.set(text, known);
    return known as Item[];
  };
}

function sizesOf(variants: readonly ProductVariant[]): Sum[] {
  return livingVariants(variants).flatMap(({ sizeRangeText: id }) =>
    id ? { id, quantityDelta: 0, rowCount: 1 } : [],
  );
}
