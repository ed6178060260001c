import { groupBy } from '../domain/collections';
import { oncePerList } from '../domain/once-per-list';
import {
  formatVariantLabel,
  normalizeOptionalText,
  normalizeSearchTextOrNull,
  readVariantSizeText,
} from '../domain/records/names';
import type { Product, ProductVariant } from '../domain/records/products';
import type { UiLocale } from '../domain/text/translate';
import { translateVariantPickerText } from './variant-picker-texts';

type VariantLook = Pick<ProductVariant, 'color' | 'sizeRangeText'>;

export const groupVariantsByProduct = oncePerList(
  (variants: readonly ProductVariant[]): ReadonlyMap<string, readonly ProductVariant[]> =>
    groupBy(variants, ({ productId }) => productId),
);

export function variantColor({ color }: Pick<ProductVariant, 'color'>): string | null {
  return color?.trim() || null;
}

export const variantHasColor = (variant: Pick<ProductVariant, 'color'>) => variantColor(variant) !== null;

/**
 * By what the variants of a product are chosen and counted. In old books each size is one, and none has a colour. Null
 * for goods that are one heap, whichever variant their pieces were booked to.
 */
export function variantDifference(variants: readonly VariantLook[]): 'color' | 'size' | null {
  if (variants.some(variantHasColor)) return 'color';
  if (variants.length < 2) return null;
  const sizes = variants.map((variant) => normalizeSearchTextOrNull(readVariantSizeText(variant)));
  return new Set(sizes).size > 1 ? 'size' : null;
}

const colorAndSize = (variant: VariantLook) =>
  formatVariantLabel(variant.color, readVariantSizeText(variant));

export const variantLabelIsEmpty = (variant: VariantLook) => colorAndSize(variant) === '';

export function variantColorLabel(variant: VariantLook, locale: UiLocale): string {
  return colorAndSize(variant) || translateVariantPickerText(locale, 'sales.variantPicker.noColor');
}

/** A product without colours of its own has those of its variants. */
export function productColorList(product: Product, variants: readonly ProductVariant[]): string[] {
  if (product.colors.length > 0) return product.colors;
  return variants.flatMap(({ color }) => (color && normalizeOptionalText(color) !== null ? [color] : []));
}
