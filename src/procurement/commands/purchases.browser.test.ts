import { afterEach, beforeEach, describe, expect, test } from 'vitest';
import type { PurchaseMode } from '../../domain/records/procurement';
import { posDatabase } from '../../store/database';
import { testId, testNow } from '../../store/test-device';
import { closeDevice } from '../../sync/test-modes';
import { supplierLedger } from '../ledger/supplier-ledger';
import { loadProcurementOverview } from '../purchases/overview/load-procurement-overview';
import { sumLedgerAmounts } from '../rules/amounts';
import { receiptDetails } from '../ui/receipt-details';
import { type CargoSaveInput, saveCargo } from './cargoes';
import { archivePurchase } from './purchase-archive';
import { type PurchaseSaveInput, purchaseFieldsOf } from './purchase-form';
import { deletePurchase, savePurchase, setPurchaseEstimatedArrival } from './purchases';
import { voidPurchaseReceipt } from './receipt-voids';
import {
  answerAppVersion,
  correct,
  lineInput,
  openProcurementShop,
  order,
  readBooks,
  receive,
  shopProduct,
  supplierId,
  today,
} from './shop-fixtures';
import { deletePurchaseShortage, recordPurchaseShortage } from './shortages';
import { createSupplierPayment } from './supplier-payments';
import { saveSupplier } from './suppliers';

afterEach(closeDevice);

const newPurchase = (fields: Partial<PurchaseSaveInput> = {}): PurchaseSaveInput => ({
  supplierId,
  mode: 'operational',
  orderedDayKey: today(),
  note: null,
  lines: [lineInput()],
  ...fields,
});
/** A form that was opened over the purchase as it is now. */
const openForm = async (purchaseId: string) => {
  const { purchases, lines } = await readBooks();
  const purchase = purchases.find(({ id }) => id === purchaseId);
  if (!purchase) throw new Error('It is there.');
  const own = lines.filter((line) => line.purchaseId === purchaseId);
  const opened = purchaseFieldsOf(purchase, own);
  return { ...opened, purchaseId, opened };
};
const cargo = (items: CargoSaveInput['items'], fields: Partial<CargoSaveInput> = {}): CargoSaveInput => ({
  cargoKind: 'press',
  label: null,
  estimatedArrivalDayKey: null,
  totalCostUsd: 0,
  note: null,
  items,
  ...fields,
});
const balance = async () => {
  const books = await readBooks();
  const [supplier] = books.suppliers;
  return supplier && sumLedgerAmounts(supplierLedger({ supplier, ...books }));
};

