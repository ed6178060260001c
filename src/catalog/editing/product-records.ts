import { generateUuid } from '../../domain/records/ids';
import { pickCanonicalVariant } from '../../domain/records/merged-goods';
import { buildProductSearchText, buildVariantKey, buildVariantSearchText } from '../../domain/records/names';
import {
  type Product,
  type ProductVariant,
  productSchema,
  productVariantSchema,
} from '../../domain/records/products';
import { type ProductInput, validateProductInput } from './product-input';

/** In total: the pieces lie on one variant without a colour, and the product's colours only describe it. */
export type ColorStockMode = 'total' | 'by-color';

export interface ProductRecords {
  product: Product;
  variants: ProductVariant[];
}

type NamedProduct = Pick<Product, 'id' | 'modelName' | 'category'>;

export function buildProductWithAccountingVariant(entered: ProductInput, now: number): ProductRecords {
  const input = validateProductInput(entered);
  const product = buildProduct(input, now);
  return { product, variants: [buildAccountingVariant(product, input, now)] };
}

export function buildProductWithColorVariants(entered: ProductInput, now: number): ProductRecords {
  const input = validateProductInput(entered);
  if (input.colors.length === 0) {
    throw new Error('Для учёта остатка по цветам добавьте хотя бы один цвет.');
  }
  const product = buildProduct(input, now);
  return { product, variants: input.colors.map((color) => buildColorVariant(product, color, input, now)) };
}

function buildProduct(input: ProductInput, now: number): Product {
  return productSchema.parse({
    id: input.ids?.productId ?? generateUuid(),
    mergedIntoProductId: null,
    ...describedProduct(input),
    createdAt: now,
    updatedAt: now,
  });
}

function describedProduct({ modelName, category, colors, notes }: ProductInput) {
  return {
    modelName,
    category,
    colors,
    notes,
    searchText: buildProductSearchText(modelName, category, colors),
  };
}

function buildAccountingVariant(product: NamedProduct, input: ProductInput, now: number): ProductVariant {
  return buildColorVariant(product, null, input, now);
}

function buildColorVariant(
  { id: productId, modelName, category }: NamedProduct,
  color: string | null,
  input: ProductInput,
  now: number,
): ProductVariant {
  const variantKey = buildVariantKey(color);
  return productVariantSchema.parse({
    id: input.ids?.variantIds[variantKey] ?? generateUuid(),
    productId,
    mergedIntoVariantId: null,
    color,
    sizeRangeText: input.sizeRangeText,
    piecesPerPack: input.piecesPerPack,
    searchText: buildVariantSearchText(modelName, color, input.sizeRangeText, category),
    variantKey,
    defaultUnitCost: input.defaultUnitCost,
    defaultWholesalePrice: input.defaultWholesalePrice,
    defaultRetailPrice: input.defaultRetailPrice,
    isActive: true,
    createdAt: now,
    updatedAt: now,
  });
}

const sharedSettings = [
  'sizeRangeText',
  'piecesPerPack',
  'defaultUnitCost',
  'defaultWholesalePrice',
  'defaultRetailPrice',
] as const;

/**
 * A form shows one size and one price for all variants. What it leaves as it is, each variant keeps as its own; what it
 * changes, all of them take.
 */
export function applyProductEdit(
  { product: existing, variants: relatedVariants }: ProductRecords,
  entered: ProductInput,
  now: number,
): ProductRecords {
  const reference = pickCanonicalVariant(relatedVariants);
  const input = validateProductInput(entered);
  const product = productSchema.parse({ ...existing, ...describedProduct(input), updatedAt: now });
  if (relatedVariants.length === 0) {
    return { product, variants: [buildAccountingVariant(product, input, now)] };
  }
  const changed = Object.fromEntries(
    sharedSettings.filter((name) => input[name] !== reference?.[name]).map((name) => [name, input[name]]),
  );
  const variants = relatedVariants.map((stored) => {
    const variant = { ...stored, ...changed };
    const { modelName, category } = product;
    const searchText = buildVariantSearchText(modelName, variant.color, variant.sizeRangeText, category);
    return productVariantSchema.parse({ ...variant, searchText, updatedAt: now });
  });
  return { product, variants };
}
