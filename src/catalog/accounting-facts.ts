import { isArchived, pickCanonicalVariant } from '../domain/records/merged-goods';
import { readVariantSizeText } from '../domain/records/names';
import type { ProductVariant } from '../domain/records/products';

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
    sizeRangeText: variant && readVariantSizeText(variant),
    defaultUnitCost: variant?.defaultUnitCost ?? null,
    defaultWholesalePrice: variant?.defaultWholesalePrice ?? null,
    defaultRetailPrice: variant?.defaultRetailPrice ?? null,
  };
}
