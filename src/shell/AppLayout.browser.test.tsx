import { createMemoryRouter, RouterProvider, useLocation } from 'react-router';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { newSaleDraft } from '../accounting/drafts/draft-rules';
import { isCustomerCreditReturnKnownReady } from '../accounting/payments/customer-credit-gate';
import { sampleCustomer } from '../domain/commands/sample-records';
import type { LocalCurrentStoreContext } from '../domain/records/session';
import { startFakeNativeShell } from '../platform/fake-native-shell';
import { persistentStore, unfinishedWorkPrefix } from '../platform/key-value-store';
import type { SyncContextValue } from '../session/SyncProvider';
import { SessionInTest } from '../session/session-in-test';
import { requestLogout } from '../session/shell-requests';
import { posDatabase } from '../store/database';
import { beginSnapshotStaging } from '../store/snapshot-staging';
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
import { readSyncState, updateSyncState } from '../sync/queue/sync-state';
import { LogoutBlockedByPendingMutationsError } from '../sync/server/account-failures';
import { answerRequests } from '../sync/test-network';
import { salePayload } from '../sync/test-refusals';
import { BottomSheet } from '../ui/BottomSheet';
import { type RenderedView, renderInTest } from '../ui/render-in-test';
import { returnToForm } from '../ui/use-unsaved-form';
import { PwaUpdateProvider } from '../update/PwaUpdateProvider';
import { ApkUpdateProvider } from '../update/package/ApkUpdateProvider';
import { screensInLayout } from './layout-route';
import { onboardingIdentity, storeOnboardingOutcome } from './onboarding/onboarding-identity';
import { readStoresAhead } from './store-switcher/use-store-switcher';

const exitApp = vi.fn();
const shell = startFakeNativeShell({ App: { exitApp } });
const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
const sheet = (name: string) => page.getByRole('dialog', { name });
const otherStoreId = testId(12);

let view: RenderedView | undefined;
let isOnline = false;

