import { expect, test } from 'vitest';
import { ZodError } from 'zod';
import { sampleId } from '../../domain/commands/sample-records';
import type { WarehouseMapCell, WarehouseMapLevel } from '../../domain/records/warehouse-map';
import {
  addProductToMapCell,
  addProductToMapCells,
  clearMapCells,
  moveMapProduct,
  removeProductFromMapCell,
  setMapCell,
} from './map-cell-contents';
import { type MapCoordinate, materializeMapCells } from './map-cells';
import {
  addMapColumn,
  deleteLastMapColumn,
  deleteMapCell,
  deleteMapCells,
  deleteMapRow,
  insertMapCell,
  insertMapRow,
  resizeMapCell,
  setMapCellsKind,
  splitMapCell,
} from './map-layout';
import { createMapLevel, renameMapLevel } from './map-level';
import { moveMapCellBlock } from './move-cell-block';

const [a, b, c] = [sampleId(1), sampleId(2), sampleId(3)] as const;
const names: Record<string, string> = { [a]: 'a', [b]: 'b', [c]: 'c' };
const now = 1_000;

const emptyLevel = createMapLevel({ locationId: sampleId(9), now });

/** Draws each cell as it is read below: "." empty, "#" an aisle, letters products, then its width if above 1. */
function drawn(level: WarehouseMapLevel): string[] {
  const rows = Array.from({ length: level.rows }, (): string[] => []);
  for (const { row, kind, variantIds, widthUnits = 1 } of materializeMapCells(level)) {
    const content = kind === 'blocked' ? '#' : variantIds.map((id) => names[id]).join('') || '.';
    rows[row]?.push(widthUnits > 1 ? content + widthUnits : content);
  }
  return rows.map((row) => row.join(' '));
}

function levelOf(...rows: string[]): WarehouseMapLevel {
  const ids = Object.fromEntries(Object.entries(names).map(([id, name]) => [name, id]));
  const cells = rows.flatMap((text, row) =>
    text.split(' ').map(
      (cell, column): WarehouseMapCell => ({
        row,
        column,
        kind: cell.startsWith('#') ? 'blocked' : 'storage',
        variantIds: [...cell].flatMap((letter) => ids[letter] ?? []),
        widthUnits: Number(cell.replace(/\D/g, '')) || 1,
      }),
    ),
  );
  const columns = Math.max(...cells.map(({ column }) => column + 1));
  return { ...emptyLevel, rows: rows.length, columns, cells };
}

const at = (row: number, column: number): MapCoordinate => ({ row, column });

test('a new level has its name and size, and stores no cells', () => {
  expect(createMapLevel({ locationId: sampleId(9), label: '  ', now })).toMatchObject({
    label: 'Уровень 1',
    rows: 6,
    columns: 6,
    cells: [],
    sortOrder: now,
  });
  expect(renameMapLevel(emptyLevel, ' Низ ', 5)).toEqual({ ...emptyLevel, label: 'Низ', updatedAt: 5 });
  expect(() => renameMapLevel(emptyLevel, ' ')).toThrow(ZodError);
});

test('only what differs from a plain cell is stored, until the layout changes', () => {
  const placed = addProductToMapCell(emptyLevel, 2, 3, a, 5);
  expect(placed.cells).toEqual([{ row: 2, column: 3, kind: 'storage', variantIds: [a] }]);
  expect(addProductToMapCell(placed, 2, 3, a, 6)).toEqual({ ...placed, updatedAt: 6 });
  expect(removeProductFromMapCell(placed, 2, 3, a).cells).toEqual([]);

  const aisle = setMapCell(emptyLevel, 0, 0, { kind: 'blocked' });
  expect(aisle.cells).toHaveLength(1);
  expect(setMapCell(aisle, 0, 0, { kind: 'storage' }).cells).toEqual([]);

  const wider = addMapColumn(placed, 7);
  expect(wider).toMatchObject({ columns: 7, updatedAt: 7 });
  expect(wider.cells).toHaveLength(42);
  expect(clearMapCells(wider, [at(2, 3)]).cells).toHaveLength(42);
});

const block = levelOf('a b c', '. # .');

