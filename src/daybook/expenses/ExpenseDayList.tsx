import { useState } from 'react';
import { formatDayKey, formatTime } from '../../domain/format/dates';
import type { DayKey } from '../../domain/format/days';
import { formatMoneyAmount } from '../../domain/format/money';
import type { Expense } from '../../domain/records/expenses';
import { Band } from '../../ui/Band';
import { IconButton } from '../../ui/IconButton';
import { TrashIcon } from '../../ui/icons';
import { ListRow } from '../../ui/ListRow';
import { useLocale } from '../../ui/LocaleProvider';
import { Money } from '../../ui/Money';
import { useText } from '../../ui/use-text';
import { ExpenseDeleteSheet } from './ExpenseDeleteSheet';
import { translateExpensesText } from './expense-messages';

export interface ExpenseDayListProps {
  expenses: readonly Expense[];
  total: number;
  day: DayKey;
  isToday: boolean;
  canDelete: boolean;
}

export function ExpenseDayList({ expenses, total, day, isToday, canDelete }: ExpenseDayListProps) {
  const { locale } = useLocale();
  const t = useText(translateExpensesText);
  const [doomedId, setDoomedId] = useState<string | null>(null);
  const doomed = expenses.find(({ id }) => id === doomedId);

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
            <div className="flex items-center">
              <div className="min-w-0 flex-1 pr-3">
                <div className="truncate font-semibold">{expense.categoryLabel}</div>
                <div className="text-small text-ink-muted">
                  {expense.note && `${expense.note} · `}
                  {formatTime(expense.createdAt)}
                </div>
              </div>
              <Money>{formatMoneyAmount(expense.amount, locale)}</Money>
              {canDelete && (
                <IconButton
                  label={t('mobileExpenses.entry.deleteAria', { category: expense.categoryLabel })}
                  className="-mr-4 -ml-1.5 text-ink-muted"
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
        <ExpenseDeleteSheet
          expense={{
            id: doomed.id,
            categoryLabel: doomed.categoryLabel,
            amountLabel: formatMoneyAmount(doomed.amount, locale),
            timeLabel: formatTime(doomed.createdAt),
            note: doomed.note,
          }}
          onClose={() => setDoomedId(null)}
        />
      )}
    </>
  );
}
