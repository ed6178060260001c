// The head of the list: how many there are, the search, and what the list is narrowed to and ordered by.
import { formatNumber } from '../../domain/format/numbers';
import { textLengthLimits } from '../../domain/records/limits';
import { Button } from '../../ui/Button';
import { PlusIcon } from '../../ui/icons';
import { useLocale } from '../../ui/LocaleProvider';
import { PageHeader } from '../../ui/PageHeader';
import { SearchField } from '../../ui/SearchField';
import { SearchTools } from '../../ui/SearchTools';
import { SelectChip } from '../../ui/SelectChip';
import { bandStyle } from '../../ui/styles';
import { useText } from '../../ui/use-text';
import { type CustomerListTextKey, translateCustomerListText } from './customer-list-texts';
import type { CustomerListChoice } from './use-customer-list-choice';

interface CustomersToolbarProps {
  choice: CustomerListChoice;
  /** Null until the list has been read. */
  counts: { visible: number; total: number } | null;
  onAdd: () => void;
}

export function CustomersToolbar({ choice, counts, onAdd }: CustomersToolbarProps) {
  const { locale } = useLocale();
  const text = useText(translateCustomerListText);
  const { query, filterBy, sortBy, change } = choice;
  const isNarrowed = query.trim() !== '' || filterBy !== 'all';
  const number = (count: number) => formatNumber(count, locale);
  const status =
    counts &&
    (isNarrowed
      ? text('customers.result.shown', { visible: number(counts.visible), total: number(counts.total) })
      : text('customers.result.total', { count: number(counts.total) }));
  return (
    <div className={bandStyle}>
      <PageHeader
        title={text('customers.title')}
        // Its line is kept, so that nothing moves when the list is there.
        status={<span role="status">{status ?? '\u00a0'}</span>}
        action={
          <Button
            data-tour="mobile-customers-add"
            aria-label={text('customers.add')}
            icon={<PlusIcon className="size-5" />}
            onClick={onAdd}
          >
            {text('customers.addShort')}
          </Button>
        }
      />
      <search
        data-tour="mobile-customers-toolbar"
        aria-label={text('customers.toolbar.aria')}
        className="block px-4 pb-3"
      >
        <SearchField
          id="customer-search"
          label={text('customers.search.label')}
          placeholder={text('customers.search.placeholder')}
          value={query}
          onChange={(changed) => change({ query: changed })}
          maxLength={textLengthLimits.searchQuery}
        />
        <SearchTools>
          <div className="mt-2 flex flex-wrap gap-2">
            <ChoiceMenu
              label={text('customers.filter.prefix')}
              options={choice.filterOptions}
              value={filterBy}
              onChange={(value) => change({ filterBy: value })}
            />
            <ChoiceMenu
              label={text('customers.sort.prefix')}
              options={choice.sortOptions}
              value={sortBy}
              onChange={(value) => change({ sortBy: value })}
            />
          </div>
        </SearchTools>
      </search>
    </div>
  );
}

interface ChoiceMenuProps<Value extends string> {
  label: string;
  options: readonly { value: Value; labelKey: CustomerListTextKey }[];
  value: Value;
  onChange: (value: Value) => void;
}

/** Both menus share one row, so a long choice is cut on the chip; the phone's own list shows it whole. */
function ChoiceMenu<Value extends string>({ options, value, ...menu }: ChoiceMenuProps<Value>) {
  const text = useText(translateCustomerListText);
  const labelled = options.map((option) => ({ value: option.value, label: text(option.labelKey) }));
  return (
    <SelectChip {...menu} options={labelled} value={value} className="min-w-0 flex-[1_1_9.5rem]">
      <span className="block truncate">{labelled.find((option) => option.value === value)?.label}</span>
    </SelectChip>
  );
}
