import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { setPhoneDemoEnabled } from '../platform/run-mode';
import { posDatabase } from '../store/database';
import { seedDemoData } from '../store/demo/seed-demo-data';
import { clearDevice, signInOnDevice, testSession } from '../store/test-device';
import { answerRequests } from '../sync/test-network';
import { accountOperations } from './account-operations';
import { sessionIdentityKey } from './session-identity';
import { initialSessionState, publishedBootStatus, type SessionState } from './session-state';

vi.mock('../store/demo/seed-demo-data', { spy: true });

const session = testSession();
let state: SessionState;

const operations = accountOperations({
  update: (change) => {
    state = { ...state, ...(typeof change === 'function' ? change(state) : change) };
  },
  handOverRequiredUpdate: () => undefined,
  forgetSession: () => undefined,
});

beforeEach(async () => {
  await signInOnDevice(session);
  state = { ...initialSessionState, status: 'ready', bootedIdentity: sessionIdentityKey(session) };
});

afterEach(async () => {
  vi.restoreAllMocks();
  setPhoneDemoEnabled(false);
  await clearDevice();
});

test('a mistyped old password leaves the owner in the app', async () => {
  answerRequests(() => Response.json({ message: 'Пароль неверен.' }, { status: 401 }));

  await expect(operations.changePassword('опечатка', 'новый-пароль')).rejects.toThrow('Пароль неверен.');

  expect(state).toMatchObject({
    status: 'ready',
    authFailure: 'current-password-invalid',
    isAuthenticating: false,
    bootProgress: null,
  });
  expect(publishedBootStatus(state, session, true)).toBe('ready');
});

test('a new password whose data cannot be loaded starts the app again', async () => {
  answerRequests(({ path }) =>
    path === '/api/auth/change-password'
      ? Response.json({ ...session, token: 'new' })
      : Response.json({ message: 'Обслуживание.' }, { status: 403 }),
  );

  await expect(operations.changePassword('старый', 'новый-пароль')).rejects.toThrow();

  expect(state).toMatchObject({ status: 'error', bootedIdentity: null, authFailure: null });
  expect(state.error).toMatchObject({ key: 'syncProvider.error.passwordChangedLoadFailedWithDetail' });
});

test('the demo is refused while somebody is signed in, and stays off', async () => {
  await expect(operations.startDemo()).rejects.toThrow();

  expect(state.error).toMatchObject({ key: 'syncProvider.error.phoneDemoUnsynced' });
  expect(localStorage.getItem('quillet:phone-demo')).toBeNull();
});

test('without a place to remember the demo nothing of it is written', async () => {
  await clearDevice();
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError');
  });

  await expect(operations.startDemo()).rejects.toThrow('Браузер не сохраняет настройки');

  expect(state.status).toBe('login');
  expect(await posDatabase.products.count()).toBe(0);
});

test('a demo that could not be fetched asks for the network, in the words of the reader', async () => {
  await clearDevice();
  const unreachable = new TypeError('Failed to fetch dynamically imported module');
  vi.mocked(seedDemoData).mockRejectedValueOnce(unreachable);
  await expect(operations.startDemo()).rejects.toThrow(unreachable);
  expect(state).toMatchObject({ status: 'login', authFailure: 'network' });
  expect(localStorage.getItem('quillet:phone-demo')).toBeNull();
});

test('signing in ends a demo that another window has opened meanwhile', async () => {
  await clearDevice();
  setPhoneDemoEnabled(true);
  const sent = answerRequests(({ path }) =>
    path === '/api/auth/login' ? Response.json(session) : Response.json({}, { status: 403 }),
  );

  await operations.login('dilnoza@mabrel.example', 'пароль').catch(() => undefined);

  // As the demo the app would never send what is sold from now on.
  expect(sent.map(({ path }) => path)).toContain('/api/sync/pull');
});

test('the stored session has the last word on what is shown', () => {
  const ready = { status: 'ready', bootedIdentity: sessionIdentityKey(session) } as const;
  const newRole = testSession({ role: 'seller' });
  const mustChange = testSession({ passwordChangeRequired: true });
  const cases = [
    [session, true, 'ready'],
    [null, true, 'login'],
    [newRole, true, 'booting'],
    [mustChange, true, 'password_change'],
    [null, false, 'ready'],
  ] as const;
  for (const [stored, remoteEnabled, shown] of cases) {
    expect(publishedBootStatus(ready, stored, remoteEnabled)).toBe(shown);
  }
});
