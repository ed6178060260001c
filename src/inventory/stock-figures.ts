import { currentStockLocationId, type StockLocation } from '../domain/records/locations';
import type { StockAvailabilityProjection } from '../domain/records/projections';
import type { LocalCurrentStoreContext } from '../domain/records/session';
import type { StockMovement } from '../domain/records/stock';
import type { Store } from '../domain/records/stores';
import {
  projectedStockByVariant,
  stockBalanceByVariant,
  warehouseContainerIds,
} from '../store/stock-balances';
import { isInCurrentStore } from '../store/store-scope';

export interface StockSources {
  currentStoreContext: LocalCurrentStoreContext | null;
  stores: readonly Store[];
  locations: readonly StockLocation[];
  movements: readonly StockMovement[];
  stockAvailabilityProjections: readonly StockAvailabilityProjection[];
}

/** Whole pieces; a variant that is missing from a map has none. */
export interface SaleStockFigures {
  storeLocationId: string | null;
  scopedMovements: readonly StockMovement[];
  storeStockByVariant: ReadonlyMap<string, number>;
  warehouseStockByVariant: ReadonlyMap<string, number>;
}

/**
 * The server's figures win as soon as the store has any. What this device sold since is then not taken off
 * them until the next pull; the trust badge says so.
 */
export function computeStoreAndWarehouseStock({
  currentStoreContext,
  stores,
  locations,
  movements,
  stockAvailabilityProjections,
}: StockSources): SaleStockFigures {
  const storeLocationId = currentStockLocationId({ currentStoreContext, stores, locations });
  const scopedMovements = currentStoreContext
    ? movements.filter((movement) => isInCurrentStore(movement, currentStoreContext))
    : movements;
  const storeId = currentStoreContext?.storeId;
  const projections = storeId
    ? stockAvailabilityProjections.filter((projection) => projection.storeId === storeId)
    : [];
  const stockAt = (locationIds: readonly string[]) =>
    projections.length > 0
      ? projectedStockByVariant(projections, { locationIds })
      : stockBalanceByVariant(scopedMovements, { locationIds });
  return {
    storeLocationId,
    scopedMovements,
    storeStockByVariant: storeLocationId === null ? new Map() : stockAt([storeLocationId]),
    warehouseStockByVariant: stockAt(warehouseContainerIds(locations)),
  };
}
