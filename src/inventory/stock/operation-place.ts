import type { LocalPendingChange } from '../../domain/commands/sync-records';
import type { Writer } from '../../session/begin-write';
import { loadLocalStockLocations, loadLocalStores } from '../../store/table-readers';
import type { CommandRequest } from '../../sync/queue/sync-command';
import { findStockOperationLocation, requireStockOperationStore } from '../operation-store';

export interface OperationPlace {
  locationId: string;
  storeId: string | null;
  /** Go first: the demo may not have stored the shop's own place yet. */
  placeCommands: CommandRequest[];
}

/** Where goods are received or counted; without a place asked for, the current store's own. */
export async function loadOperationPlace(
  wantedLocationId: string | null,
  { session, storeContext }: Pick<Writer, 'session' | 'storeContext'>,
  pendingChanges: readonly LocalPendingChange[],
): Promise<OperationPlace> {
  const [locations, stores] = await Promise.all([
    loadLocalStockLocations(pendingChanges),
    loadLocalStores(pendingChanges),
  ]);
  const location = findStockOperationLocation({
    locationId: wantedLocationId,
    locations,
    stores,
    currentStoreContext: storeContext,
  });
  if (!location) throw new Error('Локация не найдена.');
  const isStored = session !== null || locations.includes(location);
  return {
    locationId: location.id,
    storeId: requireStockOperationStore(storeContext, stores),
    placeCommands: isStored ? [] : [{ type: 'location.update', payload: { location } }],
  };
}
