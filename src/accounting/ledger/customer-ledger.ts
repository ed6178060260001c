import { addToSum } from '../../domain/collections';
import { compareTexts } from '../../domain/format/collation';
import { subtractSafeIntegers } from '../../domain/format/integers';
import { sumMoneyAmounts } from '../../domain/format/money';
import type { Payment, PaymentAllocation, PaymentKind, PaymentMethod } from '../../domain/records/payments';
import type { Sale } from '../../domain/records/sales';
import { uniqueById } from '../../store/record-lists';

/** What the ledger reads; balances are never stored, they follow from these rows each time. */
export interface AccountingRows {
  sales: readonly Sale[];
  payments: readonly Payment[];
  paymentAllocations: readonly PaymentAllocation[];
}

/** What one payment does to one sale. */
export interface PaymentEffectRow {
  id: string;
  paymentId: string;
  saleId: string;
  amount: number;
  effectAmount: number;
  paymentKind: PaymentKind;
  createdAt: number;
}

export interface SaleBalance
  extends Pick<Sale, 'storeId' | 'customerId' | 'dayKey' | 'finalizedAt' | 'total' | 'note' | 'status'> {
  saleId: string;
  paidAmount: number;
  outstandingAmount: number;
}

export interface SaleAmount {
  saleId: string;
  amount: number;
}

export const sumAmounts = (rows: readonly { amount: number }[]) =>
  sumMoneyAmounts(rows.map(({ amount }) => amount));

const takesFromSale: ReadonlySet<PaymentKind> = new Set(['return-cash', 'void-reversal']);
const collectsNothing: ReadonlySet<PaymentKind> = new Set(['return-debt-offset', 'void-reversal']);
const givesMoneyOut: ReadonlySet<PaymentKind> = new Set(['return-cash', 'credit-payout']);

export function isFinalizedNonReturnSale(sale: Pick<Sale, 'status' | 'saleType'>): boolean {
  return sale.status === 'finalized' && sale.saleType !== 'return';
}

function paymentEffectAmount(kind: PaymentKind, amount: number): number {
  return takesFromSale.has(kind) ? subtractSafeIntegers(0, amount, 'Payment effect amount') : amount;
}

/** What the payment does to the money in the till. */
export function collectedPaymentEffect({ kind, amount }: Pick<Payment, 'kind' | 'amount'>): number {
  if (collectsNothing.has(kind)) return 0;
  return givesMoneyOut.has(kind)
    ? subtractSafeIntegers(0, amount, 'Collected payment effect amount')
    : amount;
}

export function paymentEffectRows({
  payments,
  paymentAllocations,
}: Pick<AccountingRows, 'payments' | 'paymentAllocations'>): PaymentEffectRow[] {
  const paymentsById = new Map(payments.map((payment) => [payment.id, payment]));
  const allocatedPaymentIds = new Set(paymentAllocations.map(({ paymentId }) => paymentId));
  // A reversal's allocation says nothing about how the sale was paid.
  const settledSaleIds = new Set(
    paymentAllocations
      .filter(({ paymentId }) => paymentsById.get(paymentId)?.kind !== 'void-reversal')
      .map(({ saleId }) => saleId),
  );

  const rows: PaymentEffectRow[] = [];
  for (const { id, paymentId, saleId, amount, createdAt } of paymentAllocations) {
    const paymentKind = paymentsById.get(paymentId)?.kind;
    if (paymentKind === undefined) continue;
    const effectAmount = paymentEffectAmount(paymentKind, amount);
    rows.push({ id, paymentId, saleId, amount, effectAmount, paymentKind, createdAt });
  }
  // Payments from before allocations existed pay the sale that they name.
  for (const { id: paymentId, saleId, kind: paymentKind, amount, createdAt } of payments) {
    if (saleId === null || allocatedPaymentIds.has(paymentId)) continue;
    if (paymentKind === 'sale-time' && settledSaleIds.has(saleId)) continue;
    const effectAmount = paymentEffectAmount(paymentKind, amount);
    rows.push({ id: `legacy-${paymentId}`, paymentId, saleId, amount, effectAmount, paymentKind, createdAt });
  }
  return rows.sort((a, b) => a.createdAt - b.createdAt || compareTexts(a.id, b.id));
}

export function computeSaleBalances({ sales, payments, paymentAllocations }: AccountingRows): SaleBalance[] {
  const paidBySale = new Map<string, number>();
  for (const row of paymentEffectRows({ payments, paymentAllocations })) {
    addToSum(paidBySale, row.saleId, row.effectAmount, 'Allocated sale payment amount');
  }
  return sales.map((sale) => {
    const carriesDebt = isFinalizedNonReturnSale(sale);
    const paidAmount = carriesDebt ? Math.min(Math.max(paidBySale.get(sale.id) ?? 0, 0), sale.total) : 0;
    const outstandingAmount = carriesDebt
      ? Math.max(0, subtractSafeIntegers(sale.total, paidAmount, 'Outstanding sale amount'))
      : 0;
    const { id: saleId, storeId, customerId, dayKey, finalizedAt, total, note, status } = sale;
    return {
      saleId,
      storeId: storeId ?? null,
      customerId,
      dayKey,
      finalizedAt,
      total,
      paidAmount,
      outstandingAmount,
      note,
      status,
    };
  });
}

