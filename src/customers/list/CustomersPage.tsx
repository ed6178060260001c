// Everybody who buys here: found by three letters, with what he owes at a glance.
import { useMemo, useState } from 'react';
import { useNavigate } from 'react-router';
import { Band } from '../../ui/Band';
import { useLocale } from '../../ui/LocaleProvider';
import { ListLoadingState } from '../../ui/loading';
import { PageFrame } from '../../ui/PageFrame';
import { useAskedForm } from '../../ui/use-asked-form';
import { useText } from '../../ui/use-text';
import { type MeasuredRows, VirtualRows } from '../../ui/VirtualRows';
import { sortCustomerRows } from '../balances/customer-list-rows';
import { newCustomerFormName } from '../editing/new-customer-form';
import { CreateCustomerSheet } from './CreateCustomerSheet';
import { CustomerListCard } from './CustomerListCard';
import { CustomersToolbar } from './CustomersToolbar';
import { filterCustomerRows } from './customer-list-options';
import { translateCustomerListText } from './customer-list-texts';
import { EmptyCustomers } from './EmptyCustomers';
import { useCustomerList, useOtherStoreDebtTest } from './use-customer-list';
import { useCustomerListChoice } from './use-customer-list-choice';

/** Whoever comes back from a customer finds the list at the same row. */
const measuredCards: MeasuredRows = { rows: [] };
const cardHeight = 107;

export function CustomersPage() {
  const { locale } = useLocale();
  const text = useText(translateCustomerListText);
  const navigate = useNavigate();
  const { index, hasFailed, retry } = useCustomerList();
  const choice = useCustomerListChoice(index !== undefined);
  const { query, filterBy, sortBy, returnState } = choice;
  const hasOtherStoreDebt = useOtherStoreDebtTest(filterBy === 'other-store-debt');
  const [isCreating, setCreating] = useState(false);
  useAskedForm((name) => {
    if (name !== newCustomerFormName) return false;
    setCreating(true);
    return true;
  });
  const rows = useMemo(
    () => index && filterCustomerRows(sortCustomerRows(index, query, sortBy), filterBy, hasOtherStoreDebt),
    [index, query, sortBy, filterBy, hasOtherStoreDebt],
  );
  const customers = useMemo(() => index?.map(({ row }) => row) ?? [], [index]);

  return (
    <>
      <PageFrame
        header={
          <CustomersToolbar
            choice={choice}
            counts={rows ? { visible: rows.length, total: customers.length } : null}
            onAdd={() => setCreating(true)}
          />
        }
        data={rows}
        loading={
          <ListLoadingState
            title={text('customers.loading.title')}
            detail={text('customers.loading.detail')}
          />
        }
        error={
          hasFailed && (
            <>
              <strong className="block">{text('customers.loadError.title')}</strong>
              {text('customers.loadError.summary')}
            </>
          )
        }
        retryLabel={text('customers.retry')}
        onRetry={retry}
        empty={
          rows?.length === 0 && (
            <EmptyCustomers
              choice={choice}
              hasCustomers={customers.length > 0}
              onAdd={() => setCreating(true)}
            />
          )
        }
      >
        {(shown) => (
          <Band aria-label={text('customers.list.heading')}>
            <VirtualRows
              items={shown}
              keyOf={({ id }) => id}
              estimateHeight={() => cardHeight}
              resetKey={[query.trim(), filterBy, sortBy].join('\n')}
              measured={measuredCards}
            >
              {(row) => (
                <CustomerListCard
                  row={row}
                  returnState={returnState}
                  onOpen={choice.rememberOnTap}
                  locale={locale}
                />
              )}
            </VirtualRows>
          </Band>
        )}
      </PageFrame>
      {isCreating && (
        <CreateCustomerSheet
          customers={customers}
          onClose={() => setCreating(false)}
          onCreated={(customerId) => {
            choice.remember();
            navigate(`/customers/${customerId}`, { state: returnState });
          }}
        />
      )}
    </>
  );
}
