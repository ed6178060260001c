import { compareTexts } from '../../domain/format/collation';
import { addSafeIntegers, subtractSafeIntegers } from '../../domain/format/integers';
import { generateUuid } from '../../domain/records/ids';
import { creditReversalNote, settlementVoidNote } from '../../domain/records/payment-links';
import {
  type Payment,
  type PaymentAllocation,
  paymentAllocationSchema,
  paymentSchema,
} from '../../domain/records/payments';
import type { Sale } from '../../domain/records/sales';
import { uniqueById } from '../../store/record-lists';
import { computeCustomerCreditBalances } from '../ledger/customer-credit';
import { sumAmounts } from '../ledger/customer-ledger';
import { reversedSettlementId, saleCorrectionCreditSourceId } from '../ledger/reversal-links';
import { settlementVoidReversalAmounts } from '../ledger/voided-payments';

export const settlementVoidBlockingReasons = {
  'wrong-payment-kind': 'Аннулировать можно только погашение долга.',
  'customer-missing': 'У этого платежа нет привязки к клиенту.',
  'sale-missing':
    'Нельзя аннулировать погашение: связанная продажа недоступна или относится к другому клиенту.',
  'sale-voided': 'Нельзя аннулировать погашение — одна из связанных продаж уже аннулирована.',
  'sale-invalid': 'Нельзя аннулировать погашение: связанная запись не является активной продажей с долгом.',
  'allocation-overflow': 'Нельзя аннулировать это погашение: распределения превышают сумму оплаты.',
  'credit-consumed':
    'Нельзя аннулировать это погашение: кредитная часть уже использована или отменена более поздней операцией.',
  'already-voided': 'Это погашение уже аннулировано отдельной записью отмены.',
} as const;

export type SettlementVoidBlockingCode = keyof typeof settlementVoidBlockingReasons;

export interface SettlementVoidRows {
  payment: Payment;
  /** Every allocation known for the customer. */
  paymentAllocations: readonly PaymentAllocation[];
  allPayments: readonly Payment[];
  /** The customer's sales, and those that the settlement paid. */
  sales: readonly Sale[];
}

export interface SettlementVoidPreview {
  paymentId: string;
  amount: number;
  customerId: string;
  eligibility: {
    canVoid: boolean;
    blockingCode: SettlementVoidBlockingCode | null;
    blockingReason: string | null;
  };
  allocationIds: string[];
}

export interface SettlementVoidRecords {
  reversalPayments: Payment[];
  reversalPaymentAllocations: PaymentAllocation[];
}

export function previewSettlementVoid(
  rows: Omit<SettlementVoidRows, 'payment'> & { payment: Payment | null | undefined },
): SettlementVoidPreview {
  const { payment } = rows;
  if (!payment) throw new Error('Платеж не найден.');
  const isCustomerSettlement = payment.kind === 'settlement' && payment.customerId !== null;
  const blockingCode = settlementVoidBlock({ ...rows, payment });
  return {
    paymentId: payment.id,
    amount: payment.amount,
    customerId: payment.customerId ?? '',
    eligibility: {
      canVoid: blockingCode === null,
      blockingCode,
      blockingReason: blockingCode && settlementVoidBlockingReasons[blockingCode],
    },
    allocationIds: isCustomerSettlement
      ? allocationsOfPayment(rows.paymentAllocations, payment).map(({ id }) => id)
      : [],
  };
}

function settlementVoidBlock(rows: SettlementVoidRows): SettlementVoidBlockingCode | null {
  const { payment, allPayments, paymentAllocations, sales } = rows;
  if (payment.kind !== 'settlement') return 'wrong-payment-kind';
  if (payment.customerId === null) return 'customer-missing';
  const saleBlock = checkSettlementAllocatedSales(rows);
  if (saleBlock) return saleBlock;

  const credit = settlementCreditToReverse(rows);
  if (credit < 0) return 'allocation-overflow';
  if (credit > 0) {
    const credits = computeCustomerCreditBalances({ sales, payments: allPayments, paymentAllocations });
    const available = credits.find(({ paymentId }) => paymentId === payment.id)?.availableAmount ?? 0;
    if (available !== credit) return 'credit-consumed';
  }
  const isVoided = allPayments.some(
    (row) => row.createdAt > payment.createdAt && reversedSettlementId(row) === payment.id,
  );
  return isVoided ? 'already-voided' : null;
}

