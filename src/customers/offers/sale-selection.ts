import { variantColor, variantDifference } from '../../catalog/variant-labels';
import { livingVariants, pickCanonicalVariant } from '../../domain/records/merged-goods';
import type { Product, ProductVariant } from '../../domain/records/products';

/** What goes into the cart with one tap. */
export interface SaleSelection {
  variantId: string;
  colorNote: string | null;
  piecesPerPack: number | null;
}

/** Null when the colour or the size has to be chosen first. */
export function pickSaleSelection(
  product: Product,
  ownVariants: readonly ProductVariant[],
): SaleSelection | null {
  const variants = livingVariants(ownVariants);
  const representative = pickCanonicalVariant(variants);
  if (!representative?.isActive) return null;
  const active = variants.filter(({ isActive }) => isActive);
  if (variantDifference(active)) {
    const [only, second] = active;
    return only && !second ? selectionOf(only, variantColor(only)) : null;
  }
  const colors =
    product.colors.length > 0 ? product.colors : variants.flatMap((variant) => variantColor(variant) ?? []);
  return colors.length > 1 ? null : selectionOf(representative, colors[0] ?? null);
}

function selectionOf({ id, piecesPerPack }: ProductVariant, colorNote: string | null): SaleSelection {
  return { variantId: id, colorNote, piecesPerPack };
}
