import { expect, test } from 'vitest';
import { sampleId } from '../../domain/commands/sample-records';
import { buildStoreLocation, defaultStoreLocationId } from '../../domain/records/locations';
import { testStore, testStoreId } from '../../store/test-device';
import type { CatalogPlaces } from '../rows/product-catalog-data';
import { withFilters } from './catalog-address';
import {
  catalogLocationLabel,
  catalogLocationOptions,
  selectedCatalogLocationIds,
  stockEntryLocations,
} from './catalog-location-options';
import { buildCatalogStockGroups, withGroupQuantities } from './catalog-stock-groups';

const shop = buildStoreLocation(1, { id: sampleId(21), key: 'shop', label: 'Зал' });
const closedShop = buildStoreLocation(1, { id: sampleId(22), key: 'closed', label: 'Старый зал' });
const warehouse = { ...shop, id: sampleId(23), key: 'c1', label: 'C1', kind: 'warehouse-container' as const };
const builtIn = buildStoreLocation(1);
const places: CatalogPlaces = {
  locations: [warehouse, shop, closedShop, builtIn, { ...warehouse, id: sampleId(24), isActive: false }],
  stores: [
    testStore({ name: 'Чорсу', color: '#c00', primaryStockLocationId: shop.id }),
    testStore({ id: sampleId(31), status: 'inactive', primaryStockLocationId: closedShop.id }),
  ],
  currentStoreContext: { storeId: testStoreId, source: 'seller-assignment' },
  storeLocationAccess: [],
  canViewAll: true,
};

test('places go by the names of their stores; a seller sees his own and those that he was given', () => {
  const labels = (changes: Partial<CatalogPlaces>) =>
    catalogLocationOptions({ ...places, ...changes }, 'ru').map(({ label }) => label);
  expect(labels({})).toEqual(['C1', 'Чорсу (текущий)', 'Старый зал', 'Магазин']);
  expect(labels({ canViewAll: false })).toEqual(['Чорсу (текущий)']);
  const storeLocationAccess = [{ storeId: testStoreId, locationId: warehouse.id, canViewStock: true }];
  expect(labels({ canViewAll: false, storeLocationAccess })).toEqual(['C1', 'Чорсу (текущий)']);
  expect(labels({ canViewAll: false, stores: [] })).toEqual([]);
});

test('the address names places; those that there are not any more count as none', () => {
  const options = catalogLocationOptions(places, 'ru');
  const address = withFilters(new URLSearchParams('sort=name&location=old'), 'archived', [
    shop.id,
    warehouse.id,
  ]);
  expect(address.toString()).toBe(`sort=name&catalog=archived&location=${shop.id}&location=${warehouse.id}`);
  const selected = selectedCatalogLocationIds(options, address.getAll('location'));
  expect(selected).toEqual([warehouse.id, shop.id]);
  expect(catalogLocationLabel(options, selected, 'ru')).toBe('2 точки');
  expect(catalogLocationLabel(options, [shop.id], 'ru')).toBe('Чорсу (текущий)');
  expect(selectedCatalogLocationIds(options, [sampleId(99)])).toBeNull();
});

test('a card has a line for each store, for store places without one, and for all warehouses together', () => {
  const groups = buildCatalogStockGroups({
    locations: catalogLocationOptions(places, 'ru'),
    stores: places.stores,
    warehouseLabel: 'Склады',
  });
  const onHandByLocationId = { [shop.id]: 4, [warehouse.id]: 7 };
  expect(withGroupQuantities({ onHandByLocationId, groups })).toMatchObject([
    { id: `store:${testStoreId}`, label: 'Чорсу', color: '#c00', quantity: 4 },
    { id: `store-location:${closedShop.id}`, label: 'Старый зал', color: null, quantity: 0 },
    { id: `store-location:${defaultStoreLocationId}`, quantity: 0 },
    { id: 'warehouses', quantity: 7 },
  ]);
});

test('the first pieces of a new product go into the current store or a warehouse', () => {
  const labels = (changes: Partial<CatalogPlaces>) =>
    stockEntryLocations({ ...places, ...changes }).map(({ label }) => label);
  expect(labels({})).toEqual(['C1', 'Зал']);
  expect(labels({ currentStoreContext: { storeId: sampleId(31), source: 'owner-selected' } })).toEqual([]);
  expect(labels({ currentStoreContext: null })).toEqual(['C1', 'Зал', 'Старый зал', 'Магазин']);
});
