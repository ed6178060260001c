// The three sheets that change the categories: a new one, another name, away with it.

import { type FormEvent, useRef } from 'react';
import type { ExpenseCategory } from '../../domain/records/expenses';
import { textLengthLimits } from '../../domain/records/limits';
import { Button } from '../../ui/Button';
import { ConfirmSheet } from '../../ui/ConfirmSheet';
import { Field } from '../../ui/Field';
import { FormSheet } from '../../ui/FormSheet';
import { TrashIcon } from '../../ui/icons';
import { useLocale } from '../../ui/LocaleProvider';
import { useText } from '../../ui/use-text';
import { expenseErrorText, translateExpensesText } from './expense-messages';
import type { CategorySheets } from './use-category-sheets';

interface SheetProps {
  sheets: CategorySheets;
}

export function ExpenseCategorySheets({ sheets }: SheetProps) {
  return (
    <>
      {sheets.isCreating && <CreateCategorySheet sheets={sheets} />}
      {sheets.editedCategory && <EditCategorySheet sheets={sheets} category={sheets.editedCategory} />}
      {sheets.archivedCategory && <ArchiveCategorySheet sheets={sheets} category={sheets.archivedCategory} />}
    </>
  );
}

function CreateCategorySheet({ sheets }: SheetProps) {
  const t = useText(translateExpensesText);
  const nameRef = useRef<HTMLInputElement>(null);
  return (
    <FormSheet
      {...useFormWords(sheets, sheets.submitCategoryCreate)}
      title={t('mobileExpenses.category.add.title')}
      submitLabel={t('mobileExpenses.category.add.action')}
      initialFocusRef={nameRef}
    >
      <Field
        ref={nameRef}
        label={t('mobileExpenses.category.nameAria')}
        labelAt="hidden"
        placeholder={t('mobileExpenses.category.add.placeholder')}
        autoComplete="off"
        enterKeyHint="done"
        maxLength={textLengthLimits.name}
        value={sheets.name}
        onText={sheets.changeName}
      />
    </FormSheet>
  );
}

function EditCategorySheet({ sheets, category }: SheetProps & { category: ExpenseCategory }) {
  const t = useText(translateExpensesText);
  const nameRef = useRef<HTMLInputElement>(null);
  return (
    <FormSheet
      {...useFormWords(sheets, sheets.submitCategoryRename)}
      title={t('mobileExpenses.category.edit.title')}
      description={t('mobileExpenses.category.edit.description')}
      submitLabel={t('mobileExpenses.category.edit.save')}
      initialFocusRef={nameRef}
    >
      <Field
        ref={nameRef}
        label={t('mobileExpenses.category.edit.nameLabel')}
        aria-label={t('mobileExpenses.category.nameAria')}
        autoComplete="off"
        enterKeyHint="done"
        maxLength={textLengthLimits.name}
        hasCounter={false}
        value={sheets.name}
        onText={sheets.changeName}
      />
      <Button
        look="text"
        isDanger
        icon={<TrashIcon className="size-5" />}
        disabled={sheets.isBusy}
        onClick={() => sheets.openArchive(category)}
        className="justify-self-start"
      >
        {t('mobileExpenses.category.archive.action')}
      </Button>
    </FormSheet>
  );
}

function ArchiveCategorySheet({ sheets, category }: SheetProps & { category: ExpenseCategory }) {
  const { locale } = useLocale();
  const t = useText(translateExpensesText);
  return (
    <ConfirmSheet
      title={t('mobileExpenses.category.archive.title')}
      description={`«${category.label}». ${t('mobileExpenses.category.archive.description')}`}
      confirmLabel={t('mobileExpenses.category.archive.action')}
      confirmingLabel={t('mobileExpenses.category.archive.deleting')}
      isConfirming={sheets.isBusy}
      error={expenseErrorText(sheets.error, locale)}
      onCancel={sheets.closeSheet}
      onConfirm={sheets.submitCategoryArchive}
    />
  );
}

/** What both forms share: how they save, and what went wrong. */
function useFormWords(sheets: CategorySheets, save: () => void) {
  const { locale } = useLocale();
  return {
    submit: {
      isPending: sheets.isBusy,
      errorText: expenseErrorText(sheets.error, locale),
      submit(event?: FormEvent) {
        event?.preventDefault();
        save();
      },
    },
    isDisabled: sheets.name.trim() === '',
    busyLabel: translateExpensesText(locale, 'mobileExpenses.entry.saving'),
    onClose: sheets.closeSheet,
  };
}
