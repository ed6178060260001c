import { expect, test } from 'vitest';
import type { LocalPendingChange, SyncMutation } from '../domain/commands/sync-records';
import { storedMutation, testId } from '../store/test-device';
import { stockSyncTrustByVariant, strongestStockSyncTrust } from './stock-trust';

const [variantId, otherId, thirdId] = [testId(51), testId(52), testId(53)];

function movementOf(mutation: SyncMutation, variant: string): LocalPendingChange {
  return {
    id: `${mutation.id}:0`,
    mutationId: mutation.id,
    table: 'stockMovements',
    recordId: testId(60),
    operation: 'upsert',
    payload: { id: testId(60), variantId: variant },
    changeIndex: 0,
    createdAt: 1,
  };
}

test('the worst of several commands speaks for a variant, whichever came first', () => {
  const queued = storedMutation({}, { id: testId(31), status: 'queued' });
  const refused = storedMutation({}, { id: testId(32), status: 'conflict' });
  const changes = [
    movementOf(refused, variantId),
    movementOf(queued, variantId),
    movementOf(queued, otherId),
  ];
  expect([...stockSyncTrustByVariant([queued, refused], changes)]).toEqual([
    [variantId, 'recovering'],
    [otherId, 'pending'],
  ]);

  const refreshed = { ...refused, authoritativeRefreshAt: 5 };
  const trust = stockSyncTrustByVariant([queued, refreshed], changes);
  expect(trust.get(variantId)).toBe('rejected');
  expect(strongestStockSyncTrust([otherId, variantId, thirdId], trust)).toBe('rejected');
  expect(strongestStockSyncTrust([thirdId], trust)).toBeNull();
});

test('a transfer whose lots the server chooses marks the goods that it moves', () => {
  const lines = [
    { variantId, quantity: 5, pickedQuantity: 0, status: 'picked' },
    { variantId: otherId, quantity: 5, pickedQuantity: 0, status: 'missing' },
  ];
  const transfer = (stockMovements: object[]) =>
    storedMutation(
      { type: 'transferDraft.execute', payload: { draft: { lines }, stockMovements } },
      { id: testId(33) },
    );
  expect([...stockSyncTrustByVariant([transfer([])], [])]).toEqual([[variantId, 'pending']]);
  expect(stockSyncTrustByVariant([transfer([{}, {}])], []).size).toBe(0);
});
