// What the expense panel offers to tap, learnt from the expenses recorded so far.
import { compareLocalizedLabels } from '../../domain/format/collation';
import type { Expense, ExpenseCategory } from '../../domain/records/expenses';
import { normalizeForSearch, normalizeOptionalText, normalizeSearchText } from '../../domain/records/names';
import { isNotVoided } from '../../store/record-lists';

const topCategoryChipLimit = 3;
const recentCategoryLimit = 3;
const detailSuggestionLimit = 3;

/** The most used categories. The selected one is always among them, last if it is not used much. */
export function topExpenseCategories(
  activeCategories: readonly ExpenseCategory[],
  expenses: readonly Expense[],
  selectedCategoryId: string | null,
  limit = topCategoryChipLimit,
): ExpenseCategory[] {
  if (limit <= 0) return [];
  const uses = new Map<string, number>();
  for (const { categoryId } of expenses.filter(isNotVoided)) {
    if (categoryId !== null) uses.set(categoryId, (uses.get(categoryId) ?? 0) + 1);
  }
  const usesOf = ({ id }: ExpenseCategory) => uses.get(id) ?? 0;
  const top = activeCategories
    .toSorted((left, right) => usesOf(right) - usesOf(left) || left.sortOrder - right.sortOrder)
    .slice(0, limit);
  const selected = activeCategories.find(({ id }) => id === selectedCategoryId);
  return selected === undefined || top.includes(selected) ? top : [...top.slice(0, limit - 1), selected];
}

export function recentExpenseCategories(
  activeCategories: readonly ExpenseCategory[],
  expenses: readonly Expense[],
  limit = recentCategoryLimit,
): ExpenseCategory[] {
  const categories = new Map(activeCategories.map((category) => [category.id, category]));
  const recent = new Set<ExpenseCategory>();
  for (const { categoryId } of newestFirst(expenses.filter(isNotVoided))) {
    if (recent.size >= limit) break;
    const category = categoryId === null ? undefined : categories.get(categoryId);
    if (category) recent.add(category);
  }
  return [...recent];
}

interface DetailUse {
  text: string;
  count: number;
  lastUsedAt: number;
}

/** The notes used most with the category, each in its newest wording. */
export function expenseDetailSuggestions(
  expenses: readonly Expense[],
  selectedCategoryId: string | null,
  limit = detailSuggestionLimit,
): string[] {
  if (selectedCategoryId === null || limit <= 0) return [];
  const uses = new Map<string, DetailUse>();
  const ofCategory = expenses.filter(
    (expense) => expense.categoryId === selectedCategoryId && isNotVoided(expense),
  );
  for (const { note, createdAt } of newestFirst(ofCategory)) {
    const text = normalizeOptionalText(note);
    if (text === null) continue;
    const key = normalizeSearchText(text);
    const use = uses.get(key);
    if (use) use.count += 1;
    else uses.set(key, { text, count: 1, lastUsedAt: createdAt });
  }
  return [...uses.values()]
    .sort(
      (left, right) =>
        right.count - left.count ||
        right.lastUsedAt - left.lastUsedAt ||
        compareLocalizedLabels({
          left: left.text,
          right: right.text,
          leftStableKey: left.text,
          rightStableKey: right.text,
          locale: 'ru',
        }),
    )
    .slice(0, limit)
    .map(({ text }) => text);
}

export function filterExpenseCategories(
  categories: readonly ExpenseCategory[],
  query: string,
): readonly ExpenseCategory[] {
  const wanted = normalizeForSearch(query);
  if (wanted === '') return categories;
  return categories.filter(({ label }) => normalizeForSearch(label).includes(wanted));
}

export function newestFirst(expenses: readonly Expense[]): Expense[] {
  return expenses.toSorted((left, right) => right.createdAt - left.createdAt);
}
