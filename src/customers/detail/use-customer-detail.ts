import { useMemo, useState } from 'react';
import { getActiveMoneyConfig, type MoneyConfig } from '../../domain/format/money';
import type { LocalCurrentStoreContext } from '../../domain/records/session';
import type { UiLocale } from '../../domain/text/translate';
import { whileSameRows } from '../../domain/while-same-rows';
import { useCurrentStore } from '../../session/use-current-store';
import { useLocale } from '../../ui/LocaleProvider';
import { useLiveQuery } from '../../ui/use-live-query';
import { type CustomerBooks, openCustomerBooks } from './model/customer-books';
import { buildCustomerDetailModel, type CustomerDetailViewModel } from './model/customer-detail-model';
import { type CustomerDetailSource, loadCustomerDetailSource } from './model/load-customer-detail';

export interface CustomerDetail {
  books: CustomerBooks;
  /** Null when there is no such customer. */
  model: CustomerDetailViewModel | null;
}

export interface CustomerDetailReading {
  /** Undefined until it has been read. */
  detail: CustomerDetail | undefined;
  hasFailed: boolean;
  retry: () => void;
}

/** Whoever comes back to a regular does not wait until thousands of his records are linked again. */
const openDetail = whileSameRows(
  ({
    source,
    currentStore,
    locale,
  }: {
    source: CustomerDetailSource;
    currentStore: LocalCurrentStoreContext | null;
    locale: UiLocale;
    /** In which the texts name their amounts. */
    moneyConfig: MoneyConfig;
  }): CustomerDetail => {
    const books = openCustomerBooks(source, currentStore, locale);
    return { books, model: buildCustomerDetailModel(books) };
  },
);

/** The screen is made anew for each customer, so nobody is shown with the records of another. */
export function useCustomerDetail(customerId: string): CustomerDetailReading {
  const { locale } = useLocale();
  const currentStore = useCurrentStore();
  const [attempt, setAttempt] = useState(1);
  const loaded = useLiveQuery(
    async () => ({ attempt, source: await loadCustomerDetailSource(customerId).catch(() => null) }),
    [customerId, attempt],
  );
  const source = loaded?.source;
  const detail = useMemo(() => {
    if (!source || currentStore === undefined) return undefined;
    return openDetail({ source, currentStore, locale, moneyConfig: getActiveMoneyConfig() });
  }, [source, currentStore, locale]);
  return {
    detail,
    hasFailed: loaded?.attempt === attempt && source === null,
    retry: () => setAttempt((last) => last + 1),
  };
}
