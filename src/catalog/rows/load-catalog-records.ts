import type { Product, ProductVariant } from '../../domain/records/products';
import type { Sale, SaleLine } from '../../domain/records/sales';
import type { LocalCurrentStoreContext } from '../../domain/records/session';
import type { StoreLocationAccess } from '../../domain/records/stores';
import type { StockSources } from '../../inventory/stock-figures';
import { emptyStockOverview } from '../../inventory/stock-overview';
import { loadStockSyncTrustByVariant, type StockSyncTrustByVariant } from '../../inventory/stock-trust';
import { sortLocationsByStorePreference } from '../../inventory/store-locations';
import { loadStockOverview, type StockOverview } from '../../store/other-stores';
import { loadOverlayPendingChanges } from '../../store/overlay';
import {
  loadLocalProducts,
  loadLocalProductVariants,
  loadLocalSaleLines,
  loadLocalSales,
  loadLocalStockLocations,
  loadLocalStockMovements,
  loadLocalStoreLocationAccess,
  loadLocalStoreStoragePreferences,
  loadLocalStores,
  loadStockAvailabilityProjections,
} from '../../store/table-readers';

export interface CatalogRecords extends StockSources {
  products: readonly Product[];
  variants: readonly ProductVariant[];
  storeLocationAccess: readonly StoreLocationAccess[];
  sales: readonly Sale[];
  saleLines: readonly SaleLine[];
  stockSyncTrustByVariant: StockSyncTrustByVariant;
  /** What the server tells a seller of other stores; an owner's device holds it all. */
  overview: StockOverview;
}

export async function loadCatalogRecords(
  currentStoreContext: LocalCurrentStoreContext | null,
  isOwner: boolean,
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
  const [
    products,
    variants,
    locations,
    stores,
    preferences,
    storeLocationAccess,
    movements,
    sales,
    saleLines,
    overview,
  ] = await Promise.all([
    loadLocalProducts(pendingChanges),
    loadLocalProductVariants(pendingChanges),
    loadLocalStockLocations(pendingChanges),
    loadLocalStores(pendingChanges),
    loadLocalStoreStoragePreferences(pendingChanges),
    loadLocalStoreLocationAccess(pendingChanges),
    // By far the largest table, and not looked at where the server sends the figures.
    isProjected ? [] : loadLocalStockMovements(pendingChanges),
    loadLocalSales(pendingChanges),
    loadLocalSaleLines(pendingChanges),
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
    sales,
    saleLines,
    stockAvailabilityProjections,
    stockSyncTrustByVariant,
    overview,
  };
}
