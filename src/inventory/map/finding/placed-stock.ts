import { groupBy } from '../../../domain/collections';
import { compareRussianTexts } from '../../../domain/format/collation';
import { sumSafeIntegers } from '../../../domain/format/integers';
import type { WarehouseMapLevel } from '../../../domain/records/warehouse-map';
import { type MapProductOption, optionsWithWords } from './map-product-options';
import type { MapLocation, MapLocations } from './map-search';

/** Pieces on hand by variant and location. */
export type MapStock = ReadonlyMap<string, ReadonlyMap<string, number>>;

/** Where the map shows each product. */
export interface MapPlacementStats {
  /** In how many cells. */
  countByVariantId: ReadonlyMap<string, number>;
  locationsByVariantId: ReadonlyMap<string, ReadonlySet<string>>;
}

export interface UnplacedStockEntry {
  variantId: string;
  label: string;
  /** The warehouses that have it but show it nowhere. */
  locations: { locationId: string; label: string; onHand: number }[];
  totalOnHand: number;
}

export function mapPlacementStats(
  levels: readonly WarehouseMapLevel[],
  locationById: MapLocations,
): MapPlacementStats {
  const placements = levels
    .filter(({ locationId }) => locationById.has(locationId))
    .flatMap(({ cells, locationId }) =>
      cells.flatMap(({ variantIds }) => variantIds.map((variantId) => ({ variantId, locationId }))),
    );
  const byVariant = groupBy(placements, ({ variantId }) => variantId);
  const entries = [...byVariant];
  return {
    countByVariantId: new Map(entries.map(([variantId, places]) => [variantId, places.length])),
    locationsByVariantId: new Map(
      entries.map(([variantId, places]) => [variantId, new Set(places.map(({ locationId }) => locationId))]),
    ),
  };
}

export function hasWarehouseStock(warehouses: readonly MapLocation[], stock: MapStock): boolean {
  return [...stock.values()].some((onHand) => warehouses.some(({ id }) => onHand.has(id)));
}

interface UnplacedStockSearch {
  productOptions: readonly MapProductOption[];
  stockByVariantLocation: MapStock;
  placementStats: MapPlacementStats;
  warehouseLocations: readonly MapLocation[];
  limit?: number;
}

/** Largest stock first. A product that one warehouse shows on its map can still lie unplaced in another. */
export function listUnplacedWarehouseStock({
  productOptions,
  stockByVariantLocation,
  placementStats: { locationsByVariantId },
  warehouseLocations,
  limit,
}: UnplacedStockSearch): UnplacedStockEntry[] {
  const entries = productOptions.flatMap(({ variantId, label }): UnplacedStockEntry[] => {
    const onHandAt = stockByVariantLocation.get(variantId);
    const placedAt = locationsByVariantId.get(variantId);
    const locations = warehouseLocations.flatMap(({ id, label: locationLabel }) => {
      const onHand = onHandAt?.get(id) ?? 0;
      return onHand > 0 && !placedAt?.has(id) ? [{ locationId: id, label: locationLabel, onHand }] : [];
    });
    if (locations.length === 0) return [];
    const pieces = locations.map(({ onHand }) => onHand);
    return [
      { variantId, label, locations, totalOnHand: sumSafeIntegers(pieces, 'Unplaced warehouse stock total') },
    ];
  });
  return entries
    .sort(
      (left, right) => right.totalOnHand - left.totalOnHand || compareRussianTexts(left.label, right.label),
    )
    .slice(0, limit);
}

/** One warehouse's part of the unplaced stock. */
export interface UnplacedHere {
  variantId: string;
  label: string;
  onHand: number;
}

export function unplacedStockAt(entries: readonly UnplacedStockEntry[], locationId: string): UnplacedHere[] {
  return entries
    .flatMap(({ variantId, label, locations }) => {
      const here = locations.find((location) => location.locationId === locationId);
      return here ? [{ variantId, label, onHand: here.onHand }] : [];
    })
    .sort((left, right) => right.onHand - left.onHand || compareRussianTexts(left.label, right.label));
}

const suggestionLimit = 8;

interface SuggestionSearch {
  productOptions: readonly MapProductOption[];
  query: string;
  /** What stands in the shelf already. */
  selectedVariantIds?: readonly string[];
  preferredLocationId?: string | null;
  stockByVariantLocation?: MapStock;
  placementLocationsByVariantId?: ReadonlyMap<string, ReadonlySet<string>>;
  limit?: number;
}

/** First what this warehouse has, and of that first what has no place in it yet. */
export function rankProductSuggestions({
  productOptions,
  query,
  selectedVariantIds = [],
  preferredLocationId,
  stockByVariantLocation,
  placementLocationsByVariantId,
  limit = suggestionLimit,
}: SuggestionSearch): MapProductOption[] {
  const found = optionsWithWords(productOptions, query).filter(
    ({ variantId }) => !selectedVariantIds.includes(variantId),
  );
  if (!preferredLocationId) return found.slice(0, limit);
  return found
    .map((option) => {
      const onHand = stockByVariantLocation?.get(option.variantId)?.get(preferredLocationId) ?? 0;
      const isPlaced = placementLocationsByVariantId?.get(option.variantId)?.has(preferredLocationId);
      return { option, onHand, score: (onHand > 0 ? 2 : 0) + (isPlaced ? 0 : 1) };
    })
    .sort((left, right) => right.score - left.score || right.onHand - left.onHand)
    .slice(0, limit)
    .map(({ option }) => option);
}
