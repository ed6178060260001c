// What the opened row of a payment tells, and what can be done about it.
import type { PaymentEffectRow } from '../../../accounting/ledger/customer-ledger';
import {
  reversedSettlementId,
  saleCorrectionCreditSourceId,
} from '../../../accounting/ledger/reversal-links';
import {
  previewSettlementVoid,
  type SettlementVoidBlockingCode,
} from '../../../accounting/payments/settlement-void-rules';
import { compareTexts } from '../../../domain/format/collation';
import { formatDayKey } from '../../../domain/format/dates';
import { sumMoneyAmounts } from '../../../domain/format/money';
import type { Payment } from '../../../domain/records/payments';
import { labelForPaymentKind } from '../../../domain/text/labels';
import { shownNote } from '../../../domain/text/own-notes';
import type { UiLocale } from '../../../domain/text/translate';
import { type CustomerBooks, dateTimeLabel, dayTimeLabel } from './customer-books';
import {
  allocationRowsOf,
  allocationTextOf,
  type PaymentState,
  paymentMethodLabel,
  recorderOf,
  stateOf,
  unallocatedAmount,
} from './payment-states';
import type { RecordTextKey } from './record-texts';
import { storeFact } from './sale-details';
import { saleDayAndAmount, saleShortLabel } from './sale-labels';
import type { PaymentShareReceipt } from './share-receipts';
import { noActions, presentFacts, type TimelineDetailLine, type TimelineDetails } from './timeline-item';

export function paymentTimelineDetails(payment: Payment, books: CustomerBooks): TimelineDetails {
  const { t, money, locale } = books;
  const state = stateOf(payment, books);
  const allocationLabel = allocationTextOf(payment, state, books);
  const isSettlementVoided = state === 'voided-settlement';
  const reversals = isSettlementVoided ? (books.reversalsOfSettlement.get(payment.id) ?? []) : [];
  // A reversal, too, may stand under an earlier day than that on which it was made.
  const voidedAt = [payment, ...reversals]
    .filter(({ kind }) => kind === 'void-reversal')
    .map(({ createdAt }) => createdAt);
  return {
    ...noActions,
    lines: allocationLines(payment, books),
    facts: presentFacts([
      storeFact(payment, books),
      [
        t('customers.selector.operation'),
        isSettlementVoided
          ? t('customers.selector.paymentVoidOperation')
          : labelForPaymentKind(payment.kind, locale),
      ],
      [t('customers.selector.method'), paymentMethodLabel(payment, books)],
      [t('customers.selector.amount'), money(payment.amount)],
      [t('customers.selector.allocation'), allocationLabel],
      [t('customers.selector.recorder'), recorderOf(payment, books)],
      [
        t('customers.selector.voidedAt'),
        voidedAt.length > 0 ? dateTimeLabel(Math.max(...voidedAt), locale) : null,
      ],
    ]),
    note: visiblePaymentNote(payment, locale),
    ...paymentVoidActions(payment, state, books),
    paymentShareReceipt:
      payment.kind === 'settlement' && !isSettlementVoided ? paymentShareReceipt(payment, books) : null,
  };
}

function allocationLines(payment: Payment, books: CustomerBooks): TimelineDetailLine[] {
  const { t, money, salesById, voidedSettlementIds, remainingDebts, locale } = books;
  return allocationRowsOf(payment, books)
    .toSorted((left, right) => compareTexts(right.id, left.id))
    .map(({ id, saleId, amount }) => {
      const sale = salesById.get(saleId);
      // What was taken back has closed nothing.
      const remaining = sale && !voidedSettlementIds.has(payment.id) ? remainingDebts().get(id) : undefined;
      return {
        id,
        primaryLabel: sale
          ? saleShortLabel(sale, books)
          : t('customers.selector.saleOnDate', { date: formatDayKey(saleId, locale) }),
        secondaryLabel: sale ? saleDayAndAmount(sale, books) : null,
        quantityLabel: null,
        amountLabel: money(amount),
        href: null,
        outcome: remaining === undefined ? null : allocationOutcome(remaining, books),
      };
    });
}

function allocationOutcome(remaining: number, { t, money }: CustomerBooks): TimelineDetailLine['outcome'] {
  return remaining === 0
    ? { label: t('customers.timeline.allocation.settled'), tone: 'closed' }
    : { label: t('customers.timeline.allocation.remaining', { amount: money(remaining) }), tone: 'partial' };
}

