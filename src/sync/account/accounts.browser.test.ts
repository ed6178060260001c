import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { sampleMovement } from '../../domain/commands/sample-records';
import type { SyncMutation } from '../../domain/commands/sync-records';
import { openCartPrefix, persistentStore, unfinishedWorkPrefix } from '../../platform/key-value-store';
import { posDatabase } from '../../store/database';
import { journalTable } from '../../store/row-journal';
import { loadLocalProducts } from '../../store/table-readers';
import {
  clearDevice,
  signInOnDevice,
  storedMutation,
  testBusinessId,
  testDeviceId,
  testId,
  testNow,
  testSession,
  testStore,
  testStoreId,
} from '../../store/test-device';
import { returnToForm } from '../../ui/use-unsaved-form';
import { runSync } from '../exchange/run-sync';
import { loadAuthSession, NotSignedInError, SessionChangedError } from '../queue/sync-state';
import {
  AuthResponseError,
  classifyAuthFailure,
  LogoutBlockedByPendingMutationsError,
} from '../server/account-failures';
import { authorizedRequest } from '../server/authorized-request';
import { lastUserIdStorageKey, rememberLastAccount } from '../server/remembered-account';
import { answerRequests } from '../test-network';
import { changeAccountPassword, loginWithPassword, logoutAndClearLocalData } from './accounts';
import { claimLocalDataAtBoot } from './data-ownership';
import { loadHeldWork } from './held-work';
import { PhoneDemoBlockedError, startPhoneDemo, wipeLocalBusinessData } from './phone-demo';

const colleague = testSession({
  id: testId(40),
  membershipId: testId(41),
  username: 'akmal',
  role: 'seller',
});
const productId = testId(20);

const refuse = (status: number, body: object = {}) => Response.json(body, { status });
const snapshot = {
  changes: [
    {
      version: 9,
      table: 'stores',
      recordId: testStoreId,
      operation: 'upsert',
      payload: testStore(),
      changedAt: testNow,
    },
  ],
  latestCursor: 9,
  hasMore: false,
  cacheShapeVersion: 7,
};

/** Signs in whoever asks, holds one store and has no time for commands; a test replaces the answers that matter to it. */
function serveBusiness(answers: Record<string, () => Response | Promise<Response>> = {}) {
  const all: typeof answers = {
    '/api/auth/login': () => Response.json(testSession()),
    '/api/auth/logout': () => new Response(null, { status: 204 }),
    '/api/sync/pull': () => Response.json(snapshot),
    '/api/sync/push': () => Response.json({ results: [], latestCursor: 9 }),
    '/api/business/staff-profiles': () => Response.json({ businessId: testBusinessId, profiles: [] }),
    ...answers,
  };
  return answerRequests(({ path }) => all[path]?.() ?? refuse(404));
}

const login = () => loginWithPassword('dilnoza@example.com', 'тайна');

async function loseSession(): Promise<void> {
  answerRequests(() => refuse(401, { code: 'auth-session-invalid' }));
  await expect(authorizedRequest('/api/business/users')).rejects.toThrow(NotSignedInError);
}

function productChange(fields: Partial<SyncMutation> = {}): SyncMutation {
  const product = {
    id: productId,
    modelName: 'Пальто',
    searchText: 'пальто',
    category: null,
    notes: null,
    createdAt: testNow,
    updatedAt: testNow,
  };
  return storedMutation({ type: 'product.upsert', payload: { product } }, { id: testId(10), ...fields });
}

async function storeOpenCart(): Promise<void> {
  await posDatabase.saleDrafts.put({
    id: testId(60),
    storeId: testStoreId,
    correctionSourceSaleId: null,
    status: 'draft',
    saleType: 'wholesale',
    customerId: null,
    dayKey: '2026-12-22',
    note: null,
    subtotal: 150_000,
    total: 150_000,
    paidTotal: 0,
    debtRemaining: 150_000,
    lines: [],
    createdAt: testNow,
    updatedAt: testNow,
  });
}

