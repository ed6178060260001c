import { groupBy } from '../../domain/collections';
import {
  maxMapCellWidthUnits,
  maxMapLevelSide,
  type WarehouseMapCell,
  type WarehouseMapCellKind,
  type WarehouseMapLevel,
  warehouseMapLevelSchema,
} from '../../domain/records/warehouse-map';
import {
  assertRowHasRoom,
  columnsFromCells,
  defaultCellWidthUnits,
  type MapCoordinate,
  mapCellAt,
  mapCellKey,
  mapCellsByKey,
  mapCellWidth,
  materializeMapCells,
  materializeMapRow,
  normalizeMapCell,
  normalizeMapCells,
  plainMapCell,
  rebuildMapLevel,
  uniqueMapCoordinates,
} from './map-cells';
import { mapRefusal } from './map-refusals';

// Every change here works on the cells as they are drawn: those that are not stored would lose their places otherwise.

/** The new row has the aisles and widths of the row that it follows. */
export function insertMapRow(
  level: WarehouseMapLevel,
  afterRow = level.rows - 1,
  now = Date.now(),
): WarehouseMapLevel {
  if (level.rows >= maxMapLevelSide) {
    throw mapRefusal('tooManyRows');
  }
  const newRow = clamp(afterRow + 1, level.rows);
  const newCells = materializeMapRow(level, clamp(afterRow, level.rows - 1)).map((cell) => ({
    ...cell,
    row: newRow,
    variantIds: [],
    widthUnits: mapCellWidth(cell),
  }));
  return warehouseMapLevelSchema.parse({
    ...level,
    rows: level.rows + 1,
    columns: Math.max(level.columns, columnsFromCells(newCells)),
    cells: normalizeMapCells([...moveRows(materializeMapCells(level), newRow, 1), ...newCells]),
    updatedAt: now,
  });
}

export function deleteMapRow(level: WarehouseMapLevel, row: number, now = Date.now()): WarehouseMapLevel {
  if (level.rows <= 1) throw mapRefusal('lastRow');
  const cells = materializeMapCells(level);
  if (cells.some((cell) => cell.row === row && holdsProducts(cell))) {
    throw mapRefusal('rowHoldsGoods');
  }
  const otherCells = cells.filter((cell) => cell.row !== row);
  return rebuildMapLevel({ ...level, rows: level.rows - 1 }, moveRows(otherCells, row + 1, -1), now);
}

/** Each row grows at its own end. */
export function addMapColumn(level: WarehouseMapLevel, now = Date.now()): WarehouseMapLevel {
  const rows = materializedRows(level);
  const newCells = rows.map((rowCells, row) => {
    assertRowHasRoom(rowCells);
    return newMapCell({ row, column: rowCells.length });
  });
  return rebuildMapLevel(level, [...rows.flat(), ...newCells], now);
}

/** Each row loses its own last cell, but never its only one. */
export function deleteLastMapColumn(level: WarehouseMapLevel, now = Date.now()): WarehouseMapLevel {
  const rows = materializedRows(level);
  const lastCells = rows.flatMap((rowCells) => (rowCells.length > 1 ? rowCells.slice(-1) : []));
  if (lastCells.length === 0) throw mapRefusal('lastColumn');
  if (lastCells.some(holdsProducts)) {
    throw mapRefusal('columnHoldsGoods');
  }
  const deleted = new Set(lastCells);
  return rebuildMapLevel(
    level,
    rows.flat().filter((cell) => !deleted.has(cell)),
    now,
  );
}

export function insertMapCell(
  level: WarehouseMapLevel,
  row: number,
  column: number,
  side: 'left' | 'right',
  now = Date.now(),
): WarehouseMapLevel {
  const cells = materializeMapCells(level);
  assertRowHasRoom(cells.filter((cell) => cell.row === row));
  const newColumn = side === 'left' ? column : column + 1;
  const movedCells = moveWithinRow(cells, { row, column: newColumn }, 1);
  return rebuildMapLevel(level, [...movedCells, newMapCell({ row, column: newColumn })], now);
}

/** The left half keeps the products, and the odd unit of the width. */
export function splitMapCell(
  level: WarehouseMapLevel,
  row: number,
  column: number,
  now = Date.now(),
): WarehouseMapLevel {
  const cells = materializeMapCells(level);
  assertRowHasRoom(cells.filter((cell) => cell.row === row));
  const cell = mapCellAt({ ...level, cells }, row, column);
  const leftWidth = Math.ceil(mapCellWidth(cell) / 2);
  const rightWidth = Math.max(mapCellWidth(cell) - leftWidth, defaultCellWidthUnits);
  const halves = [
    { ...cell, widthUnits: leftWidth },
    { ...cell, column: column + 1, variantIds: [], widthUnits: rightWidth },
  ];
  return rebuildMapLevel(level, [...moveWithinRow(cells, { row, column: column + 1 }, 1), ...halves], now);
}

