import { addToSum } from '../../domain/collections';
import type { Payment } from '../../domain/records/payments';
import { uniqueById } from '../../store/record-lists';
import { isCreditSourceKind } from '../ledger/customer-credit';
import { paymentEffectRows, sumAmounts } from '../ledger/customer-ledger';
import {
  isLaterReturnCreditAllocation,
  returnVoidTargetSaleId,
  saleCorrectionCreditSourceId,
  settlementVoidTargetId,
} from '../ledger/reversal-links';
import {
  allowed,
  blocked,
  type CreditRelease,
  type PaymentCheck,
  type SalePaymentRows,
  toCreditReleases,
} from './void-payment-rules';

const unsupported = blocked('debt-entry-payment-history-unsupported');

/** What was paid on a debt entry goes back to the customer as credit, payment by payment. */
export function debtEntryCreditReleases(rows: SalePaymentRows): PaymentCheck {
  const { sale, paymentAllocations } = rows;
  const payments = uniqueById(rows.payments);
  const paymentsById = new Map(payments.map((payment) => [payment.id, payment]));
  const allocationsById = new Map(paymentAllocations.map((allocation) => [allocation.id, allocation]));
  const isUnknown = (paymentId: string) => !paymentsById.has(paymentId);
  if (paymentAllocations.some(({ saleId, paymentId }) => saleId === sale.id && isUnknown(paymentId))) {
    return unsupported;
  }

  const effects = paymentEffectRows({ payments, paymentAllocations }).flatMap((row) => {
    const payment = paymentsById.get(row.paymentId);
    if (row.saleId !== sale.id || payment === undefined) return [];
    const allocation = allocationsById.get(row.id);
    const spendsReturnCredit = allocation !== undefined && isLaterReturnCreditAllocation(payment, allocation);
    return [
      { ...row, payment, spendsReturnCredit, undoneReturnId: returnVoidTargetSaleId(payment, sale.id) },
    ];
  });

  const offsetByReturn = new Map<string, number>();
  for (const { payment, amount, spendsReturnCredit, undoneReturnId } of effects) {
    const label = 'Debt entry return offset';
    if (payment.kind === 'return-debt-offset' && payment.saleId !== null && !spendsReturnCredit) {
      addToSum(offsetByReturn, payment.saleId, amount, label);
    } else if (undoneReturnId !== null) {
      addToSum(offsetByReturn, undoneReturnId, -amount, label);
    }
  }
  if ([...offsetByReturn.values()].some((amount) => amount < 0)) return unsupported;

  const paidBySource = new Map<string, number>();
  for (const { payment, amount, spendsReturnCredit, undoneReturnId } of effects) {
    if (payment.kind === 'settlement' || payment.kind === 'sale-time' || spendsReturnCredit) {
      addToSum(paidBySource, payment.id, amount, 'Debt entry paid amount');
    } else if (payment.kind === 'void-reversal') {
      const sourceId = settlementVoidTargetId(payment) ?? saleCorrectionCreditSourceId(payment);
      if (sourceId !== null) addToSum(paidBySource, sourceId, -amount, 'Reversed debt entry payment');
      else if (undoneReturnId === null) return unsupported;
    } else if (payment.kind === 'return-debt-offset') {
      const isReturnVoided = offsetByReturn.get(payment.saleId ?? '') === 0;
      if (!isReturnVoided) return blocked('debt-entry-return-offset');
    } else {
      return unsupported;
    }
  }

  const amounts = new Map<Payment, number>();
  for (const [sourceId, amount] of paidBySource) {
    if (amount === 0) continue;
    const source = paymentsById.get(sourceId);
    if (amount < 0 || source === undefined || !isCreditSourceKind(source.kind)) return unsupported;
    amounts.set(source, amount);
  }
  const debtCreditReleases: CreditRelease[] = toCreditReleases(
    amounts,
    effects,
    'Debt entry credit release time',
  );
  return sumAmounts(debtCreditReleases) > sale.total ? unsupported : allowed({ debtCreditReleases });
}
