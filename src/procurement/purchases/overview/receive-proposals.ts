// What the receive sheet proposes and warns of before anything is saved.
import type { StockLocation } from '../../../domain/records/locations';
import { pickCanonicalVariant } from '../../../domain/records/merged-goods';
import type { Product, ProductVariant } from '../../../domain/records/products';
import { isNewKind, matchCatalogProductByModelName, pickLinkedVariant } from '../../rules/receipt-catalogue';
import type { TransitLineRow } from './procurement-overview';

export interface ReceiveLimitWarning {
  /** The source holds no more than these pieces, or so many come on top of the order. */
  kind: 'sourceLimit' | 'overage';
  pieces: number;
}

export function receiveLimitWarning({
  receivedQuantityPieces,
  orderRemainingQuantityPieces,
  sourceAvailableQuantityPieces,
}: {
  receivedQuantityPieces: number;
  /** What the order line still expects. */
  orderRemainingQuantityPieces: number;
  /** What is left in the cargo, or of the line outside any. */
  sourceAvailableQuantityPieces: number;
}): ReceiveLimitWarning | null {
  // What comes on top of the order was never in the cargo, so only the rest must fit.
  const counted = Math.min(receivedQuantityPieces, orderRemainingQuantityPieces);
  if (counted > sourceAvailableQuantityPieces) {
    return { kind: 'sourceLimit', pieces: sourceAvailableQuantityPieces };
  }
  const overage = receivedQuantityPieces - orderRemainingQuantityPieces;
  return overage > 0 ? { kind: 'overage', pieces: overage } : null;
}

/** Texts of the form; an empty one where there is nothing to propose. */
export interface ReceiveCatalogDefaults {
  existingProductId: string;
  existingVariantId: string;
  wholesalePriceUzs: string;
  retailPriceUzs: string;
  locationId: string;
}

export function receiveCatalogDefaults({
  target,
  products,
  productVariants,
  activeLocations,
}: {
  target: Pick<
    TransitLineRow,
    'modelName' | 'color' | 'sizeRangeText' | 'linkedProductId' | 'linkedVariantId'
  >;
  products: readonly Product[];
  productVariants: readonly ProductVariant[];
  activeLocations: readonly Pick<StockLocation, 'id'>[];
}): ReceiveCatalogDefaults {
  const { modelName, linkedVariantId } = target;
  const productId =
    target.linkedProductId ??
    matchCatalogProductByModelName({ modelName, products, productVariants }).product?.id ??
    null;
  const variant = pickLinkedVariant({
    productVariants,
    linkedProductId: productId,
    linkedVariantId,
    preferredColor: target.color,
    preferredSizeRangeText: target.sizeRangeText,
    allowInactiveLinkedVariant: linkedVariantId !== null,
  });
  const ofProduct = productVariants.filter((other) => other.productId === productId);
  // A new colour or size sells for what the others do.
  const priced = variant ?? (isNewKind(ofProduct, target) ? pickCanonicalVariant(ofProduct) : null);
  return {
    existingProductId: productId ?? '',
    existingVariantId: variant?.id ?? '',
    wholesalePriceUzs: String(priced?.defaultWholesalePrice ?? 0),
    retailPriceUzs: String(priced?.defaultRetailPrice ?? 0),
    locationId: activeLocations[0]?.id ?? '',
  };
}
