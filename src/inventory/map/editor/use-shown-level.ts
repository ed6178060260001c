import { useCallback, useMemo, useState } from 'react';
import type { WarehouseMapLevel } from '../../../domain/records/warehouse-map';
import { useLatest } from '../../../ui/use-latest';
import type { MapLocation } from '../finding/map-search';
import { mapRowModels, visibleCellsByKey } from '../grid/map-rows';
import { selectedCells, selectionStats } from '../grid/map-selection';
import { mapCellKey } from '../map-cells';
import { idleView, type MapView, settleView } from './map-view';

/** The level on the screen and what is being done there. */
export function useShownLevel(warehouses: readonly MapLocation[], levels: readonly WarehouseMapLevel[]) {
  const [storedView, setView] = useState(idleView);
  const view = useMemo(() => settleView(storedView, warehouses, levels), [storedView, warehouses, levels]);
  const settle = useLatest((now: MapView) => settleView(now, warehouses, levels));
  const level = levels.find(({ id }) => id === view.levelId) ?? null;
  const rows = useMemo(() => mapRowModels(level), [level]);
  const cellByKey = useMemo(() => visibleCellsByKey(rows), [rows]);
  const chosenCells = useMemo(
    () => selectedCells(view.selectedCellKeys, cellByKey),
    [view.selectedCellKeys, cellByKey],
  );

  const update = useCallback(
    (change: Partial<MapView>) => setView((now) => ({ ...settle.current(now), ...change })),
    [settle],
  );
  /** For what follows an edit. The answer takes it back, but nothing that was tapped since. */
  function show(next: MapView): () => void {
    setView(next);
    return () =>
      setView((now) => {
        if (now === next) return view;
        const isLastStep = now.levelId === view.levelId && now.undoEntry === next.undoEntry;
        return isLastStep ? { ...now, undoEntry: view.undoEntry } : now;
      });
  }
  const showLevel = useCallback(
    (locationId: string | null, levelId: string | null, change: Partial<MapView> = {}) =>
      setView((now) => {
        const current = settle.current(now);
        const isOther = current.levelId !== levelId || current.locationId !== locationId;
        return { ...(isOther ? idleView : current), locationId, levelId, ...change };
      }),
    [settle],
  );

  const { selectedCell } = view;
  return {
    view,
    update,
    show,
    showLevel,
    location: warehouses.find(({ id }) => id === view.locationId) ?? null,
    levelsHere: useMemo(
      () => levels.filter(({ locationId }) => locationId === view.locationId),
      [levels, view.locationId],
    ),
    level,
    rows,
    cellByKey,
    openCell: (selectedCell && cellByKey.get(mapCellKey(selectedCell.row, selectedCell.column))) ?? null,
    chosenCells,
    chosen: useMemo(() => selectionStats(chosenCells), [chosenCells]),
    /** A block of which nothing is left has nowhere to go. */
    blockMove: chosenCells.length > 0 ? view.pendingBlockMove : null,
  };
}

export type ShownLevel = ReturnType<typeof useShownLevel>;
