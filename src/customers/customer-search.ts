import { withoutDeletedCustomers } from '../accounting/ledger/hidden-customers';
import { sortByLocalizedLabel } from '../domain/format/collation';
import { buildCustomerSearchText } from '../domain/records/customer-search-text';
import type { Customer } from '../domain/records/customers';
import {
  customerDisplayName,
  holdsEveryWord,
  normalizeForSearch,
  normalizeSearchText,
} from '../domain/records/names';
import type { UiLocale } from '../domain/text/translate';

export interface CustomerRow {
  id: string;
  name: string;
  subtitle: string | null;
  photoId: string | null;
}

/** A customer with what he can be found by, ready for comparing: he is looked for at every letter. */
export interface SearchableCustomer<Row = CustomerRow> {
  row: Row;
  customer: Customer;
  searchText: string;
}

export function searchCustomerRows(
  customers: readonly Customer[],
  query: string,
  locale: UiLocale = 'ru',
): CustomerRow[] {
  return searchCustomerIndex(
    indexCustomers(customers, locale, (row) => row),
    query,
  );
}

function customerPickerRow({ id, name, shopName, phone, photoId }: Customer): CustomerRow {
  return {
    id,
    name: customerDisplayName(name, shopName),
    subtitle: phone || null,
    photoId: photoId ?? null,
  };
}

/** The customers that are not hidden, in the order of their names. */
export function indexCustomers<Row extends CustomerRow>(
  customers: readonly Customer[],
  locale: UiLocale,
  completeRow: (row: CustomerRow) => Row,
): SearchableCustomer<Row>[] {
  const index = withoutDeletedCustomers(customers).map((customer) => ({
    row: completeRow(customerPickerRow(customer)),
    customer,
    searchText: normalizeForSearch(customerSearchTextOf(customer)),
  }));
  return sortByLocalizedLabel({
    items: index,
    labelOf: ({ row }) => row.name,
    stableKeyOf: ({ row }) => row.id,
    locale,
  });
}

/** Names that begin with the query come first; equal matches keep their order. */
export function searchCustomerIndex<Row>(index: readonly SearchableCustomer<Row>[], query: string): Row[] {
  return rankCustomerIndex(index, query).flat();
}

/** The customers found: by the beginning of the name, of a later word of it, and by anything else. */
export function rankCustomerIndex<Row>(index: readonly SearchableCustomer<Row>[], query: string): Row[][] {
  const wanted = normalizeForSearch(query);
  if (wanted === '') return [index.map(({ row }) => row)];
  // The parts of a number mean nothing apart from each other.
  const isFound = /\p{L}/u.test(wanted) ? holdsEveryWord : (text: string) => text.includes(wanted);
  const ranked: [Row[], Row[], Row[]] = [[], [], []];
  for (const { row, customer, searchText } of index) {
    if (isFound(searchText, wanted) || phoneMatchesQuery(customer.phone, wanted)) {
      ranked[customerNameMatchRank(customer, wanted)].push(row);
    }
  }
  return ranked;
}

export function customerSearchTextOf(customer: Customer): string {
  return customer.searchText?.trim()
    ? normalizeSearchText(customer.searchText)
    : buildCustomerSearchText(customer);
}

/** Numbers are typed, pasted and stored with all kinds of signs between the digits, some of which nobody sees. */
export function phoneMatchesQuery(phone: string | null | undefined, query: string): boolean {
  if (!phone || !/^[\d\s+().\p{Pd}\p{Cf}]*$/u.test(query)) return false;
  // Until it is whole, only a «+» tells the country's code: 99 812 34 56 begins like it.
  const digits = phoneDigitsOf(query.replace(/^\+998(?=\D*\d)/, ''));
  return digits !== '' && digitsOf(phone.normalize('NFKC')).includes(digits);
}

const digitsOf = (text: string) => text.replace(/\D/g, '');

/** Chats and contacts write the country's code, which sellers leave out. */
export const phoneDigitsOf = (phone: string) => digitsOf(phone).replace(/^998(?=\d{7})/, '');

/** 0 when the name begins with the query, 1 when a later word does, 2 otherwise. */
export function customerNameMatchRank(
  { name, shopName }: Pick<Customer, 'name' | 'shopName'>,
  query: string,
): 0 | 1 | 2 {
  const text = normalizeForSearch(customerDisplayName(name, shopName));
  if (text.startsWith(query)) return 0;
  for (let at = text.indexOf(query); at >= 0; at = text.indexOf(query, at + 1)) {
    if (!/[\p{L}\p{M}\p{N}]$/u.test(text.slice(0, at))) return 1;
  }
  return 2;
}
