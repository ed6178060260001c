import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { addDaysToDayKey } from '../../../../domain/format/days';
import { buildStoreLocation } from '../../../../domain/records/locations';
import { setVariantActive } from '../../../../inventory/variant-settings';
import { posDatabase } from '../../../../store/database';
import { testId, testNow, testStore } from '../../../../store/test-device';
import { closeDevice } from '../../../../sync/test-modes';
import { returnToForm } from '../../../../ui/use-unsaved-form';
import { saveCargo } from '../../../commands/cargoes';
import { savePurchase } from '../../../commands/purchases';
import { voidPurchaseReceipt } from '../../../commands/receipt-voids';
import {
  lineInput,
  openProcurementShop,
  order,
  readBooks,
  receive,
  shopProduct,
  shopVariant,
  supplierId,
  today,
} from '../../../commands/shop-fixtures';
import { renderPurchaseSheets } from '../sheets-fixtures';
import { receiptFormName, type TypedReceipt } from './receive-form';

let view: Awaited<ReturnType<typeof renderPurchaseSheets>>;
const field = (name: string | RegExp) => page.getByLabelText(name);
const button = (name: string) => page.getByRole('button', { name, exact: true });
const dialog = page.getByRole('dialog');
const linked = { linkedProductId: shopProduct.id };

/** The books may be newer than what is on the screen for a moment. */
async function openReceive(find: (shown: ReturnType<typeof view.shown>) => object | undefined = firstLine) {
  await expect.poll(() => find(view.shown())).toBeTruthy();
  view.shown().sheets.openReceive(find(view.shown()) as never);
  await expect.element(dialog).toBeVisible();
}
const firstLine = ({ overview }: ReturnType<typeof view.shown>) => overview.transitLineRows[0];

const load = (
  { purchaseLineId }: { purchaseLineId: string },
  allocatedQuantityPieces: number,
  totalCostUsd = 0,
) =>
  saveCargo({
    cargoKind: 'bag',
    label: 'A-14',
    estimatedArrivalDayKey: null,
    totalCostUsd,
    note: null,
    items: [{ purchaseLineId, allocatedQuantityPieces }],
  });

/** Nothing has come from this supplier yet. */
async function typeCost() {
  await field('Карго USD/шт.').fill('0.5');
  await field('Курс USD / валюта поставщика').fill('7.2');
  await field('Курс USD / UZS').fill('12650');
}

async function typeCostAndPrices() {
  await typeCost();
  await field('Цена опт (UZS)').fill('180000');
  await field('Цена розница (UZS)').fill('220000');
}

afterEach(() => {
  vi.useRealTimers();
  view.unmount();
  closeDevice();
});

describe.each(['demo', 'owner'] as const)('%s', (mode) => {
  beforeEach(() => openProcurementShop(mode));

  test('goods are counted, priced and put away in one go, however often the button is tapped', async () => {
    await order({
      modelName: 'Новая куртка',
      orderedUnitPriceLocal: 680_000,
      orderedQuantityPieces: 36,
      piecesPerPack: 12,
    });
    view = await renderPurchaseSheets();
    await openReceive();
    await expect.element(field('Полных пачек')).toHaveValue('3');
    await field('Полных пачек').fill('2');
    await field('Разбитые шт.').fill('5');
    // The keyboard still hides the prices.
    await userEvent.keyboard('{Enter}');
    await expect.element(page.getByText('Итого к приёму: 29 шт.')).toBeVisible();
    await typeCostAndPrices();
    await expect.element(page.getByText('(68 / 7.2 + 0.5) × 12650')).toBeVisible();
    await button('Принять').dblClick();
    await expect.element(dialog).not.toBeInTheDocument();

    const books = await readBooks();
    expect(books.receipts).toMatchObject([
      {
        receivedQuantityPieces: 29,
        receivedPackCount: 2,
        finalUnitCostUzs: 130_000,
        retailPriceUzs: 220_000,
      },
    ]);
    expect(books.onHand.get(books.receipts[0]?.variantId ?? '')).toBe(29);
  });

  test('what another phone receives meanwhile is not received twice', async () => {
    const line = await order({ ...linked, orderedQuantityPieces: 10 });
    view = await renderPurchaseSheets();
    await openReceive();
    await expect.element(field('Полных пачек')).toHaveValue('1');
    await receive(line, 4);
    await expect.element(page.getByText('Итого к приёму: 6 шт.')).toBeVisible();
    await field('Разбитые шт.').fill('10');
    await expect.element(page.getByText('Сверх заказа: 4 шт.')).toBeVisible();
  });

  test('a refused receipt says why and keeps every field', async () => {
    const line = await order({ ...linked, orderedQuantityPieces: 30 });
    await load(line, 20);
    view = await renderPurchaseSheets();
    await openReceive(({ overview }) => overview.cargoRows[0]?.items[0]);
    await expect.element(page.getByText('Мешок · A-14')).toBeVisible();
    await typeCostAndPrices();
    await field('Разбитые шт.').fill('5');
    await expect
      .element(
        page.getByText(
          'Из этого карго можно принять не больше 20 шт.: остальное по строке принимается отдельно.',
        ),
      )
      .toBeVisible();
    await button('Принять').click();
    await expect
      .element(page.getByRole('alert'))
      .toHaveTextContent('Нельзя принять больше, чем сейчас осталось в выбранном карго.');
    await expect.element(field('Разбитые шт.')).toHaveValue('5');
    await expect.element(field('Цена розница (UZS)')).toHaveValue('220000');
  });
});