test.each<[string, WarehouseMapLevel, string[]]>([
  ['a row before the first', insertMapRow(levelOf('a # .3', 'b'), -5), ['. # .3', 'a # .3', 'b']],
  ['a row after the last', insertMapRow(levelOf('a # .', 'b2'), 9), ['a # .', 'b2', '.2']],
  ['a row between', insertMapRow(levelOf('a #', 'b'), 0), ['a #', '. #', 'b']],
  ['a row less', deleteMapRow(levelOf('a', '. # .', 'b c'), 1), ['a', 'b c']],
  ['a row less on a new level', deleteMapRow(emptyLevel, 0), Array(5).fill('. . . . . .')],
  ['a column more', addMapColumn(levelOf('a # .', 'b2')), ['a # . .', 'b2 .']],
  ['a column less', deleteLastMapColumn(levelOf('a b .', 'c', '. #')), ['a b', 'c', '.']],
  ['a cell on the left', insertMapCell(levelOf('a b', 'c .'), 0, 1, 'left'), ['a . b', 'c .']],
  ['a cell on the right', insertMapCell(levelOf('a b', 'c .'), 0, 1, 'right'), ['a b .', 'c .']],
  ['a cell in halves', splitMapCell(levelOf('ab5 c'), 0, 0), ['ab3 .2 c']],
  ['a narrow cell in halves', splitMapCell(levelOf('# c'), 0, 0), ['# # c']],
  ['a cell less', deleteMapCell(levelOf('a .4 b2 c', 'a b'), 0, 1), ['a b2 c', 'a b']],
  ['cells less', deleteMapCells(levelOf('. a # b2', '. c'), [at(1, 0), at(0, 2), at(0, 0)]), ['a b2', 'c']],
  ['a wider cell', resizeMapCell(levelOf('a7 b'), 0, 0, 1), ['a8 b']],
  ['an aisle', setMapCellsKind(levelOf('a b2 c'), [at(0, 1), at(0, 0)], 'blocked'), ['# #2 c']],
  [
    'a block over its old place',
    moveMapCellBlock({ level: block, from: [at(0, 0), at(0, 1)], to: at(0, 1) }),
    ['. a cb', '. # .'],
  ],
  [
    'a block whose empty cells would land outside',
    moveMapCellBlock({ level: block, from: [at(0, 2), at(1, 2)], to: at(1, 0) }),
    ['a b .', 'c # .'],
  ],
  [
    'a product moved',
    moveMapProduct({ level: block, variantId: a, from: at(0, 0), to: at(0, 1) }),
    ['. ba c', '. # .'],
  ],
  ['a product in several cells', addProductToMapCells(block, [at(1, 0), at(0, 0)], c), ['ac b c', 'c # .']],
])('%s', (_name, level, expected) => {
  expect(drawn(level)).toEqual(expected);
});

test('a change of nothing is the same level', () => {
  expect(clearMapCells(block, [])).toBe(block);
  expect(addProductToMapCells(block, [], a)).toBe(block);
  expect(deleteMapCells(block, [])).toBe(block);
  expect(setMapCellsKind(block, [], 'blocked')).toBe(block);
  expect(moveMapProduct({ level: block, variantId: a, from: at(0, 0), to: at(0, 0) })).toBe(block);
  expect(moveMapCellBlock({ level: block, from: [at(1, 0)], to: at(0, 0) })).toBe(block);
});

const fullRow = levelOf(Array.from({ length: 80 }, () => '.8').join(' '), '.');
const fullColumn = levelOf(...Array.from({ length: 80 }, () => '.'));

test.each<[string, () => WarehouseMapLevel]>([
  [
    'Нельзя добавить товар в проход или пустое место.',
    () => addProductToMapCells(block, [at(0, 0), at(1, 1)], a),
  ],
  [
    'В исходной ячейке нет выбранного товара.',
    () => moveMapProduct({ level: block, variantId: b, from: at(0, 0), to: at(1, 1) }),
  ],
  [
    'Нельзя перенести товар в проход или пустое место.',
    () => moveMapProduct({ level: block, variantId: a, from: at(0, 0), to: at(1, 1) }),
  ],
  ['На одном уровне карты может быть максимум 80 рядов.', () => insertMapRow(fullColumn)],
  ['Нельзя удалить последний ряд карты.', () => deleteMapRow(levelOf('. .'), 0)],
  ['Нельзя удалить ряд с товарами. Сначала очистите ряд.', () => deleteMapRow(block, 0)],
  ['В одном ряду карты может быть максимум 80 ячеек.', () => addMapColumn(fullRow)],
  ['В одном ряду карты может быть максимум 80 ячеек.', () => insertMapCell(fullRow, 0, 0, 'left')],
  ['В одном ряду карты может быть максимум 80 ячеек.', () => splitMapCell(fullRow, 0, 0)],
  ['Нельзя удалить последнюю колонку карты.', () => deleteLastMapColumn(levelOf('.', '.'))],
  [
    'Нельзя удалить крайнюю колонку: в одной из ячеек есть товары.',
    () => deleteLastMapColumn(levelOf('. .', '. a')),
  ],
  ['Нельзя удалить последнюю ячейку в ряду.', () => deleteMapCell(levelOf('. .', '.'), 1, 0)],
  ['Нельзя удалить ячейку с товарами. Сначала уберите товары.', () => deleteMapCell(block, 0, 0)],
  ['Выбранная ячейка вне карты.', () => deleteMapCells(block, [at(1, 0), at(1, 3)])],
  [
    'Нельзя удалить выбранные ячейки с товарами. Сначала уберите товары.',
    () => deleteMapCells(block, [at(1, 3), at(0, 0)]),
  ],
  ['Нельзя удалить все ячейки в одном ряду.', () => deleteMapCells(block, [at(1, 0), at(1, 1), at(1, 2)])],
  ['Ячейка уже минимальной ширины.', () => resizeMapCell(block, 0, 0, -1)],
  ['Ячейка уже максимальной ширины.', () => resizeMapCell(fullRow, 0, 0, 1)],
  ['Выбранная ячейка вне карты.', () => setMapCellsKind(levelOf('. .', '.'), [at(1, 1)], 'blocked')],
  ['Исходная ячейка вне карты.', () => moveMapCellBlock({ level: block, from: [at(5, 0)], to: at(0, 0) })],
  [
    'Место назначения выходит за границы карты.',
    () => moveMapCellBlock({ level: block, from: [at(0, 0), at(0, 1)], to: at(0, 2) }),
  ],
  [
    'Нельзя перенести товар в проход или пустое место.',
    () => moveMapCellBlock({ level: block, from: [at(0, 0)], to: at(1, 1) }),
  ],
])('%s', (message, edit) => {
  expect(edit).toThrow(expect.objectContaining({ message }));
});
