import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { SyncMutation } from '../../domain/commands/sync-records';
import type { PushCommandResult } from '../../domain/commands/wire';
import { withCrossTabLock } from '../../platform/locks';
import { posDatabase } from '../../store/database';
import { signInOnDevice, storedMutation, testBusinessId, testId, testNow } from '../../store/test-device';
import { writeTurnLockName } from '../queue/lock-names';
import { readSyncState, updateSyncState } from '../queue/sync-state';
import { answerRequests } from '../test-network';
import { pullPage, pullsIn, pushedIds, pushesIn, refusal, serve } from '../test-server';
import { pushMutations, pushPendingMutations } from './push';

const binding = { businessGeneration: testId(100), databaseEpoch: testId(101) };

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: testNow });
  await signInOnDevice();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/** Commands in the order of their numbers, each deleting an expense of its own unless they share one. */
async function queue(
  number: number,
  fields: Partial<SyncMutation> = {},
  expense = number,
): Promise<SyncMutation> {
  const id = testId(number);
  const command = { payload: { expenseId: testId(expense + 500) } };
  const mutation = storedMutation(command, { id, createdAt: testNow + number, ...fields });
  await posDatabase.syncMutations.put(mutation);
  await posDatabase.localPendingChanges.put({
    id: `${id}:0`,
    mutationId: id,
    table: 'expenses',
    recordId: testId(expense + 500),
    operation: 'delete',
    changeIndex: 0,
    createdAt: testNow + number,
  });
  return mutation;
}

async function stateOf(number: number): Promise<string> {
  const row = await posDatabase.syncMutations.get(testId(number));
  return `${row?.status} ${row?.lastErrorCode}`;
}

test('each command follows its own result', async () => {
  const results: Record<string, Partial<PushCommandResult> | null> = {
    [testId(10)]: { status: 'applied' },
    [testId(11)]: { status: 'duplicate' },
    [testId(12)]: { status: 'retryable', errorCode: 'busy' },
    [testId(13)]: { status: 'conflict', errorCode: 'stale', errorMessage: 'Товар изменён.' },
    [testId(14)]: { status: 'rejected', errorCode: 'forbidden' },
    [testId(15)]: null,
    [testId(16)]: { status: 'conflict', errorCode: 'immutable-history-required' },
  };
  for (const number of [10, 11, 12, 13, 14, 15, 16]) await queue(number);
  const correction = storedMutation(
    { type: 'sale.correct-lines' },
    { id: testId(16), createdAt: testNow + 16 },
  );
  await posDatabase.syncMutations.put(correction);

  serve({ push: (id) => results[id] ?? null });
  await pushPendingMutations();
  expect(await Promise.all([10, 11, 12, 13, 14, 15, 16].map(stateOf))).toEqual([
    'confirmed null',
    'confirmed null',
    'retryable busy',
    'conflict stale',
    'rejected forbidden',
    'retryable missing-result',
    'superseded immutable-history-required',
  ]);
  const changes = await posDatabase.localPendingChanges.orderBy('mutationId').keys();
  expect(changes).toEqual([12, 13, 14, 15].map(testId));
  expect(await posDatabase.syncMutations.get(testId(12))).toMatchObject({ nextRetryAt: testNow + 5000 });

  expect(await readSyncState()).toMatchObject({ status: 'error', errorMessage: 'Товар изменён.' });
});

test('a long queue goes out in batches of fifteen', async () => {
  for (let number = 10; number < 30; number += 1) await queue(number);
  const sent = serve();
  await pushPendingMutations();
  expect(pushesIn(sent).map((ids) => ids.length)).toEqual([15, 5]);
  expect(await readSyncState()).toMatchObject({ status: 'idle' });
});

test('however many are refused of a long queue, the data are loaded anew once', async () => {
  for (let number = 10; number < 55; number += 1) await queue(number);
  const sent = serve({ push: (id) => ({ status: id.endsWith('0') ? 'rejected' : 'applied' }) });
  await pushPendingMutations();
  expect(pushesIn(sent)).toHaveLength(3);
  expect(pullsIn(sent).map(({ body }) => body)).toEqual([
    { cursor: 5 },
    { cursor: 9 },
    { cursor: 9 },
    { cursor: 0, snapshot: true, snapshotProtocol: 3 },
  ]);
  expect(await posDatabase.syncMutations.get(testId(10))).toMatchObject({ authoritativeRefreshAt: testNow });
});

