import { type ReactNode, useId, useMemo } from 'react';
import { formatDayKey } from '../../domain/format/dates';
import { getActiveMoneyConfig } from '../../domain/format/money';
import { formatNumber } from '../../domain/format/numbers';
import type { Expense, ExpenseCategory } from '../../domain/records/expenses';
import { textLengthLimits } from '../../domain/records/limits';
import { Alert } from '../../ui/Alert';
import { Band } from '../../ui/Band';
import { Button } from '../../ui/Button';
import { Chip, type ChipProps } from '../../ui/Choice';
import { DateInputField } from '../../ui/DateInputField';
import { Field } from '../../ui/Field';
import { triggerLightHaptic } from '../../ui/haptics';
import { ChevronRightIcon, WarningIcon } from '../../ui/icons';
import { useLocale } from '../../ui/LocaleProvider';
import { NumberField } from '../../ui/NumberField';
import { ScrollRow } from '../../ui/ScrollRow';
import { classNames, fieldLabelStyle } from '../../ui/styles';
import { DoneNotice } from '../../ui/toasts';
import { useFocusOnOpen } from '../../ui/use-focus-on-open';
import { useText } from '../../ui/use-text';
import { expenseErrorText, expenseFeedbackText, translateExpensesText } from './expense-messages';
import { expenseDetailSuggestions, topExpenseCategories } from './expense-suggestions';
import type { ExpenseEntry } from './use-expense-entry';

export interface ExpenseEntryFormProps {
  entry: ExpenseEntry;
  activeCategories: readonly ExpenseCategory[];
  expenses: readonly Expense[];
  hasDayField: boolean;
  onOpenPicker: () => void;
}

export function ExpenseEntryForm({
  entry,
  activeCategories,
  expenses,
  hasDayField,
  onOpenPicker,
}: ExpenseEntryFormProps) {
  const { locale } = useLocale();
  const t = useText(translateExpensesText);
  const { fields, selectedCategory } = entry;
  const selectedCategoryId = selectedCategory?.id ?? null;
  const topCategories = useMemo(
    () => topExpenseCategories(activeCategories, expenses, selectedCategoryId),
    [activeCategories, expenses, selectedCategoryId],
  );
  const errorText = expenseErrorText(entry.error, locale);
  const feedbackText = expenseFeedbackText(entry.feedback, locale);

  return (
    <Band
      padded
      title={t('mobileExpenses.entry.categoryLabel')}
      note={
        <Chip
          compact
          className="-my-1.5"
          onClick={() => {
            void triggerLightHaptic();
            onOpenPicker();
          }}
        >
          {activeCategories.length === 0
            ? t('mobileExpenses.entry.categories')
            : t('mobileExpenses.entry.categoriesCount', {
                count: formatNumber(activeCategories.length, locale),
              })}
          <ChevronRightIcon className="size-4.5" />
        </Chip>
      }
    >
      <div className="grid grid-cols-[minmax(0,1fr)] gap-3 pt-1">
        {topCategories.length > 0 && (
          <ChipRow>
            {topCategories.map(({ id, label }) => (
              <ScrolledChip
                key={id}
                chosen={id === selectedCategoryId}
                onClick={() => entry.selectCategory(id === selectedCategoryId ? null : id)}
              >
                {label}
              </ScrolledChip>
            ))}
          </ChipRow>
        )}
        {selectedCategory ? (
          <DetailChoice entry={entry} category={selectedCategory} expenses={expenses} />
        ) : (
          <Field
            label={t('mobileExpenses.entry.customAria')}
            labelAt="hidden"
            placeholder={t('mobileExpenses.entry.customPlaceholder')}
            autoComplete="off"
            maxLength={textLengthLimits.name}
            value={fields.name}
            onText={(name) => entry.changeFields({ name })}
          />
        )}
        <NumberField
          label={t('mobileExpenses.entry.amountLabel', { currency: getActiveMoneyConfig().currency })}
          placeholder="0"
          value={fields.amountText}
          onText={(amountText) => entry.changeFields({ amountText })}
        />
        {hasDayField && (
          <DateInputField
            label={t('mobileExpenses.entry.dateLabel')}
            value={entry.day}
            max={entry.today}
            onChange={(day) => {
              if (day !== '') entry.chooseDay(day);
            }}
          />
        )}
        <DayNote entry={entry} hasDayField={hasDayField} />
        {errorText && <Alert>{errorText}</Alert>}
        {feedbackText && <DoneNotice>{feedbackText}</DoneNotice>}
        <Button
          disabled={!entry.canSave && !entry.isSaving}
          busy={entry.isSaving}
          busyLabel={t('mobileExpenses.entry.saving')}
          onClick={entry.submitQuickExpense}
        >
          {t('mobileExpenses.entry.save')}
        </Button>
      </div>
    </Band>
  );
}

