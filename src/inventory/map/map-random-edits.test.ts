import { expect, test } from 'vitest';
import { sampleId } from '../../domain/commands/sample-records';
import type { WarehouseMapLevel } from '../../domain/records/warehouse-map';
import { addProductToMapCell, moveMapProduct } from './map-cell-contents';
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
import { createMapLevel } from './map-level';
import { moveMapCellBlock } from './move-cell-block';

/** Answers whole numbers below the given one, in each run of the tests the same. */
function seededRandom(seed: number): (below: number) => number {
  let state = seed;
  return (below) => {
    state = (state * 1_103_515_245 + 12_345) % 2 ** 31;
    return Math.floor((state / 2 ** 31) * below);
  };
}

type Random = ReturnType<typeof seededRandom>;
type Edit = (level: WarehouseMapLevel, place: MapCoordinate, other: MapCoordinate) => WarehouseMapLevel;

const now = 1_000;

/** Each with what takes the new places away again. */
const insertions: Record<string, { insert: Edit; remove: Edit }> = {
  row: {
    insert: (level, { row }) => insertMapRow(level, row, now),
    remove: (level, { row }) => deleteMapRow(level, row + 1, now),
  },
  column: {
    insert: (level) => addMapColumn(level, now),
    remove: (level) => deleteLastMapColumn(level, now),
  },
  'cell on the left': {
    insert: (level, { row, column }) => insertMapCell(level, row, column, 'left', now),
    remove: (level, { row, column }) => deleteMapCell(level, row, column, now),
  },
  'cell on the right': {
    insert: (level, { row, column }) => insertMapCell(level, row, column, 'right', now),
    remove: (level, { row, column }) => deleteMapCell(level, row, column + 1, now),
  },
};

const layoutEdits: Record<string, Edit> = {
  deleteMapRow: (level, { row }) => deleteMapRow(level, row, now),
  deleteLastMapColumn: (level) => deleteLastMapColumn(level, now),
  deleteMapCell: (level, { row, column }) => deleteMapCell(level, row, column, now),
  deleteMapCells: (level, place, other) => deleteMapCells(level, [place, other], now),
  splitMapCell: (level, { row, column }) => splitMapCell(level, row, column, now),
  widen: (level, { row, column }) => resizeMapCell(level, row, column, 1, now),
  narrow: (level, { row, column }) => resizeMapCell(level, row, column, -1, now),
};

const moves: Record<string, Edit> = {
  moveMapProduct: (level, from, to) => {
    const products = level.cells.find(({ row, column }) => row === from.row && column === from.column);
    return moveMapProduct({ level, variantId: products?.variantIds[0] ?? '', from, to, now });
  },
  moveMapCellBlock: (level, from, to) => {
    const block = [
      from,
      { row: from.row, column: from.column + 1 },
      { row: from.row + 1, column: from.column },
    ];
    return moveMapCellBlock({ level, from: block, to, now });
  },
};

/** From the top row down and from left to right. */
const productsOf = (level: WarehouseMapLevel) =>
  materializeMapCells(level).flatMap(({ variantIds }) => variantIds);

/** Sometimes just outside the map. */
const anyPlace = (level: WarehouseMapLevel, random: Random): MapCoordinate => ({
  row: random(level.rows + 1),
  column: random(level.columns + 1),
});

function pick<Item>(items: readonly Item[], random: Random): Item {
  const item = items[random(items.length)];
  if (item === undefined) throw new Error('Nothing to pick from.');
  return item;
}

/** A new level with an aisle and every product in one place only, so that each can be followed. */
function furnishedLevel(random: Random): WarehouseMapLevel {
  const empty = createMapLevel({ locationId: sampleId(1), rows: 2 + random(4), columns: 2 + random(4), now });
  let level = random(2) === 0 ? empty : setMapCellsKind(empty, [{ row: 0, column: 1 }], 'blocked', now);
  for (let product = 0; product < 8; product += 1) {
    const { row, column } = pick(
      materializeMapCells(level).filter(({ kind }) => kind === 'storage'),
      random,
    );
    level = addProductToMapCell(level, row, column, sampleId(100 + product), now);
  }
  return level;
}

/** Null when the edit is refused. Either way the level that it was given stays as it was. */
function tryEdit(level: WarehouseMapLevel, edit: () => WarehouseMapLevel): WarehouseMapLevel | null {
  const before = structuredClone(level);
  try {
    return edit();
  } catch {
    return null;
  } finally {
    expect(level).toEqual(before);
  }
}

test('whatever is inserted, deleted and moved, every product stays on the map', () => {
  const random = seededRandom(7);
  const succeeded = new Set<string>();
  const edits = { ...layoutEdits, ...moves };

  for (let walk = 0; walk < 60; walk += 1) {
    let level = furnishedLevel(random);
    for (let step = 0; step < 40; step += 1) {
      const name = pick([...Object.keys(insertions), ...Object.keys(edits)], random);
      const { insert, remove } = insertions[name] ?? {};
      const place = insert ? pick(materializeMapCells(level), random) : anyPlace(level, random);
      const other = anyPlace(level, random);
      const edit = insert ?? edits[name as keyof typeof edits];
      const edited = tryEdit(level, () => edit?.(level, place, other) ?? level);
      if (!edited) continue;

      if (name in moves) {
        expect(productsOf(edited).sort(), name).toEqual(productsOf(level).sort());
      } else {
        expect(productsOf(edited), name).toEqual(productsOf(level));
      }
      if (remove) {
        expect(materializeMapCells(remove(edited, place, other)), name).toEqual(materializeMapCells(level));
      }
      succeeded.add(name);
      level = edited;
    }
  }
  expect([...succeeded].sort()).toEqual([...Object.keys(insertions), ...Object.keys(edits)].sort());
});
