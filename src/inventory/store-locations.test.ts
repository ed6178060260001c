import { expect, test } from 'vitest';
import { buildContainerLocation, buildStoreLocation, labelStoreLocations } from '../domain/records/locations';
import { testBusinessId, testId, testStore, testStoreId } from '../store/test-device';
import { mergeOverviewLevelsIntoProjections, mergeOverviewLocations } from './stock-overview';
import {
  isTransferRouteAllowed,
  sortLocationsByStorePreference,
  visibleStockLocations,
} from './store-locations';

const shop = buildStoreLocation(1, { id: testId(11), key: 'shop', label: 'Зал', sortOrder: 90 });
const [far, near, spare] = ['Дальний', 'Ближний', 'Запасной'].map((label, index) => ({
  ...buildContainerLocation(label, 1, 10 * (index + 1)),
  id: testId(12 + index),
})) as [typeof shop, typeof shop, typeof shop];
const stores = [testStore({ name: 'Чорсу', primaryStockLocationId: shop.id })];
const currentStoreContext = { storeId: testStoreId };
const labels = (locations: readonly { label: string }[]) => locations.map(({ label }) => label);

test('the store comes first, then what it uses most, then the rest in their own order', () => {
  const preference = (locationId: string, priority: number, isQuickAccess: boolean) => ({
    id: testId(30 + priority),
    businessId: testBusinessId,
    storeId: testStoreId,
    locationId,
    priority,
    isQuickAccess,
    createdAt: 1,
    updatedAt: 1,
  });
  const order = (changes: Partial<Parameters<typeof sortLocationsByStorePreference>[0]>) =>
    labels(
      sortLocationsByStorePreference({
        locations: [far, near, spare, shop],
        stores,
        preferences: [preference(spare.id, 1, false), preference(near.id, 2, true)],
        currentStoreContext,
        ...changes,
      }),
    );
  expect(order({})).toEqual(['Зал', 'Ближний', 'Запасной', 'Дальний']);
  expect(order({ currentStoreContext: null })).toEqual(['Дальний', 'Ближний', 'Запасной', 'Зал']);
});

test('a place of a store goes by its name; a seller without a store may pick none', () => {
  expect(labels(labelStoreLocations([shop, far], stores, testStoreId))).toEqual([
    'Чорсу (текущий)',
    'Дальний',
  ]);
  const pick = (isSeller: boolean, storeId: string | null) =>
    labels(
      visibleStockLocations({
        locations: [shop, { ...far, isActive: false }, near],
        stores,
        currentStoreContext: { storeId },
        isSeller,
      }),
    );
  expect(pick(true, testStoreId)).toEqual(['Чорсу (текущий)', 'Ближний']);
  expect(pick(true, null)).toEqual([]);
  expect(pick(false, null)).toEqual(['Чорсу', 'Ближний']);
});

test.each([
  [shop.id, near.id, shop.id, true],
  [near.id, shop.id, shop.id, true],
  [near.id, far.id, shop.id, false],
  [shop.id, shop.id, shop.id, false],
  [near.id, far.id, null, true],
  [near.id, near.id, null, false],
])(
  'from %s to %s, for the seller of %s: %s',
  (fromLocationId, toLocationId, sellerStoreLocationId, isAllowed) => {
    expect(isTransferRouteAllowed({ fromLocationId, toLocationId, sellerStoreLocationId })).toBe(isAllowed);
  },
);

test('what lies in other stores comes beside the own stock, which stays as it is', () => {
  const elsewhere = {
    id: testId(21),
    label: 'Ипподром',
    kind: 'store' as const,
    isActive: true,
    sortOrder: 5,
  };
  const level = { id: testId(22), storeId: testId(23), variantId: testId(24), quantityOnHand: 7 };
  const overview = {
    stores: [],
    locations: [{ ...elsewhere, id: shop.id, label: 'Чужое имя' }, elsewhere],
    levels: [
      { ...level, locationId: shop.id },
      { ...level, locationId: elsewhere.id },
      { ...level, locationId: elsewhere.id, quantityOnHand: 3 },
    ],
    unsent: [],
  };
  expect(labels(mergeOverviewLocations([shop], overview))).toEqual(['Зал', 'Ипподром']);
  const own = { storeId: testStoreId, locationId: shop.id, variantId: level.variantId, quantityOnHand: 2 };
  const merge = (ownProjections: (typeof own)[]) =>
    mergeOverviewLevelsIntoProjections({
      ownProjections,
      ownLocationIds: [shop.id],
      overview,
      currentStoreId: testStoreId,
    });
  const there = { ...own, locationId: elsewhere.id, quantityOnHand: 7 };
  expect(merge([own])).toEqual([own, there]);
  // The server may count a place for the store as well: the same pieces do not count twice.
  expect(merge([own, there])).toEqual([own, there]);
});
