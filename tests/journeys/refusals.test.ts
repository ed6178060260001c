import { afterAll, beforeAll, expect, test } from 'vitest';
import { formatDayKey } from '../../src/domain/format/dates';
import { addDaysToDayKey, toDayKey } from '../../src/domain/format/days';
import { defaultStoreLocationId as shopId } from '../../src/domain/records/locations';
import { purchaseFieldsOf } from '../../src/procurement/commands/purchase-form';
import { demoSupplierIds } from '../../src/store/demo/demo-purchases';
import { listOf, onHand, rowsOf } from '../server/business';
import { startTestServer, type TestServer } from '../server/server';
import { buySignedInPhone, openPhoneShop, type Phone, type PhoneShop, setConnected, sync } from './phones';

let server: TestServer;
let shop: PhoneShop;
beforeAll(async () => {
  server = await startTestServer();
  shop = await openPhoneShop(server.url);
});
afterAll(async () => {
  await shop?.close();
  await server?.close();
});

const today = toDayKey(Date.now());
const readRefusals = ({ page }: Phone) => page.evaluate(() => window.seller.readRefusals());

async function sendAgain({ page }: Phone, ids: readonly string[]): Promise<void> {
  for (const id of ids) await page.evaluate((mutationId) => window.seller.resend(mutationId), id);
}

