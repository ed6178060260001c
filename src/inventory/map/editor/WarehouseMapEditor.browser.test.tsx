import { createRef, useState } from 'react';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { sampleId } from '../../../domain/commands/sample-records';
import type { WarehouseMapLevel } from '../../../domain/records/warehouse-map';
import { type RenderedView, renderInTest } from '../../../ui/render-in-test';
import type { MapProductOption } from '../finding/map-product-options';
import { warehouseMapDragType } from '../grid/use-cell-gestures';
import { addProductToMapCell, setMapCell } from '../map-cell-contents';
import { createMapLevel } from '../map-level';
import type { MapFocusRequest, WarehouseMapEditorProps } from './map-editor-props';
import { WarehouseMapEditor } from './WarehouseMapEditor';

const [jeans, coat, hoodie] = [sampleId(1), sampleId(2), sampleId(3)] as const;
const [north, south] = [sampleId(11), sampleId(12)] as const;

const option = (variantId: string, label: string): MapProductOption => ({
  variantId,
  label,
  searchText: label,
  metaLabel: null,
});
const productOptions = [option(jeans, 'Джинсы'), option(coat, 'Пальто'), option(hoodie, 'Худи')];
const locations = [
  { id: north, label: 'Север', kind: 'warehouse-container' as const, isActive: true, sortOrder: 1 },
  { id: south, label: 'Юг', kind: 'warehouse-container' as const, isActive: true, sortOrder: 2 },
];

/** Three rows of three places; jeans stand in the first, and the one beside it is an aisle. */
function firstLevel(): WarehouseMapLevel {
  const empty = createMapLevel({ locationId: north, label: 'Пол', rows: 3, columns: 3, now: 1 });
  return setMapCell(addProductToMapCell(empty, 0, 0, jeans, 1), 0, 1, { kind: 'blocked' }, 1);
}

let view: RenderedView;
let stored: readonly WarehouseMapLevel[];
let setStored: (levels: readonly WarehouseMapLevel[]) => void;
let saves: WarehouseMapLevel[];
let saving: () => Promise<void>;

beforeEach(() => {
  stored = [firstLevel()];
  saves = [];
  saving = async () => {};
});
afterEach(async () => {
  view.unmount();
  await page.viewport(390, 844);
});

/** Keeps the levels as the warehouse's sheet does, which reads them again after each save. */
function Host(props: Partial<WarehouseMapEditorProps>) {
  const [levels, setLevels] = useState(stored);
  stored = levels;
  setStored = setLevels;
  return (
    <WarehouseMapEditor
      locations={locations}
      levels={levels}
      productOptions={productOptions}
      stockByVariantLocation={new Map([[hoodie, new Map([[north, 7]])]])}
      canEdit
      onSaveLevel={async (level) => {
        await saving();
        saves.push(level);
        setLevels((now) => [...now.filter(({ id }) => id !== level.id), level]);
      }}
      onDeleteLevel={async (levelId) => setLevels((now) => now.filter(({ id }) => id !== levelId))}
      {...props}
    />
  );
}

const open = (props: Partial<WarehouseMapEditorProps> = {}) => {
  view = renderInTest(<Host {...props} />);
};
const openWide = async (props: Partial<WarehouseMapEditorProps> = {}) => {
  await page.viewport(1100, 900);
  open(props);
};

const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
/** Counted from one, as on the screen. */
const cell = (row: number, column: number) =>
  page.getByRole('button', { name: new RegExp(`^Р${row} М${column} `) });
const first = () => stored[0] ?? firstLevel();
const productsAt = (row: number, column: number) =>
  first().cells.find((place) => place.row === row - 1 && place.column === column - 1)?.variantIds ?? [];
const withCoat = (row: number, column: number) =>
  addProductToMapCell(first(), row - 1, column - 1, coat, Date.now() + 1_000);

/** As on a phone that is busy; answers with what lets them go on. */
function holdSaves(): () => void {
  let finish = () => {};
  const finished = new Promise<void>((resolve) => {
    finish = resolve;
  });
  saving = () => finished;
  return finish;
}

