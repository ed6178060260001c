import { addToSum } from '../../domain/collections';
import { addSafeIntegers, subtractSafeIntegers } from '../../domain/format/integers';
import type { Payment } from '../../domain/records/payments';
import type { Sale } from '../../domain/records/sales';
import { uniqueById } from '../../store/record-lists';
import { customerBalance } from '../ledger/customer-balance';
import { type AccountingRows, type SaleAmount, sumAmounts } from '../ledger/customer-ledger';
import { isLaterReturnCreditAllocation, saleCorrectionCreditSourceId } from '../ledger/reversal-links';
import {
  allowed,
  blocked,
  type PaymentCheck,
  paymentsTouchingSale,
  type SalePaymentRows,
} from './void-payment-rules';

export function checkReturnPaymentHistory(
  rows: SalePaymentRows,
  customerAccountingRows: AccountingRows | undefined,
): PaymentCheck {
  const { sale, payments, paymentAllocations } = rows;
  const ownPayments = payments.filter(({ saleId }) => saleId === sale.id);
  if (ownPayments.some(({ kind }) => kind === 'void-reversal')) return blocked('return-already-has-reversal');
  const [payment, ...others] = ownPayments.filter(
    ({ kind }) => kind === 'return-cash' || kind === 'return-debt-offset',
  );
  if (payment === undefined || others.length > 0) return blocked('return-payment-count-unsupported');
  if (paymentsTouchingSale(rows).length !== 1) return blocked('return-later-accounting-actions');
  if (payment.amount !== sale.total) return blocked('return-payment-amount-mismatch');

  const allocations = paymentAllocations.filter(({ paymentId }) => paymentId === payment.id);
  if (payment.kind === 'return-cash') {
    return allocations.some(({ saleId }) => saleId !== sale.id)
      ? blocked('return-cash-allocation-shared')
      : allowed({ originalPayment: payment });
  }
  if (allocations.some(({ saleId }) => saleId === sale.id)) {
    return blocked('return-debt-allocation-points-to-return');
  }

  // The part that paid no debt became credit, and that credit may have gone elsewhere since.
  const madeWithReturn = allocations.filter((row) => !isLaterReturnCreditAllocation(payment, row));
  const leftCredit =
    sumAmounts(madeWithReturn) < payment.amount || madeWithReturn.length < allocations.length;
  if (leftCredit && customerAccountingRows === undefined) return blocked('payment-history-unavailable');
  const customerRows = leftCredit ? customerAccountingRows : undefined;

  const offsets = liveReturnOffsets(payment, {
    payments: uniqueById([...payments, ...(customerRows?.payments ?? [])]),
    paymentAllocations: customerRows?.paymentAllocations ?? paymentAllocations,
  });
  const offsetTotal = offsets === null ? 0 : sumAmounts(offsets);
  if (offsets === null || offsetTotal > payment.amount) return blocked('return-debt-allocation-mismatch');

  const customerCreditCancelAmount = subtractSafeIntegers(
    payment.amount,
    offsetTotal,
    'Return credit taken back by the void',
  );
  if (customerRows && customerCreditCancelAmount > 0) {
    const isCreditThere = returnVoidCreditCheck({
      sale,
      payment,
      offsets,
      cancelAmount: customerCreditCancelAmount,
      customerRows,
    });
    if (!isCreditThere) return blocked('return-credit-paid-out');
  }
  return allowed({
    originalPayment: payment,
    originalPaymentAllocations: offsets.map(({ saleId, amount }) => ({
      id: `${payment.id}:${saleId}`,
      storeId: null,
      paymentId: payment.id,
      saleId,
      amount,
      createdAt: payment.createdAt,
    })),
    customerCreditCancelAmount,
  });
}

/** The debts that the return still pays, by sale; null when the rows contradict each other. */
export function liveReturnOffsets(
  returnPayment: Payment,
  { payments, paymentAllocations }: Pick<AccountingRows, 'payments' | 'paymentAllocations'>,
): SaleAmount[] | null {
  const offsets = new Map<string, number>();
  for (const { paymentId, saleId, amount } of paymentAllocations) {
    if (paymentId !== returnPayment.id || saleId === returnPayment.saleId) continue;
    addToSum(offsets, saleId, amount, 'Return offset amount');
  }
  for (const release of payments) {
    if (release.saleId === null || saleCorrectionCreditSourceId(release) !== returnPayment.id) continue;
    addToSum(offsets, release.saleId, -release.amount, 'Return offset amount after released credit');
  }
  const amounts = [...offsets].map(([saleId, amount]) => ({ saleId, amount }));
  if (amounts.some(({ amount }) => amount < 0)) return null;
  return amounts.filter(({ amount }) => amount > 0);
}

/** Plays the void on the customer's rows: it must take back exactly the credit that the return had left. */
export function returnVoidCreditCheck({
  sale,
  payment,
  offsets,
  cancelAmount,
  customerRows,
}: {
  sale: Sale;
  payment: Payment;
  offsets: readonly SaleAmount[];
  cancelAmount: number;
  customerRows: AccountingRows;
}): boolean {
  if (sale.customerId === null) return false;
  const id = `return-void-preview-${sale.id}`;
  const latest = Math.max(payment.createdAt, ...customerRows.payments.map(({ createdAt }) => createdAt));
  const createdAt = addSafeIntegers(latest, 1, 'Return void preview time');
  const reversal: Payment = { ...payment, id, kind: 'void-reversal', note: null, createdAt };
  const reversalAllocations = offsets.map(({ saleId, amount }, index) => ({
    id: `${id}-${index}`,
    storeId: null,
    paymentId: id,
    saleId,
    amount,
    createdAt,
  }));

  const before = customerBalance(sale.customerId, customerRows).creditBalance;
  const after = customerBalance(sale.customerId, {
    sales: customerRows.sales,
    payments: [...customerRows.payments, reversal],
    paymentAllocations: [...customerRows.paymentAllocations, ...reversalAllocations],
  }).creditBalance;
  return subtractSafeIntegers(before, after, 'Credit taken back by a return void') === cancelAmount;
}
