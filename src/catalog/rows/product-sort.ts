import { sortByLocalizedLabel } from '../../domain/format/collation';
import type { UiLocale } from '../../domain/text/translate';
import { type KeyValueStore, persistentStore } from '../../platform/key-value-store';
import type { CatalogRow } from './catalog-rows';

export const productSortOptions = [
  'name',
  'stock_desc',
  'stock_asc',
  'sold_desc',
  'sold_recent_asc',
  'price_asc',
  'price_desc',
] as const;
export type ProductSortOption = (typeof productSortOptions)[number];

const defaultSortOption: ProductSortOption = 'stock_desc';

export const productSortCompactLabelKeys = {
  name: 'mobileProducts.toolbar.sort.compact.name',
  stock_desc: 'mobileProducts.toolbar.sort.compact.stockDesc',
  stock_asc: 'mobileProducts.toolbar.sort.compact.stockAsc',
  sold_desc: 'mobileProducts.toolbar.sort.compact.soldDesc',
  sold_recent_asc: 'mobileProducts.toolbar.sort.compact.soldRecentAsc',
  price_asc: 'mobileProducts.toolbar.sort.compact.priceAsc',
  price_desc: 'mobileProducts.toolbar.sort.compact.priceDesc',
} as const satisfies Record<ProductSortOption, string>;

export const productSortDetailLabelKeys = {
  name: 'mobileProducts.toolbar.sort.detail.name',
  stock_desc: 'mobileProducts.toolbar.sort.detail.stockDesc',
  stock_asc: 'mobileProducts.toolbar.sort.detail.stockAsc',
  sold_desc: 'mobileProducts.toolbar.sort.detail.soldDesc',
  sold_recent_asc: 'mobileProducts.toolbar.sort.detail.soldRecentAsc',
  price_asc: 'mobileProducts.toolbar.sort.detail.priceAsc',
  price_desc: 'mobileProducts.toolbar.sort.detail.priceDesc',
} as const satisfies Record<ProductSortOption, string>;

export const productSortMenu: readonly ProductSortOption[] = [
  'name',
  'sold_recent_asc',
  'stock_desc',
  'stock_asc',
  'sold_desc',
  'price_asc',
  'price_desc',
];

export const productSortMenuLabelKeys = {
  name: 'mobileProducts.toolbar.sort.compact.name',
  sold_recent_asc: 'mobileProducts.toolbar.sort.option.soldRecentAsc',
  stock_desc: 'mobileProducts.toolbar.sort.option.stockDesc',
  stock_asc: 'mobileProducts.toolbar.sort.option.stockAsc',
  sold_desc: 'mobileProducts.toolbar.sort.option.soldDesc',
  price_asc: 'mobileProducts.toolbar.sort.option.priceAsc',
  price_desc: 'mobileProducts.toolbar.sort.option.priceDesc',
} as const satisfies Record<ProductSortOption, string>;

export function parseSortParam(value: string | null): ProductSortOption | null {
  return productSortOptions.find((option) => option === value) ?? null;
}

/** Users of one device keep sorts of their own. */
export function productSortStorageKey({
  surface,
  businessId,
  userId,
}: {
  surface: string;
  businessId: string | null | undefined;
  userId: string | null | undefined;
}): string {
  return ['quillet:product-sort:v1', surface, businessId || 'local-business', userId || 'local-user']
    .map(encodeURIComponent)
    .join(':');
}

export function readStoredSortOption(
  key: string,
  store: Pick<KeyValueStore, 'read'> = persistentStore,
): ProductSortOption {
  return parseSortParam(store.read(key)) ?? defaultSortOption;
}

export function storeSortOption(key: string, option: ProductSortOption): void {
  persistentStore.write(key, option);
}

/** Rows that are equal keep their order; without an order of its own, "name" leaves the best matches first. */
export function sortCatalogRows(
  rows: readonly CatalogRow[],
  option: ProductSortOption,
  onHandByProduct: ReadonlyMap<string, number> = new Map(),
): readonly CatalogRow[] {
  const onHandOf = ({ id, totalOnHand }: CatalogRow) => onHandByProduct.get(id) ?? totalOnHand;
  const priceOf = ({ defaultWholesalePrice }: CatalogRow) => defaultWholesalePrice ?? 0;
  const ascending = (numberOf: (row: CatalogRow) => number) =>
    rows.toSorted((left, right) => numberOf(left) - numberOf(right));
  switch (option) {
    case 'name':
      return rows;
    case 'stock_desc':
      return ascending((row) => -onHandOf(row));
    case 'stock_asc':
      return ascending(onHandOf);
    case 'sold_desc':
      return ascending(({ soldQuantity }) => -soldQuantity);
    case 'sold_recent_asc':
      return ascending(({ recentSoldQuantity }) => recentSoldQuantity);
    case 'price_asc':
      return ascending(priceOf);
    case 'price_desc':
      return ascending((row) => -priceOf(row));
  }
}

export function sortCatalogRowsByName<Entry extends { row: CatalogRow }>(
  entries: readonly Entry[],
  locale: UiLocale,
): Entry[] {
  return sortByLocalizedLabel({
    items: entries,
    labelOf: ({ row }) => row.modelName,
    stableKeyOf: ({ row }) => row.id,
    locale,
  });
}
