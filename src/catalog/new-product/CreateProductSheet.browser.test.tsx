import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { defaultStoreLocationId } from '../../domain/records/locations';
import { persistentStore, unfinishedWorkPrefix } from '../../platform/key-value-store';
import { posDatabase } from '../../store/database';
import { closeDevice, openDevice } from '../../sync/test-modes';
import { ignoreTapsOnNewcomers } from '../../ui/double-taps';
import { storeUiLocale } from '../../ui/locale-choice';
import { type RenderedView, renderInTest } from '../../ui/render-in-test';
import { returnToForm } from '../../ui/use-unsaved-form';
import { blankBulkProductRow } from './bulk-rows';
import { CreateProductSheet, type CreateProductSheetProps } from './CreateProductSheet';
import { blankNewProductForm } from './single-product';
import { newProductsFormName } from './use-unsaved-products';

const onClose = vi.fn();
const onCreated = vi.fn();
const onConfirmCurrentStore = vi.fn(async () => {});

let view: RenderedView;

function open(props: Partial<CreateProductSheetProps> = {}) {
  view = renderInTest(
    <CreateProductSheet
      activeLocations={[{ id: defaultStoreLocationId, label: 'Магазин' }]}
      storeLocationId={defaultStoreLocationId}
      storeSelectionRequired={false}
      currentStoreLabel="Ипподром"
      onConfirmCurrentStore={onConfirmCurrentStore}
      onClose={onClose}
      onCreated={onCreated}
      {...props}
    />,
  );
}

const field = (name: string | RegExp) => page.getByRole('textbox', { name });
const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
const choose = (name: string) => page.getByText(name, { exact: true }).click();
const alert = page.getByRole('alert');
const save = button(/^Сохранить \d* ?товар/);

const products = () => posDatabase.products.toArray();
async function piecesByColor() {
  const [variants, movements] = await Promise.all([
    posDatabase.productVariants.toArray(),
    posDatabase.stockMovements.toArray(),
  ]);
  return Object.fromEntries(
    variants.map(({ id, color }) => [
      color,
      movements.filter(({ variantId }) => variantId === id).reduce((sum, row) => sum + row.quantityDelta, 0),
    ]),
  );
}

beforeEach(() => openDevice('demo'));
afterEach(() => {
  view.unmount();
  persistentStore.removeAllUnder(unfinishedWorkPrefix);
  storeUiLocale('ru');
  closeDevice();
  vi.clearAllMocks();
});

test('a new arrival comes into the book once, with the pieces of each colour', async () => {
  open();
  await expect.element(field('Название')).toHaveFocus();
  await field('Название').fill(' 2620 Оксфорд ');
  await choose('По цветам');
  await field('Цвет').click();
  await userEvent.keyboard('Белый{Enter}Голубой{Enter}белый {Enter}');
  await expect.element(field('Цвет')).toHaveValue('белый ');
  await field('Цвет').fill('Чёрный');
  await button('Добавить').click();
  await expect.element(field('Цвет')).toHaveFocus();
  await field('Количество Белый').fill('48');
  await field('Количество Голубой').fill('36');
  await expect.element(page.getByText('84 шт.')).toBeVisible();
  await field('Текущая себестоимость').fill('118000');
  await field('Штук в пачке').fill('12');
  await save.dblClick();

  await expect.poll(() => onCreated.mock.calls.length).toBe(1);
  const [product, ...others] = await products();
  expect(others).toEqual([]);
  expect(product).toMatchObject({ modelName: '2620 Оксфорд', colors: ['Белый', 'Голубой', 'Чёрный'] });
  expect(onCreated).toHaveBeenCalledWith(product?.id);
  expect(onClose).toHaveBeenCalledOnce();
  expect(await piecesByColor()).toEqual({ Белый: 48, Голубой: 36, Чёрный: 0 });
  expect(await posDatabase.productVariants.toArray()).toMatchObject(
    [1, 2, 3].map(() => ({ piecesPerPack: 12, defaultUnitCost: 118_000 })),
  );

  view.unmount();
  open();
  await expect.element(field('Название')).toHaveValue('');
});

