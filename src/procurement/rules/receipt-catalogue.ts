// Onto which goods of the catalogue a received line goes.

import { relatedUuid } from '../../domain/records/ids';
import { livingProducts, livingVariants } from '../../domain/records/merged-goods';
import {
  buildProductSearchText,
  buildVariantKey,
  buildVariantSearchText,
  dedupeLabels,
  normalizeOptionalText,
  normalizeSearchText,
  normalizeSearchTextOrNull,
} from '../../domain/records/names';
import type { PurchaseLine } from '../../domain/records/procurement';
import {
  type Product,
  type ProductVariant,
  productSchema,
  productVariantSchema,
} from '../../domain/records/products';

export interface ReceiptPrices {
  finalUnitCostUzs: number;
  wholesalePriceUzs: number;
  retailPriceUzs: number;
}

interface Catalogue {
  products: readonly Product[];
  productVariants: readonly ProductVariant[];
}

export function activeCatalogProducts({ products, productVariants }: Catalogue): Product[] {
  const offered = new Set(
    livingVariants(productVariants)
      .filter(({ isActive }) => isActive)
      .map(({ productId }) => productId),
  );
  return livingProducts(products).filter(({ id }) => offered.has(id));
}

export type CatalogMatch =
  { status: 'none' | 'ambiguous'; product: null } | { status: 'matched'; product: Product };

export function matchCatalogProductByModelName({
  modelName,
  ...catalogue
}: Catalogue & { modelName: string }): CatalogMatch {
  const [product, ...others] = withModelName(modelName, activeCatalogProducts(catalogue));
  if (!product) return { status: 'none', product: null };
  return others.length > 0 ? { status: 'ambiguous', product: null } : { status: 'matched', product };
}

function withModelName(modelName: string, products: readonly Product[]): Product[] {
  const wanted = normalizeSearchText(modelName);
  return products.filter((product) => normalizeSearchText(product.modelName) === wanted);
}

/** Without a variant of the line's own: the one that fits its colour and size, else the only one. */
export function pickLinkedVariant({
  productVariants,
  linkedProductId,
  linkedVariantId = null,
  preferredColor = null,
  preferredSizeRangeText = null,
  allowInactiveLinkedVariant = false,
}: {
  productVariants: readonly ProductVariant[];
  linkedProductId: string | null;
  linkedVariantId?: string | null;
  preferredColor?: string | null;
  preferredSizeRangeText?: string | null;
  allowInactiveLinkedVariant?: boolean;
}): ProductVariant | null {
  if (!linkedProductId) return null;
  const variants = productVariants.filter(({ productId }) => productId === linkedProductId);
  const usable = variants.filter(({ isActive }) => isActive);
  if (linkedVariantId) {
    const candidates = allowInactiveLinkedVariant ? variants : usable;
    return candidates.find(({ id }) => id === linkedVariantId) ?? null;
  }
  const color = normalizeSearchTextOrNull(preferredColor);
  const size = normalizeSearchTextOrNull(preferredSizeRangeText);
  const fitting = usable.filter(
    (variant) =>
      (color === null || normalizeSearchTextOrNull(variant.color) === color) &&
      (size === null || normalizeSearchTextOrNull(variant.sizeRangeText) === size),
  );
  return onlyOne(fitting.length > 0 ? fitting : usable);
}

function onlyOne(variants: readonly ProductVariant[]): ProductVariant | null {
  const [variant, ...others] = variants;
  return variant && others.length === 0 ? variant : null;
}

/**
 * A receipt may be refused after pieces of it were sold: received again, the line must become the same goods, or that
 * sale would never find them.
 */
export function goodsIdsOf({ id }: Pick<PurchaseLine, 'id'>): { productId: string; variantId: string } {
  return { productId: relatedUuid(id, 1), variantId: relatedUuid(id, 2) };
}

/** The colour lies on the product: its one variant counts the pieces of all colours. */
export function catalogItemFromLine({
  line,
  ids,
  now,
  ...prices
}: ReceiptPrices & { line: PurchaseLine; ids: ReturnType<typeof goodsIdsOf>; now: number }): {
  product: Product;
  variant: ProductVariant;
} {
  const { modelName, category, sizeRangeText, piecesPerPack } = line;
  const times = { createdAt: now, updatedAt: now };
  const colors = dedupeLabels([line.color]);
  const product = productSchema.parse({
    id: ids.productId,
    modelName,
    category,
    colors,
    searchText: buildProductSearchText(modelName, category, colors),
    notes: null,
    ...times,
  });
  const variant = productVariantSchema.parse({
    id: ids.variantId,
    productId: product.id,
    color: null,
    sizeRangeText,
    piecesPerPack,
    searchText: buildVariantSearchText(modelName, null, sizeRangeText, category),
    variantKey: buildVariantKey(null),
    ...defaultPrices(prices),
    isActive: true,
    ...times,
  });
  return { product, variant };
}

/** Null when the product has the line's colour already, or the line has none. */
export function productWithLineColor({
  product,
  line,
  now,
}: {
  product: Product;
  line: PurchaseLine;
  now: number;
}): Product | null {
  if (normalizeOptionalText(line.color) === null) return null;
  const colors = dedupeLabels([...product.colors, line.color]);
  if (colors.length === dedupeLabels(product.colors).length) return null;
  return productSchema.parse({
    ...product,
    colors,
    searchText: buildProductSearchText(product.modelName, product.category, colors),
    updatedAt: now,
  });
}

/** Goods that have just come are for sale, even if their variant had been put away. */
export function variantWithReceiptPrices({
  variant,
  piecesPerPack,
  now,
  ...prices
}: ReceiptPrices & { variant: ProductVariant; piecesPerPack: number; now: number }): ProductVariant {
  return productVariantSchema.parse({
    ...variant,
    piecesPerPack: variant.piecesPerPack ?? piecesPerPack,
    ...defaultPrices(prices),
    isActive: true,
    updatedAt: now,
  });
}

function defaultPrices({ finalUnitCostUzs, wholesalePriceUzs, retailPriceUzs }: ReceiptPrices) {
  return {
    defaultUnitCost: finalUnitCostUzs,
    defaultWholesalePrice: wholesalePriceUzs,
    defaultRetailPrice: retailPriceUzs,
  };
}