test('what was entered while another phone changed the same says what it was, and goes out without being typed again', async () => {
  const { business } = server;
  const first = await buySignedInPhone(shop, business, 'madina');
  const second = await buySignedInPhone(shop, business, 'rustam');

  const line = listOf(business, 'purchaseLines').find(({ modelName }) => modelName === 'City Basic');
  const [customer] = listOf(business, 'customers');
  const product = listOf(business, 'products').find(({ modelName }) => modelName === 'City Basic');
  const counted = listOf(business, 'productVariants').find(({ id }) => onHand(business, id, shopId) > 3);
  const warehouse = listOf(business, 'stockLocations').find(({ kind }) => kind === 'warehouse-container');
  if (!line || !customer || !product || !counted || !warehouse)
    throw new Error('The demo shop has them all.');
  const list = await first.page.evaluate(
    ([variantId, toLocationId, fromLocationId]) =>
      window.seller.saveTransferDraft({
        title: 'Утро',
        lines: [{ variantId, fromLocationId, toLocationId, quantity: 2 }],
      }),
    [counted.id, shopId, warehouse.id] as const,
  );
  // He is owed something afterwards, and only once.
  await first.page.evaluate(
    (customerId) =>
      window.seller.recordSettlement({ customerId, paymentAmount: 90_000_000, paymentMethod: 'cash' }),
    customer.id,
  );
  await sync(first);
  await sync(second);
  const credit = listOf(business, 'customerDebtProjections').find(
    ({ customerId }) => customerId === customer.id,
  );
  const amount = credit?.creditBalance ?? 0;

  // An advance is only paid out where the server has once said that all phones know of such payments.
  for (const { page } of [first, second]) {
    await expect.poll(() => page.evaluate(() => window.seller.checkCustomerCreditReturnReady())).toBe(true);
  }
  await setConnected(first, false);
  const purchase = rowsOf(business, 'purchases').get(line.purchaseId);
  if (!purchase) throw new Error('The line is of a purchase.');
  const lines = listOf(business, 'purchaseLines').filter(({ purchaseId }) => purchaseId === purchase.id);
  const order = purchaseFieldsOf(purchase, lines);
  const later = addDaysToDayKey(today, 3);
  const shared = { line, customerId: customer.id, amount, list, today, supplierId: demoSupplierIds.china };
  await first.page.evaluate(
    async (entered) => {
      const { line, order, productId, customerId, amount, list, today, later, supplierId } = entered;
      const { counted, shopId } = entered;
      const { seller } = window;
      const receipt = {
        purchaseId: line.purchaseId,
        purchaseLineId: line.id,
        receivedDayKey: today,
        actualUnitPriceLocal: 475_500,
        cargoUsdPerUnit: 0,
        usdToLocalRate: 72_000,
        usdToUzsRate: 126_500_000,
        wholesalePriceUzs: 120_000,
        retailPriceUzs: 150_000,
        locationId: shopId,
        note: null,
      };
      const packed = { receivedQuantityPieces: 12, receivedPackCount: 1, receivedLooseQuantity: 2 };
      await seller.receivePurchaseLine({ ...receipt, ...packed });
      await seller.sellNewest(3);
      const loose = { receivedQuantityPieces: 4, receivedPackCount: 0, receivedLooseQuantity: 4 };
      await seller.receivePurchaseLine({ ...receipt, ...loose });
      const booked = { purchaseId: line.purchaseId, purchaseLineId: line.id, dayKey: today, note: null };
      await seller.recordPurchaseShortage({ ...booked, quantityPieces: 2 });
      const torn = { quantityDeltaPieces: -1, amountLocalDelta: 0, locationId: shopId };
      await seller.correctProcurement({ ...booked, ...torn });
      const tags = { seasons: ['winter'], garmentType: 'headwear', sizeRuns: [], tags: [] } as const;
      await seller.saveProductTags(productId, tags);
      await seller.savePurchase({
        ...order,
        note: 'Без пакетов',
        purchaseId: line.purchaseId,
        opened: order,
      });
      await seller.setPurchaseEstimatedArrival({
        purchaseId: line.purchaseId,
        estimatedArrivalDayKey: later,
      });
      const ordered = { ...line, id: crypto.randomUUID(), modelName: 'Парка', orderedQuantityPieces: 40 };
      const head = { mode: 'operational', orderedDayKey: today, note: null } as const;
      const purchaseId = await seller.savePurchase({ ...head, supplierId, lines: [ordered] });
      const corrected = { ...ordered, orderedQuantityPieces: 45 };
      await seller.savePurchase({ ...head, purchaseId, supplierId, lines: [corrected] });
      await seller.createSupplierPayment({ supplierId, amountLocal: 5_000_000, dayKey: today, note: null });
      const count = { countedOnHand: 1, reason: 'missing', note: null } as const;
      await seller.adjustStock({ ...count, variantId: counted, locationId: shopId });
      await seller.saveTransferDraft({ ...list, opened: list, title: 'Утро, первый рейс' });
      await seller.recordCreditPayout({ customerId, amount, method: 'cash' });
    },
    { ...shared, order, productId: product.id, later, counted: counted.id, shopId },
  );
  await second.page.evaluate(
    async ({ line, customerId, amount, list, today, supplierId, counted }) => {
      const { seller } = window;
      await seller.setPurchaseEstimatedArrival({
        purchaseId: line.purchaseId,
        estimatedArrivalDayKey: today,
      });
      await seller.saveSupplier({
        supplierId,
        name: 'Демо-поставщик 1',
        region: 'china',
        note: 'Новый телефон',
      });
      await seller.sellPieces(counted, 1);
      await seller.saveTransferDraft({ ...list, opened: list, title: 'Вечер' });
      await seller.recordCreditPayout({ customerId, amount, method: 'cash' });
    },
    { ...shared, counted: counted.id },
  );
  await sync(second);
  await setConnected(first, true);
  await sync(first);

  const refused = await readRefusals(first);
  const day = formatDayKey(today, 'ru');
  expect(refused.map(({ card }) => card)).toEqual([
    [
      'Приём товара',
      'City Basic · Оливковый · 12 шт.',
      expect.stringMatching(/^Поставщик: Демо-поставщик 1 · Закуп от/),
      'Место: Бозор',
      'Цена: 47,55 CNY',
      'Себестоимость: 85 000 сум · Опт: 120 000 сум · Розница: 150 000 сум',
    ],
    [
      'Закуп',
      `Поставщик: Демо-поставщик 1 · Закуп от ${day}`,
      'Парка · Оливковый · M-L · 40 шт. · 47,55 CNY',
    ],
    [
      'Корректировка остатка',
      '2512 Классик · Чёрный / 2XL-5XL',
      'Место: Бозор',
      'Фактический остаток: 1 шт. · Было: 6 шт.',
      'Причина: Недостача',
    ],
    ['Список переноса', 'Утро, первый рейс', '2512 Классик · Чёрный / 2XL-5XL · C1 → Бозор · 2 шт.'],
    ['Выдача аванса', '90 000 000 сум', 'Клиент: Демо-клиент 1', 'Наличные', `Дата: ${day}`],
  ]);
  expect(refused.map(({ waiting }) => waiting).filter((texts) => texts.length > 0)).toEqual([
    [
      'Продажа · City Basic ×3 · 450 000 сум',
      'Приём товара · City Basic · Оливковый · 4 шт.',
      'Недостача закупа · City Basic · Оливковый · 2 шт.',
      'ещё 4',
    ],
    [
      `Закуп · Поставщик: Демо-поставщик 1 · Закуп от ${day}`,
      'Оплата поставщику · 500 CNY · Поставщик: Демо-поставщик 1',
    ],
  ]);

  const [again, left] = [true, false].map((isSentAgain) =>
    refused.filter(({ canBeSentAgain }) => canBeSentAgain === isSentAgain).map(({ id }) => id),
  );
  await sendAgain(first, again ?? []);
  await sync(first);
  expect((await readRefusals(first)).map(({ id }) => id)).toEqual(left);
  expect(left).toHaveLength(3);
  expect(rowsOf(business, 'purchases').get(line.purchaseId)).toMatchObject({
    estimatedArrivalDayKey: later,
    note: 'Без пакетов',
  });
  const received = listOf(business, 'purchaseReceipts').filter(
    ({ receivedDayKey }) => receivedDayKey === today,
  );
  expect(received.map(({ receivedQuantityPieces }) => receivedQuantityPieces).sort()).toEqual([12, 4]);
  expect(rowsOf(business, 'products').get(product.id)).toMatchObject({ seasons: ['winter'] });
  const missing = listOf(business, 'purchaseShortages').filter(
    ({ purchaseLineId }) => purchaseLineId === line.id,
  );
  expect(missing.map(({ quantityPieces }) => quantityPieces)).toEqual([2]);
  const corrections = listOf(business, 'procurementCorrections');
  expect(corrections.map(({ quantityDeltaPieces }) => quantityDeltaPieces)).toContain(-1);
  const parkas = listOf(business, 'purchaseLines').filter(({ modelName }) => modelName === 'Парка');
  expect(parkas.map(({ orderedQuantityPieces }) => orderedQuantityPieces)).toEqual([45]);
  expect(listOf(business, 'supplierPayments').map(({ amountLocal }) => amountLocal)).toContain(5_000_000);
  expect(listOf(business, 'sales').map(({ total }) => total)).toContain(450_000);

  // The refused count can still be read while he counts again, and does not hold that up.
  await first.page.evaluate(
    ([variantId, locationId]) =>
      window.seller.adjustStock({
        variantId,
        locationId,
        countedOnHand: 1,
        reason: 'missing',
        note: null,
      }),
    [counted.id, shopId] as const,
  );
  await sync(first);
  expect(onHand(business, counted.id, shopId)).toBe(1);
  expect((await readRefusals(first)).map(({ id }) => id)).toEqual(left);
});