describe.each(['demo', 'owner'] as const)('%s', (mode) => {
  beforeEach(() => openProcurementShop(mode));

  test('a new purchase that is handed in twice is made once', async () => {
    const input = newPurchase({
      newPurchaseId: testId(200),
      lines: [lineInput({ id: testId(201) }), lineInput({ id: testId(202), note: ' срочно ' })],
    });
    expect(await savePurchase(input)).toBe(testId(200));
    const before = await readBooks();
    expect(before.lines.map(({ createdAt }) => createdAt)).toEqual([testNow + 1, testNow + 2]);
    expect(await savePurchase(input)).toBe(testId(200));
    await expect(savePurchase({ ...input, note: 'другой' })).rejects.toThrow('уже был использован');
    expect(await readBooks()).toEqual(before);
  });

  test('a form that was open for an hour changes only what was typed', async () => {
    const purchaseId = await savePurchase(
      newPurchase({ lines: [lineInput(), lineInput({ color: 'Синий' })] }),
    );
    const form = await openForm(purchaseId);
    const meanwhile = await openForm(purchaseId);
    const [first, second] = form.lines;
    if (!first || !second) throw new Error('Two were ordered.');
    await savePurchase({
      ...meanwhile,
      note: 'Позвонить',
      lines: [{ ...first, orderedQuantityPieces: 50 }, second, lineInput({ modelName: 'Куртка' })],
    });
    await savePurchase({ ...form, lines: [{ ...first, note: 'M-XL' }] });

    const { purchases, lines } = await readBooks();
    expect(purchases[0]?.note).toBe('Позвонить');
    expect(lines).toMatchObject([
      { id: first.id, orderedQuantityPieces: 50, note: 'M-XL' },
      { modelName: 'Куртка' },
    ]);
  });

  test('a price that was typed in one currency is never booked in another', async () => {
    const abroadId = await saveSupplier({ name: 'Азамат', region: 'bishkek', note: null });
    const { purchaseId } = await order();
    const [priced, moved] = [await openForm(purchaseId), await openForm(purchaseId)];
    const withPrice = (form: typeof priced) => ({
      ...form,
      lines: form.lines.map((line) => ({ ...line, orderedUnitPriceLocal: 70_000 })),
    });
    await savePurchase({ ...moved, supplierId: abroadId });
    await expect(savePurchase(withPrice(priced))).rejects.toThrow('его валюта другая');
    await savePurchase({ ...priced, note: 'Позвонить' });

    const movedBack = await openForm(purchaseId);
    await savePurchase(withPrice(await openForm(purchaseId)));
    await expect(savePurchase({ ...movedBack, supplierId })).rejects.toThrow('его валюта другая');
    expect((await readBooks()).purchases).toMatchObject([{ supplierId: abroadId, note: 'Позвонить' }]);
  });

  test('no figure closes the purchases for good', async () => {
    const line = await order({ linkedProductId: shopProduct.id });
    const phoneNumber = 901_234_567 * 10_000;
    for (let attempt = 0; attempt < 3; attempt++) {
      await Promise.allSettled([
        order({ orderedUnitPriceLocal: phoneNumber, orderedQuantityPieces: 900 }),
        receive(line, 20, { cargoUsdPerUnit: phoneNumber * 60, manualFinalUnitCostUzs: 20_000 }),
        createSupplierPayment({ supplierId, amountLocal: phoneNumber * 900, dayKey: today(), note: null }),
        correct(line, { amountLocalDelta: phoneNumber * 900, locationId: null }),
      ]);
    }
    const { purchaseReceipts, purchaseRows } = await loadProcurementOverview('ru');
    expect(purchaseRows).toHaveLength(1);
    for (const receipt of purchaseReceipts) {
      receiptDetails({ receipt, supplierCurrency: 'CNY', locationLabel: null }, 'ru');
    }
  });

  test('what history hangs on stays as it was ordered', async () => {
    const line = await order({ linkedProductId: shopProduct.id });
    await voidPurchaseReceipt(await receive(line, 5));
    const form = await openForm(line.purchaseId);
    const changeLine = (fields: object) =>
      savePurchase({ ...form, lines: form.lines.map((stored) => ({ ...stored, ...fields })) });

    await expect(changeLine({ orderedQuantityPieces: 31 })).rejects.toThrow(
      'Нельзя менять заказанные данные',
    );
    await expect(savePurchase({ ...form, lines: [lineInput()] })).rejects.toThrow('Нельзя удалить строку');
    await expect(savePurchase({ ...form, orderedDayKey: '2026-12-01' })).rejects.toThrow(
      'Нельзя менять поставщика, режим или дату',
    );
    await expect(deletePurchase(line.purchaseId)).rejects.toThrow('Учётная история должна сохраняться.');
    await changeLine({ note: 'Проверить швы' });
    expect((await readBooks()).lines).toMatchObject([
      { note: 'Проверить швы', linkedProductId: shopProduct.id },
    ]);
  });

  test('a purchase with a deleted shortage is not free of history', async () => {
    const line = await order();
    await deletePurchaseShortage(
      await recordPurchaseShortage({ ...line, quantityPieces: 1, dayKey: today(), note: null }),
    );
    await expect(deletePurchase(line.purchaseId)).rejects.toThrow('Учётная история должна сохраняться.');

    const free = await order();
    await setPurchaseEstimatedArrival({ purchaseId: free.purchaseId, estimatedArrivalDayKey: '2027-01-10' });
    await deletePurchase(free.purchaseId);
    expect((await readBooks()).purchases.map(({ id }) => id)).toEqual([line.purchaseId]);
  });

  test.each<[PurchaseMode, string]>([
    ['historical', 'Строки исторического закупа нельзя добавлять или удалять.'],
    ['operational', 'Нельзя менять поставщика, режим или дату закупки'],
  ])('a %s purchase in cargo or in the past keeps its shape', async (purchaseMode, message) => {
    const line = await order({}, purchaseMode);
    await saveCargo(cargo([{ purchaseLineId: line.purchaseLineId, allocatedQuantityPieces: 3 }]));
    const form = await openForm(line.purchaseId);
    const changed =
      purchaseMode === 'historical'
        ? { ...form, lines: [...form.lines, lineInput()] }
        : { ...form, mode: 'historical' as const };
    await expect(savePurchase(changed)).rejects.toThrow(message);
    await expect(deletePurchase(line.purchaseId)).rejects.toThrow();
  });

  test('a cargo holds no more than is on the road, and keeps what was received out of it', async () => {
    const line = await order({ linkedProductId: shopProduct.id, orderedQuantityPieces: 10 });
    const { purchaseLineId } = line;
    const cargoId = await saveCargo(cargo([{ purchaseLineId, allocatedQuantityPieces: 6 }]));
    const [item] = (await readBooks()).cargoItems;
    const hold = (allocatedQuantityPieces: number) =>
      saveCargo(cargo([{ id: item?.id ?? '', purchaseLineId, allocatedQuantityPieces }], { cargoId }));
    await expect(hold(11)).rejects.toThrow('Для строки "2512 Классик" в карго доступно только 10 шт.');
    await receive(line, 4, { cargoItemId: item?.id ?? null });
    await expect(saveCargo(cargo([], { cargoId }))).rejects.toThrow('Нельзя убрать из карго строку');
    await hold(0);
    expect((await readBooks()).cargoItems).toMatchObject([{ id: item?.id, allocatedQuantityPieces: 0 }]);
  });

  test('pieces that a correction has brought are received from no cargo, and do not keep it on the road', async () => {
    const line = await order({ linkedProductId: shopProduct.id, orderedQuantityPieces: 10 });
    const { purchaseLineId } = line;
    await saveCargo(cargo([{ purchaseLineId, allocatedQuantityPieces: 10 }]));
    await receive(line, 4, { cargoItemId: (await readBooks()).cargoItems[0]?.id ?? null });
    await correct(line, { quantityDeltaPieces: 4 });
    await expect(archivePurchase(line.purchaseId, 'Всё пришло')).rejects.toThrow('из карго');
    const { cargoRows } = await loadProcurementOverview('ru');
    expect(cargoRows).toMatchObject([{ outstandingQuantityPieces: 2, status: 'partial' }]);

    await correct(line, { quantityDeltaPieces: 2 });
    expect((await loadProcurementOverview('ru')).cargoRows).toMatchObject([{ status: 'received' }]);
    await archivePurchase(line.purchaseId, 'Всё пришло');
    expect((await readBooks()).cargoItems).toMatchObject([{ allocatedQuantityPieces: 0 }]);
  });

  test('a cargo form that was open while goods were received does not put them back on the road', async () => {
    const line = await order({ linkedProductId: shopProduct.id, orderedQuantityPieces: 10 });
    const { purchaseLineId } = line;
    const opened = cargo([{ purchaseLineId, allocatedQuantityPieces: 6 }]);
    const cargoId = await saveCargo(opened);
    await receive(line, 4, { cargoItemId: (await readBooks()).cargoItems[0]?.id ?? null });
    await saveCargo({ ...opened, label: 'Мешок 7', cargoId, opened });
    expect((await readBooks()).cargoItems).toMatchObject([{ allocatedQuantityPieces: 2 }]);
  });

  test('the region of a supplier is fixed once something was ordered', async () => {
    const region = 'bishkek';
    await saveSupplier({ supplierId, name: 'Ли', region, note: null });
    expect((await readBooks()).suppliers).toMatchObject([{ currency: 'KGS', searchText: 'ли' }]);
    await order();
    await expect(saveSupplier({ supplierId, name: 'Ли', region: 'china', note: null })).rejects.toThrow(
      'Нельзя менять регион или валюту поставщика',
    );
    await saveSupplier({ supplierId, name: 'Ли Вэй', region, note: null });
  });

  test('an archived duplicate is owed for no more, and archiving it again is quiet', async () => {
    const { purchaseId, ...line } = await order();
    await order();
    expect(await balance()).toBe(6_000_000);
    await expect(archivePurchase(purchaseId, ' ')).rejects.toThrow('Укажите причину архивации закупа.');
    await archivePurchase(purchaseId, 'Дубль', { offsetSupplierBalance: true });
    expect(await balance()).toBe(3_000_000);

    if (mode !== 'demo') answerAppVersion(null);
    await archivePurchase(purchaseId, 'Дубль');
    await expect(receive({ purchaseId, ...line }, 1)).rejects.toThrow('Архивный закуп нельзя принимать.');
    expect((await readBooks()).corrections).toHaveLength(1);
  });
});