beforeEach(async () => {
  await signInOnDevice();
  rememberLastAccount(testSession());
});
afterEach(() => {
  vi.restoreAllMocks();
  localStorage.clear();
});

test('the first sign-in on a device loads the data of the business', async () => {
  await clearDevice();
  localStorage.clear();
  const sent = serveBusiness();
  await login();
  expect(sent[0]).toMatchObject({ body: { email: 'dilnoza@example.com', password: 'тайна' } });
  expect(await loadAuthSession()).toEqual(testSession());
  expect(await posDatabase.stores.count()).toBe(1);
  expect(await posDatabase.localDataOwners.get('owner')).toMatchObject({ userId: testId(4) });
  expect(persistentStore.read(lastUserIdStorageKey)).toBe(testId(4));
});

const begunExpense = `${unfinishedWorkPrefix}expense`;
const begunNote = `${openCartPrefix}note`;

test('what a seller had entered before his session ended is there when he signs in again', async () => {
  await storeOpenCart();
  persistentStore.write(begunExpense, '25 000');
  await posDatabase.syncMutations.put(productChange());
  await loseSession();
  expect(await loadLocalProducts()).toEqual([]);

  serveBusiness();
  await login();
  expect(persistentStore.read(begunExpense)).toBe('25 000');
  expect(await posDatabase.saleDrafts.toArray()).toMatchObject([{ total: 150_000 }]);
  expect(await posDatabase.syncMutations.toArray()).toMatchObject([{ status: 'retryable' }]);
  expect(await loadLocalProducts()).toMatchObject([{ modelName: 'Пальто' }]);
});

test('what he saw as an owner is not there for him as a seller, but all that he had entered', async () => {
  serveBusiness();
  await runSync();
  await storeOpenCart();
  await posDatabase.syncMutations.put(productChange());
  // The app was closed before the lost session had cleared the device.
  await posDatabase.authSession.clear();

  serveBusiness({
    '/api/auth/login': () => Response.json(testSession({ role: 'seller' })),
    '/api/sync/pull': () => Response.json({ ...snapshot, changes: [] }),
  });
  await login();
  expect(await posDatabase.stores.count()).toBe(0);
  expect(await posDatabase.saleDrafts.count()).toBe(1);
  expect(await posDatabase.syncMutations.toArray()).toMatchObject([{ status: 'retryable' }]);
});

test('a colleague who signs in after a lost session does not find the open carts', async () => {
  await storeOpenCart();
  persistentStore.write(begunExpense, '25 000');
  persistentStore.write(begunNote, 'Долг спросить');
  await loseSession();
  serveBusiness({ '/api/auth/login': () => Response.json(colleague) });
  await login();
  expect(await posDatabase.saleDrafts.count()).toBe(0);
  expect([begunExpense, begunNote].map(persistentStore.read)).toEqual([null, null]);

  await storeOpenCart();
  await loseSession();
  serveBusiness();
  await login();
  expect(await posDatabase.saleDrafts.count()).toBe(0);
});

test('carts of an account that the device does not remember are not taken for those of the last one', async () => {
  await signInOnDevice(colleague);
  await storeOpenCart();
  await loseSession();
  serveBusiness();
  await login();
  expect(await posDatabase.saleDrafts.count()).toBe(0);
});

test("nobody signs in over another account's unsent changes", async () => {
  await posDatabase.syncMutations.put(productChange());
  await storeOpenCart();
  await loseSession();
  serveBusiness({ '/api/auth/login': () => Response.json(colleague) });
  await expect(login()).rejects.toThrow(
    'На этом устройстве есть незавершенные изменения другой учетной записи.',
  );
  expect(await loadAuthSession()).toBeNull();
  expect(await posDatabase.syncMutations.toArray()).toMatchObject([{ status: 'auth_blocked' }]);
  expect(await posDatabase.saleDrafts.count()).toBe(1);
});

