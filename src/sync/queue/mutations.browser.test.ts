import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { dayMs, type SyncMutation } from '../../domain/commands/sync-records';
import { posDatabase } from '../../store/database';
import { loadLocalProducts } from '../../store/table-readers';
import {
  signInOnDevice,
  storedMutation,
  testBusinessId,
  testId,
  testNow,
  testSession,
} from '../../store/test-device';
import {
  assertNoForeignMutations,
  assignAnonymousMutations,
  requeueAuthBlockedMutations,
} from './mutation-accounts';
import { supersedeLegacyProductMerges, supersedeSaleCorrections } from './mutation-superseding';
import {
  confirmAckedMutations,
  convertRestoreBlockedToConflict,
  purgeRetainedMutations,
  recoverInterruptedPushes,
} from './mutation-upkeep';
import { isSendableNow, markAuthBlocked, markRequeued, markRetryable } from './mutations';
import { enqueueSyncCommand } from './queue';
import { buildSyncCommand } from './sync-command';

const userId = testId(4);

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: testNow });
  await signInOnDevice();
});
afterEach(() => vi.useRealTimers());

async function store(...mutations: SyncMutation[]): Promise<void> {
  await posDatabase.syncMutations.bulkPut(mutations);
}

async function statusOf(number: number): Promise<SyncMutation['status'] | undefined> {
  return (await posDatabase.syncMutations.get(testId(number)))?.status;
}

test('a failing push waits longer each time, up to five minutes', () => {
  let mutation = storedMutation({}, { id: testId(10) });
  const waits = Array.from({ length: 8 }, () => {
    mutation = markRetryable(mutation, 'network-error', 'Нет связи.', testNow);
    return ((mutation.nextRetryAt ?? 0) - testNow) / 1000;
  });
  expect(waits).toEqual([5, 10, 20, 40, 80, 160, 300, 300]);
  expect(() => markRetryable({ ...mutation, attemptCount: Number.MAX_SAFE_INTEGER }, null, null)).toThrow(
    'safe integer range',
  );
});

test('the account that signs in again sees and sends what it had entered', async () => {
  const product = {
    id: testId(20),
    modelName: 'Пальто',
    searchText: 'пальто',
    category: null,
    notes: null,
    createdAt: testNow,
    updatedAt: testNow,
  };
  const command = await buildSyncCommand({ type: 'product.upsert', payload: { product } });
  await enqueueSyncCommand({ command });
  const queued = await posDatabase.syncMutations.toArray();
  await store(...queued.map((mutation) => markAuthBlocked(mutation, testNow, 'Сессия истекла.')));
  await posDatabase.localPendingChanges.clear();

  await requeueAuthBlockedMutations(testId(99), testBusinessId);
  expect(await loadLocalProducts()).toEqual([]);

  await requeueAuthBlockedMutations(userId, testBusinessId);
  const [requeued] = await posDatabase.syncMutations.toArray();
  expect(requeued).toMatchObject({ status: 'queued', lastErrorCode: null });
  expect(requeued && isSendableNow(requeued, testNow)).toBe(true);
  expect(await loadLocalProducts()).toMatchObject([{ modelName: 'Пальто' }]);
});

test.each([
  ['was a day ahead at the sign-in', dayMs, true],
  ['was right', 5_000, false],
])('a command waits for its next try when the clock %s: no longer than any delay', (_, aheadMs, isSent) => {
  const requeued = markRequeued(storedMutation({}, { id: testId(10) }), testNow + aheadMs);
  expect(isSendableNow(requeued, testNow)).toBe(isSent);
});

test('a command that a reset caught is never sent by a sign-in alone', async () => {
  const caught = { status: 'auth_blocked', lastErrorCode: 'scope-reset-required' } as const;
  await store(storedMutation({}, { id: testId(10), ...caught }));
  await requeueAuthBlockedMutations(userId, testBusinessId);
  expect(await statusOf(10)).toBe('auth_blocked');

  await convertRestoreBlockedToConflict();
  expect(await posDatabase.syncMutations.get(testId(10))).toMatchObject({
    status: 'conflict',
    lastErrorCode: 'scope-reset-required',
    restoreReplayRequired: true,
  });
  expect(await posDatabase.localPendingChanges.count()).toBe(1);
});

