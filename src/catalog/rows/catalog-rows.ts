import { compareRussianTexts } from '../../domain/format/collation';
import { toDayKey } from '../../domain/format/days';
import { sumSafeIntegers } from '../../domain/format/integers';
import { type KeptEntries, keptEntry } from '../../domain/kept-entries';
import { oncePerList } from '../../domain/once-per-list';
import {
  livingProducts,
  livingVariants,
  variantsByCanonicalProduct,
} from '../../domain/records/merged-goods';
import { formatCategoryLabel, formatColorsLabel, formatProductLabel } from '../../domain/records/names';
import type { Product, ProductVariant } from '../../domain/records/products';
import {
  resolveStockSources,
  type StockFigures,
  type StockScope,
  type StockSources,
} from '../../inventory/stock-figures';
import {
  type StockSyncTrust,
  type StockSyncTrustByVariant,
  strongestStockSyncTrust,
} from '../../inventory/stock-trust';
import type { SoldSums } from '../../store/figures/sold-sums';
import { type AccountingFacts, accountingFactsOf } from '../accounting-facts';
import { type ProductSearchTexts, productSearchTexts, searchProducts } from '../product-search';
import { groupVariantsByProduct, productColorList } from '../variant-labels';
import { type SoldQuantities, soldQuantities } from './sold-quantities';

export type CatalogStatusFilter = 'active' | 'archived';

/** One product; stock and sales include those of the products that were merged into it. */
export interface CatalogRow extends AccountingFacts {
  id: string;
  modelName: string;
  category: string | null;
  notes: string | null;
  colorsLabel: string | null;
  totalOnHand: number;
  storeOnHand: number;
  warehouseOnHand: number;
  onHandByLocationId: Readonly<Record<string, number>>;
  stockSyncTrust: StockSyncTrust | null;
  soldQuantity: number;
  recentSoldQuantity: number;
}

export interface SearchableCatalogRow {
  row: CatalogRow;
  texts: ProductSearchTexts;
}

export interface CatalogSources extends StockSources {
  stockScope?: StockScope | undefined;
  products: readonly Product[];
  variants: readonly ProductVariant[];
  sold: SoldSums;
  stockSyncTrustByVariant?: StockSyncTrustByVariant | undefined;
}

export function buildCatalogRows({
  query,
  statusFilter,
  ...sources
}: CatalogSources & { query: string; statusFilter: CatalogStatusFilter }): CatalogRow[] {
  const index = indexCatalogRows({
    ...sources,
    figures: resolveStockSources(sources),
    sold: soldQuantities({
      sold: sources.sold,
      today: toDayKey(Date.now()),
      store: sources.stockScope === 'all-visible' ? null : sources.currentStoreContext,
    }),
  });
  return searchCatalogRows(index, query, statusFilter).map(({ row }) => row);
}

export function searchCatalogRows(
  index: readonly SearchableCatalogRow[],
  query: string,
  statusFilter: CatalogStatusFilter,
): readonly SearchableCatalogRow[] {
  const isWanted = statusFilter === 'archived';
  return searchProducts(
    index.filter(({ row }) => row.isArchived === isWanted),
    query,
  );
}

export interface CatalogIndexSources
  extends Pick<CatalogSources, 'products' | 'variants' | 'locations' | 'stockSyncTrustByVariant'> {
  figures: StockFigures;
  sold: SoldQuantities;
}

/** The products that were not merged, in the order of their names. */
export function indexCatalogRows(
  sources: CatalogIndexSources,
  kept: KeptCatalogRows = new Map(),
): SearchableCatalogRow[] {
  return inOrderOfNames(livingProducts(sources.products)).map(catalogRowMaker(sources, kept));
}

export type KeptCatalogRows = KeptEntries<SearchableCatalogRow>;