test.each([
  ['Общий остаток', { null: 0 }],
  ['По цветам', { Белый: 0, Синий: 0 }],
])('%s: a colour that still waits in its field is taken along', async (mode, pieces) => {
  open();
  await field('Название').fill('Карго');
  await choose(mode);
  await field('Цвет').fill('Белый');
  await button('Добавить').click();
  await field('Цвет').fill('Синий');
  await save.click();
  await expect.poll(products).toMatchObject([{ colors: ['Белый', 'Синий'] }]);
  expect(await piecesByColor()).toEqual(pieces);
});

test('what is typed outlives a closed sheet, until it is cancelled', async () => {
  open();
  await field('Название').fill('Бомбер');
  await choose('По цветам');
  await field('Цвет').fill('Хаки');
  await button('Добавить').click();
  await field('Количество Хаки').fill('7');
  await field('Цвет').fill('Серый');
  view.unmount();

  open();
  await expect.element(field('Название')).toHaveValue('Бомбер');
  await expect.element(field('Количество Хаки')).toHaveValue('7');
  await expect.element(field('Цвет')).toHaveValue('Серый');
  await button('Отмена').click();
  expect(onClose).toHaveBeenCalledOnce();
  view.unmount();

  open();
  await expect.element(field('Название')).toHaveValue('');
  await expect.element(page.getByText('Хаки')).not.toBeInTheDocument();
});

test.each(['Один товар', 'Несколько товаров'])(
  '%s: a form that comes back because the battery died right after its save makes nothing twice',
  async (mode) => {
    open();
    await choose(mode);
    await field('Название').fill('Бомбер');
    await field(/^(Текущая себестоимость|Себ\.)/).fill('90000');
    await field(/^(Стартовый остаток|Кол-во)/).fill('36');
    // The browser writes the database at once, but this up to a minute later.
    const onDisk = Object.entries(localStorage);
    await save.click();
    await expect.poll(products).toHaveLength(1);
    view.unmount();
    for (const [key, text] of onDisk) localStorage.setItem(key, text);
    open();
    await expect.element(field('Название')).toHaveValue('Бомбер');
    await save.click();
    await expect.element(alert).toHaveTextContent('Товар «Бомбер» уже сохранён');
    expect(await products()).toHaveLength(1);
    expect(await piecesByColor()).toEqual({ null: 36 });
  },
);

test('what the server has refused is only given up after a question', async () => {
  const single = { ...blankNewProductForm(), modelName: 'Бомбер' };
  const form = { mode: 'single', single, rows: [blankBulkProductRow(single.locationId)] };
  returnToForm({ name: newProductsFormName, form, path: '/products', recordIds: [] });
  open();
  await button('Отмена').click();
  await button('Оставить').click();
  expect(onClose).not.toHaveBeenCalled();
  await expect.element(field('Название')).toHaveValue('Бомбер');

  await button('Отмена').click();
  await button('Да, убрать').click();
  expect(onClose).toHaveBeenCalledOnce();
  view.unmount();
  open();
  await field('Название').fill('Парка');
  await button('Отмена').click();
  expect(onClose).toHaveBeenCalledTimes(2);
});

test('a product that another window has saved is not saved again here', async () => {
  open();
  await field('Название').fill('Бомбер');
  persistentStore.removeAllUnder(unfinishedWorkPrefix);
  const key = `${unfinishedWorkPrefix}${newProductsFormName}`;
  window.dispatchEvent(new StorageEvent('storage', { key, storageArea: localStorage }));
  await expect.element(field('Название')).toHaveValue('');
});

