import type { LocalPendingChange } from '../../domain/commands/sync-records';
import {
  defaultStoreLocationId,
  type StockLocation,
  stockLocationSchema,
} from '../../domain/records/locations';
import type { Store } from '../../domain/records/stores';
import { posDatabase } from '../../store/database';
import {
  loadRecordsWhere,
  loadRecordsWithPendingChanges,
  readRecordsByIds,
  readRecordsWhereAnyOf,
} from '../../store/table-readers';

type PendingChanges = readonly LocalPendingChange[];

/** The store that sells, with the place where its goods lie. */
export async function loadStoreLocations(
  currentStoreId: string | null,
  pendingChanges: PendingChanges,
): Promise<{ stores: Store[]; locations: StockLocation[] }> {
  if (currentStoreId === null)
    return { stores: [], locations: await loadPlainStoreLocations(pendingChanges) };
  const stores = await loadRecordsWhere('stores', 'id', [currentStoreId], pendingChanges);
  const primaryIds = stores.map(({ primaryStockLocationId }) => primaryStockLocationId);
  return { stores, locations: await loadRecordsWhere('stockLocations', 'id', primaryIds, pendingChanges) };
}

/** Without stores, as in the demo, the shop is a location of its own kind. */
function loadPlainStoreLocations(pendingChanges: PendingChanges): Promise<StockLocation[]> {
  const { stockLocations } = posDatabase;
  return loadRecordsWithPendingChanges({
    loadConfirmed: async () => [
      ...(await readRecordsWhereAnyOf(stockLocations, 'key', ['store'])),
      ...(await readRecordsWhereAnyOf(stockLocations, 'kind', ['store'])),
      ...(await readRecordsByIds(stockLocations, [defaultStoreLocationId])),
    ],
    pendingChanges,
    table: 'stockLocations',
    parseRecord: (payload) => stockLocationSchema.parse(payload),
    isInScope: ({ id, key, kind }) => key === 'store' || kind === 'store' || id === defaultStoreLocationId,
  });
}
