// The expenses and categories as the panel shows them, always as fresh as the tables.

import { useMemo } from 'react';
import type { Expense, ExpenseCategory } from '../domain/records/expenses';
import type { LocalCurrentStoreContext } from '../domain/records/session';
import { isRemoteSyncEnabled } from '../platform/run-mode';
import { loadOverlayPendingChanges } from '../store/overlay';
import { isNotVoided } from '../store/record-lists';
import { computeCurrentStoreContext } from '../store/store-context';
import { isInCurrentStore } from '../store/store-scope';
import { loadLocalActiveExpenses, loadLocalExpenseCategories } from '../store/table-readers';
import { useLiveQuery } from '../ui/use-live-query';

interface ExpenseRows {
  categories: readonly ExpenseCategory[];
  expenses: readonly Expense[];
  storeContext: LocalCurrentStoreContext | null;
}

const noRows: ExpenseRows = { categories: [], expenses: [], storeContext: null };

export interface ExpenseBook {
  activeCategories: readonly ExpenseCategory[];
  /** The standing expenses of the current store, of all days. */
  expenses: readonly Expense[];
}

export function useExpenseBook(): ExpenseBook {
  const { categories, expenses, storeContext } = useLiveQuery(loadExpenseRows, [], noRows);
  const activeCategories = useMemo(
    () =>
      categories.filter(({ isActive }) => isActive).sort((left, right) => left.sortOrder - right.sortOrder),
    [categories],
  );
  const ownExpenses = useMemo(
    () => expenses.filter((expense) => isNotVoided(expense) && isInCurrentStore(expense, storeContext)),
    [expenses, storeContext],
  );
  return { activeCategories, expenses: ownExpenses };
}

async function loadExpenseRows(): Promise<ExpenseRows> {
  const isRemote = isRemoteSyncEnabled();
  // Changes first: one that the server confirms meanwhile is then in the tables.
  const pendingChanges = isRemote ? await loadOverlayPendingChanges() : [];
  const [categories, expenses, storeContext] = await Promise.all([
    loadLocalExpenseCategories(pendingChanges),
    loadLocalActiveExpenses(pendingChanges),
    isRemote ? computeCurrentStoreContext() : null,
  ]);
  return { categories, expenses, storeContext };
}
