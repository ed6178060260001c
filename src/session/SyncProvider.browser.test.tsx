import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { posDatabase } from '../store/database';
import { clearDevice, signInOnDevice, testSession } from '../store/test-device';
import { answerRequests } from '../sync/test-network';
import { type RenderedView, renderInTest } from '../ui/render-in-test';
import { ApkUpdateProvider } from '../update/ApkUpdateProvider';
import { type SyncContextValue, SyncProvider, useSyncContext } from './SyncProvider';

let view: RenderedView;
let sync: SyncContextValue;
let shownStatuses: string[];

function Witness() {
  sync = useSyncContext();
  if (shownStatuses.at(-1) !== sync.bootStatus) shownStatuses.push(sync.bootStatus);
  return null;
}

function openSession() {
  shownStatuses = [];
  view = renderInTest(
    <ApkUpdateProvider>
      <SyncProvider>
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
  await vi.waitFor(() => expect(sync.bootStatus).toBe('ready'));
});

afterEach(async () => {
  view.unmount();
  vi.restoreAllMocks();
  await clearDevice();
});

test('a session that ended elsewhere is explained at the login', async () => {
  await posDatabase.authSession.clear();
  await vi.waitFor(() => expect(sync).toMatchObject({ bootStatus: 'login', authFailure: 'session-expired' }));
  expect(sync.errorMessage).toBe('Сессия истекла. Войдите снова, чтобы продолжить работу.');
});

test('the own sign-out leads to the login without a complaint', async () => {
  await sync.logout();
  await vi.waitFor(() => expect(sync).toMatchObject({ session: null, isAuthenticating: false }));
  expect(sync).toMatchObject({ bootStatus: 'login', authFailure: null, errorMessage: null });
});

test('another role starts the app anew, a fresh token does not', async () => {
  await posDatabase.authSession.put({ ...testSession(), token: 'fresh' });
  await vi.waitFor(() => expect(sync.session?.token).toBe('fresh'));
  expect(shownStatuses).toEqual(['booting', 'ready']);

  await posDatabase.authSession.put(testSession({ role: 'seller' }));
  await vi.waitFor(() => expect(shownStatuses).toEqual(['booting', 'ready', 'booting', 'ready']));
});

test('a database that does not open ends in an error, not in an endless start', async () => {
  view.unmount();
  posDatabase.close({ disableAutoOpen: false });
  const open = vi.spyOn(IDBFactory.prototype, 'open').mockImplementation(() => {
    throw new DOMException('No space left.', 'QuotaExceededError');
  });
  vi.spyOn(console, 'trace').mockImplementation(() => undefined);
  openSession();
  await vi.waitFor(() => expect(sync.bootStatus).toBe('error'));
  expect(sync.errorMessage).toContain('No space left.');

  open.mockRestore();
  posDatabase.close({ disableAutoOpen: false });
});
