import type { Locator, Page } from 'playwright';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest';
import { type BuiltApp, serveBuiltApp } from './app';

// Taps by their place on the glass, as a thumb gives them: nobody looks again between two of them.

/** Nobody taps a row that came under his thumb before he has read it. */
const readingMs = 450;

interface Spot {
  x: number;
  y: number;
}

let app: BuiltApp;
let page: Page;

beforeAll(async () => {
  app = await serveBuiltApp();
});
afterAll(() => app.close());
beforeEach(async () => {
  page = await app.openDemo();
  await page.getByRole('link', { name: 'Операции' }).tap();
  await button(/^Изменить заметку/).waitFor();
  await button('Создать новый черновик').tap();
  await button('Выбрать клиента').waitFor();
});
afterEach(() => page?.context().close());

const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
const sheet = () => page.getByRole('dialog').last();
const inSheet = (name: string | RegExp) => sheet().getByRole('button', { name, exact: true });
const sheetsGone = () => page.locator('[data-mobile-sheet-overlay]').first().waitFor({ state: 'detached' });
const option = (name: string) => page.locator('label').filter({ hasText: name }).last();
const draftTabs = () => page.getByRole('navigation', { name: 'Черновики продаж' });
const pause = (ms: number) => page.waitForTimeout(ms);

async function spotOf(control: Locator): Promise<Spot> {
  const box = await control.boundingBox();
  if (box === null) throw new Error('It is not on screen.');
  return { x: box.x + box.width / 2, y: box.y + box.height / 2 };
}

/** A pressed button shrinks by a hair, so a pixel is no jump. */
function expectSamePlaces(now: readonly Spot[], before: readonly Spot[]) {
  const jumps = now.map(({ x, y }, index) =>
    Math.hypot(x - (before[index]?.x ?? 0), y - (before[index]?.y ?? 0)),
  );
  expect(Math.max(...jumps)).toBeLessThan(2);
}

async function tap({ x, y }: Spot, { times = 1, everyMs = 0 } = {}): Promise<void> {
  for (let count = 0; count < times; count += 1) {
    if (count > 0) await pause(everyMs);
    await page.touchscreen.tap(x, y);
  }
}

async function addGoods(search: string, packSize: string) {
  await button('Добавить товар').tap();
  await sheet().getByPlaceholder(/Поиск/).fill(search);
  await sheet()
    .getByRole('button', { name: /^Добавить товар/ })
    .last()
    .tap();
  await sheet().getByLabel('Штук в пачке').fill(packSize);
  await inSheet('Добавить пачку').tap();
  await sheetsGone();
  await scrollingEnds();
}

/** A line that was just added glides into view, and with it everything that stands beside it. */
async function scrollingEnds() {
  await page.evaluate(async () => {
    let place = Number.NaN;
    while (place !== window.scrollY) {
      place = window.scrollY;
      await new Promise((resolve) => setTimeout(resolve, 300));
    }
  });
}

async function chooseCustomer(name: RegExp) {
  await button(/^(Выбрать|Сменить) клиента/).tap();
  await pause(readingMs);
  await sheet().getByRole('button', { name }).tap();
  await sheetsGone();
}

async function openCheckout() {
  await button('Оформить продажу').tap();
  await sheet().getByText('Итого').waitFor();
}

test('«−» counts down on one spot, also while the stock warning goes', async () => {
  await addGoods('234', '2');
  await addGoods('251', '1');
  await addGoods('kid', '1');
  await page.evaluate(() => window.scrollTo(0, 200));
  await button(/^Добавить 5 пачек товара 2345/).tap();
  await page.getByText('Не хватает товара').waitFor();
  await tap(await spotOf(button(/^Уменьшить количество товара 2345/)), { times: 10, everyMs: 40 });
  await page.getByText('Итого · 4 шт.').waitFor();
});

test('the first stock warning of a line leaves the lines below it where they are', async () => {
  await addGoods('234', '2');
  await addGoods('251', '1');
  const below = button(/^Увеличить количество товара 2512/);
  const before = await spotOf(below);
  await button(/^Добавить 5 пачек товара 2345/).tap();
  await page.getByText('Количество больше остатка в магазине.').waitFor();
  expectSamePlaces([await spotOf(below)], [before]);
});

