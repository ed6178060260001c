import type { ProductDetailSummary } from '../../../catalog/summary/product-detail-summary';
import { dedupeLabels } from '../../../domain/records/names';

/** What remains of the retail price, in whole per cent; null while one of the two is not known. */
export function marginPercent({
  defaultUnitCost: cost,
  defaultRetailPrice: price,
}: Pick<ProductDetailSummary, 'defaultUnitCost' | 'defaultRetailPrice'>): number | null {
  return cost === null || !price ? null : Math.round(((price - cost) / price) * 100);
}

/** The product's own list, or else what its variants say. */
export function productColors({ product, variantRows }: ProductDetailSummary): string[] {
  return dedupeLabels(product.colors.length > 0 ? product.colors : variantRows.map(({ color }) => color));
}
