import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { sampleLot, sampleMovement, sampleVariant } from '../../domain/commands/sample-records';
import type { SyncMutation } from '../../domain/commands/sync-records';
import type { PullResponse } from '../../domain/commands/wire';
import { customerSchema } from '../../domain/records/customers';
import { type SaleDraft, saleDraftSchema } from '../../domain/records/sale-drafts';
import { posDatabase } from '../../store/database';
import { loadOverlayPendingChanges } from '../../store/overlay';
import {
  loadLocalCustomerDebtProjections,
  loadLocalCustomers,
  loadLocalProductVariants,
  loadStockAvailabilityProjections,
} from '../../store/table-readers';
import {
  signInOnDevice,
  storedMutation,
  testBusinessId,
  testId,
  testNow,
  testSession,
  testStore,
  testStoreId,
} from '../../store/test-device';
import { readSyncState, updateSyncState } from '../queue/sync-state';
import { pullPage, serve, upsert } from '../test-server';
import { pullChanges } from './pull';

const known = { businessGeneration: testId(100), databaseEpoch: testId(101) };
const otherGeneration = { businessGeneration: testId(102) };
const otherEpoch = { databaseEpoch: testId(103) };
const storeClosed: Partial<PullResponse> = {
  changes: [upsert('stores', testStore({ status: 'inactive' }))],
};

beforeEach(async () => {
  await signInOnDevice();
  serve({ pull: () => pullPage(known) });
  // Lets the device learn which data it holds, and for which stores.
  await pullChanges({ forceFullRefresh: true });
});
afterEach(() => vi.restoreAllMocks());

async function pullSnapshot(fields: Partial<PullResponse>): Promise<void> {
  serve({ pull: () => pullPage({ ...known, ...fields }) });
  await pullChanges({ forceFullRefresh: true });
}

const rows: Record<string, Partial<SyncMutation>> = {
  queued: { status: 'queued' },
  refused: { status: 'rejected', lastErrorCode: 'stale' },
  accepted: { status: 'acked_needs_pull' },
  confirmed: { status: 'confirmed' },
  replay: { status: 'queued', restoreReplayRequired: true },
  failedReplay: { status: 'conflict', restoreReplayRequired: true, lastErrorCode: 'old' },
};
const generationConflict = 'conflict sync-generation-changed';
const reconcile = 'conflict restore-replay-manual-reconciliation';
const replayed = 'retryable sync-database-epoch-changed';

/** In the order of `rows`. */
test.each<[string, Partial<PullResponse>, string[]]>([
  [
    'nothing has happened',
    {},
    ['queued null', 'rejected stale', 'confirmed null', 'confirmed null', 'queued null', 'conflict old'],
  ],
  [
    'the data were replaced',
    otherGeneration,
    [generationConflict, generationConflict, 'confirmed null', 'confirmed null', reconcile, 'conflict old'],
  ],
  [
    'the data were replaced and restored',
    { ...otherGeneration, ...otherEpoch },
    [generationConflict, generationConflict, reconcile, reconcile, reconcile, 'conflict old'],
  ],
  [
    'the database was restored',
    otherEpoch,
    ['queued null', 'rejected stale', replayed, replayed, 'queued null', 'conflict old'],
  ],
  [
    'a store was taken away',
    storeClosed,
    ['queued null', 'rejected stale', 'confirmed null', 'confirmed null', 'queued null', 'conflict old'],
  ],
  [
    'a store was taken away and the database restored',
    { ...storeClosed, ...otherEpoch },
    ['queued null', 'rejected stale', replayed, replayed, 'queued null', 'conflict old'],
  ],
])('what becomes of commands when %s', async (_, page, expected) => {
  const ids = Object.keys(rows).map((_name, index) => testId(200 + index));
  const stored = Object.values(rows).map((fields, index) =>
    storedMutation({}, { id: ids[index] ?? '', ...fields }),
  );
  await posDatabase.syncMutations.bulkPut(stored);
  await pullSnapshot(page);
  const after = await posDatabase.syncMutations.bulkGet(ids);
  expect(after.map((row) => `${row?.status} ${row?.lastErrorCode}`)).toEqual(expected);
});

test('commands from before the server counted generations stop when their timeline is closed', async () => {
  await updateSyncState({ businessGeneration: null, databaseEpoch: null });
  await posDatabase.syncMutations.put(storedMutation({}, { id: testId(200), status: 'confirmed' }));
  await pullSnapshot({ legacyTimelineClosed: true });
  expect(await posDatabase.syncMutations.get(testId(200))).toMatchObject({
    status: 'conflict',
    lastErrorCode: 'sync-generation-changed',
  });
});

