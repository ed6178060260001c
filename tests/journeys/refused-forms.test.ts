import { afterAll, beforeAll, expect, test } from 'vitest';
import { defaultStoreLocationId as shopId } from '../../src/domain/records/locations';
import { deleteRow, listOf, onHand, rowsOf, settleStock, writeRow } from '../server/business';
import { startTestServer, type TestServer } from '../server/server';
import { type BuiltApp, serveBuiltApp } from './app';
import { type Phone, signIn } from './day/phone';
import { loadCargo, orderGoods } from './day/purchases';
import { sellOnDebt } from './day/sale';

let server: TestServer;
let app: BuiltApp;

beforeAll(async () => {
  server = await startTestServer();
  app = await serveBuiltApp({ apiBaseUrl: server.url });
});
afterAll(async () => {
  await app?.close();
  await server?.close();
});

const setOnline = ({ page }: Phone, isOnline: boolean) => page.context().setOffline(!isOnline);

async function tapTwice(phone: Phone, name: string): Promise<void> {
  const button = phone.button(name);
  await button.waitFor();
  // So soon after another tap on this spot a thumb means what stood there before.
  await phone.page.waitForTimeout(700);
  // A busy one takes no tap.
  await button.click({ trial: true });
  const box = await button.boundingBox();
  if (!box) throw new Error(`«${name}» is not in sight.`);
  const [x, y] = [box.x + box.width / 2, box.y + box.height / 2];
  await phone.page.touchscreen.tap(x, y);
  await phone.page.touchscreen.tap(x, y);
}

const delivery = [
  { goods: 'Пальто «Зима»', pieces: 24, price: '68,5' },
  { goods: 'Куртка 1180', pieces: 36, price: '54' },
  { goods: 'Ремни', pieces: 120, price: '7.25' },
];

async function typeDelivery(phone: Phone, lines = delivery): Promise<void> {
  await phone.tap('Создать новый закуп');
  for (const [index, { goods, pieces, price }] of lines.entries()) {
    if (index > 0) await phone.tap('Строка закупа');
    const lastField = (label: string) => phone.front.getByLabel(phone.words(label)).last();
    await lastField('Название *').fill(goods);
    await lastField('Штук в пачке *').fill('12');
    await lastField('Заказано, шт. *').fill(String(pieces));
    await lastField('Цена ({currency})').fill(price);
  }
  await tapTwice(phone, 'Сохранить');
  await phone.sheetsGone();
}

const savedLines = () =>
  listOf(server.business, 'purchaseLines')
    .filter(({ modelName }) => delivery.some(({ goods }) => goods === modelName))
    .map((line) => [line.modelName, line.orderedQuantityPieces, line.orderedUnitPriceLocal]);

/** Another phone has changed every row of the table meanwhile. */
function changeElsewhere(table: 'suppliers' | 'purchases' | 'procurementCargoes'): void {
  const updatedAt = Date.now();
  for (const row of listOf(server.business, table)) {
    writeRow(server.business, table, { ...row, note: 'Новый телефон', updatedAt }, updatedAt);
  }
}

async function typeReceipt(phone: Phone): Promise<void> {
  await phone.tapRow('Принять');
  await phone.type('Полных пачек', 1);
  await phone.type('Разбитые шт.', 5);
  await phone.tapRow('Расчёт себестоимости');
  await phone.type('Карго USD/шт.', '0,5');
  await phone.type('Курс USD / валюта поставщика', '7.2');
  await phone.type('Цена опт ({currency})', 180_000);
  await phone.type('Цена розница ({currency})', 220_000);
  await tapTwice(phone, 'Принять');
  await phone.sheetsGone();
}

/** More of the same goods, at the same prices. */
async function typePack(phone: Phone): Promise<void> {
  await phone.tapRow('Принять');
  await phone.type('Полных пачек', 1);
  await phone.type('Разбитые шт.', 0);
  await tapTwice(phone, 'Принять');
  await phone.sheetsGone();
}

