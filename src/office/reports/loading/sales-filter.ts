import type { SalesHistoryRow } from '../../../accounting/report/sales-history-rows';
import { normalizeForSearch } from '../../../domain/records/names';

export const salesFilters = ['all', 'debt', 'returns', 'voided'] as const;
export type SalesFilter = (typeof salesFilters)[number];

type FilteredRow = Pick<SalesHistoryRow, 'status' | 'isReturn' | 'hasOutstandingDebt' | 'customerName'>;

/** A voided sale is nothing else any more. */
export function matchesSalesFilter(row: Omit<FilteredRow, 'customerName'>, filter: SalesFilter): boolean {
  if (filter === 'all') return true;
  if (row.status === 'voided') return filter === 'voided';
  return filter === (row.isReturn ? 'returns' : row.hasOutstandingDebt && 'debt');
}

export function countSalesByFilter(rows: readonly FilteredRow[]): Record<SalesFilter, number> {
  const countOf = (filter: SalesFilter) => rows.filter((row) => matchesSalesFilter(row, filter)).length;
  return {
    all: rows.length,
    debt: countOf('debt'),
    returns: countOf('returns'),
    voided: countOf('voided'),
  };
}

/** Finds by the customer's name. */
export function filterSalesRows<Row extends FilteredRow>(
  rows: readonly Row[],
  filter: SalesFilter,
  query: string,
): Row[] {
  const wanted = normalizeForSearch(query);
  // A year's sales go to far fewer customers.
  const names = new Set(rows.map(({ customerName }) => customerName));
  const found = new Set([...names].filter((name) => normalizeForSearch(name).includes(wanted)));
  return rows.filter((row) => matchesSalesFilter(row, filter) && found.has(row.customerName));
}