test('a push that the end of the app cut off goes out again at once', async () => {
  await store(storedMutation({}, { id: testId(10), status: 'pushing', attemptCount: 2 }));
  await recoverInterruptedPushes();
  const [recovered] = await posDatabase.syncMutations.toArray();
  expect(recovered).toMatchObject({ status: 'retryable', attemptCount: 2, lastErrorCode: 'interrupted' });
  expect(recovered && isSendableNow(recovered, testNow)).toBe(true);
});

test('settled commands are forgotten 21 days of server time after their first upkeep', async () => {
  const acked = storedMutation({}, { id: testId(10), status: 'acked_needs_pull' });
  await store(
    acked,
    storedMutation({}, { id: testId(11), status: 'superseded', restoreReplayRequired: true }),
    storedMutation({}, { id: testId(12), status: 'rejected' }),
  );
  await confirmAckedMutations(null);
  expect(await statusOf(10)).toBe('confirmed');

  const firstUpkeep = testNow + 40 * dayMs;
  await purgeRetainedMutations(firstUpkeep);
  await purgeRetainedMutations(firstUpkeep + 21 * dayMs);
  expect(await statusOf(10)).toBe('confirmed');
  await purgeRetainedMutations(firstUpkeep + 21 * dayMs + 3_599_999);
  expect(await statusOf(10)).toBe('confirmed');
  await purgeRetainedMutations(firstUpkeep + 21 * dayMs + 3_600_000);
  expect(await posDatabase.syncMutations.toCollection().primaryKeys()).toEqual([testId(11), testId(12)]);
});

test.each([
  { others: 'nobody else has commands here', foreign: [], adopted: [userId, userId] },
  {
    others: 'another account has some too',
    foreign: [storedMutation({}, { id: testId(12), userId: testId(99), businessId: null })],
    adopted: [null, userId],
  },
])('commands without an account go to the owner of the data when $others', async ({ foreign, adopted }) => {
  await store(
    storedMutation({}, { id: testId(10), userId: null, businessId: null }),
    storedMutation({}, { id: testId(11), businessId: null }),
    ...foreign,
  );
  await assignAnonymousMutations(testId(98), testBusinessId);
  await assignAnonymousMutations(userId, testBusinessId);
  const rows = await posDatabase.syncMutations.bulkGet([testId(10), testId(11)]);
  expect(rows.map((row) => row?.userId)).toEqual(adopted);
});

test("another account's unsent commands are noticed", async () => {
  const session = testSession({ role: 'seller' });
  await store(storedMutation({}, { id: testId(10), userId: testId(99), status: 'confirmed' }));
  await assertNoForeignMutations(session);
  await store(storedMutation({}, { id: testId(10), userId: testId(99) }));
  await expect(assertNoForeignMutations(session)).rejects.toThrow('другой учетной записи');
});

test('edits of finished sales from old versions are retired, a retried one only after a pull', async () => {
  const correction = { type: 'sale.correct-lines', payload: {} };
  await store(
    storedMutation(correction, { id: testId(10) }),
    storedMutation(correction, { id: testId(11), status: 'retryable' }),
    storedMutation(correction, { id: testId(12), status: 'acked_needs_pull' }),
    storedMutation({}, { id: testId(13) }),
  );
  const statuses = () => Promise.all([10, 11, 12, 13].map(statusOf));
  await supersedeSaleCorrections({ afterAuthoritativePull: false });
  expect(await statuses()).toEqual(['superseded', 'retryable', 'acked_needs_pull', 'queued']);
  await supersedeSaleCorrections({ afterAuthoritativePull: true });
  expect(await statuses()).toEqual(['superseded', 'superseded', 'acked_needs_pull', 'queued']);
});

test('old product merges are given up only for the refusals that mean their age', async () => {
  const merge = { type: 'product.merge', payload: { targetProduct: {} } };
  await store(
    storedMutation(merge, { id: testId(10), status: 'rejected', lastErrorCode: 'invalid-command' }),
    storedMutation(merge, { id: testId(11), status: 'rejected', lastErrorCode: 'stale' }),
  );
  await posDatabase.localPendingChanges.bulkPut(
    [10, 11].map((number) => ({
      id: `${testId(number)}:0`,
      mutationId: testId(number),
      table: 'products' as const,
      recordId: testId(20),
      operation: 'delete' as const,
      payload: null,
      changeIndex: 0,
      createdAt: testNow,
    })),
  );
  await supersedeLegacyProductMerges();
  expect(await Promise.all([10, 11].map(statusOf))).toEqual(['superseded', 'rejected']);
  expect(await posDatabase.localPendingChanges.toCollection().primaryKeys()).toEqual([`${testId(11)}:0`]);
});
