// The expenses of the period, of all categories or of one.
import { useId, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import type { ExpenseCategoryRow, ExpenseRow } from '../../../accounting/report/report-rows';
import { sumMoneyAmounts } from '../../../domain/format/money';
import { formatCount, formatNumber, formatPercentOf } from '../../../domain/format/numbers';
import { Badge } from '../../../ui/Badge';
import { Band } from '../../../ui/Band';
import { Button } from '../../../ui/Button';
import { focusWithoutScroll } from '../../../ui/focus';
import { IconButton } from '../../../ui/IconButton';
import { TrashIcon } from '../../../ui/icons';
import { ButtonRow, ListRow, RowLine } from '../../../ui/ListRow';
import { useLocale } from '../../../ui/LocaleProvider';
import { Money } from '../../../ui/Money';
import { useText } from '../../../ui/use-text';
import { VirtualRows } from '../../../ui/VirtualRows';
import { hiddenCategoryUnitForms } from '../texts/count-forms';
import { translateReportsText } from '../texts/reports-texts';
import { ShowMoreButton } from './ShowMoreButton';

const expenseCategoriesShownFirst = 5;
const recordHeight = 59;

/** Called once the expense is gone, with the button that had the focus. */
export type RestoreFocus = () => void;

export interface ExpensesSectionProps {
  expenseCategoryRows: readonly ExpenseCategoryRow[];
  expenseRows: readonly ExpenseRow[];
  /** Missing for those who may not. */
  onRequestDeleteExpense: ((expenseId: string, restoreFocus: RestoreFocus) => void) | undefined;
}

export function ExpensesSection({
  expenseCategoryRows: categories,
  expenseRows: records,
  onRequestDeleteExpense,
}: ExpensesSectionProps) {
  const { locale } = useLocale();
  const t = useText(translateReportsText);
  const regionRef = useRef<HTMLElement>(null);
  const [selectedKey, setSelectedKey] = useState<string | null>(null);
  // Its last record may have gone, or another period has come.
  const selected = categories.find(({ categoryKey }) => categoryKey === selectedKey);

  function clearSelection() {
    // The category goes back to its place, perhaps among the hidden ones.
    flushSync(() => setSelectedKey(null));
    const region = regionRef.current;
    const category = region?.querySelector<HTMLElement>(`[data-category="${CSS.escape(selectedKey ?? '')}"]`);
    const target = category ?? region;
    if (target) focusWithoutScroll(target);
  }

  function restoreFocus() {
    requestAnimationFrame(() => {
      const region = regionRef.current;
      const focused = document.activeElement;
      // The sheet gives it back to the button of the row that is about to go.
      const isLost = focused === null || focused === document.body || region?.contains(focused);
      if (isLost && region) focusWithoutScroll(region);
    });
  }

  return (
    <section
      ref={regionRef}
      tabIndex={-1}
      aria-label={t('mobileReports.expenses.focusRegionAria')}
      className="outline-none"
    >
      <Band
        headingLevel={3}
        title={t('mobileReports.expenses.title', { count: formatNumber(records.length, locale) })}
        note={t('mobileReports.expenses.badge')}
        caption={t('mobileReports.expenses.description')}
      >
        {records.length === 0 && (
          <p className="px-4 pb-4 text-ink-muted">{t('mobileReports.expenses.empty')}</p>
        )}
      </Band>
      {categories.length > 0 && (
        <ExpenseCategories
          categories={categories}
          selected={selected}
          onSelect={(key) => (key === selected?.categoryKey ? clearSelection() : setSelectedKey(key))}
        />
      )}
      {records.length > 0 && (
        <ExpenseRecords
          records={records}
          selected={selected}
          onClear={clearSelection}
          onDelete={
            onRequestDeleteExpense && ((expenseId) => onRequestDeleteExpense(expenseId, restoreFocus))
          }
        />
      )}
    </section>
  );
}

interface ExpenseCategoriesProps {
  categories: readonly ExpenseCategoryRow[];
  selected: ExpenseCategoryRow | undefined;
  onSelect: (categoryKey: string) => void;
}

function ExpenseCategories({ categories, selected, onSelect }: ExpenseCategoriesProps) {
  const { locale } = useLocale();
  const t = useText(translateReportsText);
  const listId = useId();
  const [isExpanded, setExpanded] = useState(false);
  const hiddenCount = categories.length - expenseCategoriesShownFirst;
  const total = sumMoneyAmounts(categories.map(({ amountTotal }) => amountTotal));
  // The chosen one is always in sight.
  const ordered = selected
    ? [selected, ...categories.filter((category) => category !== selected)]
    : categories;
  return (
    <Band
      headingLevel={3}
      title={t('mobileReports.expenses.categories.kicker')}
      note={formatNumber(categories.length, locale)}
      caption={t('mobileReports.expenses.categories.description')}
    >
      <fieldset
        id={listId}
        aria-label={t('mobileReports.expenses.categories.filterAria')}
        className="min-w-0"
      >
        {ordered.slice(0, isExpanded ? undefined : expenseCategoriesShownFirst).map((category) => (
          <ExpenseCategoryButton
            key={category.categoryKey}
            category={category}
            share={formatPercentOf(category.amountTotal, total)}
            isSelected={category === selected}
            onClick={() => onSelect(category.categoryKey)}
          />
        ))}
      </fieldset>
      {hiddenCount > 0 && (
        <ShowMoreButton isExpanded={isExpanded} controls={listId} onToggle={() => setExpanded(!isExpanded)}>
          {isExpanded
            ? t('mobileReports.expenses.categories.showLess')
            : t('mobileReports.expenses.categories.showMore', {
                count: formatCount(hiddenCount, locale, hiddenCategoryUnitForms),
              })}
        </ShowMoreButton>
      )}
    </Band>
  );
}

interface ExpenseCategoryButtonProps {
  category: ExpenseCategoryRow;
  /** Of all expenses. */
  share: string;
  isSelected: boolean;
  onClick: () => void;
}

function ExpenseCategoryButton({ category, share, isSelected, onClick }: ExpenseCategoryButtonProps) {
  const t = useText(translateReportsText);
  return (
    <ButtonRow
      chevron="none"
      data-category={category.categoryKey}
      aria-pressed={isSelected}
      className={isSelected ? 'border-t border-line bg-action-tint text-action-ink' : 'border-t border-line'}
      onClick={onClick}
    >
      <RowLine end={<Money tone={isSelected ? 'plain' : 'out'}>{category.amountLabel}</Money>}>
        {category.categoryLabel}
      </RowLine>
      <RowLine quiet end={t('mobileReports.expenses.categories.share', { percent: share })}>
        {category.expenseCountLabel}
        {isSelected && (
          <Badge small tone="action" className="ml-2 bg-surface!">
            {t('mobileReports.expenses.categories.selected')}
          </Badge>
        )}
      </RowLine>
    </ButtonRow>
  );
}

interface ExpenseRecordsProps {
  records: readonly ExpenseRow[];
  selected: ExpenseCategoryRow | undefined;
  onClear: () => void;
  onDelete: ((expenseId: string) => void) | undefined;
}

function ExpenseRecords({ records, selected, onClear, onDelete }: ExpenseRecordsProps) {
  const { locale } = useLocale();
  const t = useText(translateReportsText);
  const visible = selected
    ? records.filter(({ categoryKey }) => categoryKey === selected.categoryKey)
    : records;
  const counts = {
    visible: formatNumber(visible.length, locale),
    total: formatNumber(records.length, locale),
  };
  return (
    <Band
      headingLevel={3}
      aria-label={t('mobileReports.expenses.records.listAria')}
      title={t('mobileReports.expenses.records.kicker')}
      caption={
        selected
          ? t('mobileReports.expenses.records.selected', { category: selected.categoryLabel })
          : t('mobileReports.expenses.records.all')
      }
      note={
        <>
          <span aria-hidden="true">{t('mobileReports.expenses.records.count', counts)}</span>
          <span role="status" className="sr-only">
            {t('mobileReports.expenses.records.status', counts)}
          </span>
        </>
      }
    >
      {selected && (
        <Button look="text" className="px-4" onClick={onClear}>
          {t('mobileReports.expenses.records.clear')}
        </Button>
      )}
      <VirtualRows
        items={visible}
        keyOf={({ id }) => id}
        estimateHeight={() => recordHeight}
        resetKey={selected?.categoryKey ?? ''}
      >
        {(expense) => <ExpenseRecordRow expense={expense} onDelete={onDelete} />}
      </VirtualRows>
    </Band>
  );
}

function ExpenseRecordRow({
  expense,
  onDelete,
}: {
  expense: ExpenseRow;
  onDelete: ((expenseId: string) => void) | undefined;
}) {
  const t = useText(translateReportsText);
  const { id, categoryLabel, amountLabel, dayLabel, timeLabel, note } = expense;
  const summary = [categoryLabel, amountLabel, `${dayLabel} ${timeLabel}`, note].filter(Boolean).join(', ');
  return (
    <ListRow className="border-t border-line">
      <div className="flex items-center">
        <div className="min-w-0 flex-1">
          <RowLine end={<Money tone="out">{amountLabel}</Money>}>{categoryLabel}</RowLine>
          <RowLine quiet>{[`${dayLabel} · ${timeLabel}`, note].filter(Boolean).join(' · ')}</RowLine>
        </div>
        {onDelete && (
          <IconButton
            label={t('mobileReports.expenses.records.deleteAria', { summary })}
            className="-mr-3 text-ink-muted"
            onClick={() => onDelete(id)}
          >
            <TrashIcon className="size-5" />
          </IconButton>
        )}
      </div>
    </ListRow>
  );
}
