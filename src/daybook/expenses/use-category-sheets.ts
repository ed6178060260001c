// Choosing, adding, renaming and deleting expense categories: which sheet is open, and what its button does.
import { useState } from 'react';
import type { ExpenseCategory } from '../../domain/records/expenses';
import { sameNameTest } from '../../domain/records/names';
import { triggerErrorHaptic, triggerLightHaptic, triggerSuccessHaptic } from '../../ui/haptics';
import { useSingleRun } from '../../ui/use-single-run';
import {
  type ExpenseErrorCode,
  type ExpenseErrorInfo,
  expenseErrorCodes,
  expenseFeedbackKinds,
} from './expense-messages';
import { createExpenseCategory, deactivateExpenseCategory, renameExpenseCategory } from './expense-mutators';
import type { ExpenseEntry } from './use-expense-entry';

type OpenSheet = { kind: 'create' } | { kind: 'edit' | 'archive'; categoryId: string };

export interface CategorySheets {
  isPickerOpen: boolean;
  openPicker: () => void;
  closePicker: () => void;

  isCreating: boolean;
  /** Null once the category was deleted elsewhere: its sheet closes by itself. */
  editedCategory: ExpenseCategory | null;
  archivedCategory: ExpenseCategory | null;
  name: string;
  error: ExpenseErrorInfo | null;
  isBusy: boolean;
  openCreate: () => void;
  openEdit: (category: ExpenseCategory) => void;
  openArchive: (category: ExpenseCategory) => void;
  changeName: (name: string) => void;
  closeSheet: () => void;
  submitCategoryCreate: () => void;
  submitCategoryRename: () => void;
  submitCategoryArchive: () => void;
}

export function useCategorySheets(
  activeCategories: readonly ExpenseCategory[],
  { fields, selectCategory, showFeedback }: ExpenseEntry,
): CategorySheets {
  const [isPickerOpen, setPickerOpen] = useState(false);
  const [sheet, setSheet] = useState<OpenSheet | null>(null);
  const [name, setName] = useState('');
  const [error, setError] = useState<ExpenseErrorInfo | null>(null);
  const { isRunning, run } = useSingleRun();

  const categoryOf = (kind: 'edit' | 'archive') =>
    activeCategories.find(({ id }) => sheet?.kind === kind && sheet.categoryId === id) ?? null;
  const editedCategory = categoryOf('edit');
  const archivedCategory = categoryOf('archive');

  function openSheet(next: OpenSheet | null, startingName = '') {
    setSheet(next);
    setName(startingName);
    setError(null);
  }

  function findNameMistake(ownId?: string): ExpenseErrorCode | null {
    if (name.trim() === '') return expenseErrorCodes.categoryNameRequired;
    const isSameName = sameNameTest(name);
    const isTaken = activeCategories.some(({ id, label }) => id !== ownId && isSameName(label));
    return isTaken ? expenseErrorCodes.categoryDuplicate : null;
  }

  async function submitCategoryCreate() {
    const mistake = findNameMistake();
    if (mistake !== null) return setError({ code: mistake });
    setError(null);
    try {
      const categoryId = await createExpenseCategory(name.trim());
      void triggerLightHaptic();
      selectCategory(categoryId);
      openSheet(null);
      setPickerOpen(false);
    } catch (failure) {
      setError({ code: expenseErrorCodes.categoryCreate, failure });
    }
  }

  async function submitCategoryRename() {
    if (editedCategory === null) return setError({ code: expenseErrorCodes.categoryNotFound });
    const mistake = findNameMistake(editedCategory.id);
    if (mistake !== null) return setError({ code: mistake });
    setError(null);
    try {
      await renameExpenseCategory(editedCategory, name.trim());
      void triggerSuccessHaptic();
      openSheet(null);
      showFeedback({ kind: expenseFeedbackKinds.categoryUpdated });
    } catch (failure) {
      void triggerErrorHaptic();
      setError({ code: expenseErrorCodes.categoryUpdate, failure });
    }
  }

  async function submitCategoryArchive() {
    if (archivedCategory === null) return setError({ code: expenseErrorCodes.categoryNotFound });
    setError(null);
    try {
      await deactivateExpenseCategory(archivedCategory);
      if (fields.categoryId === archivedCategory.id) selectCategory(null);
      void triggerSuccessHaptic();
      openSheet(null);
      showFeedback({ kind: expenseFeedbackKinds.categoryArchived });
    } catch (failure) {
      void triggerErrorHaptic();
      setError({ code: expenseErrorCodes.categoryArchive, failure });
    }
  }

  return {
    isPickerOpen,
    openPicker: () => setPickerOpen(true),
    closePicker: () => setPickerOpen(false),
    isCreating: sheet?.kind === 'create',
    editedCategory,
    archivedCategory,
    name,
    error,
    isBusy: isRunning,
    openCreate: () => openSheet({ kind: 'create' }),
    openEdit(category) {
      openSheet({ kind: 'edit', categoryId: category.id }, category.label);
      setPickerOpen(false);
    },
    openArchive: (category) => openSheet({ kind: 'archive', categoryId: category.id }),
    changeName(nextName) {
      setName(nextName);
      setError(null);
    },
    closeSheet: () => openSheet(null),
    submitCategoryCreate: () => void run(submitCategoryCreate),
    submitCategoryRename: () => void run(submitCategoryRename),
    submitCategoryArchive: () => void run(submitCategoryArchive),
  };
}
