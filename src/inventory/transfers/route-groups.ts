// The list in the order in which its goods are fetched: way by way, and along the shelves.
import { groupBy } from '../../domain/collections';
import { sortByLocalizedLabel } from '../../domain/format/collation';
import { formatNumber } from '../../domain/format/numbers';
import type { TransferDraftLine } from '../../domain/records/transfer-drafts';
import type { WarehouseMapLevel } from '../../domain/records/warehouse-map';
import type { UiLocale } from '../../domain/text/translate';
import { translateTransferText } from './transfer-texts';

/** Where a variant stands on the map of a place. */
export interface TransferMapPlace {
  levelOrder: number;
  row: number;
  column: number;
  label: string;
}

export interface RouteLine {
  line: TransferDraftLine;
  mapPlace: TransferMapPlace | null;
}

export interface TransferRouteGroup {
  key: string;
  fromLabel: string;
  toLabel: string;
  lines: RouteLine[];
}

const placeKey = (locationId: string, variantId: string) => `${locationId} ${variantId}`;

/** Of several shelves the first one counts, level by level. */
export function buildTransferMapPlaces(
  levels: readonly WarehouseMapLevel[],
  locale: UiLocale,
): ReadonlyMap<string, TransferMapPlace> {
  const places = new Map<string, TransferMapPlace>();
  const ordered = sortByLocalizedLabel({
    items: levels,
    labelOf: ({ label }) => label,
    stableKeyOf: ({ id }) => id,
    locale,
  }).sort((left, right) => left.sortOrder - right.sortOrder);
  for (const [levelOrder, { locationId, cells }] of ordered.entries()) {
    const shelves = cells
      .filter(({ kind }) => kind === 'storage')
      .sort((left, right) => left.row - right.row || left.column - right.column);
    for (const { row, column, variantIds } of shelves) {
      const label = translateTransferText(locale, 'mobileProducts.transferDraft.mapCell', {
        row: formatNumber(row + 1, locale),
        column: formatNumber(column + 1, locale),
      });
      for (const variantId of variantIds) {
        const key = placeKey(locationId, variantId);
        if (!places.has(key)) places.set(key, { levelOrder, row, column, label });
      }
    }
  }
  return places;
}

export interface RouteSources {
  lines: readonly TransferDraftLine[];
  mapPlaces: ReadonlyMap<string, TransferMapPlace>;
  locationLabels: ReadonlyMap<string, string>;
  productLabelOf: (variantId: string) => string | undefined;
  /** Else the newest line stands first. */
  sortByMap: boolean;
  locale: UiLocale;
}

export function groupTransferLinesByRoute({
  lines,
  mapPlaces,
  locationLabels,
  sortByMap,
  ...sources
}: RouteSources): TransferRouteGroup[] {
  const text = (key: 'source' | 'destination') =>
    translateTransferText(sources.locale, `mobileProducts.transferReview.fallback.${key}`);
  const groups = groupBy(lines, ({ fromLocationId, toLocationId }) => `${fromLocationId} ${toLocationId}`);
  return [...groups].map(([key, ofRoute]) => {
    const { fromLocationId = '', toLocationId = '' } = ofRoute[0] ?? {};
    const placed = ofRoute.map((line) => ({
      line,
      mapPlace: mapPlaces.get(placeKey(line.fromLocationId, line.variantId)) ?? null,
    }));
    return {
      key,
      fromLabel: locationLabels.get(fromLocationId) ?? text('source'),
      toLabel: locationLabels.get(toLocationId) ?? text('destination'),
      lines: sortByMap ? sortAlongShelves(placed, sources) : placed,
    };
  });
}

function sortAlongShelves(
  lines: readonly RouteLine[],
  { productLabelOf, locale }: Pick<RouteSources, 'productLabelOf' | 'locale'>,
): RouteLine[] {
  return sortByLocalizedLabel({
    items: lines,
    labelOf: ({ line: { variantId } }) => productLabelOf(variantId) ?? variantId,
    stableKeyOf: ({ line }) => line.id,
    locale,
  }).sort((left, right) => compareShelfPlaces(left.mapPlace, right.mapPlace));
}

/** What stands nowhere is looked for last. */
function compareShelfPlaces(left: TransferMapPlace | null, right: TransferMapPlace | null): number {
  if (!left || !right) return Number(!left) - Number(!right);
  return left.levelOrder - right.levelOrder || left.row - right.row || left.column - right.column;
}