test('a push stays within its size, however long one command is', async () => {
  const big = { type: 'expense.delete', payload: { note: 'ʻ'.repeat(1_000_000) } };
  for (const number of [10, 11]) {
    await posDatabase.syncMutations.put(storedMutation(big, { id: testId(number), createdAt: number }));
  }
  const sent = serve();
  await pushPendingMutations();
  expect(pushesIn(sent)).toEqual([[testId(10)], [testId(11)]]);
});

test.each<[string, Partial<SyncMutation>, string[][]]>([
  ['is on its way', { status: 'queued' }, [[testId(10), testId(12)], [testId(11)]]],
  ['waits for its next try', { status: 'retryable', nextRetryAt: testNow + 1 }, [[testId(12)]]],
  ['was refused', { status: 'rejected', authoritativeRefreshAt: 1 }, [[testId(12)]]],
])('a change waits while an earlier one of the same record %s', async (_, earlier, pushes) => {
  await queue(10, earlier);
  await queue(11, {}, 10);
  await queue(12);
  const sent = serve();
  await pushPendingMutations();
  expect(pushesIn(sent)).toEqual(pushes);
});

test('a payment waits for the customer that it needs', async () => {
  const customer = { type: 'customer.upsert', payload: { customer: { id: testId(40) } } };
  const payment = {
    type: 'payment.settle',
    payload: { payment: { id: testId(41), customerId: testId(40) }, paymentAllocations: [] },
  };
  await posDatabase.syncMutations.bulkPut([
    storedMutation(customer, { id: testId(10), createdAt: 1 }),
    storedMutation(payment, { id: testId(11), createdAt: 2 }),
  ]);
  const sent = serve();
  await pushPendingMutations();
  expect(pushesIn(sent)).toEqual([[testId(10)], [testId(11)]]);
});

test.each<[string, () => Response, string, string]>([
  [
    'cannot be reached',
    () => {
      throw new TypeError('Failed to fetch');
    },
    'network-error',
    'Failed to fetch',
  ],
  ['answers nonsense', () => Response.json({ results: 'ok' }), 'unreadable-answer', 'expected array'],
  ['refuses the push', () => refusal(500), 'push-failed', 'Не удалось отправить изменения на сервер.'],
])('commands go out later when the server %s', async (_, answer, code, message) => {
  const mutation = await queue(10, { attemptCount: 2 });
  answerRequests(answer);
  await expect(pushMutations([mutation])).rejects.toThrow(message);
  expect(await posDatabase.syncMutations.get(testId(10))).toMatchObject({
    status: 'retryable',
    lastErrorCode: code,
    attemptCount: 3,
    nextRetryAt: testNow + 20_000,
  });
});

test.each<[string, () => Response]>([
  ['400', () => refusal(400)],
  ['500', () => refusal(500)],
  ['an unreadable answer', () => new Response('<html>')],
  [
    'a cut connection',
    () => {
      throw new TypeError('Failed to fetch');
    },
  ],
])('a command that always gets %s holds up no other one', async (_, answer) => {
  const numbers = Array.from({ length: 15 }, (_item, index) => 10 + index);
  for (const number of numbers) await queue(number);
  const sent = answerRequests((request) => {
    if (request.path !== '/api/sync/push') return Response.json(pullPage());
    const ids = pushedIds(request);
    if (ids.includes(testId(12))) return answer();
    const results = ids.map((commandId) => ({
      commandId,
      status: 'applied',
      errorCode: null,
      errorMessage: null,
    }));
    return Response.json({ results, latestCursor: 9 });
  });
  for (let run = 0; run < 3; run += 1) {
    await pushPendingMutations().catch(() => undefined);
    vi.setSystemTime(Date.now() + 15_000);
  }
  const unsent = await posDatabase.syncMutations.where('status').notEqual('confirmed').primaryKeys();
  expect(unsent).toEqual([testId(12)]);

  // What is entered now goes out before the suspect.
  await queue(40);
  sent.length = 0;
  vi.setSystemTime(Date.now() + 300_000);
  await pushPendingMutations().catch(() => undefined);
  expect(pushesIn(sent)).toEqual([[testId(40)], [testId(12)]]);
});

