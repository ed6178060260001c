// The goods in use without the archive, and the ways to those of it that a screen needs besides.
import { Dexie } from 'dexie';
import { groupBy } from '../../domain/collections';
import type { LocalPendingChange } from '../../domain/commands/sync-records';
import { oncePerList } from '../../domain/once-per-list';
import { isArchived } from '../../domain/records/merged-goods';
import type { Product, ProductVariant } from '../../domain/records/products';
import { whileSameRows } from '../../domain/while-same-rows';
import { posDatabase } from '../database';
import { pendingChangesOfTable } from '../pending-changes';
import type { Identified } from '../row-journal';
import { loadLocalProducts, loadLocalProductVariants, loadRecordsWhere } from '../table-readers';
import { changedIds, type KeptCount, readKeptCount, rowsBefore } from './kept-counts';
import { inOrderOfIds, replaceFigures } from './sums';

export interface Goods {
  products: readonly Product[];
  variants: readonly ProductVariant[];
}

/** A product with all its variants, also those put away. */
interface ProductWithVariants extends Identified {
  product: Product;
  variants: readonly ProductVariant[];
}

/**
 * The goods that are not archived, and what was merged into others. After ten years nine of ten products are archived:
 * who only offers what there is never goes through them.
 */
export async function loadCurrentGoods(pendingChanges: readonly LocalPendingChange[]): Promise<Goods> {
  if (!Dexie.currentTransaction) return inTwoLists(await readKeptCount(currentGoods, pendingChanges));
  // Its own writes count, which nothing that is kept has yet.
  const [products, variants] = await loadEveryProduct(pendingChanges);
  return inTwoLists(withVariants(products, variants).filter(isCurrent));
}

/** With the archive. What of it is not in memory yet is mostly all that has to be read. */
export async function loadAllGoods(pendingChanges: readonly LocalPendingChange[]): Promise<Goods> {
  const [current, storedIds] = await Promise.all([
    loadCurrentGoods(pendingChanges),
    posDatabase.products.toCollection().primaryKeys(),
  ]);
  const waitingIds = pendingChangesOfTable(pendingChanges, 'products').map(({ recordId }) => recordId);
  return sameGoods(await withProducts([...storedIds, ...waitingIds], current, pendingChanges));
}

const sameGoods = whileSameRows((goods: Goods) => goods);

/** Of rows that each belong to a variant, such as stock, those of these goods. */
export function rowsOfGoods<Row extends { variantId: string }>(
  { variants }: Pick<Goods, 'variants'>,
  rows: readonly Row[],
): readonly Row[] {
  const ids = idsOf(variants);
  return rows.filter(({ variantId }) => ids.has(variantId));
}

/** Just these variants and their products. */
export async function loadGoodsOf(
  variantIds: Iterable<string>,
  pendingChanges: readonly LocalPendingChange[],
): Promise<Goods> {
  const variants = await loadRecordsWhere('productVariants', 'id', variantIds, pendingChanges);
  const productIds = variants.map(({ productId }) => productId);
  return { variants, products: await loadRecordsWhere('products', 'id', productIds, pendingChanges) };
}

/** So many looks into the tables, as for a regular of ten years, take longer than reading them whole. */
const manyVariants = 1_000;

const loadEveryProduct = (pendingChanges: readonly LocalPendingChange[]) =>
  Promise.all([loadLocalProducts(pendingChanges), loadLocalProductVariants(pendingChanges)]);

/** Together with the current goods those that these variants belong to, or were merged into. */
export async function withGoodsOf(
  variantIds: Iterable<string>,
  current: Goods,
  pendingChanges: readonly LocalPendingChange[],
): Promise<Goods> {
  const known = idsOf(current.variants);
  const others = [...new Set(variantIds)].filter((id) => !known.has(id));
  // Once the whole tables are in memory, the readers find thousands of rows there.
  if (others.length > manyVariants) await loadEveryProduct(pendingChanges);
  const variants = await loadRecordsWhere('productVariants', 'id', others, pendingChanges);
  const mergedInto = current.products.map(({ mergedIntoProductId }) => mergedIntoProductId);
  return withProducts(
    [...variants.map(({ productId }) => productId), ...mergedInto],
    current,
    pendingChanges,
  );
}

/** Together with the current goods these products, long archived as they may be. */
export async function withProducts(
  productIds: readonly (string | null | undefined)[],
  current: Goods,
  pendingChanges: readonly LocalPendingChange[],
): Promise<Goods> {
  const known = idsOf(current.products);
  const others = productIds.filter((id) => id && !known.has(id));
  if (others.length === 0) return current;
  const [products, variants] = await Promise.all([
    loadRecordsWhere('products', 'id', others, pendingChanges),
    loadRecordsWhere('productVariants', 'productId', others, pendingChanges),
  ]);
  return { products: [...current.products, ...products], variants: [...current.variants, ...variants] };
}

const idsOf = oncePerList(
  (rows: readonly Identified[]): ReadonlySet<string> => new Set(rows.map(({ id }) => id)),
);

const inTwoLists = oncePerList(
  (goods: readonly ProductWithVariants[]): Goods => ({
    products: goods.map(({ product }) => product),
    variants: goods.flatMap(({ variants }) => variants),
  }),
);

export const currentGoods: KeptCount<ProductWithVariants> = {
  name: 'currentGoods',
  version: '1',
  tables: ['products', 'productVariants'],
  maxChanges: 2_000,
  countAll: async (tables) => {
    const goods: ProductWithVariants[] = [];
    await tables.inParts('products', async (products, firstId, lastId) => {
      const variants = await tables.between('productVariants', 'productId', firstId, lastId);
      goods.push(...currentOnes(products, variants));
    });
    return inOrderOfIds(goods);
  },
  correct: async (goods, changes, tables) => {
    const variants = await tables.byIds('productVariants', changedIds('productVariants', changes));
    const productIds = new Set([
      ...changedIds('products', changes),
      ...[...variants, ...rowsBefore('productVariants', [], changes)].map(({ productId }) => productId),
    ]);
    const [products, ofThem] = await Promise.all([
      tables.byIds('products', productIds),
      tables.byIndex('productVariants', 'productId', productIds),
    ]);
    return replaceFigures(goods, productIds, currentOnes(products, ofThem));
  },
  packedAs: {
    rowsOf: (goods) => {
      const { products, variants } = inTwoLists(goods);
      return [...products, ...variants];
    },
    figuresOf: (rows) => {
      const isVariant = (row: Identified): row is ProductVariant => 'productId' in row;
      return withVariants(rows.filter((row) => !isVariant(row)) as Product[], rows.filter(isVariant));
    },
  },
};

const currentOnes = (products: readonly Product[], variants: readonly ProductVariant[]) =>
  withVariants(products, inOrderOfIds(variants)).filter(isCurrent);

const isCurrent = ({ product, variants }: ProductWithVariants) =>
  Boolean(product.mergedIntoProductId) ||
  variants.some(({ mergedIntoVariantId }) => mergedIntoVariantId) ||
  !isArchived(variants);

function withVariants(
  products: readonly Product[],
  variants: readonly ProductVariant[],
): ProductWithVariants[] {
  const variantsOf = groupBy(variants, ({ productId }) => productId);
  return products.map((product) => ({
    id: product.id,
    product,
    variants: variantsOf.get(product.id) ?? [],
  }));
}
