import { liveQuery } from 'dexie';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { sampleFinalizedDraft, sampleMovement, sampleSaleLine } from '../../domain/commands/sample-records';
import type { SyncMutation } from '../../domain/commands/sync-records';
import type { PullResponse } from '../../domain/commands/wire';
import { transferDraftSchema } from '../../domain/records/transfer-drafts';
import { withCrossTabLock } from '../../platform/locks';
import { posDatabase } from '../../store/database';
import { beginSnapshotStaging, stageSnapshotPage } from '../../store/snapshot-staging';
import {
  signInOnDevice,
  storedMutation,
  testId,
  testNow,
  testSession,
  testStore,
} from '../../store/test-device';
import { claimLocalDataAtBoot } from '../account/data-ownership';
import { writeTurnLockName } from '../queue/lock-names';
import { pendingChangesOf } from '../queue/mutation-store';
import { NotSignedInError, readSyncState, updateSyncState } from '../queue/sync-state';
import { RequiredAppUpdateError } from '../server/required-update';
import { pullPage, pullsIn, refusal, serve, upsert } from '../test-server';
import { pullChanges } from './pull';

const binding = { businessGeneration: testId(100), databaseEpoch: testId(101) };
const firstSnapshotRequest = { cursor: 0, snapshot: true, snapshotProtocol: 3 };
const secondStore = testStore({ id: testId(20), name: 'Гамма' });

