import { useMemo, useState } from 'react';
import {
  type CustomerPickerRow,
  indexCustomerPickerRows,
} from '../../customers/balances/customer-picker-rows';
import { loadCustomerPickerData } from '../../customers/balances/load-customer-ledger';
import { searchCustomerIndex } from '../../customers/customer-search';
import { lazily } from '../../domain/format/lazily';
import type { MoneyConfig } from '../../domain/format/money';
import type { UiLocale } from '../../domain/text/translate';
import { useLiveQuery } from '../../ui/use-live-query';

/**
 * The rows of the customer picker, null until they are read. Its customers are read when it first opens and followed
 * from then on, so that it opens at once the next time; their balances are only worked out for an open picker.
 */
export function useCustomerPickerRows({
  isOpen,
  query,
  isSeller,
  locale,
  moneyConfig,
}: {
  isOpen: boolean;
  isSeller: boolean;
  query: string;
  locale: UiLocale;
  moneyConfig: MoneyConfig;
}): CustomerPickerRow[] | null {
  const [isWanted, setWanted] = useState(isOpen);
  if (isOpen && !isWanted) setWanted(true);
  const data = useLiveQuery(
    async () => (isWanted ? loadCustomerPickerData(isSeller) : null),
    [isWanted, isSeller],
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
