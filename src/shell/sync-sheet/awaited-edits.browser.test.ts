// Purchases and cargoes are edited, goods are received over the edit, and then the server refuses it.
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import type { SyncMutation } from '../../domain/commands/sync-records';
import type { SyncCommand } from '../../domain/commands/wire';
import { persistentStore, unfinishedWorkPrefix } from '../../platform/key-value-store';
import { type CargoForm, cargoFieldsOf, saveCargo } from '../../procurement/commands/cargoes';
import type { PurchaseForm } from '../../procurement/commands/purchase-form';
import { savePurchase, setPurchaseEstimatedArrival } from '../../procurement/commands/purchases';
import {
  lineInput,
  openProcurementShop,
  readBooks,
  receive,
  supplierId,
  today,
} from '../../procurement/commands/shop-fixtures';
import { recordPurchaseShortage } from '../../procurement/commands/shortages';
import { loadPurchaseDetail } from '../../procurement/detail/model/load-purchase-detail';
import { purchaseEditDraft } from '../../procurement/detail/sheets/purchase-edit';
import { loadProcurementOverview } from '../../procurement/purchases/overview/load-procurement-overview';
import { cargoEditName } from '../../procurement/purchases/sheets/cargo/cargo-form';
import {
  awaitedForm,
  returnedProcurementForm,
  wasTypedInForm,
} from '../../procurement/purchases/sheets/returned-forms';
import { posDatabase } from '../../store/database';
import { testId, testSession } from '../../store/test-device';
import { releaseWhatHasGround } from '../../sync/exchange/held-commands';
import { discardFailedMutation } from '../../sync/exchange/recovery';
import { renewCommandsBy } from '../../sync/exchange/renewal';
import { forgetAwaitedEdits } from '../../sync/queue/awaited-edits';
import {
  leaveColleaguesMutationsToOwner,
  requeueAuthBlockedMutations,
  sendColleaguesMutation,
} from '../../sync/queue/mutation-accounts';
import { loadUnresolvedMutations, pendingChangesOf } from '../../sync/queue/mutation-store';
import { confirmAckedMutations } from '../../sync/queue/mutation-upkeep';
import { awaitsEdit, awaitsGround, isLeftByColleague } from '../../sync/queue/mutations';
import { selectPushBatch } from '../../sync/queue/push-batch';
import { canResendManually } from '../../sync/queue/situation';
import { signOutAfterSessionLoss } from '../../sync/server/session-loss';
import type { RefusedEdit } from '../../ui/use-refused-edit';
import { returnToForm } from '../../ui/use-unsaved-form';
import { commandRenewals } from './command-renewals';

const [purchaseId, purchaseLineId, cargoId] = [testId(200), testId(201), testId(202)];

beforeEach(async () => {
  await openProcurementShop('owner');
  renewCommandsBy(async () => commandRenewals);
  await savePurchase({ ...orderOf('Куртка'), newPurchaseId: purchaseId });
  await send();
});
afterEach(() => vi.useRealTimers());

const orderOf = (modelName: string, note: string | null = null) => ({
  ...({ supplierId, mode: 'operational', orderedDayKey: today(), note } as const),
  lines: [lineInput({ id: purchaseLineId, modelName, orderedQuantityPieces: 100 })],
});
const cargoOf = (allocatedQuantityPieces: number, totalCostUsd = 0): CargoForm => ({
  ...{ cargoKind: 'bag', label: 'A-14', estimatedArrivalDayKey: null, totalCostUsd, note: null },
  items: [{ purchaseLineId, allocatedQuantityPieces }],
});

const nextMoment = () => vi.setSystemTime(Date.now() + 1_000);

function editOrder(modelName: string, note?: string) {
  nextMoment();
  return savePurchase({ ...orderOf(modelName, note), purchaseId });
}

async function loadNewCargo() {
  await saveCargo({ ...cargoOf(20), cargoId });
  await send();
}

async function load(pieces: number, usd = 0) {
  nextMoment();
  const { cargo, items, receipts } = await readCargo();
  const opened = cargoFieldsOf(cargo, items, receipts);
  await saveCargo({ ...opened, ...cargoOf(pieces, usd), cargoId, opened });
}

async function readCargo() {
  const { procurementCargoes: cargoes, cargoRows, purchaseReceipts } = await loadProcurementOverview('ru');
  const { cargoItems } = await readBooks();
  const [cargo] = cargoes;
  if (!cargo) throw new Error('There is a cargo.');
  return { cargo, items: cargoItems, receipts: purchaseReceipts, isHeld: cargoRows[0]?.hasBlockingSyncIssue };
}

/** From the cargo, if it is in one. */
async function receiveGoods(pieces: number) {
  nextMoment();
  const [item] = (await readBooks()).cargoItems;
  await receive({ purchaseId, purchaseLineId }, pieces, { cargoItemId: item?.id });
}

