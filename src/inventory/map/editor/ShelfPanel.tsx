import { ChevronLeft, ChevronRight } from 'lucide-react';
import { useEffect, useRef } from 'react';
import { formatNumber } from '../../../domain/format/numbers';
import { Badge } from '../../../ui/Badge';
import { Button } from '../../../ui/Button';
import { Chip } from '../../../ui/Choice';
import { IconButton } from '../../../ui/IconButton';
import { CloseIcon } from '../../../ui/icons';
import { ButtonRow } from '../../../ui/ListRow';
import { useLocale } from '../../../ui/LocaleProvider';
import { classNames } from '../../../ui/styles';
import { useRoomForTyping } from '../../../ui/use-room-for-typing';
import { useText } from '../../../ui/use-text';
import { lowWindow, readVisibleArea } from '../../../ui/use-visual-viewport';
import { adjacentShelves } from '../grid/map-rows';
import { type MapCoordinate, mapCellKey, mapCellWidth } from '../map-cells';
import { fullCoordinateLabel, translateMapText } from '../map-texts';
import { AddProduct } from './AddProduct';
import { keepCellOverPanel } from './keep-cell-over-panel';
import { MapStatus, UndoRow } from './MapBanners';
import { cellKindEdit } from './map-edits';
import { noOpenCell } from './map-view';
import type { OpenCellProps } from './open-cell';
import { ShelfProducts } from './ShelfProducts';
import { ShelfTools } from './ShelfTools';
import type { MapEditor } from './use-map-editor';

const lookByPlace = {
  /** Held at the lower edge over the map, which keeps as much room below it. */
  sheet:
    'sticky -bottom-[calc(16px+env(safe-area-inset-bottom))] z-20 -mx-4 mt-auto overflow-clip rounded-t-sheet shadow-bar',
  side: 'sticky top-0 self-start border-l border-line',
  below: 'border-t border-line',
};

const bodyByPlace = {
  sheet:
    // A row of the map stays in sight between it and the title, also with large text, but not over an open keyboard.
    '[--most:min(var(--sheet-viewport,100dvh)*0.72,560px,max(var(--sheet-viewport,100dvh)-84px-12rem,240px))] max-h-(--most) pb-[calc(16px+env(safe-area-inset-bottom))]',
  side: 'max-h-[min(74vh,600px)] pb-4',
  below: 'pb-4',
};

export function ShelfPanel({ editor }: { editor: MapEditor }) {
  const { isMobile, isFinder, shown } = editor;
  const cell = shown.openCell;
  const place = isMobile ? 'sheet' : isFinder ? 'below' : 'side';
  const panelRef = useRef<HTMLElement>(null);
  const cellKey = cell && mapCellKey(cell.row, cell.column);
  useEffect(() => {
    if (isMobile && cellKey && panelRef.current) return keepCellOverPanel(panelRef.current, cellKey);
  }, [isMobile, cellKey]);
  /** Over an open keyboard it would cover the search of the map and what that finds. */
  const isAway = useRoomForTyping(
    (field) => isMobile && readVisibleArea().height < lowWindow && !panelRef.current?.contains(field),
  );
  if (!cell && place !== 'side') return null;
  return (
    <section ref={panelRef} hidden={isAway} className={classNames('bg-surface', lookByPlace[place])}>
      {isMobile && <MapStatus editor={editor} floats />}
      {/* Over the rest, which then stays where it is: the panel grows upwards. */}
      {isMobile && <UndoRow editor={editor} />}
      <div
        data-shelf-scroll=""
        className={classNames(
          'overflow-y-auto overscroll-contain px-4',
          bodyByPlace[place],
          // The field keeps its place, however much is found.
          isMobile && shown.view.addProductOpen && 'h-(--most)',
        )}
      >
        {cell ? <OpenCell cell={cell} editor={editor} /> : <ChooseHint canEdit={editor.canEdit} />}
      </div>
    </section>
  );
}

function ChooseHint({ canEdit }: { canEdit: boolean }) {
  const t = useText(translateMapText);
  return (
    <div className="py-4">
      <h3 className="text-heading">{t('warehouseMap.cell.chooseTitle')}</h3>
      <p className="text-small text-ink-muted">
        {t(canEdit ? 'warehouseMap.cell.chooseEditor' : 'warehouseMap.cell.chooseFinder')}
      </p>
    </div>
  );
}

function OpenCell({ cell, editor }: OpenCellProps) {
  const t = useText(translateMapText);
  const { isMobilePlacement, isLayoutEditing, canEdit, canEditContents, shown } = editor;
  const { view, update } = shown;
  const isShelf = cell.kind === 'storage';
  const isEmpty = cell.variantIds.length === 0;
  const hasAddToggle = isShelf && !isMobilePlacement && canEditContents && !isEmpty;
  const hasSearch =
    canEditContents && !view.selectionMode && (view.addProductOpen || (!isMobilePlacement && isEmpty));
  return (
    <>
      <CellHead cell={cell} editor={editor} />
      {isMobilePlacement && isShelf && <ShelfActions cell={cell} editor={editor} />}
      {canEdit && !isLayoutEditing && !isMobilePlacement && (
        <p className="pt-2 text-small text-ink-muted">{t('warehouseMap.cell.layoutHint')}</p>
      )}
      {isLayoutEditing && <ShelfTools cell={cell} editor={editor} />}
      {!isShelf && <p className="py-3 text-ink-muted">{t('warehouseMap.cell.aisleHint')}</p>}
      {hasAddToggle && (
        <Chip
          chosen={view.addProductOpen}
          className="mt-3"
          onClick={() => update({ addProductOpen: !view.addProductOpen })}
        >
          {t(view.addProductOpen ? 'warehouseMap.cell.hideSearch' : 'warehouseMap.cell.addProduct')}
        </Chip>
      )}
      {isShelf && hasSearch && (
        <AddProduct key={`${shown.level?.id}:${cell.row}:${cell.column}`} cell={cell} editor={editor} />
      )}
      {isShelf && (!isMobilePlacement || view.cellDetailsOpen) && (
        <ShelfProducts cell={cell} editor={editor} />
      )}
    </>
  );
}

