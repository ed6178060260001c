// Several new products at once: a row for each, with its colours in one text.
import { z } from 'zod';
import { generateUuid } from '../../domain/records/ids';
import { collectionSizeLimits, productTextLimits } from '../../domain/records/limits';
import { defaultStoreLocationId } from '../../domain/records/locations';
import { dedupeLabels } from '../../domain/records/names';
import type { UiLocale } from '../../domain/text/translate';
import { localizedValidationMessage } from '../../domain/text/validation-texts';
import { validateProductInput } from '../editing/product-input';
import { translateNewProductText } from './new-product-texts';
import type { ProductToCreate } from './save-typed-product';
import { resolveStockEntryLocation, type StockEntryPlaces } from './stock-entry-location';
import {
  blankTypedProduct,
  findTypedProductProblem,
  hasPositiveQuantityText,
  parseAmountOrZero,
  productInputOfTexts,
  typedProductSchema,
} from './typed-product';

/** Every colour with its comma. */
export const bulkColorsTextMaxLength = collectionSizeLimits.productColors * (productTextLimits.color + 1);

/** Behind it stands the id of the product that comes of the row. */
const rowIdPrefix = 'bulk-';

export const bulkProductRowSchema = typedProductSchema.extend({ id: z.string(), colorsText: z.string() });
export type BulkProductRow = z.infer<typeof bulkProductRowSchema>;

/** With a source row it is a copy of that. */
export function blankBulkProductRow(
  locationId = defaultStoreLocationId,
  source: BulkProductRow = { ...blankTypedProduct(locationId), id: '', colorsText: '' },
): BulkProductRow {
  return { ...source, id: `${rowIdPrefix}${generateUuid()}` };
}

export function parseBulkColors(colorsText: string): string[] {
  return dedupeLabels(colorsText.split(','));
}

/** What a row says of itself in short, under its fields. */
export function summarizeBulkProductRow(
  row: BulkProductRow,
  locationLabels: ReadonlyMap<string, string>,
  locale: UiLocale,
): string[] {
  const say = (key: 'size' | 'pack' | 'wholesale' | 'quantity', text: string) => {
    const value = text.trim();
    return value && translateNewProductText(locale, `mobileProducts.create.summary.${key}`, { value });
  };
  return [
    row.category.trim(),
    say('size', row.sizeRangeText),
    say('pack', row.piecesPerPack),
    say('wholesale', row.defaultWholesalePrice),
    say('quantity', row.initialQuantity),
    row.colorsText.trim(),
    locationLabels.get(row.locationId) ?? '',
  ].filter(Boolean);
}

export interface BulkCheck {
  /** By the row's id. */
  errors: ReadonlyMap<string, string>;
  products: readonly (ProductToCreate & { rowId: string })[];
}

export function validateBulkProductRows(
  rows: readonly BulkProductRow[],
  places: StockEntryPlaces,
  locale: UiLocale,
): BulkCheck {
  const errors = new Map<string, string>();
  const products: BulkCheck['products'][number][] = [];
  for (const row of rows) {
    const locationId = resolveStockEntryLocation(row.locationId, places);
    const stock = { isEntered: hasPositiveQuantityText(row.initialQuantity), stockLocationId: locationId };
    const problem = findTypedProductProblem(row, stock, locale);
    if (problem) {
      errors.set(row.id, problem.text);
      continue;
    }
    try {
      products.push({
        rowId: row.id,
        productInput: {
          ...validateProductInput(productInputOfTexts(row, parseBulkColors(row.colorsText))),
          ids: { productId: row.id.replace(rowIdPrefix, ''), variantIds: {} },
        },
        stockMode: 'total',
        quantities: [{ color: null, quantity: parseAmountOrZero(row.initialQuantity) }],
        locationId,
      });
    } catch (error) {
      const fallback = translateNewProductText(locale, 'mobileProducts.create.error.checkFields');
      errors.set(row.id, localizedValidationMessage(error, locale, fallback));
    }
  }
  return { errors, products };
}
