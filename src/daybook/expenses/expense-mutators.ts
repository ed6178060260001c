// Everything that changes the expense book: its categories and the expenses themselves.
import { buildDeleteChange } from '../../domain/commands/row-changes';
import { type DayKey, toDayKey } from '../../domain/format/days';
import { addSafeIntegers } from '../../domain/format/integers';
import {
  type Expense,
  type ExpenseCategory,
  expenseCategorySchema,
  expenseSchema,
} from '../../domain/records/expenses';
import { generateUuid } from '../../domain/records/ids';
import { normalizeOptionalText } from '../../domain/records/names';
import { beginWrite } from '../../session/begin-write';
import { deleteChangeRecord } from '../../store/change-writer';
import { posDatabase } from '../../store/database';
import { loadLocalExpenseCategories, loadRecordsWhere } from '../../store/table-readers';
import { writeChange } from '../../sync/queue/write-change';

export async function createExpenseCategory(label: string): Promise<string> {
  const { session, businessId } = await beginWrite('canManageExpenseCategories');
  return writeChange(session, async (pendingChanges) => {
    const now = Date.now();
    const category = expenseCategorySchema.parse({
      id: generateUuid(),
      businessId,
      label: normalizeOptionalText(label) ?? '',
      sortOrder: nextSortOrder(await loadLocalExpenseCategories(pendingChanges)),
      isActive: true,
      createdAt: now,
      updatedAt: now,
    });
    return { commands: [{ type: 'expenseCategory.upsert', payload: { category } }], result: category.id };
  });
}

export async function renameExpenseCategory(category: ExpenseCategory, label: string): Promise<void> {
  assertNotDeleted(category);
  await changeCategory(category, (stored) => {
    assertNotDeleted(stored);
    return { ...stored, label: normalizeOptionalText(label) ?? '' };
  });
}

/** A category is never removed: recorded expenses go on naming it. */
export async function deactivateExpenseCategory(category: ExpenseCategory): Promise<void> {
  if (!category.isActive) return;
  await changeCategory(category, (stored) => (stored?.isActive ? { ...stored, isActive: false } : null));
}

export interface NewExpense {
  /** Of the form that it was typed in: one that comes back after a dead battery is not booked again. */
  id?: string;
  /** Null for an expense under a name of its own. */
  categoryId: string | null;
  categoryLabel: string;
  amount: number;
  /** Absent: today. */
  dayKey?: DayKey;
  note: string | null;
}

export async function createExpense({
  id = generateUuid(),
  categoryId,
  categoryLabel,
  amount,
  dayKey,
  note,
}: NewExpense): Promise<string> {
  const { session, businessId } = await beginWrite('canCreateExpenses');
  const now = Date.now();
  const expense = expenseSchema.parse({
    id,
    businessId,
    categoryId,
    categoryLabel,
    amount,
    dayKey: dayKey ?? toDayKey(now),
    note,
    createdAt: now,
    voidedAt: null,
  });
  return writeChange(session, async (pendingChanges) => {
    const [booked] = await loadRecordsWhere('expenses', 'id', [id], pendingChanges);
    // A form that comes back in the morning still means the day on which it was saved.
    const meant = booked && { ...expense, dayKey: dayKey ?? booked.dayKey };
    if (meant && isSameExpense(booked, meant)) return { commands: [], result: id };
    const created = booked ? { ...expense, id: generateUuid() } : expense;
    return { commands: [{ type: 'expense.create', payload: { expense: created } }], result: created.id };
  });
}

function isSameExpense(left: Expense, right: Expense): boolean {
  const fields = ['categoryId', 'categoryLabel', 'amount', 'dayKey', 'note', 'voidedAt'] as const;
  return fields.every((field) => left[field] === right[field]);
}

/** The stored row is void at once: no older row of the server revives it. */
export async function deleteExpense(expenseId: string): Promise<void> {
  const { session } = await beginWrite('canDeleteExpenses');
  return writeChange(session, async () => ({
    commands: [{ type: 'expense.delete', payload: { expenseId } }],
    inTransaction: {
      tables: [posDatabase.expenses],
      run: (at) => deleteChangeRecord(buildDeleteChange('expenses', expenseId, at)),
    },
    result: undefined,
  }));
}

function nextSortOrder(categories: readonly ExpenseCategory[]): number {
  const last = Math.max(-1, ...categories.map(({ sortOrder }) => sortOrder));
  return addSafeIntegers(last, 1, 'Expense category sort order');
}

function assertNotDeleted(category: ExpenseCategory | undefined): asserts category {
  if (!category?.isActive) throw new Error('Удаленную категорию нельзя редактировать.');
}

/** Another window may have changed the category since it was drawn, so the change is made to the stored one. */
async function changeCategory(
  { id }: ExpenseCategory,
  change: (stored: ExpenseCategory | undefined) => ExpenseCategory | null,
): Promise<void> {
  const { session } = await beginWrite('canManageExpenseCategories');
  return writeChange(session, async (pendingChanges) => {
    const [stored] = await loadRecordsWhere('expenseCategories', 'id', [id], pendingChanges);
    const changed = change(stored);
    if (changed === null) return { commands: [], result: undefined };
    const category = expenseCategorySchema.parse({ ...changed, updatedAt: Date.now() });
    const baseUpdatedAt = stored?.updatedAt ?? null;
    return {
      commands: [{ type: 'expenseCategory.upsert', payload: { category }, baseUpdatedAt }],
      result: undefined,
    };
  });
}
