import type { StockOverviewStore } from '../domain/records/projections';

/** Pieces in a store's own place are its own; those in a warehouse belong to whoever moves them. */
export function movementStoreIdForLocation(
  locationId: string,
  stores: readonly Pick<StockOverviewStore, 'id' | 'status' | 'primaryStockLocationId'>[],
  initiatingStoreId: string | null,
): string | null {
  const owner = stores.find(
    (store) => store.status === 'active' && store.primaryStockLocationId === locationId,
  );
  return owner?.id ?? initiatingStoreId;
}
