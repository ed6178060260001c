import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { CommandPayloadInput } from '../../domain/commands/command-payloads';
import type { SyncMutation } from '../../domain/commands/sync-records';
import type { ServerCommandStatus } from '../../domain/commands/wire';
import { localizedValidationMessage } from '../../domain/text/validation-texts';
import { buildSettings } from '../../platform/build-settings';
import { posDatabase } from '../../store/database';
import {
  signInOnDevice,
  storedMutation,
  testDeviceId,
  testId,
  testNow,
  testStore,
  testStoreId,
} from '../../store/test-device';
import { samplePayloads } from '../command-fixtures';
import { writeTurnLockName } from '../queue/lock-names';
import { purgeRetainedMutations } from '../queue/mutation-upkeep';
import { enqueueSyncCommand, registerSyncRun } from '../queue/queue';
import { buildSyncCommand } from '../queue/sync-command';
import { serve } from '../test-server';
import {
  acknowledgeManualReconciliation,
  checkServerJournalAndDiscard,
  discardFailedMutation,
} from './recovery';
import { type CommandRenewals, renewCommandsBy } from './renewal';
import { resendRejectedMutation } from './resend';

const run = vi.fn(async () => undefined);
const customerId = testId(12);

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: testNow });
  vi.spyOn(buildSettings, 'apiBaseUrl', 'get').mockReturnValue('https://server.test');
  run.mockClear();
  registerSyncRun(run);
  await signInOnDevice();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

async function store(fields: Partial<SyncMutation>): Promise<string> {
  const id = testId(10);
  await posDatabase.syncMutations.put(storedMutation({}, { id, ...fields }));
  await posDatabase.localPendingChanges.put({
    id: `${id}:0`,
    mutationId: id,
    table: 'expenses',
    recordId: testId(90),
    operation: 'delete',
    payload: null,
    changeIndex: 0,
    createdAt: testNow,
  });
  return id;
}

function finalizedSale(): CommandPayloadInput<'sale.finalize'> {
  const times = { createdAt: testNow, updatedAt: testNow };
  const totals = { subtotal: 10_000, total: 10_000, paidTotal: 0, debtRemaining: 10_000 };
  const header = { saleType: 'wholesale', customerId, dayKey: '2026-12-22', note: null } as const;
  return {
    finalizedDraft: { id: testId(60), status: 'finalized', lines: [], ...header, ...totals, ...times },
    sale: {
      id: testId(61),
      status: 'finalized',
      voidedBySaleId: null,
      voidsSaleId: null,
      voidReason: null,
      finalizedAt: testNow,
      ...header,
      ...totals,
      ...times,
    },
    saleLines: [
      {
        id: testId(62),
        saleId: testId(61),
        variantId: testId(20),
        itemLabel: 'Куртка',
        quantity: 1,
        lineTotal: 10_000,
      },
    ],
    saleLineLotAllocations: [],
    stockLots: [],
    payment: null,
    paymentAllocations: [],
    stockMovements: [
      {
        id: testId(63),
        variantId: testId(20),
        locationId: testId(6),
        lotId: null,
        dayKey: '2026-12-22',
        movementType: 'sale',
        quantityDelta: -1,
        reason: null,
        countedOnHand: null,
        note: null,
        refSaleId: testId(61),
        transferGroupId: null,
        createdAt: testNow,
      },
    ],
  };
}

async function refuseSale(errorCode: string): Promise<string> {
  const command = await buildSyncCommand({ type: 'sale.finalize', payload: finalizedSale() });
  const debt = {
    id: testId(70),
    customerId,
    outstandingBalance: 10_000,
    creditBalance: 0,
    updatedAt: testNow,
  };
  await enqueueSyncCommand({
    command,
    additionalPendingChanges: [
      { table: 'customerDebtProjections', recordId: debt.id, operation: 'upsert', payload: debt },
    ],
  });
  await posDatabase.syncMutations.update(command.commandId, { status: 'rejected', lastErrorCode: errorCode });
  run.mockClear();
  return command.commandId;
}

