import type { z } from 'zod';
import { linkedIdSchema, record, timestampSchema, trimmedText, uuidSchema } from './fields';
import { customerTextLimits, searchTextMaxLength } from './limits';

export const customerSchema = record(() => ({
  id: uuidSchema,
  name: trimmedText(customerTextLimits.name),
  shopName: trimmedText(customerTextLimits.shopName).nullable(),
  phone: trimmedText(customerTextLimits.phone).nullable(),
  searchText: trimmedText(searchTextMaxLength),
  photoId: linkedIdSchema,
  createdAt: timestampSchema,
  updatedAt: timestampSchema,
  /** A deleted customer stays, hidden, so that sales and payments keep their customer. */
  deletedAt: timestampSchema.nullable().default(null),
}));
export type Customer = z.infer<typeof customerSchema>;
