// Everything that changes the expense book: its categories and the expenses themselves.

import { type DayKey, toDayKey } from '../domain/format/days';
import { addSafeIntegers } from '../domain/format/integers';
import { type ExpenseCategory, expenseCategorySchema, expenseSchema } from '../domain/records/expenses';
import { generateUuid } from '../domain/records/ids';
import { normalizeOptionalText } from '../domain/records/names';
import type { AuthSession } from '../domain/records/session';
import { isRemoteSyncEnabled } from '../platform/run-mode';
import { type GuardedCapability, requireCapability } from '../session/write-guard';
import { posDatabase } from '../store/database';
import { isNotVoided } from '../store/record-lists';
import { buildSyncCommand, requireAuthSession, submitSyncCommand } from '../sync/sync-command';
import { loadAuthSession } from '../sync/sync-state';

export async function createExpenseCategory(label: string): Promise<string> {
  const session = await beginExpenseWrite('canManageExpenseCategories');
  const now = Date.now();
  const category = expenseCategorySchema.parse({
    id: generateUuid(),
    businessId: await loadBusinessId(session),
    label: normalizeOptionalText(label) ?? '',
    sortOrder: await nextSortOrder(),
    isActive: true,
    createdAt: now,
    updatedAt: now,
  });
  await saveCategory(session, category, null);
  return category.id;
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
  if (session === null) {
    await posDatabase.expenses.add(expense);
  } else {
    const command = await buildSyncCommand({ type: 'expense.create', payload: { expense } });
    await submitSyncCommand({ command, expectedSession: session });
  }
  return expense.id;
}

export async function deleteExpense(expenseId: string): Promise<void> {
  const session = await beginExpenseWrite('canDeleteExpenses');
  const { expenses } = posDatabase;
  if (session === null) {
    await posDatabase.transaction('rw', expenses, () => voidStoredExpense(expenseId, Date.now()));
    return;
  }
  const command = await buildSyncCommand({ type: 'expense.delete', payload: { expenseId } });
  await submitSyncCommand({
    command,
    expectedSession: session,
    tables: [expenses],
    applyLocal: () => voidStoredExpense(expenseId, command.createdAt),
  });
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

async function nextSortOrder(): Promise<number> {
  const last = await posDatabase.expenseCategories.orderBy('sortOrder').last();
  return addSafeIntegers(last?.sortOrder ?? -1, 1, 'Expense category sort order');
}

async function changeCategory(
  category: ExpenseCategory,
  changes: Partial<Pick<ExpenseCategory, 'label' | 'isActive'>>,
): Promise<void> {
  const changed = expenseCategorySchema.parse({ ...category, ...changes, updatedAt: Date.now() });
  const session = await beginExpenseWrite('canManageExpenseCategories');
  await saveCategory(session, changed, category.updatedAt);
}

async function saveCategory(
  session: AuthSession | null,
  category: ExpenseCategory,
  baseUpdatedAt: number | null,
): Promise<void> {
  if (session === null) {
    await posDatabase.expenseCategories.put(category);
    return;
  }
  const command = await buildSyncCommand({
    type: 'expenseCategory.upsert',
    payload: { category },
    baseUpdatedAt,
  });
  await submitSyncCommand({ command, expectedSession: session });
}

async function voidStoredExpense(expenseId: string, voidedAt: number): Promise<void> {
  const expense = await posDatabase.expenses.get(expenseId);
  if (expense && isNotVoided(expense)) {
    await posDatabase.expenses.put(expenseSchema.parse({ ...expense, voidedAt }));
  }
}