test('a picked product waits until a shelf takes it; an aisle refuses it', async () => {
  open();
  await button('Товары без места на карте: 1').click();
  await button(/Худи/).click();
  await cell(1, 2).click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Это проход. Выберите полку');
  await cell(2, 2).click();
  await expect.poll(() => productsAt(2, 2)).toEqual([hoodie]);
  // The shelf is open, and the next product can be typed at once.
  await expect.element(page.getByRole('searchbox', { name: 'Добавить товар в эту полку' })).toHaveFocus();
  await button('Отменить').click();
  await expect.poll(() => productsAt(2, 2)).toEqual([]);
  await expect.element(button('Отменить')).not.toBeInTheDocument();
});

test('“back” puts a picked product back, and then has nothing left to do on the map', async () => {
  const stepBackRef = createRef<() => boolean>();
  open({ stepBackRef });
  await button('Товары без места на карте: 1').click();
  await button(/Худи/).click();
  expect(stepBackRef.current?.()).toBe(true);
  await expect.poll(() => stepBackRef.current?.()).toBe(false);
  await cell(2, 2).click();
  await expect.element(button('Добавить товар')).toBeVisible();
  expect(saves).toEqual([]);
});

test('the products to choose from stay where they are when the last one of them is put on the shelf', async () => {
  await page.viewport(390, 420);
  open({ stockByVariantLocation: new Map([hoodie, coat, jeans].map((id) => [id, new Map([[north, 7]])])) });
  await cell(2, 2).click();
  await button('Добавить товар').click();
  const [last, other] = [/^Худи/, /^Пальто/].map((name) => button(name).last());
  last?.element().scrollIntoView({ block: 'end' });
  const placeOfOther = () => other?.element().getBoundingClientRect();
  const before = placeOfOther();
  await last?.click();
  await expect.poll(() => productsAt(2, 2)).toEqual([hoodie]);
  // The same tap would still meet the same product.
  expect(before?.top).toBeGreaterThan((placeOfOther()?.top ?? 0) - (before?.height ?? 0) / 2);
});

test('a picked product goes to one shelf; what is tapped and typed before it is saved is meant for the next', async () => {
  const finish = holdSaves();
  open();
  await button('Товары без места на карте: 1').click();
  await button(/Худи/).click();
  await cell(2, 2).click();
  await cell(3, 3).click();
  await button('Добавить товар').click();
  const search = page.getByRole('searchbox', { name: 'Добавить товар в эту полку' });
  await search.fill('Паль');
  await button(/Пальто/).click();
  await search.fill('Джинсы');
  finish();
  await expect.poll(() => saves.length).toBe(2);
  await expect.element(button('Отменить')).toBeVisible();
  await expect.element(search).toHaveValue('Джинсы');
  expect([productsAt(2, 2), productsAt(3, 3)]).toEqual([[hoodie], [coat]]);
});

test('over an open keyboard the open shelf leaves its room to the search of the map', async () => {
  open();
  await cell(2, 2).click();
  await expect.element(button('Добавить товар')).toBeVisible();
  await page.getByRole('searchbox', { name: 'Поиск товара на карте' }).fill('Джинсы');
  await page.viewport(360, 330);
  await expect.element(button('Добавить товар')).not.toBeInTheDocument();
  (document.activeElement as HTMLElement).blur();
  await expect.element(button('Добавить товар')).toBeVisible();
});

test('what is typed to fill a shelf outlives a turn of the phone, but not its shelf', async () => {
  open();
  await cell(2, 2).click();
  await button('Добавить товар').click();
  const search = page.getByRole('searchbox', { name: /^Добавить товар в эту полку|^Найти товар и добавить/ });
  await search.fill('Паль');
  await page.viewport(844, 390);
  await expect.element(page.getByText('Правка формы')).toBeInTheDocument();
  await expect.element(search).toHaveValue('Паль');
  await cell(2, 3).click();
  await expect.element(search).toHaveValue('');
});

test('what another phone has changed since is not undone', async () => {
  await openWide();
  await button('Правка формы').click();
  await button('+ ряд').click();
  await expect.element(button('Отменить')).toBeInTheDocument();
  setStored([withCoat(2, 1)]);
  await expect.element(button('Отменить')).not.toBeInTheDocument();
  expect(first().rows).toBe(4);
});

