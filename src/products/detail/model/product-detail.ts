import { labelCatalogLocations } from '../../../catalog/list/catalog-location-options';
import {
  buildProductDetailSummary,
  type ProductDetailSummary,
} from '../../../catalog/summary/product-detail-summary';
import type { ProductHistorySources } from '../../../catalog/summary/product-history';
import type { UiLocale } from '../../../domain/text/translate';
import type { StockSources } from '../../../inventory/stock-figures';
import { withOtherStores } from '../../../inventory/stock-overview';
import type { StockSyncTrustByVariant } from '../../../inventory/stock-trust';
import type { ProductDetailRecords } from './load-product-detail';

export interface ProductDetail {
  /** An owner's counts the whole business, a seller's his store: what can be sold and booked there. */
  summary: ProductDetailSummary;
  /** What the figures on the screen say; for a seller too they count other stores, as far as the server tells him. */
  stock: VisibleStock;
  coversAllStores: boolean;
  /** Of the product and of all that were merged into it. */
  variantIds: string[];
  /** Where stock can be booked; the places stand in the order of the current store. */
  places: Pick<StockSources, 'locations' | 'stores' | 'currentStoreContext'>;
  /** Whose movements the summary counts, and what their places are called. */
  historyScope: Omit<ProductHistorySources, 'movements' | 'purchaseReceipts'>;
}

export type VisibleStock = Pick<
  ProductDetailSummary,
  'totalOnHand' | 'warehouseOnHand' | 'locationRows' | 'variantRows'
>;

export function buildProductDetail(
  records: ProductDetailRecords,
  stockSyncTrustByVariant: StockSyncTrustByVariant,
  isOwner: boolean,
  locale: UiLocale,
): ProductDetail {
  const { variants, locations, stores, currentStoreContext, overview } = records;
  const ownSources = {
    ...records,
    // As they are called in conversation: the place of a store by the store's name.
    locations: labelCatalogLocations(locations, { stores, currentStoreContext: null }, locale),
    stockScope: isOwner ? ('all-visible' as const) : ('current-store' as const),
    stockSyncTrustByVariant,
  };
  const businessSources = isOwner ? null : withOtherStores(ownSources, overview);
  const summary = buildProductDetailSummary(ownSources);
  return {
    summary,
    stock: businessSources ? buildProductDetailSummary(businessSources) : summary,
    coversAllStores: isOwner || businessSources !== null,
    variantIds: variants.map(({ id }) => id),
    places: { locations, stores, currentStoreContext },
    historyScope: ownSources,
  };
}
