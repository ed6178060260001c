import { formatDayKey } from '../../../domain/format/dates';
import type { Payment } from '../../../domain/records/payments';
import { type CustomerBooks, isOtherStoreRecord, splitReturnPayment, storeLabelOf } from './customer-books';
import {
  allocationTextOf,
  isVoided,
  type PaymentState,
  paymentMethodLabel,
  recorderOf,
  stateOf,
} from './payment-states';
import type { RecordTextKey } from './record-texts';
import type { CustomerTimelineItem } from './timeline-item';

export function paymentTimelineItem(payment: Payment, books: CustomerBooks): CustomerTimelineItem {
  const id = `payment:${payment.id}`;
  const state = stateOf(payment, books);
  const { eventKind, titleKey } = wordingOf(payment, state, books);
  const reversals = books.reversalsOfSettlement.get(payment.id) ?? [];
  const snapshot = books.balanceSnapshots.get(id) ?? null;
  return {
    id,
    sourceId: payment.id,
    sourceType: 'payment',
    eventKind,
    category: eventKind === 'return-cash' || eventKind === 'return-debt-offset' ? 'return' : 'payment',
    storeLabel: storeLabelOf(payment, books),
    isOtherStore: isOtherStoreRecord(payment, books),
    occurredAt: payment.createdAt,
    dayKey: payment.dayKey,
    title: books.t(titleKey),
    subtitle: subtitleOf(payment, state, books),
    amountValue: payment.amount,
    isPendingSync: [payment, ...reversals].some((row) => books.pendingPaymentIds.has(row.id)),
    // What was taken back has changed nothing in the end.
    balanceSnapshot:
      snapshot && isVoided(state) ? { ...snapshot, balanceAfter: snapshot.balanceBefore } : snapshot,
    isDebtEntry: false,
  };
}

type PaymentWording = { eventKind: CustomerTimelineItem['eventKind']; titleKey: RecordTextKey };

const stateWordings: Record<Exclude<PaymentState, 'plain'>, PaymentWording> = {
  'voided-settlement': { eventKind: 'settlement-void', titleKey: 'customers.selector.paymentVoided' },
  'voided-payout': { eventKind: 'payment-void', titleKey: 'customers.selector.creditPayoutVoided' },
  'kept-of-debt': { eventKind: 'correction-credit', titleKey: 'customers.selector.debtPaidKept' },
  'kept-of-voided-sale': {
    eventKind: 'correction-credit',
    titleKey: 'customers.selector.voidedSaleCreditKept',
  },
  'kept-of-sale': { eventKind: 'correction-credit', titleKey: 'customers.selector.advanceKept' },
};

function wordingOf(payment: Payment, state: PaymentState, books: CustomerBooks): PaymentWording {
  if (state !== 'plain') return stateWordings[state];
  switch (payment.kind) {
    case 'settlement':
      return { eventKind: 'settlement', titleKey: 'customers.selector.repaidDebt' };
    case 'return-cash':
      return { eventKind: 'return-cash', titleKey: 'customers.selector.receivedReturnCash' };
    case 'return-debt-offset':
      return { eventKind: 'return-debt-offset', titleKey: returnTitleKey(payment, books) };
    case 'credit-payout':
      return { eventKind: 'credit-payout', titleKey: 'customers.selector.creditPaidOut' };
    default:
      return { eventKind: 'payment-void', titleKey: 'customers.selector.paymentCancelled' };
  }
}

function returnTitleKey(payment: Payment, books: CustomerBooks): RecordTextKey {
  const { keptCredit, offsetTotal } = splitReturnPayment(payment, books);
  if (keptCredit === 0) return 'customers.selector.returnOffset';
  return offsetTotal > 0 ? 'customers.selector.returnOffsetAndCredit' : 'customers.selector.returnToCredit';
}

function subtitleOf(payment: Payment, state: PaymentState, books: CustomerBooks): string {
  const { t } = books;
  const recorder = recorderOf(payment, books);
  const text = plainSubtitle(payment, state, recorder !== null, books);
  return recorder === null ? text : `${text} · ${t('customers.selector.recordedBy', { name: recorder })}`;
}

function plainSubtitle(
  payment: Payment,
  state: PaymentState,
  isRecorderNamed: boolean,
  books: CustomerBooks,
): string {
  const { t, locale, salesById } = books;
  if (state === 'voided-settlement') return t('customers.selector.voidedPaymentIgnored');
  if (payment.kind === 'return-cash') {
    const sale = salesById.get(payment.saleId ?? '');
    return sale
      ? t('customers.selector.returnOnDate', { date: formatDayKey(sale.dayKey, locale) })
      : paymentMethodLabel(payment, books);
  }
  if (payment.kind === 'credit-payout' && !isRecorderNamed) {
    return state === 'voided-payout'
      ? t('customers.selector.voidedCreditPayoutIgnored')
      : paymentMethodLabel(payment, books);
  }
  return allocationTextOf(payment, state, books);
}
