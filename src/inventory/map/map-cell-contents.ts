import {
  type WarehouseMapCell,
  type WarehouseMapLevel,
  warehouseMapLevelSchema,
} from '../../domain/records/warehouse-map';
import {
  type MapCoordinate,
  mapCellAt,
  mapCellKey,
  mapCellsByKey,
  normalizeMapCell,
  normalizeMapCells,
  plainMapCell,
  uniqueMapCoordinates,
} from './map-cells';
import { mapRefusal } from './map-refusals';

type MapCellChange = Partial<Pick<WarehouseMapCell, 'kind' | 'variantIds' | 'widthUnits'>>;

export function setMapCell(
  level: WarehouseMapLevel,
  row: number,
  column: number,
  change: MapCellChange,
  now = Date.now(),
): WarehouseMapLevel {
  return changeMapCells(level, [{ row, column }], () => change, now);
}

export function addProductToMapCell(
  level: WarehouseMapLevel,
  row: number,
  column: number,
  variantId: string,
  now = Date.now(),
): WarehouseMapLevel {
  return addProductToMapCells(level, [{ row, column }], variantId, now);
}

export function addProductToMapCells(
  level: WarehouseMapLevel,
  coordinates: readonly MapCoordinate[],
  variantId: string,
  now = Date.now(),
): WarehouseMapLevel {
  const withProduct = ({ kind, variantIds }: WarehouseMapCell) => {
    if (kind === 'blocked') throw new Error('Нельзя добавить товар в проход или пустое место.');
    return { variantIds: [...variantIds, variantId] };
  };
  return changeMapCells(level, coordinates, withProduct, now);
}

export function removeProductFromMapCell(
  level: WarehouseMapLevel,
  row: number,
  column: number,
  variantId: string,
  now = Date.now(),
): WarehouseMapLevel {
  const withoutProduct = ({ variantIds }: WarehouseMapCell) => ({
    variantIds: variantIds.filter((id) => id !== variantId),
  });
  return changeMapCells(level, [{ row, column }], withoutProduct, now);
}

export function clearMapCells(
  level: WarehouseMapLevel,
  coordinates: readonly MapCoordinate[],
  now = Date.now(),
): WarehouseMapLevel {
  return changeMapCells(level, coordinates, () => ({ variantIds: [] }), now);
}

interface MapProductMove {
  level: WarehouseMapLevel;
  variantId: string;
  from: MapCoordinate;
  to: MapCoordinate;
  now?: number;
}

export function moveMapProduct({
  level,
  variantId,
  from,
  to,
  now = Date.now(),
}: MapProductMove): WarehouseMapLevel {
  if (from.row === to.row && from.column === to.column) return level;
  if (!mapCellAt(level, from.row, from.column).variantIds.includes(variantId)) {
    throw new Error('В исходной ячейке нет выбранного товара.');
  }
  if (mapCellAt(level, to.row, to.column).kind === 'blocked') {
    throw mapRefusal('intoAisle');
  }
  const taken = removeProductFromMapCell(level, from.row, from.column, variantId, now);
  return addProductToMapCell(taken, to.row, to.column, variantId, now);
}

/** Stores a cell only while it differs from a plain one, so that a new level stays small. */
function changeMapCells(
  level: WarehouseMapLevel,
  coordinates: readonly MapCoordinate[],
  change: (cell: WarehouseMapCell) => MapCellChange,
  now: number,
): WarehouseMapLevel {
  if (coordinates.length === 0) return level;
  const cells = mapCellsByKey(level.cells);
  for (const coordinate of uniqueMapCoordinates(coordinates)) {
    const key = mapCellKey(coordinate.row, coordinate.column);
    const cell = cells.get(key) ?? plainMapCell(coordinate);
    const changed = normalizeMapCell({ ...cell, ...change(cell) });
    if (isPlainMapCell(changed)) cells.delete(key);
    else cells.set(key, changed);
  }
  return warehouseMapLevelSchema.parse({
    ...level,
    cells: normalizeMapCells(cells.values()),
    updatedAt: now,
  });
}

function isPlainMapCell({ kind, variantIds, widthUnits }: WarehouseMapCell): boolean {
  return kind === 'storage' && variantIds.length === 0 && widthUnits === undefined;
}