test('a confirmed deletion keeps what has come while the question stood there', async () => {
  await openWide();
  await button('Правка формы').click();
  await cell(3, 1).click();
  await button('Удалить ряд').click();
  const dialog = page.getByRole('dialog');
  await expect.element(dialog).toHaveTextContent('Удалить ряд 3?');
  setStored([withCoat(2, 1)]);
  await dialog.getByRole('button', { name: 'Удалить ряд' }).click();
  await expect.poll(() => first().rows).toBe(2);
  expect(productsAt(2, 1)).toEqual([coat]);
});

test('what was asked about a level or a warehouse goes with it', async () => {
  const next = { ...firstLevel(), id: sampleId(21), label: 'Стена' };
  stored = [firstLevel(), next];
  open();
  const dialog = page.getByRole('dialog');
  await page.getByText('Планировка').click();
  await cell(3, 1).click();
  await button('Удалить ряд').click();
  await expect.element(dialog).toHaveTextContent('Удалить ряд 3?');
  setStored([next]);
  await expect.element(dialog).not.toBeInTheDocument();

  await button('+ уровень').click();
  await expect.element(dialog).toHaveTextContent('Новый уровень карты');
  view.rerender(<Host locations={locations.slice(1)} />);
  await expect.element(dialog).not.toBeInTheDocument();
});

test('a row with products is refused at once, without a question', async () => {
  await openWide();
  await button('Правка формы').click();
  await cell(1, 1).click();
  await button('Удалить ряд').click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Нельзя удалить ряд с товарами.');
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
});

test('a save that fails shows the stored level again and keeps the step before it', async () => {
  await openWide();
  await button('Правка формы').click();
  await button('+ ряд').click();
  await expect.poll(() => saves.length).toBe(1);
  saving = async () => {
    throw new Error('Память телефона заполнена.');
  };
  await button('+ колонка').click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Память телефона заполнена.');
  await expect.element(page.getByText('Добавлен ряд.')).toBeInTheDocument();
  await expect.element(cell(1, 4)).not.toBeInTheDocument();
  await expect.element(cell(4, 1)).toBeInTheDocument();
});

test('a save that fails takes back nothing that was tapped or typed since', async () => {
  let fail = () => {};
  saving = () =>
    new Promise((_resolve, reject) => {
      fail = () => reject(new Error('Память телефона заполнена.'));
    });
  open();
  await cell(2, 2).click();
  await button('Добавить товар').click();
  const search = page.getByRole('searchbox', { name: 'Добавить товар в эту полку' });
  await search.fill('Паль');
  await button(/Пальто/).click();
  await search.fill('Джинсы');
  fail();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Память телефона заполнена.');
  await expect.element(search).toHaveValue('Джинсы');

  await search.fill('Паль');
  await button(/Пальто/).click();
  await cell(3, 3).click();
  await button('Добавить товар').click();
  fail();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Память телефона заполнена.');
  await expect.element(page.getByRole('heading', { name: 'Ряд 3 · место 3' })).toBeVisible();
  await expect.element(search).toHaveValue('');
});

test('a name that is typed while the one before it is being saved stays', async () => {
  const finish = holdSaves();
  await openWide();
  await button('Правка формы').click();
  const name = page.getByRole('textbox', { name: 'Название уровня' });
  await name.fill('Чердак');
  await userEvent.keyboard('{Enter}');
  await name.fill('Чердак 2');
  finish();
  await expect.poll(() => first().label).toBe('Чердак');
  await expect.element(name).toHaveValue('Чердак 2');
  await userEvent.keyboard('{Enter}');
  await expect.poll(() => first().label).toBe('Чердак 2');
});

test('a new level shows at once, and a deleted one is gone; neither calls back who has gone elsewhere', async () => {
  const finish = holdSaves();
  const onDeleteLevel = async (levelId: string) => {
    await saving();
    setStored(stored.filter(({ id }) => id !== levelId));
  };
  await openWide({ onDeleteLevel });
  const level = (name: string) => page.getByRole('tab', { name });
  await button('Добавить уровень').click();
  await expect.element(level('Уровень 2')).toHaveAttribute('aria-selected', 'true');
  await level('Пол').click();
  finish();
  await expect.poll(() => stored.length).toBe(2);
  await expect.element(level('Пол')).toHaveAttribute('aria-selected', 'true');

  saving = async () => {
    throw new Error('Память телефона заполнена.');
  };
  const confirmDeletion = async () => {
    await button('Удалить уровень').click();
    await page.getByRole('dialog').getByRole('button', { name: 'Удалить уровень' }).click();
  };
  await button('Правка формы').click();
  await confirmDeletion();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Память телефона заполнена.');
  await expect.element(level('Пол')).toHaveAttribute('aria-selected', 'true');
  const finishDeletion = holdSaves();
  await confirmDeletion();
  await expect.element(level('Пол')).not.toBeInTheDocument();
  await expect.element(level('Уровень 2')).toHaveAttribute('aria-selected', 'true');
  finishDeletion();
  await expect.poll(() => stored.length).toBe(1);
});

