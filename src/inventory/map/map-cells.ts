import { groupBy } from '../../domain/collections';
import {
  maxMapLevelSide,
  type WarehouseMapCell,
  type WarehouseMapLevel,
  warehouseMapLevelSchema,
} from '../../domain/records/warehouse-map';
import { mapRefusal } from './map-refusals';

export const defaultCellWidthUnits = 1;

/** Both count from 0, from the top and from the left. */
export interface MapCoordinate {
  row: number;
  column: number;
}

export function mapCellKey(row: number, column: number): string {
  return `${row}:${column}`;
}

/** Null for a text that no cell has as its key. */
export function parseMapCellKey(key: string): MapCoordinate | null {
  const [row = Number.NaN, column = Number.NaN] = key.split(':').map(Number);
  return Number.isSafeInteger(row) && Number.isSafeInteger(column) ? { row, column } : null;
}

export function isSameCell(place: MapCoordinate | null | undefined, { row, column }: MapCoordinate): boolean {
  return place?.row === row && place.column === column;
}

/** Of several at the same place the last given stays. */
export function mapCellsByKey<Place extends MapCoordinate>(places: Iterable<Place>): Map<string, Place> {
  const byKey = new Map<string, Place>();
  for (const place of places) byKey.set(mapCellKey(place.row, place.column), place);
  return byKey;
}

export function mapCellWidth({ widthUnits = defaultCellWidthUnits }: WarehouseMapCell): number {
  return widthUnits;
}

export function plainMapCell({ row, column }: MapCoordinate): WarehouseMapCell {
  return { row, column, kind: 'storage', variantIds: [] };
}

/** A level without changes to its layout stores no plain cells, so a place that is not stored is one. */
export function mapCellAt({ cells }: WarehouseMapLevel, row: number, column: number): WarehouseMapCell {
  return cells.find((cell) => cell.row === row && cell.column === column) ?? plainMapCell({ row, column });
}

/** Each place once, from the top row down and from left to right. */
export function uniqueMapCoordinates<Place extends MapCoordinate>(places: Iterable<Place>): Place[] {
  return [...mapCellsByKey(places).values()].sort(
    (left, right) => left.row - right.row || left.column - right.column,
  );
}

export function normalizeMapCell(cell: WarehouseMapCell): WarehouseMapCell {
  return { ...cell, variantIds: cell.kind === 'blocked' ? [] : [...new Set(cell.variantIds)] };
}

export function normalizeMapCells(cells: Iterable<WarehouseMapCell>): WarehouseMapCell[] {
  return uniqueMapCoordinates(cells).map(normalizeMapCell);
}

/** The cells of a row as they are drawn, one for each place. */
export function materializeMapRow({ cells, columns }: WarehouseMapLevel, row: number): WarehouseMapCell[] {
  const stored = cells.filter((cell) => cell.row === row);
  return fillMapRow(stored, row, columns);
}

export function materializeMapRows({ cells, rows, columns }: WarehouseMapLevel): WarehouseMapCell[][] {
  const storedByRow = groupBy(cells, ({ row }) => row);
  return Array.from({ length: rows }, (_none, row) => fillMapRow(storedByRow.get(row) ?? [], row, columns));
}

export function materializeMapCells(level: WarehouseMapLevel): WarehouseMapCell[] {
  return materializeMapRows(level)
    .flat()
    .map((cell) => ({ ...cell, widthUnits: mapCellWidth(cell) }));
}

/** A row with a width in one of its cells has a shape of its own: it ends with its last cell, not with the level. */
function fillMapRow(storedCells: WarehouseMapCell[], row: number, columns: number): WarehouseMapCell[] {
  const stored = new Map(normalizeMapCells(storedCells).map((cell) => [cell.column, cell]));
  const hasOwnShape = storedCells.some(({ widthUnits }) => widthUnits !== undefined);
  const length = Math.max(hasOwnShape ? 1 : columns, columnsFromCells(storedCells));
  return Array.from({ length }, (_none, column) => {
    const plain = plainMapCell({ row, column });
    return stored.get(column) ?? (hasOwnShape ? { ...plain, widthUnits: defaultCellWidthUnits } : plain);
  });
}

export function columnsFromCells(cells: readonly WarehouseMapCell[]): number {
  return cells.reduce((columns, cell) => Math.max(columns, cell.column + 1), 1);
}

/** The level after a change of its layout, with every cell of every row given. */
export function rebuildMapLevel(
  level: WarehouseMapLevel,
  cells: readonly WarehouseMapCell[],
  now: number,
): WarehouseMapLevel {
  return warehouseMapLevelSchema.parse({
    ...level,
    columns: columnsFromCells(cells),
    cells: normalizeMapCells(cells),
    updatedAt: now,
  });
}

export function assertRowHasRoom(rowCells: readonly WarehouseMapCell[]): void {
  if (rowCells.length >= maxMapLevelSide) {
    throw mapRefusal('tooManyCells');
  }
}
