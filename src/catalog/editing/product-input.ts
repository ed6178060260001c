import { type FormStates, mergeTypedRows, mergeTypedValues } from '../../domain/form-changes';
import { collectionSizeLimits, productTextLimits } from '../../domain/records/limits';
import { livingVariants, pickCanonicalVariant } from '../../domain/records/merged-goods';
import { dedupeLabels, normalizeProductField, normalizeSearchText } from '../../domain/records/names';
import type { Product, ProductVariant } from '../../domain/records/products';

import { assertMaxLength, assertRequiredField } from '../../store/field-guards';
import { productColorList } from '../variant-labels';

/** What is entered for a product; a form has turned typed digits into numbers. */
export interface ProductInput {
  modelName: string;
  category: string | null;
  colors: readonly string[];
  sizeRangeText: string | null;
  piecesPerPack: number | null;
  notes: string | null;
  defaultUnitCost: number;
  defaultWholesalePrice: number;
  defaultRetailPrice: number;
  /** Those of a new product that was refused before: what was sold of it meanwhile names them. */
  ids?: ProductIds | undefined;
}

export interface ProductIds {
  productId: string;
  /** By the variants' keys. */
  variantIds: Readonly<Record<string, string>>;
  /** Of their first stock, by the same: what was moved of it meanwhile names these. */
  lotIds?: Readonly<Record<string, string>> | undefined;
}

/** Cleans the texts and refuses what does not fit. The amounts are checked with the records. */
export function validateProductInput(entered: ProductInput): ProductInput {
  const input = {
    ...entered,
    modelName: entered.modelName.trim(),
    category: normalizeProductField(entered.category),
    colors: dedupeLabels(entered.colors),
    sizeRangeText: normalizeProductField(entered.sizeRangeText),
    notes: normalizeProductField(entered.notes),
    piecesPerPack: isPieceCount(entered.piecesPerPack) ? entered.piecesPerPack : null,
  };
  assertRequiredField(input.modelName, 'Название / код');
  assertMaxLength(input.modelName, productTextLimits.modelName, 'Название / код');
  assertMaxLength(input.category, productTextLimits.category, 'Тип + бренд');
  assertMaxLength(input.sizeRangeText, productTextLimits.sizeRangeText, 'Размер / диапазон');
  assertMaxLength(input.notes, productTextLimits.notes, 'Заметка');
  if (input.colors.length > collectionSizeLimits.productColors) {
    throw new Error(`У товара может быть не более ${collectionSizeLimits.productColors} цветов.`);
  }
  for (const color of input.colors) assertMaxLength(color, productTextLimits.color, 'Цвет');
  return input;
}

function isPieceCount(value: number | null): value is number {
  return value !== null && Number.isSafeInteger(value) && value > 0;
}

/** What a form shows of a stored product. Size, pack and prices are those of the variant that stands for all. */
export function productInputOf(product: Product, variants: readonly ProductVariant[]): ProductInput {
  const variant = pickCanonicalVariant(variants);
  return {
    modelName: product.modelName,
    category: product.category,
    colors: dedupeLabels(productColorList(product, livingVariants(variants))),
    sizeRangeText: variant?.sizeRangeText ?? null,
    piecesPerPack: variant?.piecesPerPack ?? null,
    notes: product.notes,
    defaultUnitCost: variant?.defaultUnitCost ?? 0,
    defaultWholesalePrice: variant?.defaultWholesalePrice ?? 0,
    defaultRetailPrice: variant?.defaultRetailPrice ?? 0,
  };
}

/** What was typed, over what is stored by now: another phone may have added a colour meanwhile. */
export function mergeTypedProduct(input: FormStates<ProductInput>): ProductInput {
  const { typed, opened, stored } = input;
  const colors = mergeTypedRows(
    { typed: typed.colors, opened: opened?.colors, stored: stored?.colors },
    normalizeSearchText,
  );
  return { ...mergeTypedValues(input), colors };
}
