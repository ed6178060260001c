import { sumSafeIntegers } from '../../../domain/format/integers';
import type { WarehouseMapCell, WarehouseMapLevel } from '../../../domain/records/warehouse-map';
import {
  isSameCell,
  type MapCoordinate,
  mapCellsByKey,
  mapCellWidth,
  materializeMapRows,
} from '../map-cells';

export interface MapRowModel {
  row: number;
  /** One for each place, as it is drawn. */
  cells: readonly WarehouseMapCell[];
}

export function mapRowModels(level: WarehouseMapLevel | null): MapRowModel[] {
  return level ? materializeMapRows(level).map((cells, row) => ({ row, cells })) : [];
}

export function visibleCellsByKey(rows: readonly MapRowModel[]): Map<string, WarehouseMapCell> {
  return mapCellsByKey(rows.flatMap(({ cells }) => cells));
}

export function rowUnits(cells: readonly WarehouseMapCell[]): number {
  return sumSafeIntegers(cells.map(mapCellWidth), 'Warehouse map row width');
}

export function widestRowUnits(rows: readonly MapRowModel[]): number {
  return Math.max(1, ...rows.map(({ cells }) => rowUnits(cells)));
}

const mapUnitWidthPx = 72;
const mapMinWidthPx = 360;
/** More than these do not fit a phone: the map then scrolls sideways, so that a name of four figures stays whole. */
const mapMobileSharedUnits = 6;
const mapMobileUnitWidthPx = 64;
/** What the map's inset takes besides its units. */
const mapInsetPx = 28;

export function mapMinWidth(units: number, isMobile: boolean): number {
  if (!isMobile) return Math.max(mapMinWidthPx, units * mapUnitWidthPx);
  return units > mapMobileSharedUnits ? units * mapMobileUnitWidthPx + mapInsetPx : 0;
}

/** Its words ask for more room as the text grows; with ordinary text they fit wherever the units do. */
export const mapWordsWidth = (units: number) => `calc(${units * 2.85}rem + ${units * 4 + mapInsetPx}px)`;

/** A cell with where it stands in its row, counted in width units from the left. */
export interface PlacedMapCell {
  cell: WarehouseMapCell;
  start: number;
  end: number;
}

export function placeMapCells(cells: readonly WarehouseMapCell[]): PlacedMapCell[] {
  let end = 0;
  return cells.map((cell) => {
    const start = end;
    end += mapCellWidth(cell);
    return { cell, start, end };
  });
}

/** The part of the map's width that can be seen, from 0 to 1. */
export interface ShownWidth {
  from: number;
  to: number;
}

/** With the cells that make the row as high as it is, or it would grow and shrink while the map moves sideways. */
export function cellsToDraw(
  cells: readonly PlacedMapCell[],
  { from, to }: ShownWidth,
  isWanted: (cell: MapCoordinate) => boolean,
): PlacedMapCell[] {
  const units = cells.at(-1)?.end ?? 1;
  const tallest = new Map<number, PlacedMapCell>();
  for (const placed of cells) {
    const width = placed.end - placed.start;
    const highest = tallest.get(width);
    if (!highest || linesOf(placed) > linesOf(highest)) tallest.set(width, placed);
  }
  const kept = new Set(tallest.values());
  return cells.filter(
    (placed) =>
      (placed.end / units > from && placed.start / units < to) || kept.has(placed) || isWanted(placed.cell),
  );
}

const shownProducts = 3;

/** The products whose names a cell shows; it only counts the others. */
export function shownVariantIds({ variantIds }: WarehouseMapCell): string[] {
  return variantIds.slice(0, shownProducts);
}

const linesOf = ({ cell }: PlacedMapCell) =>
  cell.kind === 'blocked' ? 0 : 1 + Math.min(cell.variantIds.length, shownProducts + 1);

/** In rem, of a row that is not drawn yet. */
export function estimatedRowHeight(cells: readonly WarehouseMapCell[]): number {
  const isAisle = cells.every(({ kind }) => kind === 'blocked');
  const names = Math.max(0, ...cells.map(({ variantIds }) => Math.min(variantIds.length, shownProducts + 1)));
  return isAisle ? 2.75 : Math.max(4.125, 1.5 + names * 1.25);
}

/** The units of a row that are aisle, for the floor of the rows beside it. */
export function aisleUnits(cells: readonly PlacedMapCell[]): ReadonlySet<number> {
  const aisles = cells.filter(({ cell }) => cell.kind === 'blocked');
  return new Set(
    aisles.flatMap(({ start, end }) => Array.from({ length: end - start }, (_none, unit) => start + unit)),
  );
}

/** The shelves before and after the open one in reading order; an aisle has none. */
export function adjacentShelves(
  rows: readonly MapRowModel[],
  selectedCell: MapCoordinate | null,
): { previous: MapCoordinate | null; next: MapCoordinate | null } {
  const shelves = rows.flatMap(({ cells }) => cells).filter(({ kind }) => kind === 'storage');
  const index = shelves.findIndex((shelf) => isSameCell(selectedCell, shelf));
  if (index === -1) return { previous: null, next: null };
  const coordinateAt = (place: number) => {
    const shelf = shelves[place];
    return shelf ? { row: shelf.row, column: shelf.column } : null;
  };
  return { previous: coordinateAt(index - 1), next: coordinateAt(index + 1) };
}
