import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { sampleVariant } from '../../domain/commands/sample-records';
import { addDaysToDayKey } from '../../domain/format/days';
import { localizedValidationMessage } from '../../domain/text/validation-texts';
import { setVariantActive } from '../../inventory/variant-settings';
import { posDatabase } from '../../store/database';
import { testId, testNow } from '../../store/test-device';
import { markRetryable, sortMutationsByCreation } from '../../sync/queue/mutations';
import { selectPushBatch } from '../../sync/queue/push-batch';
import { closeDevice } from '../../sync/test-modes';
import { saveCargo } from './cargoes';
import { archivePurchase } from './purchase-archive';
import { savePurchase } from './purchases';
import { voidPurchaseReceipt } from './receipt-voids';
import {
  correct,
  lineInput,
  openProcurementShop,
  order,
  readBooks,
  receive,
  shopProduct,
  shopVariant,
  startingStock,
  supplierId,
  today,
} from './shop-fixtures';
import { deletePurchaseShortage, recordPurchaseShortage } from './shortages';

afterEach(closeDevice);

const linked = { linkedProductId: shopProduct.id };
const onHand = async () => (await readBooks()).onHand.get(shopVariant.id);
type OrderedLine = Awaited<ReturnType<typeof order>>;
const sendByCargo = async ({ purchaseLineId }: OrderedLine, allocatedQuantityPieces: number) => {
  await saveCargo({
    cargoKind: 'bag',
    label: null,
    estimatedArrivalDayKey: null,
    totalCostUsd: 0,
    note: null,
    items: [{ purchaseLineId, allocatedQuantityPieces }],
  });
  return (await readBooks()).cargoItems.at(-1)?.id ?? '';
};
const inCargo = async () => (await readBooks()).cargoItems[0]?.allocatedQuantityPieces;

