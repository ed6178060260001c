import { buildMergeStockMovements } from '../../src/catalog/editing/merge-stock';
import { type Business, listOf, onHand, rowsOf, writeRow } from './business';

/**
 * What another phone brings to a duplicate that has been merged meanwhile, or had brought before the merge arrived, lies
 * with the main product like everything else. Returns the variants that have got more.
 */
export function carryToMainVariants(
  business: Business,
  variantIds: ReadonlySet<string>,
  now: number,
): string[] {
  return [...variantIds].flatMap((variantId) => {
    const sourceVariant = rowsOf(business, 'productVariants').get(variantId);
    const targetVariant = rowsOf(business, 'productVariants').get(sourceVariant?.mergedIntoVariantId ?? '');
    if (!sourceVariant || !targetVariant) return [];
    const { createdStockLots, createdStockMovements } = buildMergeStockMovements({
      sourceVariant,
      targetVariant,
      now,
      stockLots: listOf(business, 'stockLots').filter((lot) => lot.variantId === variantId),
      stockMovements: listOf(business, 'stockMovements').filter((row) => row.variantId === variantId),
    });
    for (const lot of createdStockLots) writeRow(business, 'stockLots', lot, now);
    for (const movement of createdStockMovements) writeRow(business, 'stockMovements', movement, now);
    return createdStockLots.length > 0 ? [targetVariant.id] : [];
  });
}

/** Sold as the duplicate by a phone that did not know of the merge. */
export function variantInStock(
  business: Business,
  { variantId, quantity }: { variantId: string; quantity: number },
  locationId: string,
): string {
  if (onHand(business, variantId, locationId) >= quantity) return variantId;
  return rowsOf(business, 'productVariants').get(variantId)?.mergedIntoVariantId ?? variantId;
}
