import type { LocalPendingChange } from '../../domain/commands/sync-records';
import type { StockLocation } from '../../domain/records/locations';
import type { LocalCurrentStoreContext } from '../../domain/records/session';
import { movementStoreIdForLocation } from '../../inventory/movement-stores';
import { requireStockOperationStore } from '../../inventory/operation-store';
import { loadLocalStores, loadRecordsWhere } from '../../store/table-readers';
import { refusal } from '../rules/refusal-texts';

/** Pieces in a store's own place are its own, those in a warehouse belong to the current store. */
export async function resolveStockOperationStore(
  locationId: string,
  storeContext: LocalCurrentStoreContext | null,
  pendingChanges: readonly LocalPendingChange[],
): Promise<string | null> {
  const stores = await loadLocalStores(pendingChanges);
  return (
    movementStoreIdForLocation(locationId, stores, null) ?? requireStockOperationStore(storeContext, stores)
  );
}

export async function requireActiveLocation(
  locationId: string,
  pendingChanges: readonly LocalPendingChange[],
): Promise<StockLocation> {
  const [location] = await loadRecordsWhere('stockLocations', 'id', [locationId], pendingChanges);
  if (!location?.isActive) throw refusal('placeGone');
  return location;
}
