// By what the list can be narrowed and ordered, and who may.

import type { CustomerListReturnSnapshot } from '../../session/list-return';
import type { RoleCapabilities } from '../../session/roles';
import type { CustomerListRow, CustomerSortKey } from '../balances/customer-list-rows';

export type CustomerFilterKey = CustomerListReturnSnapshot['filterBy'];

interface ListOption<Value extends string, LabelKey extends string> {
  value: Value;
  labelKey: LabelKey;
  isAllowed?: (capabilities: RoleCapabilities) => boolean;
}

const seesBalances = ({ canViewCustomerBalances }: RoleCapabilities) => canViewCustomerBalances;
const seesMetrics = ({ canViewCustomerListMetrics }: RoleCapabilities) => canViewCustomerListMetrics;

export const customerSortOptions = [
  { value: 'name', labelKey: 'customers.sort.name' },
  { value: 'highest-outstanding', labelKey: 'customers.sort.highestOutstanding', isAllowed: seesBalances },
  { value: 'recent-activity', labelKey: 'customers.sort.recentActivity', isAllowed: seesMetrics },
  { value: 'stale-debt-repayment', labelKey: 'customers.sort.staleRepayment', isAllowed: seesMetrics },
] as const satisfies ListOption<CustomerSortKey, string>[];

export const customerFilterOptions = [
  { value: 'all', labelKey: 'customers.filter.all' },
  { value: 'debt', labelKey: 'customers.filter.debt', isAllowed: seesBalances },
  {
    value: 'other-store-debt',
    labelKey: 'customers.filter.otherStoreDebt',
    isAllowed: ({ isOwner }: RoleCapabilities) => isOwner,
  },
  { value: 'missing-phone', labelKey: 'customers.filter.missingPhone' },
  { value: 'clear', labelKey: 'customers.filter.clear', isAllowed: seesBalances },
] as const satisfies ListOption<CustomerFilterKey, string>[];

export function allowedOptions<Option extends ListOption<string, string>>(
  options: readonly Option[],
  capabilities: RoleCapabilities,
): Option[] {
  return options.filter(({ isAllowed }) => isAllowed?.(capabilities) ?? true);
}

/** Undefined as long as it is not known who owes in other stores. */
export function filterCustomerRows(
  rows: readonly CustomerListRow[],
  filterBy: CustomerFilterKey,
  hasOtherStoreDebt: ((row: CustomerListRow) => boolean) | null,
): readonly CustomerListRow[] | undefined {
  switch (filterBy) {
    case 'all':
      return rows;
    case 'debt':
      return rows.filter(({ outstandingBalance }) => outstandingBalance > 0);
    case 'clear':
      return rows.filter(({ outstandingBalance }) => outstandingBalance <= 0);
    case 'missing-phone':
      return rows.filter(({ phone }) => !phone);
    case 'other-store-debt':
      return hasOtherStoreDebt ? rows.filter(hasOtherStoreDebt) : undefined;
  }
}