test('a server that restarts an account has its unsent changes dropped with the data', async () => {
  await posDatabase.syncMutations.bulkPut([
    productChange(),
    productChange({ id: testId(11), userId: testId(40), status: 'confirmed' }),
  ]);
  serveBusiness({
    '/api/auth/login': () => Response.json({ ...testSession(), discardLocalBusinessStateOnLogin: true }),
  });
  await storeOpenCart();
  await login();
  expect(await posDatabase.syncMutations.toCollection().primaryKeys()).toEqual([testId(11)]);
  expect(await posDatabase.saleDrafts.count()).toBe(0);
  expect(await loadAuthSession()).toEqual(testSession());
});

test('a failed first sync ends the sign-in only on a device without data', async () => {
  serveBusiness({ '/api/sync/pull': () => refuse(400) });
  await login();
  expect(await loadAuthSession()).toEqual(testSession());
  expect(await posDatabase.syncState.get('sync')).toMatchObject({ status: 'offline' });

  await clearDevice();
  await expect(login()).rejects.toThrow('Не удалось получить обновления с сервера');
  expect(await loadAuthSession()).toBeNull();
});

test('an account that must change its password loads nothing yet', async () => {
  await clearDevice();
  const newcomer = testSession({ passwordChangeRequired: true });
  const sent = serveBusiness({ '/api/auth/login': () => Response.json(newcomer) });
  expect(await login()).toEqual(newcomer);
  expect(sent).toHaveLength(1);
});

test('a refused login tells why and changes nothing', async () => {
  serveBusiness({ '/api/auth/login': () => refuse(429, { message: 'Подождите.', code: 'rate' }) });
  await expect(login()).rejects.toEqual(new AuthResponseError('Подождите.', 429, 'rate'));
  expect(await posDatabase.stores.count()).toBe(1);
});

test('of two windows that sign in at once the later one gives way', async () => {
  await clearDevice();
  const signInElsewhere = async () => {
    await posDatabase.authSession.put(colleague);
    return Response.json(testSession());
  };
  serveBusiness({ '/api/auth/login': signInElsewhere });
  await expect(login()).rejects.toThrow(SessionChangedError);
  expect(await loadAuthSession()).toEqual(colleague);
});

test('a sign-in that has loaded the data stands, whatever becomes of the first push', async () => {
  await posDatabase.syncMutations.put(productChange());
  await loseSession();
  serveBusiness({ '/api/sync/push': () => refuse(500) });
  await login();
  expect(await loadAuthSession()).toEqual(testSession());
  expect(await posDatabase.stores.count()).toBe(1);
  expect(await posDatabase.syncMutations.toArray()).toMatchObject([{ status: 'retryable' }]);
});

test.each([
  ['no answer came', () => Promise.reject(new TypeError('Failed to fetch'))],
  ['the server broke down', () => refuse(502)],
])('when %s, the next refusal of the old password says that the new one may hold', async (_, fail) => {
  const change = (answer: () => Response | Promise<Response>) => {
    serveBusiness({ '/api/auth/change-password': answer });
    return changeAccountPassword('старый', 'новый').then(
      () => 'changed',
      (error: unknown) => classifyAuthFailure(error, 'change-password'),
    );
  };
  const refused = () => refuse(401, { message: 'Пароль неверен.' });
  expect(await change(refused)).toBe('current-password-invalid');
  await change(fail);
  expect(await change(refused)).toBe('new-password-may-hold');
  expect(await change(refused)).toBe('new-password-may-hold');
  expect(await change(() => Response.json(testSession()))).toBe('changed');
  expect(await change(refused)).toBe('current-password-invalid');
});

test('a password that the server took counts as changed, though it refused what the browser repeated', async () => {
  const changed = { ...testSession(), token: 'changed' };
  const sent = answerRequests(({ body }) =>
    Object(body).currentPassword === 'новый' ? Response.json(changed) : refuse(401),
  );
  expect(await changeAccountPassword('старый', 'новый')).toEqual(changed);
  expect(sent).toHaveLength(2);
  expect(await loadAuthSession()).toEqual(changed);
});

