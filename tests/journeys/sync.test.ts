import type { Page } from 'playwright';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { requestLogoutEvent } from '../../src/session/shell-requests';
import { assignStore, listOf } from '../server/business';
import { startTestServer, type TestServer } from '../server/server';
import { type BuiltApp, serveBuiltApp } from './app';

let server: TestServer;
let app: BuiltApp;
let owner: Page;
let seller: Page;

beforeAll(async () => {
  server = await startTestServer();
  app = await serveBuiltApp({ apiBaseUrl: server.url });
  [owner, seller] = await Promise.all([signIn('madina@example.uz'), signIn('dilnoza@example.uz')]);
});
afterAll(async () => {
  await app?.close();
  await server?.close();
});

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
const sheet = (page: Page) => page.getByRole('dialog').last();
const sheetsGone = (page: Page) => page.getByRole('dialog').first().waitFor({ state: 'detached' });
const setOnline = (page: Page, isOnline: boolean) => page.context().setOffline(!isOnline);
const firstCustomer = (page: Page) => sheet(page).getByRole('button', { name: /Демо-клиент 1/ });
/** Without those of the demo. */
const newSales = () =>
  listOf(server.business, 'sales')
    .slice(2)
    .map(({ total }) => total);

async function signIn(email: string): Promise<Page> {
  const page = await app.openPhone();
  await page.getByLabel('Email').fill(email);
  await page.getByLabel('Пароль').first().fill('parol-2026');
  await button(page, 'Войти').click();
  await button(page, 'Пропустить').click();
  await page.getByRole('link', { name: 'Операции' }).click();
  await button(page, 'Добавить товар').waitFor();
  return page;
}

async function pick(page: Page, color: string): Promise<void> {
  await button(page, 'Добавить товар').click();
  await sheet(page)
    .getByRole('button', { name: new RegExp(color) })
    .click();
}

async function pickPack(page: Page, color: string, pieces: string): Promise<void> {
  await pick(page, color);
  await sheet(page).getByLabel('Штук в пачке').fill(pieces);
  await sheet(page).getByRole('button', { name: 'Добавить пачку' }).click();
}

async function giveUpRefusedSale(page: Page): Promise<void> {
  await page.getByRole('button', { name: /^Продажа не сохранилась/ }).click();
  await sheet(page).getByRole('button', { name: 'Отменить продажу' }).click();
  await sheet(page).getByRole('button', { name: 'Да, отменить' }).click();
  await button(page, 'Актуально').waitFor();
  await closeSheet(page);
}

async function sellOnCredit(page: Page): Promise<void> {
  await sheetsGone(page);
  await button(page, 'Выбрать клиента').click();
  await firstCustomer(page).click();
  await sheetsGone(page);
  await button(page, 'Оформить продажу').click();
  await sheet(page).getByText('Долг', { exact: true }).click();
  await sheet(page).getByRole('button', { name: 'В долг' }).click();
  await sheetsGone(page);
  // The next draft is there.
  await page.getByText('Нет товаров').waitFor();
}

async function closeSheet(page: Page): Promise<void> {
  await page.keyboard.press('Escape');
  await sheetsGone(page);
}

async function balanceShownTo(page: Page): Promise<string> {
  await button(page, 'Выбрать клиента').click();
  const text = await firstCustomer(page).innerText();
  await closeSheet(page);
  return text.replace(/\s+/g, ' ');
}

test('a sale made without a connection reaches the server and the other phone', async () => {
  await setOnline(seller, false);
  await pick(seller, 'Синий');
  await sellOnCredit(seller);
  await seller.getByText(/сохранена локально и ждёт подтверждения сервера/).waitFor();
  await button(seller, 'Офлайн').waitFor();
  expect(newSales()).toEqual([]);

  await setOnline(seller, true);
  await button(seller, 'Актуально').waitFor();
  expect(newSales()).toEqual([195_000]);
  // Coming back into reach, the other phone does not wait for its next turn.
  await setOnline(owner, false);
  await setOnline(owner, true);
  await expect.poll(() => balanceShownTo(owner)).toContain('Долг 195 000 сум');
});

