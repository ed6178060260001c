// The three sheets that change the categories: a new one, another name, away with it.

import { type FormEvent, useId, useRef } from 'react';
import type { ExpenseCategory } from '../../domain/records/expenses';
import { textLengthLimits } from '../../domain/records/limits';
import { Alert } from '../../ui/Alert';
import { BottomSheet } from '../../ui/BottomSheet';
import { Button } from '../../ui/Button';
import { Field } from '../../ui/Field';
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
  const formId = useId();
  const nameRef = useRef<HTMLInputElement>(null);
  return (
    <BottomSheet
      compact
      title={t('mobileExpenses.category.add.title')}
      closeDisabled={sheets.isBusy}
      initialFocusRef={nameRef}
      onClose={sheets.closeSheet}
      footer={
        <Button
          type="submit"
          form={formId}
          disabled={sheets.name.trim() === ''}
          busy={sheets.isBusy}
          busyLabel={t('mobileExpenses.entry.saving')}
        >
          {t('mobileExpenses.category.add.action')}
        </Button>
      }
    >
      <form id={formId} onSubmit={submitting(sheets.submitCategoryCreate)} className="grid gap-3 pt-1">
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
        <CategoryError sheets={sheets} />
      </form>
    </BottomSheet>
  );
}

function EditCategorySheet({ sheets, category }: SheetProps & { category: ExpenseCategory }) {
  const t = useText(translateExpensesText);
  const formId = useId();
  const nameRef = useRef<HTMLInputElement>(null);
  return (
    <BottomSheet
      compact
      title={t('mobileExpenses.category.edit.title')}
      description={t('mobileExpenses.category.edit.description')}
      closeDisabled={sheets.isBusy}
      initialFocusRef={nameRef}
      onClose={sheets.closeSheet}
      footer={
        <>
          <Button look="danger" disabled={sheets.isBusy} onClick={() => sheets.openArchive(category)}>
            {t('mobileExpenses.category.archive.action')}
          </Button>
          <Button
            type="submit"
            form={formId}
            disabled={sheets.name.trim() === ''}
            busy={sheets.isBusy}
            busyLabel={t('mobileExpenses.entry.saving')}
          >
            {t('mobileExpenses.category.edit.save')}
          </Button>
        </>
      }
    >
      <form id={formId} onSubmit={submitting(sheets.submitCategoryRename)} className="grid gap-3 pt-1">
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
        <CategoryError sheets={sheets} />
      </form>
    </BottomSheet>
  );
}

function ArchiveCategorySheet({ sheets, category }: SheetProps & { category: ExpenseCategory }) {
  const t = useText(translateExpensesText);
  return (
    <BottomSheet
      compact
      title={t('mobileExpenses.category.archive.title')}
      closeDisabled={sheets.isBusy}
      onClose={sheets.closeSheet}
      footer={
        <Button
          look="danger"
          busy={sheets.isBusy}
          busyLabel={t('mobileExpenses.category.archive.deleting')}
          onClick={sheets.submitCategoryArchive}
        >
          {t('mobileExpenses.category.archive.action')}
        </Button>
      }
    >
      <div className="grid gap-3">
        <p className="font-semibold">{category.label}</p>
        <p className="text-ink-muted">{t('mobileExpenses.category.archive.description')}</p>
        <CategoryError sheets={sheets} />
      </div>
    </BottomSheet>
  );
}

function CategoryError({ sheets: { error } }: SheetProps) {
  const { locale } = useLocale();
  const text = expenseErrorText(error, locale);
  return text && <Alert>{text}</Alert>;
}

function submitting(action: () => void) {
  return (event: FormEvent) => {
    event.preventDefault();
    action();
  };
}
