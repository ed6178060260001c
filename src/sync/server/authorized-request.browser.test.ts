import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import type { AuthSession } from '../../domain/records/session';
import { buildSettings } from '../../platform/build-settings';
import { startFakeNativeShell } from '../../platform/fake-native-shell';
import { posDatabase } from '../../store/database';
import {
  signInOnDevice,
  storedMutation,
  testBusinessId,
  testDeviceId,
  testId,
  testNow,
  testSession,
  testStoreId,
} from '../../store/test-device';
import { loadAuthSession, NotSignedInError, SessionChangedError, updateSyncState } from '../queue/sync-state';
import { answerRequests, type SentRequest } from '../test-network';
import { authorizedApiFetch, authorizedRequest } from './authorized-request';
import { RequiredAppUpdateError } from './required-update';

const path = '/api/business/users';
const renewed: AuthSession = {
  ...testSession(),
  token: 'renewed',
  refreshToken: 'next',
  issuedAt: testNow + 1,
};

const sessionInvalid = () => Response.json({ code: 'auth-session-invalid' }, { status: 401 });
const updateRequired = () =>
  Response.json({ versionCode: 9, minSupportedAppVersionCode: 8, message: 'Обновите.' }, { status: 426 });

/** Takes only the renewed token. */
function serverWithExpiredSession(
  refresh: () => Response | Promise<Response> = () => Response.json(renewed),
) {
  return answerRequests((request) => {
    if (request.path === '/api/auth/refresh') return refresh();
    const isRenewed = request.headers.get('Authorization') === 'Bearer renewed';
    return isRenewed ? Response.json('готово') : sessionInvalid();
  });
}

function refreshesIn(sent: SentRequest[]): SentRequest[] {
  return sent.filter((request) => request.path === '/api/auth/refresh');
}

beforeEach(async () => {
  await signInOnDevice();
});
afterEach(() => vi.restoreAllMocks());

test('requests that are refused together share one refresh and are all repeated', async () => {
  const sent = serverWithExpiredSession();
  const answers = await Promise.all([1, 2, 3].map(() => authorizedRequest(path)));
  expect(answers.map(({ status }) => status)).toEqual([200, 200, 200]);
  expect(refreshesIn(sent)).toHaveLength(1);
  expect(refreshesIn(sent)[0]?.headers.has('Authorization')).toBe(false);
  expect(await loadAuthSession()).toEqual(renewed);
});

test('a build number that cannot be read holds no request back', async () => {
  const shell = startFakeNativeShell({ App: { getInfo: () => Promise.reject(new Error('bridge closed')) } });
  onTestFinished(shell.leave);
  const sent = answerRequests(() => Response.json('готово'));
  expect((await authorizedRequest(path)).status).toBe(200);
  expect(sent.map(({ headers }) => headers.has('X-App-Version-Code'))).toEqual([false]);
});

test('two windows that are refused at once refresh once between them', async () => {
  const sent = serverWithExpiredSession(async () => {
    await new Promise((resolve) => setTimeout(resolve, 50));
    return Response.json(renewed);
  });
  const secondWindow = await openSecondWindow();
  const answers = await Promise.all([authorizedRequest(path), secondWindow.authorizedRequest(path)]);
  expect(answers.map(({ status }) => status)).toEqual([200, 200]);
  expect(sent.filter((request) => request.path === path)).toHaveLength(4);
  expect(refreshesIn(sent)).toHaveLength(1);
});

/** A frame has its own modules, and shares the database and the locks, as a second window does. */
async function openSecondWindow() {
  const frame = document.createElement('iframe');
  document.body.append(frame);
  onTestFinished(() => frame.remove());
  const realm = frame.contentWindow as Window & typeof globalThis;
  realm.fetch = (address, description) => fetch(address, description);
  const settings: typeof import('../../platform/build-settings') = await realm.eval(
    'import("/src/platform/build-settings.ts")',
  );
  Object.defineProperty(settings.buildSettings, 'apiBaseUrl', { value: buildSettings.apiBaseUrl });
  const requests: typeof import('./authorized-request') = await realm.eval(
    'import("/src/sync/server/authorized-request.ts")',
  );
  return requests;
}

test('a refresh whose answer got lost is repeated as the same one', async () => {
  let answerArrives = false;
  const sent = serverWithExpiredSession(() => {
    if (!answerArrives) throw new TypeError('Failed to fetch');
    return Response.json(renewed);
  });
  await expect(authorizedRequest(path)).rejects.toThrow('Failed to fetch');
  expect(await loadAuthSession()).toMatchObject({ token: 'token' });

  answerArrives = true;
  expect((await authorizedRequest(path)).status).toBe(200);
  const [lost, repeated] = refreshesIn(sent).map(({ body }) => body);
  expect(lost).toEqual({ refreshToken: 'refresh', rotationRequestId: expect.any(String) });
  expect(repeated).toEqual(lost);
  expect(await loadAuthSession()).toEqual(renewed);
});

test.each([
  ['without the code', '{"code":"forbidden"}'],
  ['that is no JSON', '<html>'],
  ['of more than 64 KiB', JSON.stringify({ code: 'auth-session-invalid', message: 'x'.repeat(65_536) })],
])('a 401 answer %s goes to the caller unread', async (_, body) => {
  const sent = answerRequests(() => new Response(body, { status: 401 }));
  const response = await authorizedRequest(path);
  expect(await response.text()).toBe(body);
  expect(sent).toHaveLength(1);
  expect(await loadAuthSession()).toEqual(testSession());
});

