import { afterEach, beforeEach, expect, test } from 'vitest';
import type { ChangeRecord, SyncedTable } from '../../domain/commands/change-records';
import { sampleCustomer } from '../../domain/commands/sample-records';
import type { SyncMutation } from '../../domain/commands/sync-records';
import { setVariantActive } from '../../inventory/variant-settings';
import { businessDataTables } from '../../store/change-writer';
import { posDatabase } from '../../store/database';
import { stockBalanceByVariant } from '../../store/stock-balances';
import { testBusinessId, testId, testNow } from '../../store/test-device';
import { pullChanges } from '../../sync/exchange/pull';
import { pushPendingMutations } from '../../sync/exchange/push';
import {
  acknowledgeManualReconciliation,
  checkServerJournalAndDiscard,
  discardFailedMutation,
} from '../../sync/exchange/recovery';
import { resendRejectedMutation } from '../../sync/exchange/resend';
import { requeueAuthBlockedMutations, sendColleaguesMutation } from '../../sync/queue/mutation-accounts';
import { loadUnresolvedMutations } from '../../sync/queue/mutation-store';
import { isFailed } from '../../sync/queue/mutations';
import { buildSyncCommand, submitSyncCommand } from '../../sync/queue/sync-command';
import { pullPage, refusal, serve, upsert } from '../../sync/test-server';
import {
  closeShop,
  firstCustomerId as customerId,
  debtProjection,
  fillDraft,
  openShop,
  readShop,
  sale,
  secondCustomerId,
  shopVariant,
  startingStock,
} from '../accounting-fixtures';
import { findSaleDraft, setSaleDraftLineQuantity, updateSaleDraftDetails } from '../drafts/draft-store';
import { finalizeSale } from '../finalize/finalize-sale';
import { voidSettlement } from '../payments/settlement-voids';
import { recordSettlement } from '../payments/settlements';
import { openCorrectionDraft, saveCorrection } from '../voids/corrections';
import { correctDebtEntry, voidSale } from '../voids/void-mutators';

beforeEach(() => openShop('owner'));
afterEach(closeShop);

async function owed(by = customerId): Promise<number | undefined> {
  const balance = (await readShop()).debtProjections.find((row) => row.customerId === by);
  return balance && balance.outstandingBalance - balance.creditBalance;
}

async function sellOnDebt(quantity: number, to = customerId): Promise<string> {
  const draftId = await fillDraft({ customerId: to, quantity });
  return (await finalizeSale({ draftId, paymentAmountNow: 0, paymentMethod: null })).saleId;
}

const pay = (paymentAmount: number, by = customerId) =>
  recordSettlement({ customerId: by, paymentAmount, paymentMethod: 'cash' });

async function hear(changes: readonly ChangeRecord[]): Promise<void> {
  serve({ pull: () => pullPage({ changes: [...changes] }) });
  await pullChanges();
}

const balanceOfServer = (outstandingBalance: number, of = customerId) =>
  upsert('customerDebtProjections', debtProjection(of, { outstandingBalance, updatedAt: testNow }));

const change = async (index: number, fields: Partial<SyncMutation>) => {
  const mutations = await posDatabase.syncMutations.orderBy('createdAt').toArray();
  await posDatabase.syncMutations.update(mutations[index]?.id ?? '', fields);
};

test('what a colleague sold to him meanwhile counts beside the payments that still wait here', async () => {
  await pay(300);
  await pay(200);
  await hear([balanceOfServer(1_000)]);
  expect(await owed()).toBe(500);
  await pay(600);
  expect(await owed()).toBe(-100);
});

test('a refused sale leaves nothing in the balance, whether the next one or its own void still waits', async () => {
  const saleId = await sellOnDebt(5);
  await sellOnDebt(2);
  expect(await owed()).toBe(700);
  await change(0, { status: 'rejected' });
  await hear([]);
  expect(await owed()).toBe(200);

  await change(0, { status: 'queued' });
  await voidSale({ saleId, reason: 'entry-error' });
  await change(0, { status: 'rejected' });
  await hear([]);
  expect(await owed()).toBe(200);
});

