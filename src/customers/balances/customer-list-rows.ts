import { isCustomerHidden } from '../../accounting/ledger/hidden-customers';
import type { OpenSale } from '../../accounting/report/open-sales';
import { byId, groupBy, sumByKey } from '../../domain/collections';
import { sortByLocalizedLabel } from '../../domain/format/collation';
import { type KeptEntries, keptEntry } from '../../domain/kept-entries';
import type { Customer } from '../../domain/records/customers';
import { normalizeForSearch } from '../../domain/records/names';
import type { CustomerDebtProjection } from '../../domain/records/projections';
import type { SaleDraft } from '../../domain/records/sale-drafts';
import type { LocalCurrentStoreContext } from '../../domain/records/session';
import type { UiLocale } from '../../domain/text/translate';
import { isInCurrentStore } from '../../store/store-scope';
import { customerSearchTextOf, rankCustomerIndex, type SearchableCustomer } from '../customer-search';
import type { CustomerActivity } from './customer-activity';
import { type CustomerBooks, shownBalance } from './customer-balances';
import { type CustomerFigures, noCustomerFigures } from './customer-figures';

export interface CustomerListRow
  extends Pick<Customer, 'id' | 'name' | 'shopName' | 'phone' | 'photoId'>,
    Omit<CustomerActivity, 'latestAt'> {
  linkedDraftsCount: number;
  /** A change of the customer has not reached the server. */
  isPendingSync: boolean;
  /** Above 0 he owes, below 0 he holds credit. */
  outstandingBalance: number;
  openFinalizedSalesCount: number;
  /** When nothing has happened yet, the day he was added. */
  recentActivityAt: number;
  hasRecentActivity: boolean;
}

export interface CustomerListSource extends CustomerBooks {
  /** Those of the store at work. */
  drafts: readonly SaleDraft[];
  pendingCustomerIds: readonly string[];
}

type ListEntry = SearchableCustomer<CustomerListRow>;
export type KeptListEntries = KeptEntries<ListEntry | null>;

/**
 * The customers in the order of their names, ready to be searched: with what they owe, and what they did last. Where the
 * entries of last time are handed in, only the customers with whom something has happened since are worked out anew.
 */
export function buildCustomerListRows(
  source: CustomerListSource,
  locale: UiLocale = 'ru',
  kept: KeptListEntries = new Map(),
): ListEntry[] {
  const { customers, customerDebtProjections } = source;
  const figures = byId(source.figures);
  const projections = new Map(customerDebtProjections.map((row) => [row.customerId, row]));
  const draftsOf = groupBy(source.drafts, ({ customerId }) => customerId);
  const pendingIds = new Set(source.pendingCustomerIds);
  const index = customers.flatMap((customer) => {
    const { id } = customer;
    const facts: CustomerFacts = {
      customer,
      figures: figures.get(id),
      projection: projections.get(id),
      drafts: draftsOf.get(id) ?? [],
      isPendingSync: pendingIds.has(id),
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

interface CustomerFacts {
  customer: Customer;
  figures: CustomerFigures | undefined;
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
  figures,
  projection,
  drafts,
  isPendingSync,
}: CustomerFacts): ListEntry | null {
  const { id, name, shopName, phone, photoId } = customer;
  const { openSalesCount, latestAt, lastDebtRepaymentAt, finalizedSalesCount } = figures ?? noCustomerFigures;
  const balance = shownBalance(projection, () => figures ?? noCustomerFigures);
  if (isCustomerHidden(customer, balance)) return null;
  const activeAt = Math.max(latestAt ?? 0, ...drafts.map(({ updatedAt }) => updatedAt));
  return {
    customer,
    searchText: normalizeForSearch(customerSearchTextOf(customer)),
    row: {
      id,
      name,
      shopName,
      phone,
      photoId,
      finalizedSalesCount,
      lastDebtRepaymentAt,
      linkedDraftsCount: drafts.length,
      isPendingSync,
      outstandingBalance: balance.overallBalance,
      // Who owes nothing has paid: a seller's phone may lack the money that another store took.
      openFinalizedSalesCount: balance.outstandingBalance > 0 ? openSalesCount : 0,
      recentActivityAt: activeAt || customer.createdAt,
      hasRecentActivity: activeAt > 0,
    },
  };
}

/** Tells who owes in other stores. A seller's phone may only know that he owes more than the sales of its own explain. */
export function otherStoreDebtTest(
  openSales: readonly OpenSale[],
  currentStoreContext: Pick<LocalCurrentStoreContext, 'storeId' | 'source'> | null,
): (row: CustomerListRow) => boolean {
  const isHere = (sale: OpenSale) => isInCurrentStore(sale, currentStoreContext);
  const owingElsewhere = new Set(
    openSales.filter((sale) => !isHere(sale)).map(({ customerId }) => customerId),
  );
  const owedHere = sumByKey(
    openSales.filter(isHere),
    ({ customerId }) => customerId,
    ({ outstandingAmount }) => outstandingAmount,
    'Debt in this store',
  );
  return ({ id, outstandingBalance }) =>
    outstandingBalance > 0 && (owingElsewhere.has(id) || outstandingBalance > (owedHere.get(id) ?? 0));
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
