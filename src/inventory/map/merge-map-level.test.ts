import { expect, test } from 'vitest';
import { sampleId } from '../../domain/commands/sample-records';
import type { WarehouseMapLevel } from '../../domain/records/warehouse-map';
import { addProductToMapCell, moveMapProduct, removeProductFromMapCell } from './map-cell-contents';
import { mapCellAt } from './map-cells';
import { insertMapRow } from './map-layout';
import { createMapLevel, renameMapLevel } from './map-level';
import { mergeMapLevel } from './merge-map-level';

const [a, b, c] = [sampleId(1), sampleId(2), sampleId(3)] as const;
const empty = createMapLevel({ locationId: sampleId(9), now: 1 });
const opened = addProductToMapCell(addProductToMapCell(empty, 0, 0, a, 1), 0, 1, b, 1);
const idsAt = (level: WarehouseMapLevel | null, row: number, column: number) =>
  level && mapCellAt(level, row, column).variantIds;

test('what two phones put on a map stands on it together, and what one took off is gone', () => {
  const typed = removeProductFromMapCell(addProductToMapCell(opened, 0, 0, c, 5), 0, 1, b, 5);
  const moved = moveMapProduct({
    level: opened,
    variantId: a,
    from: { row: 0, column: 0 },
    to: { row: 1, column: 1 },
    now: 9,
  });
  const merged = mergeMapLevel({ typed, opened, stored: renameMapLevel(moved, 'Низ', 9) });
  expect([idsAt(merged, 0, 0), idsAt(merged, 0, 1), idsAt(merged, 1, 1)]).toEqual([[c], [], [a]]);
  expect(merged).toMatchObject({ label: 'Низ', updatedAt: 10 });
});

test('a new name and a new row stay together, whichever was stored first', () => {
  const renamed = renameMapLevel(opened, 'Низ', 5);
  const enlarged = insertMapRow(opened, -1, 5);
  const both = { label: 'Низ', rows: enlarged.rows, cells: enlarged.cells };
  expect(mergeMapLevel({ typed: renamed, opened, stored: enlarged })).toMatchObject(both);
  expect(mergeMapLevel({ typed: enlarged, opened, stored: renamed })).toMatchObject(both);
});

test('goods are put on no shelf that has meanwhile become another', () => {
  const typed = addProductToMapCell(opened, 0, 0, c, 5);
  expect(mergeMapLevel({ typed, opened, stored: insertMapRow(opened, -1, 9) })).toBeNull();
});
