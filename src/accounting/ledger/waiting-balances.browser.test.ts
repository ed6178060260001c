import { afterEach, beforeEach, expect, test } from 'vitest';
import type { ChangeRecord } from '../../domain/commands/change-records';
import { sampleCustomer } from '../../domain/commands/sample-records';
import type { SyncMutation } from '../../domain/commands/sync-records';
import { posDatabase } from '../../store/database';
import { stockBalanceByVariant } from '../../store/stock-balances';
import { testId, testNow } from '../../store/test-device';
import { pullChanges } from '../../sync/exchange/pull';
import { pushPendingMutations } from '../../sync/exchange/push';
import { type CommandRenewals, resendRejectedMutation } from '../../sync/exchange/resend';
import { sendColleaguesMutation } from '../../sync/queue/mutation-accounts';
import { buildSyncCommand, submitSyncCommand } from '../../sync/queue/sync-command';
import { pullPage, serve, upsert } from '../../sync/test-server';
import {
  closeShop,
  firstCustomerId as customerId,
  debtProjection,
  fillDraft,
  openShop,
  readShop,
  shopVariant,
  startingStock,
} from '../accounting-fixtures';
import { finalizeSale } from '../finalize/finalize-sale';
import { voidSettlement } from '../payments/settlement-voids';
import { recordSettlement } from '../payments/settlements';
import { voidSale } from '../voids/void-mutators';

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

const pay = (paymentAmount: number) => recordSettlement({ customerId, paymentAmount, paymentMethod: 'cash' });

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

test.each([
  ['sale', async () => voidSale({ saleId: await sellOnDebt(5), reason: 'entry-error' })],
  ['payment', async () => voidSettlement((await pay(300)).paymentId)],
])(
  'a refused %s that was voided meanwhile asks nothing and leaves nothing behind',
  async (_, enterAndVoid) => {
    await enterAndVoid();
    await sellOnDebt(2);
    const [refused] = await posDatabase.syncMutations.orderBy('createdAt').toArray();
    serve({ push: (commandId) => (commandId === refused?.id ? { status: 'rejected' } : null) });
    await pushPendingMutations();
    expect(await owed()).toBe(200);
    expect(stockBalanceByVariant((await readShop()).stockMovements).get(shopVariant.id)).toBe(
      startingStock - 2,
    );
    const mutations = await posDatabase.syncMutations.orderBy('createdAt').toArray();
    expect(mutations.map(({ status }) => status)).toEqual(['superseded', 'superseded', 'retryable']);
  },
);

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
  await resendRejectedMutation(refused?.id ?? '', {} as CommandRenewals);
  expect(await owed()).toBe(1_500);
  await sendColleaguesMutation(left?.id ?? '');
  expect(await owed()).toBe(1_700);
});

test('a debt whose answer was lost counts once when its record arrives', async () => {
  const saleId = await sellOnDebt(5);
  await change(0, { status: 'retryable', lastAttemptAt: testNow });
  const sale = (await readShop()).sales.find(({ id }) => id === saleId);
  await hear([...(sale ? [upsert('sales', sale)] : []), balanceOfServer(500)]);
  expect(await owed()).toBe(500);
});

test('of a new customer, whom the server hears of sale by sale, each sale counts once', async () => {
  const newcomer = sampleCustomer({ id: testId(77) });
  const payload = { customer: newcomer };
  await submitSyncCommand({ command: await buildSyncCommand({ type: 'customer.upsert', payload }) });
  await sellOnDebt(5, newcomer.id);
  await sellOnDebt(2, newcomer.id);
  await change(0, { status: 'confirmed' });
  await change(1, { status: 'acked_needs_pull' });
  await hear([upsert('customers', newcomer), balanceOfServer(500, newcomer.id)]);
  expect(await owed(newcomer.id)).toBe(700);
});