test('after goods that a phone ahead of time has received, the rest comes on their day', async () => {
  await openProcurementShop('demo');
  const tomorrow = addDaysToDayKey(today(), 1);
  await receive(await order({ ...linked, orderedQuantityPieces: 10 }), 4, { receivedDayKey: tomorrow });
  view = await renderPurchaseSheets();
  await openReceive();
  await button('Принять').click();
  await expect.element(dialog).not.toBeInTheDocument();
  expect((await readBooks()).receipts).toMatchObject([
    { receivedQuantityPieces: 4 },
    { receivedQuantityPieces: 6, receivedDayKey: tomorrow },
  ]);
});

test('another price than ordered names the sum that the account lacks, also in a sheet that opens again', async () => {
  await openProcurementShop('demo');
  await receive(await order(linked), 10);
  view = await renderPurchaseSheets();
  await openReceive();
  await page.getByText('Расчёт себестоимости').click();
  const price = field('Цена товара (валюта поставщика)');
  const notice = page.getByText(/«Корректировка»/);
  // Far too much, as while a finger lies on a key, breaks nothing.
  await price.fill('900719925474');
  await expect.element(price).toHaveValue('900719925474');
  await expect.element(notice).not.toBeInTheDocument();
  await price.fill('10,5');
  await expect.element(notice).toHaveTextContent('Разницу 10 CNY впишите');
  await expect.element(notice).toBeInViewport({ ratio: 1 });
  await userEvent.keyboard('{Escape}');
  await expect.element(dialog).not.toBeInTheDocument();
  await openReceive();
  await expect.element(notice).toBeVisible();
  await price.fill('10');
  await expect.element(notice).not.toBeInTheDocument();
});

test('a cargo whose cost is known bears its own freight, not that of the last receipt', async () => {
  await openProcurementShop('demo');
  await receive(await order(linked), 30, { cargoUsdPerUnit: 30_000 });
  const line = await order({ orderedQuantityPieces: 40 });
  await load(line, 40, 200_000);
  view = await renderPurchaseSheets();
  await openReceive(({ overview }) => overview.cargoRows[0]?.items[0]);
  await button('Принять').click();
  await expect.element(dialog).not.toBeInTheDocument();
  expect((await readBooks()).receipts.at(-1)).toMatchObject({
    cargoUsdPerUnit: 5_000,
    usdToLocalRate: 72_000,
    finalUnitCostUzs: 25_000,
  });
});

test('goods without a price in the catalogue are not received before somebody types one', async () => {
  await openProcurementShop('demo');
  await order({ modelName: 'Новая куртка' });
  view = await renderPurchaseSheets();
  await openReceive();
  await typeCost();
  await field('Цена опт (UZS)').fill('180000');
  await button('Принять').click();
  await expect.element(field('Цена розница (UZS)')).toHaveFocus();
  expect((await readBooks()).receipts).toEqual([]);
});

test('goods are put where the owner works, and the sheet names his store', async () => {
  await openProcurementShop('owner');
  const ownPlace = buildStoreLocation(1, { id: testId(77), key: 'chorsu', label: 'Зал', sortOrder: 90 });
  await posDatabase.stockLocations.add(ownPlace);
  await posDatabase.stores.put(testStore({ name: 'Чорсу', primaryStockLocationId: ownPlace.id }));
  await order(linked);
  view = await renderPurchaseSheets();
  await openReceive();
  await expect.element(field('Куда принять')).toHaveDisplayValue('Чорсу (текущий)');
  await typeCostAndPrices();
  await button('Принять').click();
  await expect.element(dialog).not.toBeInTheDocument();
  expect((await readBooks()).stockMovements.at(-1)).toMatchObject({
    locationId: ownPlace.id,
    quantityDelta: 30,
  });
});