test.each([
  ['the request', () => answerRequests(updateRequired)],
  ['the refresh', () => serverWithExpiredSession(updateRequired)],
])('a server that is too new for %s asks for an update and ends no session', async (_, answer) => {
  answer();
  await expect(authorizedRequest(path)).rejects.toThrow(RequiredAppUpdateError);
  expect(await loadAuthSession()).toMatchObject({ token: 'token' });
});

test.each([
  ['a failure', () => Response.json({ message: 'Перегрузка.' }, { status: 503 }), 'Перегрузка.'],
  ['a failure without words', () => new Response(null, { status: 500 }), 'Не удалось обновить сессию.'],
  [
    "another user's session",
    () => Response.json({ ...renewed, user: { ...renewed.user, id: testId(99) } }),
    'Сервер вернул сессию для другого пользователя или бизнеса.',
  ],
])('a refresh answered with %s keeps the session', async (_, refresh, message) => {
  serverWithExpiredSession(refresh);
  await expect(authorizedRequest(path)).rejects.toThrow(message);
  expect(await loadAuthSession()).toMatchObject({ token: 'token', refreshToken: 'refresh' });
});

test.each([
  ['another account has signed in', () => posDatabase.authSession.put(testSession({ id: testId(99) }))],
  ['someone has signed out', () => posDatabase.authSession.clear()],
])('an answer is of no use when %s meanwhile', async (_, change) => {
  answerRequests(async () => {
    await change();
    return Response.json('готово');
  });
  await expect(authorizedRequest(path)).rejects.toThrow(SessionChangedError);
  expect(await posDatabase.stores.count()).toBe(1);
});

const refused = () => new Response(null, { status: 401 });

test.each([
  ['cannot be renewed', { refreshToken: null }, refused],
  ['is not renewed by the server', {}, refused],
  [
    'comes back with another role',
    {},
    () => Response.json({ ...renewed, user: { ...renewed.user, role: 'seller' } }),
  ],
])('a session that %s ends, and what was not sent waits for the account', async (_, fields, refresh) => {
  serverWithExpiredSession(refresh);
  await posDatabase.authSession.put({ ...testSession(), ...fields });
  const mutations = [
    storedMutation({}, { id: testId(10), status: 'queued' }),
    storedMutation({}, { id: testId(11), status: 'pushing' }),
    storedMutation({}, { id: testId(12), status: 'rejected' }),
    storedMutation({}, { id: testId(13), status: 'queued', restoreReplayRequired: true }),
  ];
  await posDatabase.syncMutations.bulkPut(mutations);
  await posDatabase.localPendingChanges.bulkPut(
    mutations.map(({ id }) => ({
      id: `${id}:0`,
      mutationId: id,
      table: 'expenses' as const,
      recordId: testId(90),
      operation: 'delete' as const,
      payload: null,
      changeIndex: 0,
      createdAt: testNow,
    })),
  );

  const message = 'Сессия истекла. Войдите снова, чтобы продолжить синхронизацию.';
  await expect(authorizedRequest(path)).rejects.toThrow(new NotSignedInError(message));
  expect(await loadAuthSession()).toBeNull();
  expect(await posDatabase.stores.count()).toBe(0);
  expect(await posDatabase.localDataOwners.count()).toBe(0);
  expect((await posDatabase.syncMutations.toArray()).map(({ status }) => status)).toEqual([
    'auth_blocked',
    'auth_blocked',
    'rejected',
    'queued',
  ]);
  expect(await posDatabase.localPendingChanges.toCollection().primaryKeys()).toEqual([
    `${testId(10)}:0`,
    `${testId(11)}:0`,
    `${testId(12)}:0`,
    `${testId(13)}:0`,
  ]);
  expect(await posDatabase.syncState.get('sync')).toMatchObject({
    deviceId: testDeviceId,
    lastCursor: 0,
    status: 'error',
    errorMessage: message,
  });
});

test('the server learns for which data and which store the device speaks', async () => {
  const sent = answerRequests(() => Response.json('готово'));
  const member = { businessId: testBusinessId, membershipId: testId(5) };
  const context = {
    id: `${testBusinessId}:${testId(5)}:${testDeviceId}`,
    ...member,
    userId: testId(4),
    deviceId: testDeviceId,
    source: 'owner-selected' as const,
    updatedAt: testNow,
  };
  await updateSyncState({ businessGeneration: testId(70) });
  await posDatabase.localCurrentStoreContexts.put({ ...context, storeId: null, scopeEpoch: 0 });
  await authorizedRequest(path, { headers: { 'X-Quillet-Cache-Shape': '7' } });
  await updateSyncState({ databaseEpoch: testId(71) });
  await posDatabase.localCurrentStoreContexts.put({ ...context, storeId: testStoreId, scopeEpoch: null });
  await authorizedRequest(path, { method: 'POST', body: '{}' });

  const [first, second] = sent.map(({ headers }) => Object.fromEntries(headers));
  const always = {
    authorization: 'Bearer token',
    'x-quillet-business-id': testBusinessId,
    'x-quillet-membership-id': testId(5),
  };
  expect(first).toEqual({ ...always, 'x-quillet-cache-shape': '7', 'x-quillet-scope-epoch': '0' });
  expect(second).toEqual({
    ...always,
    'content-type': 'application/json',
    'x-quillet-business-generation': testId(70),
    'x-quillet-database-epoch': testId(71),
    'x-quillet-current-store-id': testStoreId,
  });
});

test('a token never leaves for a path outside the API', async () => {
  const sent = answerRequests(() => Response.json('готово'));
  await expect(authorizedApiFetch('.evil.test/')).rejects.toThrow(
    'Authorized API paths must start with /api/.',
  );
  expect(sent).toEqual([]);
});
