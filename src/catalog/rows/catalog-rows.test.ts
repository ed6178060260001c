import { expect, test, vi } from 'vitest';
import {
  sampleId,
  sampleMovement,
  sampleProduct,
  sampleSale,
  sampleSaleLine,
  sampleVariant,
} from '../../domain/commands/sample-records';
import { addDaysToDayKey, toDayKey } from '../../domain/format/days';
import { buildStoreLocation } from '../../domain/records/locations';
import { stockAvailabilityProjectionSchema } from '../../domain/records/projections';
import { countSoldInTest } from '../../store/figures/tables-in-test';
import { testNow, testStore, testStoreId } from '../../store/test-device';
import { buildCatalogRows, type CatalogSources } from './catalog-rows';

const coat = sampleProduct({ id: sampleId(1), modelName: 'Пальто', searchText: 'пальто драп' });
const coatAgain = sampleProduct({
  id: sampleId(2),
  modelName: 'Пальто 2',
  searchText: 'дубль',
  mergedIntoProductId: coat.id,
});
const shirt = sampleProduct({
  id: sampleId(3),
  modelName: 'Рубашка',
  category: 'Верх',
  searchText: 'рубашка',
});
const whiteShirt = sampleProduct({
  id: sampleId(4),
  modelName: 'Белая рубашка',
  searchText: 'белая рубашка',
});

const grey = sampleVariant({
  id: sampleId(11),
  productId: coat.id,
  color: 'Серый',
  searchText: 'пальто серый 48',
});
const greyAgain = sampleVariant({
  id: sampleId(12),
  productId: coatAgain.id,
  mergedIntoVariantId: grey.id,
  searchText: 'серый слитый',
});
const blue = sampleVariant({ id: sampleId(13), productId: shirt.id, isActive: false });

const shop = buildStoreLocation(1, { id: sampleId(21), key: 'shop' });
const warehouse = { ...shop, id: sampleId(22), key: 'c1', kind: 'warehouse-container' as const };
vi.setSystemTime(testNow);
const today = toDayKey(testNow);

const sources: CatalogSources = {
  products: [shirt, coat, whiteShirt, coatAgain],
  variants: [grey, greyAgain, blue],
  locations: [shop, warehouse],
  stores: [testStore({ primaryStockLocationId: shop.id })],
  currentStoreContext: null,
  stockScope: 'all-visible',
  movements: [
    sampleMovement({ variantId: grey.id, locationId: shop.id, quantityDelta: 4 }),
    sampleMovement({ variantId: greyAgain.id, locationId: warehouse.id, quantityDelta: 6 }),
  ],
  stockAvailabilityProjections: [],
  sold: { ofAllDays: [], ofRecentDays: [] },
};

const rowsFor = (query: string, changes: Partial<CatalogSources> = {}) =>
  buildCatalogRows({ ...sources, ...changes, query, statusFilter: 'active' });
const names = (rows: ReturnType<typeof rowsFor>) => rows.map(({ modelName }) => modelName);

test('a product counts the stock of those merged into it, and they have no row of their own', () => {
  expect(rowsFor('пальто')).toMatchObject([
    {
      id: coat.id,
      colorsLabel: 'Серый',
      totalOnHand: 10,
      storeOnHand: 4,
      warehouseOnHand: 6,
      onHandByLocationId: { [shop.id]: 4, [warehouse.id]: 6 },
    },
  ]);
  expect(rowsFor('дубль')).toEqual([]);
});

test('the best matches come first, whatever the apostrophe or the case', () => {
  expect(names(rowsFor(''))).toEqual(['Белая рубашка', 'Пальто']);
  const active = { variants: [grey, { ...blue, isActive: true }] };
  expect(names(rowsFor(' РУБАШКА ', active))).toEqual(['Рубашка', 'Белая рубашка']);
  expect(names(rowsFor('серый 48'))).toEqual(['Пальто']);
  const black = { variants: [{ ...grey, searchText: 'пальто чёрный 48' }] };
  for (const typed of ['чер', 'Чёр']) expect(names(rowsFor(typed, black))).toEqual(['Пальто']);
  const uzbek = sampleProduct({ modelName: 'Oʻzbek koʻylak', searchText: 'oʻzbek koʻylak' });
  expect(names(rowsFor("o'zbek", { products: [uzbek], variants: [] }))).toEqual(['Oʻzbek koʻylak']);
});

test('a product is archived when every variant is out of use; one without variants is not', () => {
  const archive = buildCatalogRows({ ...sources, query: '', statusFilter: 'archived' });
  expect(names(archive)).toEqual(['Рубашка']);
  const [bare] = rowsFor('белая');
  expect(bare).toMatchObject({
    isArchived: false,
    totalOnHand: 0,
    onHandByLocationId: {},
    defaultWholesalePrice: null,
  });
});

test('sold are the pieces of finalized sales, recent those of 30 days', async () => {
  const sale = (number: number, changes: Parameters<typeof sampleSale>[0]) =>
    sampleSale({ id: sampleId(number), ...changes });
  const sales = [
    sale(31, { dayKey: addDaysToDayKey(today, -29) }),
    sale(32, { dayKey: addDaysToDayKey(today, -30) }),
    sale(33, { dayKey: today, saleType: 'return' }),
    sale(34, { dayKey: today, status: 'voided' }),
  ];
  const saleLines = sales.map(({ id }, index) =>
    sampleSaleLine({ id: sampleId(40 + index), saleId: id, variantId: greyAgain.id, quantity: 10 ** index }),
  );
  const sold = await countSoldInTest({ sales, saleLines }, today);
  expect(rowsFor('пальто', { sold })).toMatchObject([{ soldQuantity: 11, recentSoldQuantity: 1 }]);
});

test('a seller sees the stock of his store, by the server as soon as it has told any', () => {
  const context = {
    id: 'context',
    businessId: sampleId(51),
    membershipId: sampleId(52),
    userId: sampleId(53),
    deviceId: sampleId(54),
    storeId: testStoreId,
    source: 'seller-assignment' as const,
    scopeEpoch: null,
    updatedAt: 1,
  };
  const seller = { stockScope: 'current-store' as const, currentStoreContext: context };
  const movements = [
    sampleMovement({ variantId: grey.id, locationId: shop.id, storeId: testStoreId, quantityDelta: 3 }),
    sampleMovement({ variantId: grey.id, locationId: shop.id, storeId: sampleId(99), quantityDelta: 50 }),
  ];
  const projection = stockAvailabilityProjectionSchema.parse({
    id: sampleId(55),
    businessId: sampleId(51),
    storeId: testStoreId,
    locationId: warehouse.id,
    variantId: grey.id,
    quantityOnHand: 8,
    updatedAt: 1,
  });
  const onHand = (changes: Partial<CatalogSources>) =>
    rowsFor('пальто', { ...seller, movements, ...changes }).map((row) => [
      row.storeOnHand,
      row.warehouseOnHand,
    ]);
  expect(onHand({})).toEqual([[3, 0]]);
  expect(onHand({ stockAvailabilityProjections: [projection] })).toEqual([[0, 8]]);
  expect(onHand({ currentStoreContext: { ...context, storeId: null } })).toEqual([[0, 0]]);
});