/** The server takes what goes out now, and refuses nothing that was made over the records as it has them. */
async function send(): Promise<string[]> {
  await releaseWhatHasGround(await loadUnresolvedMutations());
  const changes = await posDatabase.localPendingChanges.toArray();
  const batch = selectPushBatch(await loadUnresolvedMutations(), changes, Date.now());
  for (const mutation of batch) {
    expect(mutation.command.baseUpdatedAt ?? undefined).toBe(
      (await storedRecordOf(mutation.command))?.updatedAt,
    );
    for (const { table, payload } of pendingChangesOf(mutation)) await posDatabase.table(table).put(payload);
    await posDatabase.syncMutations.update(mutation.id, { status: 'acked_needs_pull' });
  }
  await confirmAckedMutations(null);
  return batch.map(({ command }) => command.type);
}

function storedRecordOf({ type }: SyncCommand) {
  return type === 'cargo.save'
    ? posDatabase.procurementCargoes.get(cargoId)
    : posDatabase.purchases.get(purchaseId);
}

/** The oldest that waits. */
async function refuseEdit() {
  const refused = (await loadUnresolvedMutations()).find(({ status }) => status === 'queued');
  if (!refused || !wasTypedInForm(refused)) throw new Error('An edit waits.');
  const refusal = { status: 'conflict', lastErrorCode: 'x', authoritativeRefreshAt: 1 } as const;
  await posDatabase.syncMutations.update(refused.id, refusal);
  return refused;
}

/** The server has refused it, and it stands in its form again. */
async function openRefused<Form>(): Promise<Required<RefusedEdit<Form>>> {
  const refused = await refuseEdit();
  const { form } = await returnedProcurementForm(refused);
  await discardFailedMutation(refused.id, () => undefined);
  return form as Required<RefusedEdit<Form>>;
}

test('a cargo that was edited twice over the refused edit of another one does not wait for itself', async () => {
  await loadNewCargo();
  await load(10);
  for (const usd of [0, 90_000]) {
    nextMoment();
    await saveCargo({ ...cargoOf(5, usd), cargoId: testId(203) });
  }
  await openRefused();
  const [held] = await loadUnresolvedMutations();
  await discardFailedMutation(held?.id ?? '', () => undefined);
  expect(await loadUnresolvedMutations()).toEqual([]);
});

/** Without the edits that were given up. */
async function retryNewest() {
  const newest = (await loadUnresolvedMutations()).at(-1);
  if (newest) await forgetAwaitedEdits(newest);
}

test('a receipt made over a refused edit of its purchase waits until that is saved again, and lets it pass', async () => {
  await editOrder('Парка');
  await receiveGoods(5);
  const refused = await openRefused<PurchaseForm>();
  expect(await send()).toEqual([]);
  const view = await loadPurchaseDetail(purchaseId);
  if (!view) throw new Error('There is a purchase.');
  expect(view).toMatchObject({ isSyncBlocked: true, isEditBlocked: false });
  // Its goods may have been sold by now, under the name that they had.
  expect(purchaseEditDraft(view, refused).lines).toMatchObject([{ modelName: 'Парка', lock: 'history' }]);

  await editOrder('Парка');
  await openRefused();
  expect(await send()).toEqual([]);

  await editOrder('Парка');
  await editOrder('Парка', 'Ждать');
  expect(await send()).toEqual(['purchase.save']);
  expect(await send()).toEqual(['purchase.save']);
  expect(await send()).toEqual(['purchase.receive']);
  const { lines, products } = await readBooks();
  const received = products.find(({ id }) => id === lines[0]?.linkedProductId);
  expect(received?.modelName).toBe('Парка');
});

describe('after a lost session', () => {
  const { user } = testSession();
  let refused: SyncMutation;
  beforeEach(async () => {
    await editOrder('Парка');
    await editOrder('Парка', 'Ждать');
    await receiveGoods(5);
    refused = await refuseEdit();
    await posDatabase.authSession.clear();
    await signOutAfterSessionLoss('Сессия истекла.');
  });

  test('a receipt made over a refused edit still waits for it', async () => {
    await requeueAuthBlockedMutations(user.id, user.businessId ?? null);
    expect((await loadUnresolvedMutations()).map(({ status }) => status)).toEqual([
      'conflict',
      'queued',
      'queued',
    ]);
    expect(await send()).toEqual([]);
  });

  test('it also waits for an owner who opens the edit of another one, and then sends the receipt', async () => {
    const otherOwner = testSession({ id: testId(50) });
    await posDatabase.authSession.put(otherOwner);
    await leaveColleaguesMutationsToOwner(otherOwner);
    await discardFailedMutation(refused.id, () => undefined);
    const [receipt] = await loadUnresolvedMutations();
    expect(receipt && isLeftByColleague(receipt)).toBe(true);
    await sendColleaguesMutation(receipt?.id ?? '');
    expect((await loadUnresolvedMutations()).map(awaitsEdit)).toEqual([true]);
    expect(await send()).toEqual([]);
  });
});

