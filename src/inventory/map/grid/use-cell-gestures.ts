import { type ComponentProps, type DragEvent, type SyntheticEvent, useEffect, useRef } from 'react';
import { type MapCoordinate, mapCellKey, parseMapCellKey } from '../map-cells';

const longPressDelayMs = 420;
export const warehouseMapDragType = 'application/x-quillet-warehouse-map';

export interface CellGestures {
  onTap: (cell: MapCoordinate) => void;
  /** Null while a long press means nothing. */
  onLongPress: ((cell: MapCoordinate) => void) | null;
  /** Follows the mouse and the keyboard over the map; null while nothing is to be aimed at. */
  onAim: ((cell: MapCoordinate) => void) | null;
  /** Gets what the drag carries, or an empty text. */
  onDrop: ((cell: MapCoordinate, payload: string) => void) | null;
  /** A long press would bring up the browser's own menu. */
  hasMenu: boolean;
}

type GridHandlers = Pick<
  ComponentProps<'div'>,
  | 'onClick'
  | 'onPointerDown'
  | 'onPointerUp'
  | 'onPointerCancel'
  | 'onPointerOver'
  | 'onPointerOut'
  | 'onFocus'
  | 'onDragOver'
  | 'onDrop'
  | 'onContextMenu'
>;

/** Listens once for the whole map, which may have thousands of cells. */
export function useCellGestures({ onTap, onLongPress, onAim, onDrop, hasMenu }: CellGestures): GridHandlers {
  const timer = useRef(0);
  /** Where a long press has just chosen a cell: letting go there is not a tap. */
  const longPressedKey = useRef<string | null>(null);
  useEffect(() => () => window.clearTimeout(timer.current), []);
  const stopTimer = () => window.clearTimeout(timer.current);

  return {
    onClick(event) {
      const cell = cellOf(event);
      if (!cell) return;
      const isRelease = longPressedKey.current === mapCellKey(cell.row, cell.column);
      longPressedKey.current = null;
      if (!isRelease) onTap(cell);
    },
    onPointerDown(event) {
      stopTimer();
      // Many phones send no click after a long press; the next one is a tap again.
      longPressedKey.current = null;
      const cell = cellOf(event);
      if (!cell || event.button !== 0) return;
      if (onAim) {
        if (event.pointerType === 'mouse') onAim(cell);
        return;
      }
      if (!onLongPress) return;
      timer.current = window.setTimeout(() => {
        longPressedKey.current = mapCellKey(cell.row, cell.column);
        onLongPress(cell);
      }, longPressDelayMs);
    },
    onPointerUp: stopTimer,
    onPointerCancel: stopTimer,
    onPointerOver(event) {
      // A finger "enters" a cell as well, just before it taps.
      const cell = event.pointerType === 'mouse' && cellOf(event);
      if (cell) onAim?.(cell);
    },
    onPointerOut(event) {
      const button = buttonOf(event.target);
      if (button && !(event.relatedTarget instanceof Node && button.contains(event.relatedTarget)))
        stopTimer();
    },
    onFocus(event) {
      // Only the keyboard's focus shows; a press brings one along, too.
      const cell = event.target.matches(':focus-visible') && cellOf(event);
      if (cell) onAim?.(cell);
    },
    onDragOver(event) {
      if (onDrop && buttonOf(event.target)) event.preventDefault();
    },
    onDrop(event) {
      const cell = cellOf(event);
      if (!cell || !onDrop) return;
      event.preventDefault();
      onDrop(cell, event.dataTransfer.getData(warehouseMapDragType));
    },
    onContextMenu(event) {
      if (!hasMenu && buttonOf(event.target)) event.preventDefault();
    },
  };
}

export function startCellDrag(event: DragEvent, payload: unknown): void {
  event.dataTransfer.setData(warehouseMapDragType, JSON.stringify(payload));
  event.dataTransfer.effectAllowed = 'move';
}

function buttonOf(target: EventTarget): HTMLElement | null {
  return target instanceof Element ? target.closest<HTMLElement>('[data-map-cell]') : null;
}

function cellOf({ target }: SyntheticEvent): MapCoordinate | null {
  return parseMapCellKey(buttonOf(target)?.dataset.mapCell ?? '');
}