/** Reopens what the settlement had paid sale by sale, and takes back the credit that it left. */
export function buildSettlementVoidRecords({
  now,
  ...rows
}: SettlementVoidRows & { now: number }): SettlementVoidRecords {
  const { payment, allPayments, sales } = rows;
  const startAt = Math.max(now, addSafeIntegers(payment.createdAt, 1, 'Settlement reversal timestamp'));
  const allocations = allocationsOfPayment(rows.paymentAllocations, payment).sort(
    (a, b) => a.createdAt - b.createdAt || compareTexts(a.id, b.id),
  );
  const credit = settlementCreditToReverse(rows);
  if (credit < 0) throw new Error('Распределения погашения превышают сумму оплаты.');
  const saleBlock = checkSettlementAllocatedSales({ ...rows, paymentAllocations: allocations });
  if (saleBlock) throw new Error(settlementVoidBlockingReasons[saleBlock]);

  const storeBySale = new Map(sales.map(({ id, storeId }) => [id, storeId]));
  const { customerId, dayKey, method } = payment;
  const common = { customerId, dayKey, method, kind: 'void-reversal' as const };
  const reversals = settlementVoidReversalAmounts({
    settlementPaymentId: payment.id,
    allocations,
    payments: allPayments,
  }).map(({ allocation: { saleId }, amount }, index) => {
    const paymentId = generateUuid();
    const place = { storeId: storeBySale.get(saleId) ?? null, saleId, amount, createdAt: startAt + index };
    return {
      payment: paymentSchema.parse({
        ...common,
        ...place,
        id: paymentId,
        note: settlementVoidNote(payment.id),
      }),
      allocation: paymentAllocationSchema.parse({ ...place, id: generateUuid(), paymentId }),
    };
  });
  const creditReversal =
    credit > 0
      ? [
          paymentSchema.parse({
            ...common,
            id: generateUuid(),
            storeId: payment.storeId ?? null,
            saleId: null,
            amount: credit,
            note: creditReversalNote(payment.id),
            createdAt: startAt + reversals.length,
          }),
        ]
      : [];
  return {
    reversalPayments: [...reversals.map((reversal) => reversal.payment), ...creditReversal],
    reversalPaymentAllocations: reversals.map(({ allocation }) => allocation),
  };
}

function allocationsOfPayment(
  paymentAllocations: readonly PaymentAllocation[],
  payment: Payment,
): PaymentAllocation[] {
  return paymentAllocations.filter(({ paymentId }) => paymentId === payment.id);
}

function checkSettlementAllocatedSales({
  payment,
  paymentAllocations,
  sales,
}: Pick<SettlementVoidRows, 'payment' | 'paymentAllocations' | 'sales'>) {
  const salesById = new Map(sales.map((sale) => [sale.id, sale]));
  for (const { saleId } of allocationsOfPayment(paymentAllocations, payment)) {
    const sale = salesById.get(saleId);
    if (sale === undefined || sale.customerId !== payment.customerId) return 'sale-missing';
    if (sale.status === 'voided') return 'sale-voided';
    if (sale.status !== 'finalized' || sale.saleType === 'return') return 'sale-invalid';
  }
  return null;
}

/** What the customer holds of this settlement: never spent on a sale, or given back when one was corrected. */
function settlementCreditToReverse({
  payment,
  paymentAllocations,
  allPayments,
}: Pick<SettlementVoidRows, 'payment' | 'paymentAllocations' | 'allPayments'>): number {
  const released = uniqueById(allPayments).filter((row) => saleCorrectionCreditSourceId(row) === payment.id);
  const unallocated = subtractSafeIntegers(
    payment.amount,
    sumAmounts(allocationsOfPayment(paymentAllocations, payment)),
    'Unallocated settlement credit',
  );
  return addSafeIntegers(unallocated, sumAmounts(released), 'Void settlement credit reversal amount');
}