test('whoever lost his session with the answer to his new password is reminded of it at the login', async () => {
  const ended = () => refuse(401, { code: 'auth-session-invalid' });
  serveBusiness({ '/api/auth/change-password': ended, '/api/auth/refresh': ended });
  await expect(changeAccountPassword('старый', 'новый')).rejects.toThrow(NotSignedInError);
  const refuseLogin = async () => {
    serveBusiness({ '/api/auth/login': () => refuse(401) });
    return login().catch((error: unknown) => classifyAuthFailure(error, 'login'));
  };
  expect(await refuseLogin()).toBe('old-credentials');
  serveBusiness();
  await login();
  await loseSession();
  expect(await refuseLogin()).toBe('invalid-credentials');
});

test('a password change renews an expired session on its way', async () => {
  const renewed = { ...testSession(), token: 'renewed' };
  const changed = { ...testSession(), token: 'changed' };
  const refusals = [refuse(401, { code: 'auth-session-invalid' })];
  serveBusiness({
    '/api/auth/refresh': () => Response.json(renewed),
    '/api/auth/change-password': () => refusals.pop() ?? Response.json(changed),
  });
  expect(await changeAccountPassword('старый', 'новый')).toEqual(changed);
  expect(await loadAuthSession()).toEqual(changed);
});

test.each([
  { answer: () => refuse(401, { code: 'wrong' }), message: 'Не удалось сменить пароль.' },
  { answer: () => Response.json(colleague), message: 'Сессия была изменена в другой вкладке.' },
])('a password change that fails with "$message" keeps the session', async ({ answer, message }) => {
  serveBusiness({ '/api/auth/change-password': answer });
  await expect(changeAccountPassword('старый', 'новый')).rejects.toThrow(message);
  expect(await loadAuthSession()).toEqual(testSession());
});

test('nobody leaves while his changes wait, and a refused sale counts', async () => {
  await posDatabase.syncMutations.put(productChange({ status: 'rejected' }));
  const sent = serveBusiness();
  await expect(logoutAndClearLocalData()).rejects.toThrow(LogoutBlockedByPendingMutationsError);
  expect(sent.map(({ path }) => path)).not.toContain('/api/auth/logout');
  expect(await loadAuthSession()).toEqual(testSession());
  expect(await posDatabase.syncMutations.count()).toBe(1);
});

test('whoever signs out while his last sale is on its way waits for it', async () => {
  await posDatabase.syncMutations.put(productChange());
  const answer = { commandId: testId(10), status: 'applied', errorCode: null, errorMessage: null };
  const slowAnswer = async () => {
    await new Promise((done) => setTimeout(done, 300));
    return Response.json({ results: [answer], latestCursor: 9 });
  };
  const sent = serveBusiness({ '/api/sync/push': slowAnswer });
  const running = runSync();
  await expect.poll(() => sent.map(({ path }) => path)).toContain('/api/sync/push');
  await logoutAndClearLocalData();
  await running;
  expect(await loadAuthSession()).toBeNull();
});

test('a sign-out leaves nothing behind but the id of the device', async () => {
  await posDatabase.syncMutations.put(productChange({ status: 'superseded' }));
  for (const quantityDelta of [1, 2]) await posDatabase.stockMovements.put(sampleMovement({ quantityDelta }));
  await storeOpenCart();
  serveBusiness({ '/api/auth/logout': () => refuse(500) });
  await expect(logoutAndClearLocalData()).rejects.toThrow('Не удалось завершить серверную сессию.');
  expect(await posDatabase.saleDrafts.count()).toBe(1);

  serveBusiness();
  await logoutAndClearLocalData();
  // The journal names changed rows, and no longer holds any of them.
  const noted = await posDatabase.table(journalTable).toArray();
  expect(noted.flatMap(({ before = {} }) => Object.keys(before))).toEqual([]);
  const filled = await Promise.all(
    posDatabase.tables
      .filter(({ name }) => name !== journalTable)
      .map(async (table) => ((await table.count()) > 0 ? [table.name] : [])),
  );
  expect(filled.flat()).toEqual(['syncState']);
  expect(await posDatabase.syncState.get('sync')).toMatchObject({ deviceId: testDeviceId, lastCursor: 0 });
  expect(localStorage).toHaveLength(0);
});

