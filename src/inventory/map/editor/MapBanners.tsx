import { Undo2, X } from 'lucide-react';
import type { ReactNode } from 'react';
import { Alert } from '../../../ui/Alert';
import { Button } from '../../../ui/Button';
import { Hero } from '../../../ui/Hero';
import { useLocale } from '../../../ui/LocaleProvider';
import { classNames } from '../../../ui/styles';
import { useText } from '../../../ui/use-text';
import { blockTargetCoordinates } from '../grid/map-selection';
import { mapCellKey } from '../map-cells';
import { coordinateParameters, formatPlaceCount, fullCoordinateLabel, translateMapText } from '../map-texts';
import { noBlockMove } from './map-view';
import { SelectionBar } from './SelectionBar';
import type { MapEditor } from './use-map-editor';

/** What is under way on the map; stays in sight while the map moves under it. */
export function MapBanners({ editor }: { editor: MapEditor }) {
  const { isMobile, shown, search } = editor;
  /** The open shelf's panel leaves a phone little of the map; it shows these two itself. */
  const isInPanel = isMobile && shown.openCell !== null;
  return (
    <div className={classNames('sticky z-10 -mx-4 bg-surface', isMobile ? 'top-0' : '-bottom-4')}>
      {!isInPanel && <MapStatus editor={editor} />}
      {search.focusedHit && <FoundPlace editor={editor} />}
      {!isInPanel && <UndoRow editor={editor} />}
      {shown.view.selectionMode && !shown.blockMove && <SelectionBar editor={editor} />}
      <ProductMoveBanner editor={editor} />
      <BlockMoveBanner editor={editor} />
      <PlacementBanner editor={editor} />
    </div>
  );
}

interface MapStatusProps {
  editor: MapEditor;
  /** Over what is there, without moving it. */
  floats?: boolean;
}

const floatingStyle = 'absolute inset-x-4 top-2 z-1 animate-fade-in shadow-toast';

export function MapStatus({ editor: { saving, isSavingLong }, floats = false }: MapStatusProps) {
  const t = useText(translateMapText);
  if (saving.error) {
    return (
      <Alert
        className={floats ? floatingStyle : 'mx-4 my-2'}
        action={
          <Button look="secondary" compact onClick={() => saving.setError(null)}>
            {t('warehouseMap.feedback.dismiss')}
          </Button>
        }
      >
        <b className="block font-semibold">{t('warehouseMap.feedback.errorTitle')}</b>
        {saving.error}
      </Alert>
    );
  }
  if (!isSavingLong) return null;
  return (
    // It comes and goes by itself.
    <Alert tone="info" className={floatingStyle}>
      <b className="block font-semibold">{t('warehouseMap.feedback.savingTitle')}</b>
      {t('warehouseMap.feedback.savingDetail')}
    </Alert>
  );
}

/** What the helper repeats to himself on the way: row and place. */
function FoundPlace({ editor: { search, shown, openHitCell } }: { editor: MapEditor }) {
  const { locale } = useLocale();
  const t = useText(translateMapText);
  const hit = search.focusedHit;
  if (!hit || (shown.level?.id === hit.levelId && shown.openCell)) return null;
  const coordinate = coordinateParameters(hit, locale);
  return (
    <Hero aria-live="polite" className="@container mb-0! sm:rounded-none!">
      {/* With large text only the way there is shown, or it would hide the map. */}
      <div className="text-small text-ink-muted @max-3xs:sr-only">{t('warehouseMap.search.focus.title')}</div>
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset is for fields */}
      <div
        role="group"
        aria-label={t('warehouseMap.search.focus.coordinatesAria')}
        className="flex flex-wrap gap-x-4 text-figure"
      >
        <span>{t('warehouseMap.coordinate.rowOnly', coordinate)}</span>
        <span>{t('warehouseMap.coordinate.placeOnly', coordinate)}</span>
      </div>
      {/* Of many goods on one shelf the first must do: the map under it stays in sight. */}
      <div className="line-clamp-2 font-medium @max-3xs:line-clamp-1">{hit.labels.join(', ')}</div>
      <div className="text-small text-ink-muted @max-3xs:sr-only">
        {hit.locationLabel} · {hit.levelLabel}
      </div>
      <Button className="mt-3 w-full @max-3xs:mt-1" onClick={() => openHitCell(hit)}>
        {t('warehouseMap.search.focus.open')}
      </Button>
    </Hero>
  );
}

