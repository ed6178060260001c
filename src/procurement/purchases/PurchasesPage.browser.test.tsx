import { useParams } from 'react-router';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { addDaysToDayKey, toDayKey } from '../../domain/format/days';
import { buildStoreLocation } from '../../domain/records/locations';
import { closePageInTest, openPageInTest } from '../../session/page-in-test';
import { posDatabase } from '../../store/database';
import { testId, testNow, testStore } from '../../store/test-device';
import { closeDevice, openDevice } from '../../sync/test-modes';
import { PurchaseDetailPage } from '../detail/PurchaseDetailPage';
import {
  testCargo,
  testCargoItem,
  testPurchase,
  testPurchaseLine,
  testReceipt,
  testSupplier,
} from '../procurement-fixtures';
import { PurchasesPage } from './PurchasesPage';

const tab = (name: RegExp) => page.getByRole('tab', { name });
const button = (name: string) => page.getByRole('button', { name, exact: true });
const today = toDayKey(testNow);
const yesterday = addDaysToDayKey(today, -1);

const openPurchases = (address = '/purchases', role?: 'seller') =>
  openPageInTest({ path: 'purchases', Component: PurchasesPage }, address, role);

function ListOrPurchase() {
  return useParams().purchaseId ? <PurchaseDetailPage /> : <PurchasesPage />;
}

/** Each supplier has one order of ten pieces; the first is expected since yesterday. */
async function orderFromTwo() {
  await posDatabase.suppliers.bulkPut([testSupplier(), testSupplier({ id: testId(201), name: 'Чэнь, Иу' })]);
  await posDatabase.purchases.bulkPut([
    testPurchase({ orderedDayKey: today, estimatedArrivalDayKey: yesterday }),
    testPurchase({ id: testId(202), supplierId: testId(201), orderedDayKey: '2020-01-01' }),
  ]);
  await posDatabase.purchaseLines.bulkPut([
    testPurchaseLine(),
    testPurchaseLine({ id: testId(203), purchaseId: testId(202), modelName: 'Ремни' }),
  ]);
}

beforeEach(async () => {
  await openDevice('owner');
});

afterEach(() => {
  closePageInTest();
  closeDevice();
});

test('the address leads to a section, and follows along without a way back to each', async () => {
  const router = openPurchases('/purchases?tab=cargo&from=tour');
  await expect.element(tab(/^Карго/)).toHaveAttribute('aria-selected', 'true');
  await tab(/^Поставщики/).click();
  expect(router.state.location.search).toBe('?tab=suppliers&from=tour');
  await button('Открыть отчёт по закупам').click();
  await expect.element(page.getByText('Данных для отчёта пока нет')).toBeVisible();
  await button('Закрыть отчёт').click();
  await expect.element(tab(/^Поставщики/)).toHaveAttribute('aria-selected', 'true');
  await tab(/^К приёмке/).click();
  expect(router.state.location.search).toBe('?from=tour');
  await router.navigate(-1);
  expect(router.state.location.pathname).toBe('/products');
});

test('the way up from a purchase leads to the section that it was opened from, and not back into it', async () => {
  const router = openPageInTest({ path: 'purchases/:purchaseId?', Component: ListOrPurchase }, '/purchases');
  await tab(/^Поставщики/).click();
  await expect.element(tab(/^Поставщики/)).toHaveAttribute('aria-selected', 'true');
  await router.navigate('/purchases/nobody');
  await button('К закупам').click();
  await expect.element(tab(/^Поставщики/)).toHaveAttribute('aria-selected', 'true');
  await router.navigate(-1);
  expect(router.state.location).toMatchObject({ pathname: '/purchases', search: '?tab=suppliers' });
});

test('whoever comes back from a purchase finds the list as he left it; opened anew it begins anew', async () => {
  await orderFromTwo();
  const router = openPageInTest(
    { path: 'purchases/:purchaseId?', Component: ListOrPurchase },
    '/purchases?tab=purchases',
  );
  const search = page.getByRole('searchbox');
  await search.fill('ремни');
  await page.getByRole('link', { name: /Ремни/ }).click();
  await button('К закупам').click();
  await expect.element(search).toHaveValue('ремни');
  await page.getByRole('link', { name: /Ремни/ }).click();
  await expect.element(button('К закупам')).toBeVisible();
  await router.navigate(-1);
  await expect.element(search).toHaveValue('ремни');
  await router.navigate('/products');
  await expect.element(search).not.toBeInTheDocument();
  await router.navigate('/purchases?tab=purchases');
  await expect.element(search).toHaveValue('');
});

