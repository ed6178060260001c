import { z } from 'zod';
import { type UnsavedForm, useUnsavedForm } from '../../ui/use-unsaved-form';
import { type BulkProductRow, blankBulkProductRow, bulkProductRowSchema } from './bulk-rows';
import { blankNewProductForm, type NewProductForm, newProductFormSchema } from './single-product';

const newProductsSchema = z.object({
  mode: z.enum(['single', 'bulk']),
  single: newProductFormSchema,
  rows: z.array(bulkProductRowSchema).min(1),
});
type NewProducts = z.infer<typeof newProductsSchema>;
export type UnsavedProducts = UnsavedForm<NewProducts>;

export function useUnsavedProducts(locationId: string): UnsavedProducts {
  return useUnsavedForm(
    'new-products:v1',
    newProductsSchema,
    () => ({
      mode: 'single',
      single: blankNewProductForm(locationId),
      rows: [blankBulkProductRow(locationId)],
    }),
    ({ single, rows }) => [single, ...rows].some(isBegun),
  );
}

/** Chosen and not typed, so never empty. */
const chosenFields = ['id', 'locationId', 'colorStockMode'];

function isBegun(product: NewProductForm | BulkProductRow): boolean {
  return Object.entries(product).some(([name, value]) => value.length > 0 && !chosenFields.includes(name));
}
