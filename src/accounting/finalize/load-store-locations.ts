import type { LocalPendingChange } from '../../domain/commands/sync-records';
import { defaultStoreLocationId, type StockLocation } from '../../domain/records/locations';
import type { Store } from '../../domain/records/stores';
import { loadRecordsWhere, loadRecordsWhereEither } from '../../store/table-readers';

/** The store that sells, with the place where its goods lie. */
export async function loadStoreLocations(
  currentStoreId: string | null,
  pendingChanges: readonly LocalPendingChange[],
): Promise<{ stores: Store[]; locations: StockLocation[] }> {
  if (currentStoreId === null) {
    // Without stores, as in the demo, the shop is a location of its own kind.
    const isShop = { key: ['store'], kind: ['store'], id: [defaultStoreLocationId] };
    return { stores: [], locations: await loadRecordsWhereEither('stockLocations', isShop, pendingChanges) };
  }
  const stores = await loadRecordsWhere('stores', 'id', [currentStoreId], pendingChanges);
  const primaryIds = stores.map(({ primaryStockLocationId }) => primaryStockLocationId);
  return { stores, locations: await loadRecordsWhere('stockLocations', 'id', primaryIds, pendingChanges) };
}
