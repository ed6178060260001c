import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { authSessionInvalidCode, currentCacheShapeVersion } from '../domain/commands/wire';
import { setPhoneDemoEnabled } from '../platform/run-mode';
import { posDatabase } from '../store/database';
import {
  clearDevice,
  signInOnDevice,
  storedMutation,
  testBusinessId,
  testId,
  testSession,
} from '../store/test-device';
import { withSessionLocks } from '../sync/account/data-ownership';
import { readSyncState, updateSyncState } from '../sync/queue/sync-state';
import { forgetLastAccount, matchesRememberedAccount } from '../sync/server/remembered-account';
import { answerRequests } from '../sync/test-network';
import { type RenderedView, renderInTest } from '../ui/render-in-test';
import { ApkUpdateProvider, useApkUpdateContext } from '../update/package/ApkUpdateProvider';
import { type SyncContextValue, SyncProvider, useSyncContext } from './SyncProvider';
import { readStartData, type StartData } from './start-data';

let view: RenderedView;
let sync: SyncContextValue;
let shownStatuses: string[];
let isUpdateRequired: boolean;

function Witness() {
  sync = useSyncContext();
  isUpdateRequired = useApkUpdateContext().required;
  if (shownStatuses.at(-1) !== sync.bootStatus) shownStatuses.push(sync.bootStatus);
  return null;
}

function openSession(start?: StartData) {
  shownStatuses = [];
  view = renderInTest(
    <ApkUpdateProvider>
      <SyncProvider start={start}>
        <Witness />
      </SyncProvider>
    </ApkUpdateProvider>,
  );
}

beforeEach(async () => {
  await signInOnDevice();
  answerRequests(({ path }) =>
    path === '/api/auth/logout' ? Response.json({}) : Response.json({ message: 'Позже.' }, { status: 503 }),
  );
  openSession();
  await expect.poll(() => sync.bootStatus).toBe('ready');
});

afterEach(async () => {
  view.unmount();
  // A run that goes on behind the till must not meet the next test's device.
  await withSessionLocks(async () => undefined);
  vi.restoreAllMocks();
  await clearDevice();
});

test('a session that ended elsewhere is explained at the login', async () => {
  await posDatabase.authSession.clear();
  await expect.poll(() => sync).toMatchObject({ bootStatus: 'login', authFailure: 'session-expired' });
  expect(sync.errorMessage).toBe('Сессия истекла. Войдите снова, чтобы продолжить работу.');
});

test('the own sign-out leads to the login without a complaint', async () => {
  await sync.logout();
  await expect.poll(() => sync).toMatchObject({ session: null, isAuthenticating: false });
  expect(sync).toMatchObject({ bootStatus: 'login', authFailure: null, errorMessage: null });
});

test('a sync that comes due during the own sign-out does not make it a lost session', async () => {
  answerRequests(({ path }) => {
    if (path === '/api/auth/logout') window.dispatchEvent(new Event('online'));
    return Response.json({});
  });
  await sync.logout();
  await expect.poll(() => sync).toMatchObject({ session: null, isAuthenticating: false });
  // Whatever was waiting for the sign-out has had its turn.
  await withSessionLocks(async () => undefined);
  expect((await readSyncState())?.status).toBe('idle');
  expect(sync).toMatchObject({ bootStatus: 'login', authFailure: null, errorMessage: null });
});

test("a login that a colleague's unsent changes stop names him, not the lost session", async () => {
  await posDatabase.syncMutations.put(storedMutation({}, { id: testId(10), status: 'auth_blocked' }));
  await posDatabase.authSession.clear();
  await updateSyncState({ status: 'error', errorMessage: 'Сессия истекла.' });
  await expect.poll(() => sync.authFailure).toBe('session-expired');

  const seller = testSession({ id: testId(40), membershipId: testId(41), role: 'seller' });
  const profile = { membershipId: testId(5), userId: testId(4), displayName: 'Дилноза', updatedAt: 1 };
  answerRequests(({ path }) =>
    Response.json(path === '/api/auth/login' ? seller : { businessId: testBusinessId, profiles: [profile] }),
  );
  await expect(sync.login('akmal@mabrel.example', 'пароль')).rejects.toThrow();
  // The start sequence runs once more and must leave the reason.
  await new Promise((resolve) => setTimeout(resolve, 300));
  await expect
    .poll(() => sync)
    .toMatchObject({ bootStatus: 'login', authFailure: null, isAuthenticating: false });
  expect(sync.errorMessage).toContain('Их сделал сотрудник: Дилноза.');
});