describe.each(['demo', 'owner'] as const)('%s', (mode) => {
  beforeEach(() => openProcurementShop(mode));

  test('a receipt beyond the order goes into stock whole, at its landed cost, and closes the purchase', async () => {
    const line = await order({ ...linked, orderedQuantityPieces: 10 });
    const receiptId = await receive(line, 12, { receivedPackCount: 1, receivedLooseQuantity: 2 });

    const books = await readBooks();
    expect(books.onHand.get(shopVariant.id)).toBe(startingStock + 12);
    expect(books.receipts).toMatchObject([
      { id: receiptId, finalUnitCostUzs: 20_000, variantId: shopVariant.id },
    ]);
    expect(books.lots.at(-1)).toMatchObject({ unitCost: 20_000, originRef: line.purchaseLineId });
    expect(books.variants[0]).toMatchObject({ defaultUnitCost: 20_000, defaultRetailPrice: 40_000 });
    expect(books.purchases[0]?.closedAt).toBe(books.receipts[0]?.createdAt);
    await expect(receive(line, 1)).rejects.toThrow('По этой строке уже закрыто все количество.');
  });

  test('a receipt that two windows hand in at once is booked once', async () => {
    const line = await order(linked);
    const id = testId(900);
    expect(await Promise.all([receive(line, 12, { id }), receive(line, 12, { id })])).toEqual([id, id]);
    expect(await onHand()).toBe(startingStock + 12);
  });

  test('a refused receipt leaves no trace', async () => {
    const line = await order(linked);
    const before = await readBooks();
    const refusals: [string, Parameters<typeof receive>[1], Parameters<typeof receive>[2]][] = [
      ['Количество должно совпадать с пачками и разбитыми штуками.', 32, { receivedLooseQuantity: 31 }],
      ['Нельзя принять товар с нулевой себестоимостью.', 5, { actualUnitPriceLocal: 0 }],
      ['Для рабочей приемки нужно выбрать локацию.', 5, { locationId: null }],
      ['Выбранная локация недоступна.', 5, { locationId: shopProduct.id }],
      ['Строка закупки уже привязана к другому товару каталога.', 5, { existingProductId: shopVariant.id }],
    ];
    for (const [message, quantity, fields] of refusals) {
      await expect(receive(line, quantity, fields)).rejects.toThrow(message);
    }
    expect(await readBooks()).toEqual(before);
  });

  test('a figure with a digit too many is refused before it closes the purchases for good', async () => {
    const line = await order(linked);
    const error = await receive(line, 2_000_000_000, { actualUnitPriceLocal: 5_000_000 }).catch((e) => e);
    expect(localizedValidationMessage(error, 'ru', '')).toBe(
      'Итоговая сумма позиции закупа выходит за допустимый диапазон.',
    );
    expect((await readBooks()).receipts).toEqual([]);
  });

  test('a void never takes more than was received once a correction took older pieces', async () => {
    const line = await order(linked);
    const receiptId = await receive(line, 32);
    await correct(line, { quantityDeltaPieces: -6 });
    expect(await onHand()).toBe(32);

    await expect(voidPurchaseReceipt(receiptId)).rejects.toThrow(
      'Нельзя уменьшить количество сильнее, чем ранее принято по этой строке закупки.',
    );
    expect(await onHand()).toBe(32);

    await correct(line, { quantityDeltaPieces: 6 });
    await voidPurchaseReceipt(receiptId);
    expect(await onHand()).toBe(startingStock);
  });

  test('goods that arrive for an archived variant are for sale again', async () => {
    const line = await order(linked);
    await setVariantActive(shopVariant.id, false);
    const receiptId = await receive(line, 10);
    expect((await readBooks()).variants).toMatchObject([{ id: shopVariant.id, isActive: true }]);
    await setVariantActive(shopVariant.id, false);
    await receive(line, 5);
    expect((await readBooks()).variants).toMatchObject([{ id: shopVariant.id, isActive: true }]);
    await expect(voidPurchaseReceipt(receiptId)).rejects.toThrow(
      'Сначала аннулируйте более поздние приемки.',
    );
  });

  test('a colour that comes for the first time is counted by itself', async () => {
    const black = { color: 'Чёрный', variantKey: 'чёрный', sizeRangeText: '46-54' };
    await posDatabase.productVariants.update(shopVariant.id, black);
    await posDatabase.products.update(shopProduct.id, { colors: ['Чёрный'] });
    const line = await order({ ...linked, color: 'Белый' });
    await receive(line, 10);
    await receive(line, 5);
    await receive(await order({ ...linked, color: 'черный' }), 3);

    const { products, variants, onHand } = await readBooks();
    const white = variants.find(({ color }) => color === 'Белый');
    expect(white).toMatchObject({ productId: shopProduct.id, defaultRetailPrice: 40_000, isActive: true });
    expect(white?.sizeRangeText).toBe('46-54');
    expect(products[0]?.colors).toEqual(['Чёрный', 'Белый']);
    expect(onHand).toEqual(
      new Map([
        [shopVariant.id, startingStock + 3],
        [white?.id, 15],
      ]),
    );
  });

  test('where old books count each size, a size is received as itself, whatever its colour', async () => {
    const size = (sizeRangeText: string, id: string, isActive = true) =>
      sampleVariant({ id, sizeRangeText, isActive, variantKey: `__empty__::${sizeRangeText}` });
    await posDatabase.productVariants.bulkPut([
      size('48', shopVariant.id),
      size('50', testId(310)),
      size('52', testId(311), false),
    ]);
    for (const [sizeRangeText, pieces] of [
      ['50', 10],
      ['52', 5],
      ['54', 3],
    ] as const) {
      await receive(await order({ ...linked, color: 'Белый', sizeRangeText }), pieces);
    }
    const { variants, onHand } = await readBooks();
    const bySize = variants.map(({ id, sizeRangeText, color, isActive }) => [
      sizeRangeText,
      color,
      isActive,
      onHand.get(id),
    ]);
    expect(bySize.sort()).toEqual([
      ['48', null, true, startingStock],
      ['50', null, true, 10],
      ['52', null, true, 5],
      ['54', null, true, 3],
    ]);
  });

  test('a purchase that was ordered on a phone days ahead is taken back today', async () => {
    vi.setSystemTime(testNow + 3 * 86_400_000);
    const line = await order(linked);
    vi.setSystemTime(testNow);
    await voidPurchaseReceipt(await receive(line, 10));
    await archivePurchase(line.purchaseId, 'Дубль', { offsetSupplierBalance: true });
    const { stockMovements, corrections } = await readBooks();
    const returned = stockMovements.filter(({ quantityDelta }) => quantityDelta < 0);
    expect([...returned, ...corrections].map(({ dayKey }) => dayKey)).toEqual([today(), today()]);
  });

  test('goods received into the wrong product can be received anew, as a product of their own', async () => {
    const line = await order({ modelName: 'Куртка', orderedQuantityPieces: 10 });
    await voidPurchaseReceipt(await receive(line, 10, { existingProductId: shopProduct.id }));
    await receive(line, 10);

    const { products, variants, onHand, lines } = await readBooks();
    const jacket = products.find(({ modelName }) => modelName === 'Куртка');
    const variant = variants.find(({ productId }) => productId === jacket?.id);
    expect(lines).toMatchObject([{ linkedProductId: jacket?.id, linkedVariantId: variant?.id }]);
    expect(onHand).toEqual(
      new Map([
        [shopVariant.id, startingStock],
        [variant?.id, 10],
      ]),
    );
  });

  test('pieces come out of their cargo, and a void puts back what the order had waited for', async () => {
    const line = await order({ ...linked, orderedQuantityPieces: 10 });
    const cargoItemId = await sendByCargo(line, 6);
    await expect(receive(line, 5)).rejects.toThrow('доступен только нераспределённый остаток строки');
    await receive(line, 4);
    const receiptId = await receive(line, 8, { cargoItemId });
    expect(await inCargo()).toBe(0);
    await voidPurchaseReceipt(receiptId);
    expect(await inCargo()).toBe(6);
    await expect(voidPurchaseReceipt(receiptId)).rejects.toThrow('Эта приёмка уже аннулирована.');
  });

  test('no receipt is dated before a later one of its line', async () => {
    const line = await order(linked);
    const tomorrow = addDaysToDayKey(today(), 1);
    await receive(line, 5, { receivedDayKey: tomorrow });
    await expect(receive(line, 5)).rejects.toThrow('Нельзя добавить приемку задним числом');
    await receive(line, 5, { receivedDayKey: tomorrow });
    const [first, second] = (await readBooks()).receipts;
    expect(second?.createdAt).toBeGreaterThan(first?.createdAt ?? Number.POSITIVE_INFINITY);
  });

  test('pieces that were moved on keep their receipt', async () => {
    const line = await order(linked);
    const receiptId = await receive(line, 12);
    await correct(line, { quantityDeltaPieces: -startingStock - 1 });
    await expect(voidPurchaseReceipt(receiptId)).rejects.toThrow('часть принятого товара уже ушла со склада');
  });

  test('a historical purchase touches neither stock nor catalogue', async () => {
    const line = await order(linked, 'historical');
    const before = await readBooks();
    const receiptId = await receive(line, 30, { actualUnitPriceLocal: 0, locationId: null });
    const after = await readBooks();
    expect(after.stockMovements).toEqual(before.stockMovements);
    expect(after.variants).toEqual(before.variants);
    expect(after.lines[0]).toMatchObject({ linkedProductId: null, linkedVariantId: null });
    await voidPurchaseReceipt(receiptId);
    expect((await readBooks()).purchases[0]?.closedAt).toBeNull();
  });

  test('a shortage closes its line, and stays in the books as void when it is deleted', async () => {
    const line = await order({ ...linked, orderedQuantityPieces: 10 });
    const short = (quantityPieces: number) =>
      recordPurchaseShortage({ ...line, quantityPieces, dayKey: today(), note: null });
    await expect(short(11)).rejects.toThrow('Недостача не может быть больше остатка по строке закупки.');
    const shortageId = await short(10);
    expect((await readBooks()).purchases[0]?.closedAt).not.toBeNull();

    vi.setSystemTime(testNow + 60_000);
    await deletePurchaseShortage(shortageId);
    const { purchases, shortages } = await readBooks();
    expect(purchases[0]?.closedAt).toBeNull();
    expect(shortages).toMatchObject([{ id: shortageId, voidedAt: expect.any(Number) }]);
    await expect(deletePurchaseShortage(shortageId)).rejects.toThrow('Эта недостача уже аннулирована.');

    await sendByCargo(line, 6);
    await expect(short(5)).rejects.toThrow('Сначала снимите недостающую часть из карго');
  });
});

