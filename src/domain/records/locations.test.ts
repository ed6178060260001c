import { describe, expect, it } from 'vitest';
import { sampleId } from '../commands/sample-records';
import {
  buildContainerLocation,
  buildDefaultContainers,
  buildStoreLocation,
  containerKeyFromLabel,
  currentStockLocationId,
  defaultStoreLocationId,
  findStoreLocation,
  hashFnv1a32Hex,
  nextLocationSortOrder,
} from './locations';

describe('container key', () => {
  it('is made of the label', () => {
    expect(containerKeyFromLabel(' Склад  1 ')).toBe('container-склад-1');
  });

  it('is cut and hashed when the label is long', () => {
    const key = containerKeyFromLabel('A'.repeat(100));
    expect(key).toBe(`container-${'a'.repeat(61)}-6b2e3c03`);
    expect(key).toHaveLength(80);
  });

  it('is never cut through a character', () => {
    const key = containerKeyFromLabel(`${'a'.repeat(60)}${'👕'.repeat(20)}`);
    expect(key).toMatch(/^container-a{60}-[0-9a-f]{8}$/);
  });

  it('hashes like FNV-1a', () => {
    expect(hashFnv1a32Hex('')).toBe('811c9dc5');
    expect(hashFnv1a32Hex('foobar')).toBe('bf9cf968');
  });
});

it('builds containers that fit the label they are given', () => {
  const container = buildContainerLocation('  C4 ', 5, 40);
  expect(container).toMatchObject({ key: 'container-c4', label: 'C4', isSystem: false, sortOrder: 40 });
  expect(() => buildContainerLocation('  ')).toThrow();
  expect(() => buildContainerLocation('A'.repeat(81))).toThrow();
});

it('puts a new location behind the others, whatever one odd order says', () => {
  const after = (...orders: number[]) => nextLocationSortOrder(orders.map((sortOrder) => ({ sortOrder })));
  expect(after(10, 30, 2_000_000_000)).toBe(40);
  expect(after(1_999_999_990)).toBe(2_000_000_000);
  expect(after(-50)).toBe(10);
  expect(after()).toBe(10);
});

describe('store location', () => {
  const byKind = buildStoreLocation(1, { id: sampleId(70), key: 'hall' });
  const byKey = buildStoreLocation(1, { id: sampleId(71) });
  const containers = buildDefaultContainers(1);

  it('is found by its key before its kind', () => {
    expect(findStoreLocation([...containers, byKind, byKey])).toBe(byKey);
    expect(findStoreLocation([...containers, byKind])).toBe(byKind);
    expect(findStoreLocation(containers)).toBeNull();
  });

  const store = { id: sampleId(72), status: 'active', primaryStockLocationId: byKind.id } as const;
  const currentStoreContext = { storeId: store.id };
  const locations = [byKey, byKind];

  it.each([
    ['the place of the chosen store', { currentStoreContext }, byKind.id],
    ['the built-in one without stores', { currentStoreContext: null, locations: [] }, defaultStoreLocationId],
    ['none without a chosen store', { currentStoreContext: { storeId: null } }, null],
    [
      'none for a closed store',
      { currentStoreContext, stores: [{ ...store, status: 'inactive' }] as const },
      null,
    ],
    [
      'none when the place is closed',
      { currentStoreContext, locations: [{ ...byKind, isActive: false }] },
      null,
    ],
  ])('to sell from is %s', (_name, state, expected) => {
    expect(currentStockLocationId({ stores: [store], locations, ...state })).toBe(expected);
  });
});
