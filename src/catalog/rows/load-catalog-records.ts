import type { LocalPendingChange } from '../../domain/commands/sync-records';
import { type DayKey, toDayKey } from '../../domain/format/days';
import type { LocalCurrentStoreContext } from '../../domain/records/session';
import type { StoreLocationAccess } from '../../domain/records/stores';
import type { StockSources } from '../../inventory/stock-figures';
import { emptyStockOverview } from '../../inventory/stock-overview';
import { loadStockSyncTrustByVariant, type StockSyncTrustByVariant } from '../../inventory/stock-trust';
import { sortLocationsByStorePreference } from '../../inventory/store-locations';
import { type Goods, loadAllGoods, loadCurrentGoods, withProducts } from '../../store/figures/current-goods';
import { loadSoldOfGoods, type SoldSums } from '../../store/figures/sold-sums';
import { loadStockOfGoods } from '../../store/figures/stock-sums';
import { loadStockOverview, type StockOverview } from '../../store/other-stores';
import { loadOverlayPendingChanges } from '../../store/overlay';
import {
  loadLocalStockLocations,
  loadLocalStoreLocationAccess,
  loadLocalStoreStoragePreferences,
  loadLocalStores,
  loadStockAvailabilityProjections,
} from '../../store/table-readers';

export interface CatalogRecords extends StockSources, Goods {
  /** Whether archived goods are among them. */
  withArchive: boolean;
  storeLocationAccess: readonly StoreLocationAccess[];
  sold: SoldSums;
  today: DayKey;
  stockSyncTrustByVariant: StockSyncTrustByVariant;
  /** What the server tells a seller of other stores; an owner's device holds it all. */
  overview: StockOverview;
}

export interface CatalogRequest {
  currentStore: LocalCurrentStoreContext | null;
  isOwner: boolean;
  /** After ten years that is most of what there ever was. */
  withArchive: boolean;
  /** One that is asked for by name, archived or not. */
  productId?: string | null;
  today?: DayKey;
}

export async function loadCatalogRecords({
  currentStore,
  isOwner,
  withArchive,
  productId = null,
  today = toDayKey(Date.now()),
}: CatalogRequest): Promise<CatalogRecords> {
  const [pendingChanges, stockSyncTrustByVariant] = await Promise.all([
    loadOverlayPendingChanges(),
    loadStockSyncTrustByVariant(),
  ]);
  const storeId = currentStore?.storeId ?? null;
  const projections =
    isOwner || storeId === null ? [] : await loadStockAvailabilityProjections(pendingChanges);
  const stockAvailabilityProjections = projections.filter((projection) => projection.storeId === storeId);
  const isProjected = stockAvailabilityProjections.length > 0;
  const loadingGoods = withArchive
    ? loadAllGoods(pendingChanges)
    : loadCurrentGoodsWith(productId, pendingChanges);
  const [goods, locations, stores, preferences, storeLocationAccess, movements, sold, overview] =
    await Promise.all([
      loadingGoods,
      loadLocalStockLocations(pendingChanges),
      loadLocalStores(pendingChanges),
      loadLocalStoreStoragePreferences(pendingChanges),
      loadLocalStoreLocationAccess(pendingChanges),
      // By far the largest table, and not looked at where the server sends the figures.
      isProjected ? [] : loadStockOfGoods(loadingGoods, pendingChanges),
      loadSoldOfGoods(loadingGoods, pendingChanges, today),
      isOwner ? emptyStockOverview : loadStockOverview(undefined, pendingChanges),
    ]);
  return {
    ...goods,
    withArchive,
    locations: sortLocationsByStorePreference({
      locations,
      stores,
      preferences,
      currentStoreContext: currentStore,
    }),
    stores,
    storeLocationAccess,
    // Without the time at which it was worked out, so that the same store stays the same.
    currentStoreContext: currentStore && { storeId, source: currentStore.source },
    movements,
    sold,
    today,
    stockAvailabilityProjections,
    stockSyncTrustByVariant,
    overview,
  };
}

async function loadCurrentGoodsWith(
  productId: string | null,
  pendingChanges: readonly LocalPendingChange[],
): Promise<Goods> {
  return withProducts([productId], await loadCurrentGoods(pendingChanges), pendingChanges);
}
