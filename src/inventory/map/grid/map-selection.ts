import { sumSafeIntegers } from '../../../domain/format/integers';
import type { WarehouseMapCell } from '../../../domain/records/warehouse-map';
import { type MapCoordinate, mapCellKey, uniqueMapCoordinates } from '../map-cells';

type CellsByKey = ReadonlyMap<string, WarehouseMapCell>;

/** The chosen cells that the map still has, in reading order. */
export function selectedCells(keys: Iterable<string>, cellByKey: CellsByKey): WarehouseMapCell[] {
  return uniqueMapCoordinates([...keys].flatMap((key) => cellByKey.get(key) ?? []));
}

export interface MapSelectionStats {
  selectedCellCount: number;
  selectedBlockedCount: number;
  selectedProductCount: number;
  selectedProductCellCount: number;
}

export function selectionStats(cells: readonly WarehouseMapCell[]): MapSelectionStats {
  const productCounts = cells.map(({ variantIds }) => variantIds.length);
  return {
    selectedCellCount: cells.length,
    selectedBlockedCount: cells.filter(({ kind }) => kind === 'blocked').length,
    selectedProductCount: sumSafeIntegers(productCounts, 'Warehouse map selected product count'),
    selectedProductCellCount: productCounts.filter((count) => count > 0).length,
  };
}

/** Where the cells of a block go when its upper left corner goes to the target. */
export function blockTargetCoordinates(
  cells: readonly MapCoordinate[],
  target: MapCoordinate,
): MapCoordinate[] {
  const top = Math.min(...cells.map(({ row }) => row));
  const left = Math.min(...cells.map(({ column }) => column));
  return cells.map(({ row, column }) => ({
    row: target.row + row - top,
    column: target.column + column - left,
  }));
}

/** The cells of a block whose products would come to lie with others. */
export function countMergingCells(
  cells: readonly MapCoordinate[],
  target: MapCoordinate,
  cellByKey: CellsByKey,
): number {
  const keyOf = ({ row, column }: MapCoordinate) => mapCellKey(row, column);
  const sources = new Set(cells.map(keyOf));
  const targets = blockTargetCoordinates(cells, target).map(keyOf);
  const holdsProducts = (key: string) => (cellByKey.get(key)?.variantIds.length ?? 0) > 0;
  return cells.filter((cell, index) => {
    const targetKey = targets[index] ?? '';
    return holdsProducts(keyOf(cell)) && !sources.has(targetKey) && holdsProducts(targetKey);
  }).length;
}
