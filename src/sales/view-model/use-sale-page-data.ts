import { useMemo } from 'react';
import { searchCustomerIndex } from '../../customers/customer-search';
import type { MoneyConfig } from '../../domain/records/app-settings';
import type { UiLocale } from '../../domain/text/translate';
import { useLiveQuery } from '../../ui/use-live-query';
import { indexCustomerPickerRows } from './customer-balances';
import { loadSaleDraftPageData } from './sale-page-records';
import { buildSaleViewModel, emptySaleViewModel } from './sale-view-model';
import { useCurrentStore } from './use-current-store';
import { useVariantPickerRows } from './use-variant-picker-rows';
import type { SaleViewModel, VariantPickerRow } from './view-model-types';

export interface SalePageDataRequest {
  draftId: string | null;
  customerQuery: string;
  variantQuery: string;
  includeCustomerPickerRows?: boolean;
  includeVariantPickerRows?: boolean;
  /** A seller's lines carry no cost issues while the server costs the sale. */
  deferCostResolutionToServer: boolean;
  locale: UiLocale;
  moneyConfig: MoneyConfig;
}

export interface SalePageData {
  isReady: boolean;
  /** The view model is that of the draft asked for, no longer of the one before. */
  isDraftSelectionReady: boolean;
  isCustomerPickerReady: boolean;
  isVariantPickerReady: boolean;
  latestDraftId: string | null;
  viewModel: SaleViewModel;
}

const noVariantRows: VariantPickerRow[] = [];

/** The draft and the picker's catalogue are read apart: typing a search never reads the draft again. */
export function useSalePageData({
  draftId,
  customerQuery,
  variantQuery,
  includeCustomerPickerRows = true,
  includeVariantPickerRows = true,
  deferCostResolutionToServer,
  locale,
  moneyConfig,
}: SalePageDataRequest): SalePageData {
  const currentStore = useCurrentStore();
  const data = useLiveQuery(
    async () =>
      currentStore === undefined
        ? undefined
        : loadSaleDraftPageData(draftId, includeCustomerPickerRows, currentStore),
    [draftId, includeCustomerPickerRows, currentStore],
  );

  const customerIndex = useMemo(
    () => (data ? indexCustomerPickerRows(data.customerData, locale, moneyConfig) : []),
    [data, locale, moneyConfig],
  );
  const draftView = useMemo(
    () =>
      data
        ? buildSaleViewModel({
            ...data,
            customers: data.customerData.customers,
            customerIndex,
            deferCostResolutionToServer,
            locale,
            moneyConfig,
            now: Date.now(),
          })
        : emptySaleViewModel(locale, moneyConfig),
    [data, customerIndex, deferCostResolutionToServer, locale, moneyConfig],
  );
  const customerPickerRows = useMemo(
    () => (includeCustomerPickerRows ? searchCustomerIndex(customerIndex, customerQuery) : []),
    [includeCustomerPickerRows, customerIndex, customerQuery],
  );

  const variantPickerRows = useVariantPickerRows({
    isOpen: includeVariantPickerRows,
    isPageReady: data !== undefined,
    currentStore,
    query: variantQuery,
    saleType: draftView.saleType,
    locale,
    moneyConfig,
  });

  const viewModel = useMemo(
    () => ({ ...draftView, customerPickerRows, variantPickerRows: variantPickerRows ?? noVariantRows }),
    [draftView, customerPickerRows, variantPickerRows],
  );
  const isDraftSelectionReady = data !== undefined && data.draftRequestId === draftId;
  return {
    isReady: data !== undefined,
    isDraftSelectionReady,
    isCustomerPickerReady: isDraftSelectionReady && data.customerPickerRowsIncluded,
    isVariantPickerReady: isDraftSelectionReady && variantPickerRows !== null,
    latestDraftId: data?.latestDraftId ?? null,
    viewModel,
  };
}