const deliveryCharge = 15;
const sellWithDelivery = async (to = customerId) => {
  const draftId = await fillDraft({ customerId: to, quantity: 5 });
  const onDebt = { paymentAmountNow: 0, paymentMethod: null, additionalDebtAmount: deliveryCharge };
  return (await finalizeSale({ draftId, ...onDebt })).saleId;
};

async function correct(saleId: string, quantity: number, to = customerId): Promise<string> {
  const draftId = await openCorrectionDraft(saleId);
  const [line] = (await findSaleDraft(draftId))?.lines ?? [];
  await setSaleDraftLineQuantity(draftId, line?.id ?? '', quantity);
  await updateSaleDraftDetails({ draftId, customerId: to });
  return (await saveCorrection({ draftId, paymentAmountNow: 0, paymentMethod: null })).saleId;
}

const undo = (saleId: string) => voidSale({ saleId, reason: 'entry-error' });

const chargeForDelivery = async () =>
  (await readShop()).sales.find(({ originType }) => originType === 'opening-balance')?.id ?? '';

/** Sells with a delivery, whose charge is then changed. */
async function changeDelivery(
  change: (chargeId: string) => Promise<unknown>,
  to = customerId,
): Promise<string> {
  const saleId = await sellWithDelivery(to);
  await change(await chargeForDelivery());
  return saleId;
}
const correctDeliveryTwice = async (saleId: string, amount = 20) => {
  const { replacementSaleId } = await correctDebtEntry({ saleId, amount: 70 });
  await correctDebtEntry({ saleId: replacementSaleId, amount });
};

/** The server has a debt of 500, which is corrected here. */
async function correctDebt(amount: number): Promise<string> {
  const known = sale(91, 500, 1, { originType: 'opening-balance', customerId });
  await posDatabase.sales.put(known);
  await posDatabase.customerDebtProjections.put(debtProjection(customerId, { outstandingBalance: 500 }));
  return (await correctDebtEntry({ saleId: known.id, amount })).replacementSaleId;
}
const correctDebtTwice = async (first: number, second: number) =>
  correctDebtEntry({ saleId: await correctDebt(first), amount: second });

test.each<[string, () => Promise<unknown>, debt: number, sold: number, sent: string[]]>([
  ['a voided sale', async () => undo(await sellOnDebt(5)), 0, 0, []],
  [
    'a voided sale of goods that were put away since',
    async () => {
      const saleId = await sellOnDebt(5);
      await setVariantActive(shopVariant.id, false);
      await undo(saleId);
    },
    0,
    0,
    ['sku.setActive', 'sku.setActive'],
  ],
  ['a voided payment', async () => voidSettlement((await pay(300)).paymentId), 0, 0, []],
  ['a voided sale with a delivery', async () => undo(await sellWithDelivery()), 15, 0, ['customer.add-debt']],
  ['a sale and its delivery, both voided', async () => undo(await changeDelivery(undo)), 0, 0, []],
  [
    'a voided sale with a corrected delivery',
    async () => undo(await changeDelivery(correctDeliveryTwice)),
    20,
    0,
    ['customer.add-debt'],
  ],
  ['a corrected sale', async () => correct(await sellOnDebt(5), 3), 300, 3, ['sale.finalize']],
  // Its goods may be refused once more, and nobody owes the delivery of what he never got.
  [
    'a corrected sale with a delivery',
    async () => correct(await sellWithDelivery(), 3),
    315,
    3,
    ['sale.finalize'],
  ],
  [
    'a sale that was given to another customer',
    async () => correct(await sellOnDebt(5), 5, secondCustomerId),
    0,
    5,
    ['sale.finalize'],
  ],
  [
    'a sale that was corrected twice',
    async () => correct(await correct(await sellOnDebt(5), 3), 4),
    400,
    4,
    ['sale.finalize', 'sale.replace'],
  ],
  ['a debt that was corrected twice', () => correctDebtTwice(700, 600), 600, 0, ['customer.correct-debt']],
  ['a debt that was corrected back', () => correctDebtTwice(700, 500), 500, 0, []],
  ['a corrected debt that was voided', async () => undo(await correctDebt(700)), 0, 0, ['sale.void']],
])(
  'when the server refuses %s, what was last meant stays and is sent',
  async (_, enter, debt, sold, sent) => {
    await enter();
    await sellOnDebt(2);
    const [refused] = await posDatabase.syncMutations.orderBy('createdAt').toArray();
    const pushed: string[] = [];
    serve({
      push(commandId) {
        if (commandId === refused?.id) return { status: 'rejected' };
        pushed.push(commandId);
        return null;
      },
    });
    await pushPendingMutations();
    expect(await owed()).toBe(debt + 200);
    const { stockMovements } = await readShop();
    expect(stockBalanceByVariant(stockMovements).get(shopVariant.id)).toBe(startingStock - sold - 2);
    expect((await loadUnresolvedMutations()).filter(isFailed)).toEqual([]);
    const waiting = (await loadUnresolvedMutations()).map(({ command }) => command.type);
    expect(waiting.sort()).toEqual([...sent, 'sale.finalize'].sort());
  },
);

