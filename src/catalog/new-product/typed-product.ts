// A new product as it stands in the form: everything is text until it is saved.
import { z } from 'zod';
import { toMoneyInputText } from '../../domain/format/money';
import { readNumber } from '../../domain/format/typed-numbers';
import {
  parseOptionalNonNegativeInteger,
  parseOptionalPositiveInteger,
} from '../../domain/format/whole-number-input';
import type { UiLocale } from '../../domain/text/translate';
import type { ProductInput } from '../editing/product-input';
import { translateNewProductText } from './new-product-texts';

export const typedProductSchema = z.object({
  modelName: z.string(),
  category: z.string(),
  sizeRangeText: z.string(),
  piecesPerPack: z.string(),
  defaultUnitCost: z.string(),
  defaultWholesalePrice: z.string(),
  defaultRetailPrice: z.string(),
  initialQuantity: z.string(),
  locationId: z.string(),
  notes: z.string(),
});
export type TypedProduct = z.infer<typeof typedProductSchema>;
/** What is typed of the product itself, without its first pieces. */
export type ProductTexts = Omit<TypedProduct, 'initialQuantity' | 'locationId'>;

export const blankTypedProduct = (locationId: string): TypedProduct => ({
  modelName: '',
  category: '',
  sizeRangeText: '',
  piecesPerPack: '',
  defaultUnitCost: '',
  defaultWholesalePrice: '',
  defaultRetailPrice: '',
  initialQuantity: '',
  locationId,
  notes: '',
});

export function parseAmountOrZero(text: string): number {
  return parseOptionalNonNegativeInteger(text) ?? 0;
}

export function hasPositiveQuantityText(text: string): boolean {
  return (readNumber(text, 'whole').value ?? 0) > 0;
}

/** What keeps a product from being saved, in the user's words, and the field to look at. */
export interface TypedProductProblem {
  field: string;
  text: string;
}

const numberFields = [
  ['defaultUnitCost', 'whole'],
  ['defaultWholesalePrice', 'whole'],
  ['defaultRetailPrice', 'whole'],
  ['initialQuantity', 'whole'],
  ['piecesPerPack', 'positiveWhole'],
] as const;

/** Pieces that are on the shelf already need a cost and a place; null as `stockLocationId` when there is none. */
export function findTypedProductProblem(
  product: TypedProduct,
  stock: { isEntered: boolean; stockLocationId: string | null },
  locale: UiLocale,
): TypedProductProblem | null {
  const refuse = (
    field: keyof TypedProduct,
    key: 'nameRequired' | 'costRequired' | 'locationUnavailable',
  ) => ({
    field,
    text: translateNewProductText(locale, `mobileProducts.create.error.${key}`),
  });
  if (product.modelName.trim() === '') return refuse('modelName', 'nameRequired');
  for (const [field, kind] of numberFields) {
    const { error } = readNumber(product[field], kind, locale);
    if (error !== null) return { field, text: error };
  }
  if (!stock.isEntered) return null;
  if (parseAmountOrZero(product.defaultUnitCost) === 0) return refuse('defaultUnitCost', 'costRequired');
  return stock.stockLocationId === null ? refuse('locationId', 'locationUnavailable') : null;
}

/** The texts that `productInputOfTexts` reads. */
export function textsOfProductInput(input: Omit<ProductInput, 'colors'>): ProductTexts {
  return {
    modelName: input.modelName,
    category: input.category ?? '',
    sizeRangeText: input.sizeRangeText ?? '',
    piecesPerPack: toMoneyInputText(input.piecesPerPack),
    defaultUnitCost: toMoneyInputText(input.defaultUnitCost),
    defaultWholesalePrice: toMoneyInputText(input.defaultWholesalePrice),
    defaultRetailPrice: toMoneyInputText(input.defaultRetailPrice),
    notes: input.notes ?? '',
  };
}

export function productInputOfTexts(product: ProductTexts, colors: readonly string[]): ProductInput {
  return {
    modelName: product.modelName,
    category: product.category,
    colors,
    sizeRangeText: product.sizeRangeText,
    piecesPerPack: parseOptionalPositiveInteger(product.piecesPerPack),
    notes: product.notes,
    defaultUnitCost: parseAmountOrZero(product.defaultUnitCost),
    defaultWholesalePrice: parseAmountOrZero(product.defaultWholesalePrice),
    defaultRetailPrice: parseAmountOrZero(product.defaultRetailPrice),
  };
}
