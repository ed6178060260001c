// Where the goods of a warehouse stand, shelf by shelf: to find them, to place them and to draw the shelves themselves.
import { Map as MapIcon } from 'lucide-react';
import { useImperativeHandle, useMemo } from 'react';
import { ConfirmSheet } from '../../../ui/ConfirmSheet';
import { EmptyState } from '../../../ui/EmptyState';
import { useLocale } from '../../../ui/LocaleProvider';
import { classNames } from '../../../ui/styles';
import { useText } from '../../../ui/use-text';
import { MapGrid, type MapMarks } from '../grid/MapGrid';
import { MapLegend } from '../grid/MapLegend';
import { blockTargetCoordinates } from '../grid/map-selection';
import type { CellGestures } from '../grid/use-cell-gestures';
import { type MapCoordinate, mapCellKey } from '../map-cells';
import { translateMapText } from '../map-texts';
import { CreateMapLevelDialog } from './CreateMapLevelDialog';
import { LayoutBanner, LevelHeader, LevelTabs } from './LevelHeader';
import { MapBanners } from './MapBanners';
import { AddLevelButton, MapToolbar } from './MapToolbar';
import type { WarehouseMapEditorProps } from './map-editor-props';
import { noOpenCell, noSelection } from './map-view';
import { ShelfPanel } from './ShelfPanel';
import { UnplacedStock } from './UnplacedStock';
import { type MapEditor, useMapEditor } from './use-map-editor';

export function WarehouseMapEditor(props: WarehouseMapEditorProps) {
  const t = useText(translateMapText);
  const editor = useMapEditor(props);
  const { isFinder, isMobile, isMobilePlacement, isMobileLayout, data, shown, search } = editor;
  useImperativeHandle(props.stepBackRef, () => () => {
    const { selectionMode, placementVariantId, pendingProductMove } = shown.view;
    const isShelfOverMap = isMobile && shown.openCell !== null;
    const isBegun = isShelfOverMap || selectionMode || Boolean(placementVariantId ?? pendingProductMove);
    if (isBegun) {
      shown.update({ ...noOpenCell, ...noSelection, placementVariantId: null, pendingProductMove: null });
    }
    return isBegun;
  });
  if (data.warehouses.length === 0) {
    return (
      <EmptyState icon={<MapIcon className="size-7" />} title={t('warehouseMap.empty.noWarehouse.title')}>
        {t('warehouseMap.empty.noWarehouse.detail')}
      </EmptyState>
    );
  }
  const requested = props.focusRequest && data.productByVariantId.get(props.focusRequest.variantId);
  /** On a phone the results have the room of what stands around the map. */
  const isCrowded = isMobile && !isFinder && search.isSearching;
  /** On a phone whoever draws the shelves needs the map first. */
  const surroundings = (
    <>
      {!isFinder && !isMobilePlacement && !isCrowded && <Notice />}
      <UnplacedStock editor={editor} />
    </>
  );
  return (
    <div className={classNames('flex flex-col', isMobile && shown.openCell && 'min-h-(--sheet-room,100dvh)')}>
      <MapToolbar editor={editor} />
      {isFinder && requested && (
        <p className="py-2 text-small text-ink-muted">
          {t('warehouseMap.fromTransferList')}: <b className="font-medium text-ink">{requested.label}</b>
        </p>
      )}
      {!isMobileLayout && surroundings}
      {!isCrowded && <LevelTabs editor={editor} />}
      {!isCrowded && <LevelHeader editor={editor} />}
      <LayoutBanner editor={editor} />
      {shown.level ? <LevelMap editor={editor} /> : <NoLevel editor={editor} />}
      {isMobileLayout && surroundings}
      {isMobile && <ShelfPanel editor={editor} />}
      <MapDialogs editor={editor} />
    </div>
  );
}

function Notice() {
  const t = useText(translateMapText);
  return (
    <p className="py-2 text-small text-ink-muted">
      <b className="font-medium text-ink">{t('warehouseMap.notice.title')}</b>{' '}
      {t('warehouseMap.notice.detail')}
    </p>
  );
}