/** As the server sends it to a phone that has lost nothing. */
async function wholeBusiness(): Promise<ChangeRecord[]> {
  const rows = await Promise.all(businessDataTables.map((table) => table.toArray()));
  return businessDataTables.flatMap(({ name }, index) =>
    (rows[index] ?? []).map((row) => upsert(name as SyncedTable, row)),
  );
}

test.each<[string, (chargeId: string) => Promise<unknown>, number]>([
  ['voided', undo, 0],
  ['corrected', correctDeliveryTwice, 20],
])('a delivery that was %s is decided together with its refused sale', async (_, change, charge) => {
  await changeDelivery(change);
  await sellOnDebt(2);
  const [sold] = await posDatabase.syncMutations.orderBy('createdAt').toArray();
  const changes = await wholeBusiness();
  serve({
    pull: () => pullPage({ changes }),
    push: (commandId) => (commandId === sold?.id ? { status: 'rejected' } : null),
  });
  await pushPendingMutations();
  expect(await owed()).toBe(200);
  const [refused, ...others] = (await loadUnresolvedMutations()).filter(isFailed);
  expect(others).toEqual([]);
  await resendRejectedMutation(refused?.id ?? '');
  expect(await owed()).toBe(700 + charge);
  expect((await loadUnresolvedMutations()).map(({ command }) => command.type)).toEqual([
    'sale.finalize',
    'sale.finalize',
  ]);
});

async function sellAndResend(): Promise<string> {
  const saleId = await sellOnDebt(5);
  await change(0, { status: 'rejected' });
  const [refused] = await posDatabase.syncMutations.toArray();
  await resendRejectedMutation(refused?.id ?? '');
  return saleId;
}

test('a voided sale that is refused a second time leaves no pieces behind, though no refresh gets through', async () => {
  await undo(await sellAndResend());
  serve({ pull: () => refusal(503), push: () => ({ status: 'rejected' }) });
  await expect(pushPendingMutations()).rejects.toThrow();
  const { stockMovements } = await readShop();
  expect(stockBalanceByVariant(stockMovements).get(shopVariant.id)).toBe(startingStock);
  expect(await owed()).toBe(0);
});

test.each([
  ['does not have it, its void goes with it', false, 'superseded'],
  ['has it, its void stays', true, 'queued'],
])('when a sale is refused a second time, and the server %s', async (_, isOnServer, ofVoid) => {
  const saleId = await sellAndResend();
  const sold = (await readShop()).sales.filter(({ id }) => id === saleId);
  const { reversalSaleId } = await undo(saleId);
  const changes = [
    ...(await wholeBusiness()),
    ...(isOnServer ? sold.map((sale) => upsert('sales', sale)) : []),
  ];
  await hear(changes);
  serve({ pull: () => pullPage({ changes }), push: () => ({ status: 'rejected' }) });
  await pushPendingMutations();
  const voiding = (await posDatabase.syncMutations.toArray()).find(
    ({ command }) => command.type === 'sale.void' && command.payload.reversalSale.id === reversalSaleId,
  );
  expect(voiding?.status).toBe(ofVoid);
});

const refusedInJournal = ({ command, payloadHash }: SyncMutation) =>
  Response.json({ ...command, payloadHash, status: 'rejected', errorCode: null, errorMessage: null });