test('a pull at the top takes the app from nobody who is offline', async () => {
  const finger = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: Spot[]) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints });
  await page.context().setOffline(true);
  await touch('touchStart', { x: 195, y: 300 });
  await touch('touchMove', { x: 195, y: 800 });
  await touch('touchEnd');
  await pause(1_000);
  expect(await button('Добавить товар').count()).toBe(1);
});

test('text of double size pushes nothing off the screen', async () => {
  await chooseCustomer(/Демо-клиент 2/);
  await page.addStyleTag({ content: 'html { font-size: 200% }' });
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(390);
});

test('«+» before the drafts are loaded opens a new one as soon as they are', async () => {
  await addGoods('234', '2');
  const otherWindow = await page.context().newPage();
  await otherWindow.goto(page.url());
  const release = await holdDrafts(otherWindow);
  await page.reload();
  await button('Создать новый черновик').tap();
  expect(
    await draftTabs()
      .getByRole('button', { name: /^Убрать/ })
      .count(),
  ).toBe(0);
  await release();
  await expect
    .poll(() =>
      draftTabs()
        .getByRole('button', { name: /^Убрать/ })
        .count(),
    )
    .toBe(3);
  await page.getByText('Нет товаров').waitFor();
});

/** Nobody can read the drafts until they are released, as on a phone that is busy. */
async function holdDrafts(window: Page): Promise<() => Promise<void>> {
  const held = await window.evaluateHandle(async () => {
    const [{ name = '' } = {}] = await indexedDB.databases();
    const opening = indexedDB.open(name);
    await new Promise((resolve) => opening.addEventListener('success', resolve));
    const transaction = opening.result.transaction('saleDrafts', 'readwrite');
    transaction.addEventListener('complete', () => opening.result.close());
    const hold = { isOver: false };
    const goOn = () => {
      if (!hold.isOver) transaction.objectStore('saleDrafts').count().onsuccess = goOn;
    };
    goOn();
    return hold;
  });
  return () =>
    held.evaluate((hold) => {
      hold.isOver = true;
    });
}

test('«+» stays under the thumb, and however often it is tapped in a hurry, one draft opens', async () => {
  await addGoods('234', '2');
  await chooseCustomer(/Демо-клиент 2/);
  await page.evaluate(() => window.scrollTo(0, 0));
  const before = await spotOf(button('Создать новый черновик'));
  await tap(before, { times: 4, everyMs: 60 });
  await page.getByText('Нет товаров').waitFor();
  await pause(600);
  expect(await page.getByRole('dialog').count()).toBe(0);
  expect(
    await draftTabs()
      .getByRole('button', { name: /^Убрать/ })
      .count(),
  ).toBe(3);
  expectSamePlaces([await spotOf(button('Создать новый черновик'))], [before]);
});

test('a tap beside the checkout does not forget that he sells on debt', async () => {
  await addGoods('234', '2');
  await chooseCustomer(/Демо-клиент 2/);
  await openCheckout();
  await option('Долг').tap();
  await tap({ x: 195, y: 30 });
  await sheetsGone();
  await addGoods('kid', '1');
  await page.reload();
  await openCheckout();
  await inSheet('В долг').waitFor();
  await inSheet('Закрыть').tap();
  await sheetsGone();

  // Another customer has another checkout.
  await chooseCustomer(/Демо-клиент 1/);
  await openCheckout();
  await inSheet('Оплатить').waitFor();
});

test('a repeated sale is refused with its reason', async () => {
  for (const _sale of ['first', 'second']) {
    if ((await button('Добавить товар').count()) > 0) await addSameGoods();
    await chooseCustomer(/Демо-клиент 2/);
    await openCheckout();
    await inSheet('Оплатить').tap();
    await page.getByText(/Продажа оформлена|уже оформлена сегодня/).waitFor();
    await pause(500);
  }
  await sheet()
    .getByText(/Такая продажа для этого клиента уже оформлена сегодня/)
    .waitFor();
});