/** The row of a product that was not merged; it is made anew only when something in it has changed. */
export function catalogRowMaker(
  sources: CatalogIndexSources,
  kept: KeptCatalogRows,
): (product: Product) => SearchableCatalogRow {
  const { products, variants, locations, stockSyncTrustByVariant } = sources;
  const variantsByProduct = groupVariantsByProduct(variants);
  const livingByProduct = groupVariantsByProduct(livingVariants(variants));
  const groupsByProduct = variantsByCanonicalProduct(products)(variants);
  const locationIds = locations.map(({ id }) => id).join(' ');
  return (product) => {
    const ownVariants = variantsByProduct.get(product.id) ?? [];
    const living = livingByProduct.get(product.id) ?? [];
    const group = groupsByProduct.get(product.id) ?? [];
    const stockSyncTrust = strongestStockSyncTrust(
      living.map(({ id }) => id),
      stockSyncTrustByVariant,
    );
    // After ten years most goods are long gone: what has not changed is not even added up.
    const numbers = group.flatMap(({ id }) => numbersOf(id, sources));
    const madeOf = [product, ...ownVariants, stockSyncTrust, locationIds, ...numbers];
    return keptEntry(kept, product.id, madeOf, () => ({
      row: { ...describeProduct(product, living), ...countGroup(group, sources), stockSyncTrust },
      texts: productSearchTexts(product, ownVariants),
    }));
  };
}

type GroupQuantities = Pick<
  CatalogRow,
  | 'totalOnHand'
  | 'storeOnHand'
  | 'warehouseOnHand'
  | 'onHandByLocationId'
  | 'soldQuantity'
  | 'recentSoldQuantity'
>;

function countGroup(
  variants: readonly ProductVariant[],
  { figures, sold, locations }: CatalogIndexSources,
): GroupQuantities {
  const sumOf = (byVariant: ReadonlyMap<string, number>, label: string) =>
    sumSafeIntegers(
      variants.map(({ id }) => byVariant.get(id) ?? 0),
      label,
    );
  const stocks = variants.flatMap(({ id }) => figures.stockByLocation.get(id) ?? []);
  const onHandAt = (locationId: string) =>
    sumSafeIntegers(
      stocks.map((byLocation) => byLocation.get(locationId) ?? 0),
      'Canonical product location on-hand quantity',
    );
  const stockLabel = 'Canonical product on-hand quantity';
  return {
    totalOnHand: sumOf(figures.stockByVariant, stockLabel),
    storeOnHand: sumOf(figures.storeStockByVariant, stockLabel),
    warehouseOnHand: sumOf(figures.warehouseStockByVariant, stockLabel),
    onHandByLocationId:
      variants.length === 0 ? {} : Object.fromEntries(locations.map(({ id }) => [id, onHandAt(id)])),
    soldQuantity: sumOf(sold.soldByVariant, 'Sold product quantity'),
    recentSoldQuantity: sumOf(sold.recentlySoldByVariant, 'Recent sold product quantity'),
  };
}

function numbersOf(variantId: string, { figures, sold }: CatalogIndexSources): unknown[] {
  const numbers: unknown[] = [
    figures.stockByVariant.get(variantId),
    figures.storeStockByVariant.get(variantId),
    figures.warehouseStockByVariant.get(variantId),
    sold.soldByVariant.get(variantId),
    sold.recentlySoldByVariant.get(variantId),
  ];
  for (const place of figures.stockByLocation.get(variantId) ?? []) numbers.push(...place);
  return numbers;
}

function describeProduct(
  product: Product,
  variants: readonly ProductVariant[],
): Omit<CatalogRow, keyof GroupQuantities | 'stockSyncTrust'> {
  return {
    id: product.id,
    modelName: product.modelName,
    category: product.category,
    notes: product.notes,
    colorsLabel: formatColorsLabel(productColorList(product, variants)),
    ...accountingFactsOf(variants),
  };
}

const inOrderOfNames = oncePerList((products: readonly Product[]) =>
  products
    .map((product) => ({
      product,
      name: formatProductLabel(product.modelName),
      category: formatCategoryLabel(product.category) ?? '',
    }))
    .sort(
      (left, right) =>
        compareRussianTexts(left.name, right.name) || compareRussianTexts(left.category, right.category),
    )
    .map(({ product }) => product),
);
