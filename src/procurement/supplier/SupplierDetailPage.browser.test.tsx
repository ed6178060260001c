import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { toDayKey } from '../../domain/format/days';
import { closePageInTest, openPageInTest } from '../../session/page-in-test';
import { posDatabase } from '../../store/database';
import { demoSupplierIds } from '../../store/demo/demo-purchases';
import { seedDemoData } from '../../store/demo/seed-demo-data';
import { testId, testNow } from '../../store/test-device';
import { closeDevice, openDevice } from '../../sync/test-modes';
import { answerRequests } from '../../sync/test-network';
import { saveSupplier } from '../commands/suppliers';
import { testSupplier, testSupplierPayment } from '../procurement-fixtures';
import { SupplierDetailPage } from './SupplierDetailPage';

const button = (name: string) => page.getByRole('button', { name, exact: true });

const supplierPage = { path: 'suppliers/:supplierId', Component: SupplierDetailPage };
const openAccount = (supplierId: string, role?: 'seller') =>
  openPageInTest(supplierPage, `/suppliers/${supplierId}`, role);

afterEach(() => {
  closePageInTest();
  closeDevice();
});

test('two quick taps take a payment back once, and its amount is owed again', async () => {
  await openDevice('demo');
  await seedDemoData();
  openAccount(demoSupplierIds.china);
  await expect.element(page.getByText('Мы должны поставщику')).toBeVisible();
  await button('Сторнировать').last().click();
  await button('Подтвердить сторно').dblClick();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();

  await page.getByRole('combobox', { name: 'Тип записи' }).selectOptions('Оплаты');
  await expect.element(page.getByText('3 записи по выбранному типу')).toBeVisible();
  await expect.element(page.getByText('Сторно оплаты')).toBeVisible();
  // Balances stay those of the whole account.
  await expect.element(page.getByText(/^Баланс 3\s106,5 CNY$/)).toBeVisible();
  expect(button('Сторнировать').elements()).toHaveLength(1);
  const payments = await posDatabase.supplierPayments.toArray();
  expect(payments.filter(({ kind }) => kind === 'reversal')).toHaveLength(1);
});

test('a payment whose sheet lay open overnight is taken back today', async () => {
  await openDevice('demo');
  await seedDemoData();
  openAccount(demoSupplierIds.china);
  await button('Сторнировать').last().click();
  vi.setSystemTime(testNow + 86_400_000);
  window.dispatchEvent(new Event('focus'));
  await expect.element(page.getByLabelText('Дата сторно')).toHaveValue(toDayKey(Date.now()));
});

test('a payment of a day that has not come yet is taken back on that day', async () => {
  await openDevice('demo');
  await posDatabase.suppliers.put(testSupplier());
  await posDatabase.supplierPayments.put(testSupplierPayment({ dayKey: '2027-01-22' }));
  openAccount(testId(101));
  await button('Сторнировать').click();
  await button('Подтвердить сторно').click();
  await expect.element(page.getByText('Баланс закрыт')).toBeVisible();
});

test('a refused change says why and keeps what was typed', async () => {
  await openDevice('demo');
  await seedDemoData();
  openAccount(demoSupplierIds.china);
  await button('Изменить').click();
  await page.getByLabelText('Имя поставщика').fill('Ли Вэй');
  await page.getByLabelText('Регион и валюта').selectOptions('bishkek');
  await button('Сохранить').click();
  await expect
    .element(page.getByRole('alert'))
    .toHaveTextContent('Нельзя менять регион или валюту поставщика после закупа или оплаты.');
  await page.getByLabelText('Регион и валюта').selectOptions('china');
  await button('Сохранить').click();
  await expect.element(page.getByRole('heading', { name: 'Ли Вэй' })).toBeVisible();
});

test('a supplier who was added without a connection has an account at once', async () => {
  await openDevice('owner');
  openAccount(await saveSupplier({ name: 'Айгуль', region: 'bishkek', note: null }));
  await expect.element(page.getByText('Бишкек · KGS')).toBeVisible();
  await expect.element(page.getByText('Баланс закрыт')).toBeVisible();
  await expect.element(page.getByText('0 записей по выбранному типу')).toBeVisible();
});

test.each([
  [149, 149, 1],
  [150, 148, 0],
])(
  'with build %d out and %d still served, %d payments can be taken back',
  async (versionCode, min, count) => {
    await openDevice('owner');
    const asked = answerRequests(() => Response.json({ versionCode, minSupportedAppVersionCode: min }));
    await posDatabase.suppliers.put(testSupplier());
    await posDatabase.supplierPayments.put(testSupplierPayment());
    openAccount(testId(101));
    await expect.element(page.getByText('Поставщик должен нам')).toBeVisible();
    await expect.element(page.getByText('Баланс −5 CNY')).toBeVisible();
    await expect.poll(() => asked.length).toBeGreaterThan(0);
    // The answer may also be that nothing appears.
    await new Promise((resolve) => setTimeout(resolve, 100));
    await expect.poll(() => button('Сторнировать').elements()).toHaveLength(count);
  },
);

test('a seller is sent to his own start, and the way back does not lead here', async () => {
  await openDevice('seller');
  const router = openAccount(testId(101), 'seller');
  await expect.poll(() => router.state.location.pathname).toBe('/sales/new');
  await router.navigate(-1);
  expect(router.state.location.pathname).toBe('/products');
});

test('an address that leads to nobody leads back to the purchases', async () => {
  await openDevice('demo');
  const router = openAccount(testId(999));
  await expect.element(page.getByText('Поставщик не найден')).toBeVisible();
  await button('К закупам').click();
  expect(router.state.location.pathname).toBe('/purchases');
});
