import { expect, it } from 'vitest';
import { sampleId } from '../commands/sample-records';
import { extractSchemaIssues } from '../text/schema-issues';
import { warehouseMapLevelSchema } from './warehouse-map';

const side = 80;
const level = {
  id: sampleId(80),
  locationId: sampleId(81),
  label: '1',
  rows: side,
  columns: side,
  sortOrder: -10,
  createdAt: 1,
  updatedAt: 1,
};
const variant = sampleId(4);
const variantsOf = (count: number) => Array.from({ length: count }, (_none, index) => sampleId(index + 100));
const issuesOf = (cells: unknown[]) =>
  extractSchemaIssues(warehouseMapLevelSchema.safeParse({ ...level, cells }).error).map((issue) => [
    issue.code,
    issue.path.join('.'),
  ]);

it('holds a cell for every place', () => {
  const cells = Array.from({ length: side * side }, (_none, place) => ({
    row: Math.floor(place / side),
    column: place % side,
  }));
  expect(warehouseMapLevelSchema.parse({ ...level, cells }).cells.at(-1)).toEqual({
    row: 79,
    column: 79,
    kind: 'storage',
    variantIds: [],
  });
});

it('names each mistake at its cell', () => {
  expect(
    issuesOf([
      { row: 0, column: 0 },
      { row: 0, column: 0 },
      { row: side, column: 0 },
      { row: 1, column: 0, variantIds: [variant, variant] },
      { row: 2, column: 0, kind: 'blocked', variantIds: [variant] },
    ]),
  ).toEqual([
    ['warehouseMap.duplicateCoordinates', 'cells.1'],
    ['warehouseMap.cellOutOfBounds', 'cells.2'],
    ['warehouseMap.duplicateVariant', 'cells.3.variantIds'],
    ['warehouseMap.blockedCellHasVariant', 'cells.4.variantIds'],
  ]);
});

it('limits the placements of all cells together', () => {
  const cells = Array.from({ length: 20 }, (_none, row) => ({ row, column: 0, variantIds: variantsOf(500) }));
  expect(issuesOf(cells)).toEqual([]);
  expect(issuesOf([...cells, { row: 20, column: 0, variantIds: [variant] }])).toEqual([
    ['warehouseMap.capacityExceeded', 'cells'],
  ]);
});