beforeEach(async () => {
  await signInOnDevice();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

async function storeNames(): Promise<string[]> {
  return (await posDatabase.stores.toArray()).map(({ name }) => name).sort();
}

test('an incremental pull goes on from the stored cursor, page by page', async () => {
  const pages = [
    pullPage({
      changes: [upsert('stores', secondStore)],
      latestCursor: 6,
      hasMore: true,
      serverTime: testNow,
    }),
    pullPage({ changes: [], latestCursor: 7, serverTime: testNow + 1 }),
  ];
  const sent = serve({ pull: () => pages.shift() ?? refusal(500) });
  await pullChanges();
  expect(sent.map(({ body }) => body)).toEqual([{ cursor: 5 }, { cursor: 6 }]);
  expect(sent[0]?.headers.get('X-Quillet-Cache-Shape')).toBe('7');
  expect(await storeNames()).toEqual(['Бета', 'Гамма']);
  expect(await readSyncState()).toMatchObject({
    lastCursor: 7,
    status: 'idle',
    trustedServerTime: testNow + 1,
  });
});

test.each([false, true])(
  'a row that this build cannot read keeps no other from coming, and is known to be missing (full pull: %s)',
  async (forceFullRefresh) => {
    const afterAllDates = { ...testStore({ id: testId(31) }), updatedAt: 8_640_000_000_000_001 };
    const unreadable = [upsert('customers', { id: testId(30) }), upsert('stores', afterAllDates)];
    const changes = [upsert('stores', testStore()), ...unreadable, upsert('stores', secondStore)];
    serve({ pull: () => pullPage({ changes }) });
    await pullChanges({ forceFullRefresh });
    expect(await storeNames()).toEqual(['Бета', 'Гамма']);
    expect((await readSyncState())?.unreadRowsBuild).toEqual(expect.any(String));
  },
);

test.each([{ table: 'priceLists' }, { operation: 'merge' }])(
  'a change of a kind that only a later build knows (%o) keeps no other from coming',
  async (kind) => {
    const changes = [{ ...upsert('stores', testStore()), ...kind }, upsert('stores', secondStore)];
    serve({ pull: () => Response.json({ ...pullPage(), changes }) });
    await pullChanges();
    expect(await storeNames()).toEqual(['Бета', 'Гамма']);
    expect((await readSyncState())?.unreadRowsBuild).toEqual(expect.any(String));
    await pullChanges({ forceFullRefresh: true });
    expect(await storeNames()).toEqual(['Гамма']);
  },
);

test.each<[string, Partial<PullResponse> | Response, string]>([
  ['whose cursor goes back', { latestCursor: 4 }, 'некорректный курсор'],
  ['that stands still with more to come', { latestCursor: 5, hasMore: true }, 'некорректный курсор'],
  ['of a snapshot', { snapshotPhase: 'tables' }, 'некорректную фазу'],
  ['of an older shape', { cacheShapeVersion: 6 }, 'Сервер ещё обновляется.'],
  ['without content', Response.json(null), 'пустой успешный ответ'],
  ['that fails for now', refusal(503), 'Не удалось получить обновления с сервера.'],
])('an incremental page %s changes nothing', async (_, page, message) => {
  const changes = [upsert('stores', secondStore)];
  const sent = serve({ pull: () => (page instanceof Response ? page : pullPage({ changes, ...page })) });
  await expect(pullChanges()).rejects.toThrow(message);
  expect(sent).toHaveLength(1);
  expect(await storeNames()).toEqual(['Бета']);
  expect(await readSyncState()).toMatchObject({
    lastCursor: 5,
    status: 'offline',
    errorMessage: expect.stringContaining(message),
  });
});

test.each([
  ['a cart as it was sent leaves what was added since', 'draft', 5, 'here'],
  ['a cart that was changed elsewhere since comes in its place', 'draft', 15, 'sent'],
  ['a cart that was sold elsewhere is closed', 'finalized', 5, 'sent'],
] as const)('%s', async (_, status, updatedAt, expected) => {
  const cart = sampleFinalizedDraft({ status: 'draft', note: 'here', updatedAt: 10 });
  await posDatabase.saleDrafts.put(cart);
  const sent = { ...cart, status, updatedAt, note: 'sent' };
  serve({ pull: () => pullPage({ changes: [upsert('saleDrafts', sent)] }) });
  await pullChanges();
  expect(await posDatabase.saleDrafts.toArray()).toEqual([expected === 'sent' ? sent : cart]);
});

/** A sale's movement, shown from the queue until the server's own rows are here. */
async function sendSale(fields: Partial<SyncMutation>): Promise<void> {
  const mutation = storedMutation({}, { id: testId(10), ...fields });
  await posDatabase.syncMutations.put(mutation);
  await posDatabase.localPendingChanges.put({
    id: `${mutation.id}:0`,
    mutationId: mutation.id,
    table: 'saleLines',
    recordId: line.id,
    operation: 'upsert',
    payload: line,
    changeIndex: 0,
    createdAt: testNow,
  });
}

const line = sampleSaleLine();
const arrivedStock = sampleMovement({ id: testId(91) });

/** What is seen at each moment: as pending, and as the server's own. */
async function watchSale(work: () => Promise<void>): Promise<string[]> {
  const seen = new Set<string>();
  const subscription = liveQuery(async () => {
    const { localPendingChanges, stockMovements } = posDatabase;
    return posDatabase.transaction('r', localPendingChanges, stockMovements, async () =>
      [await localPendingChanges.count(), await stockMovements.count()].join(),
    );
  }).subscribe((counts) => seen.add(counts));
  await expect.poll(() => seen.size).toBe(1);
  await work();
  await expect.poll(() => [...seen]).toContain('0,1');
  subscription.unsubscribe();
  return [...seen];
}

test.each<[string, Partial<SyncMutation>, boolean]>([
  ['the server has accepted', { status: 'acked_needs_pull', answeredCursor: 7 }, false],
  ['an older version of the app has sent', { status: 'acked_needs_pull' }, false],
  ['the server has accepted, seen in a snapshot', { status: 'acked_needs_pull' }, true],
  ['got no answer', { status: 'retryable', lastAttemptAt: testNow }, false],
  ['got no answer, seen in a snapshot', { status: 'retryable', lastAttemptAt: testNow }, true],
  [
    'got no answer before the session was lost',
    { status: 'queued', lastAttemptAt: testNow, nextRetryAt: testNow },
    true,
  ],
])('a sale that %s never counts twice', async (_, fields, forceFullRefresh) => {
  await sendSale(fields);
  const rows = [upsert('stockMovements', arrivedStock), upsert('saleLines', line)];
  const pages = forceFullRefresh
    ? [pullPage({ changes: [upsert('stores', testStore()), ...rows] })]
    : [
        pullPage({ changes: rows, latestCursor: 6, hasMore: true }),
        pullPage({ changes: [], latestCursor: 7, hasMore: true }),
        pullPage({ changes: [], latestCursor: 8 }),
      ];
  serve({ pull: () => pages.shift() ?? refusal(500) });
  expect(await watchSale(() => pullChanges({ forceFullRefresh }))).toEqual(['1,0', '0,1']);
  expect(await posDatabase.syncMutations.get(testId(10))).toMatchObject({ status: 'confirmed' });
});

test('goods that a seller has carried over never count twice, although the server books them itself', async () => {
  const names = { id: testId(92), title: 'Утро', note: null };
  const list = transferDraftSchema.parse({
    ...names,
    status: 'draft',
    lines: [],
    createdAt: 1,
    updatedAt: 1,
  });
  const renamed = { ...list, title: 'Вечер' };
  const done = { ...list, status: 'completed', completedTransferGroupId: testId(93) } as const;
  const command = { type: 'transferDraft.execute', payload: { draft: done, stockMovements: [] } };
  const sent = storedMutation(command, { id: testId(10), status: 'retryable', lastAttemptAt: testNow });
  const expected = upsert('stockMovements', sampleMovement({ id: testId(94) }));
  await posDatabase.transferDrafts.put(list);
  await posDatabase.syncMutations.put(sent);
  await posDatabase.localPendingChanges.bulkPut(pendingChangesOf(sent, [expected]));
  const pages = [
    pullPage({ changes: [upsert('transferDrafts', renamed)], latestCursor: 6 }),
    pullPage({ changes: [upsert('transferDrafts', done), upsert('stockMovements', arrivedStock)] }),
  ];
  serve({ pull: () => pages.shift() ?? refusal(500) });
  expect(await watchSale(() => pullChanges().then(() => pullChanges()))).toEqual(['2,0', '0,1']);
});

test('a sale without an answer stays in view while a broken pull has brought only a part of it', async () => {
  await sendSale({ status: 'retryable', lastAttemptAt: testNow });
  const begun = pullPage({ changes: [upsert('saleLines', line)], latestCursor: 6, hasMore: true });
  const pages = [
    begun,
    refusal(503),
    begun,
    pullPage({ changes: [upsert('stockMovements', arrivedStock)], latestCursor: 7, hasMore: true }),
    refusal(503),
  ];
  serve({ pull: () => pages.shift() ?? refusal(500) });
  const countRows = () =>
    Promise.all([posDatabase.localPendingChanges.count(), posDatabase.stockMovements.count()]);
  await expect(pullChanges()).rejects.toThrow();
  expect(await countRows()).toEqual([1, 0]);
  await expect(pullChanges()).rejects.toThrow();
  expect(await countRows()).toEqual([0, 1]);
});

test('whoever sells waits for a part of a long pull only, and a broken one goes on where it was', async () => {
  const changes = Array.from({ length: 3_000 }, (_, index) =>
    upsert('stockMovements', sampleMovement({ id: testId(1_000 + index) })),
  );
  const pages = [pullPage({ changes, latestCursor: 3_005, hasMore: true }), refusal(503), pullPage()];
  const sent = serve({ pull: () => pages.shift() ?? refusal(500) });
  let isOver = false;
  const pulled = expect(pullChanges())
    .rejects.toThrow('Не удалось получить обновления')
    .finally(() => {
      isOver = true;
    });
  const rowsAtEachTurn = new Set<number>();
  while (!isOver) {
    await withCrossTabLock(writeTurnLockName, async () => {
      rowsAtEachTurn.add(await posDatabase.stockMovements.count());
    });
  }
  await pulled;
  const counts = [0, ...rowsAtEachTurn, changes.length];
  const written = counts.slice(1).map((count, index) => count - (counts[index] ?? 0));
  expect(Math.max(...written)).toBeLessThanOrEqual(500);

  await pullChanges().catch(() => undefined);
  expect(sent.map(({ body }) => body)).toEqual([{ cursor: 5 }, { cursor: 3_005 }, { cursor: 3_005 }]);
});

const queued = { status: 'queued' };
const stopped = { status: 'conflict', lastErrorCode: 'sync-generation-changed' };

test.each<[string, Response | Partial<PullResponse>, object]>([
  ['its cursor is unknown', refusal(409, 'sync-cursor-ahead'), queued],
  [
    'a page is too large to be read',
    new Response('{}', { headers: { 'Content-Length': '16777217' } }),
    queued,
  ],
  ['the database was restored', refusal(409, 'sync-database-epoch-changed'), queued],
  ['the database was restored, as a page shows', { ...binding, databaseEpoch: testId(102) }, queued],
  ['the scope has changed', refusal(409, 'sync-scope-changed'), queued],
  ['the data were replaced', refusal(409, 'sync-generation-changed'), stopped],
  ['the data were replaced, as a page shows', { ...binding, businessGeneration: testId(102) }, stopped],
  [
    'its store is closed',
    { ...binding, changes: [upsert('stores', testStore({ status: 'inactive' }))] },
    queued,
  ],
])('a device takes a new snapshot when %s', async (_, answer, outcome) => {
  await updateSyncState(binding);
  await posDatabase.syncMutations.bulkPut([
    storedMutation({}, { id: testId(10) }),
    storedMutation({}, { id: testId(11), status: 'acked_needs_pull' }),
  ]);
  const sent = serve({
    pull: ({ body }) => {
      if (body && 'snapshot' in (body as object)) return pullPage(binding);
      return answer instanceof Response ? answer : pullPage(answer);
    },
  });
  await pullChanges();
  expect(sent.map(({ body }) => body)).toEqual([{ cursor: 5 }, firstSnapshotRequest]);
  expect(await posDatabase.syncMutations.get(testId(10))).toMatchObject(outcome);
  expect(await posDatabase.syncMutations.get(testId(11))).toMatchObject({ status: 'confirmed' });
  expect(await readSyncState()).toMatchObject({ lastCursor: 9, status: 'idle', ...binding });
  expect(await posDatabase.localDataOwners.get('owner')).toMatchObject({ snapshotCursor: 9 });
});

const tables = { ...binding, snapshotPhase: 'tables' } as const;
const firstTables = pullPage({
  ...tables,
  changes: [upsert('stores', testStore({ name: 'Альфа' }))],
  hasMore: true,
  snapshotContinuation: 'v1.a.b.c',
});
const lastTables = pullPage({ ...tables, changes: [upsert('stores', secondStore)] });

test('an interrupted snapshot goes on where it stopped, and shows nothing before it is whole', async () => {
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout'], now: testNow });
  let isReachable = false;
  const triedAt: number[] = [];
  const sent = serve({
    pull: ({ body }) => {
      if (!('snapshotContinuation' in (body as object))) return firstTables;
      triedAt.push((Date.now() - testNow) / 1000);
      return isReachable ? lastTables : refusal(503);
    },
  });
  const interrupted = expect(pullChanges({ forceFullRefresh: true })).rejects.toThrow('будет продолжен');
  await passTimeUntil(interrupted);
  expect(triedAt.map((seconds) => seconds - (triedAt[0] ?? 0))).toEqual([0, 5, 15, 35, 75, 155]);
  expect(await storeNames()).toEqual(['Бета']);

  isReachable = true;
  sent.length = 0;
  await pullChanges({ forceFullRefresh: true });
  expect(sent.map(({ body }) => body)).toEqual([
    { ...firstSnapshotRequest, snapshotContinuation: 'v1.a.b.c' },
  ]);
  expect(await storeNames()).toEqual(['Альфа', 'Гамма']);
});

/** The app was closed after this page. */
async function leaveStaged(response: PullResponse): Promise<void> {
  const noCheck = async () => undefined;
  const { snapshotId } = await beginSnapshotStaging(testSession(), noCheck);
  await stageSnapshotPage({
    snapshotId,
    session: testSession(),
    expectedContinuation: null,
    response,
    assertSessionIdentity: noCheck,
  });
}

test.each([
  ['goes on for its own member', testSession(), { snapshotContinuation: 'v1.a.b.c' }],
  ['is not shown to a colleague', testSession({ id: testId(40), membershipId: testId(41) }), {}],
])('a first download that ended with the app %s', async (_, session, continuation) => {
  await Promise.all([posDatabase.stores.clear(), posDatabase.localDataOwners.clear()]);
  await leaveStaged(firstTables);
  await posDatabase.authSession.put(session);

  expect(await claimLocalDataAtBoot(session)).toBe(false);
  const isKept = 'snapshotContinuation' in continuation;
  expect(await posDatabase.syncSnapshotStageRecords.count()).toBe(isKept ? 1 : 0);
  const sent = serve({
    pull: ({ body }) => ('snapshotContinuation' in (body as object) ? lastTables : firstTables),
  });
  await pullChanges({ forceFullRefresh: true });
  expect(sent[0]?.body).toEqual({ ...firstSnapshotRequest, ...continuation });
  expect(await storeNames()).toEqual(['Альфа', 'Гамма']);
});

test('a snapshot that was whole when the app was closed does not take back what has come since', async () => {
  await leaveStaged({ ...lastTables, latestCursor: 4 });
  const sent = serve();
  await pullChanges({ forceFullRefresh: true });
  expect(sent.map(({ body }) => body)).toEqual([firstSnapshotRequest]);
  expect(await storeNames()).toEqual(['Бета']);
});

/** Time passes only while the pull waits for it, so that a slow database changes no delay. */
async function passTimeUntil(end: Promise<void>): Promise<void> {
  let isOver = false;
  void end.finally(() => {
    isOver = true;
  });
  while (!isOver) {
    await new Promise((resolve) => requestAnimationFrame(resolve));
    if (vi.getTimerCount() > 0) await vi.advanceTimersByTimeAsync(1000);
  }
  await end;
}

test.each([
  ['refuses its continuation', 400, undefined],
  ['has lost it', 409, 'sync-snapshot-invalid'],
])('a snapshot begins again once when the server %s', async (_, status, code) => {
  const pull = vi.fn(({ body }) => ('snapshotContinuation' in body ? refusal(status, code) : firstTables));
  const sent = serve({ pull });
  await expect(pullChanges({ forceFullRefresh: true })).rejects.toThrow('Не удалось получить обновления');
  expect(sent).toHaveLength(4);
  expect(await storeNames()).toEqual(['Бета']);
  expect(await posDatabase.syncSnapshotStageRecords.count()).toBe(0);
});

test.each<[string, (request: { method: string; body: unknown }) => Response | null, unknown[]]>([
  [
    'takes only GET',
    ({ method }) => (method === 'POST' ? refusal(405) : null),
    [firstSnapshotRequest, undefined],
  ],
  [
    'speaks the older protocol',
    ({ body }) => ((body as { snapshotProtocol: number }).snapshotProtocol === 3 ? refusal(400) : null),
    [firstSnapshotRequest, { ...firstSnapshotRequest, snapshotProtocol: 2 }],
  ],
  [
    'sends too much at once',
    ({ body }) =>
      'snapshot' in (body as object)
        ? new Response('{}', { headers: { 'Content-Length': '16777217' } })
        : null,
    [firstSnapshotRequest, { cursor: 0 }],
  ],
])('a snapshot comes from a server that %s', async (_, refuse, bodies) => {
  const sent = serve({ pull: (request) => refuse(request) ?? pullPage() });
  await pullChanges({ forceFullRefresh: true });
  expect(sent.map(({ body }) => body)).toEqual(bodies);
  expect(await readSyncState()).toMatchObject({ lastCursor: 9, status: 'idle' });
});

test('whoever has data does not wait for a connection to load them anew: his sales wait behind it', async () => {
  const sent = serve({
    pull: () => {
      throw new TypeError('Failed to fetch');
    },
  });
  await expect(pullChanges({ forceFullRefresh: true })).rejects.toThrow('Временная ошибка загрузки снимка');
  expect(sent).toHaveLength(1);
});

test('a full pull by an app that is too old fails at once', async () => {
  const record = { versionCode: 9, minSupportedAppVersionCode: 8 };
  const sent = serve({ pull: () => Response.json(record, { status: 426 }) });
  await expect(pullChanges({ forceFullRefresh: true })).rejects.toThrow(RequiredAppUpdateError);
  expect(sent).toHaveLength(1);
});

test('a full pull with a refused session fails at once', async () => {
  await posDatabase.authSession.put({ ...testSession(), refreshToken: null });
  const sent = serve({ pull: () => refusal(401, 'auth-session-invalid') });
  await expect(pullChanges({ forceFullRefresh: true })).rejects.toThrow(NotSignedInError);
  expect(pullsIn(sent)).toHaveLength(1);
  expect(await readSyncState()).toMatchObject({ status: 'error', lastCursor: 0 });
});

test('a pull after a reset whose snapshot did not get through loads the snapshot', async () => {
  await posDatabase.localDataOwners.clear();
  await updateSyncState({ lastCursor: 0 });
  const sent = serve();
  await pullChanges();
  expect(sent.map(({ body }) => body)).toEqual([firstSnapshotRequest]);
  expect(await posDatabase.localDataOwners.count()).toBe(1);
});
