// What one product is, and where its pieces lie.
import { compareRussianTexts, compareTexts } from '../../domain/format/collation';
import { sumSafeIntegers } from '../../domain/format/integers';
import { currentStockLocationId, type LocationKind } from '../../domain/records/locations';
import { livingVariants, pickCanonicalVariant } from '../../domain/records/merged-goods';
import { formatVariantLabel } from '../../domain/records/names';
import type { Product, ProductVariant } from '../../domain/records/products';
import {
  resolveStockSources,
  type StockFigures,
  type StockScope,
  type StockSources,
} from '../../inventory/stock-figures';
import {
  type StockSyncTrust,
  type StockSyncTrustByVariant,
  strongestStockSyncTrust,
} from '../../inventory/stock-trust';
import { type AccountingFacts, accountingFactsOf } from '../accounting-facts';

export interface ProductDetailSummary extends AccountingFacts {
  product: Product;
  piecesPerPack: number | null;
  totalOnHand: number;
  storeOnHand: number;
  warehouseOnHand: number;
  stockSyncTrust: StockSyncTrust | null;
  currentStoreLocationId: string | null;
  variantRows: ProductVariantRow[];
  locationRows: ProductLocationRow[];
}

export interface ProductVariantRow {
  id: string;
  color: string | null;
  sizeRangeText: string | null;
  variantLabel: string;
  isActive: boolean;
  storeOnHand: number;
  warehouseOnHand: number;
  totalOnHand: number;
  stockSyncTrust: StockSyncTrust | null;
  onHandByLocationId: Readonly<Record<string, number>>;
}

export interface ProductLocationRow {
  locationId: string;
  locationLabel: string;
  kind: LocationKind;
  /** Of the store whose own place this is. */
  storeId: string | null;
  storeName: string | null;
  storeColor: string | null;
  isCurrentStore: boolean;
  /** No longer in use, though goods may still lie there. */
  isHidden: boolean;
  quantity: number;
}

export interface ProductDetailSources extends StockSources {
  product: Product;
  /** With those of the products that were merged into it, which count here as well. */
  variants: readonly ProductVariant[];
  stockScope?: StockScope | undefined;
  stockSyncTrustByVariant?: StockSyncTrustByVariant | undefined;
}

export function buildProductDetailSummary(sources: ProductDetailSources): ProductDetailSummary {
  const { product, variants, stockSyncTrustByVariant } = sources;
  const figures = resolveStockSources(sources);
  const ownVariants = livingVariants(variants).filter(({ productId }) => productId === product.id);
  const currentStoreLocationId = currentStockLocationId(sources);
  const variantIds = new Set(variants.map(({ id }) => id));
  const onHand = (byVariant: ReadonlyMap<string, number>, label: string) =>
    sumSafeIntegers(
      variants.map(({ id }) => byVariant.get(id) ?? 0),
      label,
    );
  return {
    product,
    ...accountingFactsOf(ownVariants),
    piecesPerPack: pickCanonicalVariant(ownVariants)?.piecesPerPack ?? null,
    totalOnHand: onHand(figures.stockByVariant, 'Product on-hand quantity'),
    storeOnHand: onHand(figures.storeStockByVariant, 'Product store quantity'),
    warehouseOnHand: onHand(figures.warehouseStockByVariant, 'Product warehouse quantity'),
    stockSyncTrust: strongestStockSyncTrust(variantIds, stockSyncTrustByVariant),
    currentStoreLocationId,
    variantRows: buildVariantRows(ownVariants, figures, sources),
    locationRows: buildLocationRows(figures, sources),
  };
}

function buildVariantRows(
  variants: readonly ProductVariant[],
  figures: StockFigures,
  { locations, stockSyncTrustByVariant }: ProductDetailSources,
): ProductVariantRow[] {
  return variants
    .map(({ id, color, sizeRangeText, isActive }) => ({
      id,
      color,
      sizeRangeText,
      variantLabel: formatVariantLabel(color, sizeRangeText),
      isActive,
      storeOnHand: figures.storeStockByVariant.get(id) ?? 0,
      warehouseOnHand: figures.warehouseStockByVariant.get(id) ?? 0,
      totalOnHand: figures.stockByVariant.get(id) ?? 0,
      stockSyncTrust: stockSyncTrustByVariant?.get(id) ?? null,
      onHandByLocationId: Object.fromEntries(
        locations.map((location) => [location.id, figures.stockByLocation.get(id)?.get(location.id) ?? 0]),
      ),
    }))
    .sort(
      (left, right) =>
        Number(right.isActive) - Number(left.isActive) ||
        compareRussianTexts(left.variantLabel, right.variantLabel) ||
        compareTexts(left.id, right.id),
    );
}

/** Also the places without a piece. */
function buildLocationRows(
  figures: StockFigures,
  { variants, locations, stores, currentStoreContext }: ProductDetailSources,
): ProductLocationRow[] {
  return locations.map(({ id, label, kind, isActive }) => {
    const store = stores.find(
      ({ status, primaryStockLocationId }) => status === 'active' && primaryStockLocationId === id,
    );
    return {
      locationId: id,
      locationLabel: label,
      kind,
      storeId: store?.id ?? null,
      storeName: store?.name ?? null,
      storeColor: store?.color ?? null,
      isCurrentStore: store !== undefined && store.id === currentStoreContext?.storeId,
      isHidden: !isActive,
      quantity: sumSafeIntegers(
        variants.map((variant) => figures.stockByLocation.get(variant.id)?.get(id) ?? 0),
        'Product location quantity',
      ),
    };
  });
}
