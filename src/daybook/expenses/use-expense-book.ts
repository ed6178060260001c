// The expenses and categories as the panel shows them, always as fresh as the tables.

import { addDaysToDayKey, type DayKey } from '../../domain/format/days';
import type { Expense, ExpenseCategory } from '../../domain/records/expenses';
import type { LocalCurrentStoreContext } from '../../domain/records/session';
import { useCurrentStore } from '../../session/use-current-store';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { isNotVoided } from '../../store/record-lists';
import { isInCurrentStore } from '../../store/store-scope';
import { loadLocalExpenseCategories, loadRecordsBetween } from '../../store/table-readers';
import { useLiveQuery } from '../../ui/use-live-query';
import { newestFirst } from './expense-suggestions';

/** What the shop spent on in a season says enough of what it will spend on next. */
const suggestionDays = 90;

const noCategories: readonly ExpenseCategory[] = [];

export function useActiveExpenseCategories(): readonly ExpenseCategory[] {
  return useLiveQuery(loadActiveCategories, [], noCategories);
}

async function loadActiveCategories(): Promise<readonly ExpenseCategory[]> {
  const categories = await loadLocalExpenseCategories();
  return categories
    .filter(({ isActive }) => isActive)
    .sort((left, right) => left.sortOrder - right.sortOrder);
}

/** Standing expenses of the current store. */
export interface ExpenseBook {
  /** Those that the suggestions are learnt from. */
  recentExpenses: readonly Expense[];
  /** The day that was read: while another one is being read, still the one before. */
  day: DayKey;
  /** The newest first. */
  dayExpenses: readonly Expense[];
}

export function useExpenseBook(today: DayKey, day: DayKey): ExpenseBook {
  const currentStore = useCurrentStore();
  return useLiveQuery(
    async () =>
      currentStore === undefined ? emptyExpenseBook(day) : loadExpenseBook(today, day, currentStore),
    [today, day, currentStore],
    emptyExpenseBook(day),
  );
}

function emptyExpenseBook(day: DayKey): ExpenseBook {
  return { recentExpenses: [], day, dayExpenses: [] };
}

async function loadExpenseBook(
  today: DayKey,
  day: DayKey,
  currentStore: LocalCurrentStoreContext | null,
): Promise<ExpenseBook> {
  // Changes first: one that the server confirms meanwhile is then in the tables.
  const pendingChanges = await loadOverlayPendingChanges();
  async function loadDays(firstDay: DayKey, lastDay: DayKey) {
    const expenses = await loadRecordsBetween('expenses', firstDay, lastDay, pendingChanges);
    return expenses.filter((expense) => isNotVoided(expense) && isInCurrentStore(expense, currentStore));
  }
  const [recentExpenses, dayExpenses] = await Promise.all([
    loadDays(addDaysToDayKey(today, 1 - suggestionDays), today),
    loadDays(day, day),
  ]);
  return { recentExpenses, day, dayExpenses: newestFirst(dayExpenses) };
}
