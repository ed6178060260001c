import { useMemo, useState } from 'react';
import { lazily } from '../../domain/format/lazily';
import type { UiLocale } from '../../domain/text/translate';
import { whileSameRows } from '../../domain/while-same-rows';
import { useCurrentStore } from '../../session/use-current-store';
import { useLocale } from '../../ui/LocaleProvider';
import { useLiveQuery } from '../../ui/use-live-query';
import {
  buildCustomerListRows,
  type CustomerListRow,
  type CustomerListSource,
  type KeptListEntries,
  otherStoreDebtTest,
} from '../balances/customer-list-rows';
import type { SearchableCustomer } from '../customer-search';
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

/** They outlive the screen, so that it opens at once the next time. */
const keptEntries: KeptListEntries = new Map();
const buildIndex = whileSameRows(({ source, locale }: { source: CustomerListSource; locale: UiLocale }) =>
  buildCustomerListRows(source, locale, keptEntries),
);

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
            index: buildIndex({ source, locale }),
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
