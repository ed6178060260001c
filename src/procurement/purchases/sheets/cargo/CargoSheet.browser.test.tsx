import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { addDaysToDayKey } from '../../../../domain/format/days';
import { posDatabase } from '../../../../store/database';
import { loadLocalProcurementCargoes } from '../../../../store/table-readers';
import { closeDevice } from '../../../../sync/test-modes';
import { type CargoForm, cargoFieldsOf, saveCargo } from '../../../commands/cargoes';
import { archivePurchase } from '../../../commands/purchase-archive';
import { setPurchaseEstimatedArrival } from '../../../commands/purchases';
import {
  openProcurementShop,
  order,
  readBooks,
  receive,
  shopProduct,
  today,
} from '../../../commands/shop-fixtures';
import { renderPurchaseSheets } from '../sheets-fixtures';

let view: Awaited<ReturnType<typeof renderPurchaseSheets>>;
const button = (name: string) => page.getByRole('button', { name, exact: true });
const dialog = page.getByRole('dialog');
const linked = { linkedProductId: shopProduct.id };
const nextWeek = () => addDaysToDayKey(today(), 7);

const readCargo = async () => {
  const { cargoItems, purchases } = await readBooks();
  const cargoes = await posDatabase.transaction('r', posDatabase.tables, async () =>
    loadLocalProcurementCargoes(),
  );
  return { cargoes, cargoItems, purchases };
};

const cargoOf = (items: CargoForm['items'], fields: Partial<CargoForm> = {}): CargoForm => ({
  cargoKind: 'bag',
  label: 'A-14',
  estimatedArrivalDayKey: null,
  totalCostUsd: 0,
  note: null,
  items,
  ...fields,
});

/** In the demo a change goes into the tables, with a server it waits beside them. */
function breakWritesOfPurchases(): () => void {
  // Where the database tells of it, too.
  vi.spyOn(console, 'trace').mockImplementation(() => {});
  const fail = (_key: unknown, row: { table?: string }) => {
    if ((row.table ?? 'purchases') === 'purchases') throw new Error('Запись не удалась.');
  };
  const failUpdate = () => fail(null, {});
  posDatabase.localPendingChanges.hook('creating', fail);
  posDatabase.purchases.hook('updating', failUpdate);
  return () => {
    posDatabase.localPendingChanges.hook('creating').unsubscribe(fail);
    posDatabase.purchases.hook('updating').unsubscribe(failUpdate);
  };
}

async function openStoredCargo() {
  await expect.poll(() => view.shown().overview.cargoRows.length).toBe(1);
  view.shown().sheets.openCargo(view.shown().overview.cargoRows[0]);
  await button('Параметры карго').or(page.getByText('Параметры карго')).first().click();
}

async function rename(name: string) {
  await page.getByLabelText('Название / номер').fill(name);
  await button('Сохранить').click();
  await expect.element(dialog).not.toBeInTheDocument();
}

afterEach(() => {
  view.unmount();
  closeDevice();
});