test('what is missing is said in the language of the user, and its field is shown', async () => {
  storeUiLocale('uz-Latn');
  open();
  const saveInUzbek = button('Tovarni saqlash');
  await saveInUzbek.click();
  await expect.element(alert).toHaveTextContent('Tovar nomi yoki kodini kiriting.');
  await field('Nomi / kodi').fill('Parka');
  await choose('Ranglar boʻyicha');
  await saveInUzbek.click();
  await expect.element(alert).toHaveTextContent('kamida bitta rang qoʻshing');
  await expect.element(field('Rang')).toHaveFocus();
  await choose('Umumiy qoldiq');
  await field(/^Boshlangʻich qoldiq/).fill('5');
  await saveInUzbek.click();
  await expect.element(alert).toHaveTextContent('Avval tovarning joriy tannarxini kiriting.');
  await expect.element(field('Joriy tannarx')).toHaveFocus();
  await field('Joriy tannarx').fill('90000');
  await field('Pachkadagi soni').fill('0');
  await saveInUzbek.click();
  await expect.element(alert).toHaveTextContent('Noldan katta butun son kiriting.');
  expect(onConfirmCurrentStore).not.toHaveBeenCalled();
  expect(await products()).toEqual([]);
});

test('with a server pieces need a place that it knows', async () => {
  await openDevice('owner');
  open({ activeLocations: [] });
  await field('Название').fill('Плащ');
  await field('Текущая себестоимость').fill('90000');
  await field('Стартовый остаток').fill('5');
  await save.click();
  await expect.element(alert).toHaveTextContent('Нет доступной локации для начального остатка.');
});

test('a store that was only chosen by default is confirmed before pieces are put there', async () => {
  open({ storeSelectionRequired: true });
  const notice = page.getByText(/Магазин «Ипподром» показан по умолчанию/);
  await field('Название').fill('Плащ');
  await field('Текущая себестоимость').fill('90000');
  await field('Стартовый остаток').fill('5');
  await expect.element(notice).toBeInTheDocument();
  await field('Стартовый остаток').fill('');
  await expect.element(notice).not.toBeInTheDocument();
  await field('Стартовый остаток').fill('5');

  onConfirmCurrentStore.mockRejectedValueOnce(new Error('Выбранный магазин недоступен.'));
  const confirm = button('Подтвердить магазин и сохранить товар');
  await confirm.click();
  await expect.element(alert).toHaveTextContent('Выбранный магазин недоступен.');
  expect(await products()).toEqual([]);
  await confirm.click();
  await expect.poll(piecesByColor).toEqual({ null: 5 });
});

test('pieces that were typed for another store are not booked here without a word', async () => {
  const otherStore = {
    storeLocationId: 'chorsu',
    activeLocations: [
      { id: 'chorsu', label: 'Чорсу' },
      { id: 'shelf', label: 'C1' },
    ],
  };
  const notice = page.getByText('набран для другого места, а запишется в «Чорсу»');
  const pieces = field('Кол-во');
  open();
  await choose('Несколько товаров');
  await field('Название').fill('Без остатка');
  await button('Пустой товар').click();
  await field('Название').fill('Бомбер');
  await pieces.fill('20');
  await expect.element(notice).not.toBeInTheDocument();
  view.unmount();

  open(otherStore);
  await expect.element(notice).toBeVisible();
  await button('Перейти к товару 2').click();
  await page.getByRole('combobox').selectOptions('C1');
  await expect.element(notice).not.toBeInTheDocument();

  // Typed here, if only the pieces.
  await button('Перейти к товару 1').click();
  await pieces.fill('5');
  await choose('Один товар');
  await field('Стартовый остаток').fill('7');
  await expect.element(notice).not.toBeInTheDocument();
  view.unmount();

  open();
  await expect.element(page.getByText('набран для другого места, а запишется в «Магазин»')).toBeVisible();
});