test('each tap shows and counts at once, also while what was tapped before it is being saved', async () => {
  const finish = holdSaves();
  await openWide();
  await button('Правка формы').click();
  await page.getByRole('textbox', { name: 'Название уровня' }).fill('Чердак');
  // This one also leaves the name's field, which saves it.
  await button('+ ряд').click();
  await button('+ ряд').click();
  await expect.element(page.getByText(/^5\sрядов/)).toBeInTheDocument();
  expect(saves).toEqual([]);
  finish();
  await expect
    .poll(() => saves.map(({ label, rows }) => [label, rows]))
    .toEqual([
      ['Чердак', 3],
      ['Чердак', 4],
      ['Чердак', 5],
    ]);
});

test('what was made on a level that could not be saved fails with it', async () => {
  let fail = () => {};
  saving = () =>
    new Promise((_resolve, reject) => {
      fail = () => reject(new Error('Память телефона заполнена.'));
    });
  await openWide();
  await button('Правка формы').click();
  await button('+ ряд').click();
  await button('+ колонка').click();
  await expect.element(cell(4, 4)).toBeInTheDocument();
  fail();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Память телефона заполнена.');
  await expect.element(cell(4, 1)).not.toBeInTheDocument();
  saving = async () => {};
  await button('+ колонка').click();
  await expect.poll(() => saves.map(({ rows, columns }) => [rows, columns])).toEqual([[3, 4]]);
});

test.each([
  ['of this phone', 0],
  ['of a phone whose clock is ahead', 3_600_000],
])(
  'an edit builds on the one before it, also while that is still being read again, over a level %s',
  async (_name, ahead) => {
    stored = [{ ...firstLevel(), updatedAt: Date.now() + ahead }];
    const onSaveLevel = async (level: WarehouseMapLevel) => {
      saves.push(level);
    };
    await openWide({ onSaveLevel });
    await button('Правка формы').click();
    for (const rows of [4, 5]) {
      await button('+ ряд').click();
      await expect.poll(() => saves.at(-1)?.rows).toBe(rows);
    }
  },
);

async function longPress(target: ReturnType<typeof cell>) {
  const pointer = { bubbles: true, pointerType: 'touch', button: 0 };
  target.element().dispatchEvent(new PointerEvent('pointerdown', pointer));
  await new Promise((resolve) => setTimeout(resolve, 500));
  target.element().dispatchEvent(new PointerEvent('pointerup', pointer));
}

test('a long press chooses cells; a finger aims with one tap and moves them with the next', async () => {
  open();
  await longPress(cell(1, 1));
  (cell(1, 1).element() as HTMLElement).click();
  await expect.element(cell(1, 1)).toHaveAttribute('aria-pressed', 'true');
  await button('Перенести').click();
  // A finger enters and focuses the cell before its click; neither may aim already.
  const target = cell(3, 2).element() as HTMLElement;
  target.dispatchEvent(new PointerEvent('pointerover', { bubbles: true, pointerType: 'touch' }));
  target.focus({ focusVisible: false } as FocusOptions);
  target.click();
  await expect.element(button('Перенести сюда')).toBeEnabled();
  expect(saves).toEqual([]);
  target.click();
  await expect.poll(() => productsAt(3, 2)).toEqual([jeans]);
  await expect.element(cell(3, 2)).toHaveAttribute('aria-pressed', 'true');
});

test('the mouse shows the new place by itself, and one click moves the block', async () => {
  await openWide();
  await button('Выбрать ячейки').click();
  await cell(1, 1).click();
  await button('Перенести').click();
  await cell(3, 3).hover();
  await expect.element(button('Перенести сюда')).toBeEnabled();
  await cell(3, 3).click();
  await expect.poll(() => productsAt(3, 3)).toEqual([jeans]);
});

