import { afterEach, beforeEach, expect, test } from 'vitest';
import { sampleCustomer } from '../../domain/commands/sample-records';
import type { SyncMutation } from '../../domain/commands/sync-records';
import type { ChangeRecord } from '../../domain/commands/wire';
import { posDatabase } from '../../store/database';
import { testId, testNow } from '../../store/test-device';
import { pullChanges } from '../../sync/exchange/pull';
import { buildSyncCommand, submitSyncCommand } from '../../sync/queue/sync-command';
import { pullPage, serve, upsert } from '../../sync/test-server';
import {
  closeShop,
  firstCustomerId as customerId,
  debtProjection,
  fillDraft,
  openShop,
  readShop,
} from '../accounting-fixtures';
import { finalizeSale } from '../finalize/finalize-sale';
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