export function deleteMapCell(
  level: WarehouseMapLevel,
  row: number,
  column: number,
  now = Date.now(),
): WarehouseMapLevel {
  const cells = materializeMapCells(level);
  if (cells.filter((cell) => cell.row === row).length <= 1) {
    throw mapRefusal('lastCell');
  }
  const cell = mapCellAt({ ...level, cells }, row, column);
  if (holdsProducts(cell)) {
    throw mapRefusal('cellHoldsGoods');
  }
  const otherCells = cells.filter((other) => other.row !== row || other.column !== column);
  return rebuildMapLevel(level, moveWithinRow(otherCells, { row, column: column + 1 }, -1), now);
}

export function deleteMapCells(
  level: WarehouseMapLevel,
  coordinates: readonly MapCoordinate[],
  now = Date.now(),
): WarehouseMapLevel {
  if (coordinates.length === 0) return level;
  const rows = materializedRows(level);
  const cells = mapCellsByKey(rows.flat());
  const deleted = new Set<WarehouseMapCell>();
  for (const coordinate of uniqueMapCoordinates(coordinates)) {
    const cell = requireMapCell(cells, coordinate);
    if (holdsProducts(cell)) {
      throw mapRefusal('cellsHoldGoods');
    }
    deleted.add(cell);
  }
  const keptRows = rows.map((rowCells) => rowCells.filter((cell) => !deleted.has(cell)));
  if (keptRows.some((rowCells) => rowCells.length === 0)) {
    throw mapRefusal('wholeRow');
  }
  const keptCells = keptRows.flatMap((rowCells) => rowCells.map((cell, column) => ({ ...cell, column })));
  return rebuildMapLevel(level, keptCells, now);
}

export function resizeMapCell(
  level: WarehouseMapLevel,
  row: number,
  column: number,
  step: number,
  now = Date.now(),
): WarehouseMapLevel {
  const cells = materializeMapCells(level).map((cell) => {
    if (cell.row !== row || cell.column !== column) return cell;
    const widthUnits = mapCellWidth(cell) + step;
    if (widthUnits < defaultCellWidthUnits) throw mapRefusal('narrowest');
    if (widthUnits > maxMapCellWidthUnits) throw mapRefusal('widest');
    return { ...cell, widthUnits };
  });
  return rebuildMapLevel(level, cells, now);
}

/** A cell that becomes an aisle loses its products. */
export function setMapCellsKind(
  level: WarehouseMapLevel,
  coordinates: readonly MapCoordinate[],
  kind: WarehouseMapCellKind,
  now = Date.now(),
): WarehouseMapLevel {
  if (coordinates.length === 0) return level;
  const cells = mapCellsByKey(materializeMapCells(level));
  for (const coordinate of coordinates) {
    const cell = requireMapCell(cells, coordinate);
    cells.set(mapCellKey(cell.row, cell.column), normalizeMapCell({ ...cell, kind }));
  }
  return rebuildMapLevel(level, [...cells.values()], now);
}

function materializedRows(level: WarehouseMapLevel): WarehouseMapCell[][] {
  return [...groupBy(materializeMapCells(level), ({ row }) => row).values()];
}

function requireMapCell(
  cells: ReadonlyMap<string, WarehouseMapCell>,
  { row, column }: MapCoordinate,
): WarehouseMapCell {
  const cell = cells.get(mapCellKey(row, column));
  if (!cell) throw new Error('Выбранная ячейка вне карты.');
  return cell;
}

function newMapCell(place: MapCoordinate): WarehouseMapCell {
  return { ...plainMapCell(place), widthUnits: defaultCellWidthUnits };
}

function holdsProducts({ variantIds }: WarehouseMapCell): boolean {
  return variantIds.length > 0;
}

function moveRows(cells: readonly WarehouseMapCell[], firstRow: number, step: number): WarehouseMapCell[] {
  return cells.map((cell) => (cell.row >= firstRow ? { ...cell, row: cell.row + step } : cell));
}

function moveWithinRow(
  cells: readonly WarehouseMapCell[],
  first: MapCoordinate,
  step: number,
): WarehouseMapCell[] {
  return cells.map((cell) =>
    cell.row === first.row && cell.column >= first.column ? { ...cell, column: cell.column + step } : cell,
  );
}

function clamp(index: number, last: number): number {
  return Math.min(Math.max(index, 0), last);
}
