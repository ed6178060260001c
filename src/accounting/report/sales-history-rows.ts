import { groupBy } from '../../domain/collections';
import { formatDayKey, formatTime } from '../../domain/format/dates';
import { lazily } from '../../domain/format/lazily';
import type { Customer } from '../../domain/records/customers';
import type { Payment, PaymentAllocation } from '../../domain/records/payments';
import type { Sale, SaleLine, SaleStatus } from '../../domain/records/sales';
import { labelForSaleStatus, labelForVoidReason } from '../../domain/text/labels';
import { computeSaleBalances, primaryPaymentBySale } from '../ledger/customer-ledger';
import { formatFinalizedBy, type StaffNameDirectory } from '../ledger/finalizer';
import { customerNamer } from './customer-names';
import { isSalesHistorySale, rowsOfPeriod } from './period-sales';
import { type ReportTextOptions, reportMoneyLabel } from './report-labels';
import type { ReportRange } from './report-periods';
import {
  creditKeptFromReturn,
  debtLabel,
  describeSalePayment,
  hasOutstandingDebt,
  isInitialPayment,
  salePaymentContextLabel,
} from './sale-payment-texts';
import { buildSaleReceiptSummary, type SaleReceiptLine } from './sale-receipt';

export interface SalesHistoryRow {
  id: string;
  customerName: string;
  totalLabel: string;
  debtLabel: string;
  timeLabel: string;
  dayLabel: string;
  status: SaleStatus;
  statusLabel: string;
  voidReasonLabel: string | null;
  finalizerLabel: string;
  initialPaymentContextLabel: string;
  initialPaymentLabel: string;
  paymentNoteLabel: string | null;
  subtotalLabel: string | null;
  discountLabel: string | null;
  lines: SaleReceiptLine[];
  isReturn: boolean;
  isRetail: boolean;
  hasOutstandingDebt: boolean;
}

export interface SalesHistoryInput extends ReportTextOptions {
  range: ReportRange;
  sales: readonly Sale[];
  saleLines: readonly SaleLine[];
  payments: readonly Payment[];
  customers: readonly Customer[];
  staffNames: StaffNameDirectory;
  /** What is owed is counted from these; without them it is what each sale left unpaid when it was made. */
  saleBalanceRows?: { payments: readonly Payment[]; paymentAllocations: readonly PaymentAllocation[] };
  /** What the returns have paid of older debts; the rest is the customer's advance. Without them all counts as debt. */
  returnOffsets?: readonly PaymentAllocation[];
}

/**
 * The period's sales, returns and voided sales, the newest first. A year has 30,000 and a screen shows ten, so what a row
 * says is put into words when it is read; only what the list is searched and filtered by is there at once.
 */
export function buildSalesHistoryRows(input: SalesHistoryInput): SalesHistoryRow[] {
  const { range, customers, staffNames, saleBalanceRows, locale, moneyConfig, paymentMethodLabels } = input;
  const options = { locale, moneyConfig, paymentMethodLabels };
  const sales = rowsOfPeriod(input.sales, range).filter(isSalesHistorySale);
  const initialPayments = primaryPaymentBySale({ sales, payments: input.payments.filter(isInitialPayment) });
  const linesBySale = groupBy(input.saleLines, ({ saleId }) => saleId);
  const balances = saleBalanceRows && computeSaleBalances({ sales, ...saleBalanceRows });
  const outstandingBySale = new Map(
    balances?.map(({ saleId, outstandingAmount }) => [saleId, outstandingAmount]) ??
      sales.map(({ id, debtRemaining }) => [id, debtRemaining]),
  );
  const customerNameOf = customerNamer(customers, locale);
  const offsetsByPayment = input.returnOffsets && groupBy(input.returnOffsets, ({ paymentId }) => paymentId);

  return sales
    .sort((left, right) => right.finalizedAt - left.finalizedAt)
    .map((sale): SalesHistoryRow => {
      const isReturn = sale.saleType === 'return';
      const totalLabelOf = (amount: number) => reportMoneyLabel(isReturn ? -amount : amount, options);
      const initialPayment = initialPayments.get(sale.id);
      const keptCredit =
        offsetsByPayment && initialPayment
          ? creditKeptFromReturn(initialPayment, offsetsByPayment.get(initialPayment.id))
          : 0;
      const outstandingAmount = outstandingBySale.get(sale.id) ?? 0;
      const debt = { sale, initialPayment, outstandingAmount, keptCredit };
      const receipt = lazily(() =>
        buildSaleReceiptSummary({ sale, saleLines: linesBySale.get(sale.id) ?? [], ...options }),
      );
      return {
        id: sale.id,
        customerName: customerNameOf(sale.customerId),
        status: sale.status,
        isReturn,
        isRetail: sale.saleType === 'retail',
        hasOutstandingDebt: hasOutstandingDebt(debt),
        get totalLabel() {
          return totalLabelOf(sale.total);
        },
        get debtLabel() {
          return debtLabel(debt, options);
        },
        get timeLabel() {
          return formatTime(sale.finalizedAt);
        },
        get dayLabel() {
          return formatDayKey(sale.dayKey, locale);
        },
        get statusLabel() {
          return labelForSaleStatus(sale.status, locale);
        },
        get voidReasonLabel() {
          return sale.voidReason && labelForVoidReason(sale.voidReason, locale);
        },
        get finalizerLabel() {
          return formatFinalizedBy(sale, staffNames, locale);
        },
        get initialPaymentContextLabel() {
          return salePaymentContextLabel(sale.saleType, initialPayment, locale, keptCredit);
        },
        get initialPaymentLabel() {
          return describeSalePayment(initialPayment, options, keptCredit);
        },
        get paymentNoteLabel() {
          return initialPayment?.note || null;
        },
        get subtotalLabel() {
          const { subtotalAmount } = receipt();
          return subtotalAmount === null ? null : totalLabelOf(subtotalAmount);
        },
        get discountLabel() {
          const { discountAmount } = receipt();
          return discountAmount === null ? null : reportMoneyLabel(discountAmount, options);
        },
        get lines() {
          return receipt().lines;
        },
      };
    });
}
