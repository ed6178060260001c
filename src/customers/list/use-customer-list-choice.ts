// What the list is asked for. Whoever comes back from a customer finds it as he left it.
import { type MouseEvent, useCallback, useEffect, useMemo, useState } from 'react';
import { useLocation } from 'react-router';
import {
  customerListReturnState,
  customerListScopeKey,
  findCustomerListReturnSnapshot,
  pruneCustomerListReturnSnapshots,
  readCustomerListReturnKey,
  saveCustomerListReturnSnapshot,
} from '../../session/list-return';
import { useOptionalSyncContext } from '../../session/SyncProvider';
import { useCurrentCapabilities } from '../../session/use-current-capabilities';
import { useLatest } from '../../ui/use-latest';
import { leadsOnHere, useScrollReturn } from '../../ui/use-scroll-return';
import type { CustomerSortKey } from '../balances/customer-list-rows';
import {
  allowedOptions,
  type CustomerFilterKey,
  customerFilterOptions,
  customerSortOptions,
} from './customer-list-options';

interface Choice {
  query: string;
  filterBy: CustomerFilterKey;
  sortBy: CustomerSortKey;
}

const everybody: Choice = { query: '', filterBy: 'all', sortBy: 'name' };

export interface CustomerListChoice extends Choice {
  change: (changes: Partial<Choice>) => void;
  filterOptions: readonly (typeof customerFilterOptions)[number][];
  sortOptions: readonly (typeof customerSortOptions)[number][];
  /** Goes along to the customer, who leads back here by it. */
  returnState: object;
  remember: () => void;
  /** The same for a tap on a link, unless it opens another window. */
  rememberOnTap: (event: MouseEvent) => void;
}

export function useCustomerListChoice(isListReady: boolean): CustomerListChoice {
  const location = useLocation();
  const sync = useOptionalSyncContext();
  const capabilities = useCurrentCapabilities();
  const returnKey = readCustomerListReturnKey(location.key, location.state);
  const scopeKey = customerListScopeKey(
    sync?.remoteEnabled ?? false,
    sync?.session,
    sync?.currentStoreContext?.storeId,
  );
  const [returned] = useState(() => findCustomerListReturnSnapshot(returnKey, scopeKey));
  const [{ query, ...chosen }, setChoice] = useState<Choice>(returned ?? everybody);
  useEffect(() => pruneCustomerListReturnSnapshots(scopeKey), [scopeKey]);
  useScrollReturn(returned?.scrollY ?? null, isListReady);

  const filterOptions = allowedOptions(customerFilterOptions, capabilities);
  const sortOptions = allowedOptions(customerSortOptions, capabilities);
  const filterBy = filterOptions.find(({ value }) => value === chosen.filterBy)?.value ?? 'all';
  const sortBy = sortOptions.find(({ value }) => value === chosen.sortBy)?.value ?? 'name';

  const latest = useLatest({ returnKey, scopeKey, query, filterBy, sortBy });
  const remember = useCallback(
    () => saveCustomerListReturnSnapshot({ ...latest.current, scrollY: window.scrollY }),
    [latest],
  );
  const rememberOnTap = useCallback(
    (event: MouseEvent) => {
      if (leadsOnHere(event)) remember();
    },
    [remember],
  );
  return {
    query,
    filterBy,
    sortBy,
    change: (changes) => setChoice((current) => ({ ...current, ...changes })),
    filterOptions,
    sortOptions,
    returnState: useMemo(() => customerListReturnState(returnKey), [returnKey]),
    remember,
    rememberOnTap,
  };
}
