import { useEffect, useMemo, useRef } from 'react';
import { focusWithoutScroll } from '../../../ui/focus';
import { isSameCell, type MapCoordinate, mapCellKey } from '../map-cells';
import { MapCell } from './MapCell';
import {
  aisleUnits,
  cellsToDraw,
  estimatedRowHeight,
  type MapRowModel,
  mapMinWidth,
  mapWordsWidth,
  type PlacedMapCell,
  placeMapCells,
  type ShownWidth,
  widestRowUnits,
} from './map-rows';
import { type CellGestures, useCellGestures } from './use-cell-gestures';
import { useFarHeight, useShownWidth } from './use-shown-parts';

/** What the cells are marked with, by their keys. */
export interface MapMarks {
  openCell: MapCoordinate | null;
  chosenKeys: ReadonlySet<string>;
  matchedVariantIds: ReadonlySet<string>;
  searchFocus: MapCoordinate | null;
  hasDropTargets: boolean;
  previewKeys: ReadonlySet<string>;
  sourceKeys: ReadonlySet<string>;
  movedVariantId: string | null;
}

export interface MapGridProps {
  rows: readonly MapRowModel[];
  marks: MapMarks;
  gestures: CellGestures;
  isMobile: boolean;
  shortLabelOf: (variantId: string) => string;
}

/** Fill a phone; the others are drawn when they come near. */
const rowsAtOnce = 12;
const narrowFromUnits = 6;

export function MapGrid({ rows, marks, gestures, isMobile, shortLabelOf }: MapGridProps) {
  const frameRef = useRef<HTMLDivElement>(null);
  const handlers = useCellGestures(gestures);
  const units = useMemo(() => widestRowUnits(rows), [rows]);
  const placedRows = useMemo(
    () =>
      rows.map(({ cells }) => {
        const placed = placeMapCells(cells);
        return { placed, aisles: aisleUnits(placed), height: estimatedRowHeight(cells) };
      }),
    [rows],
  );
  const minWidth = mapMinWidth(units, isMobile);
  const shown = useShownWidth(frameRef, minWidth > 0);

  const { searchFocus } = marks;
  // biome-ignore lint/correctness/useExhaustiveDependencies: another grid may have moved the place
  useEffect(() => {
    if (!searchFocus) return;
    const key = mapCellKey(searchFocus.row, searchFocus.column);
    const cell = frameRef.current?.querySelector<HTMLElement>(`[data-map-cell="${key}"]`);
    if (!cell) return;
    focusWithoutScroll(cell);
    return keepInMiddle(cell);
  }, [searchFocus, rows]);

  return (
    <div
      ref={frameRef}
      data-map-frame=""
      {...handlers}
      className="scrolls-sideways bg-map-ground in-sheet:-mx-4"
    >
      <div
        className="grid gap-1 px-4 py-2"
        style={{ width: `max(100%, ${minWidth}px, ${mapWordsWidth(units)})` }}
      >
        {placedRows.map(({ placed, height }, row) => (
          <MapRow
            // biome-ignore lint/suspicious/noArrayIndexKey: places are their index
            key={row}
            row={row}
            placed={placed}
            height={height}
            aislesAbove={placedRows[row - 1]?.aisles}
            aislesBelow={placedRows[row + 1]?.aisles}
            isNarrow={units >= narrowFromUnits}
            shown={shown}
            marks={marks}
            shortLabelOf={shortLabelOf}
          />
        ))}
      </div>
    </div>
  );
}

/** What was found is listed above the map and takes its real height only by and by; a touch ends it. */
function keepInMiddle(cell: HTMLElement): () => void {
  const scroller = cell.closest('[data-mobile-sheet-scroll]') ?? document.documentElement;
  const banner = cell.closest('[data-map-frame]')?.previousElementSibling;
  const sizes = new ResizeObserver(() => {
    // In the middle of what the banner over the map leaves free.
    cell.style.scrollMarginTop = `${banner?.getBoundingClientRect().height ?? 0}px`;
    cell.scrollIntoView({ behavior: 'smooth', block: 'center', inline: 'center' });
  });
  for (const content of scroller.children) sizes.observe(content);
  const stop = () => sizes.disconnect();
  document.addEventListener('pointerdown', stop, { capture: true, once: true });
  return () => {
    stop();
    document.removeEventListener('pointerdown', stop, true);
  };
}

interface MapRowProps extends Pick<MapGridProps, 'marks' | 'shortLabelOf'> {
  row: number;
  placed: readonly PlacedMapCell[];
  height: number;
  /** None beyond the edge of the map. */
  aislesAbove: ReadonlySet<number> | undefined;
  aislesBelow: ReadonlySet<number> | undefined;
  isNarrow: boolean;
  shown: ShownWidth;
}

function MapRow({
  row,
  placed,
  height,
  aislesAbove,
  aislesBelow,
  isNarrow,
  shown,
  marks,
  shortLabelOf,
}: MapRowProps) {
  const rowRef = useRef<HTMLDivElement>(null);
  const { openCell, searchFocus } = marks;
  const isWanted = row === openCell?.row || row === searchFocus?.row;
  const farHeight = useFarHeight(rowRef, row < rowsAtOnce ? null : `${height}rem`);
  if (farHeight !== null && !isWanted) return <div ref={rowRef} style={{ height: farHeight }} />;

  const isMarkedCell = (cell: MapCoordinate) => isSameCell(openCell, cell) || isSameCell(searchFocus, cell);
  return (
    <div
      ref={rowRef}
      className="grid gap-1"
      style={{ gridTemplateColumns: `repeat(${placed.at(-1)?.end ?? 1}, minmax(0, 1fr))` }}
    >
      {cellsToDraw(placed, shown, isMarkedCell).map(({ cell, start }) => {
        const key = mapCellKey(cell.row, cell.column);
        const isMatched = cell.variantIds.some((variantId) => marks.matchedVariantIds.has(variantId));
        const isMoveSource = marks.sourceKeys.has(key);
        return (
          <MapCell
            key={key}
            cell={cell}
            start={start}
            isNarrow={isNarrow}
            floor={
              cell.kind === 'blocked' ? floorInset(placed, cell.column, start, aislesAbove, aislesBelow) : ''
            }
            isPicked={isSameCell(openCell, cell) || marks.chosenKeys.has(key)}
            isMatched={isMatched}
            isSearchFocused={isSameCell(searchFocus, cell)}
            isDropTarget={marks.hasDropTargets}
            isPreview={marks.previewKeys.has(key)}
            isMoveSource={isMoveSource}
            matchedVariantIds={marks.matchedVariantIds}
            movedVariantId={isMoveSource ? marks.movedVariantId : null}
            shortLabelOf={shortLabelOf}
          />
        );
      })}
    </div>
  );
}

/** Aisles that touch are one floor without gaps; at the edge of the map it runs on, for there one can walk in. */
function floorInset(
  placed: readonly PlacedMapCell[],
  column: number,
  start: number,
  above: ReadonlySet<number> | undefined,
  below: ReadonlySet<number> | undefined,
): string {
  const border = 1.5;
  const halfGap = 2;
  const reach = (isEdge: boolean, isAisle: boolean, edge: number) =>
    `${-border - (isEdge ? edge : isAisle ? halfGap : 0)}px`;
  const isAisleAt = (place: number) => placed[place]?.cell.kind === 'blocked';
  return [
    reach(above === undefined, above?.has(start) ?? false, 8),
    reach(column === placed.length - 1, isAisleAt(column + 1), 16),
    reach(below === undefined, below?.has(start) ?? false, 8),
    reach(column === 0, isAisleAt(column - 1), 16),
  ].join(' ');
}