test('another role starts the app anew, a fresh token does not', async () => {
  await posDatabase.authSession.put({ ...testSession(), token: 'fresh' });
  await expect.poll(() => sync.session?.token).toBe('fresh');
  expect(shownStatuses).toEqual(['booting', 'ready']);

  await posDatabase.authSession.put(testSession({ role: 'seller' }));
  await expect.poll(() => shownStatuses).toEqual(['booting', 'ready', 'booting', 'ready']);
});

test.each([
  {
    what: 'the session is over',
    answer: () => Response.json({ code: authSessionInvalidCode }, { status: 401 }),
    closedBy: () => expect(sync).toMatchObject({ bootStatus: 'login', authFailure: 'session-expired' }),
  },
  {
    what: 'this build is too old',
    answer: () => Response.json({ versionCode: 9, minSupportedAppVersionCode: 8 }, { status: 426 }),
    closedBy: () => expect(isUpdateRequired).toBe(true),
  },
])('the till opens before a silent server says that $what', async ({ answer, closedBy }) => {
  // The first run would take the next one's place.
  await expect.poll(async () => (await readSyncState())?.status).toBe('offline');
  view.unmount();
  // The app was updated, and all data have to come anew.
  await updateSyncState({ cacheShapeVersion: currentCacheShapeVersion - 1 });
  let endSilence = () => {};
  const silence = new Promise<void>((resolve) => {
    endSilence = resolve;
  });
  onTestFinished(endSilence);
  const sent = answerRequests(() => silence.then(answer));
  openSession();
  await expect.poll(() => sync.bootStatus).toBe('ready');
  await expect.poll(() => sent).not.toHaveLength(0);
  expect(sync.bootStatus).toBe('ready');

  endSilence();
  await vi.waitFor(closedBy, 10_000);
});

test('the first drawing shows the open till, and the server is still asked behind it', async () => {
  await expect.poll(async () => (await readSyncState())?.status).toBe('offline');
  view.unmount();
  answerRequests(() => Response.json({ code: authSessionInvalidCode }, { status: 401 }));
  openSession(await readStartData());
  await expect.poll(() => sync).toMatchObject({ bootStatus: 'login', authFailure: 'session-expired' });
  expect(shownStatuses).toEqual(['ready', 'login']);
});

test.each([
  { when: 'is read before the first drawing', readStart: readStartData },
  { when: 'takes longer than that', readStart: async () => undefined },
])(
  'a phone that died right after a sign-in opens his shop, not the demo, where the session $when',
  async ({ readStart }) => {
    await expect.poll(async () => (await readSyncState())?.status).toBe('offline');
    view.unmount();
    forgetLastAccount();
    setPhoneDemoEnabled(true);
    openSession(await readStart());
    await expect.poll(() => sync).toMatchObject({ remoteEnabled: true, bootStatus: 'ready' });
    await expect.poll(() => matchesRememberedAccount(testSession())).toBe(true);
    expect(await posDatabase.appSettings.count()).toBe(0);
  },
);

test('a database that does not open ends in an error, not in an endless start', async () => {
  view.unmount();
  posDatabase.close({ disableAutoOpen: false });
  const open = vi.spyOn(IDBFactory.prototype, 'open').mockImplementation(() => {
    throw new DOMException('No space left.', 'QuotaExceededError');
  });
  vi.spyOn(console, 'trace').mockImplementation(() => undefined);
  openSession();
  await expect.poll(() => sync.bootStatus).toBe('error');
  expect(sync.errorMessage).toContain('На телефоне закончилось место.');

  open.mockRestore();
  posDatabase.close({ disableAutoOpen: false });
});