export function listOpenSales(rows: AccountingRows): SaleBalance[] {
  return openAmong(computeSaleBalances(rows));
}

export function openAmong(balances: readonly SaleBalance[]): SaleBalance[] {
  return balances
    .filter(({ status, outstandingAmount }) => status === 'finalized' && outstandingAmount > 0)
    .sort(compareBusinessDate);
}

export function totalOutstanding(balances: readonly Pick<SaleBalance, 'outstandingAmount'>[]): number {
  return sumMoneyAmounts(balances.map(({ outstandingAmount }) => outstandingAmount));
}

type OpenSale = Pick<SaleBalance, 'saleId' | 'dayKey' | 'finalizedAt' | 'outstandingAmount'>;

function compareBusinessDate(a: OpenSale, b: OpenSale): number {
  return compareTexts(a.dayKey, b.dayKey) || compareEntryTime(a, b);
}

function compareEntryTime(a: OpenSale, b: OpenSale): number {
  return a.finalizedAt - b.finalizedAt || compareTexts(a.saleId, b.saleId);
}

/** Spreads money over what the customer owes; what exceeds the whole debt is left to become credit. */
export function allocateToOpenSales({
  paymentAmount,
  openSales,
  order = 'business-date',
}: {
  paymentAmount: number;
  openSales: readonly OpenSale[];
  order?: 'business-date' | 'entry-time';
}): SaleAmount[] {
  assertWholeAmount(paymentAmount, 'Сумма оплаты должна быть целым числом и не меньше нуля.');
  const inOrder = openSales
    .filter(({ outstandingAmount }) => outstandingAmount > 0)
    .sort(order === 'entry-time' ? compareEntryTime : compareBusinessDate);
  const allocated: SaleAmount[] = [];
  let remaining = paymentAmount;
  for (const { saleId, outstandingAmount } of inOrder) {
    if (remaining === 0) break;
    const amount = Math.min(remaining, outstandingAmount);
    allocated.push({ saleId, amount });
    remaining = subtractSafeIntegers(remaining, amount, 'Remaining settlement amount');
  }
  return allocated;
}

export interface SettlementCheck {
  paymentAmount: number;
  paymentMethod: PaymentMethod;
  remainingOutstanding: number;
  createdCreditAmount: number;
}

export function checkSettlementAmount({
  paymentAmount,
  totalOutstanding: outstanding,
  paymentMethod,
}: {
  paymentAmount: number;
  totalOutstanding: number;
  paymentMethod: PaymentMethod | null;
}): SettlementCheck {
  assertWholeAmount(paymentAmount, 'Сумма оплаты должна быть целым числом и не меньше нуля.');
  assertWholeAmount(outstanding, 'Долг должен быть целым числом и не меньше нуля.');
  if (paymentAmount === 0) throw new Error('Сумма оплаты должна быть больше нуля.');
  if (!paymentMethod) throw new Error('Выберите способ оплаты.');
  return {
    paymentAmount,
    paymentMethod,
    remainingOutstanding: Math.max(0, outstanding - paymentAmount),
    createdCreditAmount: Math.max(0, paymentAmount - outstanding),
  };
}

export function assertWholeAmount(amount: number, message: string): void {
  if (!Number.isSafeInteger(amount) || amount < 0) throw new Error(message);
}

const returnPaymentPriority: Partial<Record<PaymentKind, number>> = {
  'return-cash': 2,
  'return-debt-offset': 2,
  'void-reversal': 1,
};
const salePaymentPriority: Partial<Record<PaymentKind, number>> = { 'sale-time': 2, 'void-reversal': 1 };

/** The one payment that stands for a sale in its history row. */
export function primaryPaymentBySale({
  sales,
  payments,
}: Pick<AccountingRows, 'sales' | 'payments'>): Map<string, Payment> {
  const priorities = new Map(
    sales.map(({ id, saleType }) => [
      id,
      saleType === 'return' ? returnPaymentPriority : salePaymentPriority,
    ]),
  );
  const primary = new Map<string, Payment>();
  for (const payment of uniqueById(payments)) {
    const priority = priorities.get(payment.saleId ?? '');
    if (payment.saleId === null || priority === undefined) continue;
    const current = primary.get(payment.saleId);
    const rank = (row: Payment) => priority[row.kind] ?? 0;
    const comesFirst =
      current === undefined ||
      (rank(current) - rank(payment) ||
        payment.createdAt - current.createdAt ||
        compareTexts(payment.id, current.id)) < 0;
    if (comesFirst) primary.set(payment.saleId, payment);
  }
  return primary;
}