test('a seller is sent to his own start', async () => {
  const router = openPurchases('/purchases', 'seller');
  await expect.poll(() => router.state.location.pathname).toBe('/sales/new');
});

test('a search that finds nothing of the chosen supplier goes back to all of them', async () => {
  await orderFromTwo();
  openPurchases();
  await expect.element(page.getByText(/^Просрочено/)).toBeVisible();
  await button('Чэнь, Иу 1').click();
  await expect.element(page.getByRole('article')).toHaveTextContent('Ремни');
  await page.getByLabelText('Поиск в поставках').fill('классик');
  await expect.element(page.getByRole('article')).toHaveTextContent('2512 Классик');
  await page.getByLabelText('Поиск в поставках').fill('');
  await expect.element(button('Все поставщики 2')).toHaveAttribute('aria-pressed', 'true');
  expect(page.getByRole('article').elements()).toHaveLength(2);
});

test.each([
  ['receiving', 'Недостача', 'Дата недостачи'],
  ['suppliers', 'Оплата', 'Дата оплаты'],
])(
  'a form in "%s" that lay open overnight is of today, unless its day was chosen',
  async (tabName, action, label) => {
    await orderFromTwo();
    openPurchases(`/purchases?tab=${tabName}`);
    await button(action).first().click();
    const day = page.getByLabelText(label);
    for (const nights of [0, 1]) {
      vi.setSystemTime(testNow + nights * 86_400_000);
      window.dispatchEvent(new Event('focus'));
      await expect.element(day).toHaveValue(addDaysToDayKey(today, nights));
    }
    await day.fill(yesterday);
    vi.setSystemTime(testNow + 2 * 86_400_000);
    window.dispatchEvent(new Event('focus'));
    await expect.element(day).toHaveValue(yesterday);
  },
);

test('goods that all lie in a cargo are shown the way there, each by its colour', async () => {
  await posDatabase.suppliers.put(testSupplier());
  await posDatabase.purchases.put(testPurchase());
  await posDatabase.purchaseLines.put(testPurchaseLine({ color: 'Белый' }));
  await posDatabase.procurementCargoes.put(testCargo({ label: 'A-14' }));
  await posDatabase.procurementCargoItems.put(testCargoItem({ allocatedQuantityPieces: 10 }));
  openPurchases();
  await button('Открыть карго').click();
  await expect.element(page.getByRole('heading', { name: 'A-14' })).toBeVisible();
  await expect.element(page.getByRole('region', { name: 'A-14' })).toHaveTextContent('Белый · Ли Вэй');
  await button('Принять').click();
  await expect.element(page.getByRole('dialog')).toHaveTextContent('Белый · Ли Вэй');
});

test('filters hold the list, its report and the count, until they are reset', async () => {
  await orderFromTwo();
  openPurchases('/purchases?tab=purchases');
  await expect.element(page.getByText('2 закупа')).toBeVisible();
  await button('Изменить фильтры: Все поставщики · всё время').click();
  await button('7 дней').click();
  await page.getByRole('button', { name: /Выбрать/ }).click();
  await button('Чэнь, Иу').click();
  await button('Готово').click();
  await expect.element(page.getByText('По выбранным фильтрам закупов нет')).toBeVisible();
  await button('Сбросить фильтры').click();
  await expect.element(page.getByRole('link', { name: /Ремни/ })).toBeVisible();
});

test('a receipt that was taken back stays among the received, with its source and its purchase', async () => {
  await orderFromTwo();
  await posDatabase.procurementCargoes.put(testCargo({ cargoKind: 'press', label: 'A1' }));
  await posDatabase.procurementCargoItems.put(testCargoItem());
  const place = buildStoreLocation(1, { id: testId(77), key: 'chorsu', label: 'Зал' });
  await posDatabase.stockLocations.put(place);
  await posDatabase.stores.put(testStore({ name: 'Чорсу', primaryStockLocationId: place.id }));
  await posDatabase.purchaseReceipts.put(
    testReceipt({ cargoItemId: testId(109), locationId: place.id, voidedAt: testNow }),
  );
  const router = openPurchases();
  await tab(/^Получено/).click();
  await expect.element(page.getByText('1 операция приёмки')).toBeVisible();
  const row = page.getByRole('button', { name: /^Детали приёма: 2512 Классик/ });
  await expect.element(row).toHaveTextContent('Аннулировано');
  await expect.element(row).toHaveTextContent('Пресс · A1');
  await row.click();
  await expect.element(page.getByText('Чорсу', { exact: true })).toBeVisible();
  await page.getByRole('link', { name: 'Открыть закуп' }).click();
  expect(router.state.location.pathname).toBe(`/purchases/${testId(102)}`);
});