test('the demo never takes the place of an account', async () => {
  await expect(startPhoneDemo()).rejects.toEqual(new PhoneDemoBlockedError('signed-in'));
  await posDatabase.syncMutations.put(productChange());
  await loseSession();
  await expect(startPhoneDemo()).rejects.toEqual(new PhoneDemoBlockedError('unsynced'));

  await posDatabase.syncMutations.put(productChange({ status: 'confirmed' }));
  await storeOpenCart();
  await expect(startPhoneDemo()).rejects.toEqual(new PhoneDemoBlockedError('unsynced'));
  expect(await posDatabase.saleDrafts.count()).toBe(1);

  // The password is taken, and the data do not come.
  serveBusiness({ '/api/sync/pull': () => refuse(400) });
  await expect(login()).rejects.toThrow();
  expect(await loadHeldWork()).toMatchObject({ hasOpenCart: true });
  await expect(startPhoneDemo()).rejects.toEqual(new PhoneDemoBlockedError('unsynced'));

  // Nobody has put anything into this one.
  await posDatabase.saleDrafts.toCollection().modify({ total: 0 });
  returnToForm({ name: 'purchase:v1', form: {}, path: '/purchases', recordIds: [] });
  await expect(startPhoneDemo()).rejects.toEqual(new PhoneDemoBlockedError('unsynced'));

  persistentStore.removeAllUnder(unfinishedWorkPrefix);
  await startPhoneDemo();
  expect(await posDatabase.saleDrafts.count()).toBe(0);
});

test('the data of the demo leave with it', async () => {
  await posDatabase.authSession.clear();
  await storeOpenCart();
  await wipeLocalBusinessData();
  expect(await posDatabase.stores.count()).toBe(0);
  expect(await posDatabase.saleDrafts.count()).toBe(0);
  expect(await posDatabase.syncState.get('sync')).toMatchObject({ deviceId: testDeviceId, lastCursor: 0 });
});

test.each([
  { found: 'nothing foreign are claimed', change: async () => undefined, kept: true },
  {
    found: 'a store of another business are not',
    change: () => posDatabase.stores.put(testStore({ id: testId(80), businessId: testId(81) })),
    kept: false,
  },
  {
    found: 'the memory of another account are not',
    change: async () => rememberLastAccount(colleague),
    kept: false,
  },
])('at the start, data without a recorded owner beside $found', async ({ change, kept }) => {
  await posDatabase.localDataOwners.clear();
  await posDatabase.syncMutations.put(productChange({ userId: null, businessId: null }));
  await storeOpenCart();
  await change();
  const claimed = claimLocalDataAtBoot(testSession());
  if (kept) {
    expect(await claimed).toBe(true);
    expect(await posDatabase.syncMutations.toArray()).toMatchObject([{ userId: testId(4) }]);
    expect(await posDatabase.syncState.get('sync')).toMatchObject({ lastCursor: 0 });
  } else {
    await expect(claimed).rejects.toThrow('другой учетной записи');
  }
  expect(await posDatabase.saleDrafts.count()).toBe(1);
});

test('data of another account make way at the start of the app', async () => {
  await posDatabase.authSession.put(colleague);
  await storeOpenCart();
  expect(await claimLocalDataAtBoot(colleague)).toBe(false);
  expect(await posDatabase.stores.count()).toBe(0);
  expect(await posDatabase.saleDrafts.count()).toBe(0);
});