const unknownInJournal = () => Response.json({}, { status: 404 });

test.each<[string, Partial<SyncMutation>, (id: string) => Promise<unknown>, typeof refusedInJournal]>([
  ['refuses again', { status: 'retryable' }, pushPendingMutations, unknownInJournal],
  ['had refused', { status: 'conflict' }, checkServerJournalAndDiscard, refusedInJournal],
  ['does not know', { status: 'conflict' }, checkServerJournalAndDiscard, unknownInJournal],
  ['is compared with by hand for', { status: 'conflict' }, acknowledgeManualReconciliation, unknownInJournal],
])('a sale that a restored server %s stays as it was last meant', async (_, caught, settle, journal) => {
  await undo(await sellOnDebt(3));
  await correct(await sellOnDebt(5), 4);
  const mutations = await posDatabase.syncMutations.orderBy('createdAt').toArray();
  const sold = mutations.filter(({ command }) => command.type === 'sale.finalize');
  const changes = await wholeBusiness();
  serve({
    pull: () => pullPage({ changes }),
    push: (id) => (sold.some((mutation) => mutation.id === id) ? { status: 'rejected' } : null),
    journal: (id) => sold.filter((mutation) => mutation.id === id).map(journal)[0] ?? refusal(500),
  });
  for (const { id } of sold) {
    await posDatabase.syncMutations.update(id, { ...caught, restoreReplayRequired: true });
  }
  for (const { id } of sold) await settle(id);
  expect((await loadUnresolvedMutations()).map(({ command }) => command.type)).toEqual(['sale.finalize']);
  const { stockMovements } = await readShop();
  expect(stockBalanceByVariant(stockMovements).get(shopVariant.id)).toBe(startingStock - 4);
});

const hearAll = (changes: ChangeRecord[], epoch: number) => {
  const page = { changes, businessGeneration: testId(100), databaseEpoch: testId(epoch) };
  serve({ pull: () => pullPage(page) });
  return pullChanges({ forceFullRefresh: true });
};

test('what a restored server has lost counts until it has it again, also corrected and refused', async () => {
  const backup = await wholeBusiness();
  await hearAll(backup, 101);
  const saleId = await sellWithDelivery();
  await change(0, { status: 'acked_needs_pull' });
  await hearAll([...backup, balanceOfServer(515)], 101);
  expect(await owed()).toBe(515);
  await hearAll(backup, 102);
  expect(await owed()).toBe(515);
  await correctDeliveryTwice(await chargeForDelivery());
  await correct(saleId, 3);
  expect(await owed()).toBe(320);
  const [sold] = await posDatabase.syncMutations.orderBy('createdAt').toArray();
  serve({ push: (id) => (id === sold?.id ? { status: 'rejected' } : null), pull: () => refusal(503) });
  await expect(pushPendingMutations()).rejects.toThrow();
  expect(await owed()).toBe(320);
});

test('what a restored server gets again from a colleague counts once, whether it has it or not', async () => {
  const backup = await wholeBusiness();
  const saleId = await sellOnDebt(5);
  const sale = (await readShop()).sales.filter(({ id }) => id === saleId);
  const [replay] = await posDatabase.syncMutations.toArray();
  const left = { status: 'conflict', lastErrorCode: 'recorded-by-colleague' } as const;
  await change(0, { ...left, lastAttemptAt: testNow, restoreReplayRequired: true });
  await hearAll([...backup, ...sale.map((row) => upsert('sales', row)), balanceOfServer(500)], 101);
  await requeueAuthBlockedMutations(replay?.userId ?? '', testBusinessId);
  expect(await owed()).toBe(500);

  await change(0, left);
  await hearAll(backup, 102);
  await sendColleaguesMutation(replay?.id ?? '');
  expect(await owed()).toBe(500);
});

