import { customerBalance } from '../../accounting/ledger/customer-balance';
import type { AccountingRows } from '../../accounting/ledger/customer-ledger';
import { isCustomerHidden } from '../../accounting/ledger/hidden-customers';
import { groupBy } from '../../domain/collections';
import { sortByLocalizedLabel } from '../../domain/format/collation';
import { type KeptEntries, keptEntry } from '../../domain/kept-entries';
import type { Customer } from '../../domain/records/customers';
import { normalizeForSearch } from '../../domain/records/names';
import type { CustomerDebtProjection } from '../../domain/records/projections';
import type { SaleDraft } from '../../domain/records/sale-drafts';
import type { LocalCurrentStoreContext } from '../../domain/records/session';
import type { UiLocale } from '../../domain/text/translate';
import { filterToCurrentStore } from '../../store/store-scope';
import { customerSearchTextOf, rankCustomerIndex, type SearchableCustomer } from '../customer-search';
import { type CustomerActivity, customerActivity } from './customer-activity';
import { customerBalanceReader, shownBalance } from './customer-balances';
import { followLedgers } from './ledgers-by-customer';
import type { CustomerLedgers } from './load-customer-ledger';

export interface CustomerListRow
  extends Pick<Customer, 'id' | 'name' | 'shopName' | 'phone' | 'photoId'>,
    Omit<CustomerActivity, 'latestAt'> {
  /** A change of the customer has not reached the server. */
  isPendingSync: boolean;
  /** Above 0 he owes, below 0 he holds credit. */
  outstandingBalance: number;
  openFinalizedSalesCount: number;
  /** When nothing has happened yet, the day he was added. */
  recentActivityAt: number;
  hasRecentActivity: boolean;
}

export interface CustomerListSource extends CustomerLedgers {
  /** Those of the store at work. */
  drafts: readonly SaleDraft[];
  currentStore: Pick<LocalCurrentStoreContext, 'storeId' | 'source'> | null;
  pendingCustomerIds: readonly string[];
  useSellerVisibleSettlementVoidFallback: boolean;
}

type ListEntry = SearchableCustomer<CustomerListRow>;
export type KeptListEntries = KeptEntries<ListEntry | null>;

const shareLedgers = followLedgers();

/**
 * The customers in the order of their names, ready to be searched: with what they owe, and what they did last. Where the
 * entries of last time are handed in, only the customers with whom something has happened since are worked out anew.
 */
export function buildCustomerListRows(
  source: CustomerListSource,
  locale: UiLocale = 'ru',
  kept: KeptListEntries = new Map(),
): ListEntry[] {
  const { customers, customerDebtProjections, useSellerVisibleSettlementVoidFallback } = source;
  const { sales, payments, paymentAllocations } = source;
  const ledgerOf = shareLedgers({ sales, payments, paymentAllocations });
  const projections = new Map(customerDebtProjections.map((row) => [row.customerId, row]));
  const draftsOf = groupBy(source.drafts, ({ customerId }) => customerId);
  const pendingIds = new Set(source.pendingCustomerIds);
  const index = customers.flatMap((customer) => {
    const { id } = customer;
    const facts: CustomerFacts = {
      customer,
      ledger: ledgerOf(id),
      projection: projections.get(id),
      drafts: draftsOf.get(id) ?? [],
      isPendingSync: pendingIds.has(id),
      useSellerVisibleSettlementVoidFallback,
    };
    return keptEntry(kept, id, partsOf(facts), () => buildListEntry(facts)) ?? [];
  });
  return sortByLocalizedLabel({
    items: index,
    labelOf: ({ row }) => row.name,
    stableKeyOf: ({ row }) => row.id,
    locale,
  });
}

interface CustomerFacts extends Pick<CustomerListSource, 'useSellerVisibleSettlementVoidFallback'> {
  customer: Customer;
  ledger: AccountingRows;
  projection: CustomerDebtProjection | undefined;
  drafts: readonly SaleDraft[];
  isPendingSync: boolean;
}

/** Drafts come from the disk, as other objects each time. */
function partsOf({ drafts, projection, ...facts }: CustomerFacts): unknown[] {
  return [
    ...Object.values(facts),
    projection?.outstandingBalance,
    projection?.creditBalance,
    ...drafts.map(({ updatedAt }) => updatedAt),
  ];
}

function buildListEntry({
  customer,
  ledger,
  projection,
  isPendingSync,
  ...facts
}: CustomerFacts): ListEntry | null {
  const { id, name, shopName, phone, photoId } = customer;
  const ledgerBalance = customerBalance(id, ledger);
  const balance = shownBalance(projection, () => ledgerBalance);
  if (isCustomerHidden(customer, balance)) return null;
  const { latestAt, ...activity } = customerActivity({ ...ledger, ...facts, customerId: id });
  return {
    customer,
    searchText: normalizeForSearch(customerSearchTextOf(customer)),
    row: {
      id,
      name,
      shopName,
      phone,
      photoId,
      ...activity,
      isPendingSync,
      outstandingBalance: balance.overallBalance,
      openFinalizedSalesCount: ledgerBalance.openSales.length,
      recentActivityAt: latestAt ?? customer.createdAt,
      hasRecentActivity: latestAt !== null,
    },
  };
}

/** Tells who owes more than the sales of the store at work explain. */
export function otherStoreDebtTest({
  currentStore,
  sales,
  payments,
  paymentAllocations,
}: CustomerListSource): (row: CustomerListRow) => boolean {
  const rowsHere = filterToCurrentStore({
    sales,
    payments,
    paymentAllocations,
    saleLines: [],
    stockMovements: [],
    expenses: [],
    currentStoreContext: currentStore,
  });
  const balanceHere = customerBalanceReader({ ...rowsHere, customerDebtProjections: [] });
  return ({ id, outstandingBalance }) =>
    outstandingBalance > 0 && outstandingBalance > balanceHere(id).overallBalance;
}

export type CustomerSortKey = 'name' | 'highest-outstanding' | 'recent-activity' | 'stale-debt-repayment';

type RowComparison = (left: CustomerListRow, right: CustomerListRow) => number;

const largerDebtFirst: RowComparison = (left, right) => right.outstandingBalance - left.outstandingBalance;

const comparisons: Readonly<Record<CustomerSortKey, RowComparison>> = {
  name: () => 0,
  'highest-outstanding': largerDebtFirst,
  'recent-activity': (left, right) => right.recentActivityAt - left.recentActivityAt,
  'stale-debt-repayment': (left, right) =>
    Number(right.outstandingBalance > 0) - Number(left.outstandingBalance > 0) ||
    (left.outstandingBalance > 0
      ? (left.lastDebtRepaymentAt ?? 0) - (right.lastDebtRepaymentAt ?? 0) || largerDebtFirst(left, right)
      : 0),
};

/** The customers found; a better match comes first whatever the order, and equal ones keep that of their names. */
export function sortCustomerRows(
  index: readonly SearchableCustomer<CustomerListRow>[],
  query: string,
  sortBy: CustomerSortKey,
): CustomerListRow[] {
  return rankCustomerIndex(index, query).flatMap((rows) => rows.sort(comparisons[sortBy]));
}