test.each([
  { server: 'knows no newer balance', balanceAt: testNow - 1, carried: [testId(70)] },
  { server: 'has sent a newer balance', balanceAt: testNow + 1, carried: [] },
])('a resent sale keeps its place; the server $server', async ({ balanceAt, carried }) => {
  const refusedId = await refuseSale('stale-stock');
  await posDatabase.customerDebtProjections.put({
    id: testId(71),
    customerId,
    outstandingBalance: 0,
    creditBalance: 0,
    updatedAt: balanceAt,
  });
  vi.setSystemTime(testNow + 60_000);
  await resendRejectedMutation(refusedId);

  const [resent] = await posDatabase.syncMutations.where('status').equals('queued').toArray();
  const refused = await posDatabase.syncMutations.get(refusedId);
  expect(refused).toMatchObject({ status: 'superseded', lastErrorCode: 'stale-stock' });
  expect(resent?.id).not.toBe(refusedId);
  expect(resent).toMatchObject({ createdAt: refused?.createdAt, payloadHash: refused?.payloadHash });
  expect(resent?.command.createdAt).toBe(testNow + 60_000);

  const changes = await posDatabase.localPendingChanges.toArray();
  expect(new Set(changes.map(({ mutationId }) => mutationId))).toEqual(new Set([resent?.id]));
  const debts = changes.filter(({ table }) => table === 'customerDebtProjections');
  expect(debts.map(({ recordId }) => recordId)).toEqual(carried);
  expect(run).toHaveBeenCalledWith({ forceFullRefresh: true, resetRetryTimers: true });
});

test('nobody who sells waits while the code that a refused purchase needs is still on its way', async () => {
  renewCommandsBy(() => new Promise(() => {}));
  serve();
  const id = testId(10);
  const type = 'purchase.set-estimated-arrival';
  const refused = { id, status: 'rejected', authoritativeRefreshAt: testNow } as const;
  await posDatabase.syncMutations.put(storedMutation({ type, payload: samplePayloads[type] }, refused));
  void resendRejectedMutation(id);
  await new Promise((resolve) => setTimeout(resolve, 1_000));
  const { held = [] } = await navigator.locks.query();
  expect(held.map(({ name }) => name)).not.toContain(writeTurnLockName);
  renewCommandsBy(async () => ({}) as CommandRenewals);
});

test('a sale that the server holds already cannot be sent again', async () => {
  const refusedId = await refuseSale('duplicate-sale');
  await expect(resendRejectedMutation(refusedId)).rejects.toThrow('Эту ошибку сейчас нельзя переотправить');
  expect(await posDatabase.syncMutations.count()).toBe(1);
});

/** A server whose journal holds this answer, and whose business has one store and nothing else. */
function answerFromServer(entry: Partial<ServerCommandStatus> = {}) {
  const journal: ServerCommandStatus = {
    commandId: testId(10),
    deviceId: testDeviceId,
    type: 'expense.delete',
    payloadHash: 'hash',
    status: 'rejected',
    errorCode: 'stale',
    errorMessage: 'Отказ.',
    ...entry,
  };
  return answerJournal(() => Response.json(journal));
}

function answerJournal(answer: () => Response) {
  const store = { table: 'stores', recordId: testStoreId, payload: testStore() };
  const snapshot = {
    changes: [{ version: 9, operation: 'upsert', changedAt: testNow, ...store }],
    latestCursor: 9,
    hasMore: false,
    cacheShapeVersion: 7,
  };
  return vi
    .spyOn(globalThis, 'fetch')
    .mockImplementation(async (address) =>
      String(address).includes('/api/sync/pull') ? Response.json(snapshot) : answer(),
    );
}

test('a refused command is discarded after the data of the server are back', async () => {
  const request = answerFromServer();
  const id = await store({ status: 'rejected', lastErrorCode: 'stale' });
  await discardFailedMutation(id);
  expect(request).toHaveBeenCalled();
  expect(await posDatabase.syncMutations.get(id)).toMatchObject({
    status: 'superseded',
    lastErrorCode: 'stale',
    authoritativeRefreshAt: testNow,
  });
  expect(await posDatabase.localPendingChanges.count()).toBe(0);
  expect(run).toHaveBeenCalledOnce();
});

test('a refused command stays when the server does not give its data', async () => {
  vi.spyOn(globalThis, 'fetch').mockImplementation(async () => Response.json({}, { status: 403 }));
  const id = await store({ status: 'rejected', lastErrorCode: 'stale' });
  await expect(discardFailedMutation(id)).rejects.toThrow();
  expect(await posDatabase.syncMutations.get(id)).toMatchObject({ status: 'rejected' });
});

test.each<[string, Partial<SyncMutation>, string]>([
  ['waits for a reconciliation', { status: 'conflict', restoreReplayRequired: true }, 'Сначала сверьте её'],
  ['is on its way again', { status: 'queued' }, 'уже разобрались'],
])('a command that %s is not discarded', async (_, fields, message) => {
  const id = await store(fields);
  await expect(discardFailedMutation(id)).rejects.toThrow(message);
  expect(await posDatabase.localPendingChanges.count()).toBe(1);
});

