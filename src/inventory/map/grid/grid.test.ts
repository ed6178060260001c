import { expect, test } from 'vitest';
import { sampleId } from '../../../domain/commands/sample-records';
import type { WarehouseMapCell } from '../../../domain/records/warehouse-map';
import { mapCellKey } from '../map-cells';
import {
  adjacentShelves,
  cellsToDraw,
  type MapRowModel,
  mapMinWidth,
  placeMapCells,
  visibleCellsByKey,
  widestRowUnits,
} from './map-rows';
import { blockTargetCoordinates, countMergingCells, selectedCells, selectionStats } from './map-selection';

/** "." an empty shelf, "#" an aisle, a figure so many products; "x3" makes it three units wide. */
function rowsOf(...lines: string[]): MapRowModel[] {
  return lines.map((line, row) => ({
    row,
    cells: line.split(' ').map((text, column): WarehouseMapCell => {
      const [content = '', width = '1'] = text.split('x');
      const count = Number(content) || 0;
      return {
        row,
        column,
        kind: content === '#' ? 'blocked' : 'storage',
        variantIds: Array.from({ length: count }, (_none, index) => sampleId(index + 1)),
        widthUnits: Number(width),
      };
    }),
  }));
}

const place = (row: number, column: number) => ({ row, column });

test.each([
  ['the first shelf', place(0, 0), null, place(0, 2)],
  ['beside an aisle, over the end of a row', place(0, 2), place(0, 0), place(1, 0)],
  ['the last shelf', place(1, 1), place(1, 0), null],
  ['an aisle', place(0, 1), null, null],
  ['no open cell', null, null, null],
])('neighbours of %s', (_name, cell, previous, next) => {
  expect(adjacentShelves(rowsOf('. # .', '. .'), cell)).toEqual({ previous, next });
});

test('a map grows sideways only when its units do not fit', () => {
  expect(widestRowUnits(rowsOf('.x2 .x2 .x2', '. .'))).toBe(6);
  expect([4, 6].map((units) => mapMinWidth(units, true))).toEqual([0, 0]);
  expect(mapMinWidth(7, true)).toBeGreaterThanOrEqual(7 * 64);
  expect([4, 10].map((units) => mapMinWidth(units, false))).toEqual([360, 720]);
});

test('of a wide row only what is seen is drawn, with what makes it as high as it is', () => {
  const [row] = rowsOf('. . . . . . . 4 . .');
  const drawn = cellsToDraw(placeMapCells(row?.cells ?? []), { from: 0, to: 0.25 }, () => false);
  expect(drawn.map(({ cell }) => cell.column)).toEqual([0, 1, 2, 7]);
});

test('chosen cells that the map has lost do not count', () => {
  const cells = visibleCellsByKey(rowsOf('2 # .', '1 .'));
  const chosen = selectedCells(['1:0', '0:1', '0:0', '5:5', 'x'], cells);
  expect(chosen.map(({ row, column }) => mapCellKey(row, column))).toEqual(['0:0', '0:1', '1:0']);
  expect(selectionStats(chosen)).toEqual({
    selectedCellCount: 3,
    selectedBlockedCount: 1,
    selectedProductCount: 3,
    selectedProductCellCount: 2,
  });
});

test('a block moves by its upper left corner, and merges only with what does not move along', () => {
  const cells = visibleCellsByKey(rowsOf('1 1 1 .'));
  const block = [place(0, 0), place(0, 1)];
  expect(blockTargetCoordinates([place(2, 1), place(1, 3)], place(0, 0))).toEqual([place(1, 0), place(0, 2)]);
  expect(countMergingCells(block, place(0, 1), cells)).toBe(1);
  expect(countMergingCells(block, place(0, 2), cells)).toBe(1);
  expect(countMergingCells(block, place(0, 3), cells)).toBe(0);
});
