import { afterEach, beforeEach, expect, test } from 'vitest';
import { closeShop, fillDraft, openShop, shopVariant } from '../../accounting/accounting-fixtures';
import { addVariantToSaleDraft, createSaleDraft } from '../../accounting/drafts/draft-store';
import { finalizeSale } from '../../accounting/finalize/finalize-sale';
import { voidSale } from '../../accounting/voids/void-mutators';
import { sampleMovement } from '../../domain/commands/sample-records';
import type { SyncMutation } from '../../domain/commands/sync-records';
import { defaultStoreLocationId } from '../../domain/records/locations';
import { createMapLevel } from '../../inventory/map/map-level';
import { saveWarehouseMapLevel } from '../../inventory/map/save-map-level';
import { adjustStock } from '../../inventory/stock/adjust-stock';
import { createContainerLocation } from '../../inventory/stock/location-mutators';
import { executeTransferDraft } from '../../inventory/transfer-lists/execute-transfer-draft';
import { saveTransferDraft } from '../../inventory/transfer-lists/save-transfer-draft';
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

async function sell(quantity: number): Promise<string> {
  const draftId = await createSaleDraft('retail');
  await addVariantToSaleDraft({ draftId, variantId: shopVariant.id, quantity });
  const paymentAmountNow = 120 * quantity;
  return (await finalizeSale({ draftId, paymentAmountNow, paymentMethod: 'cash' })).saleId;
}
const sellAll = () => sell(3);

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

test('what a customer buys waits for his last purchase, but not for one that was refused', async () => {
  for (const quantity of [1, 2]) {
    const draftId = await fillDraft({ quantity });
    await finalizeSale({ draftId, paymentAmountNow: 0, paymentMethod: 'cash' });
  }
  const [first, second] = await posDatabase.syncMutations.orderBy('createdAt').toArray();
  if (!first) throw new Error('The purchase is queued.');
  expect(await nextBatch()).toEqual([first]);

  const triedForMinutes = { ...markRetryable(first, 'push-failed', 'Ошибка'), attemptCount: 5 };
  await posDatabase.syncMutations.put({ ...triedForMinutes, restoreReplayRequired: true });
  expect(await nextBatch()).toEqual([]);

  const refusal = { status: 'rejected', errorCode: 'x', errorMessage: 'x', now: testNow } as const;
  await posDatabase.syncMutations.put(markPushOutcome({ mutation: first, ...refusal }));
  expect(await nextBatch()).toEqual([second]);
});

test('what a customer buys does not wait for a void that waits for a refused purchase', async () => {
  const buy = async (quantity: number) =>
    finalizeSale({ draftId: await fillDraft({ quantity }), paymentAmountNow: 0, paymentMethod: 'cash' });
  const { saleId } = await buy(1);
  await voidSale({ saleId, reason: 'entry-error', note: null });
  await buy(2);
  const [first, , last] = await posDatabase.syncMutations.orderBy('createdAt').toArray();
  if (!first) throw new Error('The purchase is queued.');
  expect(await nextBatch()).toEqual([first]);

  const refusal = { status: 'rejected', errorCode: 'x', errorMessage: 'x', now: testNow } as const;
  await posDatabase.syncMutations.put(markPushOutcome({ mutation: first, ...refusal }));
  expect(await nextBatch()).toEqual([last]);
});

test('a map and a transfer list wait for the new warehouse that they name', async () => {
  const warehouseId = await createContainerLocation('C9');
  const [creation] = await posDatabase.syncMutations.toArray();
  if (!creation) throw new Error('The warehouse is queued.');
  await posDatabase.syncMutations.put(markRetryable(creation, 'network-error', 'Нет связи'));

  await saveWarehouseMapLevel(createMapLevel({ locationId: warehouseId, now: testNow }));
  const route = { fromLocationId: defaultStoreLocationId, toLocationId: warehouseId };
  const line = { variantId: shopVariant.id, ...route, quantity: 2, status: 'picked' as const };
  const draft = await saveTransferDraft({ lines: [line] });
  expect(await nextBatch()).toEqual([]);
  await executeTransferDraft({ ...draft, shownUpdatedAt: draft.updatedAt });
  expect(await nextBatch()).toEqual([]);
});

const count = (countedOnHand: number) =>
  adjustStock({
    variantId: shopVariant.id,
    locationId: null,
    countedOnHand,
    reason: 'count-correction',
    note: null,
  });

test('a count and a sale reach the server in their order, which compares the count with its own stock', async () => {
  const enter = { sale: () => sell(1), count: () => count(1) };
  for (const [first, second] of [
    ['sale', 'count'],
    ['count', 'sale'],
  ] as const) {
    await posDatabase.syncMutations.clear();
    await posDatabase.localPendingChanges.clear();
    await enter[first]();
    const [lost] = await posDatabase.syncMutations.toArray();
    if (!lost) throw new Error('It is queued.');
    await posDatabase.syncMutations.put(markRetryable(lost, 'network-error', 'Нет связи'));
    await enter[second]();
    expect(await nextBatch(), `${second} after ${first}`).toEqual([]);
  }
});

test('what is counted again after a refusal goes out at once, before anybody sells of it', async () => {
  await count(1);
  const [refused] = await posDatabase.syncMutations.toArray();
  if (!refused) throw new Error('The count is queued.');
  const refusal = { status: 'conflict', errorCode: 'x', errorMessage: 'x', now: testNow } as const;
  const failed = markPushOutcome({ mutation: refused, ...refusal });
  await posDatabase.syncMutations.put(failed);
  await count(2);
  const again = await posDatabase.syncMutations.orderBy('createdAt').last();
  if (!again) throw new Error('The second count is queued.');
  await posDatabase.syncMutations.put({ ...failed, authoritativeRefreshAt: again.createdAt });
  expect(await nextBatch()).toEqual([]);
  await posDatabase.syncMutations.put({ ...failed, authoritativeRefreshAt: again.createdAt - 1 });
  expect(await nextBatch()).toEqual([again]);
});