test('a refused sale stays in sight until the seller has dealt with it', async () => {
  await setOnline(seller, false);
  await pick(seller, 'Синий');
  // The very same sale again would be taken for a slip.
  await seller.getByRole('button', { name: /^Увеличить цену/ }).click();
  await sellOnCredit(seller);
  // Meanwhile the owner sells all that is left.
  await pickPack(owner, 'Синий', '5');
  await sellOnCredit(owner);
  await expect.poll(newSales).toEqual([195_000, 975_000]);

  await setOnline(seller, true);
  await button(seller, 'Ошибка синхронизации: 1').waitFor();
  await sheet(seller).getByText('В магазине не хватает остатка: 2345 Лён.').waitFor();
  await closeSheet(seller);
  await giveUpRefusedSale(seller);

  await expect.poll(() => balanceShownTo(seller)).toContain('Долг 1 170 000 сум');
  expect(newSales()).toEqual([195_000, 975_000]);
});

async function openCustomer(page: Page): Promise<void> {
  await page.getByRole('link', { name: 'Клиенты' }).click();
  await page.getByRole('link', { name: /^Открыть клиента: Демо-клиент 2/ }).click();
}

/** The other phones hear of it when they come back into reach. */
async function hearNews(page: Page): Promise<void> {
  await setOnline(page, false);
  await setOnline(page, true);
}

test('a customer gets a photo from the seller, and only the owner replaces or removes it', async () => {
  const onePixel =
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==';
  const picture = { name: 'photo.png', mimeType: 'image/png', buffer: Buffer.from(onePixel, 'base64') };
  const pickPhoto = (page: Page) => sheet(page).locator('input[type="file"]').last().setInputFiles(picture);
  const photoButton = (page: Page) => page.getByRole('button', { name: 'Фото клиента: Демо-клиент 2' });
  await Promise.all([openCustomer(seller), openCustomer(owner)]);

  await setOnline(owner, false);
  await button(seller, 'Добавить фото клиента: Демо-клиент 2').click();
  await pickPhoto(seller);
  await seller.getByText('Фото клиента сохранено').waitFor();
  // Whoever has not heard of the photo yet changes the customer all the same, and the photo stays.
  await button(owner, 'Изменить клиента').click();
  await sheet(owner).getByLabel('Телефон').fill('90 765 43 21');
  await button(owner, 'Сохранить').click();
  await sheetsGone(owner);
  await photoButton(seller).click();
  await sheet(seller).getByText('Заменить или удалить фото может только владелец.').waitFor();
  await closeSheet(seller);

  await setOnline(owner, true);
  await photoButton(owner).locator('img').waitFor();
  expect(listOf(server.business, 'customers')).toContainEqual(
    expect.objectContaining({ phone: '90 765 43 21', photoId: [...server.photos.keys()][0] }),
  );
  await photoButton(owner).click();
  await setOnline(owner, false);
  await pickPhoto(owner);
  await sheet(owner).getByText('Фото не сохранено: для фото нужен интернет.').waitFor();
  await setOnline(owner, true);
  server.faults.next('/api/customers/', { status: 413 });
  await pickPhoto(owner);
  await sheet(owner).getByText('Не удалось прочитать фото. Снимите его ещё раз.').waitFor();
  await pickPhoto(owner);
  await sheetsGone(owner);
  expect(server.photos.size).toBe(2);

  await photoButton(owner).click();
  await button(owner, 'Удалить фото').click();
  await button(owner, 'Добавить фото клиента: Демо-клиент 2').waitFor();
  await hearNews(seller);
  await button(seller, 'Добавить фото клиента: Демо-клиент 2').waitFor();
  for (const page of [seller, owner]) await page.getByRole('link', { name: 'Операции' }).click();
});

