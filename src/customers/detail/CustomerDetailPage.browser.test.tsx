import { createMemoryRouter, RouterProvider } from 'react-router';
import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import {
  closeShop,
  firstCustomerId as customerId,
  fillDraft,
  openShop,
  readShop,
  sale,
  secondCustomerId,
} from '../../accounting/accounting-fixtures';
import { finalizeSale } from '../../accounting/finalize/finalize-sale';
import { recordSettlement } from '../../accounting/payments/settlements';
import type { SyncState } from '../../domain/commands/sync-records';
import { persistentStore } from '../../platform/key-value-store';
import { type SyncContextValue, syncContext } from '../../session/SyncProvider';
import { posDatabase } from '../../store/database';
import { testId, testNow, testSession, testStoreId } from '../../store/test-device';
import { answerRequests } from '../../sync/test-network';
import { pullPage } from '../../sync/test-server';
import { type RenderedView, renderInTest } from '../../ui/render-in-test';
import { addCustomerDebt } from '../editing/add-customer-debt';
import { pickPhoto } from '../photos/pick-photo';
import { CustomerDetailPage } from './CustomerDetailPage';

let view: RenderedView;
const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
const heading = (name: string) => page.getByRole('heading', { name });

function openCustomer(role: 'owner' | 'seller' = 'owner', remoteEnabled = false) {
  const router = createMemoryRouter(
    [
      { path: 'customers/:customerId', Component: CustomerDetailPage },
      { path: '*', element: null },
    ],
    { initialEntries: ['/sales/new', `/customers/${customerId}`] },
  );
  view = renderInTest(
    inSession(router, { remoteEnabled, session: remoteEnabled ? testSession({ role }) : null }),
  );
  return router;
}

const inSession = (router: ReturnType<typeof createMemoryRouter>, sync: Partial<SyncContextValue>) => (
  <syncContext.Provider value={sync as SyncContextValue}>
    <RouterProvider router={router} />
  </syncContext.Provider>
);

const sellOnDebt = async (quantity: number) =>
  finalizeSale({ draftId: await fillDraft({ quantity }), paymentAmountNow: 0, paymentMethod: null });

const addPaidSales = (count: number) =>
  posDatabase.sales.bulkAdd(
    Array.from({ length: count }, (_none, index) =>
      sale(100 + index, 10, testNow - index, {
        customerId,
        paidTotal: 10,
        debtRemaining: 0,
        storeId: testStoreId,
      }),
    ),
  );

afterEach(() => {
  view.unmount();
  closeShop();
});

test('two quick taps record one payment, and the balance shows it', async () => {
  await openShop('demo');
  await sellOnDebt(4);
  openCustomer();
  await button('Записать оплату').click();
  await expect.element(page.getByLabelText('Сумма оплаты')).toHaveValue('400');
  await page.getByLabelText('Сумма оплаты').fill('150');
  await button('Сохранить оплату').dblClick();
  await expect.element(page.getByText('Осталось долга 250 сум.')).toBeVisible();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  await expect.element(page.getByText('Вернул долг')).toBeVisible();
  expect((await readShop()).payments).toHaveLength(1);
});

test('a hidden customer whom a debt has reached pays it, and a payment too many is taken back', async () => {
  await openShop('demo');
  await sellOnDebt(4);
  await posDatabase.customers.update(customerId, { deletedAt: 5 });
  openCustomer();
  await expect.element(heading('Клиент 1')).toBeVisible();
  expect(button('+ Добавить долг').elements()).toHaveLength(0);
  await button('Записать оплату').click();
  await button('Сохранить оплату').click();
  await expect.element(button('Записать оплату')).toBeDisabled();
  await page.getByRole('button', { name: /^Показать детали: Вернул долг/ }).click();
  await button('Аннулировать погашение').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Аннулировать погашение' }).click();
  await expect.element(page.getByText('Погашение аннулировано. Баланс восстановлен.')).toBeVisible();
  await expect.element(button('Записать оплату')).toBeEnabled();
});

test('of all carts his page shows those that stand open for him, also one that is filled just now', async () => {
  await openShop('demo');
  await sellOnDebt(1);
  await fillDraft({ customerId: secondCustomerId });
  openCustomer();
  await expect.element(heading('Клиент 1')).toBeVisible();
  expect(heading('Активные черновики').elements()).toHaveLength(0);
  await fillDraft();
  await expect.element(page.getByText('1 черновик')).toBeVisible();
});

test('text of double size keeps a payment within its sheet on a narrow phone', async () => {
  await page.viewport(360, 760);
  document.documentElement.style.fontSize = '200%';
  await openShop('demo');
  openCustomer();
  await button('Записать оплату').click();
  await expect.element(page.getByLabelText('Дата оплаты')).toBeInTheDocument();
  const form = page.getByRole('dialog').element().querySelector('form');
  expect(form?.scrollWidth).toBe(form?.parentElement?.clientWidth);
  document.documentElement.style.fontSize = '';
  await page.viewport(390, 844);
});

