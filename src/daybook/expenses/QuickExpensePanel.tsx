// An expense in a few taps: what for, how much, saved. Below it stand the day's expenses.
import type { DayKey } from '../../domain/format/days';
import { sumMoneyAmounts } from '../../domain/format/money';
import { useCurrentCapabilities } from '../../session/use-current-capabilities';
import { ExpenseCategoryPicker } from './ExpenseCategoryPicker';
import { ExpenseCategorySheets } from './ExpenseCategorySheets';
import { ExpenseDayList } from './ExpenseDayList';
import { ExpenseEntryForm } from './ExpenseEntryForm';
import { useCategorySheets } from './use-category-sheets';
import { useActiveExpenseCategories, useExpenseBook } from './use-expense-book';
import { useExpenseEntry } from './use-expense-entry';

export interface QuickExpensePanelProps {
  /** Records for this day only and asks for none. */
  fixedDay?: DayKey;
}

export function QuickExpensePanel(props: QuickExpensePanelProps) {
  const { canCreateExpenses } = useCurrentCapabilities();
  return canCreateExpenses ? <ExpenseBookPanel {...props} /> : null;
}

function ExpenseBookPanel({ fixedDay }: QuickExpensePanelProps) {
  const { canDeleteExpenses, canManageExpenseCategories } = useCurrentCapabilities();
  const activeCategories = useActiveExpenseCategories();
  const entry = useExpenseEntry(activeCategories, fixedDay);
  const sheets = useCategorySheets(activeCategories, entry);
  const { recentExpenses, day, dayExpenses } = useExpenseBook(entry.today, entry.day);
  return (
    <>
      <ExpenseEntryForm
        entry={entry}
        activeCategories={activeCategories}
        expenses={recentExpenses}
        hasDayField={fixedDay === undefined}
        onOpenPicker={sheets.openPicker}
      />
      {dayExpenses.length > 0 && (
        <ExpenseDayList
          expenses={dayExpenses}
          total={sumMoneyAmounts(dayExpenses.map(({ amount }) => amount))}
          day={day}
          isToday={day === entry.today}
          canDelete={canDeleteExpenses}
        />
      )}
      {sheets.isPickerOpen && (
        <ExpenseCategoryPicker
          activeCategories={activeCategories}
          expenses={recentExpenses}
          selectedCategoryId={entry.selectedCategory?.id ?? null}
          canManage={canManageExpenseCategories}
          onSelect={(category) => {
            entry.selectCategory(category.id);
            sheets.closePicker();
          }}
          onManage={sheets.openEdit}
          onCreate={sheets.openCreate}
          onClose={sheets.closePicker}
        />
      )}
      <ExpenseCategorySheets sheets={sheets} />
    </>
  );
}
