import { groupBy } from '../../domain/collections';
import { formatDayKey, formatTime } from '../../domain/format/dates';
import { formatCount } from '../../domain/format/numbers';
import type { Expense } from '../../domain/records/expenses';
import { normalizeForSearch } from '../../domain/records/names';
import { sumAmounts } from '../ledger/customer-ledger';
import { type ReportTextOptions, reportMoneyLabel } from './report-labels';
import type { ExpenseCategoryRow, ExpenseRow } from './report-rows';
import { recordCountForms } from './report-unit-forms';
import { compareNewestFirst } from './rows-by-time';

export function buildExpenseRows(expenses: readonly Expense[], options: ReportTextOptions): ExpenseRow[] {
  return expenses.toSorted(compareNewestFirst).map((expense) => ({
    id: expense.id,
    categoryKey: categoryKeyOf(expense),
    categoryLabel: expense.categoryLabel,
    note: expense.note,
    amountLabel: reportMoneyLabel(expense.amount, options),
    dayLabel: formatDayKey(expense.dayKey, options.locale),
    timeLabel: formatTime(expense.createdAt),
  }));
}

/** A category that was renamed in between is shown by its latest name. */
export function summarizeExpensesByCategory(
  expenses: readonly Expense[],
  options: ReportTextOptions,
): ExpenseCategoryRow[] {
  const categories = groupBy(expenses.toSorted(compareNewestFirst), categoryKeyOf);
  return [...categories]
    .map(([categoryKey, ofCategory]): ExpenseCategoryRow => {
      const amountTotal = sumAmounts(ofCategory);
      return {
        categoryKey,
        categoryLabel: ofCategory[0]?.categoryLabel ?? '',
        expenseCount: ofCategory.length,
        expenseCountLabel: formatCount(ofCategory.length, options.locale, recordCountForms),
        amountTotal,
        amountLabel: reportMoneyLabel(amountTotal, options),
      };
    })
    .sort((left, right) => right.amountTotal - left.amountTotal || right.expenseCount - left.expenseCount);
}

function categoryKeyOf({ categoryId, categoryLabel }: Expense): string {
  return categoryId ? `category:${categoryId}` : `label:${normalizeForSearch(categoryLabel)}`;
}