test('several products are saved one by one, and after a failure only the rest', async () => {
  open();
  await choose('Несколько товаров');
  await expect.element(field('Название')).toHaveFocus();
  await userEvent.keyboard('Первый{Enter}Куртки{Enter}90000');
  await field('Кол-во').fill('3');
  await field('Цвета').fill('Черный, , белый,черный');
  await button('Дубль').click();
  await expect.element(field('Название')).toHaveFocus();
  await field('Название').fill('');
  await field('Заметка').click();
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByText('3. Новый товар')).toBeVisible();
  await expect.element(field('Название')).toHaveFocus();
  await userEvent.keyboard('Третий');

  await save.click();
  await expect.element(page.getByText('2. Новый товар')).toBeVisible();
  await expect.element(page.getByText('Укажите название или код товара.')).toBeVisible();
  await expect.element(page.getByText('Исправьте строки с подсказками ниже')).toBeVisible();
  expect(await products()).toEqual([]);

  await field('Название').fill('Второй');
  await field('Кол-во').fill('9000000000');
  await save.click();
  await expect.element(page.getByText('1. Второй')).toBeVisible();
  await expect.poll(products).toMatchObject([{ modelName: 'Первый', colors: ['Черный', 'белый'] }]);

  await field('Кол-во').fill('4');
  await save.dblClick();
  await expect.poll(() => onClose.mock.calls.length).toBe(1);
  expect((await products()).map(({ modelName }) => modelName).sort()).toEqual(['Второй', 'Первый', 'Третий']);
  expect(
    (await posDatabase.stockMovements.toArray()).map(({ quantityDelta }) => quantityDelta).sort(),
  ).toEqual([3, 4]);
  expect(onCreated).not.toHaveBeenCalled();
});

test('a row that is removed gives way to its neighbour, and the last one to an empty one', async () => {
  open();
  await choose('Несколько товаров');
  for (const name of ['Один', 'Два', 'Три']) {
    await field('Название').fill(name);
    await button('Пустой товар').click();
  }
  await button('Перейти к товару 2').click();
  await button('Удалить товар 2: Два').click();
  await expect.element(page.getByText('2. Три')).toBeVisible();
  await button('Следующий товар').click();
  await button('Удалить товар 3').click();
  await expect.element(page.getByText('2. Три')).toBeVisible();
  await button('Удалить товар 2: Три').click();
  await expect.element(field('Название')).toHaveValue('Один');
  await button('Удалить товар 1: Один').click();
  await expect.element(field('Название')).toHaveValue('');
  await expect.element(button('Удалить товар 1')).toBeDisabled();
});

test('the dot of the shown product stays in sight among many', async () => {
  open();
  await choose('Несколько товаров');
  for (let count = 1; count < 12; count += 1) await button('Дубль').click();
  await expect.element(button('Перейти к товару 12')).toBeInViewport({ ratio: 1 });
});

test('a hurried second tap on «Удалить» spares the next product, also one that is called the same', async () => {
  const stopIgnoring = ignoreTapsOnNewcomers();
  open();
  await choose('Несколько товаров');
  await field('Название').fill('Один');
  for (const color of ['Чёрный', 'Белый', 'Синий']) {
    await field('Цвета').fill(color);
    if (color !== 'Синий') await button('Дубль').click();
  }
  await button('Перейти к товару 1').click();
  const { x, y } = button(/^Удалить товар 1/)
    .element()
    .getBoundingClientRect();
  for (const pointerId of [1, 2]) {
    const place = { clientX: x + 20, clientY: y + 20 };
    const touch = { ...place, pointerId, pointerType: 'touch', bubbles: true, cancelable: true };
    const tapped = document.elementFromPoint(place.clientX, place.clientY);
    for (const type of ['pointerdown', 'click']) {
      // On a busy machine the second tap would come too late to be a hurried one.
      const event = Object.defineProperty(new PointerEvent(type, touch), 'timeStamp', { value: pointerId });
      tapped?.dispatchEvent(event);
    }
    await new Promise(requestAnimationFrame);
  }
  stopIgnoring();
  await expect.element(field('Цвета')).toHaveValue('Белый');
});