test.each<[string, Partial<SyncMutation>, (id: string) => Promise<void>, string]>([
  [
    'gives it up',
    { restoreReplayRequired: true },
    discardFailedMutation,
    'Avval uni server maʻlumotlari bilan',
  ],
  ['sends it again', {}, resendRejectedMutation, 'Buni hozir qayta yuborib boʻlmaydi.'],
  [
    'checks it',
    { restoreReplayRequired: true },
    checkServerJournalAndDiscard,
    'Biroz kutib, qayta tekshiring.',
  ],
])('whoever %s and reads Uzbek learns why it fails', async (_, fields, settle, reason) => {
  answerFromServer({ status: 'pending' });
  const failure = await settle(await store({ status: 'conflict', ...fields })).catch(
    (error: unknown) => error,
  );
  expect(localizedValidationMessage(failure, 'uz-Latn', '')).toContain(reason);
});

test('a command is only given up once its contents are safe; those of a colleague are not kept', async () => {
  const id = await store({ status: 'rejected', lastErrorCode: 'stale', authoritativeRefreshAt: testNow });
  const failToKeep = () => {
    throw new Error('Нет места.');
  };
  await expect(discardFailedMutation(id, failToKeep)).rejects.toThrow('Нет места.');
  expect(await posDatabase.syncMutations.get(id)).toMatchObject({ status: 'rejected' });
  expect(await posDatabase.localPendingChanges.count()).toBe(1);

  await posDatabase.syncMutations.update(id, { lastErrorCode: 'recorded-by-colleague' });
  await discardFailedMutation(id, failToKeep);
  expect(await posDatabase.syncMutations.get(id)).toMatchObject({ status: 'superseded' });
});

test('whoever goes on with what he had typed does not wait until the server answers', async () => {
  const id = await store({ status: 'rejected', lastErrorCode: 'stale', authoritativeRefreshAt: testNow });
  const keep = vi.fn();
  run.mockReturnValueOnce(new Promise(() => undefined));
  await discardFailedMutation(id, keep);
  expect([keep, run].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
});

test('a command reconciled by hand stays on the device as its record', async () => {
  const id = await store({ status: 'conflict', lastErrorCode: 'scope-reset-required' });
  await acknowledgeManualReconciliation(id);
  await purgeRetainedMutations(testNow);
  await purgeRetainedMutations(testNow * 2);
  expect(await posDatabase.syncMutations.get(id)).toMatchObject({
    status: 'superseded',
    lastErrorCode: 'manual-reconciled',
  });
  await expect(acknowledgeManualReconciliation(id)).rejects.toThrow('уже разобрались');
});

test.each<[string, Partial<ServerCommandStatus>, string]>([
  ['still works on it', { status: 'pending' }, 'Сервер ещё обрабатывает эту команду.'],
  ['holds another payload', { payloadHash: 'other' }, 'не подтвердил точное совпадение'],
  ['has no hash of it', { payloadHash: null }, 'не подтвердил точное совпадение'],
])('a command stays after a restore when the server %s', async (_, answer, message) => {
  const id = await store({ status: 'conflict', restoreReplayRequired: true });
  const request = answerFromServer(answer);
  await expect(checkServerJournalAndDiscard(id)).rejects.toThrow(message);
  expect(request).toHaveBeenCalledOnce();
  expect(await posDatabase.syncMutations.get(id)).toMatchObject({ status: 'conflict' });
  expect(await posDatabase.localPendingChanges.count()).toBe(1);
});

test('a command that the server refused before its restore is discarded on its word', async () => {
  answerFromServer();
  const id = await store({ status: 'conflict', restoreReplayRequired: true });
  await checkServerJournalAndDiscard(id);
  expect(await posDatabase.syncMutations.get(id)).toMatchObject({
    status: 'superseded',
    lastErrorCode: 'stale',
    lastErrorMessage: 'Отказ. Локальные несохранённые данные удалены после проверки серверного журнала.',
    restoreReplayRequired: false,
  });
  expect(await posDatabase.localPendingChanges.count()).toBe(0);
});

test('a command that the server has applied is settled by its word', async () => {
  answerFromServer({ status: 'applied' });
  const id = await store({ status: 'conflict', restoreReplayRequired: true });
  await checkServerJournalAndDiscard(id);
  expect(await posDatabase.syncMutations.get(id)).toMatchObject({ status: 'confirmed' });
  expect(await posDatabase.localPendingChanges.count()).toBe(0);
});

test.each([
  ['sent again', (id: string) => resendRejectedMutation(id), ['superseded', 'queued']],
  ['given up', discardFailedMutation, ['superseded']],
])('a command that the server does not know can be %s', async (_, settle, statuses) => {
  answerJournal(() => Response.json({ message: 'Команда не найдена.' }, { status: 404 }));
  const id = await store({ status: 'conflict', restoreReplayRequired: true });
  await expect(settle(id)).rejects.toThrow();
  await checkServerJournalAndDiscard(id);
  await settle(id);
  const mutations = await posDatabase.syncMutations.orderBy('updatedAt').toArray();
  expect(
    mutations
      .map(({ status }) => status)
      .toSorted()
      .toReversed(),
  ).toEqual(statuses);
});
