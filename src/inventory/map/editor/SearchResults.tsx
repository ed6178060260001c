import { formatNumber } from '../../../domain/format/numbers';
import { ButtonRow } from '../../../ui/ListRow';
import { useLocale } from '../../../ui/LocaleProvider';
import { VirtualRows } from '../../../ui/VirtualRows';
import {
  groupPlacementHitsByLocation,
  type MapPlacementGroup,
  type MapPlacementHit,
} from '../finding/map-search';
import { isSameCell } from '../map-cells';
import { formatPlaceCount, fullCoordinateLabel, translateMapText } from '../map-texts';
import type { MapEditor } from './use-map-editor';

type ResultRow = { group: MapPlacementGroup; hit?: undefined } | { hit: MapPlacementHit };

export function SearchResults({ editor: { search, shown, openHit } }: { editor: MapEditor }) {
  const { locale } = useLocale();
  const { hits } = search;
  const { level, view } = shown;
  const isFoundOpen = hits.some((hit) => hit.levelId === level?.id && isSameCell(view.selectedCell, hit));
  if (!search.isSearching || isFoundOpen) return null;
  const groups = groupPlacementHitsByLocation(hits);
  const rows = groups.flatMap((group): ResultRow[] => [{ group }, ...group.matches.map((hit) => ({ hit }))]);
  const countOf = (count: number) => ({ count: formatNumber(count, locale) });
  return (
    <section className="-mx-4 border-b-8 border-page">
      <div role="status" className="flex flex-wrap items-baseline justify-between gap-x-3 px-4 pb-1">
        <h3 className="text-heading">
          {hits.length > 0
            ? translateMapText(locale, 'warehouseMap.search.found', countOf(hits.length))
            : translateMapText(locale, 'warehouseMap.search.notFound')}
        </h3>
        <span className="text-small text-ink-muted">
          {hits.length > 0
            ? translateMapText(locale, 'warehouseMap.search.allWarehousesCount', countOf(groups.length))
            : translateMapText(locale, 'warehouseMap.search.allWarehouses')}
        </span>
      </div>
      <div className="px-4">
        <VirtualRows
          items={rows}
          keyOf={(row) =>
            row.hit ? `${row.hit.levelId}:${row.hit.row}:${row.hit.column}` : row.group.locationId
          }
          estimateHeight={(row) => (row.hit ? 56 : 28)}
          resetKey={search.query}
        >
          {(row) =>
            row.hit ? (
              <HitRow hit={row.hit} onOpen={() => openHit(row.hit)} />
            ) : (
              <div className="flex items-baseline justify-between gap-3 px-4 py-1 text-small">
                <span className="font-medium">{row.group.locationLabel}</span>
                <span className="text-ink-muted">{formatPlaceCount(row.group.matches.length, locale)}</span>
              </div>
            )
          }
        </VirtualRows>
      </div>
    </section>
  );
}

function HitRow({ hit, onOpen }: { hit: MapPlacementHit; onOpen: () => void }) {
  const { locale } = useLocale();
  return (
    <ButtonRow onClick={onOpen} className="border-t border-line py-1.5!">
      <span className="block">
        {hit.levelLabel} · <b className="font-semibold">{fullCoordinateLabel(hit, locale)}</b>
      </span>
      <span className="block text-small text-ink-muted">{hit.labels.join(', ')}</span>
    </ButtonRow>
  );
}
