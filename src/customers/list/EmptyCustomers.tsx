import { Users } from 'lucide-react';
import { Button } from '../../ui/Button';
import { EmptyState } from '../../ui/EmptyState';
import { useText } from '../../ui/use-text';
import { translateCustomerListText } from './customer-list-texts';
import type { CustomerListChoice } from './use-customer-list-choice';

interface EmptyCustomersProps {
  choice: CustomerListChoice;
  hasCustomers: boolean;
  onAdd: () => void;
}

export function EmptyCustomers({ choice, hasCustomers, onAdd }: EmptyCustomersProps) {
  const text = useText(translateCustomerListText);
  const icon = <Users className="size-7" />;
  const query = choice.query.trim();
  const isFiltered = choice.filterBy !== 'all';
  if (!hasCustomers && query === '' && !isFiltered) {
    return (
      <EmptyState
        icon={icon}
        title={text('customers.empty.title')}
        action={
          <Button look="secondary" data-tour="mobile-customers-empty-add" onClick={onAdd}>
            {text('customers.add')}
          </Button>
        }
      >
        {text('customers.empty.detail')}
      </EmptyState>
    );
  }
  const chosen = choice.filterOptions.find(({ value }) => value === choice.filterBy);
  const filter = chosen ? text(chosen.labelKey) : '';
  const reason = query === '' ? 'filter' : isFiltered ? 'queryFilter' : 'query';
  return (
    <EmptyState
      icon={icon}
      title={text('customers.empty.notFound')}
      action={
        <Button look="secondary" onClick={() => choice.change({ query: '', filterBy: 'all' })}>
          {text('customers.empty.reset')}
        </Button>
      }
    >
      {text(`customers.empty.${reason}`, { query, filter })}
    </EmptyState>
  );
}