test('after an hour without a server that takes anything, the day goes out in batches all the same', async () => {
  const failed = { status: 'retryable', lastErrorCode: 'push-failed', attemptCount: 1 } as const;
  for (let number = 10; number < 50; number += 1) await queue(number, failed);
  const sent = serve();
  await pushPendingMutations();
  expect(pushesIn(sent).map((ids) => ids.length)).toEqual([1, 1, 1, 15, 15, 7]);
});

test('a server with too many requests does not get more of them for it', async () => {
  for (let number = 10; number < 30; number += 1) await queue(number);
  const answers = [refusal(429)];
  const sent = serve({ push: () => answers.shift() ?? {} });
  await expect(pushPendingMutations()).rejects.toThrow('Не удалось отправить');
  vi.setSystemTime(testNow + 15_000);
  await pushPendingMutations();
  expect(pushesIn(sent).map((ids) => ids.length)).toEqual([15, 15, 5]);
});

test.each([
  ['sync-database-epoch-changed', 'retryable sync-database-epoch-changed'],
  ['sync-generation-changed', 'conflict sync-generation-changed'],
  ['sync-scope-changed', 'retryable sync-scope-changed'],
])('a push refused with %s is followed by a snapshot', async (code, state) => {
  await updateSyncState(binding);
  const mutation = await queue(10);
  const sent = answerRequests(({ path }) =>
    path === '/api/sync/push' ? refusal(409, code) : Response.json(pullPage(binding)),
  );
  await pushMutations([mutation]);
  expect(sent[0]?.headers.get('X-Quillet-Database-Epoch')).toBe(binding.databaseEpoch);
  expect(pullsIn(sent).map(({ body }) => body)).toEqual([{ cursor: 0, snapshot: true, snapshotProtocol: 3 }]);
  expect(await stateOf(10)).toBe(state);
});

test('a command that another window has settled meanwhile is not sent', async () => {
  const mutation = await queue(10);
  await posDatabase.syncMutations.update(testId(10), { status: 'superseded' });
  const sent = serve();
  await pushMutations([mutation]);
  expect(sent).toEqual([]);
});

test('nothing of another account is sent', async () => {
  await queue(10, { userId: testId(70), businessId: testBusinessId });
  const sent = serve();
  await expect(pushPendingMutations()).rejects.toThrow('изменения другой учетной записи');
  expect(sent).toEqual([]);
});

test('commands that a lost session held go out again, but none that a reset caught', async () => {
  await queue(10, { status: 'auth_blocked', lastErrorCode: 'auth-blocked' });
  await queue(11, {
    status: 'auth_blocked',
    lastErrorCode: 'scope-reset-required',
    lastErrorMessage: 'Сверьте.',
  });
  const sent = serve();
  await pushPendingMutations();
  expect(pushesIn(sent)).toEqual([]);
  expect(await readSyncState()).toMatchObject({ status: 'error', errorMessage: 'Сверьте.' });

  await posDatabase.syncMutations.delete(testId(11));
  await pushPendingMutations();
  expect(pushesIn(sent)).toEqual([[testId(10)]]);
});

test('whoever is selling just now goes before the next batch', async () => {
  await queue(10);
  const sent = serve();
  let pushed: Promise<boolean> | undefined;
  await withCrossTabLock(writeTurnLockName, async () => {
    pushed = pushPendingMutations();
    await new Promise((done) => setTimeout(done, 200));
    expect(pushesIn(sent)).toEqual([]);
    await queue(11);
  });
  await pushed;
  expect(pushesIn(sent)).toEqual([[testId(10), testId(11)]]);
});

test('what is sold to a customer just now rests on nothing that is refused meanwhile', async () => {
  await queue(10);
  let selling: Promise<string> | undefined;
  const sellMeanwhile = () =>
    withCrossTabLock(writeTurnLockName, async () => {
      await new Promise((done) => setTimeout(done, 200));
      return stateOf(10);
    });
  serve({
    push: () => {
      selling ??= sellMeanwhile();
      return { status: 'rejected', errorCode: 'forbidden' };
    },
  });
  await pushPendingMutations();
  expect(await selling).toBe('pushing null');
  expect(await stateOf(10)).toBe('rejected forbidden');
});