test('a seller who is moved to another store keeps his cart, sends what he sold, and can sign out', async () => {
  await setOnline(seller, false);
  await pick(seller, 'Розовый');
  await sellOnCredit(seller);
  await pick(seller, 'Розовый');
  await seller.getByRole('button', { name: /^Увеличить цену/ }).click();
  await sellOnCredit(seller);
  await pick(seller, 'Розовый');
  await sheetsGone(seller);
  // Of the four pieces one is left for him.
  await pickPack(owner, 'Розовый', '3');
  await sellOnCredit(owner);
  await expect.poll(newSales).toHaveLength(3);

  const { business } = server;
  const member = business.members.find(({ email }) => email.startsWith('dilnoza'));
  const newStore = listOf(business, 'stores').find(({ name }) => name === 'Чорсу');
  if (!member || !newStore) throw new Error('The business has both.');
  assignStore(business, member, newStore.id, Date.now());

  await setOnline(seller, true);
  await sheet(seller).getByText('В магазине не хватает остатка: Kids Soft.').waitFor();
  await closeSheet(seller);
  expect(newSales()).toEqual([195_000, 975_000, 330_000, 110_000]);
  await giveUpRefusedSale(seller);
  await seller.getByText('Чорсу').waitFor();
  await seller.getByRole('region', { name: /Kids Soft/ }).waitFor();

  await seller.evaluate((type) => window.dispatchEvent(new Event(type)), requestLogoutEvent);
  await button(seller, 'Да, выйти').click();
  await button(seller, 'Войти').waitFor();
});

/** Answers with all that could be read on the page since, however briefly. */
async function noteTexts(page: Page): Promise<() => Promise<string[]>> {
  const noted = await page.evaluateHandle(() => {
    const texts: string[] = [];
    // biome-ignore lint/performance/useDomNodeTextContent: what is hidden is read by nobody.
    new MutationObserver(() => texts.push(document.body.innerText)).observe(document.body, {
      subtree: true,
      childList: true,
      characterData: true,
    });
    return texts;
  });
  return () => noted.jsonValue();
}

/** As on a slow line, until they are released. */
async function holdAnswers(
  page: Page,
  address: string,
  isHeld: (body: { snapshot?: boolean }) => boolean,
): Promise<() => void> {
  let release = () => {};
  const released = new Promise<void>((resolve) => {
    release = resolve;
  });
  await page.route(address, async (route) => {
    if (isHeld(route.request().postDataJSON())) await released;
    await route.continue();
  });
  return release;
}

test('until the data of his new store are there, a seller reads that they are coming, not that he has none', async () => {
  const { business } = server;
  const member = business.members.find(({ email }) => email.startsWith('jasur'));
  const newStore = listOf(business, 'stores').find(({ name }) => name === 'Бозор');
  if (!member || !newStore) throw new Error('The business has both.');
  const phone = await signIn(member.email);
  await phone.getByRole('link', { name: 'Клиенты' }).click();
  await button(phone, 'Добавить клиента').click();
  const name = sheet(phone).getByLabel('Имя', { exact: true });
  await name.fill('Азиз');
  const textsSince = await noteTexts(phone);
  const release = await holdAnswers(phone, '**/api/sync/pull', ({ snapshot }) => snapshot === true);
  assignStore(business, member, newStore.id, Date.now());
  await hearNews(phone);

  await phone.getByText('Готовим магазин к работе').waitFor();
  release();
  await phone.getByText('Бозор').waitFor();
  await phone.getByText('Всего клиентов: 3').waitFor();
  expect(await name.inputValue()).toBe('Азиз');
  expect((await textsSince()).filter((text) => /не назначен|Всего клиентов: 0/.test(text))).toEqual([]);
});

test('a password whose change the browser had to ask for twice counts as changed', async () => {
  await owner.getByRole('link', { name: 'Настройки' }).click();
  await owner.getByRole('button', { name: /^Сменить пароль/ }).click();
  await sheet(owner).getByLabel('Текущий пароль', { exact: true }).fill('parol-2026');
  for (const label of ['Новый пароль', 'Повторите новый пароль']) {
    await sheet(owner).getByLabel(label, { exact: true }).fill('parol-2027');
  }
  server.faults.next('/api/auth/change-password', 'lose-answer');
  await button(owner, 'Сохранить новый пароль').click();
  await sheetsGone(owner);
  expect(server.business.members[0]).toMatchObject({ password: 'parol-2027' });
});