interface DetailChoiceProps {
  entry: ExpenseEntry;
  category: ExpenseCategory;
  expenses: readonly Expense[];
}

function DetailChoice({ entry, category, expenses }: DetailChoiceProps) {
  const t = useText(translateExpensesText);
  const headingId = useId();
  const { detail, isDetailOpen } = entry.fields;
  const suggestions = useMemo(() => expenseDetailSuggestions(expenses, category.id), [expenses, category.id]);
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset cannot scroll its chips sideways
    <div role="group" aria-labelledby={headingId} className="grid grid-cols-[minmax(0,1fr)] gap-1">
      <span id={headingId} className={fieldLabelStyle}>
        {t('mobileExpenses.entry.detailOptional')}
      </span>
      <ChipRow>
        {suggestions.map((text) => {
          const isChosen = !isDetailOpen && detail === text;
          return (
            <ScrolledChip
              key={text}
              chosen={isChosen}
              onClick={() => entry.changeFields({ detail: isChosen ? '' : text, isDetailOpen: false })}
            >
              {text}
            </ScrolledChip>
          );
        })}
        <ScrolledChip
          chosen={isDetailOpen}
          aria-expanded={isDetailOpen}
          className={isDetailOpen ? '' : 'border-line-strong! bg-transparent!'}
          onClick={() => entry.changeFields({ detail: '', isDetailOpen: !isDetailOpen })}
        >
          {t(`mobileExpenses.entry.${suggestions.length > 0 ? 'detailOther' : 'detailSpecify'}`)}
        </ScrolledChip>
      </ChipRow>
      {isDetailOpen && <DetailField entry={entry} category={category} />}
    </div>
  );
}

function DetailField({ entry, category }: Pick<DetailChoiceProps, 'entry' | 'category'>) {
  const t = useText(translateExpensesText);
  const fieldRef = useFocusOnOpen();
  return (
    <Field
      ref={fieldRef}
      label={t('mobileExpenses.entry.detailAria')}
      labelAt="hidden"
      placeholder={t('mobileExpenses.entry.detailPlaceholder', { category: category.label })}
      autoComplete="off"
      maxLength={textLengthLimits.text}
      value={entry.fields.detail}
      onText={(detail) => entry.changeFields({ detail })}
    />
  );
}

function DayNote({ entry: { day, today }, hasDayField }: { entry: ExpenseEntry; hasDayField: boolean }) {
  const { locale } = useLocale();
  const t = useText(translateExpensesText);
  if (day === today) return null;
  return (
    <p role="status" className="flex items-start gap-2 text-small text-warning">
      <WarningIcon className="mt-0.5" />
      {hasDayField && day > today
        ? t('mobileExpenses.entry.futureDate')
        : t('mobileExpenses.entry.pastDate', { date: formatDayKey(day, locale) })}
    </p>
  );
}

/** Runs to the edges of the band; the padding above and below leaves room for the outline of a chip. */
function ChipRow({ children }: { children: ReactNode }) {
  return <ScrollRow className="-mx-4 -my-1 gap-2 px-4 py-1">{children}</ScrollRow>;
}

function ScrolledChip({ className, onClick, ...chip }: Omit<ChipProps, 'onClick'> & { onClick: () => void }) {
  return (
    <Chip
      {...chip}
      className={classNames('shrink-0 whitespace-nowrap', className)}
      onClick={() => {
        void triggerLightHaptic();
        onClick();
      }}
    />
  );
}
