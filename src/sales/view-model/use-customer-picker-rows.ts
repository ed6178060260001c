import { useMemo, useState } from 'react';
import { searchCustomerIndex } from '../../customers/customer-search';
import { lazily } from '../../domain/format/lazily';
import type { MoneyConfig } from '../../domain/format/money';
import type { LocalCurrentStoreContext } from '../../domain/records/session';
import type { UiLocale } from '../../domain/text/translate';
import { useLiveQuery } from '../../ui/use-live-query';
import { indexCustomerPickerRows } from './customer-balances';
import { loadCustomerPickerData } from './sale-page-records';
import type { CustomerPickerRow } from './view-model-types';

/**
 * The rows of the customer picker, null until they are read. Its customers are read when it first opens and followed
 * from then on, so that it opens at once the next time; their balances are only worked out for an open picker.
 */
export function useCustomerPickerRows({
  isOpen,
  currentStore,
  query,
  locale,
  moneyConfig,
}: {
  isOpen: boolean;
  currentStore: LocalCurrentStoreContext | null | undefined;
  query: string;
  locale: UiLocale;
  moneyConfig: MoneyConfig;
}): CustomerPickerRow[] | null {
  const [isWanted, setWanted] = useState(isOpen);
  if (isOpen && !isWanted) setWanted(true);
  const data = useLiveQuery(
    async () => (isWanted && currentStore !== undefined ? loadCustomerPickerData(currentStore) : null),
    [isWanted, currentStore],
    null,
  );
  const indexRows = useMemo(
    () => lazily(() => data && indexCustomerPickerRows(data, locale, moneyConfig)),
    [data, locale, moneyConfig],
  );
  return useMemo(() => {
    const index = isOpen ? indexRows() : null;
    return index && searchCustomerIndex(index, query);
  }, [isOpen, indexRows, query]);
}
