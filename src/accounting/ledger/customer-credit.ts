import { addToSum, groupBy } from '../../domain/collections';
import { compareTexts } from '../../domain/format/collation';
import { addSafeIntegers, subtractSafeIntegers } from '../../domain/format/integers';
import { sumMoneyAmounts } from '../../domain/format/money';
import type { Payment, PaymentKind, PaymentMethod } from '../../domain/records/payments';
import type { CustomerDebtProjection } from '../../domain/records/projections';
import { uniqueById } from '../../store/record-lists';
import { type AccountingRows, assertWholeAmount, paymentEffectRows } from './customer-ledger';
import {
  creditPayoutVoidTargetId,
  creditReversalTargetId,
  saleCorrectionCreditSourceId,
} from './reversal-links';
import { findVoidedCreditPayoutIds } from './voided-payments';

/** The credit that one payment still holds; credit is money of the customer that no sale has used up. */
export interface CustomerCreditBalance extends Pick<Payment, 'saleId' | 'dayKey' | 'createdAt' | 'note'> {
  paymentId: string;
  customerId: string;
  availableAmount: number;
  paymentKind: PaymentKind;
  paymentMethod: PaymentMethod;
}

/** A payment that takes credit away: a payout, or the reversal of a voided settlement's own credit. */
export interface CreditConsumer {
  paymentId: string;
  reversedPaymentId: string | null;
  customerId: string;
  amount: number;
  createdAt: number;
}

export interface PaymentAmount {
  paymentId: string;
  amount: number;
}

const creditSourceKinds: ReadonlySet<PaymentKind> = new Set([
  'sale-time',
  'settlement',
  'return-debt-offset',
]);

/** What such a payment leaves unspent belongs to the customer. */
export const isCreditSourceKind = (kind: PaymentKind) => creditSourceKinds.has(kind);

/** What payments leave with the customers, and what others take of it. */
export interface CreditEntries {
  credits: CustomerCreditBalance[];
  consumers: CreditConsumer[];
}

export function computeCustomerCreditBalances(rows: AccountingRows): CustomerCreditBalance[] {
  return settleCredits(listCreditEntries(rows));
}

/** Each payment's own part, before the one is set against the other. */
export function listCreditEntries(rows: AccountingRows): CreditEntries {
  const payments = uniqueById(rows.payments);
  const customerBySale = new Map(rows.sales.map(({ id, customerId }) => [id, customerId]));
  const allocated = allocatedEffectByPayment(rows);
  const cancelledByReturnVoid = returnVoidCreditCancels({ ...rows, payments });
  const released = releasedCorrectionCredit(payments);
  const voidedPayoutIds = findVoidedCreditPayoutIds(payments);

  const credits: CustomerCreditBalance[] = [];
  const consumers: CreditConsumer[] = [];
  for (const payment of payments) {
    const { id: paymentId, saleId, kind, amount, createdAt } = payment;
    const customerId = payment.customerId ?? customerBySale.get(saleId ?? '') ?? null;
    if (customerId === null) continue;
    if (creditPayoutVoidTargetId(payment) !== null || voidedPayoutIds.has(paymentId)) continue;

    const takesCredit = kind === 'credit-payout' || (kind === 'void-reversal' && saleId === null);
    if (takesCredit) {
      const reversedPaymentId = creditReversalTargetId(payment);
      if (amount > 0) consumers.push({ paymentId, reversedPaymentId, customerId, amount, createdAt });
      continue;
    }
    if (!isCreditSourceKind(kind)) continue;

    const unspent = subtractSafeIntegers(amount, allocated.get(paymentId) ?? 0, 'Available customer credit');
    const availableAmount = subtractSafeIntegers(
      addSafeIntegers(unspent, released.get(paymentId) ?? 0, 'Available customer credit'),
      cancelledByReturnVoid.get(paymentId) ?? 0,
      'Available customer credit after a voided return',
    );
    if (availableAmount <= 0) continue;
    const { dayKey, note, method: paymentMethod } = payment;
    credits.push({
      paymentId,
      customerId,
      saleId,
      dayKey,
      createdAt,
      availableAmount,
      paymentKind: kind,
      paymentMethod,
      note,
    });
  }
  return { credits, consumers };
}

/** What is left of each credit when the consumers have taken theirs. */
export function settleCredits({ credits, consumers }: CreditEntries): CustomerCreditBalance[] {
  const left = credits.map((credit) => ({ ...credit })).sort(compareOldestFirst);
  const creditsByCustomer = groupBy(left, ({ customerId }) => customerId);
  for (const consumer of consumers.toSorted(compareOldestFirst)) {
    consumeCredit(consumer, creditsByCustomer.get(consumer.customerId) ?? []);
  }
  return left.filter(({ availableAmount }) => availableAmount > 0);
}

