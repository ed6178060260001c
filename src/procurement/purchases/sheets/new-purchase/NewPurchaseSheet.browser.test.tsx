import { afterEach, beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { posDatabase } from '../../../../store/database';
import { closeDevice } from '../../../../sync/test-modes';
import { openProcurementShop, readBooks, shopProduct, supplierId } from '../../../commands/shop-fixtures';
import { renderPurchaseSheets } from '../sheets-fixtures';

let view: Awaited<ReturnType<typeof renderPurchaseSheets>>;
const field = (name: string) => page.getByLabelText(name, { exact: true });
const button = (name: string) => page.getByRole('button', { name, exact: true });
const dialog = page.getByRole('dialog');

beforeEach(() => openProcurementShop('demo'));
afterEach(() => {
  view.unmount();
  closeDevice();
});

async function openNewPurchase() {
  view.shown().sheets.openPurchase();
  await expect.element(dialog).toBeVisible();
}

async function typeLine(quantity: string) {
  await field('Название *').fill('Куртка');
  await field('Штук в пачке *').fill('10');
  await field('Заказано, шт. *').fill(quantity);
  await field('Цена (CNY)').fill('12,5');
}

test('an order is refused with its reason and keeps what was typed; mended, it is there once', async () => {
  view = await renderPurchaseSheets();
  await openNewPurchase();
  await typeLine('0');
  await button('Сохранить').click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Количество должно быть больше нуля.');
  await field('Заказано, шт. *').fill('30');
  await expect.element(page.getByText('1 строка · 30 шт.')).toBeVisible();
  await button('Сохранить').dblClick();
  await expect.element(dialog).not.toBeInTheDocument();
  const { purchases, lines } = await readBooks();
  expect(purchases).toMatchObject([{ supplierId, mode: 'operational' }]);
  expect(lines).toMatchObject([
    { modelName: 'Куртка', orderedQuantityPieces: 30, orderedUnitPriceLocal: 125_000 },
  ]);
  await openNewPurchase();
  await expect.element(field('Название *')).toHaveValue('');
});

test('an order that was swept away opens again as it was, and is empty once it was given up', async () => {
  view = await renderPurchaseSheets();
  await openNewPurchase();
  await typeLine('30');
  await button('Строка закупа').click();
  await userEvent.keyboard('{Escape}');
  await expect.element(dialog).not.toBeInTheDocument();
  // The app was killed meanwhile.
  view.unmount();
  view = await renderPurchaseSheets();
  await openNewPurchase();
  await expect.element(field('Название *').first()).toHaveValue('Куртка');
  await expect.element(page.getByText('Строка 2')).toBeVisible();
  await button('Отмена').click();
  await openNewPurchase();
  await expect.element(field('Название *')).toHaveValue('');
});

test('a supplier who is added from the order is chosen in it', async () => {
  await posDatabase.suppliers.clear();
  view = await renderPurchaseSheets();
  await openNewPurchase();
  await expect
    .element(page.getByText('Сначала создайте поставщика, затем выберите его для закупа.'))
    .toBeVisible();
  await button('Добавить нового поставщика').click();
  await field('Имя поставщика').fill('Айгуль');
  await field('Регион и валюта').selectOptions('bishkek');
  await button('Сохранить').last().click();
  await expect.element(field('Поставщик')).toHaveDisplayValue('Айгуль');
  await expect.element(field('Цена (KGS)')).toBeVisible();
  expect((await readBooks()).purchases).toEqual([]);
});

test('a line takes the name of a product until another one is typed', async () => {
  view = await renderPurchaseSheets();
  await openNewPurchase();
  await page.getByText('Найти существующий товар').click();
  await dialog
    .last()
    .getByRole('button', { name: /2512 Классик/ })
    .click();
  await expect.element(field('Название *')).toHaveValue(shopProduct.modelName);
  await field('Название *').fill('2512');
  await expect.element(page.getByText('Найти существующий товар')).toBeVisible();
});
