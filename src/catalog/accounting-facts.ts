import { compareRussianNumbers } from '../domain/format/collation';
import { isArchived, pickCanonicalVariant } from '../domain/records/merged-goods';
import { dedupeLabels, readVariantSizeText } from '../domain/records/names';
import type { ProductVariant } from '../domain/records/products';
import { variantDifference } from './variant-labels';

/** What a product goes by: the facts of the variant that stands for it, null where it has no variant. */
export interface AccountingFacts {
  isArchived: boolean;
  sizeRangeText: string | null;
  defaultUnitCost: number | null;
  defaultWholesalePrice: number | null;
  defaultRetailPrice: number | null;
}

export function accountingFactsOf(variants: readonly ProductVariant[]): AccountingFacts {
  const variant = pickCanonicalVariant(variants);
  return {
    isArchived: isArchived(variants),
    sizeRangeText: variant && (allSizesText(variants) ?? readVariantSizeText(variant)),
    defaultUnitCost: variant?.defaultUnitCost ?? null,
    defaultWholesalePrice: variant?.defaultWholesalePrice ?? null,
    defaultRetailPrice: variant?.defaultRetailPrice ?? null,
  };
}

/** Null where the size of one variant is that of all. */
function allSizesText(variants: readonly ProductVariant[]): string | null {
  const active = variants.filter(({ isActive }) => isActive);
  if (variantDifference(active) !== 'size') return null;
  return dedupeLabels(active.map(readVariantSizeText)).sort(compareRussianNumbers).join(', ');
}