test('what was refused of a delivery opens again as it was typed, and is sent after one correction', async () => {
  const [member] = server.business.members;
  if (!member) throw new Error('The business has an owner.');
  const phone = await signIn(app, member, 'ru');
  await phone.open('Товары');
  await phone.tapRow('Закупки');
  await phone.button('Создать новый закуп').waitFor();

  await setOnline(phone, false);
  await typeDelivery(phone);
  changeElsewhere('suppliers');
  await setOnline(phone, true);
  await tapTwice(phone, 'Открыть и исправить');
  await tapTwice(phone, 'Открыть форму');
  const prices = phone.front.getByLabel(phone.words('Цена ({currency})'));
  await prices.nth(2).waitFor();
  const typedPrices = await prices.evaluateAll((fields) =>
    fields.map((field) => (field as HTMLInputElement).value),
  );
  expect(typedPrices).toEqual(['68.5', '54', '7.25']);
  await prices.nth(1).fill('55');
  await tapTwice(phone, 'Сохранить');
  await phone.sheetsGone();
  await expect.poll(savedLines).toEqual([
    ['Пальто «Зима»', 24, 685_000],
    ['Куртка 1180', 36, 550_000],
    ['Ремни', 120, 72_500],
  ]);

  await phone.button('Актуально').waitFor();
  const receivedPieces = () =>
    listOf(server.business, 'purchaseReceipts').map((receipt) => receipt.receivedQuantityPieces);
  const before = receivedPieces();
  await setOnline(phone, false);
  await typeReceipt(phone);
  changeElsewhere('purchases');
  await setOnline(phone, true);
  await tapTwice(phone, 'Открыть и исправить');
  await tapTwice(phone, 'Открыть форму');
  await phone.field('Разбитые шт.').waitFor();
  expect(await phone.field('Разбитые шт.').inputValue()).toBe('5');
  await phone.type('Разбитые шт.', 7);
  await tapTwice(phone, 'Принять');
  await phone.sheetsGone();
  await expect.poll(receivedPieces).toEqual([...before, 17]);
});

test('what was received of a cargo over a refused change goes out after that, and is taken out of it once', async () => {
  const [, member] = server.business.members;
  if (!member) throw new Error('The business has a second owner.');
  const phone = await signIn(app, member, 'uz-Latn');
  await orderGoods(phone, { goods: 'Шарф', pieces: 60, packSize: 12, price: 9 });
  await loadCargo(phone, { goods: 'Шарф', usd: 40 });
  const expected = () =>
    listOf(server.business, 'procurementCargoItems').map((item) => item.allocatedQuantityPieces);
  await expect.poll(expected).toEqual([60]);

  const changeQuantity = async (pieces: number) => {
    await phone.tap('Изменить');
    await phone.type('Количество в карго', pieces);
    await tapTwice(phone, 'Сохранить');
    await phone.sheetsGone();
  };
  await phone.tapRow('Карго');
  await changeQuantity(30);
  await expect.poll(expected).toEqual([30]);
  await setOnline(phone, false);
  await changeQuantity(50);
  await typeReceipt(phone);
  await typePack(phone);
  changeElsewhere('procurementCargoes');
  await setOnline(phone, true);
  await phone.sees('Ждёт этого и уйдёт само');
  await tapTwice(phone, 'Открыть и исправить');
  await phone.field('Количество в карго').waitFor();
  await tapTwice(phone, 'Закрыть');
  await phone.sheetsGone();
  await phone.tapRow('Ошибка синхронизации');
  // One of several that wait stays where it is, and leads back to the form.
  await tapTwice(phone, 'Открыть и исправить');
  await tapTwice(phone, 'Открыть форму');
  await phone.front.getByRole('alert').waitFor();
  await tapTwice(phone, 'Обновить данные и повторить');
  await phone.field('Количество в карго').waitFor();
  expect(await phone.field('Количество в карго').inputValue()).toBe('50');
  await tapTwice(phone, 'Сохранить');
  await phone.sheetsGone();
  await expect.poll(expected).toEqual([21]);
  await phone.button('Актуально').waitFor();
});

async function findHats(phone: Phone): Promise<void> {
  await phone.open('Товары');
  await phone.tapRow('Закупки');
  await phone.tapRow('Карго');
  await phone.type('Поиск в поставках', 'Шапка');
}

/** What the server has of the hats, and of the two changes that were refused. */
function readHats() {
  const { business } = server;
  const lines = listOf(business, 'purchaseLines');
  const hats = lines.find(({ modelName }) => modelName === 'Шапка');
  const isOfHats = ({ purchaseLineId }: { purchaseLineId: string }) => purchaseLineId === hats?.id;
  const loaded = listOf(business, 'procurementCargoItems').find(isOfHats);
  return {
    berets: lines.find(({ modelName }) => modelName === 'Берет')?.orderedQuantityPieces,
    cargoCostUsd: rowsOf(business, 'procurementCargoes').get(loaded?.cargoId ?? '')?.totalCostUsd,
    inCargo: loaded?.allocatedQuantityPieces,
    received: listOf(business, 'purchaseReceipts')
      .filter(isOfHats)
      .map((receipt) => receipt.receivedQuantityPieces),
    inStock: onHand(business, hats?.linkedVariantId ?? '', shopId),
  };
}

