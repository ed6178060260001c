import { loadOverlayPendingChanges } from '../../store/overlay';
import { locationOf } from '../../store/stock-balances';
import {
  loadLocalProducts,
  loadLocalProductVariants,
  loadLocalStockLocations,
  loadLocalStockMovements,
  loadLocalStores,
  loadLocalWarehouseMapLevels,
  loadStockAvailabilityProjections,
} from '../../store/table-readers';
import { resolveStockSources, type StockSources } from '../stock-figures';

export type Storage = Awaited<ReturnType<typeof loadStorage>>;

/** An owner's phone holds every movement; a seller is told what lies where. */
export async function loadStorage(
  currentStoreContext: StockSources['currentStoreContext'],
  isOwner: boolean,
) {
  const pendingChanges = await loadOverlayPendingChanges();
  const [locations, stores, levels, products, variants, movements, stockAvailabilityProjections] =
    await Promise.all([
      loadLocalStockLocations(pendingChanges),
      loadLocalStores(pendingChanges),
      loadLocalWarehouseMapLevels(pendingChanges),
      loadLocalProducts(pendingChanges),
      loadLocalProductVariants(pendingChanges),
      loadLocalStockMovements(pendingChanges),
      isOwner ? [] : loadStockAvailabilityProjections(pendingChanges),
    ]);
  const { stockByLocation } = resolveStockSources({
    currentStoreContext,
    stores,
    locations,
    movements,
    stockAvailabilityProjections,
    stockScope: isOwner ? 'all-visible' : 'current-store',
  });
  return {
    locations,
    stores,
    levels,
    products,
    variants,
    stockByLocation,
    movedLocationIds: new Set(movements.map(locationOf)),
  };
}
