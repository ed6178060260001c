import { Ellipsis, Tags } from 'lucide-react';
import { useMemo, useState } from 'react';
import type { Expense, ExpenseCategory } from '../../domain/records/expenses';
import { textLengthLimits } from '../../domain/records/limits';
import { Band } from '../../ui/Band';
import { BottomSheet } from '../../ui/BottomSheet';
import { Button } from '../../ui/Button';
import { EmptyState } from '../../ui/EmptyState';
import { triggerLightHaptic } from '../../ui/haptics';
import { IconButton } from '../../ui/IconButton';
import { PlusIcon, SearchIcon } from '../../ui/icons';
import { ButtonRow } from '../../ui/ListRow';
import { SearchField } from '../../ui/SearchField';
import { classNames } from '../../ui/styles';
import { useText } from '../../ui/use-text';
import { translateExpensesText } from './expense-messages';
import { filterExpenseCategories, recentExpenseCategories } from './expense-suggestions';

interface CategoryActions {
  selectedCategoryId: string | null;
  canManage: boolean;
  onSelect: (category: ExpenseCategory) => void;
  onManage: (category: ExpenseCategory) => void;
}

export interface ExpenseCategoryPickerProps extends CategoryActions {
  activeCategories: readonly ExpenseCategory[];
  expenses: readonly Expense[];
  onCreate: () => void;
  onClose: () => void;
}

export function ExpenseCategoryPicker({
  activeCategories,
  expenses,
  onCreate,
  onClose,
  ...actions
}: ExpenseCategoryPickerProps) {
  const t = useText(translateExpensesText);
  const [query, setQuery] = useState('');
  return (
    <BottomSheet
      compact
      title={t('mobileExpenses.categoryPicker.title')}
      description={t('mobileExpenses.categoryPicker.description')}
      onClose={onClose}
      footer={
        actions.canManage && (
          <Button look="secondary" icon={<PlusIcon className="size-5" />} onClick={onCreate}>
            {t('mobileExpenses.categoryPicker.newCategory')}
          </Button>
        )
      }
    >
      <SearchField
        className="mt-1 mb-3"
        label={t('mobileExpenses.categoryPicker.searchLabel')}
        placeholder={t('mobileExpenses.categoryPicker.searchPlaceholder')}
        clearLabel={t('mobileExpenses.categoryPicker.searchClear')}
        maxLength={textLengthLimits.searchQuery}
        value={query}
        onChange={setQuery}
      />
      {query.trim() === '' ? (
        <CategoriesByUse activeCategories={activeCategories} expenses={expenses} {...actions} />
      ) : (
        <FoundCategories found={filterExpenseCategories(activeCategories, query)} {...actions} />
      )}
    </BottomSheet>
  );
}

function FoundCategories({ found, ...actions }: CategoryActions & { found: readonly ExpenseCategory[] }) {
  const t = useText(translateExpensesText);
  return (
    <Band headingLevel={3} title={t('mobileExpenses.categoryPicker.results', { count: found.length })}>
      {found.length > 0 ? (
        <ExpenseCategoryList categories={found} {...actions} />
      ) : (
        <EmptyState
          icon={<SearchIcon className="size-7" />}
          title={t('mobileExpenses.categoryPicker.notFound')}
        >
          {t('mobileExpenses.categoryPicker.notFoundHint')}
        </EmptyState>
      )}
    </Band>
  );
}

function CategoriesByUse({
  activeCategories,
  expenses,
  ...actions
}: CategoryActions & Pick<ExpenseCategoryPickerProps, 'activeCategories' | 'expenses'>) {
  const t = useText(translateExpensesText);
  const recent = useMemo(
    () => recentExpenseCategories(activeCategories, expenses),
    [activeCategories, expenses],
  );
  const others = activeCategories.filter((category) => !recent.includes(category));
  return (
    <>
      {recent.length > 0 && (
        <Band headingLevel={3} title={t('mobileExpenses.categoryPicker.recent')}>
          <ExpenseCategoryList categories={recent} {...actions} />
        </Band>
      )}
      {(others.length > 0 || recent.length === 0) && (
        <Band
          headingLevel={3}
          title={t('mobileExpenses.categoryPicker.all', { count: activeCategories.length })}
        >
          {others.length > 0 ? (
            <ExpenseCategoryList categories={others} {...actions} />
          ) : (
            <EmptyState
              icon={<Tags aria-hidden="true" className="size-7" />}
              title={t('mobileExpenses.categoryPicker.empty')}
            />
          )}
        </Band>
      )}
    </>
  );
}

function ExpenseCategoryList({
  categories,
  selectedCategoryId,
  canManage,
  onSelect,
  onManage,
}: CategoryActions & { categories: readonly ExpenseCategory[] }) {
  const t = useText(translateExpensesText);
  return (
    <ul className="divide-y divide-line">
      {categories.map((category) => {
        const isSelected = category.id === selectedCategoryId;
        return (
          <li key={category.id} className={classNames('flex items-center', isSelected && 'bg-action-tint')}>
            <ButtonRow
              chosen={isSelected}
              className="min-w-0 flex-1"
              onClick={() => {
                void triggerLightHaptic();
                onSelect(category);
              }}
            >
              <span className="block truncate">{category.label}</span>
            </ButtonRow>
            {canManage && (
              <IconButton
                label={t('mobileExpenses.categoryPicker.manageCategory', { category: category.label })}
                className="mr-1 text-ink-muted"
                onClick={() => onManage(category)}
              >
                <MoreDotsIcon />
              </IconButton>
            )}
          </li>
        );
      })}
    </ul>
  );
}

function MoreDotsIcon() {
  return <Ellipsis aria-hidden="true" className="size-5" />;
}
