// How a sale was paid and what is still owed on it.
import { subtractSafeIntegers } from '../../domain/format/integers';
import { sumMoneyAmounts } from '../../domain/format/money';
import type { Payment, PaymentAllocation, PaymentKind } from '../../domain/records/payments';
import type { Sale, SaleType } from '../../domain/records/sales';
import type { UiLocale } from '../../domain/text/translate';
import { isLaterReturnCreditAllocation } from '../ledger/reversal-links';
import { translateSaleRecordText } from '../ledger/sale-record-texts';
import { type ReportTextOptions, reportMoneyLabel, reportPaymentMethodLabel } from './report-labels';

const initialPaymentKinds: ReadonlySet<PaymentKind> = new Set([
  'sale-time',
  'return-cash',
  'return-debt-offset',
]);

/** Made with the sale or return itself. What undoes a payment names its sale too, but says nothing to a reader. */
export const isInitialPayment = ({ kind }: Payment) => initialPaymentKinds.has(kind);

/** What a return left with the shop as the customer's advance, because he owed less than that. */
export function creditKeptFromReturn(
  payment: Payment,
  allocations: readonly PaymentAllocation[] = [],
): number {
  if (payment.kind !== 'return-debt-offset') return 0;
  const offsets = allocations.filter(
    (row) => row.saleId !== payment.saleId && !isLaterReturnCreditAllocation(payment, row),
  );
  const offset = sumMoneyAmounts(offsets.map(({ amount }) => amount));
  return Math.max(0, subtractSafeIntegers(payment.amount, offset, 'Return kept credit'));
}

/** Of the initial payment that stands for the sale. */
export function describeSalePayment(
  payment: Payment | undefined,
  options: ReportTextOptions,
  keptCredit = 0,
): string {
  const { locale } = options;
  if (payment === undefined) {
    return translateSaleRecordText(locale, 'sales.history.payment.unrecorded');
  }
  const amount = reportMoneyLabel(payment.amount, options);
  if (payment.kind === 'return-debt-offset') {
    const credit = translateSaleRecordText(locale, 'sales.history.payment.credit', {
      amount: reportMoneyLabel(keptCredit, options),
    });
    if (keptCredit === payment.amount) return credit;
    const offset = translateSaleRecordText(locale, 'sales.history.payment.debtOffset', {
      amount: reportMoneyLabel(payment.amount - keptCredit, options),
    });
    return keptCredit === 0 ? offset : `${offset} • ${credit}`;
  }
  const method = reportPaymentMethodLabel(payment.method, options);
  return translateSaleRecordText(locale, 'sales.history.payment.methodAmount', { method, amount });
}

/** The caption in front of `describeSalePayment`. */
export function salePaymentContextLabel(
  saleType: SaleType,
  payment: Payment | undefined,
  locale: UiLocale,
  keptCredit = 0,
): string {
  if (saleType !== 'return') return translateSaleRecordText(locale, 'sales.history.payment.context.sale');
  if (keptCredit > 0) return translateSaleRecordText(locale, 'sales.history.debt.return');
  return payment?.kind === 'return-debt-offset'
    ? translateSaleRecordText(locale, 'sales.history.payment.context.returnDebtOffset')
    : translateSaleRecordText(locale, 'sales.history.payment.context.returnCash');
}

export interface SaleDebtState {
  sale: Pick<Sale, 'status' | 'saleType'>;
  initialPayment: Payment | undefined;
  outstandingAmount: number;
  keptCredit?: number;
}

export function hasOutstandingDebt({ sale, outstandingAmount }: SaleDebtState): boolean {
  return sale.status === 'finalized' && sale.saleType !== 'return' && outstandingAmount > 0;
}

export function debtLabel(state: SaleDebtState, options: ReportTextOptions): string {
  const { locale } = options;
  const { sale, initialPayment, outstandingAmount, keptCredit = 0 } = state;
  if (sale.status === 'voided') return translateSaleRecordText(locale, 'sales.history.debt.voided');
  if (sale.saleType === 'return') {
    return translateSaleRecordText(locale, returnSettlementKey(initialPayment, keptCredit));
  }
  return outstandingAmount > 0
    ? translateSaleRecordText(locale, 'sales.history.debt.outstanding', {
        amount: reportMoneyLabel(outstandingAmount, options),
      })
    : translateSaleRecordText(locale, 'sales.history.debt.paid');
}

function returnSettlementKey(payment: Payment | undefined, keptCredit: number) {
  if (payment === undefined) return 'sales.history.debt.return';
  if (keptCredit > 0) {
    return keptCredit === payment.amount
      ? 'sales.history.debt.returnCredit'
      : 'sales.history.debt.returnDebtAndCredit';
  }
  return payment.kind === 'return-debt-offset'
    ? 'sales.history.debt.returnDebtOffset'
    : 'sales.history.debt.returnCash';
}