export function UndoRow({ editor: { edits, isBusy } }: { editor: MapEditor }) {
  const { locale } = useLocale();
  const t = useText(translateMapText);
  if (!edits.undoEntry) return null;
  return (
    <div className="flex items-center gap-3 border-y border-line px-4 text-small text-ink-muted">
      <div role="status" className="min-w-0 flex-1 py-1">
        <span className="line-clamp-2">{edits.undoEntry.message(locale)}</span>
      </div>
      <Button
        look="text"
        icon={<Undo2 className="size-5" />}
        disabled={isBusy}
        onClick={() => void edits.undo()}
      >
        {t('warehouseMap.undo.action')}
      </Button>
    </div>
  );
}

interface CarryBannerProps {
  title: string;
  onCancel: () => void;
  action?: ReactNode;
  children: ReactNode;
}

/** What is carried looks chosen. */
function CarryBanner({ title, onCancel, action, children }: CarryBannerProps) {
  const t = useText(translateMapText);
  return (
    <section className="bg-action-tint px-4 pb-2">
      <div className="flex flex-wrap items-center justify-between gap-x-3 pt-2 pb-1">
        <h3 className="min-w-0 flex-[1_1_8rem] text-heading">{title}</h3>
        <Button look="ghost" compact icon={<X className="size-5" />} onClick={onCancel}>
          {t('warehouseMap.move.cancel')}
        </Button>
      </div>
      {/* Two lines, whatever it says: the map under it must not move between two taps. */}
      <div role="status" className="min-h-10 text-small text-ink-muted">
        {children}
      </div>
      {action && <div className="pt-2 pb-1">{action}</div>}
    </section>
  );
}

function ProductMoveBanner({ editor: { data, shown } }: { editor: MapEditor }) {
  const { locale } = useLocale();
  const t = useText(translateMapText);
  const move = shown.view.pendingProductMove;
  if (!move) return null;
  return (
    <CarryBanner
      title={t('warehouseMap.move.title')}
      onCancel={() => shown.update({ pendingProductMove: null })}
    >
      {t('warehouseMap.move.detail', {
        product: data.namedProduct(move.variantId).label(locale),
        coordinate: fullCoordinateLabel(move.from, locale),
      })}
    </CarryBanner>
  );
}

function BlockMoveBanner({ editor: { shown, moveBlock, isBusy } }: { editor: MapEditor }) {
  const { locale } = useLocale();
  const t = useText(translateMapText);
  const { blockMove, cellByKey, view } = shown;
  if (!blockMove) return null;
  const target = view.blockMoveTarget;
  const targets = target ? blockTargetCoordinates(blockMove.cells, target) : [];
  const outsideCount = targets.filter(({ row, column }) => !cellByKey.has(mapCellKey(row, column))).length;
  const hint =
    outsideCount > 0
      ? t('warehouseMap.move.outside', { count: formatPlaceCount(outsideCount, locale) })
      : t(target ? 'warehouseMap.move.preview' : 'warehouseMap.move.selectTopLeft');
  return (
    <CarryBanner
      title={t('warehouseMap.move.batchTitle')}
      onCancel={() => shown.update(noBlockMove)}
      action={
        <Button
          compact
          className="w-full"
          disabled={!target || outsideCount > 0 || isBusy}
          onClick={() => target && moveBlock(target)}
        >
          {t('warehouseMap.move.here')}
        </Button>
      }
    >
      {hint}
    </CarryBanner>
  );
}

function PlacementBanner({ editor: { data, shown, isMobilePlacement } }: { editor: MapEditor }) {
  const { locale } = useLocale();
  const t = useText(translateMapText);
  const variantId = shown.view.placementVariantId;
  if (!isMobilePlacement || !variantId) return null;
  return (
    <CarryBanner
      title={t('warehouseMap.placement.selectShelf')}
      onCancel={() => shown.update({ placementVariantId: null })}
    >
      {t('warehouseMap.placement.detail', { product: data.namedProduct(variantId).label(locale) })}
    </CarryBanner>
  );
}
