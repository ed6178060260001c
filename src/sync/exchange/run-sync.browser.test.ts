import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { SyncedTable } from '../../domain/commands/change-records';
import { setPhoneDemoEnabled } from '../../platform/run-mode';
import { posDatabase } from '../../store/database';
import { saveSelectedStoreContext } from '../../store/store-context';
import { loadLocalCustomerDebtProjections } from '../../store/table-readers';
import {
  signInOnDevice,
  storedMutation,
  testBusinessId,
  testDeviceId,
  testId,
  testSession,
  testStore,
  testStoreId,
} from '../../store/test-device';
import { loginWithPassword } from '../account/accounts';
import { enqueueSyncCommand } from '../queue/queue';
import type { SyncProgress } from '../queue/sync-progress';
import { readSyncState, updateSyncState } from '../queue/sync-state';
import { signOutAfterSessionLoss } from '../server/session-loss';
import { answerRequests } from '../test-network';
import { pullPage, pullsIn, pushesIn, refusal, serve, upsert } from '../test-server';
import { mergeSyncOptions, runSync } from './run-sync';

const binding = { businessGeneration: testId(100), databaseEpoch: testId(101) };
const snapshotRequest = { cursor: 0, snapshot: true, snapshotProtocol: 3 };

beforeEach(async () => {
  await signInOnDevice();
});
afterEach(() => {
  localStorage.clear();
  vi.restoreAllMocks();
});

const queueCommand = () => posDatabase.syncMutations.put(storedMutation({}, { id: testId(10) }));
const statusOfCommand = async () => (await posDatabase.syncMutations.get(testId(10)))?.status;

test('a run pulls, then pushes, and reports its steps', async () => {
  await queueCommand();
  const reports: SyncProgress[] = [];
  const sent = serve();
  await runSync({ onProgress: (progress) => reports.push(progress) });
  expect(sent.map(({ path }) => path.split('/').at(-1))).toEqual(['pull', 'push', 'pull', 'staff-profiles']);
  expect(reports.map(({ phase }) => phase)).toEqual([
    'starting',
    'pulling',
    'pulling',
    'complete',
    'pushing',
  ]);
  expect(await statusOfCommand()).toBe('confirmed');
});

test('calls during a run are joined into one more run', async () => {
  let answerFirst: () => void = () => undefined;
  const firstAnswer = new Promise<void>((resolve) => {
    answerFirst = resolve;
  });
  const sent = answerRequests(async ({ path }) => {
    await firstAnswer;
    return path === '/api/sync/pull' ? Response.json(pullPage()) : refusal(404);
  });
  const onProgress = vi.fn();
  const first = runSync();
  await Promise.all([runSync({ onProgress }), runSync({ forceFullRefresh: true }), runSync()]);
  answerFirst();
  await first;
  await expect.poll(() => sent.length).toBe(4);
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(pullsIn(sent).map(({ body }) => body)).toEqual([{ cursor: 5 }, snapshotRequest]);
  expect(onProgress).not.toHaveBeenCalled();
});

test('a joined run wants what any of its calls wanted', () => {
  expect(mergeSyncOptions(undefined, undefined)).toBeUndefined();
  expect(mergeSyncOptions({ forceFullRefresh: true }, { resetRetryTimers: true })).toEqual({
    forceFullRefresh: true,
    resetRetryTimers: true,
  });
});

test('an offline device without anything to send says that it is offline', async () => {
  answerRequests(() => {
    throw new TypeError('Failed to fetch');
  });
  await runSync();
  expect(await readSyncState()).toMatchObject({ status: 'offline', errorMessage: 'Failed to fetch' });
});

test.each([
  ['still sends its queue when it is bound to no data of the server', {}, 'confirmed'],
  ['sends nothing when it is bound', binding, 'queued'],
])('after a failed pull a device %s', async (_, known, status) => {
  await updateSyncState(known);
  await queueCommand();
  let hasFailed = false;
  serve({
    pull: () => {
      if (hasFailed) return pullPage();
      hasFailed = true;
      return refusal(500);
    },
  });
  await runSync();
  expect(await statusOfCommand()).toBe(status);
  expect(await readSyncState()).toMatchObject({ status: status === 'confirmed' ? 'idle' : 'offline' });
});

test('caches of another shape are loaded anew, and a failure of that is told to the caller', async () => {
  await updateSyncState({ cacheShapeVersion: 6 });
  let page = refusal(403);
  const sent = serve({ pull: () => page });
  await expect(runSync()).rejects.toThrow('Не удалось получить обновления с сервера.');
  expect(await readSyncState()).toMatchObject({ status: 'offline', cacheShapeVersion: 6 });

  page = Response.json(pullPage());
  await runSync();
  expect(pullsIn(sent).map(({ body }) => body)).toEqual([snapshotRequest, snapshotRequest]);
  expect(await readSyncState()).toMatchObject({ status: 'idle', cacheShapeVersion: 7 });
});

test('what is unsent waits for no snapshot that the server cannot make', async () => {
  await updateSyncState({ ...binding, cacheShapeVersion: 6 });
  await queueCommand();
  const laterId = testId(11);
  const sent = serve({
    pull: ({ body }) => {
      if (!('snapshot' in Object(body))) return pullPage(binding);
      // Somebody sells while the phone waits for the next try.
      void posDatabase.syncMutations.put(storedMutation({}, { id: laterId }));
      return refusal(503);
    },
  });
  await expect(runSync()).rejects.toThrow('будет продолжен');
  await expect(runSync()).rejects.toThrow('будет продолжен');
  expect(pushesIn(sent)).toEqual([[testId(10)], [laterId]]);
});