test.each([
  ['newer', 1],
  ['older', -1],
])('what is sent again, or for a colleague, counts beside the server’s %s balance', async (_, age) => {
  await sellOnDebt(5);
  await sellOnDebt(2);
  await change(0, { status: 'rejected' });
  await change(1, { status: 'conflict', lastErrorCode: 'recorded-by-colleague' });
  const balance = { outstandingBalance: 1_000, updatedAt: testNow + age * 60_000 };
  await hear([upsert('customerDebtProjections', debtProjection(customerId, balance))]);
  expect(await owed()).toBe(1_000);
  const [refused, left] = await posDatabase.syncMutations.orderBy('createdAt').toArray();
  await resendRejectedMutation(refused?.id ?? '');
  expect(await owed()).toBe(1_500);
  await sendColleaguesMutation(left?.id ?? '');
  expect(await owed()).toBe(1_700);
});

test.each<[string, Partial<SyncMutation>]>([
  ['', { status: 'retryable' }],
  [', also after a restore', { status: 'retryable', restoreReplayRequired: true }],
  [', also after a new sign-in', { status: 'auth_blocked' }],
])('a debt whose answer was lost counts once when its record arrives%s', async (_, fields) => {
  const saleId = await sellOnDebt(5);
  await change(0, { ...fields, lastAttemptAt: testNow });
  const sale = (await readShop()).sales.find(({ id }) => id === saleId);
  await hear([...(sale ? [upsert('sales', sale)] : []), balanceOfServer(500)]);
  expect(await owed()).toBe(500);
});

test('of a new customer, whom the server hears of step by step, each sale and payment counts once', async () => {
  const newcomer = sampleCustomer({ id: testId(77) });
  const payload = { customer: newcomer };
  await submitSyncCommand({ command: await buildSyncCommand({ type: 'customer.upsert', payload }) });
  await pay(300, newcomer.id);
  await sellOnDebt(5, newcomer.id);
  await sellOnDebt(2, newcomer.id);
  for (const [index, balance] of [0, -300, 200].entries()) {
    await change(index, { status: 'acked_needs_pull' });
    await hear([upsert('customers', newcomer), balanceOfServer(balance, newcomer.id)]);
    expect(await owed(newcomer.id)).toBe(400);
  }
});

test('what was sold to a refused newcomer and taken back leaves nothing behind when he is given up', async () => {
  const payload = { customer: sampleCustomer({ id: testId(77) }) };
  await submitSyncCommand({ command: await buildSyncCommand({ type: 'customer.upsert', payload }) });
  await undo(await correct(await sellOnDebt(5, testId(77)), 3, testId(77)));
  await correct(await sellOnDebt(4, testId(77)), 2);
  await change(0, { status: 'rejected', authoritativeRefreshAt: testNow });
  const [refused] = await posDatabase.syncMutations.orderBy('createdAt').toArray();
  await discardFailedMutation(refused?.id ?? '');
  const { stockMovements } = await readShop();
  expect(stockBalanceByVariant(stockMovements).get(shopVariant.id)).toBe(startingStock - 2);
  expect(await owed()).toBe(200);
  expect((await loadUnresolvedMutations()).map(({ command, status }) => [command.type, status])).toEqual([
    ['sale.finalize', 'queued'],
  ]);
});

test('a delivery to a refused newcomer that was corrected back waits for him as it was', async () => {
  const payload = { customer: sampleCustomer({ id: testId(77) }) };
  await submitSyncCommand({ command: await buildSyncCommand({ type: 'customer.upsert', payload }) });
  await changeDelivery((chargeId) => correctDeliveryTwice(chargeId, deliveryCharge), testId(77));
  await change(0, { status: 'rejected', authoritativeRefreshAt: testNow });
  const [refused] = await posDatabase.syncMutations.orderBy('createdAt').toArray();
  await discardFailedMutation(refused?.id ?? '');
  expect((await loadUnresolvedMutations()).map(({ command }) => command)).toMatchObject([
    { type: 'sale.finalize', payload: { additionalDebtSale: { total: deliveryCharge } } },
  ]);
});

test('a payment that waits for a refused sale does not bring back its debt, nor when that is given up', async () => {
  await sellOnDebt(5);
  await pay(100);
  await change(0, { status: 'rejected', authoritativeRefreshAt: testNow });
  await hear([]);
  expect(await owed()).toBe(-100);
  const [refused] = await posDatabase.syncMutations.orderBy('createdAt').toArray();
  await discardFailedMutation(refused?.id ?? '');
  expect(await owed()).toBe(-100);
});
