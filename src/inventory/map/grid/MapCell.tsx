import { memo } from 'react';
import { formatNumber } from '../../../domain/format/numbers';
import type { WarehouseMapCell } from '../../../domain/records/warehouse-map';
import type { UiLocale } from '../../../domain/text/translate';
import { useLocale } from '../../../ui/LocaleProvider';
import { classNames } from '../../../ui/styles';
import { mapCellKey, mapCellWidth } from '../map-cells';
import {
  columnCoordinateLabel,
  compactCoordinateLabel,
  coordinateParameters,
  translateMapText,
} from '../map-texts';
import { shownVariantIds } from './map-rows';

const sourceLabels: Record<UiLocale, string> = { ru: 'перенос', 'uz-Latn': 'koʻchirish' };

export interface MapCellMarks {
  /** Open, or among the chosen ones. */
  isPicked: boolean;
  isMatched: boolean;
  /** The found place that was tapped in the list. */
  isSearchFocused: boolean;
  /** Something waits for its place. */
  isDropTarget: boolean;
  /** A part of the block would come to lie here. */
  isPreview: boolean;
  isMoveSource: boolean;
}

export interface MapCellProps extends MapCellMarks {
  cell: WarehouseMapCell;
  /** Counted in width units from the left. */
  start: number;
  /** Names are set closer. */
  isNarrow: boolean;
  /** How far the floor of an aisle reaches beyond it, as a CSS inset. */
  floor: string;
  /** While places are found, all other names step back. */
  matchedVariantIds: ReadonlySet<string>;
  /** The one product that moves, where not all of the cell do. */
  movedVariantId: string | null;
  shortLabelOf: (variantId: string) => string;
}

/** Drawn again only when its own marks or contents change: a map has up to 6,400 of them. */
export const MapCell = memo(function MapCell({
  cell,
  start,
  isNarrow,
  floor,
  matchedVariantIds,
  movedVariantId,
  shortLabelOf,
  ...marks
}: MapCellProps) {
  const { locale } = useLocale();
  const { isPicked, isMatched, isSearchFocused, isDropTarget, isMoveSource, isPreview } = marks;
  const isAisle = cell.kind === 'blocked';
  const isMarked = isPicked || isMoveSource || isPreview;
  const isQuiet = matchedVariantIds.size > 0 && !isMarked;
  const width = mapCellWidth(cell);
  const widthLabel =
    width > 1
      ? ` ${translateMapText(locale, 'warehouseMap.cell.widthMultiplier', { count: formatNumber(width, locale) })}`
      : '';
  const names = shownVariantIds(cell).map((variantId) => ({ variantId, name: shortLabelOf(variantId) }));
  const hiddenCount = cell.variantIds.length - names.length;
  const more = hiddenCount > 0 ? `+${formatNumber(hiddenCount, locale)}` : '';
  const emptyLabel = translateMapText(
    locale,
    isAisle ? 'warehouseMap.cell.blocked' : 'warehouseMap.cell.empty',
  );
  const content = names.length > 0 ? [...names.map(({ name }) => name), more].join(' ') : emptyLabel;
  return (
    <button
      type="button"
      data-map-cell={mapCellKey(cell.row, cell.column)}
      aria-label={`${compactCoordinateLabel(cell, locale)}${widthLabel} ${content}`.trim()}
      aria-pressed={isPicked}
      style={{ gridColumn: `${start + 1} / span ${width}` }}
      className={classNames(
        'focus-inside relative flex min-w-0 flex-col rounded-badge border-[1.5px] pt-[2.5px] pb-[2.5px] text-left transition-colors select-none [-webkit-touch-callout:none]',
        isNarrow ? 'px-[2.5px]' : 'px-[3.5px] min-[375px]:px-[5.5px]',
        isAisle ? 'min-h-11' : 'min-h-[66px]',
        lookOf(isAisle, cell.variantIds.length === 0, marks),
        isSearchFocused && 'z-1 outline-3! outline-offset-2! outline-action!',
      )}
    >
      {isAisle && !isMarked && (
        <span aria-hidden="true" className="absolute -z-1 bg-aisle" style={{ inset: floor }} />
      )}
      <span
        className={classNames('text-micro whitespace-nowrap', !isMatched && !isMarked && 'text-ink-muted')}
      >
        {translateMapText(locale, 'warehouseMap.coordinate.rowShort', coordinateParameters(cell, locale))}·
        {columnCoordinateLabel(cell, locale)}
        {widthLabel}
      </span>
      {isAisle && <span className="truncate text-micro">{emptyLabel}</span>}
      {!isAisle && names.length === 0 && (
        <span className={classNames('truncate text-small', emptyLook(isDropTarget, isMarked))}>
          {emptyLabel}
        </span>
      )}
      {names.length > 0 && (
        <span className={classNames(width > 1 ? 'flex flex-wrap gap-x-3' : 'grid')}>
          {names.map(({ variantId, name }) => {
            const isFound = isMatched && matchedVariantIds.has(variantId);
            const stepsBack = isQuiet || (movedVariantId !== null && movedVariantId !== variantId);
            return (
              <span
                key={variantId}
                className={classNames(
                  'truncate',
                  isFound && name.length < 5 ? 'text-heading leading-5' : 'text-small',
                  (isFound || !stepsBack) && 'font-semibold',
                  stepsBack && !isMatched && 'text-ink-muted',
                )}
              >
                {name}
              </span>
            );
          })}
          {more && <span className={classNames('text-small', !isMatched && 'text-ink-muted')}>{more}</span>}
        </span>
      )}
      {isMoveSource && (
        <span className="absolute -bottom-[8.5px] left-1/2 flex h-4 -translate-x-1/2 items-center rounded-badge bg-action px-1 text-micro leading-none font-medium text-on-action">
          {sourceLabels[locale]}
        </span>
      )}
    </button>
  );
});

function lookOf(
  isAisle: boolean,
  isEmpty: boolean,
  { isPicked, isMatched, isDropTarget, isPreview, isMoveSource }: MapCellMarks,
): string {
  if (isPreview) return 'z-1 border-success bg-success-tint text-success';
  if (isMatched && !isMoveSource) {
    return classNames('bg-inverse text-on-inverse', isPicked ? 'z-1 border-action' : 'border-inverse');
  }
  if (isPicked || isMoveSource) return 'z-1 border-action bg-action-tint text-action-ink';
  if (isAisle) return 'isolate border-transparent text-ink-muted';
  if (isDropTarget) return `bg-shelf text-ink ${isEmpty ? 'border-action' : 'border-action-soft'}`;
  return 'border-shelf bg-shelf text-ink';
}

function emptyLook(isDropTarget: boolean, isMarked: boolean): string {
  if (isMarked) return '';
  return isDropTarget ? 'font-medium text-action-ink' : 'text-ink-faint';
}
