import type { LocalPendingChange } from '../../domain/commands/sync-records';
import type { PurchaseLine } from '../../domain/records/procurement';
import type { Goods } from '../../store/figures/current-goods';
import { loadRecordsWhere } from '../../store/table-readers';

/** The goods that lines of purchases name, as far as these have become part of others since. */
export interface CatalogueMerges {
  /** What a merged product is now part of. */
  productTargets: ReadonlyMap<string, string>;
  mergedVariantIds: ReadonlySet<string>;
}

export async function loadMerges(
  lines: readonly PurchaseLine[],
  pendingChanges: readonly LocalPendingChange[],
): Promise<CatalogueMerges> {
  const productIds = lines.map((line) => line.linkedProductId);
  const variantIds = lines.map((line) => line.linkedVariantId);
  const [products, variants] = await Promise.all([
    loadRecordsWhere('products', 'id', productIds, pendingChanges),
    loadRecordsWhere('productVariants', 'id', variantIds, pendingChanges),
  ]);
  return mergesAmong({ products, variants });
}

/** The current goods are enough: what was merged into others is among them. */
export function mergesAmong({ products, variants }: Goods): CatalogueMerges {
  return {
    productTargets: new Map(
      products.flatMap(({ id, mergedIntoProductId }) =>
        mergedIntoProductId ? [[id, mergedIntoProductId] as const] : [],
      ),
    ),
    mergedVariantIds: new Set(variants.filter((variant) => variant.mergedIntoVariantId).map(({ id }) => id)),
  };
}

/** Nothing can be received onto merged goods until the line is led to what they became part of. */
export function mergedLinksOf(
  { linkedProductId, linkedVariantId }: PurchaseLine,
  { productTargets, mergedVariantIds }: CatalogueMerges,
): { hasMergedProduct: boolean; hasMergedVariant: boolean } {
  return {
    hasMergedProduct: linkedProductId !== null && productTargets.has(linkedProductId),
    hasMergedVariant: linkedVariantId !== null && mergedVariantIds.has(linkedVariantId),
  };
}
