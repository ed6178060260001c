import type { CustomerPickerRow } from '../../customers/balances/customer-picker-rows';
import { groupBy } from '../../domain/collections';
import { sortByLocalizedLabel } from '../../domain/format/collation';
import type { UiLocale } from '../../domain/text/translate';

export interface CustomerGroup {
  /** The letter that the names begin with; empty for the one group of a search. */
  label: string;
  rows: readonly CustomerPickerRow[];
}

export function groupCustomersByInitial(
  rows: readonly CustomerPickerRow[],
  locale: UiLocale,
  isSearching: boolean,
): CustomerGroup[] {
  if (isSearching) return rows.length === 0 ? [] : [{ label: '', rows }];
  const groups = groupBy(rows, ({ name }) => [...name.trim()][0]?.toUpperCase() ?? '#');
  return sortByLocalizedLabel({
    items: [...groups].map(([label, members]) => ({ label, rows: members })),
    labelOf: ({ label }) => label,
    stableKeyOf: ({ label }) => label,
    locale,
  });
}