test('a receipt from before there were cargoes and voids can be voided', async () => {
  await openProcurementShop('demo');
  const receiptId = await receive(await order(linked), 10);
  await posDatabase.purchaseReceipts.update(receiptId, { cargoItemId: undefined, voidedAt: undefined });
  await voidPurchaseReceipt(receiptId);
  expect(await onHand()).toBe(startingStock);
});

/** What the receipts bring of the same goods; each is made on a phone that knows nothing of the others. */
async function receivedVariantIds(lines: readonly OrderedLine[]) {
  const waitingBefore = await posDatabase.syncMutations.toCollection().primaryKeys();
  const variantIds = new Set<string | null | undefined>();
  for (const line of lines) {
    await receive(line, 10);
    variantIds.add((await readBooks()).receipts[0]?.variantId);
    await posDatabase.syncMutations.where('id').noneOf(waitingBefore).delete();
    await posDatabase.localPendingChanges.where('mutationId').noneOf(waitingBefore).delete();
  }
  return [...variantIds];
}

test('new goods are the same on every phone and after a refusal, whichever colour of the order comes first', async () => {
  await openProcurementShop('owner');
  const colors = ['Чёрный', 'Белый'].map((color) => lineInput({ modelName: 'Куртка', color }));
  const head = { supplierId, mode: 'operational', orderedDayKey: today(), note: null } as const;
  const purchaseId = await savePurchase({ ...head, lines: colors });
  const lines = (await readBooks()).lines.map(({ id: purchaseLineId }) => ({ purchaseId, purchaseLineId }));
  expect(await receivedVariantIds([...lines, ...lines])).toHaveLength(1);
});