test('a refused purchase and a refused cargo with goods of it lead to each other, whichever is opened first', async () => {
  const [member] = server.business.members;
  if (!member) throw new Error('The business has an owner.');
  const phone = await signIn(app, member, 'ru');
  await phone.open('Товары');
  await phone.tapRow('Закупки');
  await typeDelivery(phone, [
    { goods: 'Берет', pieces: 40, price: '9' },
    { goods: 'Шапка', pieces: 120, price: '9' },
  ]);
  await loadCargo(phone, { goods: 'Шапка', usd: 40 });
  await expect.poll(() => readHats().inCargo).toBe(120);

  const save = async () => {
    await tapTwice(phone, 'Сохранить');
    await phone.sheetsGone();
  };
  const purchase = {
    title: 'Редактировать закуп',
    async change(berets: number) {
      await phone.tapRow('Все закупы');
      await phone.tapOn('Берет');
      await phone.tap('Изменить');
      await phone.type('Заказано, шт. *', berets);
      await save();
    },
  };
  const cargo = {
    title: 'Изменить карго',
    async change(usd: number) {
      await phone.tap('Изменить');
      await phone.tapRow('Параметры карго');
      await phone.type('Стоимость карго (USD)', usd);
      await save();
    },
  };
  const saveNext = async ({ title }: typeof purchase) => {
    await tapTwice(phone, 'Обновить данные и повторить');
    await phone.front.getByRole('heading', { name: phone.words(title) }).waitFor();
    await save();
  };

  for (const [earlier, later] of [
    [purchase, cargo],
    [cargo, purchase],
  ] as const) {
    await phone.button('Актуально').waitFor();
    const { received, inStock } = readHats();
    const typed = 50 + inStock;
    await setOnline(phone, false);
    for (const { change } of [earlier, later]) {
      await findHats(phone);
      await change(typed);
    }
    await findHats(phone);
    await typeReceipt(phone);
    await typePack(phone);
    changeElsewhere('purchases');
    changeElsewhere('procurementCargoes');
    await setOnline(phone, true);

    // The newest stands first.
    const cards = phone.front.getByRole('button', { name: phone.words('Открыть и исправить') });
    await cards.nth(1).waitFor();
    await tapTwice(phone, 'Открыть и исправить');
    await saveNext(earlier);
    await phone.tapRow('Ошибка синхронизации');
    await saveNext(later);
    await expect.poll(readHats).toEqual({
      berets: typed,
      cargoCostUsd: typed * 10_000,
      inCargo: 120 - inStock - 29,
      received: [...received, 17, 12],
      inStock: inStock + 29,
    });
  }
});

async function addGoods(phone: Phone, search: string, color: RegExp): Promise<void> {
  await phone.tap('Добавить товар');
  await phone.front.getByPlaceholder(/Поиск/).fill(search);
  await phone.front.getByRole('button', { name: color }).click();
  await phone.sheetsGone();
}

function sellOutElsewhere(itemLabel: string): void {
  const { business } = server;
  const product = listOf(business, 'products').find(({ modelName }) => itemLabel.startsWith(modelName));
  const ids = listOf(business, 'productVariants')
    .filter(({ productId }) => productId === product?.id)
    .map(({ id }) => id);
  for (const { id, variantId, locationId } of listOf(business, 'stockMovements')) {
    if (ids.includes(variantId) && locationId === shopId)
      deleteRow(business, 'stockMovements', id, Date.now());
  }
  settleStock(business, ids, Date.now());
}

test('a sale of which one thing was sold out elsewhere stands open again, and goes through without it', async () => {
  const member = server.business.members.find(({ role }) => role === 'seller');
  if (!member) throw new Error('The business has a seller.');
  const phone = await signIn(app, member, 'ru');
  await phone.open('Операции');
  await addGoods(phone, '234', /Синий/);
  await addGoods(phone, '251', /Чёрный/);
  await addGoods(phone, 'kid', /Розовый/);
  await phone.button('Актуально').waitFor();

  await setOnline(phone, false);
  await sellOnDebt(phone, 'Демо-клиент 3');
  sellOutElsewhere('2345 Лён');
  await setOnline(phone, true);
  await phone.button('Обновить данные и повторить').waitFor();
  await tapTwice(phone, 'Открыть и исправить');
  await phone.sheetsGone();
  await phone.tapOn('Удалить 2345 Лён (Синий)');
  await tapTwice(phone, 'Удалить');
  await phone.sheetsGone();
  await phone.tap('Оформить продажу');
  await tapTwice(phone, 'В долг');
  await phone.sheetsGone();

  const soldLast = () => {
    const sale = listOf(server.business, 'sales').at(-1);
    const lines = listOf(server.business, 'saleLines').filter(({ saleId }) => saleId === sale?.id);
    return [sale?.debtRemaining, ...lines.map(({ itemLabel }) => itemLabel)];
  };
  await expect.poll(soldLast).toEqual([360_000, '2512 Классик', 'Kids Soft']);
});