test.each<SyncedTable>(['customers', 'tableOfTomorrow' as never])(
  'what a build could not read, the next one loads with everything else, once all is sent: %s',
  async (table) => {
    const unreadable = upsert(table, { id: testId(30) });
    let isSnapshotThere = false;
    const sent = serve({
      pull: ({ body }) =>
        'snapshot' in Object(body) && !isSnapshotThere
          ? refusal(400)
          : pullPage({ changes: [upsert('stores', testStore()), unreadable] }),
    });
    await runSync();
    await updateSyncState({ unreadRowsBuild: 'an older build' });
    await queueCommand();
    await runSync();
    expect(pushesIn(sent)).toEqual([[testId(10)]]);

    isSnapshotThere = true;
    await runSync();
    sent.length = 0;
    await runSync();
    expect(pullsIn(sent).map(({ body }) => body)).toEqual([{ cursor: 9 }]);
  },
);

test('the demo never asks the server', async () => {
  const sent = serve();
  setPhoneDemoEnabled(true);
  await runSync({ forceFullRefresh: true });
  setPhoneDemoEnabled(false);
  expect(sent).toEqual([]);
});

test("an owner's commands go out after he has switched to another of his stores", async () => {
  const otherStore = testStore({ id: testId(20), name: 'Гамма', sortOrder: 20 });
  const accessTo = (id: string, storeId: string) => ({
    id,
    businessId: testBusinessId,
    storeId,
    locationId: id,
    canViewStock: true,
    canTransferFrom: true,
    canReceiveInto: true,
    createdAt: 1,
    updatedAt: 1,
  });
  const changes = [
    upsert('stores', testStore()),
    upsert('stores', otherStore),
    upsert('storeLocationAccess', accessTo(testId(21), testStoreId)),
    upsert('storeLocationAccess', accessTo(testId(22), otherStore.id)),
  ];
  serve({ pull: () => pullPage({ ...binding, changes }) });
  await runSync({ forceFullRefresh: true });
  await saveSelectedStoreContext(testSession(), testDeviceId, otherStore.id);
  await queueCommand();

  await runSync({ forceFullRefresh: true });
  expect(await statusOfCommand()).toBe('confirmed');
  expect(await readSyncState()).toMatchObject({
    visibilityIdentity: { selectedStoreId: otherStore.id, selectedStoreSource: 'owner-selected' },
  });
});

test("a customer's new debt shows while a lost session holds his purchase", async () => {
  const nothingOwed = {
    id: testId(60),
    customerId: testId(61),
    outstandingBalance: 0,
    creditBalance: 0,
    updatedAt: 1,
  };
  serve({ push: () => ({ status: 'retryable' }) });
  await enqueueSyncCommand({
    command: storedMutation({}, { id: testId(10) }).command,
    additionalPendingChanges: [
      {
        table: 'customerDebtProjections',
        recordId: nothingOwed.id,
        operation: 'upsert',
        payload: { ...nothingOwed, outstandingBalance: 500, updatedAt: 2 },
      },
    ],
  });
  await posDatabase.authSession.clear();
  await signOutAfterSessionLoss('Сессия истекла.');
  serve({
    login: () => Response.json(testSession()),
    pull: () =>
      pullPage({
        ...binding,
        changes: [upsert('stores', testStore()), upsert('customerDebtProjections', nothingOwed)],
      }),
    push: () => ({ status: 'retryable' }),
  });
  await loginWithPassword('dilnoza@example.com', 'тайна');
  expect(await statusOfCommand()).toBe('retryable');
  expect(await loadLocalCustomerDebtProjections()).toMatchObject([{ outstandingBalance: 500 }]);
});

test('commands held since a lost session go out with the next sign-in, whatever the scope of the member', async () => {
  const scope = {
    id: testId(80),
    businessId: testBusinessId,
    membershipId: testSession().user.membershipId,
    scopeEpoch: 3,
    createdAt: 1,
    updatedAt: 1,
  };
  const changes = [upsert('stores', testStore()), upsert('membershipStoreScopeEpochs', scope)];
  const server = { pull: () => pullPage({ ...binding, changes }) };
  serve(server);
  await runSync({ forceFullRefresh: true });
  await queueCommand();
  await posDatabase.authSession.clear();
  await signOutAfterSessionLoss('Сессия истекла.');
  expect(await statusOfCommand()).toBe('auth_blocked');

  serve({ ...server, login: () => Response.json(testSession()) });
  await loginWithPassword('dilnoza@example.com', 'тайна');
  expect(await statusOfCommand()).toBe('confirmed');
});

test('a run that outlasts its session leaves the demo alone that was opened meanwhile', async () => {
  setPhoneDemoEnabled(true);
  try {
    await posDatabase.stores.put(testStore());
    await expect(signOutAfterSessionLoss('Сессия истекла.')).rejects.toThrow();
    expect(await posDatabase.stores.count()).toBe(1);
  } finally {
    setPhoneDemoEnabled(false);
  }
});