test('a sheet that was swept away opens again as it was; one that was given up begins anew', async () => {
  await openProcurementShop('demo');
  await order(linked);
  view = await renderPurchaseSheets();
  await openReceive();
  await field('Заметка').fill('порван мешок');
  await userEvent.keyboard('{Escape}');
  await expect.element(dialog).not.toBeInTheDocument();
  await openReceive();
  await expect.element(field('Заметка')).toHaveValue('порван мешок');
  await button('Отмена').click();
  await openReceive();
  await expect.element(field('Заметка')).toHaveValue('');
});

test('after a receipt into the wrong goods was taken back, others can be chosen', async () => {
  await openProcurementShop('demo');
  const line = await order({ ...linked, modelName: 'Куртка' });
  const receiptId = await receive(line, 5);
  view = await renderPurchaseSheets();
  await openReceive();
  await expect.element(page.getByText('Связан в закупе')).toBeVisible();
  await expect.element(field('Цвет / вариант')).toBeDisabled();
  await voidPurchaseReceipt(receiptId);
  await expect.element(field('Цвет / вариант')).toBeEnabled();
  await expect.element(field('Цена розница (UZS)')).toHaveValue('40000');
  await button('Сбросить').click();
  await expect.element(page.getByText('Создать новый товар')).toBeVisible();
  await expect.element(field('Цена розница (UZS)')).toHaveValue('40000');
});

test('giving up the wrong goods leads to those of the line’s name, as the receipt itself would', async () => {
  await openProcurementShop('demo');
  const jacket = { ...shopProduct, id: testId(79), modelName: 'Куртка' };
  await posDatabase.products.add(jacket);
  await posDatabase.productVariants.add({ ...shopVariant, id: testId(78), productId: jacket.id });
  const line = await order({ ...linked, modelName: 'Куртка', orderedQuantityPieces: 5 });
  await voidPurchaseReceipt(await receive(line, 5));
  view = await renderPurchaseSheets();
  await openReceive();
  await expect.element(page.getByText('2512 Классик', { exact: true })).toBeVisible();
  await button('Сбросить').click();
  await expect.element(button('Сбросить')).not.toBeInTheDocument();
  await expect.element(page.getByText('Создать новый товар')).not.toBeInTheDocument();
  await typeCostAndPrices();
  await button('Принять').click();
  await expect.element(dialog).not.toBeInTheDocument();
  expect((await readBooks()).onHand.get(testId(78))).toBe(5);
});

test('the owner finds the goods in the catalogue, with the colour and prices that he has not typed', async () => {
  await openProcurementShop('demo');
  await receive(await order(linked), 30);
  await posDatabase.productVariants.add({
    ...shopVariant,
    id: testId(78),
    color: 'Синий',
    defaultRetailPrice: 99_000,
  });
  await order({ modelName: 'Рубашка' });
  view = await renderPurchaseSheets();
  await openReceive();
  await field('Цена опт (UZS)').fill('85000');
  await page.getByText('Расчёт себестоимости').click();
  await field('Курс USD / UZS').fill('12900');
  const chooseGoods = async () => {
    await page.getByText('Создать новый товар').click();
    await page
      .getByRole('dialog')
      .last()
      .getByRole('button', { name: /2512 Классик/ })
      .click();
    await expect.element(page.getByText('Для этого товара выберите точный цвет приёмки.')).toBeVisible();
  };
  await chooseGoods();
  await button('Сбросить').click();
  await chooseGoods();
  for (const id of [shopVariant.id, testId(78)]) await field('Цвет / вариант').selectOptions(id);
  await expect.element(field('Цена розница (UZS)')).toHaveValue('99000');
  await expect.element(field('Цена опт (UZS)')).toHaveValue('85000');
  await expect.element(field('Курс USD / UZS')).toHaveValue('12900');
});

test('a colour that is new to the goods is proposed as one, and can still be counted as another', async () => {
  await openProcurementShop('demo');
  await posDatabase.productVariants.update(shopVariant.id, { color: 'Чёрный', variantKey: 'чёрный' });
  await order({ ...linked, color: 'Белый', orderedQuantityPieces: 5 });
  view = await renderPurchaseSheets();
  await openReceive();
  const color = field('Цвет / вариант');
  await expect.element(color).toHaveDisplayValue('Белый (новый цвет)');
  await expect.element(field('Цена розница (UZS)')).toHaveValue(String(shopVariant.defaultRetailPrice));
  await color.selectOptions(shopVariant.id);
  await color.selectOptions('Белый (новый цвет)');
  await typeCost();
  await button('Принять').click();
  await expect.element(dialog).not.toBeInTheDocument();
  const { variants, onHand } = await readBooks();
  expect(onHand.get(variants.find((variant) => variant.color === 'Белый')?.id ?? '')).toBe(5);
});