test('an edit of a finished sale is not sent again after a restore of the database', async () => {
  const sale = {
    id: testId(50),
    status: 'finalized',
    saleType: 'retail',
    customerId: null,
    dayKey: '2026-12-22',
    note: null,
    subtotal: 0,
    total: 0,
    paidTotal: 0,
    debtRemaining: 0,
    voidedBySaleId: null,
    voidsSaleId: null,
    voidReason: null,
    finalizedAt: testNow,
    createdAt: testNow,
    updatedAt: testNow,
  };
  const correction = { type: 'sale.correct-customer', payload: { sale, payments: [] } };
  await posDatabase.syncMutations.put(storedMutation(correction, { id: testId(200), status: 'confirmed' }));
  await pullSnapshot(otherEpoch);
  expect(await posDatabase.syncMutations.get(testId(200))).toMatchObject({
    status: 'conflict',
    lastErrorCode: 'restore-replay-unsupported',
  });
  expect(await posDatabase.localPendingChanges.count()).toBe(0);
});

function cart(fields: Partial<SaleDraft>): SaleDraft {
  return saleDraftSchema.parse({
    id: testId(30),
    status: 'draft',
    saleType: 'retail',
    customerId: null,
    dayKey: '2026-12-22',
    note: null,
    subtotal: 0,
    total: 0,
    paidTotal: 0,
    debtRemaining: 0,
    lines: [],
    createdAt: 1,
    updatedAt: 100,
    ...fields,
  });
}

test.each<[string, SaleDraft | null, Partial<PullResponse>, object | undefined]>([
  ['is unknown to the server', null, {}, { updatedAt: 100 }],
  ['is older at the server', cart({ updatedAt: 99 }), {}, { updatedAt: 100 }],
  ['is newer at the server', cart({ updatedAt: 101 }), {}, { updatedAt: 101 }],
  ['is a sale by now', cart({ status: 'finalized', updatedAt: 99 }), {}, { status: 'finalized' }],
  ['belongs to replaced data', null, otherGeneration, undefined],
])('an open cart that %s', async (_, onServer, page, expected) => {
  await posDatabase.saleDrafts.put(cart({}));
  const changes = [upsert('stores', testStore()), ...(onServer ? [upsert('saleDrafts', onServer)] : [])];
  await pullSnapshot({ changes, ...page });
  const stored = await posDatabase.saleDrafts.get(testId(30));
  if (expected) expect(stored).toMatchObject(expected);
  else expect(stored).toBeUndefined();
});

const otherStore = testStore({ id: testId(21), name: 'Гамма' });
const closedStore = testStore({ status: 'inactive' });

test.each([
  ['joins the store in which its owner goes on', closedStore, {}, otherStore.id],
  ['stays in a store that its owner has left for another', testStore(), {}, testStoreId],
  ['stays with the sale that it corrects', closedStore, { correctionSourceSaleId: testId(50) }, testStoreId],
])('an open cart %s', async (_, ownStore, fields, storeId) => {
  await posDatabase.saleDrafts.put(cart({ storeId: testStoreId, ...fields }));
  await pullSnapshot({ changes: [upsert('stores', ownStore), upsert('stores', otherStore)] });
  expect(await posDatabase.saleDrafts.get(testId(30))).toMatchObject({ storeId });
});

test("an unsent sale's debt still shows after a restore of the database", async () => {
  await posDatabase.syncMutations.put(storedMutation({}, { id: testId(200) }));
  const debt = {
    id: testId(60),
    customerId: testId(61),
    outstandingBalance: 500,
    creditBalance: 0,
    updatedAt: testNow,
  };
  await posDatabase.localPendingChanges.put({
    id: `${testId(200)}:1`,
    mutationId: testId(200),
    table: 'customerDebtProjections',
    recordId: debt.id,
    operation: 'upsert',
    payload: debt,
    changeIndex: 1,
    createdAt: testNow,
  });
  await pullSnapshot(otherEpoch);
  expect(await loadLocalCustomerDebtProjections()).toMatchObject([{ outstandingBalance: 500 }]);
});

