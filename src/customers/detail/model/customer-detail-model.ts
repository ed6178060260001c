import { creditUsableForSale } from '../../../accounting/ledger/customer-credit';
import { openAmong, type SaleBalance } from '../../../accounting/ledger/customer-ledger';
import { isAdditionalDebtSale } from '../../../accounting/ledger/delivery-charge';
import {
  hasOpenBalance,
  isCustomerDeleted,
  isCustomerHidden,
} from '../../../accounting/ledger/hidden-customers';
import { isDebtEntrySale } from '../../../accounting/ledger/reversal-links';
import { collectedTotalOf, countedPaymentsOf } from '../../../accounting/report/counted-payments';
import { addDaysToDayKey, type DayKey, isDayKeyInRange } from '../../../domain/format/days';
import { lazily } from '../../../domain/format/lazily';
import { formatCount } from '../../../domain/format/numbers';
import type { Customer } from '../../../domain/records/customers';
import type { SaleDraft } from '../../../domain/records/sale-drafts';
import type { Sale } from '../../../domain/records/sales';
import { shownNote } from '../../../domain/text/own-notes';
import { customerBalanceLabel } from '../../balances/balance-labels';
import { saleCountForms } from '../../balances/balance-texts';
import { customerBalanceReader } from '../../balances/customer-balances';
import {
  type CustomerBooks,
  dayTimeLabel,
  isOtherStoreRecord,
  listedPayments,
  storeLabelOf,
} from './customer-books';
import { draftTimelineItem, openDraftsOf } from './draft-items';
import { paymentTimelineItem } from './payment-items';
import { lineCountForms } from './record-texts';
import { saleTimelineItem } from './sale-items';
import { isStandingRecord, openSaleKindLabel, saleVoidLabel } from './sale-labels';
import { type CustomerTimelineItem, timelineItemOrder } from './timeline-item';

export type ActivityPeriod = '7d' | '30d' | 'all';

export interface CustomerDetailViewModel {
  customer: Customer;
  /** Gone from the list, unless something is open between him and the shop; his page stays, with all that can be taken back. */
  isHidden: boolean;
  /** False of a hidden customer with whom all is settled. */
  canRecordPayment: boolean;
  /** Debt minus credit: above 0 the customer owes, below 0 the money is his. */
  outstandingBalance: number;
  openDebtBalance: number;
  /** What can be paid out to him. */
  availableCreditBalance: number;
  hasOpenBalance: boolean;
  outstandingLabel: string;
  finalizedSalesSummaryLabel: string;
  /** Whoever has any record can only be hidden. */
  hasHistory: boolean;
  openFinalizedSales: readonly SaleBalance[];
  /** A regular may owe for hundreds of them, of which a few are seen. */
  describeOpenSale: (sale: SaleBalance) => OpenSaleRow;
  draftsCount: number;
  recentDrafts: DraftRow[];
  timelineItems: CustomerTimelineItem[];
  collectedAmount: (period: ActivityPeriod, todayDayKey: DayKey) => number;
}

export interface OpenSaleRow extends SaleRecordRow {
  storeLabel: string;
  isPendingSync: boolean;
  totalLabel: string;
  paidLabel: string;
  outstandingLabel: string;
  /** Null for ordinary sales. */
  kindLabel: string | null;
  note: string | null;
  voidActionLabel: string;
}

export interface DraftRow {
  id: string;
  totalLabel: string;
  updatedLabel: string;
  lineCountLabel: string;
  note: string | null;
}

/** Null when there is no such customer. */
export function buildCustomerDetailModel(books: CustomerBooks): CustomerDetailViewModel | null {
  const { customer, customerDebtProjection, sales, payments, locale, t } = books;
  if (customer === null) return null;
  const balanceOf = customerBalanceReader({
    ...books,
    customerDebtProjections: customerDebtProjection ? [customerDebtProjection] : [],
  });
  const { overallBalance, ...balance } = balanceOf(customer.id);
  const records = sales.filter(isStandingRecord);
  const drafts = openDraftsOf(books);
  const hasNothing = records.length === 0 && overallBalance === 0;
  return {
    customer,
    isHidden: isCustomerDeleted(customer),
    canRecordPayment: !isCustomerHidden(customer, balance),
    outstandingBalance: overallBalance,
    openDebtBalance: balance.outstandingBalance,
    availableCreditBalance: creditUsableForSale(balance),
    hasOpenBalance: hasOpenBalance(balance),
    outstandingLabel: hasNothing
      ? t('customers.sales.noFinalized')
      : customerBalanceLabel(overallBalance, locale),
    finalizedSalesSummaryLabel:
      records.length === 0
        ? t('customers.sales.none')
        : t('customers.sales.formatted', { count: formatCount(records.length, locale, saleCountForms) }),
    hasHistory: records.length + payments.length > 0,
    openFinalizedSales: openAmong([...books.balanceOfSale.values()]),
    describeOpenSale: (sale) => openSaleRow(sale, books),
    draftsCount: drafts.length,
    recentDrafts: drafts.slice(0, 6).map((draft) => draftRow(draft, books)),
    timelineItems: timelineItemsOf(books, drafts),
    collectedAmount: collectedAmountReader(books),
  };
}

