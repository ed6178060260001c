import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { CommandPayloadInput } from '../../domain/commands/command-payloads';
import { hashCommandPayload } from '../../domain/commands/payload-hash';
import type { SyncCommand } from '../../domain/commands/wire';
import { buildSettings } from '../../platform/build-settings';
import { posDatabase } from '../../store/database';
import { loadLocalProductVariants } from '../../store/table-readers';
import { signInOnDevice, storedMutation, testId, testNow, testSession } from '../../store/test-device';
import { samplePayloads } from '../command-fixtures';
import { enqueueSyncCommand, registerSyncRun } from './queue';
import { buildSyncCommand, type CommandRequest } from './sync-command';

const run = vi.fn(async () => undefined);
const deleteExpense: CommandRequest = { type: 'expense.delete', payload: { expenseId: testId(10) } };

async function enqueue(request: CommandRequest): Promise<SyncCommand> {
  const command = await buildSyncCommand(request);
  await enqueueSyncCommand({ command });
  return command;
}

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

test('the stored command is the one that its hash covers', async () => {
  const payment = {
    id: testId(11),
    saleId: null,
    customerId: testId(12),
    dayKey: '2026-12-22',
    amount: 50_000,
    kind: 'settlement' as const,
    method: 'cash' as const,
    note: '  за ноябрь ',
    createdAt: testNow,
  };
  const payload = { payment, paymentAllocations: [], remainingOutstanding: 0, balanceAfter: 0 };
  const { commandId } = await enqueue({ type: 'payment.settle', payload });

  const row = await posDatabase.syncMutations.get(commandId);
  expect(row?.command.payload).not.toHaveProperty('balanceAfter');
  expect(row?.payloadHash).toBe(row && hashCommandPayload(row.command));
  expect(run).toHaveBeenCalledOnce();
});

test('a later edit shows even when another phone has dated the record into the future', async () => {
  const tenOClock = Date.UTC(2026, 11, 22, 10);
  const purchaseSavedAt = tenOClock + 60_000;
  const variant = {
    id: testId(20),
    productId: testId(21),
    color: null,
    searchText: 'куртка',
    variantKey: 'default',
    defaultWholesalePrice: 150_000,
    defaultRetailPrice: 180_000,
    isActive: true,
    createdAt: 1,
  };
  const times = { createdAt: 1, updatedAt: purchaseSavedAt + 1 };
  const receive: CommandPayloadInput<'purchase.receive'> = {
    purchase: {
      id: testId(22),
      supplierId: testId(23),
      mode: 'operational',
      orderedDayKey: '2026-12-20',
      orderedAt: 1,
      note: null,
      ...times,
    },
    line: {
      id: testId(24),
      purchaseId: testId(22),
      modelName: 'Куртка',
      category: null,
      color: null,
      sizeRangeText: null,
      piecesPerPack: 1,
      orderedQuantityPieces: 5,
      orderedUnitPriceLocal: 10_000,
      note: null,
      ...times,
    },
    receipt: {
      id: testId(25),
      purchaseId: testId(22),
      purchaseLineId: testId(24),
      receivedDayKey: '2026-12-22',
      receivedAt: tenOClock,
      receivedQuantityPieces: 5,
      receivedPackCount: 5,
      receivedLooseQuantity: 0,
      piecesPerPackSnapshot: 1,
      actualUnitPriceLocal: 10_000,
      cargoUsdPerUnit: 0,
      usdToLocalRate: 10_000,
      usdToUzsRate: 10_000,
      cargoType: null,
      weightText: null,
      volumeText: null,
      calculatedUnitCostUzs: 100_000,
      finalUnitCostUzs: 100_000,
      wholesalePriceUzs: 150_000,
      retailPriceUzs: 180_000,
      note: null,
      createdAt: tenOClock,
    },
    cargoItem: null,
    product: null,
    variant: { ...variant, defaultUnitCost: 100_000, updatedAt: purchaseSavedAt + 1 },
    lot: null,
    movement: null,
  };
  vi.setSystemTime(tenOClock + 10_000);
  await enqueue({ type: 'purchase.receive', payload: receive });
  vi.setSystemTime(tenOClock + 20_000);
  const edited = { ...variant, defaultUnitCost: 120_000, updatedAt: tenOClock + 20_000 };
  await enqueue({ type: 'sku.upsert', payload: { variant: edited } });

  expect(await loadLocalProductVariants()).toMatchObject([{ defaultUnitCost: 120_000 }]);
});

test("extra changes follow the command's own", async () => {
  const command = await buildSyncCommand(deleteExpense);
  const balance = { table: 'customerDebtProjections', operation: 'upsert' } as const;
  await enqueueSyncCommand({
    command,
    additionalPendingChanges: [
      { ...balance, recordId: testId(30), payload: { balance: 1 } },
      { ...balance, recordId: testId(31), payload: { balance: 2 } },
    ],
  });
  const changes = await posDatabase.localPendingChanges.orderBy('id').toArray();
  expect(changes.map(({ id, recordId }) => [id, recordId])).toEqual([
    [`${command.commandId}:0`, testId(10)],
    [`${command.commandId}:1`, testId(30)],
    [`${command.commandId}:2`, testId(31)],
  ]);
});