test('what a restored database still has neither counts twice nor goes back while it is sent again', async () => {
  const variant = sampleVariant({ updatedAt: 5 });
  const receipt = (number: number) => {
    const lot = sampleLot({ id: testId(number) });
    const place = { lotId: lot.id, locationId: testStore().primaryStockLocationId, storeId: testStoreId };
    const movement = sampleMovement({ id: testId(number + 1), ...place, quantityDelta: 3 });
    return { variant, lot, movement };
  };
  const [kept, forgotten] = [receipt(210), receipt(220)];
  const { variantId, locationId } = kept.movement;
  const onHand = {
    id: testId(230),
    businessId: testBusinessId,
    storeId: testStoreId,
    locationId,
    variantId,
    quantityOnHand: 3,
    updatedAt: 5,
  };
  const commands = [
    { type: 'inventory.receive', payload: kept },
    { type: 'inventory.receive', payload: forgotten },
    { type: 'sku.upsert', payload: { variant: { ...variant, defaultRetailPrice: 100, updatedAt: 4 } } },
  ];
  await posDatabase.syncMutations.bulkPut(
    commands.map((command, index) =>
      storedMutation(command, { id: testId(200 + index), status: 'confirmed' }),
    ),
  );
  await pullSnapshot({
    ...otherEpoch,
    changes: [
      upsert('stores', testStore()),
      upsert('stockLots', kept.lot),
      upsert('stockMovements', kept.movement),
      upsert('productVariants', variant),
      upsert('stockAvailabilityProjections', onHand),
    ],
  });
  const stock = await loadStockAvailabilityProjections(await loadOverlayPendingChanges());
  expect(stock.map(({ quantityOnHand }) => quantityOnHand)).toEqual([3, 3]);
  expect(await loadLocalProductVariants()).toEqual([variant]);
  expect(await posDatabase.syncMutations.where('status').equals('retryable').count()).toBe(3);
});

test('a record that this build cannot read stays as it is known, and the rest of the snapshot comes', async () => {
  const known = testStore({ id: testId(21), name: 'Дельта' });
  await posDatabase.stores.put(known);
  const unreadable = [known, testStore({ id: testId(22) })].map((store) => ({ ...store, status: 'ruined' }));
  const changes = [testStore({ name: 'Альфа' }), ...unreadable].map((store) => upsert('stores', store));
  await pullSnapshot({ changes });
  expect(await posDatabase.stores.toArray()).toEqual([testStore({ name: 'Альфа' }), known]);
  expect((await readSyncState())?.unreadRowsBuild).toEqual(expect.any(String));
});

test('a snapshot that cannot be applied leaves everything as it was', async () => {
  await posDatabase.syncMutations.put(storedMutation({}, { id: testId(200) }));
  const before = await readSyncState();
  const changes = [upsert('stores', testStore({ name: 'Альфа' }))];
  vi.spyOn(posDatabase.localDataOwners, 'put').mockRejectedValueOnce(new Error('Нет места'));
  await expect(pullSnapshot({ ...otherGeneration, changes })).rejects.toThrow('Нет места');
  expect(await posDatabase.stores.toArray()).toEqual([testStore()]);
  expect(await posDatabase.syncMutations.get(testId(200))).toMatchObject({ status: 'queued' });
  expect(await readSyncState()).toEqual({
    ...before,
    status: 'offline',
    errorMessage: expect.any(String),
    isServerReached: true,
  });
  expect(await posDatabase.syncSnapshotStageState.count()).toBe(0);
});

test('a full pull writes what differs, and ends with exactly the rows of the server', async () => {
  const customer = (id: number, name = 'Азиз') =>
    upsert(
      'customers',
      customerSchema.parse({
        id: testId(id),
        name,
        shopName: null,
        phone: null,
        searchText: name,
        photoId: null,
        createdAt: testNow,
        updatedAt: testNow,
      }),
    );
  await pullSnapshot({ changes: [customer(300), customer(301), customer(302), customer(303)] });
  const written: string[] = [];
  posDatabase.customers.hook('creating', noteWritten);
  function noteWritten(id: string) {
    written.push(id);
  }

  await pullSnapshot({
    changes: [
      customer(300),
      customer(301, 'Бахром'),
      // A page after the tables brings what has changed meanwhile: here, back to what is stored.
      customer(303, 'Иной'),
      customer(303),
      customer(304),
    ],
  });
  posDatabase.customers.hook('creating').unsubscribe(noteWritten);

  expect((await loadLocalCustomers()).map(({ id, name }) => [id, name])).toEqual([
    [testId(300), 'Азиз'],
    [testId(301), 'Бахром'],
    [testId(303), 'Азиз'],
    [testId(304), 'Азиз'],
  ]);
  expect(written).not.toContain(testId(300));
});

test('a snapshot is not applied to the data of somebody who signed in meanwhile', async () => {
  serve({
    pull: () => {
      void posDatabase.authSession.put(testSession({ id: testId(40) }));
      return pullPage({ ...known, changes: [] });
    },
  });
  await expect(pullChanges({ forceFullRefresh: true })).rejects.toThrow('Сессия была изменена');
  expect(await posDatabase.stores.count()).toBe(1);
});
