import { type DayKey, toDayKey } from '../../domain/format/days';
import type { Product, ProductVariant } from '../../domain/records/products';
import type { LocalCurrentStoreContext } from '../../domain/records/session';
import type { StoreLocationAccess } from '../../domain/records/stores';
import type { StockSources } from '../../inventory/stock-figures';
import { emptyStockOverview } from '../../inventory/stock-overview';
import { loadStockSyncTrustByVariant, type StockSyncTrustByVariant } from '../../inventory/stock-trust';
import { sortLocationsByStorePreference } from '../../inventory/store-locations';
import { loadStockOverview, type StockOverview } from '../../store/other-stores';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { loadSoldSums, type SoldSums } from '../../store/sold-sums';
import { loadStockSums } from '../../store/stock-sums';
import {
  loadLocalProducts,
  loadLocalProductVariants,
  loadLocalStockLocations,
  loadLocalStoreLocationAccess,
  loadLocalStoreStoragePreferences,
  loadLocalStores,
  loadStockAvailabilityProjections,
} from '../../store/table-readers';

export interface CatalogRecords extends StockSources {
  products: readonly Product[];
  variants: readonly ProductVariant[];
  storeLocationAccess: readonly StoreLocationAccess[];
  sold: SoldSums;
  today: DayKey;
  stockSyncTrustByVariant: StockSyncTrustByVariant;
  /** What the server tells a seller of other stores; an owner's device holds it all. */
  overview: StockOverview;
}

export async function loadCatalogRecords(
  currentStoreContext: LocalCurrentStoreContext | null,
  isOwner: boolean,
  today = toDayKey(Date.now()),
): Promise<CatalogRecords> {
  const [pendingChanges, stockSyncTrustByVariant] = await Promise.all([
    loadOverlayPendingChanges(),
    loadStockSyncTrustByVariant(),
  ]);
  const storeId = currentStoreContext?.storeId ?? null;
  const projections =
    isOwner || storeId === null ? [] : await loadStockAvailabilityProjections(pendingChanges);
  const stockAvailabilityProjections = projections.filter((projection) => projection.storeId === storeId);
  const isProjected = stockAvailabilityProjections.length > 0;
  const [products, variants, locations, stores, preferences, storeLocationAccess, movements, sold, overview] =
    await Promise.all([
      loadLocalProducts(pendingChanges),
      loadLocalProductVariants(pendingChanges),
      loadLocalStockLocations(pendingChanges),
      loadLocalStores(pendingChanges),
      loadLocalStoreStoragePreferences(pendingChanges),
      loadLocalStoreLocationAccess(pendingChanges),
      // By far the largest table, and not looked at where the server sends the figures.
      isProjected ? [] : loadStockSums(pendingChanges),
      loadSoldSums(pendingChanges, today),
      isOwner ? emptyStockOverview : loadStockOverview(),
    ]);
  return {
    products,
    variants,
    locations: sortLocationsByStorePreference({ locations, stores, preferences, currentStoreContext }),
    stores,
    storeLocationAccess,
    // Without the time at which it was worked out, so that the same store stays the same.
    currentStoreContext: currentStoreContext && { storeId, source: currentStoreContext.source },
    movements,
    sold,
    today,
    stockAvailabilityProjections,
    stockSyncTrustByVariant,
    overview,
  };
}
