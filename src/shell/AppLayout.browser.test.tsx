import { createMemoryRouter, RouterProvider, useLocation } from 'react-router';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { newSaleDraft } from '../accounting/drafts/draft-rules';
import type { LocalCurrentStoreContext } from '../domain/records/session';
import { startFakeNativeShell } from '../platform/fake-native-shell';
import { type SyncContextValue, syncContext } from '../session/SyncProvider';
import { requestLogout } from '../session/shell-requests';
import { posDatabase } from '../store/database';
import {
  signInOnDevice,
  storedMutation,
  testBusinessId,
  testDeviceId,
  testId,
  testNow,
  testSession,
  testStore,
  testStoreId,
} from '../store/test-device';
import { LogoutBlockedByPendingMutationsError } from '../sync/server/account-failures';
import { type RenderedView, renderInTest } from '../ui/render-in-test';
import { ApkUpdateProvider } from '../update/ApkUpdateProvider';
import { PwaUpdateProvider } from '../update/PwaUpdateProvider';
import { screensInLayout } from './layout-route';
import { onboardingIdentity, storeOnboardingOutcome } from './onboarding/onboarding-identity';

const exitApp = vi.fn();
const shell = startFakeNativeShell({ App: { exitApp } });
const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
const sheet = (name: string) => page.getByRole('dialog', { name });
const otherStoreId = testId(12);

let view: RenderedView | undefined;

beforeEach(async () => {
  const session = await signInOnDevice();
  await posDatabase.stores.put(testStore({ id: otherStoreId, name: 'Альфа', sortOrder: 20 }));
  const identity = onboardingIdentity(session, true);
  if (identity) storeOnboardingOutcome(identity, 'skipped');
});
afterEach(() => {
  view?.unmount();
  exitApp.mockReset();
  localStorage.clear();
});

function Place() {
  const { pathname, search, state } = useLocation();
  return <output>{`${pathname}${search} ${JSON.stringify(state)}`}</output>;
}

const storeContext = (fields: Partial<LocalCurrentStoreContext>): LocalCurrentStoreContext => ({
  id: 'context',
  businessId: testBusinessId,
  membershipId: testId(5),
  userId: testId(4),
  deviceId: testDeviceId,
  storeId: testStoreId,
  source: 'owner-selected',
  scopeEpoch: null,
  updatedAt: testNow,
  ...fields,
});

async function openApp(path = '/', sync: Partial<SyncContextValue> = {}) {
  const value: SyncContextValue = {
    remoteEnabled: true,
    bootStatus: 'ready',
    bootProgress: null,
    isAuthenticating: false,
    authFailure: null,
    errorMessage: null,
    session: testSession(),
    syncState: null,
    currentStoreContext: storeContext({}),
    login: vi.fn(),
    startDemo: vi.fn(),
    changePassword: vi.fn(),
    logout: vi.fn(),
    sync: vi.fn(),
    selectCurrentStore: vi.fn(),
    ...sync,
  };
  const unreachable = () => Promise.reject(new TypeError('Failed to fetch dynamically imported module'));
  const router = createMemoryRouter(
    [
      screensInLayout([
        { path: 'customers', lazy: unreachable },
        { path: '*', Component: Place },
      ]),
    ],
    { initialEntries: [path] },
  );
  view = renderInTest(
    <ApkUpdateProvider>
      <PwaUpdateProvider>
        <syncContext.Provider value={value}>
          <RouterProvider router={router} />
        </syncContext.Provider>
      </PwaUpdateProvider>
    </ApkUpdateProvider>,
  );
  await vi.waitFor(() => expect(shell.listenerCount('App', 'backButton')).toBe(1));
  return router;
}

