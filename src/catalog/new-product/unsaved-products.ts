import { z } from 'zod';
import { persistentStore, unfinishedWorkPrefix } from '../../platform/key-value-store';
import { type BulkProductRow, blankBulkProductRow, bulkProductRowSchema } from './bulk-rows';
import { blankNewProductForm, type NewProductForm, newProductFormSchema } from './single-product';

const storageKey = `${unfinishedWorkPrefix}new-products:v1`;

const unsavedProductsSchema = z.object({
  mode: z.enum(['single', 'bulk']),
  form: newProductFormSchema,
  rows: z.array(bulkProductRowSchema).min(1),
});
export type UnsavedProducts = z.infer<typeof unsavedProductsSchema>;

export const blankProducts = (locationId: string): UnsavedProducts => ({
  mode: 'single',
  form: blankNewProductForm(locationId),
  rows: [blankBulkProductRow(locationId)],
});

/** Ten typed colours outlive a sheet that was swept away by mistake and an app that is killed. */
export function keepUnsavedProducts(products: UnsavedProducts): void {
  if ([products.form, ...products.rows].some(isBegun)) {
    persistentStore.write(storageKey, JSON.stringify(products));
  } else {
    persistentStore.remove(storageKey);
  }
}

export function readUnsavedProducts(): UnsavedProducts | null {
  try {
    return unsavedProductsSchema.parse(JSON.parse(persistentStore.read(storageKey) ?? 'null'));
  } catch {
    return null;
  }
}

/** Chosen and not typed, so never empty. */
const chosenFields = ['id', 'locationId', 'colorStockMode'];

function isBegun(product: NewProductForm | BulkProductRow): boolean {
  return Object.entries(product).some(([name, value]) => value.length > 0 && !chosenFields.includes(name));
}
