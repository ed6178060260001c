import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { sampleLot, sampleMovement, sampleVariant } from '../../domain/commands/sample-records';
import { buildContainerLocation } from '../../domain/records/locations';
import type { AuthSession } from '../../domain/records/session';
import { buildSettings } from '../../platform/build-settings';
import { posDatabase } from '../../store/database';
import { loadLocalStockMovements } from '../../store/large-tables-in-test';
import { loadLocalStockLocations } from '../../store/table-readers';
import { clearDevice, signInOnDevice, testId, testNow, testSession } from '../../store/test-device';
import { registerSyncRun } from './queue';
import type { CommandRequest } from './sync-command';
import { writeChange } from './write-change';

const variant = sampleVariant();
const lot = sampleLot();
const location = buildContainerLocation('C9', testNow);
const movement = sampleMovement({ locationId: location.id, quantityDelta: 5 });
const createContainer: CommandRequest = {
  type: 'location.createContainer',
  payload: { location, storeId: null },
};
const receive = (quantityDelta: number): CommandRequest => ({
  type: 'inventory.receive',
  payload: { variant, lot, movement: { ...movement, quantityDelta } },
});

const shown = async () => ({
  locations: (await loadLocalStockLocations()).map(({ label }) => label),
  received: (await loadLocalStockMovements()).map(({ quantityDelta }) => quantityDelta),
});
const nothing = { locations: [], received: [] };

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: testNow });
  registerSyncRun(async () => undefined);
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

describe.each(['demo', 'server'])('%s', (mode) => {
  let session: AuthSession | null = null;
  beforeEach(async () => {
    await clearDevice();
    if (mode === 'demo') return;
    vi.spyOn(buildSettings, 'apiBaseUrl', 'get').mockReturnValue('https://server.test');
    session = await signInOnDevice();
  });
  const write = (commands: CommandRequest[]) =>
    writeChange(session, async () => ({ commands, result: 'done' }));

  test('goods come into a container that is made with them', async () => {
    expect(await write([createContainer, receive(5)])).toBe('done');
    expect(await shown()).toEqual({ locations: ['C9'], received: [5] });
    const queued = await posDatabase.syncMutations.orderBy('createdAt').toArray();
    expect(queued.map(({ command }) => command.type)).toEqual(
      mode === 'demo' ? [] : ['location.createContainer', 'inventory.receive'],
    );
  });

  test('when the second of two commands is refused, the first leaves nothing behind', async () => {
    await expect(write([createContainer, receive(0.5)])).rejects.toThrow();
    expect(await shown()).toEqual(nothing);
  });

  test('when one of the tables can’t be written, nothing is left in the others', async () => {
    const failing = mode === 'demo' ? 'stockMovements' : 'localPendingChanges';
    for (const name of ['put', 'add'] as const) {
      const write = IDBObjectStore.prototype[name];
      vi.spyOn(IDBObjectStore.prototype, name).mockImplementation(function (this: IDBObjectStore, ...row) {
        if (this.name === failing) throw new DOMException('Не записано.', 'UnknownError');
        return write.apply(this, row);
      });
    }
    await expect(write([createContainer, receive(5)])).rejects.toThrow('Не записано.');
    expect(await shown()).toEqual(nothing);
    expect([await posDatabase.stockLots.count(), await posDatabase.syncMutations.count()]).toEqual([0, 0]);
  });

  test('of two changes of one row the last one counts', async () => {
    await write([receive(5), receive(7)]);
    expect((await shown()).received).toEqual([7]);
  });

  test('a last check sees the stock before the change, and can refuse all of it', async () => {
    const counted: number[] = [];
    const count = async () => {
      counted.push(await posDatabase.stockMovements.count(), await posDatabase.localPendingChanges.count());
      throw new Error('Остаток изменился.');
    };
    const change = writeChange(session, async () => ({
      commands: [createContainer, receive(5)],
      inTransaction: { tables: [posDatabase.stockMovements], run: count },
      result: undefined,
    }));
    await expect(change).rejects.toThrow('Остаток изменился.');
    expect(counted).toEqual([0, 0]);
    expect(await shown()).toEqual(nothing);
  });

  test('where there is nothing to change, nothing is written', async () => {
    const run = vi.fn();
    const inTransaction = { tables: [], run };
    await writeChange(session, async () => ({ commands: [], inTransaction, result: undefined }));
    expect(run).not.toHaveBeenCalled();
    expect(await posDatabase.syncMutations.count()).toBe(0);
  });
});

test.each([
  ['is written all the same when only his session was renewed', {}, 1],
  ['is refused when somebody else has signed in', { id: testId(40) }, 0],
])('what a member has begun %s', async (_, user, stored) => {
  vi.spyOn(buildSettings, 'apiBaseUrl', 'get').mockReturnValue('https://server.test');
  const session = await signInOnDevice();
  const written = writeChange(session, async () => {
    await posDatabase.authSession.put({ ...testSession(user), token: 'renewed' });
    return { commands: [createContainer], result: undefined };
  });
  await (stored > 0 ? written : expect(written).rejects.toThrow('Сессия была изменена'));
  expect(await posDatabase.syncMutations.count()).toBe(stored);
});