function openSaleRow(balance: SaleBalance, books: CustomerBooks): OpenSaleRow {
  const { salesById, pendingSaleIds, money, locale } = books;
  const sale = salesById.get(balance.saleId) as Sale;
  return {
    ...saleRecordRow(sale, books),
    storeLabel: storeLabelOf(sale, books),
    isPendingSync: pendingSaleIds.has(sale.id),
    totalLabel: money(sale.total),
    paidLabel: money(balance.paidAmount),
    outstandingLabel: customerBalanceLabel(balance.outstandingAmount, locale),
    kindLabel: openSaleKindLabel(sale, books),
    note: isAdditionalDebtSale(sale) ? null : shownNote(sale.note, locale),
    voidActionLabel: saleVoidLabel(sale, books),
  };
}

/** What the sheets need to know of a sale that is to be voided or corrected. */
export interface SaleRecordRow extends Pick<Sale, 'id' | 'dayKey'> {
  isReturn: boolean;
  isDebtEntry: boolean;
  isOtherStore: boolean;
  finalizedLabel: string;
  totalAmount: number;
  paidAmount: number;
}

export function findSaleRecord(saleId: string | null, books: CustomerBooks): SaleRecordRow | null {
  const sale = books.salesById.get(saleId ?? '');
  return sale && isStandingRecord(sale) ? saleRecordRow(sale, books) : null;
}

function saleRecordRow(sale: Sale, books: CustomerBooks): SaleRecordRow {
  const { id, dayKey, finalizedAt, total, saleType } = sale;
  return {
    id,
    dayKey,
    isReturn: saleType === 'return',
    isDebtEntry: isDebtEntrySale(sale),
    isOtherStore: isOtherStoreRecord(sale, books),
    finalizedLabel: dayTimeLabel(dayKey, finalizedAt, books.locale),
    totalAmount: total,
    paidAmount: books.balanceOfSale.get(id)?.paidAmount ?? 0,
  };
}

function draftRow(draft: SaleDraft, { money, locale }: CustomerBooks): DraftRow {
  return {
    id: draft.id,
    totalLabel: money(draft.total),
    updatedLabel: dayTimeLabel(draft.dayKey, draft.updatedAt, locale),
    lineCountLabel: formatCount(draft.lines.length, locale, lineCountForms),
    note: draft.note,
  };
}

function timelineItemsOf(books: CustomerBooks, drafts: readonly SaleDraft[]): CustomerTimelineItem[] {
  return [
    ...books.sales.map((sale) => saleTimelineItem(sale, books)),
    ...listedPayments(books).map((payment) => paymentTimelineItem(payment, books)),
    ...drafts.map((draft) => draftTimelineItem(draft, books)),
  ].sort(timelineItemOrder);
}

const daysBefore: Record<Exclude<ActivityPeriod, 'all'>, number> = { '7d': 6, '30d': 29 };

/** What came in minus what was paid out. */
function collectedAmountReader(books: CustomerBooks): CustomerDetailViewModel['collectedAmount'] {
  const counted = lazily(() =>
    countedPaymentsOf({ ...books, voidedSettlementPaymentIds: books.voidedSettlementIds }),
  );
  return (period, todayDayKey) => {
    if (period === 'all') return collectedTotalOf(counted());
    const firstDay = addDaysToDayKey(todayDayKey, -daysBefore[period]);
    return collectedTotalOf(counted().filter(({ dayKey }) => isDayKeyInRange(dayKey, firstDay, todayDayKey)));
  };
}