/** The notes that tie payments together mean nothing to a reader. */
function visiblePaymentNote(payment: Payment, locale: UiLocale): string | null {
  const isLink = reversedSettlementId(payment) !== null || saleCorrectionCreditSourceId(payment) !== null;
  return isLink ? null : shownNote(payment.note, locale);
}

const settlementVoidReasonKeys: Record<SettlementVoidBlockingCode, RecordTextKey> = {
  'wrong-payment-kind': 'customers.selector.voidSettlement.wrongPaymentKind',
  'customer-missing': 'customers.selector.voidSettlement.customerMissing',
  'sale-missing': 'customers.selector.voidSettlement.saleMissing',
  'sale-invalid': 'customers.selector.voidSettlement.saleInvalid',
  'sale-voided': 'customers.selector.voidSettlement.saleVoided',
  'allocation-overflow': 'customers.selector.voidSettlement.allocationOverflow',
  'credit-consumed': 'customers.selector.voidSettlement.creditConsumed',
  'already-voided': 'customers.selector.voidSettlement.alreadyVoided',
};

function paymentVoidActions(
  payment: Payment,
  state: PaymentState,
  { t, payments, paymentAllocations, sales }: CustomerBooks,
): Pick<TimelineDetails, 'voidActionLabel' | 'voidBlockedReason'> {
  const refuse = (key: RecordTextKey) => ({ voidActionLabel: null, voidBlockedReason: t(key) });
  const offer = (key: RecordTextKey) => ({ voidActionLabel: t(key), voidBlockedReason: null });
  if (state === 'voided-payout') return refuse('customers.selector.creditPayoutAlreadyVoided');
  if (state === 'voided-settlement') return refuse('customers.selector.alreadyVoided');
  if (payment.kind === 'credit-payout') return offer('customers.sheet.voidCreditPayout.title');
  if (payment.kind !== 'settlement') return noActions;
  const { blockingCode } = previewSettlementVoid({
    payment,
    allPayments: payments,
    paymentAllocations,
    sales,
  }).eligibility;
  return blockingCode
    ? refuse(settlementVoidReasonKeys[blockingCode])
    : offer('customers.sheet.voidPayment.title');
}

function paymentShareReceipt(payment: Payment, books: CustomerBooks): PaymentShareReceipt {
  const { id: paymentId, dayKey, createdAt, storeId, amount } = payment;
  const { salesById, remainingDebts, stores } = books;
  const rows = allocationRowsOf(payment, books);
  const saleOf = (row: PaymentEffectRow) => salesById.get(row.saleId);
  const inOrderOfSales = rows.toSorted(
    (left, right) =>
      compareTexts(saleOf(left)?.dayKey ?? '', saleOf(right)?.dayKey ?? '') ||
      (saleOf(left)?.finalizedAt ?? 0) - (saleOf(right)?.finalizedAt ?? 0) ||
      compareTexts(left.id, right.id),
  );
  return {
    paymentId,
    dayKey,
    createdAt,
    storeName: stores.find(({ id }) => id === storeId)?.name ?? null,
    amount,
    methodLabel: paymentMethodLabel(payment, books),
    allocations: books.pendingPaymentIds.has(paymentId)
      ? null
      : inOrderOfSales.map((row) => {
          const sale = saleOf(row);
          return {
            id: row.id,
            label: sale ? saleShortLabel(sale, books) : null,
            amount: row.amount,
            remainingAfter: (sale && remainingDebts().get(row.id)) ?? null,
          };
        }),
    creditAmount: unallocatedAmount(payment, sumMoneyAmounts(rows.map((row) => row.amount))),
  };
}

/** What the sheet shows of a payment that is to be taken back. */
export interface PaymentRecordRow extends Pick<Payment, 'id' | 'kind'> {
  amountLabel: string;
  methodLabel: string;
  createdLabel: string;
  allocationLabel: string;
}

export function findPaymentRecord(paymentId: string | null, books: CustomerBooks): PaymentRecordRow | null {
  const payment = books.paymentsById.get(paymentId ?? '');
  if (!payment) return null;
  const { id, kind, amount, dayKey, createdAt } = payment;
  return {
    id,
    kind,
    amountLabel: books.money(amount),
    methodLabel: paymentMethodLabel(payment, books),
    createdLabel: dayTimeLabel(dayKey, createdAt, books.locale),
    allocationLabel: allocationTextOf(payment, stateOf(payment, books), books),
  };
}