test('the second colour of an order joins the first, which was renamed, sold out and put away', async () => {
  await openProcurementShop('demo');
  const lines = ['Чёрный', 'Белый'].map((color) => lineInput({ modelName: '8801', color }));
  const head = { supplierId, mode: 'operational', orderedDayKey: today(), note: null } as const;
  const purchaseId = await savePurchase({ ...head, lines });
  const [first] = (await readBooks()).lines;
  await receive({ purchaseId, purchaseLineId: first?.id ?? '' }, 30);
  const { productId, variantId } = (await readBooks()).receipts[0] ?? {};
  await posDatabase.products.update(productId ?? '', { modelName: 'Куртка зимняя' });
  await setVariantActive(variantId ?? '', false);
  view = await renderPurchaseSheets();
  await openReceive();
  await expect.element(page.getByText('Куртка зимняя')).toBeVisible();
  await button('Принять').click();
  await expect.element(dialog).not.toBeInTheDocument();
  const { variants, onHand } = await readBooks();
  expect(onHand.get(variantId ?? '')).toBe(60);
  expect(variants.find(({ id }) => id === variantId)?.isActive).toBe(true);
});

test('two models that only «ё» tells apart, ordered together, go each onto its own card', async () => {
  await openProcurementShop('demo');
  const names = ['Артём', 'Артем'];
  for (const [index, modelName] of names.entries()) {
    const productId = testId(70 + index);
    await posDatabase.products.add({ ...shopProduct, id: productId, modelName });
    await posDatabase.productVariants.add({ ...shopVariant, id: testId(80 + index), productId });
  }
  const lines = names.map((modelName) => lineInput({ modelName, orderedQuantityPieces: 5 }));
  const head = { supplierId, mode: 'operational', orderedDayKey: today(), note: null } as const;
  const purchaseId = await savePurchase({ ...head, lines });
  const first = (await readBooks()).lines.find(({ modelName }) => modelName === 'Артём');
  await receive({ purchaseId, purchaseLineId: first?.id ?? '' }, 5);
  view = await renderPurchaseSheets();
  await openReceive();
  await button('Принять').click();
  await expect.element(dialog).not.toBeInTheDocument();
  const { onHand } = await readBooks();
  expect([onHand.get(testId(80)), onHand.get(testId(81))]).toEqual([5, 5]);
});

test('what the last heavy goods bore is booked for the next ones, until the cargo is changed', async () => {
  await openProcurementShop('demo');
  const line = await order({ ...linked, orderedQuantityPieces: 20 });
  const cargoId = await load(line, 20, 1_000_000);
  vi.setSystemTime(testNow + 60_000);
  const [cargoItemId] = (await readBooks()).cargoItems.map(({ id }) => id);
  await receive(line, 10, { cargoItemId, cargoUsdPerUnit: 40_000 });
  view = await renderPurchaseSheets();
  const inCargo = ({ overview }: ReturnType<typeof view.shown>) => overview.cargoRows[0]?.items[0];
  const receiveFive = async () => {
    await openReceive(inCargo);
    await field('Полных пачек').fill('0');
    await field('Разбитые шт.').fill('5');
    await button('Принять').click();
    await expect.element(dialog).not.toBeInTheDocument();
    return (await readBooks()).receipts.at(-1)?.cargoUsdPerUnit;
  };
  // Whoever receives may have a clock that is ahead of his who then changes the cargo.
  vi.setSystemTime(testNow + 600_000);
  expect(await receiveFive()).toBe(40_000);
  vi.setSystemTime(testNow + 120_000);
  const items = [{ id: cargoItemId, purchaseLineId: line.purchaseLineId, allocatedQuantityPieces: 5 }];
  const bag = { cargoKind: 'bag', label: 'A-14', estimatedArrivalDayKey: null, note: null } as const;
  await saveCargo({ ...bag, cargoId, totalCostUsd: 1_200_000, items });
  await expect.poll(() => view.shown().overview.procurementCargoes[0]?.totalCostUsd).toBe(1_200_000);
  expect(await receiveFive()).toBe(60_000);
});

