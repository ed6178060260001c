import { productTextLimits } from '../limits';
import {
  buildProductSearchText,
  buildVariantKey,
  buildVariantSearchText,
  dedupeLabels,
  normalizeOptionalText,
  normalizeSearchTextOrFallback,
  readVariantSizeText,
} from '../names';
import { type Product, type ProductVariant, productSchema, productVariantSchema } from '../products';
import type { OldRow } from './old-row';

export type OldProduct = OldRow<Product, 'mergedIntoProductId' | 'searchText' | 'category' | 'colors'>;

export type OldVariant = OldRow<
  ProductVariant,
  'mergedIntoVariantId' | 'sizeRangeText' | 'piecesPerPack' | 'searchText' | 'variantKey' | 'defaultUnitCost'
> & { size?: string | null };

export function upgradeProductV2(product: OldProduct): Product {
  return rebuildProduct(product, dedupeLabels(product.colors ?? []));
}

/** The colours of the variants become colours of the product, except those too long for a product colour. */
export function mergeVariantColorsIntoProduct(
  product: OldProduct,
  variants: readonly Pick<OldVariant, 'productId' | 'color'>[],
): Product {
  const variantColors = dedupeLabels(
    variants.filter((variant) => variant.productId === product.id).map((variant) => variant.color),
  ).filter((color) => color.length <= productTextLimits.color);
  return rebuildProduct(product, dedupeLabels([...(product.colors ?? []), ...variantColors]));
}

function rebuildProduct(product: OldProduct, colors: string[]): Product {
  const category = normalizeOptionalText(product.category);
  return productSchema.parse({
    ...product,
    category,
    colors,
    searchText: buildProductSearchText(product.modelName, category, colors),
  });
}

export function upgradeProductSearchText(product: OldProduct): Product {
  const category = normalizeOptionalText(product.category);
  const colors = dedupeLabels(product.colors ?? []);
  return productSchema.parse({
    ...product,
    category,
    colors,
    searchText: normalizeSearchTextOrFallback(
      product.searchText,
      buildProductSearchText(product.modelName, category, colors),
    ),
  });
}

export function upgradeLegacyVariant(variant: OldVariant, modelName: string): ProductVariant {
  const color = normalizeOptionalText(variant.color);
  const sizeRangeText = readVariantSizeText(variant);
  return productVariantSchema.parse({
    ...withoutLegacySize(variant),
    color,
    sizeRangeText,
    piecesPerPack: variant.piecesPerPack ?? null,
    searchText:
      buildVariantSearchText(modelName, color, sizeRangeText) ||
      normalizeSearchTextOrFallback(variant.searchText, variant.variantKey, variant.id),
    variantKey: legacyVariantKey(variant, color, sizeRangeText),
    defaultUnitCost: variant.defaultUnitCost ?? variant.defaultWholesalePrice,
  });
}

export function upgradeVariantSearchText(variant: OldVariant, product: Product | null): ProductVariant {
  const color = normalizeOptionalText(variant.color);
  const sizeRangeText = readVariantSizeText(variant);
  const storedKey = normalizeOptionalText(variant.variantKey);
  const modelName = normalizeOptionalText(product?.modelName) ?? storedKey ?? variant.id;
  return productVariantSchema.parse({
    ...withoutLegacySize(variant),
    color,
    sizeRangeText,
    piecesPerPack: variant.piecesPerPack ?? null,
    searchText: normalizeSearchTextOrFallback(
      variant.searchText,
      buildVariantSearchText(modelName, color, sizeRangeText, product?.category ?? null),
      variant.id,
    ),
    variantKey: storedKey ?? legacyVariantKey(variant, color, sizeRangeText),
  });
}

function legacyVariantKey(variant: OldVariant, color: string | null, size: string | null): string {
  const isFromBeforeSizeRanges = variant.sizeRangeText === undefined && variant.size !== undefined;
  return isFromBeforeSizeRanges ? buildVariantKey(color, size) : buildVariantKey(color);
}

/** Left in the row, the old size would come back as soon as somebody clears the size range. */
export function withoutLegacySize(variant: OldVariant): Omit<OldVariant, 'size'> {
  const { size: _size, ...current } = variant;
  return current;
}
