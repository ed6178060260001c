import { z } from 'zod';
import type { TypedCommandPayload } from '../../domain/commands/command-payloads';
import { type ReturnedForm, type UnsavedForm, useUnsavedForm } from '../../ui/use-unsaved-form';
import { type BulkProductRow, blankBulkProductRow, bulkProductRowSchema } from './bulk-rows';
import {
  blankNewProductForm,
  formOfCreatedProduct,
  type NewProductForm,
  newProductFormSchema,
} from './single-product';

export const newProductsFormName = 'new-products:v1';

const newProductsSchema = z.object({
  mode: z.enum(['single', 'bulk']),
  single: newProductFormSchema,
  rows: z.array(bulkProductRowSchema).min(1),
});
type NewProducts = z.infer<typeof newProductsSchema>;
export type UnsavedProducts = UnsavedForm<NewProducts>;

export function useUnsavedProducts(locationId: string): UnsavedProducts {
  return useUnsavedForm(
    newProductsFormName,
    newProductsSchema,
    () => ({
      mode: 'single',
      single: blankNewProductForm(locationId),
      rows: [blankBulkProductRow(locationId)],
    }),
    ({ single: { ids, ...single }, rows }) => [single, ...rows].some(isBegun),
  );
}

/** A new product that the server has refused, whichever form it was typed in. */
export function returnedProductForm(
  command: TypedCommandPayload<'product.save' | 'product.save-with-initial-stock'>,
): ReturnedForm {
  const initialStock = command.type === 'product.save' ? [] : command.payload.initialStock;
  const single = formOfCreatedProduct(command.payload, initialStock);
  const form: NewProducts = { mode: 'single', single, rows: [blankBulkProductRow(single.locationId)] };
  return { name: newProductsFormName, form, path: '/products', recordIds: [] };
}

/** Chosen and not typed, so never empty. */
const chosenFields = ['id', 'locationId', 'colorStockMode'];

export function isBegun(product: Omit<NewProductForm, 'ids'> | BulkProductRow): boolean {
  return Object.entries(product).some(([name, value]) => value.length > 0 && !chosenFields.includes(name));
}
