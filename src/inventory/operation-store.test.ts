import { describe, expect, it, test } from 'vitest';
import { buildContainerLocation, buildStoreLocation, type StockLocation } from '../domain/records/locations';
import { localizedValidationMessage } from '../domain/text/validation-texts';
import { testId, testStore } from '../store/test-device';
import { movementStoreIdForLocation } from './movement-stores';
import {
  assertPositiveUnitCost,
  requireStockOperationStore,
  resolveStockOperationLocation,
} from './operation-store';

const ownPlace = buildStoreLocation(1, { id: testId(61), key: 'store-a' });
const otherPlace = buildStoreLocation(1, { id: testId(62), key: 'store-b' });
const warehouse: StockLocation = { ...buildContainerLocation('C1', 1), id: testId(63) };
const hidden: StockLocation = { ...buildContainerLocation('C2', 1), id: testId(64), isActive: false };
const locations = [ownPlace, otherPlace, warehouse, hidden];
const own = testStore({ id: testId(21), primaryStockLocationId: ownPlace.id });
const other = testStore({ id: testId(22), primaryStockLocationId: otherPlace.id });
const closed = testStore({ id: testId(23), primaryStockLocationId: warehouse.id, status: 'inactive' });
const chosen = { storeId: own.id, source: 'owner-selected' } as const;
const given = { storeId: own.id, source: 'owner-default' } as const;
const none = { storeId: null, source: 'unresolved' } as const;

describe('goods are received and counted', () => {
  const both = [own, other, closed];
  it.each([
    ['in the own store when no place is named', chosen, both, null, ownPlace.id],
    ['in a warehouse, even one that a closed store had', chosen, both, warehouse.id, warehouse.id],
    ['not in the place of another store', chosen, both, otherPlace.id, null],
    ['not before the store is confirmed', given, both, ownPlace.id, null],
    ['in the only store without being asked', given, [own, closed], null, ownPlace.id],
    ['nowhere without a store', none, both, warehouse.id, null],
    ['nowhere when the current store is closed', { ...chosen, storeId: closed.id }, both, warehouse.id, null],
    ['in any place of the demo', null, [], warehouse.id, warehouse.id],
    ['nowhere when it is not known in which of two stores', null, both, warehouse.id, null],
    ['in a hidden place only as far as the caller allows it', chosen, both, hidden.id, hidden.id],
  ])('%s', (_, currentStoreContext, stores, locationId, expected) => {
    expect(resolveStockOperationLocation({ locationId, locations, stores, currentStoreContext })).toBe(
      expected,
    );
  });
});

test.each([
  ['ru', 'Сначала укажите текущую себестоимость товара.'],
  ['uz-Latn', 'Avval tovarning joriy tannarxini kiriting.'],
] as const)('whoever receives goods without a cost reads in %s what to do first', (locale, advice) => {
  let reason: unknown;
  try {
    assertPositiveUnitCost(0, 'receive');
  } catch (failure) {
    reason = failure;
  }
  expect(localizedValidationMessage(reason, locale, 'fallback')).toContain(advice);
});

test('pieces are booked to a store that was really chosen', () => {
  expect(requireStockOperationStore(chosen, [own, other])).toBe(own.id);
  expect(requireStockOperationStore(given, [own, closed])).toBe(own.id);
  expect(requireStockOperationStore(null, [])).toBeNull();
  expect(() => requireStockOperationStore(given, [own, other])).toThrow('Подтвердите текущий магазин');
  expect(() => requireStockOperationStore(none, [own])).toThrow('Сначала выберите текущий магазин');
});

test('a movement belongs to the store whose place it is, else to the one that moves', () => {
  const storeOf = (location: StockLocation) =>
    movementStoreIdForLocation(location.id, [closed, own, other], own.id);
  expect([ownPlace, otherPlace, warehouse].map(storeOf)).toEqual([own.id, other.id, own.id]);
});
