import { useMemo, useState } from 'react';
import { searchRows } from '../rules/search-query';
import type { PurchaseFilters } from './filters/use-purchase-filters';
import type { ProcurementOverview, PurchaseOverviewRow } from './overview/procurement-overview';

export const purchaseStates = ['active', 'closed', 'archived'] as const;
export type PurchaseState = (typeof purchaseStates)[number];

export interface PurchaseList {
  query: string;
  setQuery: (query: string) => void;
  state: PurchaseState;
  setState: (state: PurchaseState) => void;
  /** What the supplier and the period leave. */
  filteredRows: readonly PurchaseOverviewRow[];
  searchedRows: readonly PurchaseOverviewRow[];
}

export function usePurchaseList(
  { purchaseRows }: ProcurementOverview,
  { purchaseIds }: PurchaseFilters,
): PurchaseList {
  const [query, setQuery] = useState('');
  const [state, setState] = useState<PurchaseState>('active');
  const filteredRows = useMemo(
    () => purchaseRows.filter(({ purchaseId }) => purchaseIds.has(purchaseId)),
    [purchaseRows, purchaseIds],
  );
  const searchedRows = useMemo(() => searchRows(filteredRows, query), [filteredRows, query]);
  return { query, setQuery, state, setState, filteredRows, searchedRows };
}

/** An archived purchase is nothing else, however far it had come. */
export function purchaseStateOf({ archivedAt, status }: PurchaseOverviewRow): PurchaseState {
  if (archivedAt !== null) return 'archived';
  return status === 'closed' ? 'closed' : 'active';
}