function LevelMap({ editor }: { editor: MapEditor }) {
  const { isFinder, isMobile, isMobilePlacement, data, shown } = editor;
  const hasSidePanel = !isMobile && !isFinder;
  return (
    <div
      className={classNames(
        hasSidePanel &&
          'grid gap-x-4 grid-cols-[minmax(0,1fr)_minmax(220px,360px)] min-[900px]:grid-cols-[minmax(0,1fr)_minmax(280px,360px)]',
      )}
    >
      <div className="min-w-0">
        {isMobile && <MapBanners editor={editor} />}
        <MapGrid
          rows={shown.rows}
          marks={useMapMarks(editor)}
          gestures={cellGesturesOf(editor)}
          isMobile={isMobile}
          shortLabelOf={data.shortLabelOf}
        />
        {!isMobilePlacement && <MapLegend />}
        {/* A drag brings its banner along: over the map it would push away the cell under the mouse. */}
        {!isMobile && <MapBanners editor={editor} />}
      </div>
      {!isMobile && <ShelfPanel editor={editor} />}
    </div>
  );
}

const keyOf = ({ row, column }: MapCoordinate) => mapCellKey(row, column);

function useMapMarks({ shown, search, isMobilePlacement }: MapEditor): MapMarks {
  const { view, blockMove, level } = shown;
  const { blockMoveTarget, pendingProductMove, placementVariantId } = view;
  const previewKeys = useMemo(
    () =>
      new Set(
        blockMove && blockMoveTarget
          ? blockTargetCoordinates(blockMove.cells, blockMoveTarget).map(keyOf)
          : [],
      ),
    [blockMove, blockMoveTarget],
  );
  const sourceKeys = useMemo(
    () => new Set((pendingProductMove ? [pendingProductMove.from] : (blockMove?.cells ?? [])).map(keyOf)),
    [pendingProductMove, blockMove],
  );
  return {
    openCell: view.selectedCell,
    chosenKeys: view.selectedCellKeys,
    matchedVariantIds: search.matchedVariantIds,
    // Not before its results are there, or they would push away what the map has just scrolled to.
    searchFocus: search.focusedHit && search.focusedHit.levelId === level?.id ? search.focus : null,
    hasDropTargets: Boolean(pendingProductMove || blockMove || (isMobilePlacement && placementVariantId)),
    previewKeys,
    sourceKeys,
    movedVariantId: pendingProductMove?.variantId ?? null,
  };
}

function cellGesturesOf(editor: MapEditor): CellGestures {
  const { canEdit, canEditContents, saving, shown, selectCells, tapCell, dropProduct } = editor;
  const { view, blockMove, update } = shown;
  const canChoose =
    canEdit && !saving.isBusy && !view.selectionMode && !view.pendingProductMove && !blockMove;
  return {
    onTap: tapCell,
    onLongPress: canChoose ? (cell) => selectCells([cell]) : null,
    onAim: blockMove ? (cell) => update({ blockMoveTarget: cell }) : null,
    onDrop: canEditContents ? dropProduct : null,
    hasMenu: !canEdit,
  };
}

function NoLevel({ editor }: { editor: MapEditor }) {
  const t = useText(translateMapText);
  const { isFinder, canEdit } = editor;
  return (
    <EmptyState
      icon={<MapIcon className="size-7" />}
      title={t(isFinder ? 'warehouseMap.levels.emptyFinderTitle' : 'warehouseMap.levels.emptyEditorTitle')}
      action={!isFinder && canEdit && <AddLevelButton editor={editor} isFirst />}
    >
      {t(isFinder ? 'warehouseMap.levels.emptyFinderDetail' : 'warehouseMap.levels.emptyEditorDetail')}
    </EmptyState>
  );
}

function MapDialogs({ editor }: { editor: MapEditor }) {
  const { locale } = useLocale();
  const { isCreatingLevel, showLevelDialog, suggestedLevelLabel, saving, createLevel, edits } = editor;
  const { confirmation } = edits;
  return (
    <>
      {isCreatingLevel && (
        <CreateMapLevelDialog
          suggestedLabel={suggestedLevelLabel}
          saving={saving.isBusy}
          error={saving.error}
          onCancel={() => showLevelDialog(false)}
          onCreate={(level) => void createLevel(level)}
        />
      )}
      {confirmation && (
        <ConfirmSheet
          title={confirmation.title(locale)}
          description={confirmation.message(locale)}
          confirmLabel={confirmation.confirmLabel(locale)}
          look={confirmation.tone === 'danger' ? 'danger' : 'primary'}
          isConfirming={saving.isBusy}
          onCancel={edits.cancelConfirmation}
          onConfirm={() => void edits.confirm()}
        />
      )}
    </>
  );
}
