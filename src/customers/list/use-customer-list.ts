import { useMemo, useState } from 'react';
import { loadOpenSales } from '../../accounting/report/open-sales';
import { useCurrentStore } from '../../session/use-current-store';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { useLocale } from '../../ui/LocaleProvider';
import { useLiveQuery } from '../../ui/use-live-query';
import { type CustomerListRow, otherStoreDebtTest } from '../balances/customer-list-rows';
import type { SearchableCustomer } from '../customer-search';
import { indexCustomerList } from './customer-list-index';
import { customerListAhead, loadCustomerList } from './load-customer-list';

export interface CustomerListReading {
  /** Undefined until it has been read. */
  index: readonly SearchableCustomer<CustomerListRow>[] | undefined;
  hasFailed: boolean;
  retry: () => void;
}

/** Nothing of it depends on the search, the filter or the order. */
export function useCustomerList(): CustomerListReading {
  const { locale } = useLocale();
  const [ahead] = useState(customerListAhead.current);
  const currentStore = useCurrentStore(ahead?.currentStore);
  const [attempt, setAttempt] = useState(1);
  const loaded = useLiveQuery(
    async () => {
      if (currentStore === undefined) return undefined;
      return { attempt, source: await loadCustomerList(currentStore).catch(() => null) };
    },
    [currentStore, attempt],
    ahead && { attempt, source: ahead.source },
  );
  const source = loaded?.source;
  const index = useMemo(() => (source ? indexCustomerList({ source, locale }) : undefined), [source, locale]);
  return {
    index,
    hasFailed: loaded?.attempt === attempt && source === null,
    retry: () => setAttempt((last) => last + 1),
  };
}

/** Tells who owes in other stores. */
export function useOtherStoreDebtTest(isAsked: boolean): ((row: CustomerListRow) => boolean) | null {
  const currentStore = useCurrentStore();
  return useLiveQuery(
    async () => {
      if (!isAsked || currentStore === undefined) return null;
      return otherStoreDebtTest(await loadOpenSales(await loadOverlayPendingChanges()), currentStore);
    },
    [isAsked, currentStore],
    null,
  );
}
