import { afterEach, beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { defaultMoneyConfig, setActiveMoneyConfig } from '../../../domain/format/money';
import { generateUuid } from '../../../domain/records/ids';
import type { Purchase } from '../../../domain/records/procurement';
import { persistentStore, unfinishedWorkPrefix } from '../../../platform/key-value-store';
import { closePageInTest, openPageInTest } from '../../../session/page-in-test';
import { posDatabase } from '../../../store/database';
import { discardFailedMutation } from '../../../sync/exchange/recovery';
import { closeDevice } from '../../../sync/test-modes';
import { askForForm } from '../../../ui/use-asked-form';
import { type ReturnedForm, returnToForm } from '../../../ui/use-unsaved-form';
import { saveCargo } from '../../commands/cargoes';
import { purchaseFieldsOf } from '../../commands/purchase-form';
import { renewPurchase, savePurchase } from '../../commands/purchases';
import { receivePurchaseLine, renewReceipt } from '../../commands/receipts';
import {
  lineInput,
  locationId,
  openProcurementShop,
  order,
  readBooks,
  receive,
  shopProduct,
  shopVariant,
  supplierId,
  today,
} from '../../commands/shop-fixtures';
import { PurchaseDetailPage } from '../../detail/PurchaseDetailPage';
import { emptyPurchaseLineForm, type PurchaseLineForm } from '../../line-form/purchase-line-form';
import { testCargoItem, testReceipt } from '../../procurement-fixtures';
import { loadProcurementOverview } from '../overview/load-procurement-overview';
import { PurchasesPage } from '../PurchasesPage';
import { type CargoDraft, cargoInputOf, cargoItemViews } from './cargo/cargo-form';
import { type NewPurchase, newPurchaseForm, newPurchaseInputOf } from './new-purchase/new-purchase-form';
import { type ReceiveForm, receiptInputOf } from './receive/receive-form';
import { returnedProcurementForm, wasTypedInForm } from './returned-forms';

const dialog = page.getByRole('dialog');

beforeEach(() => openProcurementShop('owner'));
afterEach(() => {
  closePageInTest();
  persistentStore.removeAllUnder(unfinishedWorkPrefix);
  setActiveMoneyConfig(null);
  closeDevice();
});

/** What the newest command comes back as. */
async function readReturned(): Promise<ReturnedForm> {
  const mutation = await posDatabase.syncMutations.orderBy('createdAt').last();
  if (!mutation || !wasTypedInForm(mutation)) throw new Error('The command has no form.');
  return returnedProcurementForm(mutation);
}

/** As after a refusal: the server's rows count, and none of the phone's own. */
async function giveUpNewest(): Promise<ReturnedForm> {
  const returned = await readReturned();
  returnToForm(returned);
  await posDatabase.syncMutations.clear();
  await posDatabase.localPendingChanges.clear();
  return returned;
}

/** The server takes everything that waits. */
async function takeAll() {
  const { purchases, lines, cargoItems } = await readBooks();
  const cargoes = await posDatabase.localPendingChanges.where('table').equals('procurementCargoes').toArray();
  await posDatabase.purchases.bulkPut(purchases);
  await posDatabase.purchaseLines.bulkPut(lines);
  await posDatabase.procurementCargoItems.bulkPut(cargoItems);
  await posDatabase.procurementCargoes.bulkPut(cargoes.map(({ payload }) => payload as never));
  await posDatabase.syncMutations.clear();
  await posDatabase.localPendingChanges.clear();
}

const line = (typed: Partial<PurchaseLineForm> = {}): PurchaseLineForm => ({
  ...emptyPurchaseLineForm(),
  modelName: 'Куртка',
  piecesPerPack: '12',
  orderedQuantityPieces: '30',
  orderedUnitPriceLocal: '10',
  ...typed,
});

test('a new purchase comes back as it was typed', async () => {
  const form = {
    ...newPurchaseForm(supplierId),
    mode: 'historical' as const,
    orderedDayKey: '2026-02-28',
    note: 'Звонить после обеда',
    lines: [
      line({ orderedUnitPriceLocal: '0.0001' }),
      line({ orderedUnitPriceLocal: '1068.5', color: 'Тёмно-синий', sizeRangeText: '48-52', note: 'Брак' }),
      line({
        ...{ linkedProductId: shopProduct.id, productSearchText: '2512 Классик • Рубашка' },
        ...{ modelName: '2512 Классик', category: 'Рубашка', orderedUnitPriceLocal: '0' },
      }),
    ],
  };
  await savePurchase(newPurchaseInputOf(form, today()));
  expect((await readReturned()).form).toEqual(form);
});

test('a new purchase is saved again without a connection, whatever of it waits', async () => {
  const form = { ...newPurchaseForm(supplierId), lines: [line()] };
  const input = newPurchaseInputOf(form, today());
  const { newPurchaseId, ...typed } = input;
  await savePurchase(input);
  const [refused] = await posDatabase.syncMutations.toArray();
  await savePurchase({ ...typed, purchaseId: newPurchaseId, note: 'Без пакетов' });
  const refusal = { status: 'rejected', lastErrorCode: 'x', authoritativeRefreshAt: 1 } as const;
  await posDatabase.syncMutations.update(refused?.id ?? '', refusal);
  await discardFailedMutation(refused?.id ?? '', () => undefined);
  await savePurchase({ ...input, note: 'Звонить после обеда' });
  expect((await readBooks()).purchases).toMatchObject([{ id: newPurchaseId, note: 'Звонить после обеда' }]);
});

test('whoever opens a receipt again whose goods another phone has received is told so', async () => {
  const { purchaseLineId } = await order({ orderedQuantityPieces: 12 });
  await takeAll();
  const [row] = (await loadProcurementOverview('ru')).transitLineRows;
  if (!row) throw new Error('The line waits for its pieces.');
  await receivePurchaseLine(receiptInputOf({ ...receipt, receivedPackCount: '1' }, row, 'ru'));
  const { name, path } = await readReturned();
  expect(name).toContain(purchaseLineId);
  const router = openPageInTest({ path: 'purchases', Component: PurchasesPage }, '/products');
  await router.navigate(path, { state: askForForm(name) });
  await expect.element(page.getByText('Принимать по этой строке больше нечего')).toBeVisible();
});

test('prices name their currency once the supplier is paid in another, and are not taken for the new one', async () => {
  await savePurchase(newPurchaseInputOf({ ...newPurchaseForm(supplierId), lines: [line()] }, today()));
  const refused = await posDatabase.syncMutations.orderBy('createdAt').last();
  await posDatabase.suppliers.update(supplierId, { currency: 'KGS' });

  const form = (await readReturned()).form as NewPurchase;
  expect(form.lines.map(({ orderedUnitPriceLocal }) => orderedUnitPriceLocal)).toEqual(['10 CNY']);
  expect(() => newPurchaseInputOf(form, today())).toThrow();
  if (refused?.command.type !== 'purchase.save') throw new Error('The purchase waits for the server.');
  const made = { ...refused.command, baseUpdatedAt: null, basis: refused.basis };
  await expect(renewPurchase(made, [])).rejects.toThrow('в другой валюте: KGS');
});

const cargo = {
  ...({ cargoKind: 'bag', label: 'A-14', estimatedArrivalDayKey: null, note: null } as const),
  totalCostUsd: 0,
};

async function readNewestReceipt() {
  const newest = await posDatabase.syncMutations.orderBy('createdAt').last();
  if (newest?.command.type !== 'purchase.receive') throw new Error('The receipt waits for the server.');
  const { payload, baseUpdatedAt = null } = newest.command;
  return { payload, baseUpdatedAt, basis: newest.basis };
}

test('a receipt that is sent again keeps the prices of today, and pieces that were received meanwhile are not received twice', async () => {
  const goods = { linkedProductId: shopProduct.id, orderedQuantityPieces: 30 };
  const line = await order(goods);
  await takeAll();
  await receive(line, 12, { retailPriceUzs: shopVariant.defaultRetailPrice });
  const made = await readNewestReceipt();

  await posDatabase.productVariants.update(shopVariant.id, { defaultRetailPrice: 55_000 });
  const renewed = await renewReceipt(made, []);
  expect(renewed.payload.variant?.defaultRetailPrice).toBe(55_000);

  const elsewhere = { ...made.payload.receipt, id: generateUuid(), receivedQuantityPieces: 7 };
  await posDatabase.purchaseReceipts.put(elsewhere);
  await expect(renewReceipt(made, [])).rejects.toThrow('уже приняли: 7 шт.');
});

test('a receipt stays with its refused cargo, and comes without one once that is given up, if nobody else has received it', async () => {
  const line = await order({ orderedQuantityPieces: 30 });
  await takeAll();
  await saveCargo({ ...cargo, items: [{ ...line, allocatedQuantityPieces: 20 }] });
  const [item] = (await readBooks()).cargoItems;
  await receive(line, 5, { cargoItemId: item?.id });
  const made = await readNewestReceipt();
  await expect(renewReceipt(made, [])).rejects.toThrow('Связанная строка карго не найдена.');

  const givenUp = { ...made, isReentered: true };
  expect((await renewReceipt(givenUp, [])).payload).toMatchObject({ receipt: { cargoItemId: null } });
  const fromAnotherCargo = { ...made.payload.receipt, id: generateUuid(), cargoItemId: generateUuid() };
  await posDatabase.purchaseReceipts.put(fromAnotherCargo);
  await expect(renewReceipt(givenUp, [])).rejects.toThrow('уже приняли: 5 шт.');
});

test('a price that came with a refused receipt stays with the next one', async () => {
  const line = await order({ linkedProductId: shopProduct.id });
  await takeAll();
  await receive(line, 12, { retailPriceUzs: 150_000 });
  await receive(line, 3, { retailPriceUzs: 150_000 });
  const renewed = await renewReceipt(await readNewestReceipt(), []);
  expect(renewed.payload.variant?.defaultRetailPrice).toBe(150_000);
});

test('new goods come with the next receipt when the first one of them was given up', async () => {
  const line = await order({ modelName: 'Куртка' });
  await takeAll();
  await receive(line, 12);
  const [first] = await posDatabase.syncMutations.toArray();
  await receive(line, 3);
  await posDatabase.syncMutations.delete(first?.id ?? '');
  const next = await posDatabase.syncMutations.orderBy('createdAt').last();
  if (next?.command.type !== 'purchase.receive') throw new Error('The receipt waits for the server.');
  await posDatabase.syncMutations.update(next.id, { status: 'conflict' });

  expect((await readReturned()).form).not.toHaveProperty('existingProductId');
  const { payload, baseUpdatedAt = null } = next.command;
  const { productId, variantId } = payload.receipt;
  const renewed = await renewReceipt({ payload, baseUpdatedAt, basis: next.basis }, []);
  expect(renewed.payload).toMatchObject({ product: { id: productId }, variant: { id: variantId } });
});

const receipt: ReceiveForm = {
  receivedDayKey: '2026-11-30',
  receivedPackCount: '2',
  receivedLooseQuantity: '5',
  actualUnitPriceLocal: '68.25',
  cargoUsdPerUnit: '0.5',
  usdToLocalRate: '7.2',
  usdToUzsRate: '12650.75',
  manualFinalUnitCostUzs: '',
  existingProductId: shopProduct.id,
  existingVariantId: shopVariant.id,
  wholesalePriceUzs: '180000',
  retailPriceUzs: '220000',
  locationId,
  note: '',
};
const { existingProductId: _product, existingVariantId: _variant, ...withoutGoods } = receipt;
const { locationId: _location, ...withoutStock } = withoutGoods;

test.each([
  ['into goods of the catalogue', 'operational', receipt, receipt],
  [
    'at a cost of its own',
    'operational',
    { ...receipt, manualFinalUnitCostUzs: '95000', note: 'Мокрые' },
    { ...receipt, manualFinalUnitCostUzs: '95000', note: 'Мокрые' },
  ],
  [
    'of goods that it creates, which are proposed anew',
    'operational',
    { ...receipt, existingProductId: '', existingVariantId: '' },
    withoutGoods,
  ],
  [
    'that goes into no stock, without prices',
    'historical',
    { ...receipt, wholesalePriceUzs: '', retailPriceUzs: '' },
    { ...withoutStock, wholesalePriceUzs: '', retailPriceUzs: '' },
  ],
] as const)('a receipt %s comes back as it was typed', async (_, mode, form, returned) => {
  const { existingProductId } = form;
  await order(
    { modelName: existingProductId ? shopProduct.modelName : 'Новая куртка', piecesPerPack: 12 },
    mode,
  );
  const [row] = (await loadProcurementOverview('ru')).transitLineRows;
  if (!row) throw new Error('The line waits for its pieces.');
  const id = await receivePurchaseLine(receiptInputOf(form, row, 'ru'));
  expect((await readReturned()).form).toEqual({ id, ...returned });
});

test('a receipt comes back in the money of the business', async () => {
  setActiveMoneyConfig({ ...defaultMoneyConfig, currency: 'KGS', label: 'сом', costRoundingStep: 1 });
  await order({ piecesPerPack: 12 });
  const [row] = (await loadProcurementOverview('ru')).transitLineRows;
  if (!row) throw new Error('The line waits for its pieces.');
  const form = { ...receipt, wholesalePriceUzs: '1250', retailPriceUzs: '1400', usdToUzsRate: '87.45' };
  const id = await receivePurchaseLine(receiptInputOf(form, row, 'ru'));
  expect((await readReturned()).form).toEqual({ id, ...form });
});

test('a new cargo comes back with its goods by their names', async () => {
  const { purchaseLineId } = await order();
  const draft: CargoDraft = {
    cargoId: generateUuid(),
    cargoKind: 'press',
    label: 'A-14',
    estimatedArrivalDayKey: '2026-12-31',
    totalCostUsd: '120.75',
    note: 'Через Хоргос',
    items: [{ purchaseLineId, modelName: shopProduct.modelName, supplierName: 'Ли Вэй', quantity: '4' }],
  };
  const views = cargoItemViews(draft, await loadProcurementOverview('ru'));
  await saveCargo(cargoInputOf(draft, views, undefined));
  expect((await readReturned()).form).toEqual(draft);
});

test('a refused edit of a purchase opens over what another phone has made of it', async () => {
  const head = { supplierId, mode: 'operational', orderedDayKey: today(), note: null } as const;
  const purchaseId = await savePurchase({
    ...head,
    lines: [lineInput(), lineInput({ modelName: 'Пальто' }), lineInput({ modelName: 'Ремни' })],
  });
  await takeAll();
  const { purchases: stored, lines: storedLines } = await readBooks();
  const opened = purchaseFieldsOf(stored[0] as Purchase, storedLines);
  const [shirts, coats] = opened.lines;
  if (!shirts || !coats) throw new Error('The purchase has its lines.');
  await savePurchase({
    ...{ purchaseId, ...opened, opened },
    lines: [{ ...shirts, orderedUnitPriceLocal: 125_000 }, coats],
  });
  const { name, path } = await giveUpNewest();
  await posDatabase.purchases.update(purchaseId, { note: 'Ждать до пятницы', updatedAt: Date.now() + 1 });
  await posDatabase.purchaseLines.update(coats.id ?? '', { orderedQuantityPieces: 45 });

  const router = openPageInTest(
    { path: 'purchases/:purchaseId', Component: PurchaseDetailPage },
    '/products',
  );
  await router.navigate(path, { state: askForForm(name) });
  await expect.element(dialog).toBeVisible();
  const values = (label: string | RegExp) =>
    dialog
      .getByLabelText(label)
      .elements()
      .map((field) => (field as HTMLInputElement).value);
  expect(values('Цена (CNY)')).toEqual(['12.5', '10']);
  expect(values(/^Заказано/)).toEqual(['30', '45']);
  expect(values('Заметка')).toContain('Ждать до пятницы');
  await dialog.getByRole('button', { name: 'Сохранить' }).click();
  await expect.element(dialog).not.toBeInTheDocument();
  const { lines, purchases } = await readBooks();
  expect(purchases).toMatchObject([{ note: 'Ждать до пятницы' }]);
  expect(lines.map((saved) => [saved.orderedUnitPriceLocal, saved.orderedQuantityPieces])).toEqual([
    [125_000, 30],
    [100_000, 45],
  ]);
  expect(persistentStore.read(`${unfinishedWorkPrefix}${name}`)).toBeNull();
});

test('a refused edit tells what it can no longer change of a purchase', async () => {
  const names = ['Рубашки', 'Пальто', 'Ремни'];
  const head = { supplierId, mode: 'operational', orderedDayKey: today(), note: null } as const;
  const purchaseId = await savePurchase({
    ...head,
    lines: names.map((modelName) => lineInput({ modelName, color: 'Белый' })),
  });
  await takeAll();
  const { purchases: stored, lines: storedLines } = await readBooks();
  const opened = purchaseFieldsOf(stored[0] as Purchase, storedLines);
  const [shirts, coats, belts] = names.map((name) => storedLines.find((line) => line.modelName === name));
  if (!shirts || !coats || !belts) throw new Error('The purchase has its lines.');
  await savePurchase({
    ...{ purchaseId, ...opened, opened, orderedDayKey: '2026-01-15' },
    lines: [
      { ...shirts, color: null, orderedQuantityPieces: 36, orderedUnitPriceLocal: 600_000 },
      { ...belts, orderedQuantityPieces: 45 },
    ],
  });
  const { name, path } = await giveUpNewest();
  await posDatabase.purchaseReceipts.put(testReceipt({ purchaseId, purchaseLineId: shirts.id }));
  await posDatabase.procurementCargoItems.put(testCargoItem({ purchaseLineId: coats.id }));
  await posDatabase.purchaseLines.delete(belts.id);

  const router = openPageInTest(
    { path: 'purchases/:purchaseId', Component: PurchaseDetailPage },
    '/products',
  );
  await router.navigate(path, { state: askForForm(name) });
  await expect.element(dialog).toBeVisible();
  const notices = dialog.getByRole('note');
  await expect.element(notices.nth(0)).toHaveTextContent('Дата заказа: 15.01.2026');
  await expect.element(notices.nth(1)).toHaveTextContent('Цвет: — · Заказано, шт.: 36 · Цена: 60');
  await expect.element(notices.nth(2)).toHaveTextContent('удаление строки');
  await expect.element(notices.nth(3)).toHaveTextContent('строку уже удалили');

  await dialog.getByRole('button', { name: 'Сохранить' }).click();
  await expect.element(dialog).not.toBeInTheDocument();
  const { lines } = await readBooks();
  expect(lines.map((line) => [line.modelName, line.orderedQuantityPieces])).toEqual([
    ['Рубашки', 30],
    ['Пальто', 30],
    ['Ремни', 45],
  ]);
});

async function quantitiesIn({ name, path }: ReturnedForm): Promise<string[]> {
  const router = openPageInTest({ path: 'purchases', Component: PurchasesPage }, '/products');
  await router.navigate(path, { state: askForForm(name) });
  await expect.element(dialog).toBeVisible();
  const fields = dialog.getByLabelText('Количество в карго').elements() as HTMLInputElement[];
  return fields.map(({ value }) => value).sort();
}

test('a refused edit of a cargo leaves what another phone has received from it', async () => {
  const first = await order({ orderedQuantityPieces: 20 });
  const second = await order({ modelName: 'Пальто', orderedQuantityPieces: 8 });
  const items = [first, second].map(({ purchaseLineId }) => ({ purchaseLineId, allocatedQuantityPieces: 8 }));
  const cargoId = await saveCargo({ ...cargo, items });
  await takeAll();
  const [shirts, coats] = (await readBooks()).cargoItems;
  if (!shirts || !coats) throw new Error('The cargo has its items.');
  await saveCargo({
    ...{ ...cargo, cargoId, label: 'B-7' },
    items: [shirts, { ...coats, allocatedQuantityPieces: 5 }],
  });
  const returned = await giveUpNewest();
  await posDatabase.procurementCargoItems.update(shirts.id, { allocatedQuantityPieces: 3 });

  expect(await quantitiesIn(returned)).toEqual(['3', '5']);
  await dialog.getByText('Параметры карго').click();
  await expect.element(dialog.getByLabelText('Название / номер')).toHaveValue('B-7');
});

test('a refused edit of a cargo keeps the goods that still lie in another one', async () => {
  const [shirts, coats] = [await order({ orderedQuantityPieces: 20 }), await order({ modelName: 'Пальто' })];
  const itemOf = ({ purchaseLineId }: typeof shirts, allocatedQuantityPieces: number) => ({
    purchaseLineId,
    allocatedQuantityPieces,
  });
  const fromId = await saveCargo({ ...cargo, items: [itemOf(shirts, 20)] });
  const cargoId = await saveCargo({ ...cargo, items: [itemOf(coats, 6)] });
  await takeAll();
  await saveCargo({ ...cargo, cargoId: fromId, items: [itemOf(shirts, 15)] });
  await saveCargo({ ...cargo, cargoId, items: [itemOf(coats, 6), itemOf(shirts, 5)] });
  expect(await quantitiesIn(await giveUpNewest())).toEqual(['5', '6']);
});