test('a cargo that was edited twice is saved again as it was last meant, and what was received of it is taken out once', async () => {
  await loadNewCargo();
  await load(30);
  await receiveGoods(25);
  await load(8, 90_000);
  const { typed, opened } = await openRefused<CargoForm>();
  expect(await send()).toEqual([]);
  expect(await readCargo()).toMatchObject({ isHeld: false, items: [{ allocatedQuantityPieces: 20 }] });

  nextMoment();
  await saveCargo({ ...typed, cargoId, opened });
  expect(await send()).toEqual(['cargo.save']);
  expect(await send()).toEqual(['purchase.receive']);
  expect(await loadUnresolvedMutations()).toEqual([]);
  const { cargo, items, receipts } = await readCargo();
  expect(cargo.totalCostUsd).toBe(90_000);
  expect(items).toMatchObject([{ allocatedQuantityPieces: 8 }]);
  expect(receipts).toHaveLength(1);
});

test('what was received of a refused new cargo comes out of the one that is saved in its place', async () => {
  await saveCargo({ ...cargoOf(20), cargoId });
  await receiveGoods(5);
  await load(12);
  const form: unknown = await openRefused();
  expect(form).toMatchObject({ cargoId, items: [{ purchaseLineId, quantity: '17' }] });
  expect(await send()).toEqual([]);

  await saveCargo({ ...cargoOf(17), cargoId });
  expect(await send()).toEqual(['cargo.save']);
  expect(await send()).toEqual(['purchase.receive']);
  expect((await readCargo()).items).toMatchObject([{ allocatedQuantityPieces: 12 }]);
});

test('a receipt made over the edits of its purchase and of its cargo waits for both', async () => {
  await loadNewCargo();
  await editOrder('Куртка', 'Ждать');
  await load(30);
  await receiveGoods(25);
  await openRefused();
  await openRefused();
  await editOrder('Куртка', 'Ждать');
  expect(await send()).toEqual(['purchase.save']);
  expect(await send()).toEqual([]);
  await load(30);
  expect(await send()).toEqual(['cargo.save']);
  expect(await send()).toEqual(['purchase.receive']);
  expect((await readCargo()).items).toMatchObject([{ allocatedQuantityPieces: 5 }]);
});

test('what waits leads to the edit that stands in its form, and all of it goes out without that once it is given up', async () => {
  await loadNewCargo();
  await load(30);
  await recordPurchaseShortage({
    ...{ purchaseId, purchaseLineId, quantityPieces: 2, dayKey: today(), note: null },
  });
  await receiveGoods(5);
  const name = cargoEditName(cargoId);
  returnToForm({ name, form: await openRefused(), path: '', recordIds: [] });
  const waiting = async () =>
    Promise.all(
      (await loadUnresolvedMutations()).map(async (mutation) => [
        mutation.command.type,
        canResendManually(mutation),
        (await awaitedForm(mutation))?.name,
      ]),
    );
  expect(await waiting()).toEqual([
    ['purchase.record-shortage', true, name],
    ['purchase.receive', true, name],
  ]);
  persistentStore.removeAllUnder(unfinishedWorkPrefix);
  expect((await waiting()).map(([, , form]) => form)).toEqual([undefined, undefined]);
  await retryNewest();
  expect(await send()).toEqual(['purchase.record-shortage']);
  expect(await send()).toEqual(['purchase.receive']);
});

test('what was received of a new cargo that is given up has come without one', async () => {
  await saveCargo({ ...cargoOf(20), cargoId });
  await receiveGoods(5);
  await receiveGoods(3);
  await openRefused();
  await retryNewest();
  expect(await send()).toEqual(['purchase.receive']);
  // Should the first be refused, the second waits for it, and not for goods that nobody will save.
  expect((await loadUnresolvedMutations()).some(awaitsGround)).toBe(false);
  expect(await send()).toEqual(['purchase.receive']);
  const received = { cargoItemId: null, voidedAt: null };
  expect(await posDatabase.purchaseReceipts.toArray()).toMatchObject([received, received]);
});

test('an arrival day that waits for a refused edit of its purchase locks nothing in that', async () => {
  await editOrder('Парка');
  nextMoment();
  await setPurchaseEstimatedArrival({ purchaseId, estimatedArrivalDayKey: today() });
  const refused = await openRefused<PurchaseForm>();
  const view = await loadPurchaseDetail(purchaseId);
  expect(view?.blockingMutations).toHaveLength(1);
  expect(view && purchaseEditDraft(view, refused)).toMatchObject({
    isHeadLocked: false,
    lines: [{ lock: null }],
  });
});
