import { z } from 'zod';
import { persistentStore, unfinishedWorkPrefix } from '../../platform/key-value-store';

const storageKey = `${unfinishedWorkPrefix}expense:v1`;

const unsavedExpenseSchema = z.object({
  categoryId: z.string().nullable(),
  /** The expense's own name, typed when no category is selected. */
  name: z.string(),
  detail: z.string(),
  isDetailOpen: z.boolean(),
  amountText: z.string(),
  /** Null for today. */
  chosenDay: z.string().nullable(),
});

export type UnsavedExpense = z.infer<typeof unsavedExpenseSchema>;

/** What is typed of an expense outlives a wrong tap on another operation and an app that is killed. */
export function keepUnsavedExpense(expense: UnsavedExpense): void {
  const isBegun = expense.categoryId !== null || expense.name !== '' || expense.amountText !== '';
  // A day without an expense is not kept: tomorrow it would be a trap.
  if (isBegun) persistentStore.write(storageKey, JSON.stringify(expense));
  else persistentStore.remove(storageKey);
}

export function readUnsavedExpense(): UnsavedExpense | null {
  try {
    return unsavedExpenseSchema.parse(JSON.parse(persistentStore.read(storageKey) ?? 'null'));
  } catch {
    return null;
  }
}