/** Its pack size is known from the second time on. */
async function addSameGoods() {
  await button('Добавить товар').tap();
  await sheet().getByPlaceholder(/Поиск/).fill('234');
  await sheet()
    .getByRole('button', { name: /^Добавить товар/ })
    .last()
    .tap();
  const packSize = sheet().getByLabel('Штук в пачке');
  await packSize.or(page.getByText('Итого · 1 шт.')).first().waitFor();
  if ((await packSize.count()) > 0) {
    await packSize.fill('1');
    await inSheet('Добавить пачку').tap();
  }
  await sheetsGone();
}

test('whoever taps «Оплатить» on and on stays and reads that the sale is booked', async () => {
  await addGoods('234', '2');
  await openCheckout();
  await tap(await spotOf(inSheet('Оплатить')), { times: 8, everyMs: 150 });
  await page.getByText(/^Продажа оформлена/).waitFor();
  expect(new URL(page.url()).pathname).toBe('/sales/new');

  // Also when he leaves the screen right away.
  await page.getByRole('link', { name: 'Клиенты' }).click();
  await button('Создать новый черновик').waitFor({ state: 'detached' });
  await page.getByText(/^Продажа оформлена/).waitFor();
});

test('the notice of a booked sale comes and goes without moving the screen', async () => {
  const places = async () => [await spotOf(option('Продажа')), await spotOf(button('Добавить товар'))];
  const before = await places();
  await addGoods('234', '2');
  await openCheckout();
  await inSheet('Оплатить').tap();
  const notice = page.getByText(/^Продажа оформлена/);
  await notice.waitFor();
  await page.getByText('Нет товаров').waitFor();
  expectSamePlaces(await places(), before);
  await notice.waitFor({ state: 'detached' });
  expectSamePlaces(await places(), before);
});

test('the payment switch stays under the thumb at the end of a scrolled checkout', async () => {
  await addGoods('234', '2');
  await addGoods('251', '3');
  await page.setViewportSize({ width: 390, height: 600 });
  await openCheckout();
  for (const [from, to] of [
    ['Часть', 'Долг'],
    ['Часть', 'Сразу'],
    ['Долг', 'Сразу'],
  ] as const) {
    await option(from).tap();
    // What was typed last makes no keyboard user of him.
    for (const key of ['5', 'Backspace']) await page.keyboard.press(key);
    await pause(300);
    await page.locator('[data-mobile-sheet-scroll]').evaluate((body) => body.scrollTo(0, body.scrollHeight));
    await pause(300);
    const before = await spotOf(option(to));
    await tap(before);
    await pause(300);
    expect(await option(to).getByRole('radio').isChecked()).toBe(true);
    expectSamePlaces([await spotOf(option(to))], [before]);
  }
});

test('the keyboard leads to no way of payment below the edge of the checkout', async () => {
  await addGoods('234', '2');
  await addGoods('251', '1');
  await addGoods('kid', '1');
  await page.setViewportSize({ width: 1366, height: 600 });
  await openCheckout();
  // The receipt is so long that it is a stop of its own, to be scrolled by keys.
  for (let stop = 1; stop <= 7; stop += 1) await page.keyboard.press('Tab');
  await expect.poll(() => isFocusedInView(option('Наличные'))).toBe(true);
  await page.keyboard.press('ArrowRight');
  await expect.poll(() => isFocusedInView(option('Карта'))).toBe(true);
});

const isFocusedInView = (control: Locator) =>
  control.evaluate((element) => {
    const { top, bottom } = element.getBoundingClientRect();
    const seen = element.closest('[data-mobile-sheet-scroll]')?.getBoundingClientRect();
    return element.matches(':focus-within') && seen && top >= seen.top && bottom <= seen.bottom;
  });

test('the operation switch has one place in sales and expenses', async () => {
  const before = await spotOf(option('Продажа'));
  await option('Расходы').tap();
  await button('Сохранить расход').waitFor();
  expectSamePlaces([await spotOf(option('Продажа'))], [before]);
  await tap(before);
  await button('Добавить товар').waitFor();
  expectSamePlaces([await spotOf(option('Продажа'))], [before]);
});

