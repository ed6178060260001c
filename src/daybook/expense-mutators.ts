// Everything that changes the expense book: its categories and the expenses themselves.

import { type DayKey, toDayKey } from '../domain/format/days';
import { addSafeIntegers } from '../domain/format/integers';
import { type ExpenseCategory, expenseCategorySchema, expenseSchema } from '../domain/records/expenses';
import { generateUuid } from '../domain/records/ids';
import { normalizeOptionalText } from '../domain/records/names';
import type { AuthSession } from '../domain/records/session';
import { isRemoteSyncEnabled } from '../platform/run-mode';
import { type GuardedCapability, requireCapability } from '../session/write-guard';
import { deleteChangeRecord } from '../store/change-writer';
import { posDatabase } from '../store/database';
import { buildDeleteChange } from '../store/implied-changes';
import { loadLocalExpenseCategories, loadRecordsWhere } from '../store/table-readers';
import { requireAuthSession } from '../sync/queue/sync-command';
import { loadAuthSession } from '../sync/queue/sync-state';
import { writeChange } from '../sync/queue/write-change';

export async function createExpenseCategory(label: string): Promise<string> {
  const session = await beginExpenseWrite('canManageExpenseCategories');
  const businessId = await loadBusinessId(session);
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
    return { request: { type: 'expenseCategory.upsert', payload: { category } }, result: category.id };
  });
}

export async function renameExpenseCategory(category: ExpenseCategory, label: string): Promise<void> {
  if (!category.isActive) throw new Error('Удаленную категорию нельзя редактировать.');
  await changeCategory(category, { label: normalizeOptionalText(label) ?? '' });
}

/** A category is never removed: recorded expenses go on naming it. */
export async function deactivateExpenseCategory(category: ExpenseCategory): Promise<void> {
  if (category.isActive) await changeCategory(category, { isActive: false });
}

export interface NewExpense {
  /** Null for an expense under a name of its own. */
  categoryId: string | null;
  categoryLabel: string;
  amount: number;
  /** Absent: today. */
  dayKey?: DayKey;
  note: string | null;
}

export async function createExpense({
  categoryId,
  categoryLabel,
  amount,
  dayKey,
  note,
}: NewExpense): Promise<string> {
  const session = await beginExpenseWrite('canCreateExpenses');
  const now = Date.now();
  const expense = expenseSchema.parse({
    id: generateUuid(),
    businessId: await loadBusinessId(session),
    categoryId,
    categoryLabel,
    amount,
    dayKey: dayKey ?? toDayKey(now),
    note,
    createdAt: now,
    voidedAt: null,
  });
  return writeChange(session, async () => ({
    request: { type: 'expense.create', payload: { expense } },
    result: expense.id,
  }));
}

/** The stored row is void at once: no older row of the server revives it. */
export async function deleteExpense(expenseId: string): Promise<void> {
  const session = await beginExpenseWrite('canDeleteExpenses');
  return writeChange(session, async () => ({
    request: { type: 'expense.delete', payload: { expenseId } },
    onDevice: {
      tables: [posDatabase.expenses],
      write: (at) => deleteChangeRecord(buildDeleteChange('expenses', expenseId, at)),
    },
    result: undefined,
  }));
}

/** Null in the demo, which writes its tables itself. */
async function beginExpenseWrite(capability: GuardedCapability): Promise<AuthSession | null> {
  const session = isRemoteSyncEnabled() ? await requireAuthSession() : null;
  await requireCapability(capability);
  return session;
}

async function loadBusinessId(session: AuthSession | null): Promise<string | null> {
  return (session ?? (await loadAuthSession()))?.user.businessId ?? null;
}

function nextSortOrder(categories: readonly ExpenseCategory[]): number {
  const last = Math.max(-1, ...categories.map(({ sortOrder }) => sortOrder));
  return addSafeIntegers(last, 1, 'Expense category sort order');
}

/** Another window may have changed it since it was drawn. */
async function changeCategory(
  { id }: ExpenseCategory,
  changes: Partial<Pick<ExpenseCategory, 'label' | 'isActive'>>,
): Promise<void> {
  const session = await beginExpenseWrite('canManageExpenseCategories');
  return writeChange(session, async (pendingChanges) => {
    const [stored] = await loadRecordsWhere('expenseCategories', 'id', [id], pendingChanges);
    if (!stored?.isActive) throw new Error('Удаленную категорию нельзя редактировать.');
    const category = expenseCategorySchema.parse({ ...stored, ...changes, updatedAt: Date.now() });
    return {
      request: {
        type: 'expenseCategory.upsert',
        payload: { category },
        baseUpdatedAt: stored.updatedAt,
      },
      result: undefined,
    };
  });
}
