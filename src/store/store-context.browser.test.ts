import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ChangeRecord } from '../domain/commands/change-records';
import { posDatabase } from './database';
import {
  isStoreScopeChanged,
  refreshCurrentStoreContext,
  resolveVisibilityIdentity,
  saveSelectedStoreContext,
} from './store-context';
import {
  signInOnDevice,
  testBusinessId,
  testDeviceId,
  testId,
  testNow,
  testSession,
  testStore,
  testStoreId,
} from './test-device';

const alpha = testStore({ id: testId(7), name: 'Альфа' });
const membershipId = testId(5);

beforeEach(async () => {
  await signInOnDevice();
});
afterEach(() => vi.useRealTimers());

/** What the sync does when a pull has brought its last page. */
async function finishPull(): Promise<void> {
  const context = await refreshCurrentStoreContext();
  const visibilityIdentity = await resolveVisibilityIdentity(
    testSession(),
    testDeviceId,
    context?.storeId,
    context?.source,
  );
  await posDatabase.syncState.update('sync', { visibilityIdentity });
}

function assignment(number: number, storeId: string, isActive = true) {
  return {
    id: testId(number),
    businessId: testBusinessId,
    membershipId,
    storeId,
    isActive,
    assignedByUserId: null,
    createdAt: 1,
    updatedAt: 1,
  };
}

test('an owner starts in the first store, by order and then by name', async () => {
  await posDatabase.stores.put(alpha);
  expect(await refreshCurrentStoreContext()).toMatchObject({ storeId: alpha.id, source: 'owner-default' });
  await posDatabase.stores.update(testStoreId, { sortOrder: 5 });
  expect(await refreshCurrentStoreContext()).toMatchObject({ storeId: testStoreId, source: 'owner-default' });
});

test('a new store does not move an owner who never picked one', async () => {
  await finishPull();
  await posDatabase.stores.put(alpha);
  await finishPull();
  await refreshCurrentStoreContext();
  expect(await refreshCurrentStoreContext()).toMatchObject({ storeId: testStoreId, source: 'owner-default' });
});

test('a picked store is kept until it closes', async () => {
  await posDatabase.stores.put(alpha);
  await saveSelectedStoreContext(testSession(), testDeviceId, testStoreId);
  await finishPull();
  expect(await refreshCurrentStoreContext()).toMatchObject({
    storeId: testStoreId,
    source: 'owner-selected',
  });

  await posDatabase.stores.update(testStoreId, { status: 'inactive' });
  expect(await refreshCurrentStoreContext()).toMatchObject({ storeId: alpha.id, source: 'owner-default' });
  await posDatabase.stores.clear();
  expect(await refreshCurrentStoreContext()).toMatchObject({ storeId: null, source: 'unresolved' });
});

test('a context that stays the same is not written again, or every screen would read again', async () => {
  const context = await refreshCurrentStoreContext();
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 60_000 });
  expect(await refreshCurrentStoreContext()).toEqual(context);
  expect(await posDatabase.localCurrentStoreContexts.toArray()).toEqual([context]);
});

test('a seller works where the server has put him, and nowhere else', async () => {
  const seller = await signInOnDevice(testSession({ role: 'seller' }));
  await posDatabase.stores.put(alpha);
  await posDatabase.businessMembershipStoreAssignments.bulkPut([
    assignment(30, testStoreId),
    assignment(31, alpha.id, false),
  ]);
  const own = { storeId: testStoreId, source: 'seller-assignment' };
  expect(await refreshCurrentStoreContext()).toMatchObject(own);
  expect(await saveSelectedStoreContext(seller, testDeviceId, testStoreId)).toMatchObject(own);
  await expect(saveSelectedStoreContext(seller, testDeviceId, alpha.id)).rejects.toThrow(
    'Продавец может работать только в назначенном магазине.',
  );
  await expect(saveSelectedStoreContext(seller, testDeviceId, testId(99))).rejects.toThrow(
    'Выбранный магазин недоступен.',
  );

  await posDatabase.businessMembershipStoreAssignments.put(assignment(31, alpha.id));
  expect(await refreshCurrentStoreContext()).toMatchObject({ storeId: null, source: 'unresolved' });
});

test.each<[string, Pick<ChangeRecord, 'table' | 'payload'>, boolean]>([
  ['the current store closes', { table: 'stores', payload: { id: testStoreId, status: 'inactive' } }, true],
  ['another store closes', { table: 'stores', payload: { id: alpha.id, status: 'inactive' } }, false],
  [
    'the member gets a second store',
    { table: 'businessMembershipStoreAssignments', payload: assignment(30, alpha.id) },
    true,
  ],
  [
    'the member keeps the store',
    { table: 'businessMembershipStoreAssignments', payload: assignment(30, testStoreId) },
    false,
  ],
  [
    'the scope of the member moves on',
    {
      table: 'membershipStoreScopeEpochs',
      payload: { businessId: testBusinessId, membershipId, scopeEpoch: 4 },
    },
    true,
  ],
  [
    'the scope of the member is as known',
    {
      table: 'membershipStoreScopeEpochs',
      payload: { businessId: testBusinessId, membershipId, scopeEpoch: 3 },
    },
    false,
  ],
  [
    'the scope of another member moves on',
    {
      table: 'membershipStoreScopeEpochs',
      payload: { businessId: testBusinessId, membershipId: testId(8), scopeEpoch: 4 },
    },
    false,
  ],
  ['a record is deleted', { table: 'stores', payload: null }, false],
])('when %s', async (_, change, changesScope) => {
  await posDatabase.membershipStoreScopeEpochs.put({
    id: testId(40),
    businessId: testBusinessId,
    membershipId,
    scopeEpoch: 3,
    updatedAt: 1,
  });
  const context = await refreshCurrentStoreContext();
  const record = { version: 1, recordId: testId(50), operation: 'upsert', changedAt: testNow } as const;
  expect(isStoreScopeChanged(context, [{ ...record, ...change }])).toBe(changesScope);
});
