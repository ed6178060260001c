import { useEffect, useEffectEvent, useMemo, useState } from 'react';
import { formatNumber } from '../../../domain/format/numbers';
import type { WarehouseMapLevel } from '../../../domain/records/warehouse-map';
import { useLocale } from '../../../ui/LocaleProvider';
import { useIsLong } from '../../../ui/use-is-long';
import { useMediaQuery } from '../../../ui/use-media-query';
import { useStateUntil } from '../../../ui/use-state-until';
import type { MapPlacementHit } from '../finding/map-search';
import { unplacedStockAt } from '../finding/placed-stock';
import { countMergingCells } from '../grid/map-selection';
import { isSameCell, type MapCoordinate, mapCellKey } from '../map-cells';
import { createMapLevel } from '../map-level';
import { translateMapText } from '../map-texts';
import { vibrateTick } from '../vibrate-tick';
import type { WarehouseMapEditorProps } from './map-editor-props';
import { addProductEdit, mapQuestion, moveBlockEdit, moveProductEdit } from './map-edits';
import {
  idleView,
  type MapProductMove,
  noBlockMove,
  noOpenCell,
  noSelection,
  readProductMove,
} from './map-view';
import { useLevelEdits } from './use-level-edits';
import { useLevelSaving } from './use-level-saving';
import { useMapData } from './use-map-data';
import { useMapSearch } from './use-map-search';
import { useShownLevel } from './use-shown-level';

const mobileMapMediaQuery = '(max-width: 719px)';

/** So long some quick taps may take to be saved: the notice would lie over what is tapped next. */
const quickTapsMs = 2_000;

/** On a phone either the products are placed or the rows and aisles drawn. */
export type MobileMapMode = 'placement' | 'layout';

