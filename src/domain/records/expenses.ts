import { z } from 'zod';
import {
  businessIdSchema,
  dayKeySchema,
  linkedIdSchema,
  nonNegativeInt32Schema,
  optionalTextSchema,
  positiveMoneySchema,
  record,
  timestampSchema,
  trimmedText,
  uuidSchema,
} from './fields';
import { textLengthLimits } from './limits';

const categoryLabelSchema = trimmedText(textLengthLimits.name);

export const expenseCategorySchema = record(() => ({
  id: uuidSchema,
  businessId: businessIdSchema,
  label: categoryLabelSchema,
  sortOrder: nonNegativeInt32Schema,
  isActive: z.boolean(),
  createdAt: timestampSchema,
  updatedAt: timestampSchema,
}));
export type ExpenseCategory = z.infer<typeof expenseCategorySchema>;

export const expenseSchema = record(() => ({
  id: uuidSchema,
  businessId: businessIdSchema,
  storeId: linkedIdSchema,
  categoryId: uuidSchema.nullable(),
  /** The label at the time of the expense: a category renamed later changes no history. */
  categoryLabel: categoryLabelSchema,
  amount: positiveMoneySchema,
  dayKey: dayKeySchema,
  note: optionalTextSchema,
  createdAt: timestampSchema,
  /** A deleted expense stays, marked. */
  voidedAt: timestampSchema.nullable().default(null),
}));
export type Expense = z.infer<typeof expenseSchema>;
