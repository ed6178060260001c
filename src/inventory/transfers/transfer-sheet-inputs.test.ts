import { describe, expect, test } from 'vitest';
import { buildContainerLocation, buildStoreLocation } from '../../domain/records/locations';
import type { LocalCurrentStoreContext } from '../../domain/records/session';
import type { TransferDraft } from '../../domain/records/transfer-drafts';
import { testId, testStore } from '../../store/test-device';
import type { TransferRow } from '../transfer-rows';
import { isTransferDisabled, type TransferSheetSources, transferSheetInputs } from './transfer-sheet-inputs';

const shop = buildStoreLocation(1, { id: testId(61) });
const warehouse = { ...buildContainerLocation('C1', 1, 10), id: testId(62) };
const container = { ...buildContainerLocation('C2', 1, 20), id: testId(63) };
const store = testStore({ name: 'Бета', primaryStockLocationId: shop.id });

/** Pieces of one variant by place. */
const stock = (onHandByLocationId: Record<string, number>) => ({ onHandByLocationId }) as TransferRow;

function list(name: string, route: [from: string, to: string] | null, changes: Partial<TransferDraft> = {}) {
  const lines = route ? [{ fromLocationId: route[0], toLocationId: route[1] }] : [];
  return {
    title: name,
    storeId: store.id,
    status: 'draft',
    lines,
    updatedAt: 1,
    completedAt: null,
    deletedAt: null,
    ...changes,
  } as TransferDraft;
}

const sourcesFor = (isSeller: boolean, sources: Partial<TransferSheetSources> = {}) => ({
  rows: [stock({ [warehouse.id]: 4 })],
  transferDrafts: [],
  locations: [shop, container, warehouse],
  stores: [store],
  currentStoreContext: { storeId: store.id, source: 'owner-selected' } as LocalCurrentStoreContext,
  currentStoreLocationId: shop.id,
  isSeller,
  currentStoreSuffix: ' (текущий)',
  ...sources,
});
const inputsFor = (...sources: Parameters<typeof sourcesFor>) => transferSheetInputs(sourcesFor(...sources));

test.each([
  ['the stocked warehouse before an empty one', true, { [warehouse.id]: 4, [shop.id]: 9 }, warehouse, shop],
  ['the store itself when only it has stock', false, { [shop.id]: 9 }, shop, container],
  ['a seller’s store last when nothing has any', true, {}, container, shop],
])('goods are fetched from %s', (_, isSeller, pieces, from, to) => {
  expect(inputsFor(isSeller, { rows: [stock(pieces)] })).toMatchObject({
    defaultFromLocationId: from.id,
    defaultToLocationId: to.id,
  });
});

describe('lists', () => {
  const transferDrafts = [
    list('into the store', [warehouse.id, shop.id], { updatedAt: 5 }),
    list('between warehouses', [warehouse.id, container.id], { updatedAt: 9 }),
    list('still empty', null),
    list('of no store', [warehouse.id, shop.id], { storeId: null }),
    list('deleted', [warehouse.id, shop.id], { deletedAt: 2 }),
    list('done elsewhere', [container.id, shop.id], {
      storeId: testId(22),
      status: 'completed',
      completedAt: 3,
    }),
    list('given up elsewhere', [container.id, shop.id], { storeId: testId(22), status: 'cancelled' }),
    list('done between warehouses', [container.id, warehouse.id], { status: 'completed', completedAt: 7 }),
  ];
  const titles = (drafts: readonly TransferDraft[]) => drafts.map(({ title }) => title);

  test('a seller gets those that he may carry out, and what has come or gone', () => {
    const { drafts, historyDrafts } = inputsFor(true, { transferDrafts });
    expect(titles(drafts)).toEqual(['into the store']);
    expect(titles(historyDrafts)).toEqual(['done elsewhere']);
  });

  test('an owner gets the open ones of his store and the history of all', () => {
    const { drafts, historyDrafts } = inputsFor(false, { transferDrafts });
    expect(titles(drafts)).toEqual(['between warehouses', 'into the store', 'still empty']);
    expect(titles(historyDrafts)).toEqual([
      'done between warehouses',
      'done elsewhere',
      'given up elsewhere',
    ]);
  });
});

test('there is nothing to open without goods, without a second place, or without a store for a seller', () => {
  const closed = { status: 'inactive' } as const;
  const done = list('done', [warehouse.id, shop.id], { status: 'completed' });
  const isDisabled = (isSeller: boolean, sources: Partial<TransferSheetSources>, hasGoods = true) =>
    isTransferDisabled({ ...sourcesFor(isSeller, sources), hasGoods });
  expect(isDisabled(false, {})).toBe(false);
  expect(isDisabled(false, {}, false)).toBe(true);
  expect(isDisabled(false, { locations: [shop] })).toBe(true);
  expect(isDisabled(true, { stores: [{ ...store, ...closed }] })).toBe(true);
  expect(isDisabled(false, { transferDrafts: [done] }, false)).toBe(false);
});

test('a closed store still gives its place the name', () => {
  const { historyLocations } = inputsFor(false, { stores: [{ ...store, status: 'inactive' }] });
  expect(historyLocations.map(({ label }) => label)).toEqual(['Бета', 'C2', 'C1']);
});
