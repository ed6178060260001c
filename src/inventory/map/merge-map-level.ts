import { isSameList } from '../../domain/collections';
import { isSameJsonValue } from '../../domain/commands/sync-records';
import { mergeTypedRows } from '../../domain/form-changes';
import type { WarehouseMapLevel } from '../../domain/records/warehouse-map';
import { setMapCell } from './map-cell-contents';
import { type MapCoordinate, mapCellAt, mapCellsByKey, materializeMapCells } from './map-cells';

interface MapLevelStates {
  typed: WarehouseMapLevel;
  opened: WarehouseMapLevel;
  stored: WarehouseMapLevel;
}

/**
 * The name and the goods that were put on a level, or taken off it, over what others have done there since. Null where
 * both have changed its places and the rows and cells are no longer the same: then nobody knows which shelf was meant.
 */
export function mergeMapLevel({ typed, opened, stored }: MapLevelStates): WarehouseMapLevel | null {
  const updatedAt = Math.max(typed.updatedAt, stored.updatedAt + 1);
  const label = typed.label === opened.label ? stored.label : typed.label;
  if (hasSamePlaces(opened, stored)) return { ...typed, label, updatedAt };
  if (hasSamePlaces(opened, typed)) return { ...stored, label, updatedAt };
  const layouts = new Set([typed, opened, stored].map(layoutOf));
  if (layouts.size > 1) return null;
  const places = [...mapCellsByKey([...opened.cells, ...typed.cells]).values()];
  return places
    .filter((place) => !isSameList(goodsAt(place, typed), goodsAt(place, opened)))
    .reduce(
      (level, place) => {
        const ids = {
          typed: goodsAt(place, typed),
          opened: goodsAt(place, opened),
          stored: goodsAt(place, stored),
        };
        const variantIds = mergeTypedRows(ids, (id) => id);
        return setMapCell(level, place.row, place.column, { variantIds }, updatedAt);
      },
      { ...stored, label, updatedAt },
    );
}

export function hasSameContent(left: WarehouseMapLevel, right: WarehouseMapLevel): boolean {
  return left.label === right.label && hasSamePlaces(left, right);
}

function hasSamePlaces(left: WarehouseMapLevel, right: WarehouseMapLevel): boolean {
  return (
    left.rows === right.rows &&
    left.columns === right.columns &&
    (left.cells === right.cells || isSameJsonValue(left.cells, right.cells))
  );
}

function goodsAt({ row, column }: MapCoordinate, level: WarehouseMapLevel): readonly string[] {
  return mapCellAt(level, row, column).variantIds;
}

function layoutOf(level: WarehouseMapLevel): string {
  return JSON.stringify(
    materializeMapCells(level).map(({ row, column, kind, widthUnits }) => [row, column, kind, widthUnits]),
  );
}
