import { afterEach, beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { addDaysToDayKey } from '../../../domain/format/days';
import { closeDevice } from '../../../sync/test-modes';
import { openProcurementShop, order, readBooks, supplierId, today } from '../../commands/shop-fixtures';
import { createSupplierPayment } from '../../commands/supplier-payments';
import { renderPurchaseSheets } from './sheets-fixtures';

let view: Awaited<ReturnType<typeof renderPurchaseSheets>>;
const button = (name: string) => page.getByRole('button', { name, exact: true });
const dialog = page.getByRole('dialog');

beforeEach(() => openProcurementShop('owner'));
afterEach(() => {
  view.unmount();
  closeDevice();
});

test('the whole debt is what is still owed now, not what another phone has paid already', async () => {
  await order();
  view = await renderPurchaseSheets();
  const [supplier] = view.shown().overview.supplierRows;
  view.shown().sheets.openPayment(supplier as NonNullable<typeof supplier>);
  await expect.element(page.getByText('300 CNY')).toBeVisible();
  await createSupplierPayment({ supplierId, amountLocal: 2_000_000, dayKey: today(), note: null });
  await expect.element(page.getByText('100 CNY')).toBeVisible();
  await button('Весь долг').click();
  await button('Записать').dblClick();
  await expect.element(dialog).not.toBeInTheDocument();
  expect((await readBooks()).payments.map(({ amountLocal }) => amountLocal)).toEqual([2_000_000, 1_000_000]);
});

test.each([
  { form: 'payment', date: 'Дата оплаты', save: 'Записать' },
  { form: 'shortage', date: 'Дата недостачи', save: 'Зафиксировать' },
  { form: 'receipt', date: 'Дата приёма', save: 'Принять' },
  { form: 'order', date: 'Дата заказа', save: 'Сохранить' },
])('what has not happened yet is not booked, and the day says so: $form', async ({ form, date, save }) => {
  await order();
  view = await renderPurchaseSheets();
  const { sheets, overview } = view.shown();
  const [row] = overview.transitLineRows;
  const [supplier] = overview.supplierRows;
  if (!row || !supplier) throw new Error('Nothing was ordered');
  const open: Record<string, () => void> = {
    payment: () => sheets.openPayment(supplier),
    shortage: () => sheets.openShortage(row),
    receipt: () => sheets.openReceive(row),
    order: () => sheets.openPurchase(),
  };
  open[form]?.();
  const day = page.getByLabelText(date);
  await day.fill(addDaysToDayKey(today(), 1));
  await button(save).click();
  await expect.element(day).toHaveAccessibleDescription('Будущие даты недоступны.');
});

test('no more can be missing than lies in no cargo', async () => {
  await order({ orderedQuantityPieces: 10 });
  view = await renderPurchaseSheets();
  const [row] = view.shown().overview.transitLineRows;
  view.shown().sheets.openShortage(row as NonNullable<typeof row>);
  const quantity = page.getByLabelText('Количество');
  await expect.element(quantity).toHaveValue(10);
  await quantity.fill('11');
  await button('Зафиксировать').click();
  await expect.element(quantity).toHaveFocus();
  await quantity.fill('3');
  await userEvent.wheel(quantity, { delta: { y: 100 } });
  await expect.element(quantity).toHaveFocus();
  await button('Зафиксировать').click();
  await expect.element(dialog).not.toBeInTheDocument();
  expect((await readBooks()).shortages).toMatchObject([{ quantityPieces: 3 }]);
});
