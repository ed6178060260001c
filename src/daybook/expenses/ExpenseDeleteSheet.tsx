// Takes one expense out of the books, from whatever list it was chosen in.
import { useState } from 'react';
import { ConfirmSheet } from '../../ui/ConfirmSheet';
import { triggerErrorHaptic, triggerSuccessHaptic } from '../../ui/haptics';
import { useSingleRun } from '../../ui/use-single-run';
import { useText } from '../../ui/use-text';
import { translateExpensesText } from './expense-messages';
import { deleteExpense } from './expense-mutators';

export interface DoomedExpense {
  id: string;
  categoryLabel: string;
  amountLabel: string;
  timeLabel: string;
  dayLabel?: string;
  note?: string | null;
}

export interface ExpenseDeleteSheetProps {
  expense: DoomedExpense;
  onClose: () => void;
  onDeleteSuccess?: () => void;
}

export function ExpenseDeleteSheet({ expense, onClose, onDeleteSuccess }: ExpenseDeleteSheetProps) {
  const t = useText(translateExpensesText);
  const deletion = useSingleRun();
  const [hasFailed, setFailed] = useState(false);
  const { categoryLabel, amountLabel, dayLabel, timeLabel, note } = expense;
  const details = [categoryLabel, amountLabel, dayLabel, timeLabel, note].filter(Boolean).join(' · ');

  async function submit() {
    setFailed(false);
    try {
      await deleteExpense(expense.id);
    } catch {
      void triggerErrorHaptic();
      return setFailed(true);
    }
    void triggerSuccessHaptic();
    onClose();
    onDeleteSuccess?.();
  }

  return (
    <ConfirmSheet
      title={t('mobileReports.expenses.delete.title')}
      description={`${details}. ${t('mobileReports.expenses.delete.warning')}`}
      confirmLabel={t('mobileReports.expenses.delete.confirm')}
      confirmingLabel={t('mobileReports.expenses.delete.submitting')}
      isConfirming={deletion.isRunning}
      error={hasFailed && t('mobileReports.expenses.delete.error')}
      onCancel={onClose}
      onConfirm={() => void deletion.run(submit)}
    />
  );
}
