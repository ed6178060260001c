import { beforeEach, expect, test } from 'vitest';
import { posDatabase } from '../../store/database';
import { clearDevice, storedMutation, testId, testNow } from '../../store/test-device';
import { salePayload } from '../test-refusals';
import { loadUnresolvedMutationsForDisplay } from './unresolved-mutations';

const customerId = testId(70);
const sale = { type: 'sale.finalize', payload: salePayload({ customerId }) };

beforeEach(async () => {
  await clearDevice();
  await posDatabase.customers.put({
    id: customerId,
    name: 'Азиз',
    phone: null,
    shopName: null,
    searchText: 'азиз',
    photoId: null,
    deletedAt: null,
    createdAt: testNow,
    updatedAt: testNow,
  });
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
  expect(shown.map(({ id, customerName, pendingChanges }) => [id, customerName, pendingChanges])).toEqual([
    [testId(12), 'Азиз', []],
    [testId(11), null, []],
  ]);
});

test('adds the pending changes in their order when asked', async () => {
  const shown = await loadUnresolvedMutationsForDisplay(true);
  const indexes = shown.map(({ pendingChanges }) => pendingChanges.map(({ changeIndex }) => changeIndex));
  expect(indexes).toEqual([[], [9, 10]]);
});