function CellHead({ cell, editor }: OpenCellProps) {
  const { locale } = useLocale();
  const t = useText(translateMapText);
  const { isMobilePlacement, isLayoutEditing, isBusy, shown, edits } = editor;
  const isAisle = cell.kind === 'blocked';
  const count = cell.variantIds.length;
  const state = isAisle
    ? t('warehouseMap.cell.blocked')
    : count === 0
      ? t('warehouseMap.cell.empty')
      : t('warehouseMap.cell.productsShort', { count: formatNumber(count, locale) });
  const width = mapCellWidth(cell);
  return (
    <>
      <div className="-mr-3 flex items-start pt-3">
        <div className="min-w-0 flex-1">
          <div className="text-small text-ink-muted">
            {t(isMobilePlacement ? 'warehouseMap.cell.currentShelf' : 'warehouseMap.cell.selected')}
          </div>
          <h3 className="text-title">{fullCoordinateLabel(cell, locale)}</h3>
        </div>
        <IconButton label={t('warehouseMap.cell.close')} onClick={() => shown.update(noOpenCell)}>
          <CloseIcon className="size-5.5" />
        </IconButton>
      </div>
      <div className="flex flex-wrap gap-2 pt-1">
        <Badge>{shown.location?.label}</Badge>
        <Badge>{shown.level?.label}</Badge>
        <Badge>{state}</Badge>
        {width > 1 && (
          <Badge>{t('warehouseMap.cell.widthMultiplier', { count: formatNumber(width, locale) })}</Badge>
        )}
      </div>
      {isLayoutEditing && (
        <Chip
          className="mt-3"
          disabled={isBusy}
          onClick={() => edits.edit(cellKindEdit(cell, isAisle ? 'storage' : 'blocked'))}
        >
          {t(isAisle ? 'warehouseMap.cell.makeShelf' : 'warehouseMap.cell.makeAisle')}
        </Chip>
      )}
    </>
  );
}

/** On a phone: what to do with the open shelf, and the way to its neighbours. */
function ShelfActions({ cell, editor }: OpenCellProps) {
  const t = useText(translateMapText);
  const { canEditContents, isBusy, shown, startBlockMove, goToShelf } = editor;
  const { view, update, rows } = shown;
  const { cellDetailsOpen, addProductOpen } = view;
  return (
    <>
      <div className="flex flex-wrap gap-2 pt-3">
        <Chip
          chosen={cellDetailsOpen}
          onClick={() => update({ cellDetailsOpen: !cellDetailsOpen, addProductOpen: false })}
        >
          {t(cellDetailsOpen ? 'warehouseMap.cell.collapse' : 'warehouseMap.cell.open')}
        </Chip>
        {canEditContents && (
          <Chip
            chosen={addProductOpen}
            onClick={() => update({ addProductOpen: !addProductOpen, cellDetailsOpen: false })}
          >
            {t(addProductOpen ? 'warehouseMap.cell.hideSearch' : 'warehouseMap.cell.addProduct')}
          </Chip>
        )}
      </div>
      <div className="-mx-4 mt-2 border-y border-line">
        {canEditContents && (
          <ButtonRow disabled={isBusy || cell.variantIds.length === 0} onClick={() => startBlockMove([cell])}>
            {t('warehouseMap.cell.movePlacement')}
          </ButtonRow>
        )}
      </div>
      <ShelfNavigator {...adjacentShelves(rows, cell)} disabled={isBusy} onSelect={goToShelf} />
    </>
  );
}

interface ShelfNavigatorProps {
  previous: MapCoordinate | null;
  next: MapCoordinate | null;
  disabled: boolean;
  onSelect: (shelf: MapCoordinate) => void;
}

function ShelfNavigator({ previous, next, disabled, onSelect }: ShelfNavigatorProps) {
  const t = useText(translateMapText);
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset is for fields
    <div
      role="group"
      aria-label={t('warehouseMap.mobile.navigator.label')}
      className="flex flex-wrap justify-between gap-x-3"
    >
      <Button look="text" disabled={disabled || !previous} onClick={() => previous && onSelect(previous)}>
        <ChevronLeft className="size-5" />
        {t('warehouseMap.mobile.navigator.previous')}
      </Button>
      <Button look="text" disabled={disabled || !next} onClick={() => next && onSelect(next)}>
        {t('warehouseMap.mobile.navigator.next')}
        <ChevronRight className="size-5" />
      </Button>
    </div>
  );
}
