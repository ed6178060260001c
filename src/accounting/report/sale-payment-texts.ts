// How a sale was paid and what is still owed on it.
import type { Payment, PaymentKind } from '../../domain/records/payments';
import type { Sale, SaleType } from '../../domain/records/sales';
import type { UiLocale } from '../../domain/text/translate';
import { translateSaleRecordText } from '../ledger/sale-record-texts';
import { type ReportTextOptions, reportMoneyLabel, reportPaymentMethodLabel } from './report-labels';

const initialPaymentKinds: ReadonlySet<PaymentKind> = new Set([
  'sale-time',
  'return-cash',
  'return-debt-offset',
]);

/** Made with the sale or return itself. What undoes a payment names its sale too, but says nothing to a reader. */
export const isInitialPayment = ({ kind }: Payment) => initialPaymentKinds.has(kind);

/** Of the initial payment that stands for the sale. */
export function describeSalePayment(payment: Payment | undefined, options: ReportTextOptions): string {
  const { locale } = options;
  if (payment === undefined) {
    return translateSaleRecordText(locale, 'sales.history.payment.unrecorded');
  }
  const amount = reportMoneyLabel(payment.amount, options);
  if (payment.kind === 'return-debt-offset') {
    return translateSaleRecordText(locale, 'sales.history.payment.debtOffset', { amount });
  }
  const method = reportPaymentMethodLabel(payment.method, options);
  return translateSaleRecordText(locale, 'sales.history.payment.methodAmount', { method, amount });
}

/** The caption in front of `describeSalePayment`. */
export function salePaymentContextLabel(
  saleType: SaleType,
  payment: Payment | undefined,
  locale: UiLocale,
): string {
  if (saleType !== 'return') return translateSaleRecordText(locale, 'sales.history.payment.context.sale');
  return payment?.kind === 'return-debt-offset'
    ? translateSaleRecordText(locale, 'sales.history.payment.context.returnDebtOffset')
    : translateSaleRecordText(locale, 'sales.history.payment.context.returnCash');
}

export interface SaleDebtState {
  sale: Pick<Sale, 'status' | 'saleType'>;
  initialPayment: Payment | undefined;
  outstandingAmount: number;
}

export function hasOutstandingDebt({ sale, outstandingAmount }: SaleDebtState): boolean {
  return sale.status === 'finalized' && sale.saleType !== 'return' && outstandingAmount > 0;
}

export function debtLabel(state: SaleDebtState, options: ReportTextOptions): string {
  const { locale } = options;
  const { sale, initialPayment, outstandingAmount } = state;
  if (sale.status === 'voided') return translateSaleRecordText(locale, 'sales.history.debt.voided');
  if (sale.saleType === 'return') {
    return translateSaleRecordText(locale, returnSettlementKey(initialPayment));
  }
  return outstandingAmount > 0
    ? translateSaleRecordText(locale, 'sales.history.debt.outstanding', {
        amount: reportMoneyLabel(outstandingAmount, options),
      })
    : translateSaleRecordText(locale, 'sales.history.debt.paid');
}

function returnSettlementKey(payment: Payment | undefined) {
  if (payment === undefined) return 'sales.history.debt.return';
  return payment.kind === 'return-debt-offset'
    ? 'sales.history.debt.returnDebtOffset'
    : 'sales.history.debt.returnCash';
}