test('archiving waits until the server says that every phone can read it', async () => {
  await openProcurementShop('owner');
  const { purchaseId } = await order();
  answerAppVersion(null);
  await expect(archivePurchase(purchaseId, 'Дубль')).rejects.toThrow('Нет связи с сервером.');
  answerAppVersion({ versionCode: 150, minSupportedAppVersionCode: 149 });
  await expect(archivePurchase(purchaseId, 'Дубль')).rejects.toThrow('после обязательного обновления');
  answerAppVersion({ versionCode: 150, minSupportedAppVersionCode: 150 });
  await archivePurchase(purchaseId, 'Дубль');
  expect((await readBooks()).purchases[0]).toMatchObject({
    archiveReason: 'Дубль',
    archivedByUserId: testId(4),
  });
});

test('a locked line can only follow its goods into the product that they became part of', async () => {
  await openProcurementShop('demo');
  const line = await order({ linkedProductId: shopProduct.id });
  await receive(line, 5);
  const target = testId(210);
  await posDatabase.products.put({ ...shopProduct, id: target });
  const form = await openForm(line.purchaseId);
  const relink = () =>
    savePurchase({
      ...form,
      lines: form.lines.map((stored) => ({
        ...stored,
        linkedProductId: target,
        relinkMergedCatalog: true,
      })),
    });
  await expect(relink()).rejects.toThrow('Разрешено только заменить объединённый товар');

  const { products, variants } = await readBooks();
  await posDatabase.products.bulkPut(
    products.map((product) => ({ ...product, mergedIntoProductId: product.id === target ? null : target })),
  );
  await posDatabase.productVariants.bulkPut(
    variants.map((variant) => ({ ...variant, mergedIntoVariantId: testId(211) })),
  );
  await relink();
  expect((await readBooks()).lines).toMatchObject([{ linkedProductId: target, linkedVariantId: null }]);
});