export function useMapEditor(props: WarehouseMapEditorProps) {
  const { canEdit, canEditCellContents = false, mode = 'editor', focusRequest = null } = props;
  const { locale } = useLocale();
  const isFinder = mode === 'finder';
  const canEditContents = canEdit || canEditCellContents;
  const isMobile = useMediaQuery(mobileMapMediaQuery);
  const [mobileMode, setMobileMode] = useState<MobileMapMode>('placement');
  const isMobilePlacement = isMobile && !isFinder && mobileMode === 'placement';
  const isMobileLayout = isMobile && !isFinder && mobileMode === 'layout';

  const saving = useLevelSaving(props);
  const data = useMapData({ ...props, levels: saving.shownLevels });
  const shown = useShownLevel(data.warehouses, data.levels);
  const { view, update, level, location } = shown;
  const edits = useLevelEdits(shown, saving);
  const search = useMapSearch({ data, focusRequest, onOpenHit: openHit });
  const [typedName, setTypedName] = useStateUntil<string | null>(level?.id ?? '', null);
  const openShelf = [level?.id, view.selectedCell?.row, view.selectedCell?.column].join();
  /** What is looked for to come on the open shelf. It is kept here: the field moves when the phone is turned. */
  const [productQuery, setProductQuery] = useStateUntil(openShelf, '');
  const [isCreatingLevel, setCreatingLevel] = useStateUntil(location?.id ?? '', false);
  const [isUnplacedListOpen, setUnplacedListOpen] = useState(false);

  const isLayoutEditing = canEdit && (isMobileLayout || (!isMobilePlacement && view.layoutEditing));
  const unplacedHere = useMemo(
    () => (location ? unplacedStockAt(data.unplacedStock, location.id) : []),
    [data.unplacedStock, location],
  );

  function showPlace({ locationId, levelId }: MapPlacementHit, selectedCell: MapCoordinate | null) {
    shown.showLevel(locationId, levelId, {
      ...noOpenCell,
      ...noSelection,
      pendingProductMove: null,
      selectedCell,
    });
  }

  /** A phone first shows the way there: an open cell would cover the map. */
  function openHit(hit: MapPlacementHit) {
    const { levelId, row, column } = hit;
    showPlace(hit, isMobile ? null : { row, column });
    search.setFocus(isMobile ? { levelId, row, column } : null);
  }

  const openHitCell = (hit: MapPlacementHit) => showPlace(hit, { row: hit.row, column: hit.column });

  function selectCells(cells: readonly MapCoordinate[]) {
    vibrateTick();
    update({
      ...noOpenCell,
      ...noSelection,
      pendingProductMove: null,
      selectionMode: true,
      selectedCellKeys: new Set(cells.map(({ row, column }) => mapCellKey(row, column))),
    });
  }

  async function addProduct(cell: MapCoordinate, variantId: string): Promise<boolean> {
    const edit = addProductEdit(cell, data.namedProduct(variantId), isMobilePlacement);
    const isAdded = await edits.apply(edit);
    if (isAdded && isMobilePlacement) vibrateTick();
    return isAdded;
  }

  function moveProduct(move: MapProductMove, to: MapCoordinate) {
    if (canEditContents && move.levelId === level?.id) {
      void edits.apply(moveProductEdit(move, to, data.namedProduct(move.variantId)));
    }
  }

  /** A drag from elsewhere, or from another level, changes nothing. */
  function dropProduct(cell: MapCoordinate, payload: string) {
    const move = payload === '' ? view.pendingProductMove : readProductMove(payload);
    if (move) moveProduct(move, cell);
  }

  function startProductMove(variantId: string, { row, column }: MapCoordinate): MapProductMove | null {
    if (!level || !canEditContents) return null;
    const move = { levelId: level.id, variantId, from: { row, column } };
    update({ ...noBlockMove, pendingProductMove: move });
    return move;
  }

  function startBlockMove(cells: readonly MapCoordinate[]) {
    if (!level) return;
    selectCells(cells);
    const places = cells.map(({ row, column }) => ({ row, column }));
    update({ pendingBlockMove: { levelId: level.id, cells: places } });
  }

  function moveBlock(target: MapCoordinate) {
    const { blockMove, cellByKey } = shown;
    if (!blockMove) return;
    edits.edit(moveBlockEdit(blockMove, target, countMergingCells(blockMove.cells, target, cellByKey)));
  }

  function tapCell(cell: MapCoordinate) {
    search.setFocus(null);
    if (isMobilePlacement && view.placementVariantId) {
      void addProduct(cell, view.placementVariantId);
    } else if (shown.blockMove) {
      if (isSameCell(view.blockMoveTarget, cell)) return moveBlock(cell);
      vibrateTick();
      update({ blockMoveTarget: cell });
    } else if (view.pendingProductMove) {
      moveProduct(view.pendingProductMove, cell);
    } else if (view.selectionMode) {
      const keys = new Set(view.selectedCellKeys);
      const key = mapCellKey(cell.row, cell.column);
      if (!keys.delete(key)) keys.add(key);
      update({ selectedCellKeys: keys, batchPickerOpen: false });
    } else {
      update({ ...noOpenCell, selectedCell: isSameCell(view.selectedCell, cell) ? null : cell });
    }
  }

  function goToShelf(shelf: MapCoordinate) {
    vibrateTick();
    update({
      ...noSelection,
      selectedCell: shelf,
      addProductOpen: true,
      cellDetailsOpen: false,
      placementVariantId: null,
      pendingProductMove: null,
    });
  }

  function changeMobileMode(next: MobileMapMode) {
    if (next === mobileMode) return;
    setMobileMode(next);
    search.setQuery('');
    update({ ...noOpenCell, ...noSelection, placementVariantId: null });
  }

  function showLevelDialog(isOpen: boolean) {
    saving.setError(null);
    setCreatingLevel(isOpen);
  }

  async function createLevel(size: { label: string; rows?: number; columns?: number }): Promise<void> {
    if (!location || !canEdit || saving.isBusyNow()) return;
    const created = createMapLevel({ locationId: location.id, ...size });
    const takeBack = shown.show({ ...idleView, locationId: location.id, levelId: created.id });
    if (!(await saving.addLevel(created))) return takeBack();
    setCreatingLevel(false);
    setMobileMode('placement');
  }

  function askToDeleteLevel(deleted: WarehouseMapLevel) {
    edits.ask(
      mapQuestion('deleteLevel', () => ({ level: deleted.label })),
      () => saving.deleteLevel(deleted),
    );
  }

  const hasPendingWork =
    saving.isBusy ||
    saving.hasUnsaved ||
    (typedName !== null && typedName !== level?.label) ||
    isCreatingLevel ||
    view.addProductOpen ||
    view.batchPickerOpen ||
    [view.pendingProductMove, shown.blockMove, view.placementVariantId, edits.confirmation].some(Boolean);
  const reportPendingWork = useEffectEvent((isPending: boolean) => props.onPendingWorkChange?.(isPending));
  useEffect(() => reportPendingWork(hasPendingWork), [hasPendingWork]);
  useEffect(() => () => reportPendingWork(false), []);

  return {
    /** For the look of the controls: mostly it is over before a change would be seen. */
    isBusy: useIsLong(saving.isBusy),
    isSavingLong: useIsLong(saving.isBusy || saving.hasUnsaved, quickTapsMs),
    isFinder,
    isMobile,
    isMobilePlacement,
    isMobileLayout,
    isLayoutEditing,
    canEdit,
    canEditContents,
    mobileMode,
    changeMobileMode,
    data,
    shown,
    edits,
    saving,
    search,
    unplacedHere,
    isUnplacedListOpen: isUnplacedListOpen && data.unplacedStock.length > 0,
    setUnplacedListOpen,
    isCreatingLevel,
    showLevelDialog,
    suggestedLevelLabel: translateMapText(locale, 'warehouseMap.level.default', {
      number: formatNumber(shown.levelsHere.length + 1, locale),
    }),
    /** The level's name while it is typed. */
    typedName,
    setTypedName,
    productQuery,
    setProductQuery,
    openHit,
    openHitCell,
    selectCells,
    addProduct,
    dropProduct,
    startProductMove,
    startBlockMove,
    moveBlock,
    tapCell,
    goToShelf,
    createLevel,
    askToDeleteLevel,
  };
}

/** The editor's parts take it whole. */
export type MapEditor = ReturnType<typeof useMapEditor>;