test('a colour that two phones receive for the first time, each from another purchase, is one', async () => {
  await openProcurementShop('owner');
  await posDatabase.productVariants.update(shopVariant.id, { color: 'Чёрный', variantKey: 'чёрный' });
  await posDatabase.products.update(shopProduct.id, { colors: ['Чёрный', 'Белый', 'Синий'] });
  const lineOf = (color: string) => order({ ...linked, color });
  expect(await receivedVariantIds([await lineOf('Белый'), await lineOf('белый')])).toHaveLength(1);
  expect(await receivedVariantIds([await lineOf('Белый'), await lineOf('Синий')])).toHaveLength(2);
});

test('a cargo with pieces that were missing waits until the server knows that they are not', async () => {
  await openProcurementShop('owner');
  const line = await order({ ...linked, orderedQuantityPieces: 10 });
  const shortage = { ...line, quantityPieces: 10, dayKey: today(), note: null };
  await deletePurchaseShortage(await recordPurchaseShortage(shortage));
  await sendByCargo(line, 10);
  const [deletion, cargo] = sortMutationsByCreation(await posDatabase.syncMutations.toArray()).slice(-2);
  if (!deletion || !cargo) throw new Error('Both are queued.');
  const lost = markRetryable(deletion, 'network-error', 'Нет связи', testNow);
  const pendingChanges = await posDatabase.localPendingChanges.toArray();
  expect(selectPushBatch([lost, cargo], pendingChanges, testNow + 2_000)).toEqual([]);
});

test('whoever reads Uzbek learns what has to be done first', async () => {
  await openProcurementShop('demo');
  const refusalOf = (change: Promise<unknown>) =>
    change.then(
      () => 'done',
      (error) => localizedValidationMessage(error, 'uz-Latn', ''),
    );
  const line = await order(linked);
  const receiptId = await receive(line, 5);
  const laterReceiptId = await receive(line, 8);
  expect(await refusalOf(voidPurchaseReceipt(receiptId))).toMatch('Avval keyingi qabullarni bekor qiling.');

  await correct(line, { quantityDeltaPieces: -startingStock - 6 });
  expect(await refusalOf(voidPurchaseReceipt(laterReceiptId))).toMatch('sotilgan');

  await sendByCargo(line, 25);
  const shortage = { ...line, quantityPieces: 5, dayKey: today(), note: null };
  expect(await refusalOf(recordPurchaseShortage(shortage))).toMatch('kargodan oling');

  const namesake = { ...shopProduct, id: testId(79) };
  await posDatabase.products.add(namesake);
  await posDatabase.productVariants.add({ ...shopVariant, id: testId(78), productId: namesake.id });
  expect(await refusalOf(receive(await order(), 5))).toMatch(`«${shopProduct.modelName}» nomli bir nechta`);
});

test('a seller is refused before anything is read', async () => {
  await openProcurementShop('seller');
  await expect(receive({ purchaseId: '', purchaseLineId: '' }, 0)).rejects.toThrow(
    'Только владелец может работать с закупками и поставщиками.',
  );
});
