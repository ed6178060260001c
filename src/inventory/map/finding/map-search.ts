import { groupBy } from '../../../domain/collections';
import { compareRussianTexts } from '../../../domain/format/collation';
import type { StockLocation } from '../../../domain/records/locations';
import type { WarehouseMapLevel } from '../../../domain/records/warehouse-map';
import type { MapCoordinate } from '../map-cells';
import { type MapProductOption, optionsWithWords } from './map-product-options';

export type MapLocation = Pick<StockLocation, 'id' | 'label' | 'sortOrder'>;
/** The warehouses on the map; what lies elsewhere is not looked at. */
export type MapLocations = ReadonlyMap<string, MapLocation>;

/** One cell with at least one of the goods that are searched for. */
export interface MapPlacementHit extends MapCoordinate {
  locationId: string;
  locationLabel: string;
  levelId: string;
  levelLabel: string;
  /** Of the found goods in the cell, in its order. */
  labels: string[];
}

export interface MapPlacementGroup {
  locationId: string;
  locationLabel: string;
  matches: MapPlacementHit[];
}

export function matchMapProducts(query: string, options: readonly MapProductOption[]): Set<string> {
  return new Set(optionsWithWords(options, query).map(({ variantId }) => variantId));
}

export function compareLevelsForSearch(
  left: WarehouseMapLevel,
  right: WarehouseMapLevel,
  locations: MapLocations,
  preferredLocationId?: string | null,
): number {
  const sortOrderOf = ({ locationId }: WarehouseMapLevel) => locations.get(locationId)?.sortOrder ?? 0;
  const labelOf = ({ locationId }: WarehouseMapLevel) => locations.get(locationId)?.label ?? '';
  const isElsewhere = ({ locationId }: WarehouseMapLevel) =>
    Number(Boolean(preferredLocationId) && locationId !== preferredLocationId);
  return (
    isElsewhere(left) - isElsewhere(right) ||
    sortOrderOf(left) - sortOrderOf(right) ||
    compareRussianTexts(labelOf(left), labelOf(right)) ||
    left.sortOrder - right.sortOrder ||
    compareRussianTexts(left.label, right.label)
  );
}

interface PlacementSearch {
  levels: readonly WarehouseMapLevel[];
  locationById: MapLocations;
  matchedVariantIds: ReadonlySet<string>;
  productByVariantId: ReadonlyMap<string, MapProductOption>;
  fallbackProductLabel: string;
  preferredLocationId?: string | null;
}

export function findMapPlacements({
  levels,
  locationById,
  matchedVariantIds,
  productByVariantId,
  fallbackProductLabel,
  preferredLocationId,
}: PlacementSearch): MapPlacementHit[] {
  if (matchedVariantIds.size === 0) return [];
  const labelOf = (variantId: string) => productByVariantId.get(variantId)?.label ?? fallbackProductLabel;
  return levels
    .filter(({ locationId }) => locationById.has(locationId))
    .sort((left, right) => compareLevelsForSearch(left, right, locationById, preferredLocationId))
    .flatMap((level) =>
      level.cells.flatMap(({ row, column, variantIds }): MapPlacementHit[] => {
        const found = variantIds.filter((variantId) => matchedVariantIds.has(variantId));
        if (found.length === 0) return [];
        const { id: levelId, label: levelLabel, locationId } = level;
        const locationLabel = locationById.get(locationId)?.label ?? '';
        const labels = found.map(labelOf);
        return [{ locationId, locationLabel, levelId, levelLabel, row, column, labels }];
      }),
    );
}

export function groupPlacementHitsByLocation(hits: readonly MapPlacementHit[]): MapPlacementGroup[] {
  return [...groupBy(hits, ({ locationId }) => locationId)].map(([locationId, matches]) => ({
    locationId,
    locationLabel: matches[0]?.locationLabel ?? '',
    matches,
  }));
}
