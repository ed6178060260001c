import type { Product, ProductVariant } from '../../../domain/records/products';
import type { LocalCurrentStoreContext } from '../../../domain/records/session';
import type { StockSources } from '../../../inventory/stock-figures';
import { emptyStockOverview } from '../../../inventory/stock-overview';
import { sortLocationsByStorePreference } from '../../../inventory/store-locations';
import { loadMovedPieces } from '../../../store/figures/variant-stock';
import { loadStockOverview, type StockOverview } from '../../../store/other-stores';
import { loadOverlayPendingChanges } from '../../../store/overlay';
import {
  loadLocalStockLocations,
  loadLocalStoreStoragePreferences,
  loadLocalStores,
  loadRecordsWhere,
  loadRecordsWhereEither,
  loadStockAvailabilityProjections,
} from '../../../store/table-readers';

export interface ProductDetailRecords extends StockSources {
  product: Product;
  /** With those of the products that were merged into it. */
  variants: ProductVariant[];
  /** What the server tells a seller of other stores; an owner's device holds it all. */
  overview: StockOverview;
}

/** Null when there is no such product. Under the id of a merged product stands the one that it was merged into. */
export async function loadProductDetail(
  productId: string,
  currentStoreContext: LocalCurrentStoreContext | null,
  isOwner: boolean,
): Promise<ProductDetailRecords | null> {
  const pendingChanges = await loadOverlayPendingChanges();
  const [opened] = await loadRecordsWhere('products', 'id', [productId], pendingChanges);
  if (!opened) return null;
  const mainId = opened.mergedIntoProductId ?? opened.id;
  const [family, locations, stores, preferences] = await Promise.all([
    loadRecordsWhereEither('products', { id: [mainId], mergedIntoProductId: [mainId] }, pendingChanges),
    loadLocalStockLocations(pendingChanges),
    loadLocalStores(pendingChanges),
    loadLocalStoreStoragePreferences(pendingChanges),
  ]);
  const product = family.find(({ id }) => id === mainId);
  if (!product) return null;

  const familyIds = family.map(({ id }) => id);
  const variants = await loadRecordsWhere('productVariants', 'productId', familyIds, pendingChanges);
  const variantIds = variants.map(({ id }) => id);
  const storeId = currentStoreContext?.storeId ?? null;
  const [movements, projections, overview] = await Promise.all([
    loadMovedPieces(variantIds, pendingChanges),
    isOwner || storeId === null ? [] : loadStockAvailabilityProjections(pendingChanges, variantIds),
    isOwner ? emptyStockOverview : loadStockOverview(variantIds, pendingChanges),
  ]);
  return {
    product,
    variants,
    locations: sortLocationsByStorePreference({ locations, stores, preferences, currentStoreContext }),
    stores,
    currentStoreContext,
    movements,
    stockAvailabilityProjections: projections.filter((projection) => projection.storeId === storeId),
    overview,
  };
}
