import { afterEach, beforeEach, expect, test } from 'vitest';
import { closeShop, openShop, shopVariant } from '../../accounting/accounting-fixtures';
import { addVariantToSaleDraft, createSaleDraft } from '../../accounting/drafts/draft-store';
import { finalizeSale } from '../../accounting/finalize/finalize-sale';
import { voidSale } from '../../accounting/voids/void-mutators';
import { sampleMovement } from '../../domain/commands/sample-records';
import type { SyncMutation } from '../../domain/commands/sync-records';
import { defaultStoreLocationId } from '../../domain/records/locations';
import { posDatabase } from '../../store/database';
import { testId, testNow, testStoreId } from '../../store/test-device';
import { markPushOutcome, markRetryable, sortMutationsByCreation } from './mutations';
import { selectPushBatch } from './push-batch';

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

async function nextBatch(): Promise<SyncMutation[]> {
  const mutations = sortMutationsByCreation(await posDatabase.syncMutations.toArray());
  const pendingChanges = await posDatabase.localPendingChanges.toArray();
  return selectPushBatch(mutations, pendingChanges, testNow + 2_000);
}

test('a sale waits for the command that brings its goods, but not for one that never gets through', async () => {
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

  const triedForMinutes = { ...markRetryable(voided, 'push-failed', 'Ошибка'), attemptCount: 5 };
  await posDatabase.syncMutations.put(triedForMinutes);
  expect(await nextBatch()).toMatchObject([{ command: { type: 'sale.finalize' } }]);

  const refusal = { status: 'rejected', errorCode: 'x', errorMessage: 'x', now: testNow } as const;
  await posDatabase.syncMutations.put(markPushOutcome({ mutation: voided, ...refusal }));
  expect(await nextBatch()).toMatchObject([{ command: { type: 'sale.finalize' } }]);
});

test('a sale does not wait for goods that only a refused command could bring back', async () => {
  await voidSale({ saleId: await sellAll(), reason: 'entry-error', note: null });
  await sellAll();
  const [sold, , soldAgain] = await posDatabase.syncMutations.orderBy('createdAt').toArray();
  if (!sold) throw new Error('The sale is queued.');
  expect(await nextBatch()).toEqual([sold]);

  const refusal = { status: 'rejected', errorCode: 'x', errorMessage: 'x', now: testNow } as const;
  await posDatabase.syncMutations.put(markPushOutcome({ mutation: sold, ...refusal }));
  expect(await nextBatch()).toEqual([soldAgain]);
});
