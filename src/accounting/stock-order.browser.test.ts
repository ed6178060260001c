import { afterEach, beforeEach, expect, test } from 'vitest';
import { sampleMovement } from '../domain/commands/sample-records';
import { defaultStoreLocationId } from '../domain/records/locations';
import type { SyncMutation } from '../domain/records/sync';
import { posDatabase } from '../store/database';
import { testId, testNow, testStoreId } from '../store/test-device';
import { markPushOutcome, markRetryable, sortMutationsByCreation } from '../sync/queue/mutations';
import { selectPushBatch } from '../sync/queue/push-batch';
import { closeShop, openShop, shopVariant } from './accounting-fixtures';
import { addVariantToSaleDraft, createSaleDraft } from './drafts/draft-store';
import { finalizeSale } from './finalize/finalize-sale';
import { voidSale } from './voids/void-mutators';

beforeEach(async () => {
  await openShop('owner');
  await posDatabase.stockMovements.clear();
  await posDatabase.stockMovements.add(
    sampleMovement({
      id: testId(300),
      storeId: testStoreId,
      locationId: defaultStoreLocationId,
      lotId: testId(61),
      quantityDelta: 3,
    }),
  );
});
afterEach(closeShop);

async function sellAll(): Promise<string> {
  const draftId = await createSaleDraft('retail');
  await addVariantToSaleDraft({ draftId, variantId: shopVariant.id, quantity: 3 });
  return (await finalizeSale({ draftId, paymentAmountNow: 360, paymentMethod: 'cash' })).saleId;
}

async function nextBatch(): Promise<string[]> {
  const mutations = sortMutationsByCreation(await posDatabase.syncMutations.toArray());
  const pendingChanges = await posDatabase.localPendingChanges.toArray();
  return selectPushBatch(mutations, pendingChanges, testNow + 2_000).map(({ command }) => command.type);
}

test('a sale waits for the command that brings its goods, but not for a refused one', async () => {
  const saleId = await sellAll();
  const [sold] = await posDatabase.syncMutations.toArray();
  if (!sold) throw new Error('The sale is queued.');
  await posDatabase.syncMutations.put({ ...sold, status: 'acked_needs_pull' });
  await voidSale({ saleId, reason: 'entry-error', note: null });
  const isVoid = ({ command }: SyncMutation) => command.type === 'sale.void';
  const voided = await posDatabase.syncMutations.filter(isVoid).first();
  if (!voided) throw new Error('The void is queued.');
  await posDatabase.syncMutations.put(markRetryable(voided, 'network-error', 'Нет связи'));
  await sellAll();
  expect(await nextBatch()).toEqual([]);

  const refusal = { status: 'rejected', errorCode: 'x', errorMessage: 'x', now: testNow } as const;
  await posDatabase.syncMutations.put(markPushOutcome({ mutation: voided, ...refusal }));
  expect(await nextBatch()).toEqual(['sale.finalize']);
});
