import { useState } from 'react';
import { formatDayKey, formatTime } from '../domain/format/dates';
import type { DayKey } from '../domain/format/days';
import { formatMoneyAmount } from '../domain/format/money';
import type { Expense } from '../domain/records/expenses';
import { Band } from '../ui/Band';
import { BottomSheet } from '../ui/BottomSheet';
import { Button } from '../ui/Button';
import { triggerErrorHaptic, triggerSuccessHaptic } from '../ui/haptics';
import { IconButton } from '../ui/IconButton';
import { TrashIcon } from '../ui/icons';
import { ListRow } from '../ui/ListRow';
import { useLocale } from '../ui/LocaleProvider';
import { Money } from '../ui/Money';
import { useSingleRun } from '../ui/use-single-run';
import { useText } from '../ui/use-text';
import {
  type ExpenseErrorInfo,
  expenseErrorCodes,
  expenseErrorInfo,
  translateExpensesText,
} from './expense-messages';
import { deleteExpense } from './expense-mutators';

export interface ExpenseDayListProps {
  expenses: readonly Expense[];
  total: number;
  day: DayKey;
  isToday: boolean;
  canDelete: boolean;
  onDeleteFailed: (error: ExpenseErrorInfo) => void;
}

export function ExpenseDayList({
  expenses,
  total,
  day,
  isToday,
  canDelete,
  onDeleteFailed,
}: ExpenseDayListProps) {
  const { locale } = useLocale();
  const t = useText(translateExpensesText);
  const [doomedId, setDoomedId] = useState<string | null>(null);
  const deletion = useSingleRun();
  const doomed = expenses.find(({ id }) => id === doomedId);

  async function submitExpenseDelete({ id }: Expense) {
    try {
      await deleteExpense(id);
      void triggerSuccessHaptic();
    } catch (failure) {
      void triggerErrorHaptic();
      onDeleteFailed(expenseErrorInfo(failure, expenseErrorCodes.expenseDelete));
    }
    setDoomedId(null);
  }

  return (
    <>
      <Band
        divided
        title={
          isToday
            ? t('mobileExpenses.entry.listToday')
            : t('mobileExpenses.entry.listDate', { date: formatDayKey(day, locale) })
        }
        note={<Money className="text-ink">{formatMoneyAmount(total, locale)}</Money>}
      >
        {expenses.map((expense) => (
          <ListRow key={expense.id}>
            <div className="flex items-center gap-3">
              <div className="min-w-0 flex-1">
                <div className="truncate font-semibold">{expense.categoryLabel}</div>
                <div className="text-small text-ink-muted">
                  {expense.note && `${expense.note} · `}
                  {formatTime(expense.createdAt, locale)}
                </div>
              </div>
              <Money>{formatMoneyAmount(expense.amount, locale)}</Money>
              {canDelete && (
                <IconButton
                  label={t('mobileExpenses.entry.deleteAria', { category: expense.categoryLabel })}
                  className="-mr-3 -ml-2 text-ink-muted"
                  onClick={() => setDoomedId(expense.id)}
                >
                  <TrashIcon className="size-5" />
                </IconButton>
              )}
            </div>
          </ListRow>
        ))}
      </Band>
      {doomed && (
        <BottomSheet
          compact
          title={t('mobileExpenses.expense.delete.title')}
          closeDisabled={deletion.isRunning}
          onClose={() => setDoomedId(null)}
          footer={
            <Button
              look="danger"
              busy={deletion.isRunning}
              busyLabel={t('mobileExpenses.expense.delete.deleting')}
              onClick={() => void deletion.run(() => submitExpenseDelete(doomed))}
            >
              {t('mobileExpenses.expense.delete.action')}
            </Button>
          }
        >
          <div className="flex flex-wrap items-baseline justify-between gap-x-3">
            <div className="min-w-0">
              <div className="font-semibold">{doomed.categoryLabel}</div>
              {doomed.note && <div className="text-small text-ink-muted">{doomed.note}</div>}
            </div>
            <Money className="ml-auto">{formatMoneyAmount(doomed.amount, locale)}</Money>
          </div>
          <p className="mt-3 text-ink-muted">{t('mobileExpenses.expense.delete.description')}</p>
        </BottomSheet>
      )}
    </>
  );
}