beforeEach(async () => {
  isOnline = false;
  const session = await signInOnDevice();
  await posDatabase.stores.put(testStore({ id: otherStoreId, name: 'Альфа', sortOrder: 20 }));
  const identity = onboardingIdentity(session, true);
  if (identity) storeOnboardingOutcome(identity, 'skipped');
});
afterEach(() => {
  view?.unmount();
  exitApp.mockReset();
  vi.restoreAllMocks();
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
  const fetchScreen = async () => {
    if (!isOnline) throw new TypeError('Failed to fetch dynamically imported module');
    return { Component: Place };
  };
  const router = createMemoryRouter(
    [
      screensInLayout([
        { path: 'customers', lazy: fetchScreen },
        { path: '*', Component: Place },
      ]),
    ],
    { initialEntries: [path] },
  );
  view = renderInTest(
    <ApkUpdateProvider>
      <PwaUpdateProvider>
        <SessionInTest session={{ currentStoreContext: storeContext({}), ...sync }}>
          <RouterProvider router={router} />
        </SessionInTest>
      </PwaUpdateProvider>
    </ApkUpdateProvider>,
  );
  await expect.poll(() => shell.listenerCount('App', 'backButton')).toBe(1);
  return router;
}

const pressBack = () => shell.emit('App', 'backButton', { canGoBack: false });
const place = page.getByRole('status').filter({ hasText: /^\// });

test('a screen whose code cannot be fetched leaves header and navigation where they are', async () => {
  vi.spyOn(globalThis, 'fetch').mockRejectedValue(new TypeError('Failed to fetch'));
  await openApp();
  await page.getByRole('link', { name: 'Клиенты' }).click();
  await expect.element(button('Повторить')).toBeVisible();
  await page.getByRole('link', { name: 'Товары' }).click();
  await expect.element(place).toHaveTextContent('/products');

  await page.getByRole('link', { name: 'Клиенты' }).click();
  await expect.element(button('Повторить')).toBeVisible();
  isOnline = true;
  await button('Повторить').click();
  await expect.element(place).toHaveTextContent('/customers');
});

test('a phone that is online when it starts may pay out credit later without a connection', async () => {
  answerRequests(() => Response.json({ versionCode: 196, minSupportedAppVersionCode: 195 }));
  expect(isCustomerCreditReturnKnownReady()).toBe(false);
  await openApp();
  await expect.poll(isCustomerCreditReturnKnownReady).toBe(true);
});

test('the back button leads back within the tab, then asks, then leaves the app', async () => {
  const router = await openApp('/products?q=a');
  await router.navigate('/products/p1', { state: { productListReturnKey: 'visit' } });
  await expect.element(place).toHaveTextContent('/products/p1');
  // Back from further on, the product still knows which visit of the list it belongs to.
  await router.navigate('/products/attributes?product=p1');
  await expect.element(place).toHaveTextContent('/products/attributes');
  pressBack();
  await expect.element(place).toHaveTextContent('/products/p1 {"productListReturnKey":"visit"}');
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
  await expect.poll(() => exitApp).toHaveBeenCalledOnce();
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

test('whoever signs in next does not begin where the last one has signed out', async () => {
  const router = await openApp('/settings?view=settings', { logout: async () => undefined });
  requestLogout();
  await button('Да, выйти').click();
  await expect.poll(() => router.state.location).toMatchObject({ pathname: '/', search: '' });
});

test('the question before a sign-out names the carts that go with it', async () => {
  const cart = newSaleDraft('wholesale', testStoreId, testNow);
  const customer = sampleCustomer();
  await posDatabase.customers.put(customer);
  await posDatabase.saleDrafts.bulkPut([
    { ...cart, customerId: customer.id, total: 450_000 },
    { ...newSaleDraft('retail', otherStoreId, testNow), total: 70_000 },
    newSaleDraft('retail', testStoreId, testNow),
  ]);
  await openApp();
  requestLogout();
  const warning = sheet('Выйти из аккаунта?').getByRole('status');
  await expect.element(warning).toHaveTextContent(/черновики удалятся:.*Азиз450.000 сум/);
  await expect.element(warning).toHaveTextContent(/0 товаров70.000 сум/);
  expect(warning.getByRole('listitem').elements()).toHaveLength(2);
});

test('the question before a sign-out tells of a form that goes with it', async () => {
  returnToForm({ name: 'purchase:v1', form: {}, path: '/purchases', recordIds: [] });
  onTestFinished(() => void persistentStore.removeAllUnder(unfinishedWorkPrefix));
  await openApp();
  requestLogout();
  const warning = sheet('Выйти из аккаунта?').getByRole('status');
  await expect.element(warning).toHaveTextContent('То, что вы ввели и не сохранили, удалится.');
});

test('the sync sheet lists what the server does not take, and does not blame the connection', async () => {
  const sale = { type: 'sale.finalize', payload: salePayload() };
  const status = { status: 'retryable', lastErrorCode: 'push-failed' } as const;
  await posDatabase.syncMutations.put(storedMutation(sale, { id: testId(30), ...status }));
  await openApp();
  await button('Синхронизация: 1').click();
  await expect.element(sheet('Синхронизация')).toHaveTextContent(/Сервер пока не принял операций: 1/);
  await expect.element(sheet('Синхронизация')).toHaveTextContent(/Футболка — 2 шт./);
});

test.each([
  { remoteEnabled: true, isAsked: true },
  { remoteEnabled: false, isAsked: false },
])('the browser is asked to keep the data of a business: $isAsked', async ({ remoteEnabled, isAsked }) => {
  vi.spyOn(navigator.storage, 'persisted').mockResolvedValue(false);
  const persist = vi.spyOn(navigator.storage, 'persist').mockResolvedValue(true);
  await openApp('/', { remoteEnabled });
  if (isAsked) await expect.poll(() => persist).toHaveBeenCalled();
  else await new Promise((resolve) => requestIdleCallback(resolve));
  expect(persist.mock.calls.length > 0).toBe(isAsked);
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
  const stillSaving = new Promise(() => {});
  const selectCurrentStore = vi.fn().mockRejectedValueOnce(new Error()).mockReturnValue(stillSaving);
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

test.each(['a sheet', 'the page'])(
  'a refused command lets him finish typing in %s of any screen',
  async (place) => {
    await openApp();
    const field = <input aria-label="Получено" />;
    const checkout = renderInTest(
      place === 'a sheet' ? (
        <BottomSheet title="Оплата" onClose={() => undefined}>
          {field}
        </BottomSheet>
      ) : (
        field
      ),
    );
    const received = page.getByRole('textbox', { name: 'Получено' });
    await expect.element(received).toBeInTheDocument();
    (received.element() as HTMLElement).focus();
    await userEvent.keyboard('100');
    await posDatabase.syncMutations.put(
      storedMutation({}, { id: testId(32), status: 'rejected', createdAt: 1 }),
    );
    await expect.element(button(/Ошибка синхронизации/)).toBeInTheDocument();
    await userEvent.keyboard('000');
    await expect.element(received).toHaveValue('100000');
    (received.element() as HTMLElement).blur();
    checkout.unmount();
    await expect.element(sheet('Синхронизация')).toBeVisible();
  },
);

test('a seller begins at the till, and finds the day behind its tab', async () => {
  const router = await openApp('/', { session: testSession({ role: 'seller' }) });
  await expect.element(place).toHaveTextContent('/sales/new');
  await button('Пропустить').click();
  await page.getByRole('link', { name: 'Сегодня' }).click();
  await expect.element(place).not.toBeInTheDocument();
  expect(router.state.location.pathname).toBe('/');
});

test("an app that is being opened shows the store's name from its first drawing on, so that nothing moves down", async () => {
  await readStoresAhead(testSession());
  const opening = openApp('/customers/x');
  expect(document.body.textContent).toContain('Сейчас: Бета');
  await opening;
});

test('a seller sees his store, but no way to another one and no reports', async () => {
  await openApp('/', { session: testSession({ role: 'seller' }) });
  await expect.element(page.getByText('Сейчас: Бета')).toBeVisible();
  expect(button(/^Текущий магазин/).elements()).toHaveLength(0);
  expect(page.getByRole('link', { name: 'Отчёты' }).elements()).toHaveLength(0);
});

test.each([
  ['seller', 'Сейчас: Магазин не назначен'],
  ['owner', 'Сейчас: Магазин не выбран'],
] as const)('without a store a %s reads who has to act', async (role, strip) => {
  await openApp('/', {
    session: testSession({ role }),
    currentStoreContext: storeContext({ storeId: null, source: 'unresolved' }),
  });
  await expect.element(page.getByText(strip)).toBeVisible();
});

test('a page waits for the data of a new store, and the settings with the way out do not', async () => {
  const session = await signInOnDevice(testSession({ role: 'seller' }));
  const loaded = await readSyncState();
  await updateSyncState({ lastCursor: 0, lastSyncAt: null });
  await posDatabase.stores.clear();
  await beginSnapshotStaging(session, async () => undefined);
  await posDatabase.syncSnapshotStageState.toCollection().modify({ pageCount: 3, changeCount: 1_200 });

  const router = await openApp('/products', { session, syncState: await readSyncState() });
  await expect.element(page.getByText(/Получено записей: 1.200\. Загружено страниц: 3\.$/)).toBeVisible();
  expect(place.elements()).toEqual([]);
  await router.navigate('/settings');
  await expect.element(place).toHaveTextContent('/settings');
  view?.unmount();

  // He really has none: nothing more is coming. Where nothing was entered yet, the server counts from 0.
  await openApp('/products', { session, syncState: loaded && { ...loaded, lastCursor: 0 } });
  await expect.element(place).toHaveTextContent('/products');
});
