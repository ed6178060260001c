import { beforeEach, expect, it } from 'vitest';
import type { SyncMutation } from '../domain/commands/sync-records';
import { findBlockingMutationsForRecords, loadBlockingMutations, recordIdsIn } from './blocked-records';
import { posDatabase } from './database';

function mutation(id: string, status: string, createdAt: number, type: string, payload: object) {
  return { id, status, createdAt, command: { type, payload } } as unknown as SyncMutation;
}

const receive = {
  purchase: { id: 'purchase' },
  line: { id: 'line' },
  receipt: { id: 'receipt', purchaseLineId: 'line' },
  cargoItem: null,
  product: null,
  variant: { id: 'variant' },
  lot: { id: 'lot' },
  movement: null,
};

beforeEach(async () => {
  await Promise.all([posDatabase.syncMutations.clear(), posDatabase.localPendingChanges.clear()]);
});

it('blocks nothing while no command has failed', async () => {
  await posDatabase.syncMutations.add(mutation('m', 'retryable', 1, 'purchase.receive', receive));
  expect(recordIdsIn(await loadBlockingMutations())).toEqual(new Set());
  expect(await findBlockingMutationsForRecords(['purchase'])).toEqual([]);
});

it('blocks what refused commands name in their payload or change', async () => {
  await posDatabase.syncMutations.bulkAdd([
    mutation('a-late', 'rejected', 2, 'purchase.receive', receive),
    mutation('z-early', 'conflict', 1, 'purchase.set-estimated-arrival', { purchase: { id: 'purchase' } }),
    mutation('b-late', 'rejected', 2, 'supplierPayment.create', {
      supplierPayment: { id: 'supplier-payment' },
    }),
  ]);
  await posDatabase
    .table('localPendingChanges')
    .bulkAdd(
      ['supplier-payment', 'purchase'].map((recordId) => ({ id: recordId, mutationId: 'b-late', recordId })),
    );

  expect(recordIdsIn(await loadBlockingMutations())).toEqual(
    new Set(['purchase', 'line', 'receipt', 'variant', 'lot', 'supplier-payment']),
  );
  const blocking = await findBlockingMutationsForRecords(['purchase', 'unknown']);
  expect(blocking.map(({ id }) => id)).toEqual(['z-early', 'a-late', 'b-late']);
});

it('knows the records of a refused command from before its lists were added', async () => {
  const payload = { purchase: { id: 'purchase' }, lines: [{ id: 'line' }] };
  await posDatabase.syncMutations.add(mutation('m', 'rejected', 1, 'purchase.save', payload));
  expect(recordIdsIn(await loadBlockingMutations())).toEqual(new Set(['purchase', 'line']));
});
