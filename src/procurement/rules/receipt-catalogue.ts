// Onto which goods of the catalogue a received line goes.

import { productColorList, variantDifference } from '../../catalog/variant-labels';
import { hashCanonicalJson } from '../../domain/commands/payload-hash';
import { relatedUuid } from '../../domain/records/ids';
import { livingProducts, livingVariants } from '../../domain/records/merged-goods';
import {
  buildProductSearchText,
  buildVariantKey,
  buildVariantSearchText,
  dedupeLabels,
  normalizeForSearch,
  normalizeSearchText,
  sameNameTest,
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

/** "Do'ppi" is ordered, and «Doʻppi» lies on the shelf. Should both lie there, each finds its own. */
function withModelName(modelName: string, products: readonly Product[]): Product[] {
  const isSameName = sameNameTest(modelName);
  const found = products.filter((product) => isSameName(product.modelName));
  const wanted = normalizeSearchText(modelName);
  const own = found.filter((product) => normalizeSearchText(product.modelName) === wanted);
  return own.length > 0 ? own : found;
}

export type VariantKind = 'color' | 'sizeRangeText';
type ArrivingGoods = Pick<PurchaseLine, VariantKind>;

/** By what the variants of a product are counted. The last one for sale differs from those that are put away. */
export function variantKind(ofProduct: readonly ProductVariant[]): VariantKind {
  const active = ofProduct.filter(({ isActive }) => isActive);
  const difference = variantDifference(active) ?? variantDifference(livingVariants(ofProduct));
  return difference === 'size' ? 'sizeRangeText' : 'color';
}

/** "Черный" is ordered, and «Чёрный» lies on the shelf. */
const keyOf = (colorOrSize: string | null) => normalizeForSearch(colorOrSize ?? '');

/**
 * Those for sale. What was sold out and put away while more of it was on the road comes back with it: else a colour would
 * be counted as another one, or could not be received at all.
 */
export function receivingVariants(
  ofProduct: readonly ProductVariant[],
  arriving: ArrivingGoods | null,
): readonly ProductVariant[] {
  const active = ofProduct.filter(({ isActive }) => isActive);
  const away = livingVariants(ofProduct).filter(({ isActive }) => !isActive);
  if (active.length === 0) return away;
  const kind = variantKind(ofProduct);
  const wanted = keyOf(arriving?.[kind] ?? null);
  const kinds = active.map((variant) => keyOf(variant[kind]));
  // A variant without a colour counts the pieces of all colours.
  if (wanted === '' || kinds.includes(wanted) || kinds.includes('')) return active;
  return [...active, ...away.filter((variant) => keyOf(variant[kind]) === wanted)];
}

/** Where each colour or size is counted by itself, one that comes for the first time would else be counted as another. */
export function isNewKind(ofProduct: readonly ProductVariant[], arriving: ArrivingGoods): boolean {
  const kind = variantKind(ofProduct);
  const wanted = keyOf(arriving[kind]);
  const kinds = receivingVariants(ofProduct, arriving).map((variant) => keyOf(variant[kind]));
  return wanted !== '' && kinds.length > 0 && !kinds.includes('') && !kinds.includes(wanted);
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
  const arriving = { color: preferredColor, sizeRangeText: preferredSizeRangeText };
  const usable = receivingVariants(variants, arriving);
  if (linkedVariantId) {
    const candidates = allowInactiveLinkedVariant ? variants : usable;
    return candidates.find(({ id }) => id === linkedVariantId) ?? null;
  }
  if (isNewKind(variants, arriving)) return null;
  const kind = variantKind(variants);
  const wanted = keyOf(arriving[kind]);
  const ofKind = usable.filter((variant) => wanted === '' || keyOf(variant[kind]) === wanted);
  const size = keyOf(preferredSizeRangeText);
  const ofSize = ofKind.filter(({ sizeRangeText }) => size === '' || keyOf(sizeRangeText) === size);
  // A colour stays itself in whatever sizes it comes.
  return onlyOne([ofSize, ofKind].find((fitting) => fitting.length > 0) ?? usable);
}

function onlyOne(variants: readonly ProductVariant[]): ProductVariant | null {
  const [variant, ...others] = variants;
  return variant && others.length === 0 ? variant : null;
}

export interface GoodsIds {
  productId: string;
  variantId: string;
}

/**
 * A receipt may be refused after pieces of it were sold: received again, the line must become the same goods, or that
 * sale would never find them.
 */
export function goodsIdsOf({ id }: Pick<PurchaseLine, 'id'>): GoodsIds {
  return { productId: relatedUuid(id, 1), variantId: relatedUuid(id, 2) };
}

/** Two phones may receive the same new colour of a product at the same time, each from another purchase. */
export function newKindIdsOf({ id }: Product, colorOrSize: string | null): GoodsIds {
  const digits = hashCanonicalJson(keyOf(colorOrSize));
  return { productId: id, variantId: `${digits.slice(0, 8)}-${digits.slice(8, 12)}${id.slice(13)}` };
}

/** The colour lies on the product: its one variant counts the pieces of all colours. */
export function catalogItemFromLine({
  line,
  ids,
  now,
  ...prices
}: ReceiptPrices & { line: PurchaseLine; ids: GoodsIds; now: number }): {
  product: Product;
  variant: ProductVariant;
} {
  const { modelName, category } = line;
  const colors = dedupeLabels([line.color]);
  const product = productSchema.parse({
    id: ids.productId,
    modelName,
    category,
    colors,
    searchText: buildProductSearchText(modelName, category, colors),
    notes: null,
    createdAt: now,
    updatedAt: now,
  });
  const variant = variantFromLine({ line, product, id: ids.variantId, kind: null, now, ...prices });
  return { product, variant };
}

export function variantFromLine({
  line: { color: lineColor, sizeRangeText, piecesPerPack },
  product,
  id,
  kind,
  now,
  ...prices
}: ReceiptPrices & {
  line: PurchaseLine;
  product: Product;
  id: string;
  /** What of the line it counts by itself; null for pieces of every kind. */
  kind: VariantKind | null;
  now: number;
}): ProductVariant {
  const color = kind === 'color' ? lineColor : null;
  return productVariantSchema.parse({
    id,
    productId: product.id,
    color,
    sizeRangeText,
    piecesPerPack,
    searchText: buildVariantSearchText(product.modelName, color, sizeRangeText, product.category),
    variantKey: buildVariantKey(color, kind === 'sizeRangeText' ? sizeRangeText : undefined),
    ...defaultPrices(prices),
    isActive: true,
    createdAt: now,
    updatedAt: now,
  });
}

/** Null when the product has the line's colour already, or the line has none. */
export function productWithLineColor({
  product,
  productVariants,
  line,
  now,
}: {
  product: Product;
  productVariants: readonly ProductVariant[];
  line: PurchaseLine;
  now: number;
}): Product | null {
  // Once it names a colour itself, those that only its variants name are no longer shown.
  const ownColors = productColorList(product, livingVariants(productVariants));
  const known = ['', ...ownColors.map(keyOf)];
  if (known.includes(keyOf(line.color))) return null;
  const colors = dedupeLabels([...ownColors, line.color]);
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
