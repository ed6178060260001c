// Whoever comes back from a product finds the list as he left it: the same search, scrolled to the same row.
import { type MouseEvent, useCallback, useEffect, useMemo, useState } from 'react';
import { useLocation } from 'react-router';
import {
  findProductListReturnSnapshot,
  productListReturnState,
  productListScopeKey,
  pruneProductListReturnSnapshots,
  readProductListReturnKey,
  saveProductListReturnSnapshot,
} from '../../session/list-return';
import { useOptionalSyncContext } from '../../session/SyncProvider';
import { useLatest } from '../../ui/use-latest';
import { leadsOnHere, useScrollReturn } from '../../ui/use-scroll-return';

export interface ListReturn {
  query: string;
  setQuery: (query: string) => void;
  /** The address of the list, without its question mark. */
  queryString: string;
  /** Goes along to the product, which leads back here by it. */
  returnState: object;
  /** Keeps the list as it is now. */
  remember: () => void;
  /** The same for a tap on a link, unless it opens another window. */
  rememberOnTap: (event: MouseEvent) => void;
}

export function useListReturn(isListReady: boolean): ListReturn {
  const location = useLocation();
  const sync = useOptionalSyncContext();
  const returnKey = readProductListReturnKey(location.key, location.state);
  const queryString = location.search.replace(/^\?/, '');
  const scopeKey = productListScopeKey(
    sync?.remoteEnabled ?? false,
    sync?.session,
    sync?.currentStoreContext?.storeId,
  );
  const [returned] = useState(() => findProductListReturnSnapshot(returnKey, scopeKey, queryString));
  const [query, setQuery] = useState(returned?.query ?? '');

  useEffect(() => pruneProductListReturnSnapshots(scopeKey), [scopeKey]);

  useScrollReturn(returned?.scrollY ?? null, isListReady);

  const latest = useLatest({ returnKey, scopeKey, queryString, query });
  const remember = useCallback(
    () => saveProductListReturnSnapshot({ ...latest.current, scrollY: window.scrollY }),
    [latest],
  );
  const rememberOnTap = useCallback(
    (event: MouseEvent) => {
      if (leadsOnHere(event)) remember();
    },
    [remember],
  );
  const returnState = useMemo(() => productListReturnState(returnKey), [returnKey]);
  return { query, setQuery, queryString, returnState, remember, rememberOnTap };
}