test('goods that were put on a map without a connection stand there beside those of another phone', async () => {
  const { business } = server;
  const first = await buySignedInPhone(shop, business, 'madina');
  const second = await buySignedInPhone(shop, business, 'madina');
  const warehouse = listOf(business, 'stockLocations').find(({ kind }) => kind === 'warehouse-container');
  const [own, other] = listOf(business, 'productVariants').map(({ id }) => id);
  if (!warehouse || !own || !other) throw new Error('The demo shop has them all.');
  const level = await first.page.evaluate(async (locationId) => {
    const created = window.seller.createMapLevel({ locationId, label: 'Низ' });
    await window.seller.saveWarehouseMapLevel(created);
    return created;
  }, warehouse.id);
  await sync(first);
  await sync(second);

  const putOn = ({ page }: Phone, variantId: string, column: number) => {
    const cells = [{ row: 0, column, kind: 'storage' as const, variantIds: [variantId] }];
    const changed = { ...level, cells, updatedAt: level.updatedAt + 1 + column };
    return page.evaluate((saved) => window.seller.saveWarehouseMapLevel(saved), changed);
  };
  await setConnected(first, false);
  await putOn(first, own, 0);
  await putOn(second, other, 1);
  await sync(second);
  await setConnected(first, true);
  await sync(first);

  const known = (await readRefusals(first)).filter(({ card }) => card[0] === 'Карта склада');
  expect(known.map(({ card }) => card)).toEqual([
    ['Карта склада', 'C1 · Уровень: Низ', expect.stringMatching(/ · Ряд 1, место 1$/)],
  ]);
  await sendAgain(
    first,
    known.map(({ id }) => id),
  );
  await sync(first);
  const cells = rowsOf(business, 'warehouseMapLevels').get(level.id)?.cells ?? [];
  expect(cells.map(({ column, variantIds }) => [column, ...variantIds]).sort()).toEqual([
    [0, own],
    [1, other],
  ]);
});