describe.each(['demo', 'owner'] as const)('%s', (mode) => {
  beforeEach(() => openProcurementShop(mode));

  test('a cargo whose day could not be given to its purchase is there once after the next try', async () => {
    await order({ orderedQuantityPieces: 10 });
    view = await renderPurchaseSheets();
    view.shown().sheets.openCargo();
    await button('Добавить товар').click();
    await dialog
      .last()
      .getByRole('button', { name: /добавить/ })
      .click();
    await page.getByLabelText('Количество в карго').fill('4');
    await page.getByText('Параметры карго').click();
    await page.getByLabelText('Примерная дата прибытия').fill(nextWeek());

    const mend = breakWritesOfPurchases();
    await button('Сохранить').click();
    await expect.element(page.getByRole('alert')).toBeVisible();
    mend();
    await button('Сохранить').dblClick();
    await expect.element(dialog).not.toBeInTheDocument();

    const { cargoes, cargoItems, purchases } = await readCargo();
    expect(cargoes).toHaveLength(1);
    expect(cargoItems).toMatchObject([{ allocatedQuantityPieces: 4 }]);
    expect(purchases).toMatchObject([{ estimatedArrivalDayKey: nextWeek() }]);
  });

  test('another name changes only the name, whatever another phone does meanwhile', async () => {
    const first = await order({ ...linked, orderedQuantityPieces: 20 });
    const second = await order({ modelName: 'Пальто', orderedQuantityPieces: 5 });
    const form = cargoOf([{ purchaseLineId: first.purchaseLineId, allocatedQuantityPieces: 10 }], {
      estimatedArrivalDayKey: nextWeek(),
    });
    const cargoId = await saveCargo(form);
    await setPurchaseEstimatedArrival({ purchaseId: first.purchaseId, estimatedArrivalDayKey: today() });
    view = await renderPurchaseSheets();
    await openStoredCargo();

    const [item] = (await readCargo()).cargoItems;
    await receive(first, 6, { cargoItemId: item?.id });
    const { cargoes, cargoItems } = await readCargo();
    const stored = cargoFieldsOf(cargoes[0] as (typeof cargoes)[0], cargoItems);
    const added = { purchaseLineId: second.purchaseLineId, allocatedQuantityPieces: 5 };
    await saveCargo({ ...stored, cargoId, opened: stored, items: [...stored.items, added] });

    await rename('B-2');
    const after = await readCargo();
    expect(after.cargoes).toMatchObject([{ label: 'B-2' }]);
    expect(after.cargoItems.map((row) => [row.purchaseLineId, row.allocatedQuantityPieces]).sort()).toEqual(
      [
        [first.purchaseLineId, 4],
        [second.purchaseLineId, 5],
      ].sort(),
    );
    expect(after.purchases.find(({ id }) => id === first.purchaseId)?.estimatedArrivalDayKey).toBe(today());
  });

  test('a quantity that is typed after another phone has received stays as it is typed', async () => {
    const line = await order({ ...linked, orderedQuantityPieces: 40 });
    await saveCargo(cargoOf([{ purchaseLineId: line.purchaseLineId, allocatedQuantityPieces: 20 }]));
    view = await renderPurchaseSheets();
    await openStoredCargo();
    await receive(line, 5, { cargoItemId: (await readCargo()).cargoItems[0]?.id });
    const quantity = page.getByLabelText('Количество в карго');
    await expect.element(quantity).toHaveValue('15');
    await quantity.fill('18');
    await button('Сохранить').click();
    await expect.element(dialog).not.toBeInTheDocument();
    expect((await readCargo()).cargoItems).toMatchObject([{ allocatedQuantityPieces: 18 }]);
  });

  test('goods of an archived purchase, which the sheet does not show, stay in the cargo', async () => {
    const archived = await order({ ...linked, orderedQuantityPieces: 5 });
    const open = await order({ modelName: 'Пальто', orderedQuantityPieces: 5 });
    await saveCargo(
      cargoOf([
        { purchaseLineId: archived.purchaseLineId, allocatedQuantityPieces: 5 },
        { purchaseLineId: open.purchaseLineId, allocatedQuantityPieces: 5 },
      ]),
    );
    const item = (await readCargo()).cargoItems.find((row) => row.purchaseLineId === archived.purchaseLineId);
    await receive(archived, 5, { cargoItemId: item?.id });
    await archivePurchase(archived.purchaseId, 'Закрыт');
    view = await renderPurchaseSheets();
    await openStoredCargo();
    await expect.element(page.getByText('1 позиция · 1 поставщик')).toBeVisible();
    await rename('B-2');
    const { cargoes, cargoItems } = await readCargo();
    expect(cargoes).toMatchObject([{ label: 'B-2' }]);
    expect(cargoItems).toHaveLength(2);
  });
});

test('a new cargo that one window has saved closes in the other, which would save an empty one', async () => {
  await openProcurementShop('demo');
  await order();
  const otherView = await renderPurchaseSheets();
  view = await renderPurchaseSheets();
  otherView.shown().sheets.openCargo();
  await expect.element(dialog).toBeVisible();
  view.shown().sheets.openCargo();
  await expect.poll(() => page.getByRole('dialog', { includeHidden: true }).elements().length).toBe(2);
  await button('Добавить товар').click();
  await dialog
    .last()
    .getByRole('button', { name: /добавить/ })
    .click();
  await button('Сохранить').click();
  await expect.poll(() => view.shown().sheets.openSheet).toBeNull();
  window.dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true }));
  await expect.element(page.getByText('Это карго уже сохранено в другом окне.')).toBeVisible();
  await expect.element(dialog).not.toBeInTheDocument();
  expect((await readCargo()).cargoes).toHaveLength(1);
  otherView.unmount();
});

test('an empty cargo asks for its goods first, and only then to be saved', async () => {
  await openProcurementShop('demo');
  await order();
  view = await renderPurchaseSheets();
  view.shown().sheets.openCargo();
  await expect.element(dialog).toBeVisible();
  const groundOf = (name: string) => getComputedStyle(button(name).element()).backgroundColor;
  const filled = groundOf('Добавить товар');
  expect(groundOf('Сохранить')).toBe(groundOf('Отмена'));
  expect(groundOf('Сохранить')).not.toBe(filled);
  await button('Добавить товар').click();
  await dialog
    .last()
    .getByRole('button', { name: /добавить/ })
    .click();
  await expect.poll(() => groundOf('Сохранить')).toBe(filled);
  await expect.poll(() => groundOf('Добавить товар')).not.toBe(filled);
});

test('goods that have come from a cargo can be taken out of it, but not made undone', async () => {
  await openProcurementShop('demo');
  const line = await order({ ...linked, orderedQuantityPieces: 10 });
  await saveCargo(cargoOf([{ purchaseLineId: line.purchaseLineId, allocatedQuantityPieces: 8 }]));
  await receive(line, 3, { cargoItemId: (await readCargo()).cargoItems[0]?.id });
  view = await renderPurchaseSheets();
  await openStoredCargo();
  await expect.element(page.getByText('Можно добавить: 2 шт.')).toBeVisible();
  await button('Убрать').click();
  await expect.element(page.getByLabelText('Количество в карго')).toHaveValue('0');
  await expect.element(button('Убрать')).not.toBeInTheDocument();
  await button('Сохранить').click();
  await expect.element(dialog).not.toBeInTheDocument();
  expect((await readCargo()).cargoItems).toMatchObject([{ allocatedQuantityPieces: 0 }]);
});