test("a command and its mutator's own writes stand or fall together", async () => {
  const command = await buildSyncCommand(deleteExpense);
  const applyLocal = async () => {
    await posDatabase.stores.clear();
    throw new Error('Нет места.');
  };
  await expect(enqueueSyncCommand({ command, tables: [posDatabase.stores], applyLocal })).rejects.toThrow(
    'Нет места.',
  );
  expect(await posDatabase.syncMutations.count()).toBe(0);
  expect(await posDatabase.stores.count()).toBe(1);
  expect(run).not.toHaveBeenCalled();

  await expect(enqueueSyncCommand({ command, applyLocal: async () => 'готово' })).resolves.toBe('готово');
});

test('the commands of one change are queued together or not at all', async () => {
  const command = await buildSyncCommand(deleteExpense);
  const unfit = { ...command, commandId: 'none' };
  await expect(enqueueSyncCommand({ command, followedBy: [unfit] })).rejects.toThrow();
  expect(await posDatabase.syncMutations.count()).toBe(0);
  expect(await posDatabase.localPendingChanges.count()).toBe(0);
});

test.each([
  {
    when: 'nobody is signed in',
    change: () => posDatabase.authSession.clear(),
    message: 'Сначала войдите в систему.',
  },
  {
    when: 'another window has renewed the session',
    change: () => posDatabase.authSession.put({ ...testSession(), token: 'new' }),
    message: 'Сессия была изменена в другой вкладке. Повторите действие.',
  },
  {
    when: 'the data on the device are not yet those of the account',
    change: () => posDatabase.localDataOwners.clear(),
    message: 'Локальные данные для этой учетной записи еще не готовы. Дождитесь завершения синхронизации.',
  },
])('nothing is queued when $when', async ({ change, message }) => {
  const command = await buildSyncCommand(deleteExpense);
  await change();
  await expect(enqueueSyncCommand({ command, expectedSession: testSession() })).rejects.toThrow(message);
  expect(await posDatabase.syncMutations.count()).toBe(0);
});

function saveMap(levelId: number, label: string, baseUpdatedAt: number): Promise<SyncCommand> {
  const level = {
    id: testId(levelId),
    locationId: testId(6),
    label,
    rows: 2,
    columns: 2,
    sortOrder: 0,
    createdAt: 1,
    updatedAt: testNow,
  };
  return enqueue({ type: 'warehouseMap.saveLevel', payload: { level }, baseUpdatedAt });
}

test('a map save that has not gone out makes way for the next one', async () => {
  const first = await saveMap(40, 'Низ', 100);
  const second = await saveMap(40, 'Верх', 200);

  expect(await posDatabase.syncMutations.get(first.commandId)).toMatchObject({ status: 'superseded' });
  const kept = await posDatabase.syncMutations.get(second.commandId);
  expect(kept?.command).toMatchObject({ baseUpdatedAt: 100, payload: { level: { label: 'Верх' } } });
  expect(kept?.payloadHash).toBe(kept && hashCommandPayload(kept.command));
  const changes = await posDatabase.localPendingChanges.toArray();
  expect(changes.map(({ mutationId }) => mutationId)).toEqual([second.commandId]);
});

test.each([
  { when: 'another command came between', between: () => enqueue(deleteExpense), nextLevel: 40 },
  { when: 'it is of another level', between: async () => undefined, nextLevel: 41 },
  {
    when: 'it has been tried',
    between: () => posDatabase.syncMutations.toCollection().modify({ attemptCount: 1 }),
    nextLevel: 40,
  },
])('a map save stays when $when', async ({ between, nextLevel }) => {
  const first = await saveMap(40, 'Низ', 100);
  await between();
  await saveMap(nextLevel, 'Верх', 200);
  expect(await posDatabase.syncMutations.get(first.commandId)).toMatchObject({ status: 'queued' });
});

test('queueing retires a refused void that a newer one has replaced', async () => {
  const voidOf = { type: 'sale.void', payload: { originalSale: { id: testId(50) } } };
  await posDatabase.syncMutations.bulkPut([
    storedMutation(voidOf, { id: testId(51), createdAt: 1, status: 'rejected', lastErrorMessage: 'Отказ.' }),
    storedMutation(voidOf, { id: testId(52), createdAt: 2, userId: null, status: 'rejected' }),
    storedMutation(voidOf, { id: testId(53), createdAt: 3, status: 'queued' }),
    storedMutation(voidOf, { id: testId(54), createdAt: 4, status: 'conflict', restoreReplayRequired: true }),
  ]);
  await enqueue({ type: 'sale.void', payload: samplePayloads['sale.void'] });
  const statuses = async () =>
    (await posDatabase.syncMutations.bulkGet([51, 52, 53, 54].map(testId))).map((row) => row?.status);
  await expect.poll(statuses).toEqual(['superseded', 'rejected', 'queued', 'conflict']);
  expect((await posDatabase.syncMutations.get(testId(51)))?.lastErrorMessage).toBe(
    'Отказ. Эта попытка заменена более новой командой и больше не блокирует синхронизацию.',
  );
});
