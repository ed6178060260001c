import type { WarehouseMapLevel } from '../../domain/records/warehouse-map';
import {
  type MapCoordinate,
  mapCellKey,
  mapCellsByKey,
  materializeMapCells,
  rebuildMapLevel,
  uniqueMapCoordinates,
} from './map-cells';
import { mapRefusal } from './map-refusals';

interface MapBlockMove {
  level: WarehouseMapLevel;
  from: readonly MapCoordinate[];
  /** Where the upper left corner of the block goes. */
  to: MapCoordinate;
  now?: number;
}

/** Moves the products of several cells and keeps their places to each other. */
export function moveMapCellBlock({ level, from, to, now = Date.now() }: MapBlockMove): WarehouseMapLevel {
  const cells = mapCellsByKey(materializeMapCells(level));
  const top = Math.min(...from.map(({ row }) => row));
  const left = Math.min(...from.map(({ column }) => column));
  const moves = uniqueMapCoordinates(from).flatMap(({ row, column }) => {
    const source = cells.get(mapCellKey(row, column));
    if (!source) throw new Error('Исходная ячейка вне карты.');
    if (source.variantIds.length === 0) return [];
    const targetKey = mapCellKey(to.row + row - top, to.column + column - left);
    const target = cells.get(targetKey);
    if (!target) throw mapRefusal('outsideMap');
    if (target.kind === 'blocked') throw mapRefusal('intoAisle');
    return { source, targetKey };
  });
  if (moves.length === 0) return level;

  // All sources are emptied before any target is filled: the block may land on a part of its old place.
  for (const { source } of moves) {
    cells.set(mapCellKey(source.row, source.column), { ...source, variantIds: [] });
  }
  for (const { source, targetKey } of moves) {
    const target = cells.get(targetKey);
    if (target) cells.set(targetKey, { ...target, variantIds: [...target.variantIds, ...source.variantIds] });
  }
  return rebuildMapLevel(level, [...cells.values()], now);
}
