// The form of one expense: what is typed and chosen, and what became of the last save.
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { z } from 'zod';
import type { DayKey } from '../../domain/format/days';
import { isCountableAmount } from '../../domain/format/money';
import { readNumber } from '../../domain/format/typed-numbers';
import type { Expense, ExpenseCategory } from '../../domain/records/expenses';
import { generateUuid } from '../../domain/records/ids';
import { normalizeOptionalText } from '../../domain/records/names';
import { isRemoteSyncEnabled } from '../../platform/run-mode';
import { triggerErrorHaptic, triggerSuccessHaptic } from '../../ui/haptics';
import { useLatest } from '../../ui/use-latest';
import { useLiveTodayDayKey } from '../../ui/use-live-today-day-key';
import { useSingleRun } from '../../ui/use-single-run';
import { type ReturnedForm, useUnsavedForm } from '../../ui/use-unsaved-form';
import {
  type ExpenseErrorCode,
  type ExpenseErrorInfo,
  type ExpenseFeedback,
  expenseErrorCodes,
  expenseFeedbackKinds,
} from './expense-messages';
import { createExpense, type NewExpense } from './expense-mutators';

export const expenseFormName = 'expense:v1';
const feedbackDurationMs = 3_000;

const typedExpenseSchema = z.object({
  /** Of the expense that comes of it. Forms of older builds have none. */
  id: z.string().default(generateUuid),
  categoryId: z.string().nullable(),
  /** The expense's own name, typed when no category is selected. */
  name: z.string(),
  detail: z.string(),
  isDetailOpen: z.boolean(),
  amountText: z.string(),
  /** Null for today. */
  chosenDay: z.string().nullable(),
});
type TypedExpense = z.infer<typeof typedExpenseSchema>;
type EntryFields = Omit<TypedExpense, 'id' | 'chosenDay'>;

/** A day without an expense is not kept: tomorrow it would be a trap. */
const isBegun = ({ categoryId, name, amountText }: TypedExpense) =>
  categoryId !== null || name !== '' || amountText !== '';

const emptyFields: EntryFields = {
  categoryId: null,
  name: '',
  detail: '',
  isDetailOpen: false,
  amountText: '',
};

const blankExpense = (chosenDay: DayKey | null = null): TypedExpense => ({
  ...emptyFields,
  id: generateUuid(),
  chosenDay,
});

/** Its name stands in the form, should the category have gone meanwhile. */
export function returnedExpenseForm(expense: Expense): ReturnedForm {
  const form: TypedExpense = {
    id: generateUuid(),
    categoryId: expense.categoryId,
    name: expense.categoryLabel,
    detail: expense.note ?? '',
    isDetailOpen: expense.note !== null,
    amountText: String(expense.amount),
    chosenDay: expense.dayKey,
  };
  return { name: expenseFormName, form, path: '/sales/new', recordIds: [] };
}

export interface ExpenseEntry {
  fields: EntryFields;
  /** Null as well once a category that was selected is no longer active. */
  selectedCategory: ExpenseCategory | null;
  today: DayKey;
  day: DayKey;
  error: ExpenseErrorInfo | null;
  feedback: ExpenseFeedback | null;
  isSaving: boolean;
  canSave: boolean;
  changeFields: (changes: Partial<EntryFields>) => void;
  selectCategory: (categoryId: string | null) => void;
  chooseDay: (day: DayKey) => void;
  showError: (error: ExpenseErrorInfo) => void;
  showFeedback: (feedback: ExpenseFeedback) => void;
  submitQuickExpense: () => void;
}

export function useExpenseEntry(
  activeCategories: readonly ExpenseCategory[],
  fixedDay: DayKey | undefined,
): ExpenseEntry {
  const today = useLiveTodayDayKey();
  const typed = useUnsavedForm(expenseFormName, typedExpenseSchema, blankExpense, isBegun);
  /** Stands in the form while the typed one goes into the book, which is only forgotten once it is there. */
  const next = useUnsavedForm(null, typedExpenseSchema, blankExpense);
  const latestNext = useLatest(next.form);
  const saving = useSingleRun();
  const { id, chosenDay, ...fields } = (saving.isRunning ? next : typed).form;
  const [error, setError] = useState<ExpenseErrorInfo | null>(null);
  const [feedback, setFeedback] = useState<ExpenseFeedback | null>(null);
  const feedbackTimer = useRef<number>(undefined);
  useEffect(() => () => window.clearTimeout(feedbackTimer.current), []);
  const forgetDayWithoutExpense = useEffectEvent(() => {
    if (chosenDay !== null && !isBegun(typed.form)) typed.change({ chosenDay: null });
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: it is the new day that makes a trap of it
  useEffect(() => forgetDayWithoutExpense(), [today]);

  const day = fixedDay ?? chosenDay ?? today;
  const selectedCategory = activeCategories.find(({ id }) => id === fields.categoryId) ?? null;
  const label = selectedCategory?.label ?? fields.name.trim();

  function changeFields(changes: Partial<TypedExpense>) {
    (saving.isRunningNow() ? next : typed).change(changes);
    setError(null);
  }

  function refuse(code: ExpenseErrorCode) {
    void triggerErrorHaptic();
    setError({ code });
  }

  function submitQuickExpense() {
    setError(null);
    setFeedback(null);
    if (label === '') return refuse(expenseErrorCodes.expenseLabelRequired);
    const { value: amount } = readNumber(fields.amountText, 'whole');
    if (amount === null) return refuse(expenseErrorCodes.expenseAmountInvalid);
    if (amount === 0) return refuse(expenseErrorCodes.expenseAmountPositive);
    if (!isCountableAmount(amount)) return refuse(expenseErrorCodes.expenseAmountTooLarge);

    const expense: NewExpense = {
      id,
      categoryId: selectedCategory?.id ?? null,
      categoryLabel: label,
      amount,
      dayKey: fixedDay ?? chosenDay ?? undefined,
      // A detail belongs to its category; without one it is not on the screen either.
      note: selectedCategory && normalizeOptionalText(fields.detail),
    };
    void saving.run(() => save(expense));
  }

  async function save(expense: NewExpense) {
    // What was begun during a save that failed comes after it.
    if (!isBegun(next.form)) next.change(blankExpense(chosenDay));
    const pendingServer = isRemoteSyncEnabled();
    try {
      await createExpense(expense);
    } catch (failure) {
      void triggerErrorHaptic();
      setError({ code: expenseErrorCodes.expenseSave, failure });
      return;
    }
    void triggerSuccessHaptic();
    const begun = latestNext.current;
    typed.change(begun);
    if (!isBegun(begun)) typed.forget();
    next.change(blankExpense());
    setFeedback({ kind: expenseFeedbackKinds.created, amount: expense.amount, pendingServer });
    window.clearTimeout(feedbackTimer.current);
    feedbackTimer.current = window.setTimeout(() => setFeedback(null), feedbackDurationMs);
  }

  return {
    fields,
    selectedCategory,
    today,
    day,
    error,
    feedback,
    isSaving: saving.isRunning,
    canSave: label !== '' && fields.amountText !== '' && (fixedDay !== undefined || day <= today),
    changeFields,
    selectCategory: (categoryId) => changeFields({ categoryId, name: '', detail: '', isDetailOpen: false }),
    chooseDay(nextDay) {
      changeFields({ chosenDay: nextDay === today ? null : nextDay });
      setFeedback(null);
    },
    showError: setError,
    showFeedback: setFeedback,
    submitQuickExpense,
  };
}