test('the goods stay where they are when the offer to undo a removal runs out', async () => {
  await addGoods('234', '2');
  await addGoods('251', '1');
  await addGoods('kid', '1');
  await page.evaluate(() => window.scrollTo(0, document.documentElement.scrollHeight));
  await button(/^Удалить Kids Soft/).tap();
  await inSheet('Удалить').tap();
  const undo = button('Отменить');
  await undo.waitFor();
  await page.evaluate(() => window.scrollTo(0, document.documentElement.scrollHeight));
  await pause(100);
  const before = await spotOf(button(/^Увеличить количество товара 2512/));
  await page.evaluate(() => {
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
  });
  await undo.waitFor({ state: 'detached' });
  expectSamePlaces([await spotOf(button(/^Увеличить количество товара 2512/))], [before]);
});

test('a saved expense is told without moving the bins under it', async () => {
  await option('Расходы').tap();
  await page.getByPlaceholder(/название расхода/).fill('Обед');
  await page.getByLabel(/^Сумма расхода/).fill('50000');
  await button('Сохранить расход').tap();
  const bin = button(/^Удалить.*Обед/);
  await bin.waitFor();
  const notice = page.getByText(/^Расход 50\s000/);
  await notice.waitFor();
  const before = await spotOf(bin);
  await pause(3_500);
  expectSamePlaces([await spotOf(bin)], [before]);
});

test('a wrong tap on «Розница» does not lose the customer, however quickly it is put right', async () => {
  await chooseCustomer(/Демо-клиент 2/);
  const [wholesale, retail] = [await spotOf(option('Опт')), await spotOf(option('Розница'))];
  const customer = button(/^Сменить клиента, Демо-клиент 2/);
  await tap(retail);
  await customer.waitFor({ state: 'detached' });
  await tap(wholesale);
  await customer.waitFor();

  await tap(retail);
  await tap(wholesale);
  await pause(500);
  // A busy machine may still be writing.
  await customer.waitFor();
});

test('over the keyboard of a small phone a search shows what it finds, and one tap opens it', async () => {
  // Android makes the window lower for its keyboard.
  const type = async (text: string) => {
    await page.setViewportSize({ width: 360, height: 330 });
    await page.keyboard.type(text);
  };
  await page.setViewportSize({ width: 360, height: 592 });
  await button('Добавить товар').tap();
  await sheet().getByPlaceholder(/Поиск/).tap();
  await type('234');
  const goods = sheet().getByRole('button', { name: /^Добавить товар/ });
  await expect.poll(() => goods.count()).toBe(1);
  expect((await spotOf(goods)).y).toBeLessThan(330);
  await inSheet('Закрыть').tap();
  await sheetsGone();

  await page.setViewportSize({ width: 360, height: 592 });
  await page.getByRole('link', { name: 'Клиенты' }).tap();
  await page.getByRole('searchbox').tap();
  await type('клиент 2');
  const customers = page.locator('main a[href^="/customers/"]');
  await expect.poll(() => customers.count()).toBe(1);
  const found = await spotOf(customers);
  expect(found.y).toBeLessThan(330);
  await tap(found);
  await page.getByRole('heading', { name: /Демо-клиент 2/ }).waitFor();
  await page.getByRole('link', { name: 'Клиенты' }).waitFor();
});

test('«✓» over the keyboard saves no customer of whom only the name is typed', async () => {
  await page.setViewportSize({ width: 360, height: 592 });
  await button('Выбрать клиента').tap();
  await inSheet('Новый клиент').tap();
  await sheet().getByLabel('Имя клиента').tap();
  await page.setViewportSize({ width: 360, height: 330 });
  await page.keyboard.type('Азиз');
  await page.keyboard.press('Enter');
  await page.setViewportSize({ width: 360, height: 592 });
  await pause(500);
  await sheet().getByLabel('Телефон').fill('+998 90 123 45 67', { timeout: 5_000 });
  await inSheet('Сохранить и выбрать').tap();
  await button(/^Сменить клиента, Азиз/)
    .getByText('+998 90 123 45 67')
    .waitFor();
});
