import { useMemo, useState } from 'react';
import { lazily } from '../../domain/format/lazily';
import { useCurrentStore } from '../../session/use-current-store';
import { useLocale } from '../../ui/LocaleProvider';
import { useLiveQuery } from '../../ui/use-live-query';
import { type CustomerListRow, otherStoreDebtTest } from '../balances/customer-list-rows';
import type { SearchableCustomer } from '../customer-search';
import { indexCustomerList } from './customer-list-index';
import { loadCustomerList } from './load-customer-list';

export interface CustomerList {
  index: readonly SearchableCustomer<CustomerListRow>[];
  hasOtherStoreDebt: () => (row: CustomerListRow) => boolean;
}

export interface CustomerListReading {
  /** Undefined until it has been read. */
  list: CustomerList | undefined;
  hasFailed: boolean;
  retry: () => void;
}

/** Nothing of it depends on the search, the filter or the order. */
export function useCustomerList(): CustomerListReading {
  const { locale } = useLocale();
  const currentStore = useCurrentStore();
  const [attempt, setAttempt] = useState(1);
  const loaded = useLiveQuery(async () => {
    if (currentStore === undefined) return undefined;
    return { attempt, source: await loadCustomerList(currentStore).catch(() => null) };
  }, [currentStore, attempt]);
  const source = loaded?.source;
  const list = useMemo(
    () =>
      source
        ? {
            index: indexCustomerList({ source, locale }),
            hasOtherStoreDebt: lazily(() => otherStoreDebtTest(source)),
          }
        : undefined,
    [source, locale],
  );
  return {
    list,
    hasFailed: loaded?.attempt === attempt && source === null,
    retry: () => setAttempt((last) => last + 1),
  };
}
