import { useMemo, useState } from 'react';
import { groupBy } from '../../domain/collections';
import { searchRows } from '../rules/search-query';
import { isArchivedPurchase } from '../rules/statuses';
import type { PurchaseFilters } from './filters/use-purchase-filters';
import type { ProcurementOverview, PurchaseOverviewRow } from './overview/procurement-overview';

export const purchaseStates = ['active', 'closed', 'archived'] as const;
export type PurchaseState = (typeof purchaseStates)[number];

export interface ListChoice {
  query: string;
  state: PurchaseState;
}

export interface PurchaseList extends ListChoice {
  setQuery: (query: string) => void;
  setState: (state: PurchaseState) => void;
  /** What the supplier and the period leave. */
  filteredRows: readonly PurchaseOverviewRow[];
  /** What the search finds of them, in all states. */
  searchedRows: readonly PurchaseOverviewRow[];
  /** These by their state. */
  rowsOf: Readonly<Record<PurchaseState, readonly PurchaseOverviewRow[]>>;
  /** How many of the filtered purchases are not archived. */
  currentCount: number;
}

export function usePurchaseList(
  { purchaseRows }: ProcurementOverview,
  { purchaseIds }: PurchaseFilters,
  start: ListChoice = { query: '', state: 'active' },
): PurchaseList {
  const [query, setQuery] = useState(start.query);
  const [state, setState] = useState(start.state);
  const filteredRows = useMemo(
    () => purchaseRows.filter(({ purchaseId }) => purchaseIds.has(purchaseId)),
    [purchaseRows, purchaseIds],
  );
  const searchedRows = useMemo(() => searchRows(filteredRows, query), [filteredRows, query]);
  const rowsOf = useMemo(() => {
    const groups = groupBy(searchedRows, purchaseStateOf);
    return {
      active: groups.get('active') ?? [],
      closed: groups.get('closed') ?? [],
      archived: groups.get('archived') ?? [],
    };
  }, [searchedRows]);
  const currentCount = useMemo(
    () => filteredRows.filter((row) => !isArchivedPurchase(row)).length,
    [filteredRows],
  );
  return { query, setQuery, state, setState, filteredRows, searchedRows, rowsOf, currentCount };
}

/** An archived purchase is nothing else, however far it had come. */
function purchaseStateOf(row: PurchaseOverviewRow): PurchaseState {
  if (isArchivedPurchase(row)) return 'archived';
  return row.status === 'closed' ? 'closed' : 'active';
}