test('what was entered for a new customer and new goods waits while these are refused, and follows them', async () => {
  const { business } = server;
  const phone = await buySignedInPhone(shop, business, 'madina');
  const sold = listOf(business, 'productVariants').find(({ id }) => onHand(business, id, shopId) > 1);
  if (!sold) throw new Error('The demo shop has it.');
  const newId = () => crypto.randomUUID() as string;
  const [productId, variantId, lotId] = [newId(), newId(), newId()];
  const ids = { productId, variantIds: { __empty__: variantId }, lotIds: { __empty__: lotId } };
  const [customerId, purchaseId, lineId] = [newId(), newId(), newId()];
  const ordered = { supplierId: demoSupplierIds.china, today: toDayKey(Date.now()), purchaseId, lineId };
  const typed = { ...{ customerId, ids, variantId, ordered }, soldId: sold.id, shopId };
  const enter = (name: string) =>
    phone.page.evaluate(
      async ({ name, customerId, ids, ordered, shopId }) => {
        const prices = { defaultUnitCost: 60, defaultWholesalePrice: 100, defaultRetailPrice: 120 };
        const goods = {
          modelName: 'Новинка',
          category: '',
          colors: [],
          sizeRangeText: null,
          piecesPerPack: 1,
          notes: null,
        };
        await window.seller.createCustomer({ name }, customerId);
        await window.seller.createProductWithInitialStock({
          productInput: { ...goods, ...prices, ids },
          ...{ stockMode: 'total', locationId: shopId, quantities: [{ color: null, quantity: 7 }] },
        });
        const { supplierId, today, purchaseId, lineId } = ordered;
        const line = {
          ...{ id: lineId, modelName: 'Шапка', category: null, color: null, sizeRangeText: null, note: null },
          ...{ piecesPerPack: 10, orderedQuantityPieces: 30, orderedUnitPriceLocal: 100_000 },
        };
        const head = { supplierId, mode: 'operational', orderedDayKey: today, note: null } as const;
        await window.seller.savePurchase({ ...head, newPurchaseId: purchaseId, lines: [line] });
      },
      { ...typed, name },
    );

  await setConnected(phone, false);
  await enter('Азиз ака');
  await phone.page.evaluate(async ({ soldId, customerId, ids, variantId, ordered, shopId }) => {
    await window.seller.sellOnCredit(soldId, customerId);
    await window.seller.recordSettlement({ customerId, paymentAmount: 1_000, paymentMethod: 'cash' });
    const count = { countedOnHand: 5, reason: 'count-correction', note: null } as const;
    await window.seller.adjustStock({ ...count, variantId, locationId: shopId });
    const opened = { name: 'Азиз ака', shopName: '', phone: '' };
    await window.seller.updateCustomer(customerId, { ...opened, phone: '90 123', opened });
    const tags = { seasons: ['winter'], garmentType: 'headwear', sizeRuns: [], tags: [] } as const;
    await window.seller.saveProductTags(ids.productId, tags);
    const delivery = {
      ...{ purchaseId: ordered.purchaseId, purchaseLineId: ordered.lineId, receivedDayKey: ordered.today },
      ...{ actualUnitPriceLocal: 100_000, cargoUsdPerUnit: 0, usdToLocalRate: 72_000, note: null },
      ...{ usdToUzsRate: 126_500_000, wholesalePriceUzs: 30_000, retailPriceUzs: 40_000, locationId: shopId },
    };
    const packed = { receivedQuantityPieces: 10, receivedPackCount: 1, receivedLooseQuantity: 0 };
    await window.seller.receivePurchaseLine({ ...delivery, ...packed });
    const loose = { receivedQuantityPieces: 5, receivedPackCount: 0, receivedLooseQuantity: 5 };
    await window.seller.receivePurchaseLine({ ...delivery, ...loose });
  }, typed);
  await phone.context.route('**/api/sync/push', (route) => {
    const { commands } = route.request().postDataJSON() as { commands: { commandId: string }[] };
    const refusal = { status: 'rejected', errorCode: 'invalid', errorMessage: 'Не принято.' };
    const results = commands.map(({ commandId }) => ({ commandId, ...refusal }));
    return route.fulfill({ json: { results, latestCursor: 0 } });
  });
  await setConnected(phone, true);
  await sync(phone);
  await phone.context.unroute('**/api/sync/push');
  for (const { id } of await readRefusals(phone)) {
    await phone.page.evaluate((mutationId) => window.seller.discardFailedMutation(mutationId), id);
  }
  await sync(phone);
  const salesOf = () => listOf(business, 'sales').filter(({ customerId }) => customerId === typed.customerId);
  expect(salesOf()).toEqual([]);
  expect((await readRefusals(phone)).map(({ reason }) => reason)).toEqual([
    'Сначала нужно сохранить заново: Азиз ака',
    'Сначала нужно сохранить заново: Азиз ака',
    'Сначала нужно сохранить заново: Новинка',
    'Сначала нужно сохранить заново: Азиз ака',
    'Сначала нужно сохранить заново: Новинка',
    'Сначала нужно сохранить заново: Шапка',
    'Сначала нужно сохранить заново: Шапка',
  ]);

  await enter('Азиз Каримов');
  await expect.poll(() => readRefusals(phone), { timeout: 40_000 }).toEqual([]);
  await sync(phone);
  expect(await readRefusals(phone)).toEqual([]);
  expect(salesOf()).toMatchObject([{ debtRemaining: expect.any(Number) }]);
  expect(onHand(business, variantId, shopId)).toBe(5);
  expect(rowsOf(business, 'customers').get(customerId)).toMatchObject({
    name: 'Азиз Каримов',
    phone: '90 123',
  });
  expect(rowsOf(business, 'products').get(productId)).toMatchObject({ seasons: ['winter'] });
  const received = listOf(business, 'purchaseReceipts').filter(
    ({ purchaseLineId }) => purchaseLineId === lineId,
  );
  expect(received.map(({ receivedQuantityPieces }) => receivedQuantityPieces)).toEqual([10, 5]);
});
