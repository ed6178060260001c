import { afterEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { SyncMutation } from '../../domain/commands/sync-records';
import { addDaysToDayKey } from '../../domain/format/days';
import { closePageInTest, openPageInTest } from '../../session/page-in-test';
import { posDatabase } from '../../store/database';
import { storedMutation, testId, testSession } from '../../store/test-device';
import { colleagueCommandCode, unsentMutationStatuses } from '../../sync/queue/mutations';
import { closeDevice, openDevice } from '../../sync/test-modes';
import { correctProcurement } from '../commands/corrections';
import { purchaseFieldsOf } from '../commands/purchase-form';
import { savePurchase, setPurchaseEstimatedArrival } from '../commands/purchases';
import {
  lineInput,
  locationId,
  openProcurementShop,
  order,
  readBooks,
  receive,
  supplierId,
  today,
} from '../commands/shop-fixtures';
import { recordPurchaseShortage } from '../commands/shortages';
import { saveSupplier } from '../commands/suppliers';
import { testPurchase, testPurchaseLine, testReceipt } from '../procurement-fixtures';
import { PurchaseDetailPage } from './PurchaseDetailPage';

const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
const dialog = page.getByRole('dialog');

const purchasePage = { path: 'purchases/:purchaseId', Component: PurchaseDetailPage };
const openPurchase = (purchaseId: string, role?: 'seller') =>
  openPageInTest(purchasePage, `/purchases/${purchaseId}`, role);

afterEach(() => {
  closePageInTest();
  closeDevice();
});

test('prices are asked for in the money of the supplier that is chosen', async () => {
  await openProcurementShop('demo');
  await saveSupplier({ name: 'Айгуль', region: 'bishkek', note: null });
  openPurchase((await order()).purchaseId);
  await button('Изменить').first().click();
  await expect.element(page.getByLabelText('Цена (CNY)')).toHaveValue('10');
  await dialog.getByLabelText('Поставщик').selectOptions('Айгуль');
  await expect.element(page.getByLabelText('Цена (KGS)')).toHaveValue('10');
});

test('a supplier who was added without a connection stands in the form of his purchase', async () => {
  await openProcurementShop('owner');
  const newSupplierId = await saveSupplier({ name: 'Юсуф', region: 'china', note: null });
  const head = { mode: 'operational', orderedDayKey: today(), note: null } as const;
  openPurchase(await savePurchase({ ...head, supplierId: newSupplierId, lines: [lineInput()] }));
  await button('Изменить').first().click();
  await expect.element(dialog.getByLabelText('Поставщик')).toHaveValue(newSupplierId);
  await expect.element(dialog.getByRole('option', { name: 'Юсуф' })).toBeInTheDocument();
});

test('a note does not take back the price that another phone has set meanwhile', async () => {
  await openProcurementShop('demo');
  const { purchaseId } = await order({ orderedUnitPriceLocal: 600_000 });
  openPurchase(purchaseId);
  await button('Изменить').first().click();
  await dialog.getByLabelText('Заметка').first().fill('Звонить после обеда');

  const { purchases, lines } = await readBooks();
  const opened = purchases.flatMap((purchase) => purchaseFieldsOf(purchase, lines))[0];
  if (!opened) throw new Error('No purchase');
  const dearer = opened.lines.map((line) => ({ ...line, orderedUnitPriceLocal: 650_000 }));
  await savePurchase({ ...opened, purchaseId, lines: dearer, opened });

  await button('Сохранить').dblClick();
  await expect.element(dialog).not.toBeInTheDocument();
  const saved = await readBooks();
  expect(saved.purchases).toMatchObject([{ note: 'Звонить после обеда' }]);
  expect(saved.lines).toMatchObject([{ orderedUnitPriceLocal: 650_000 }]);
});

test('an order of a day that has not come yet can be changed, and only moved nearer', async () => {
  await openProcurementShop('demo');
  const [tomorrow, later] = [1, 2].map((days) => addDaysToDayKey(today(), days)) as [string, string];
  const head = { supplierId, mode: 'operational', note: null } as const;
  openPurchase(await savePurchase({ ...head, orderedDayKey: tomorrow, lines: [lineInput()] }));
  await button('Изменить').first().click();
  const day = dialog.getByLabelText('Дата заказа');
  await day.fill(later);
  await button('Сохранить').click();
  await expect.element(day).toHaveAccessibleDescription('Будущие даты недоступны.');
  await day.fill(tomorrow);
  await dialog.getByLabelText('Заметка').first().fill('Звонить после обеда');
  await button('Сохранить').click();
  await expect.element(dialog).not.toBeInTheDocument();
  expect((await readBooks()).purchases).toMatchObject([
    { orderedDayKey: tomorrow, note: 'Звонить после обеда' },
  ]);
});

test('pieces that came on top are written with their plus', async () => {
  await openProcurementShop('demo');
  const line = await order();
  await receive(line, 10);
  openPurchase(line.purchaseId);
  await button(/^Действия со строкой/).click();
  await button('Корректировка').click();
  await page.getByLabelText('Изменение количества, шт.', { exact: true }).fill('+5');
  await expect.element(page.getByLabelText('Локация')).not.toHaveValue('');
  await button('Сохранить').dblClick();
  await expect.element(dialog).not.toBeInTheDocument();
  await expect.element(page.getByText('+5 шт.')).toBeVisible();
  expect((await readBooks()).corrections).toHaveLength(1);

  // Phones without a minus among their digits.
  await button('Корректировка').click();
  await page.getByLabelText('Изменение количества, шт.', { exact: true }).fill('5');
  await button('Сменить знак: Изменение количества, шт.').click();
  await button('Сохранить').click();
  await expect.element(dialog).not.toBeInTheDocument();
  const corrected = (await readBooks()).corrections.map((correction) => correction.quantityDeltaPieces);
  expect(corrected).toEqual([5, -5]);
});

test('pieces taken back name the sum that belongs to them, as the field takes it, until it stands there', async () => {
  await openProcurementShop('demo');
  const line = await order({ orderedQuantityPieces: 10 });
  await receive(line, 10);
  openPurchase(line.purchaseId);
  await button(/^Действия со строкой/).click();
  await button('Корректировка').click();
  const pieces = page.getByLabelText('Изменение количества, шт.', { exact: true });
  const amount = page.getByLabelText('Изменение суммы (CNY)', { exact: true });
  const notice = page.getByText('Приняли по ошибке?');
  // Far too much, as while a finger lies on a key, breaks nothing.
  for (const slip of ['-9007199254740991', '9007199254740991']) await pieces.fill(slip);
  await expect.element(notice).not.toBeInTheDocument();
  await pieces.fill('4');
  await expect.element(page.getByText('Нашлись ещё штуки?')).toHaveTextContent('сумму: 40 CNY.');
  await pieces.fill('-3');
  await expect.element(notice).toHaveTextContent('сумму: -30 CNY.');
  await amount.fill('-3');
  await expect.element(notice).toBeVisible();
  // Phones without a minus begin with the sign.
  await amount.fill('');
  await button('Сменить знак: Изменение суммы (CNY)').click();
  await amount.click();
  await userEvent.keyboard('30');
  await expect.element(amount).toHaveValue('-30');
  await expect.element(notice).not.toBeInTheDocument();
});

test('whoever deletes a shortage of which pieces were found and paid is told to check the account', async () => {
  await openProcurementShop('demo');
  const line = await order({ orderedQuantityPieces: 10 });
  await receive(line, 7);
  const entry = { ...line, dayKey: today(), note: null };
  await recordPurchaseShortage({ ...entry, quantityPieces: 3 });
  openPurchase(line.purchaseId);
  await page.getByText('История строки').click();
  await button('Удалить недостачу').click();
  await expect.element(dialog.getByText('Проверьте остаток')).toBeVisible();
  await correctProcurement({ ...entry, quantityDeltaPieces: 2, amountLocalDelta: 200_000, locationId });
  await expect.element(dialog.getByText('проверьте счёт поставщика')).toBeVisible();
});

test('a correction whose sheet lay open overnight is of today', async () => {
  await openProcurementShop('demo');
  openPurchase((await order()).purchaseId);
  await button(/^Действия со строкой/).click();
  await button('Корректировка').click();
  vi.setSystemTime(Date.now() + 86_400_000);
  window.dispatchEvent(new Event('focus'));
  await expect.element(dialog.getByLabelText('Дата')).toHaveValue(today());
});

test('a search whose field has gone hides nothing', async () => {
  await openProcurementShop('demo');
  const colors = ['Красный', 'Синий', 'Белый', 'Чёрный'];
  const purchaseId = await savePurchase({
    supplierId,
    mode: 'operational',
    orderedDayKey: today(),
    note: null,
    lines: colors.map((color) => lineInput({ color })),
  });
  openPurchase(purchaseId);
  await page.getByRole('searchbox').fill('крас');
  await expect.poll(() => button(/^Действия со строкой/).elements()).toHaveLength(1);
  await button(/^Действия со строкой/).click();
  await button('Удалить строку').click();
  await dialog.getByRole('button', { name: 'Удалить строку' }).dblClick();
  await expect.element(page.getByText('Синий')).toBeVisible();
  expect(button(/^Действия со строкой/).elements()).toHaveLength(3);
  await expect.element(page.getByRole('searchbox')).not.toBeInTheDocument();
  await expect.element(page.getByText('Строки не найдены')).not.toBeInTheDocument();
});

async function openPurchaseWithReceipt(fields: Partial<SyncMutation>): Promise<void> {
  await openDevice('owner');
  await posDatabase.purchases.put(testPurchase());
  await posDatabase.purchaseLines.put(testPurchaseLine());
  await posDatabase.syncMutations.put(
    storedMutation(
      {
        type: 'purchase.receive',
        payload: {
          purchase: testPurchase(),
          line: testPurchaseLine({ modelName: 'Куртка' }),
          receipt: testReceipt({ receivedQuantityPieces: 12 }),
          cargoItem: null,
          product: null,
          variant: null,
          lot: null,
          movement: null,
        },
      },
      { id: testId(201), authoritativeRefreshAt: 1, ...fields },
    ),
  );
  openPurchase(testId(102));
  await expect.element(page.getByRole('alert')).toHaveTextContent(/Куртка · 12 шт/);
}

test('a receipt that was refused is named before it is given up, and then the purchase is free again', async () => {
  await openPurchaseWithReceipt({ status: 'rejected' });
  await expect.element(page.getByText('Сервер отклонил локальное изменение.')).toBeVisible();
  await expect.element(button('Изменить').first()).toBeDisabled();
  await button('Вернуть закуп к данным сервера').click();
  await button('Вернуть').dblClick();
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  await expect.element(button('Изменить').first()).toBeEnabled();
});

test('what another owner has received and not sent is sent from here, and not given up', async () => {
  await openPurchaseWithReceipt({
    status: 'conflict',
    lastErrorCode: colleagueCommandCode,
    userId: testId(77),
  });
  await expect.element(button('Вернуть закуп к данным сервера')).not.toBeInTheDocument();
  await button('Отправить').click();
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  const receipt = await posDatabase.syncMutations.get(testId(201));
  expect(receipt?.userId).toBe(testSession().user.id);
  // It may be on its way by now.
  expect(unsentMutationStatuses).toContain(receipt?.status);
});

test('a purchase that never was is deleted, and the way back does not lead to it', async () => {
  await openProcurementShop('demo');
  const router = openPurchase((await order()).purchaseId);
  await button(/^Исправить или убрать закуп/).click();
  await button('Удалить ошибочный закуп').click();
  await button('Удалить закуп').dblClick();
  await expect.poll(() => router.state.location.pathname).toBe('/purchases');
  expect((await readBooks()).purchases).toEqual([]);
  await router.navigate(-1);
  expect(router.state.location.pathname).toBe('/products');
});

test('a receipt is looked at and taken back from there', async () => {
  await openProcurementShop('demo');
  const line = await order();
  await receive(line, 10);
  openPurchase(line.purchaseId);
  await button(/^История строки/).click();
  await button(/^Подробнее о приёме/).click();
  await expect.element(dialog).toHaveTextContent('Без карго');
  await button('Аннулировать приём').click();
  await dialog.getByRole('button', { name: 'Аннулировать' }).dblClick();
  await expect.element(page.getByText(/Аннулировано/)).toBeVisible();
  await expect.element(button('Аннулировать')).not.toBeInTheDocument();
});

test('a purchase whose goods are in stock is only put away together with its amount', async () => {
  await openProcurementShop('owner');
  const line = await order();
  await receive(line, 10);
  openPurchase(line.purchaseId);
  await button('Убрать закуп из работы').click();
  await expect.element(page.getByRole('radio', { name: /^Ошибочный дубль/ })).toBeDisabled();
  await expect.element(button('Убрать закуп')).toBeDisabled();
  await page.getByLabelText('Причина').fill('Привезли в другой магазин');
  await button('Убрать закуп').dblClick();
  await expect.element(page.getByText(/^Привезли в другой магазин · /)).toBeVisible();
  await expect.element(button('Изменить')).not.toBeInTheDocument();
});

test('a seller is sent to his own start before anything is read', async () => {
  await openDevice('seller');
  await posDatabase.purchases.put(testPurchase());
  const router = openPurchase(testId(102), 'seller');
  await expect.poll(() => router.state.location.pathname).toBe('/sales/new');
  await router.navigate(-1);
  expect(router.state.location.pathname).toBe('/products');
});

test('the expected day is set with the button alone, and says when it has passed', async () => {
  await openProcurementShop('demo');
  const { purchaseId } = await order();
  openPurchase(purchaseId);
  await expect.element(page.getByText('Не указана')).toBeVisible();
  await button('Указать').click();
  await dialog.getByLabelText('Ожидаемая дата').fill('2026-12-21');
  await userEvent.keyboard('{Escape}');
  await expect.element(dialog).not.toBeInTheDocument();
  await button('Указать').click();
  await dialog.getByLabelText('Ожидаемая дата').fill('2026-12-21');
  await button('Сохранить').click();
  await expect.element(page.getByText('Просрочено · 21.12.2026')).toBeVisible();

  // A day that another phone has set meanwhile stays, while this one is only looked at.
  await button('Изменить').last().click();
  await setPurchaseEstimatedArrival({ purchaseId, estimatedArrivalDayKey: '2027-01-10' });
  await button('Сохранить').click();
  await expect.element(page.getByText('10.01.2027')).toBeVisible();
});
