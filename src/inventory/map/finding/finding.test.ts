import { expect, test } from 'vitest';
import { sampleId, sampleProduct, sampleVariant } from '../../../domain/commands/sample-records';
import type { WarehouseMapLevel } from '../../../domain/records/warehouse-map';
import { createMapLevel } from '../map-level';
import { buildMapProductOptions, type MapProductOption, shortProductLabel } from './map-product-options';
import { findMapPlacements, groupPlacementHitsByLocation, matchMapProducts } from './map-search';
import {
  hasWarehouseStock,
  listUnplacedWarehouseStock,
  mapPlacementStats,
  rankProductSuggestions,
  unplacedStockAt,
} from './placed-stock';

const [jeans, coat, hoodie, shirt] = [sampleId(1), sampleId(2), sampleId(3), sampleId(4)] as const;
const [north, south, shop] = [sampleId(11), sampleId(12), sampleId(13)] as const;

const option = (variantId: string, label: string): MapProductOption => ({
  variantId,
  label,
  searchText: label.toLowerCase(),
  metaLabel: null,
});
const options = [
  option(jeans, '2512 Классик · Чёрный / 48'),
  option(coat, 'Пальто Oʻzbek · Чёрный / 50'),
  option(hoodie, 'Худи · Белый / 48'),
];
const productByVariantId = new Map(options.map((product) => [product.variantId, product]));
const warehouses = [
  { id: north, label: 'Север', sortOrder: 10 },
  { id: south, label: 'Юг', sortOrder: 20 },
];
const locationById = new Map(warehouses.map((location) => [location.id, location]));

function level(
  locationId: string,
  label: string,
  sortOrder: number,
  ...shelves: string[][]
): WarehouseMapLevel {
  const cells = shelves.map((variantIds, column) => ({
    row: 0,
    column,
    kind: 'storage' as const,
    variantIds,
  }));
  return { ...createMapLevel({ locationId, label, sortOrder }), cells };
}

const levels = [
  level(south, 'Пол', 1, [jeans], []),
  level(north, 'Стена', 2, [coat], [coat, jeans]),
  level(north, 'Пол', 1, [shirt, jeans]),
  level(shop, 'Витрина', 1, [jeans, hoodie]),
];

test.each([
  ['48 чёрный', [jeans]],
  ['черный', [jeans, coat]],
  ["o'zbek", [coat]],
  ['   ', []],
])('«%s» finds the goods with all its words', (query, found) => {
  expect([...matchMapProducts(query, options)]).toEqual(found);
});

test('places come by warehouse and level, those of the warehouse in question first; the shop is not on the map', () => {
  const find = (preferredLocationId?: string) =>
    findMapPlacements({
      levels,
      locationById,
      productByVariantId,
      matchedVariantIds: new Set([jeans, shirt]),
      fallbackProductLabel: 'Неизвестный товар',
      preferredLocationId,
    });
  const places = (preferredLocationId?: string) =>
    find(preferredLocationId).map((hit) => `${hit.locationLabel} ${hit.levelLabel} ${hit.column}`);
  expect(places()).toEqual(['Север Пол 0', 'Север Стена 1', 'Юг Пол 0']);
  expect(places(south)).toEqual(['Юг Пол 0', 'Север Пол 0', 'Север Стена 1']);
  expect(find()[0]?.labels).toEqual(['Неизвестный товар', '2512 Классик · Чёрный / 48']);
  expect(groupPlacementHitsByLocation(find()).map(({ matches }) => matches.length)).toEqual([2, 1]);
});

const stock = new Map([
  [jeans, new Map([[north, 5]])],
  [
    coat,
    new Map([
      [north, 3],
      [south, 9],
    ]),
  ],
  [
    hoodie,
    new Map([
      [north, 9],
      [south, 0],
      [shop, 40],
    ]),
  ],
]);

test('stock without a place is judged in each warehouse by itself', () => {
  const placementStats = mapPlacementStats(levels, locationById);
  expect(placementStats.countByVariantId.get(jeans)).toBe(3);
  const unplaced = listUnplacedWarehouseStock({
    productOptions: options,
    stockByVariantLocation: stock,
    placementStats,
    warehouseLocations: warehouses,
  });
  // Equal totals stand by their names; the coat's place in the north does not help the south.
  expect(unplaced.map(({ variantId, totalOnHand }) => [variantId, totalOnHand])).toEqual([
    [coat, 9],
    [hoodie, 9],
  ]);
  expect(unplacedStockAt(unplaced, north)).toEqual([
    { variantId: hoodie, label: 'Худи · Белый / 48', onHand: 9 },
  ]);
  expect(hasWarehouseStock(warehouses, stock)).toBe(true);
  expect(hasWarehouseStock(warehouses, new Map([[coat, new Map([[shop, 4]])]]))).toBe(false);
});

test('suggestions begin with what this warehouse has and shows nowhere', () => {
  const goods = ['a', 'b', 'c', 'd', 'e'].map((name, index) => option(sampleId(20 + index), `Брюки ${name}`));
  const [placedMuch, unplacedLittle, unplacedMuch, none, onShelf] = goods.map(({ variantId }) => variantId);
  const onHand = (pieces: number) => new Map([[north, pieces]]);
  const found = rankProductSuggestions({
    productOptions: goods,
    query: 'брюки',
    selectedVariantIds: [onShelf ?? ''],
    preferredLocationId: north,
    stockByVariantLocation: new Map([
      [placedMuch ?? '', onHand(50)],
      [unplacedLittle ?? '', onHand(1)],
      [unplacedMuch ?? '', onHand(7)],
    ]),
    placementLocationsByVariantId: new Map([[placedMuch ?? '', new Set([north])]]),
  });
  expect(found.map(({ variantId }) => variantId)).toEqual([unplacedMuch, unplacedLittle, placedMuch, none]);
});

test.each([
  ['Джинсы 2512 Классик · Чёрный', '2512'],
  ['П-204 · Синий', 'П-204'],
  ['Классический пиджак · Серый', 'Класси'],
  ['«***» · 48', '«***»'],
  [' · Белый', 'Белый'],
])('a cell shows «%s» as «%s»', (label, short) => {
  expect(shortProductLabel(label)).toBe(short);
});

test('merged and hidden variants are not offered, and a model without a name gets one', () => {
  const [named, unnamed, merged] = [sampleId(31), sampleId(32), sampleId(33)];
  const products = [
    sampleProduct({ id: named, modelName: 'Худи', category: 'Кофты' }),
    sampleProduct({ id: unnamed, modelName: ' ' }),
    sampleProduct({ id: merged, mergedIntoProductId: named }),
  ];
  const variants = [
    sampleVariant({ id: sampleId(41), productId: unnamed, color: 'Белый', sizeRangeText: null }),
    sampleVariant({ id: sampleId(42), productId: named, color: null, sizeRangeText: '48' }),
    sampleVariant({ id: sampleId(43), productId: merged }),
    sampleVariant({ id: sampleId(44), productId: named, isActive: false }),
  ];
  const built = buildMapProductOptions({ products, variants, unnamedLabel: 'Без названия', locale: 'ru' });
  expect(built.map(({ label }) => label)).toEqual(['Без названия · Белый', 'Худи · 48']);
});
