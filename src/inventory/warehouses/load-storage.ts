import type { StockLocation } from '../../domain/records/locations';
import type { Store } from '../../domain/records/stores';
import { whileSameRows } from '../../domain/while-same-rows';
import { type Goods, loadCurrentGoods } from '../../store/figures/current-goods';
import { loadStockSums } from '../../store/figures/stock-sums';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { locationOf } from '../../store/stock-balances';
import {
  loadLocalStockLocations,
  loadLocalStores,
  loadStockAvailabilityProjections,
} from '../../store/table-readers';
import { type PlacedStockSources, stockByVariantAndPlace } from '../stock-figures';

export interface Storage extends Goods {
  locations: readonly StockLocation[];
  stores: readonly Store[];
  stock: ReturnType<typeof sumStock>;
}

// Each tap on the map waits for the server as a change, and has all of this read again. What the tap leaves alone stays
// the same object: the sums of a year are only made anew when pieces have moved.
const sumStock = whileSameRows((sources: PlacedStockSources) => ({
  byVariantAndPlace: stockByVariantAndPlace(sources),
  movedLocationIds: new Set(sources.movements.map(locationOf)),
}));
const keepStorage = whileSameRows((storage: Storage) => storage);

/** All but the map, which changes with every tap. An owner's phone holds every movement; a seller is told the stock. */
export async function loadStorage(
  currentStoreContext: PlacedStockSources['currentStoreContext'],
  isOwner: boolean,
): Promise<Storage> {
  const pendingChanges = await loadOverlayPendingChanges();
  const [locations, stores, goods, movements, stockAvailabilityProjections] = await Promise.all([
    loadLocalStockLocations(pendingChanges),
    loadLocalStores(pendingChanges),
    loadCurrentGoods(pendingChanges),
    loadStockSums(pendingChanges),
    isOwner ? [] : loadStockAvailabilityProjections(pendingChanges),
  ]);
  const stock = sumStock({
    currentStoreContext,
    movements,
    stockAvailabilityProjections,
    stockScope: isOwner ? 'all-visible' : 'current-store',
  });
  return keepStorage({ locations, stores, ...goods, stock });
}
