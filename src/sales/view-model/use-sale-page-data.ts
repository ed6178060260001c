import { useMemo, useState } from 'react';
import type { VariantPickerRow } from '../../catalog/variant-picker-rows';
import type { CustomerPickerRow } from '../../customers/balances/customer-picker-rows';
import type { DayKey } from '../../domain/format/days';
import type { MoneyConfig } from '../../domain/format/money';
import type { UiLocale } from '../../domain/text/translate';
import { useCurrentStore } from '../../session/use-current-store';
import { useLiveQuery } from '../../ui/use-live-query';
import { takeSalePageReadAhead } from './sale-page-at-start';
import { loadSaleDraftPageData } from './sale-page-records';
import { buildSaleViewModel, emptySaleViewModel } from './sale-view-model';
import { useCustomerPickerRows } from './use-customer-picker-rows';
import { useUnstoredLineEdits } from './use-unstored-line-edits';
import { useVariantPickerRows } from './use-variant-picker-rows';
import type { SaleViewModel } from './view-model-types';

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
  today: DayKey;
}

export interface SalePageData {
  isReady: boolean;
  /** The view model is that of the draft asked for, no longer of the one before. */
  isDraftSelectionReady: boolean;
  isCustomerPickerReady: boolean;
  isVariantPickerReady: boolean;
  latestDraftId: string | null;
  /** Where the seller works; null while he is being moved. */
  storeId: string | null;
  viewModel: SaleViewModel;
}

const noCustomerRows: CustomerPickerRow[] = [];
const noVariantRows: VariantPickerRow[] = [];

/** The draft and the pickers' rows are read apart: typing a search never reads the draft again. */
export function useSalePageData({
  draftId,
  customerQuery,
  variantQuery,
  includeCustomerPickerRows = true,
  includeVariantPickerRows = true,
  deferCostResolutionToServer,
  locale,
  moneyConfig,
  today,
}: SalePageDataRequest): SalePageData {
  const [atStart] = useState(takeSalePageReadAhead);
  const currentStore = useCurrentStore(atStart?.currentStore);
  const areDraftsComplete = useUnstoredLineEdits();
  const data = useLiveQuery(
    async () =>
      currentStore === undefined || !areDraftsComplete
        ? undefined
        : loadSaleDraftPageData(draftId, currentStore),
    [draftId, currentStore, areDraftsComplete],
    atStart?.data,
  );

  const draftView = useMemo(
    () =>
      data
        ? buildSaleViewModel({
            ...data,
            deferCostResolutionToServer,
            locale,
            moneyConfig,
            today,
          })
        : emptySaleViewModel(locale, moneyConfig, today),
    [data, deferCostResolutionToServer, locale, moneyConfig, today],
  );
  const customerPickerRows = useCustomerPickerRows({
    isOpen: includeCustomerPickerRows,
    query: customerQuery,
    isSeller: currentStore?.source === 'seller-assignment',
    locale,
    moneyConfig,
  });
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
    () => ({
      ...draftView,
      customerPickerRows: customerPickerRows ?? noCustomerRows,
      variantPickerRows: variantPickerRows ?? noVariantRows,
    }),
    [draftView, customerPickerRows, variantPickerRows],
  );
  const isDraftSelectionReady = data !== undefined && data.draftRequestId === draftId;
  return {
    isReady: data !== undefined,
    isDraftSelectionReady,
    isCustomerPickerReady: isDraftSelectionReady && customerPickerRows !== null,
    isVariantPickerReady: isDraftSelectionReady && variantPickerRows !== null,
    latestDraftId: data?.latestDraftId ?? null,
    storeId: currentStore?.storeId ?? null,
    viewModel,
  };
}