test('with a mouse, which can push nothing aside, a map wider than its frame has a bar', async () => {
  stored = [createMapLevel({ locationId: north, label: 'Пол', rows: 1, columns: 20, now: 1 })];
  await openWide();
  const frame = document.querySelector('[data-map-frame]') ?? document.body;
  expect(frame.scrollWidth).toBeGreaterThan(frame.clientWidth);
  expect(getComputedStyle(frame).scrollbarWidth).toBe('thin');
});

test('a drop moves a product of the shown level; whatever else is dropped changes nothing', async () => {
  await openWide();
  const from = { row: 0, column: 0 };
  const own = JSON.stringify({ levelId: first().id, variantId: jeans, from });
  const strange = [
    JSON.stringify({ levelId: sampleId(99), variantId: jeans, from }),
    JSON.stringify({ levelId: first().id, variantId: jeans }),
    'not a product',
  ];
  for (const payload of [...strange, own]) {
    const dataTransfer = new DataTransfer();
    dataTransfer.setData(warehouseMapDragType, payload);
    cell(2, 2)
      .element()
      .dispatchEvent(new DragEvent('drop', { bubbles: true, dataTransfer }));
  }
  await expect.poll(() => productsAt(2, 2)).toEqual([jeans]);
  expect(saves.length).toBe(1);
});

test('the level’s name follows the level until something is typed', async () => {
  await openWide();
  await button('Правка формы').click();
  const name = page.getByRole('textbox', { name: 'Название уровня' });
  setStored([{ ...first(), label: 'Подвал', updatedAt: 2 }]);
  await expect.element(name).toHaveValue('Подвал');
  await name.click();
  await userEvent.tab();
  expect(saves).toEqual([]);
  await name.fill('Чердак');
  setStored([{ ...first(), label: 'Погреб', updatedAt: 3 }]);
  await expect.element(name).toHaveValue('Чердак');
  await userEvent.keyboard('{Enter}');
  await expect.poll(() => first().label).toBe('Чердак');
});

test('a request is served once, when its product has a place; what is typed afterwards stays', async () => {
  const focusRequest: MapFocusRequest = { variantId: coat, locationId: south, requestKey: 1 };
  const other = { ...createMapLevel({ locationId: south, label: 'Стена', now: 1 }), id: sampleId(21) };
  open({ mode: 'finder', canEdit: false, focusRequest });
  const search = page.getByRole('searchbox');
  await expect.element(search).toHaveValue('');
  setStored([withCoat(2, 2), addProductToMapCell(other, 3, 3, coat, 2)]);
  await expect.element(search).toHaveValue('Пальто');
  await expect.element(page.getByText('Юг · Стена')).toBeInTheDocument();
  await expect.element(cell(4, 4)).toHaveFocus();
  await search.fill('Джинсы');
  setStored([withCoat(3, 3), addProductToMapCell(other, 4, 4, coat, 3)]);
  await expect.element(page.getByText('Найдено мест: 1')).toBeInTheDocument();
  await expect.element(search).toHaveValue('Джинсы');
});

test('whoever only looks finds the products and can change nothing', async () => {
  open({ mode: 'finder', canEdit: false });
  await longPress(cell(1, 1));
  await cell(1, 1).click();
  await expect.element(page.getByRole('listitem').filter({ hasText: 'Джинсы' })).toBeInTheDocument();
  for (const name of ['Сменить место', 'Убрать с карты', 'Добавить товар', 'Выбрать ячейки']) {
    await expect.element(button(name)).not.toBeInTheDocument();
  }
});

test('on a phone a new level gets its size in a dialog, whatever is typed there', async () => {
  open();
  await page.getByText('Планировка').click();
  await button('+ уровень').click();
  await page.getByLabelText('Рядов').fill('0');
  await page.getByLabelText('Мест в ряду').fill('120');
  await button('Создать уровень').click();
  await expect.element(page.getByRole('tab', { name: 'Уровень 2', selected: true })).toBeInTheDocument();
  expect(saves.map(({ rows, columns }) => [rows, columns])).toEqual([[1, 80]]);
  // Of 80 places only those near the screen are drawn.
  expect(document.querySelectorAll('[data-map-cell]').length).toBeLessThan(30);
});
