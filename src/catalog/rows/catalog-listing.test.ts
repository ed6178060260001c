import { expect, test } from 'vitest';
import { listCatalogRows } from './catalog-listing';
import type { CatalogRow } from './catalog-rows';
import { type ProductSortOption, productSortStorageKey, sortCatalogRowsByName } from './product-sort';

const row = (id: string, modelName: string, fields: Partial<CatalogRow> = {}) => ({
  row: {
    id,
    modelName,
    isArchived: false,
    totalOnHand: 0,
    onHandByLocationId: {},
    soldQuantity: 0,
    recentSoldQuantity: 0,
    defaultWholesalePrice: null,
    ...fields,
  } as CatalogRow,
  texts: { modelName: modelName.toLowerCase(), productText: modelName.toLowerCase(), variantTexts: '' },
});
const rows = [
  row('a', 'Белая рубашка', {
    totalOnHand: 5,
    defaultWholesalePrice: 300,
    onHandByLocationId: { A: 3, B: -3 },
  }),
  row('b', 'Модель 10', { totalOnHand: 5, soldQuantity: 4, onHandByLocationId: { A: 1 } }),
  row('c', 'модель 2', { totalOnHand: -1, soldQuantity: 9, recentSoldQuantity: 2 }),
  row('d', 'Рубашка', { totalOnHand: 8, defaultWholesalePrice: 100, onHandByLocationId: { A: 2, B: 2 } }),
];
const index = { rows, rowsByName: () => sortCatalogRowsByName(rows, 'ru') };
const listed = (sortOption: ProductSortOption, query = '', selectedLocationIds: string[] | null = null) =>
  listCatalogRows(index, { query, statusFilter: 'active', selectedLocationIds, sortOption });
const ids = (...choice: Parameters<typeof listed>) =>
  listed(...choice)
    .rows.map(({ id }) => id)
    .join('');

test.each<[ProductSortOption, string, string]>([
  ['name', '', 'acbd'],
  ['name', 'рубашка', 'da'],
  ['stock_desc', '', 'dabc'],
  ['stock_asc', '', 'cabd'],
  ['sold_desc', '', 'cbad'],
  ['sold_recent_asc', '', 'abdc'],
  ['price_asc', '', 'bcda'],
  ['price_desc', '', 'adbc'],
])('sorted by %s, «%s» gives %s', (sortOption, query, expected) => {
  expect(ids(sortOption, query)).toBe(expected);
});

test('chosen places leave what lies there, and count only that', () => {
  const { rows: found, totalOnHand, selectedOnHand } = listed('stock_desc', '', ['A', 'B']);
  expect(found.map(({ id }) => id)).toEqual(['d', 'b']);
  expect(totalOnHand).toBe(5);
  expect(selectedOnHand?.get('d')).toBe(4);
});

test('everybody has a sorting of his own', () => {
  const key = (userId: string | null) =>
    productSortStorageKey({ surface: 'mobile-products', businessId: null, userId });
  expect(key(null)).toBe('quillet%3Aproduct-sort%3Av1:mobile-products:local-business:local-user');
  expect(key('я')).toBe('quillet%3Aproduct-sort%3Av1:mobile-products:local-business:%D1%8F');
});