type Dated = { createdAt: number; paymentId: string };
const compareOldestFirst = (a: Dated, b: Dated) =>
  a.createdAt - b.createdAt || compareTexts(a.paymentId, b.paymentId);

function allocatedEffectByPayment(rows: AccountingRows): Map<string, number> {
  const paymentsById = new Map(rows.payments.map((payment) => [payment.id, payment]));
  const saleTotals = new Map(rows.sales.map(({ id, total }) => [id, total]));
  const allocated = new Map<string, number>();
  for (const row of paymentEffectRows(rows)) {
    const isOwnReturn =
      row.paymentKind === 'return-debt-offset' && paymentsById.get(row.paymentId)?.saleId === row.saleId;
    if (isOwnReturn) continue;
    // A payment without allocations uses up no more than its sale cost: the rest is the customer's.
    const isLegacySalePayment = row.paymentKind === 'sale-time' && row.id === `legacy-${row.paymentId}`;
    const limit = isLegacySalePayment ? (saleTotals.get(row.saleId) ?? row.effectAmount) : row.effectAmount;
    addToSum(allocated, row.paymentId, Math.min(row.effectAmount, limit), 'Allocated payment amount');
  }
  return allocated;
}

/** What voided returns took back of the credit that they had left with the customer. */
function returnVoidCreditCancels({ payments, paymentAllocations }: AccountingRows): Map<string, number> {
  const cancels = new Map<string, number>();
  const returnPayments = new Map(
    payments
      .filter(({ kind, saleId }) => kind === 'return-debt-offset' && saleId !== null)
      .map((row) => [row.saleId, row]),
  );
  if (returnPayments.size === 0) return cancels;

  const allocated = new Map<string, number>();
  for (const { paymentId, amount } of paymentAllocations) {
    addToSum(allocated, paymentId, amount, 'Return void allocation amount');
  }
  for (const reversal of payments) {
    if (reversal.kind !== 'void-reversal' || reversal.saleId === null) continue;
    const returnPayment = returnPayments.get(reversal.saleId);
    if (returnPayment === undefined || returnPayment.createdAt >= reversal.createdAt) continue;
    const label = 'Return void credit cancel amount';
    const cancelled = subtractSafeIntegers(reversal.amount, allocated.get(reversal.id) ?? 0, label);
    addToSum(cancels, returnPayment.id, Math.max(0, cancelled), label);
  }
  return cancels;
}

function releasedCorrectionCredit(payments: readonly Payment[]): Map<string, number> {
  const released = new Map<string, number>();
  for (const payment of payments) {
    const sourceId = saleCorrectionCreditSourceId(payment);
    if (sourceId !== null) addToSum(released, sourceId, payment.amount, 'Sale correction credit amount');
  }
  return released;
}

/** Only credit from before the consumer can be used; what no earlier credit covers is dropped. */
function consumeCredit(consumer: CreditConsumer, credits: readonly CustomerCreditBalance[]): void {
  let remaining = consumer.amount;
  for (const credit of credits) {
    if (remaining === 0 || credit.createdAt >= consumer.createdAt) return;
    if (consumer.reversedPaymentId !== null && consumer.reversedPaymentId !== credit.paymentId) continue;
    const taken = Math.min(credit.availableAmount, remaining);
    credit.availableAmount = subtractSafeIntegers(credit.availableAmount, taken, 'Available customer credit');
    remaining = subtractSafeIntegers(remaining, taken, 'Remaining credit reversal amount');
  }
}

export function totalAvailableCredit(
  credits: readonly Pick<CustomerCreditBalance, 'availableAmount'>[],
): number {
  return sumMoneyAmounts(credits.map(({ availableAmount }) => availableAmount));
}

/** Credit pays old debt before it pays a new sale. */
export function creditUsableForSale({
  creditBalance,
  outstandingBalance,
}: Pick<CustomerDebtProjection, 'creditBalance' | 'outstandingBalance'>): number {
  const label = 'Customer credit available for a sale';
  return Math.max(0, subtractSafeIntegers(creditBalance, Math.max(outstandingBalance, 0), label));
}

/** Spends the oldest credit first; a list that covers less than asked means that there is not enough. */
export function allocateCustomerCredit({
  amountToApply,
  creditBalances,
}: {
  amountToApply: number;
  creditBalances: readonly (Dated & { availableAmount: number })[];
}): PaymentAmount[] {
  assertWholeAmount(amountToApply, 'Сумма зачета кредита должна быть целым числом и не меньше нуля.');
  const spent: PaymentAmount[] = [];
  let remaining = amountToApply;
  for (const { paymentId, availableAmount } of creditBalances.toSorted(compareOldestFirst)) {
    if (remaining === 0) break;
    if (availableAmount <= 0) continue;
    const amount = Math.min(availableAmount, remaining);
    spent.push({ paymentId, amount });
    remaining = subtractSafeIntegers(remaining, amount, 'Remaining credit allocation amount');
  }
  return spent;
}
