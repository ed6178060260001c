// One new product: its colours are a list, each with pieces of its own when stock is kept by colour.
import { z } from 'zod';
import type { ProductInitialStockEntry } from '../../domain/commands/catalog-commands';
import { sumSafeIntegers } from '../../domain/format/integers';
import { toMoneyInputText } from '../../domain/format/money';
import { readNumber } from '../../domain/format/typed-numbers';
import { generateUuid } from '../../domain/records/ids';
import { defaultStoreLocationId } from '../../domain/records/locations';
import { normalizeOptionalText, normalizeSearchText } from '../../domain/records/names';
import type { UiLocale } from '../../domain/text/translate';
import { productInputOf } from '../editing/product-input';
import type { ProductRecords } from '../editing/product-records';
import { translateNewProductText } from './new-product-texts';
import type { ProductToCreate } from './save-typed-product';
import { resolveStockEntryLocation, type StockEntryPlaces } from './stock-entry-location';
import {
  blankTypedProduct,
  findTypedProductProblem,
  hasPositiveQuantityText,
  parseAmountOrZero,
  productInputOfTexts,
  type TypedProductProblem,
  textsOfProductInput,
  typedProductSchema,
} from './typed-product';

const newProductColorSchema = z.object({ id: z.string(), name: z.string(), quantity: z.string() });
export type NewProductColor = z.infer<typeof newProductColorSchema>;

export const newProductFormSchema = typedProductSchema.extend({
  colorStockMode: z.enum(['total', 'by-color']),
  colors: z.array(newProductColorSchema),
  /** The colour that is being typed. */
  pendingColor: z.string(),
  /** Of the product that comes of it. Forms of older builds have none, unless they correct a refused one. */
  ids: z
    .object({
      productId: z.string(),
      variantIds: z.record(z.string(), z.string()),
      lotIds: z.record(z.string(), z.string()).optional(),
    })
    .optional(),
});
export type NewProductForm = z.infer<typeof newProductFormSchema>;

export const blankNewProductForm = (locationId = defaultStoreLocationId): NewProductForm => ({
  ...blankTypedProduct(locationId),
  colorStockMode: 'total',
  colors: [],
  pendingColor: '',
  ids: { productId: generateUuid(), variantIds: {} },
});

export const newColorEntry = (name: string): NewProductColor => ({
  id: `color-${generateUuid()}`,
  name,
  quantity: '',
});

/** A colour that is there already stays in its field. */
export function addPendingColor(form: NewProductForm): NewProductForm {
  const name = normalizeOptionalText(form.pendingColor);
  const isSame = (color: NewProductColor) =>
    normalizeSearchText(color.name) === normalizeSearchText(name ?? '');
  if (name === null || form.colors.some(isSame)) return form;
  return { ...form, colors: [...form.colors, newColorEntry(name)], pendingColor: '' };
}

/** Null while a quantity is no number. */
export function colorStockTotal(colors: readonly NewProductColor[]): number | null {
  try {
    return sumSafeIntegers(
      colors.map(({ quantity }) => parseAmountOrZero(quantity)),
      'Initial color stock total',
    );
  } catch {
    return null;
  }
}

export function isStockEntered(form: NewProductForm): boolean {
  return form.colorStockMode === 'by-color'
    ? (colorStockTotal(form.colors) ?? 0) > 0
    : hasPositiveQuantityText(form.initialQuantity);
}

export function findNewProductProblem(
  form: NewProductForm,
  places: StockEntryPlaces,
  locale: UiLocale,
): TypedProductProblem | null {
  const isByColor = form.colorStockMode === 'by-color';
  const stock = {
    isEntered: isStockEntered(form),
    stockLocationId: resolveStockEntryLocation(form.locationId, places),
  };
  // Hidden behind the colours, the quantity in total does not count.
  const shown = isByColor ? { ...form, initialQuantity: '' } : form;
  return (
    findTypedProductProblem(shown, stock, locale) ??
    (isByColor ? findColorProblem(form.colors, locale) : null)
  );
}

function findColorProblem(colors: readonly NewProductColor[], locale: UiLocale): TypedProductProblem | null {
  if (colors.length === 0) {
    return {
      field: 'pendingColor',
      text: translateNewProductText(locale, 'mobileProducts.create.error.colorRequired'),
    };
  }
  for (const { id, quantity } of colors) {
    const { error } = readNumber(quantity, 'whole', locale);
    if (error !== null) return { field: id, text: error };
  }
  return null;
}

/** The form that `productToCreate` made the records of. */
export function formOfCreatedProduct(
  records: ProductRecords,
  initialStock: readonly ProductInitialStockEntry[],
): NewProductForm {
  const { variants } = records;
  const { colors, ...input } = productInputOf(records.product, variants);
  const isByColor = variants.some(({ color }) => color !== null);
  const quantityOf = (color: string | null) => {
    const variantId = variants.find((variant) => variant.color === color)?.id;
    const entry = initialStock.find(({ movement }) => movement.variantId === variantId);
    return toMoneyInputText(entry?.movement.quantityDelta);
  };
  return {
    ...blankNewProductForm(initialStock[0]?.movement.locationId),
    ...textsOfProductInput(input),
    colorStockMode: isByColor ? 'by-color' : 'total',
    colors: colors.map((name) => ({ ...newColorEntry(name), quantity: isByColor ? quantityOf(name) : '' })),
    initialQuantity: isByColor ? '' : quantityOf(null),
    ids: {
      productId: records.product.id,
      variantIds: Object.fromEntries(variants.map(({ variantKey, id }) => [variantKey, id])),
      lotIds: Object.fromEntries(
        initialStock.map(({ lot }) => [variants.find(({ id }) => id === lot.variantId)?.variantKey, lot.id]),
      ),
    },
  };
}

export function productToCreate(form: NewProductForm, places: StockEntryPlaces): ProductToCreate {
  const { colorStockMode: stockMode, colors } = form;
  return {
    productInput: {
      ...productInputOfTexts(
        form,
        colors.map(({ name }) => name),
      ),
      ids: form.ids,
    },
    stockMode,
    quantities:
      stockMode === 'by-color'
        ? colors.map(({ name, quantity }) => ({ color: name, quantity: parseAmountOrZero(quantity) }))
        : [{ color: null, quantity: parseAmountOrZero(form.initialQuantity) }],
    locationId: resolveStockEntryLocation(form.locationId, places),
  };
}
