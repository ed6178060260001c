import { isStoreLocation, type StockLocation } from '../../domain/records/locations';
import type { WarehouseMapLevel } from '../../domain/records/warehouse-map';
import { countMapPlacements } from '../stock/delete-location';

/** The shops first, then the warehouses in the order that the owner gave them. */
export function orderStorageLocations(locations: readonly StockLocation[]): {
  stores: StockLocation[];
  warehouses: StockLocation[];
} {
  return {
    stores: locations.filter(isStoreLocation),
    warehouses: locations
      .filter((location) => !isStoreLocation(location))
      .sort((left, right) => left.sortOrder - right.sortOrder),
  };
}

export interface DeletionRule {
  canDelete: boolean;
  reason: 'hasMovements' | 'hasPlacements' | 'hasEmptyLevels' | 'empty';
}

export function deletionRuleOf(
  locationId: string,
  movedLocationIds: ReadonlySet<string>,
  levels: readonly WarehouseMapLevel[],
): DeletionRule {
  const ownLevels = levels.filter((level) => level.locationId === locationId);
  if (movedLocationIds.has(locationId)) return { canDelete: false, reason: 'hasMovements' };
  if (countMapPlacements(ownLevels) > 0) return { canDelete: false, reason: 'hasPlacements' };
  return { canDelete: true, reason: ownLevels.length > 0 ? 'hasEmptyLevels' : 'empty' };
}