test('a seller takes back nothing but the debt that he wrote down today', async () => {
  await openShop('seller');
  await sellOnDebt(1);
  await addCustomerDebt({ customerId, amount: 20 });
  await addCustomerDebt({ customerId, amount: 30, dayKey: '2026-01-02' });
  openCustomer('seller', true);
  await expect.element(page.getByText('3 продажи с долгом')).toBeVisible();
  const rows = page.getByRole('button', { name: /по продаже/ });
  const offered = [];
  for (const row of rows.elements()) {
    await page.elementLocator(row).click();
    await expect.element(page.elementLocator(row)).toHaveAttribute('aria-expanded', 'true');
    offered.push([/Долг 20\s/.test(row.textContent), button('Отменить долг').elements().length]);
  }
  expect(offered.sort()).toEqual([
    [false, 0],
    [false, 0],
    [true, 1],
  ]);
  expect(button('Изменить клиента').elements()).toHaveLength(0);
  expect(heading('Управление клиентом').elements()).toHaveLength(0);
});

test('the operations come ten at a time, and another filter begins anew', async () => {
  await openShop('demo');
  await addPaidSales(23);
  openCustomer();
  await expect.element(page.getByText('10 из 23')).toBeVisible();
  await button('Показать ещё 10').click();
  await button('Показать ещё 3').click();
  await expect.element(page.getByText('23 из 23')).toBeVisible();
  expect(page.getByRole('article').elements()).toHaveLength(23);
  await page.getByRole('tab', { name: 'Покупки, 23 операции' }).click();
  await expect.element(page.getByText('10 из 23')).toBeVisible();
  await page.getByRole('tab', { name: 'Долг, 0 операций' }).click();
  await expect.element(page.getByText('По выбранному фильтру пока нет событий.')).toBeVisible();
});

test('where nothing can be shared with, the receipt goes to the clipboard', async () => {
  await openShop('demo');
  await sellOnDebt(2);
  await recordSettlement({ customerId, paymentAmount: 50, paymentMethod: 'cash' });
  const copy = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue();
  openCustomer();
  await page.getByRole('button', { name: /^Показать детали: Купил товар/ }).click();
  await button('Поделиться чеком').click();
  await expect.element(page.getByText('Чек скопирован — вставьте его в чат с клиентом.')).toBeVisible();
  expect(copy.mock.calls[0]?.[0]).toMatch(/Долг по этой покупке: 150 сум/);
});

test('beside an open share sheet no second one opens, and nothing is copied', async () => {
  await openShop('demo');
  await sellOnDebt(2);
  const share = vi.fn(() => new Promise<void>(() => {}));
  Object.defineProperty(navigator, 'share', { value: share, configurable: true });
  const copy = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue();
  openCustomer();
  await page.getByRole('button', { name: /^Показать детали: Купил товар/ }).click();
  await button('Поделиться чеком').click();
  await button('Поделиться чеком').click();
  expect(share).toHaveBeenCalledOnce();
  expect(copy).not.toHaveBeenCalled();
  Reflect.deleteProperty(navigator, 'share');
});

test('a new photo stands there before the record has come back from the server with it', async () => {
  await openShop('owner');
  answerRequests(({ method }) => Response.json(method === 'PUT' ? { photoId: testId(77) } : pullPage()));
  openCustomer('owner', true);
  await button('Добавить фото клиента: Клиент 1').click();
  await pickPhoto();
  await expect.element(button('Фото клиента: Клиент 1')).toBeVisible();
  expect(await posDatabase.customers.get(customerId)).toMatchObject({ photoId: null });
});

test('a phone without a connection says what an advance waits for, and offers it once it has reached the server', async () => {
  await openShop('owner');
  await recordSettlement({ customerId, paymentAmount: 100, paymentMethod: 'cash' });
  persistentStore.remove('quillet.capability.customer-credit-return');
  answerRequests(() => Promise.reject(new TypeError('Failed to fetch')));
  const router = openCustomer('owner', true);
  await expect.element(page.getByText('Чтобы выдать аванс, подключите телефон к интернету')).toBeVisible();

  answerRequests(() => Response.json({ versionCode: 196, minSupportedAppVersionCode: 195 }));
  const syncState = { lastSyncAt: testNow } as SyncState;
  view.rerender(inSession(router, { remoteEnabled: true, session: testSession(), syncState }));
  await expect.element(button('Выдать аванс 100 сум')).toBeVisible();
});

test('whoever comes back from a product finds the page where he left it', async () => {
  await openShop('demo');
  await addPaidSales(10);
  const router = openCustomer();
  await expect.element(page.getByRole('article').last()).toBeInTheDocument();
  window.scrollTo(0, 300);
  await router.navigate('/products/1');
  await expect.poll(() => window.scrollY).toBe(0);
  await router.navigate(-1);
  await expect.poll(() => window.scrollY).toBe(300);
});

test('whoever is removed leaves no way back to his page', async () => {
  await openShop('demo');
  const router = openCustomer();
  await button('Удалить клиента').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Удалить клиента' }).click();
  await expect.poll(() => router.state.location.pathname).toBe('/customers');
  await router.navigate(-1);
  expect(router.state.location.pathname).toBe('/sales/new');
});
