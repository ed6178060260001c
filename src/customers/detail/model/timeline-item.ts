import { compareTexts } from '../../../domain/format/collation';
import type { DayKey } from '../../../domain/format/days';
import type { TimelineBalanceSnapshot } from '../../balances/balance-snapshots';
import type { PaymentShareReceipt, SaleShareReceipt } from './share-receipts';

export type TimelineEventKind =
  | 'sale'
  | 'return'
  | 'opening-debt'
  | 'sale-void'
  | 'settlement'
  | 'settlement-void'
  | 'correction-credit'
  | 'return-cash'
  | 'return-debt-offset'
  | 'credit-payout'
  | 'payment-void'
  | 'draft';

export type TimelineCategory = 'purchase' | 'payment' | 'return' | 'debt' | 'draft';

/** One operation of the customer, as its closed row tells it. */
export interface CustomerTimelineItem {
  /** The kind of record, a colon and the record's id. */
  id: string;
  sourceId: string;
  sourceType: 'sale' | 'payment' | 'draft';
  eventKind: TimelineEventKind;
  category: TimelineCategory;
  storeLabel: string;
  isOtherStore: boolean;
  occurredAt: number;
  dayKey: DayKey;
  title: string;
  subtitle: string;
  /** Without a sign: the balance tells where it went. */
  amountValue: number;
  isPendingSync: boolean;
  balanceSnapshot: TimelineBalanceSnapshot | null;
  isDebtEntry: boolean;
}

/** What is worked out for an opened row only: whether something can be voided takes a look through all the books. */
export interface TimelineDetails {
  lines: TimelineDetailLine[];
  facts: TimelineDetailFact[];
  note: string | null;
  /** What the buttons say; null where nothing can be done. */
  voidActionLabel: string | null;
  correctActionLabel: string | null;
  voidBlockedReason: string | null;
  shareReceipt: SaleShareReceipt | null;
  paymentShareReceipt: PaymentShareReceipt | null;
}

export interface TimelineDetailFact {
  label: string;
  value: string;
}

export interface TimelineDetailLine {
  id: string;
  primaryLabel: string;
  secondaryLabel: string | null;
  quantityLabel: string | null;
  amountLabel: string;
  /** The product's own page. */
  href: string | null;
  /** What became of the sale that a payment went to. */
  outcome: { label: string; tone: 'closed' | 'partial' } | null;
}

export const noActions = {
  voidActionLabel: null,
  correctActionLabel: null,
  voidBlockedReason: null,
  shareReceipt: null,
  paymentShareReceipt: null,
} satisfies Partial<TimelineDetails>;

const sourceOrder = ['sale', 'payment', 'draft'];

/** The newest first. */
export function timelineItemOrder(left: CustomerTimelineItem, right: CustomerTimelineItem): number {
  return (
    right.occurredAt - left.occurredAt ||
    sourceOrder.indexOf(left.sourceType) - sourceOrder.indexOf(right.sourceType) ||
    compareTexts(right.id, left.id)
  );
}

/** Facts without a value are left out. */
export function presentFacts(facts: readonly [label: string, value: string | null][]): TimelineDetailFact[] {
  return facts.flatMap(([label, value]) => (value === null ? [] : { label, value }));
}
