import { beforeEach, expect, test } from 'vitest';
import { sampleSale } from '../../domain/commands/sample-records';
import { posDatabase } from '../../store/database';
import {
  clearDevice,
  storedMutation,
  storeSignIn,
  testBusinessId,
  testId,
  testNow,
  testSession,
  testStore,
  testStoreId,
} from '../../store/test-device';
import { customer, samplePayloads } from '../command-fixtures';
import { loadUnresolvedMutationsForDisplay } from './unresolved-mutations';

const sale = { type: 'sale.finalize', payload: samplePayloads['sale.finalize'] };

beforeEach(async () => {
  await clearDevice();
  await posDatabase.customers.put(customer);
  await posDatabase.syncMutations.bulkPut([
    storedMutation(sale, { id: testId(11), status: 'queued', createdAt: testNow }),
    storedMutation(sale, { id: testId(12), status: 'rejected', createdAt: testNow + 1 }),
    storedMutation(sale, { id: testId(13), status: 'confirmed', createdAt: testNow + 2 }),
  ]);
  const change = { mutationId: testId(11), table: 'sales', operation: 'delete', payload: null } as const;
  await posDatabase.localPendingChanges.bulkPut(
    [10, 9].map((changeIndex) => ({
      ...change,
      id: `${change.mutationId}:${changeIndex}`,
      recordId: testId(changeIndex),
      changeIndex,
      createdAt: testNow,
    })),
  );
});

test('lists what has not arrived, newest first, with the customer of a refused sale', async () => {
  const shown = await loadUnresolvedMutationsForDisplay(false);
  expect(shown.map(({ id, pendingChanges }) => [id, pendingChanges])).toEqual([
    [testId(12), []],
    [testId(11), []],
  ]);
  expect(shown[0]?.recordOf('customers', customer.id)?.name).toBe('Азиз');
});

test('adds the pending changes in their order when asked', async () => {
  const shown = await loadUnresolvedMutationsForDisplay(true);
  const indexes = shown.map(({ pendingChanges }) => pendingChanges.map(({ changeIndex }) => changeIndex));
  expect(indexes).toEqual([[], [9, 10]]);
});

test('knows the refused corrections whose sale another phone has voided', async () => {
  const payload = samplePayloads['sale.replace'];
  const correction = storedMutation(
    { type: 'sale.replace', payload },
    { id: testId(14), status: 'conflict' },
  );
  await posDatabase.syncMutations.put(correction);
  const { originalSale } = payload.voidRecords;
  const isSourceGone = async () =>
    (await loadUnresolvedMutationsForDisplay(false)).find(({ id }) => id === correction.id)?.isSourceGone;
  await posDatabase.sales.put(sampleSale({ id: originalSale.id }));
  expect(await isSourceGone()).toBe(false);
  await posDatabase.sales.update(originalSale.id, { status: 'voided' });
  expect(await isSourceGone()).toBe(true);
});

test('names the place from which a seller has brought goods out of another store', async () => {
  const payload = samplePayloads['transferDraft.execute'];
  const place = payload.draft.lines[0]?.fromLocationId ?? '';
  const shown = { status: 'active', sortOrder: 1, color: null } as const;
  await posDatabase.stockOverviewStores.put({
    id: testId(90),
    name: 'Чорсу',
    primaryStockLocationId: place,
    ...shown,
  });
  await posDatabase.stockOverviewLocations.put({
    id: place,
    label: 'chorsu',
    kind: 'store',
    isActive: true,
    sortOrder: 1,
  });
  await posDatabase.syncMutations.put(
    storedMutation({ type: 'transferDraft.execute', payload }, { id: testId(14), status: 'rejected' }),
  );
  const refused = (await loadUnresolvedMutationsForDisplay(false)).find(({ id }) => id === testId(14));
  expect(refused?.recordOf('stockLocations', place)?.label).toBe('Чорсу');
});

test('knows the refused sales of a store in which their seller no longer works', async () => {
  const session = testSession({ role: 'seller' });
  await storeSignIn(session);
  const { sale: sold, ...records } = samplePayloads['sale.finalize'];
  const payload = { ...records, sale: { ...sold, storeId: testStoreId } };
  await posDatabase.syncMutations.put(
    storedMutation({ ...sale, payload }, { id: testId(12), status: 'rejected' }),
  );
  const workIn = async (storeId: string) => {
    await posDatabase.stores.put(testStore({ id: storeId }));
    await posDatabase.businessMembershipStoreAssignments.put({
      id: testId(70),
      businessId: testBusinessId,
      membershipId: session.user.membershipId ?? '',
      storeId,
      isActive: true,
      assignedByUserId: null,
      createdAt: testNow,
      updatedAt: testNow,
    });
  };
  const isOfFormerStore = async () =>
    (await loadUnresolvedMutationsForDisplay(false)).find(({ id }) => id === testId(12))?.isOfFormerStore;
  await workIn(testStoreId);
  expect(await isOfFormerStore()).toBe(false);
  await workIn(testId(90));
  expect(await isOfFormerStore()).toBe(true);
});