const pressBack = () => shell.emit('App', 'backButton', { canGoBack: false });
const place = page.getByRole('status').filter({ hasText: /^\// });

test('a screen whose code cannot be fetched leaves header and navigation where they are', async () => {
  await openApp();
  await page.getByRole('link', { name: 'Клиенты' }).click();
  await expect.element(button('Повторить')).toBeVisible();
  await page.getByRole('link', { name: 'Товары' }).click();
  await expect.element(place).toHaveTextContent('/products');
});

test('the back button leads back within the tab, then asks, then leaves the app', async () => {
  const router = await openApp('/products?q=a');
  await router.navigate('/products/p1', { state: { productListReturnKey: 'visit' } });
  await expect.element(place).toHaveTextContent('/products/p1');
  pressBack();
  pressBack();
  await expect.element(place).toHaveTextContent('/products?q=a {"productListReturnKey":"visit"}');
  pressBack();
  await expect.element(place).toHaveTextContent('/products null');
  pressBack();
  await button('Отмена').click();
  await expect.element(sheet('Закрыть приложение?')).not.toBeInTheDocument();
  pressBack();
  await expect.element(sheet('Закрыть приложение?')).toBeVisible();
  expect(exitApp).not.toHaveBeenCalled();
  pressBack();
  await vi.waitFor(() => expect(exitApp).toHaveBeenCalledOnce());
});

test('the back button closes the sheet on top, but not one that is busy', async () => {
  const logout = vi.fn(() => new Promise<void>(() => undefined));
  const router = await openApp('/products/p1', { logout });
  requestLogout();
  await expect.element(sheet('Выйти из аккаунта?')).toBeVisible();
  pressBack();
  await expect.element(sheet('Выйти из аккаунта?')).not.toBeInTheDocument();

  requestLogout();
  await button('Да, выйти').click();
  pressBack();
  await new Promise((resolve) => setTimeout(resolve, 300));
  await expect.element(sheet('Выйти из аккаунта?')).toBeVisible();
  expect(router.state.location.pathname).toBe('/products/p1');
  expect(logout).toHaveBeenCalledOnce();
});

test.each([
  ['blocked by unsent changes', new LogoutBlockedByPendingMutationsError(), /есть неотправленные изменения/],
  ['refused by the server', new Error('Сервер занят.'), /Сервер занят\./],
  ['without the network', new TypeError('Failed to fetch'), /Проверьте интернет/],
])('a sign-out %s says why and leaves the user where he is', async (_why, error, reason) => {
  await openApp('/', { logout: vi.fn().mockRejectedValue(error) });
  requestLogout();
  await button('Да, выйти').click();
  await expect.element(sheet('Не удалось выйти')).toHaveTextContent(reason);
  await button('Проверить синхронизацию').click();
  await expect.element(sheet('Синхронизация')).toBeVisible();
});

test('another store opens after a question, unless a sale is under way', async () => {
  const selectCurrentStore = vi.fn().mockResolvedValue(storeContext({}));
  await openApp('/', { selectCurrentStore });
  await button(/^Текущий магазин: Бета/).click();
  await button('Переключить на Альфа').click();
  expect(selectCurrentStore).not.toHaveBeenCalled();

  const draft = { ...newSaleDraft('wholesale', testStoreId, testNow), note: 'отложить' };
  await posDatabase.saleDrafts.put(draft);
  await expect.element(button('Переключить')).toBeDisabled();
  await posDatabase.saleDrafts.put({ ...draft, note: ' ' });
  await button('Переключить').click();
  await expect.element(sheet('Магазин')).not.toBeInTheDocument();
  expect(selectCurrentStore.mock.calls).toEqual([[otherStoreId]]);
});

test('a store that the owner merely got becomes his choice at once, even during a sale', async () => {
  const selectCurrentStore = vi.fn().mockRejectedValueOnce(new Error()).mockResolvedValue(storeContext({}));
  await posDatabase.saleDrafts.put({ ...newSaleDraft('retail', null, testNow), customerId: testId(20) });
  await openApp('/', { selectCurrentStore, currentStoreContext: storeContext({ source: 'owner-default' }) });
  await button(/^Текущий магазин/).click();
  await button('Бета, выбран сейчас').click();
  await expect.element(page.getByText('Не удалось выбрать магазин.')).toBeVisible();
  await button('Бета, выбран сейчас').click();
  await expect.element(sheet('Магазин')).not.toBeInTheDocument();
  expect(selectCurrentStore).toHaveBeenLastCalledWith(testStoreId);
});

test('a refused command opens the sync sheet once, and waits for the sheet that is open', async () => {
  await openApp();
  pressBack();
  await expect.element(sheet('Закрыть приложение?')).toBeVisible();
  await posDatabase.syncMutations.put(
    storedMutation({}, { id: testId(30), status: 'rejected', createdAt: 1 }),
  );
  await expect.element(button(/Ошибка синхронизации/)).toBeInTheDocument();
  await expect.element(sheet('Синхронизация')).not.toBeInTheDocument();
  await button('Отмена').click();
  await expect.element(sheet('Синхронизация')).toBeVisible();

  await userEvent.keyboard('{Escape}');
  await expect.element(sheet('Синхронизация')).not.toBeInTheDocument();
  await posDatabase.syncMutations.put(
    storedMutation({}, { id: testId(31), status: 'conflict', createdAt: 2 }),
  );
  await expect.element(sheet('Синхронизация')).toBeVisible();
});

test('a seller sees his store, but no way to another one and no reports', async () => {
  await openApp('/', { session: testSession({ role: 'seller' }) });
  await expect.element(page.getByText('Сейчас: Бета')).toBeVisible();
  expect(button(/^Текущий магазин/).elements()).toHaveLength(0);
  expect(page.getByRole('link', { name: 'Отчёты' }).elements()).toHaveLength(0);
});
