import type { Page } from 'playwright';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest';
import { type BuiltApp, serveBuiltApp, textOfPrint } from './app';

let app: BuiltApp;
let page: Page;
const pageErrors: string[] = [];

beforeAll(async () => {
  app = await serveBuiltApp();
});
afterAll(() => app.close());

beforeEach(async () => {
  pageErrors.length = 0;
  page = await app.openDemo();
  page.on('pageerror', ({ message }) => pageErrors.push(message));
  await page.getByRole('link', { name: 'Операции' }).click();
  // The demo's own draft has loaded.
  await button(/^Изменить заметку/).waitFor();
  await button('Создать новый черновик').click();
  await button('Выбрать клиента').waitFor();
});
afterEach(async () => {
  await page?.context().close();
  expect(pageErrors).toEqual([]);
});

const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
const sheet = () => page.getByRole('dialog').last();
const inSheet = (name: string | RegExp) => sheet().getByRole('button', { name, exact: true });
const sheetsGone = () => page.getByRole('dialog').first().waitFor({ state: 'detached' });
const line = (name: string) => page.getByRole('region', { name });
const chooseOption = (name: string) => page.getByText(name, { exact: true }).first().click();
const textOf = async (place: { innerText: () => Promise<string> }) =>
  (await place.innerText()).replace(/\s+/g, ' ');
const summary = () => textOf(page.locator('[data-summary-bar]'));

/** What stands on screen follows a tap at once, but not within the same instant. */
const expectText = (read: () => Promise<string>, text: string | RegExp) => expect.poll(read).toMatch(text);

async function addGoods(search: string, color: RegExp, packSize: string) {
  await button('Добавить товар').click();
  await sheet().getByPlaceholder(/Поиск/).fill(search);
  await sheet().getByRole('button', { name: color }).click();
  await sheet().getByLabel('Штук в пачке').fill(packSize);
  await inSheet('Добавить пачку').click();
  await sheetsGone();
}

async function payWith(sum: string) {
  await button('Оформить продажу').click();
  await sheet().getByText('Часть', { exact: true }).click();
  await sheet().getByLabel('Получено сейчас').fill(sum);
  await inSheet('Провести').dblclick();
  await sheetsGone();
}

test('sells to a new customer for a part of the money, through quick taps and reloads', async () => {
  await addGoods('234', /Синий/, '2');
  await addGoods('251', /Чёрный/, '1');

  // 2 + 2 + 2 pieces, 195 000 − 3 × 5 000, and the phone is reloaded at once.
  await button('Увеличить количество товара 2345 Лён (Синий)').dblclick();
  await button(/^Уменьшить цену на .* за 2345 Лён/).click({ clickCount: 3 });
  await page.reload();
  await expectText(() => textOf(line('2345 Лён (Синий)')), /180 000 сум.* 6 шт\. 1 080 000 сум/);
  await expectText(summary, /Итого · 7 шт\..*1 330 000 сум/);

  await button('Выбрать клиента').click();
  await sheet().getByPlaceholder(/Поиск/).fill('Азиз ака');
  await inSheet('Создать нового клиента').click();
  await inSheet('Сохранить и выбрать').dblclick();
  await sheetsGone();
  await button('Добавить заметку').click();
  await page.getByPlaceholder('Заметка к операции').pressSequentially('Заберёт завтра');
  await page.reload();
  await expectText(() => textOf(button(/^Изменить заметку/)), 'Заберёт завтра');

  await button('Оформить продажу').click();
  const printed = await textOfPrint(page, () => inSheet(/^Распечатать|Печать/).click());
  expect(printed).toMatch(/Азиз ака.*7 шт\..*Заберёт завтра.*1 330 000 сум/);
  await inSheet('Закрыть').click();
  await sheetsGone();

  await payWith('330000');
  await page.getByText(/Продажа оформлена. Создан долг 1\s000\s000 сум/).waitFor();

  // Sold once, whatever was tapped twice: that is what he owes now.
  await button('Выбрать клиента').click();
  await expectText(() => textOf(sheet().getByRole('button', { name: /Азиз ака/ })), 'Долг 1 000 000 сум');
});

test('a note survives a switch to another draft and the way out of the screen', async () => {
  await button('Добавить заметку').click();
  const field = page.getByPlaceholder('Заметка к операции');
  await field.pressSequentially('До  обеда');
  await page.getByRole('button', { name: /^Демо-клиент 3/ }).click();
  await expectText(() => textOf(button(/^Изменить заметку/)), /Показать новые размеры/);
  await page.getByRole('button', { name: /^Опт/ }).click();
  await expectText(() => textOf(button(/^Изменить заметку/)), 'До обеда');

  await button(/^Изменить заметку/).click();
  await field.fill('До обеда, наличными');
  await page.goBack();
  await page.getByRole('link', { name: 'Операции' }).click();
  await expectText(() => textOf(button(/^Изменить заметку/)), 'До обеда, наличными');
});

test('corrects a finalized sale: the old one gives way to the new one', async () => {
  await addGoods('234', /Синий/, '2');
  await button('Выбрать клиента').click();
  await sheet()
    .getByRole('button', { name: /Демо-клиент 1/ })
    .click();
  await sheetsGone();
  await payWith('90000');
  await page.getByText(/Создан долг 300\s000 сум/).waitFor();

  await page.getByRole('link', { name: 'Сегодня' }).click();
  await page
    .getByRole('button', { name: /Демо-клиент 1/ })
    .first()
    .click();
  await button('Исправить').click();
  await page.getByRole('heading', { name: 'Исправление оформленной продажи' }).waitFor();
  await button(/^Уменьшить количество/).click();
  await page.reload();
  await button('Проверить исправление').click();
  await inSheet(/^Сохранить/).dblclick();
  await page
    .getByText(/исправлен/i)
    .first()
    .waitFor();

  await button('Выбрать клиента').click();
  await expectText(() => textOf(sheet().getByRole('button', { name: /Демо-клиент 1/ })), 'Долг 105 000 сум');
});

test('takes goods back, and a removed line can be had again', async () => {
  await chooseOption('Возврат');
  await addGoods('234', /Синий/, '3');
  await addGoods('kid', /Розовый/, '1');

  await button('Удалить Kids Soft (Розовый)').click();
  await inSheet('Удалить').dblclick();
  await expectText(summary, /Итого · 3 шт\..*585 000 сум/);
  await button('Отменить').click();
  await expectText(summary, /Итого · 4 шт\..*695 000 сум/);

  await button('Оформить возврат').click();
  await inSheet('Оформить возврат').dblclick();
  await page.getByText('Возврат оформлен. Товар вернулся в магазин.').waitFor();
  await expectText(() => textOf(page.getByRole('navigation', { name: 'Черновики продаж' })), /Опт$/);
});