describe('in two windows', () => {
  const notice = page.getByText('Этот приём уже сохранён в другом окне.');
  const sheets = page.getByRole('dialog', { includeHidden: true });
  /** Lies under this one, and hears nothing of what is typed here: its browser has stopped it. */
  let otherView: typeof view;

  async function openInBoth() {
    for (const [index, { shown }] of [otherView, view].entries()) {
      await expect.poll(() => firstLine(shown())).toBeTruthy();
      shown().sheets.openReceive(firstLine(shown()) as never);
      await expect.poll(() => receiveButtons().filter(({ disabled }) => !disabled).length).toBe(index + 1);
    }
  }
  const receiveButtons = () =>
    page
      .getByRole('button', { name: 'Принять', exact: true, includeHidden: true })
      .elements() as HTMLButtonElement[];
  const packs = page.getByRole('textbox', { name: 'Полных пачек' });
  const receivedPieces = async () =>
    (await readBooks()).receipts.map(({ receivedQuantityPieces }) => receivedQuantityPieces);
  const wake = () => window.dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true }));

  beforeEach(async () => {
    await openProcurementShop('owner');
    await receive(await order({ ...linked, orderedQuantityPieces: 31, piecesPerPack: 1 }), 1);
    view = await renderPurchaseSheets();
    otherView = await renderPurchaseSheets();
  });
  afterEach(() => {
    vi.restoreAllMocks();
    otherView.unmount();
  });

  test('what one has received the other can’t receive again: it closes and says why', async () => {
    await openInBoth();
    await packs.fill('10');
    await button('Принять').click();
    await expect.element(notice).toBeVisible();
    await expect.element(sheets).not.toBeInTheDocument();
    // The next ones have come as well.
    await openReceive();
    await expect.element(packs).toHaveValue('20');
    await packs.fill('10');
    await button('Принять').click();
    await expect.element(sheets).not.toBeInTheDocument();
    expect(await receivedPieces()).toEqual([1, 10, 10]);
  });

  test('a tap in each at the same moment receives the goods once', async () => {
    await openInBoth();
    await packs.fill('10');
    for (const receiveButton of receiveButtons().reverse()) receiveButton.click();
    await expect.element(sheets).not.toBeInTheDocument();
    expect(await receivedPieces()).toEqual([1, 10]);
  });

  test('what one gives up stays open in the other, until it is received after all', async () => {
    await openInBoth();
    await packs.fill('10');
    await button('Отмена').click();
    wake();
    await openReceive();
    await expect.poll(() => sheets.elements().length).toBe(2);
    await button('Принять').click();
    await expect.element(notice).toBeVisible();
    await expect.element(sheets).not.toBeInTheDocument();
  });

  test('who comes back to a window reads why its sheet closes, also if the server has refused the goods since', async () => {
    await openInBoth();
    vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden');
    await button('Принять').click();
    await expect.element(page.getByText('Итого к приёму: 0 шт.')).toBeVisible();
    await posDatabase.syncMutations.toCollection().modify(({ command }, entry) => {
      if (command.type === 'purchase.receive') entry.value.status = 'rejected';
    });
    await expect.element(page.getByText('Итого к приёму: 31 шт.')).toBeVisible();
    expect(notice.elements()).toEqual([]);
    vi.restoreAllMocks();
    document.dispatchEvent(new Event('visibilitychange'));
    await expect.element(notice).toBeVisible();
    await expect.element(sheets).not.toBeInTheDocument();
  });

  test('what the server has refused waits for its turn, also when both save the one before it', async () => {
    const row = firstLine(view.shown());
    const name = row ? receiptFormName(row) : '';
    for (const [id, pieces] of [
      [testId(71), '7'],
      [testId(72), '4'],
    ]) {
      const form: TypedReceipt = { id, receivedPackCount: pieces, receivedLooseQuantity: '0' };
      returnToForm({ name, form, path: '/purchases', recordIds: [] });
    }
    await openInBoth();
    for (const receiveButton of receiveButtons().reverse()) receiveButton.click();
    await expect.element(sheets).not.toBeInTheDocument();
    expect(await receivedPieces()).toEqual([1, 4]);
    await openReceive();
    await expect.element(packs).toHaveValue('7');
  });

  test('what found no room in the storage is still there after the browser had stopped the window', async () => {
    await openReceive();
    vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
      throw new DOMException('No space left', 'QuotaExceededError');
    });
    await field('Заметка').fill('порван мешок');
    wake();
    await packs.fill('10');
    await expect.element(field('Заметка')).toHaveValue('порван мешок');
  });
});
