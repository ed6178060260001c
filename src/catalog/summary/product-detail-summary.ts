// Where the pieces of one product lie, and how they came and went.
import { compareRussianTexts, compareTexts } from '../../domain/format/collation';
import { sumSafeIntegers } from '../../domain/format/integers';
import { currentStockLocationId, type LocationKind } from '../../domain/records/locations';
import { livingVariants, pickCanonicalVariant } from '../../domain/records/merged-goods';
import { formatVariantLabel } from '../../domain/records/names';
import type { PurchaseReceipt } from '../../domain/records/procurement';
import type { Product, ProductVariant } from '../../domain/records/products';
import type { StockMovement } from '../../domain/records/stock';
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
import { isNotVoided } from '../../store/record-lists';
import { isInCurrentStore } from '../../store/store-scope';
import { type AccountingFacts, accountingFactsOf } from '../accounting-facts';
import { buildMovementRows, type ProductMovementRow } from './product-movement-rows';

export interface ProductDetailSummary extends AccountingFacts {
  product: Product;
  piecesPerPack: number | null;
  totalOnHand: number;
  storeOnHand: number;
  warehouseOnHand: number;
  stockSyncTrust: StockSyncTrust | null;
  currentStoreLocationId: string | null;
  receivedQuantity: number;
  variantRows: ProductVariantRow[];
  locationRows: ProductLocationRow[];
  allMovementRows: ProductMovementRow[];
  recentMovementRows: ProductMovementRow[];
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
  movements: readonly StockMovement[];
  stockScope?: StockScope | undefined;
  stockSyncTrustByVariant?: StockSyncTrustByVariant | undefined;
  purchaseReceipts?: readonly PurchaseReceipt[];
}

const recentMovementRowLimit = 12;

export function buildProductDetailSummary(sources: ProductDetailSources): ProductDetailSummary {
  const { product, variants, locations, currentStoreContext, stockSyncTrustByVariant } = sources;
  const movements =
    sources.stockScope === 'all-visible'
      ? sources.movements
      : sources.movements.filter((movement) => isInCurrentStore(movement, currentStoreContext));
  const figures = resolveStockSources(sources);
  const ownVariants = livingVariants(variants).filter(({ productId }) => productId === product.id);
  const currentStoreLocationId = currentStockLocationId(sources);
  const variantIds = new Set(variants.map(({ id }) => id));
  const allMovementRows = buildMovementRows(movements, locations, currentStoreLocationId);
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
    receivedQuantity: countReceived(movements, variantIds, sources.purchaseReceipts),
    variantRows: buildVariantRows(ownVariants, figures, sources),
    locationRows: buildLocationRows(figures, sources),
    allMovementRows,
    recentMovementRows: allMovementRows.slice(0, recentMovementRowLimit),
  };
}

/** Pieces of a receipt that was voided have not come, though they still stand among the movements. */
function countReceived(
  movements: readonly StockMovement[],
  variantIds: ReadonlySet<string>,
  purchaseReceipts: readonly PurchaseReceipt[] = [],
): number {
  const voided = new Set(
    purchaseReceipts.filter((receipt) => !isNotVoided(receipt)).map(({ stockMovementId }) => stockMovementId),
  );
  const received = movements.filter(
    ({ id, variantId, movementType }) =>
      variantIds.has(variantId) && ['opening', 'receive'].includes(movementType) && !voided.has(id),
  );
  return sumSafeIntegers(
    received.map(({ quantityDelta }) => Math.max(quantityDelta, 0)),
    'Received product quantity',
  );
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
