import { groupBy } from '../../domain/collections';
import { formatDayKey, formatTime } from '../../domain/format/dates';
import type { Customer } from '../../domain/records/customers';
import type { Payment, PaymentAllocation } from '../../domain/records/payments';
import type { Sale, SaleLine, SaleStatus } from '../../domain/records/sales';
import { labelForSaleStatus, labelForVoidReason } from '../../domain/text/labels';
import { computeSaleBalances, primaryPaymentBySale } from '../ledger/customer-ledger';
import { formatFinalizedBy, type StaffNameDirectory } from '../ledger/finalizer';
import { customerNamer } from './customer-names';
import { isSalesHistorySale } from './period-sales';
import { type ReportTextOptions, reportMoneyLabel } from './report-labels';
import type { ReportRange } from './report-periods';
import {
  debtLabel,
  describeSalePayment,
  hasOutstandingDebt,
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
}

/** The period's sales, returns and voided sales, the newest first. */
export function buildSalesHistoryRows(input: SalesHistoryInput): SalesHistoryRow[] {
  const { range, customers, staffNames, saleBalanceRows, locale, moneyConfig, paymentMethodLabels } = input;
  const options = { locale, moneyConfig, paymentMethodLabels };
  const sales = input.sales.filter((sale) => isSalesHistorySale(sale, range));
  const initialPayments = primaryPaymentBySale({ sales, payments: input.payments });
  const linesBySale = groupBy(input.saleLines, ({ saleId }) => saleId);
  const balances = saleBalanceRows && computeSaleBalances({ sales, ...saleBalanceRows });
  const outstandingBySale = new Map(
    balances?.map(({ saleId, outstandingAmount }) => [saleId, outstandingAmount]) ??
      sales.map(({ id, debtRemaining }) => [id, debtRemaining]),
  );
  const customerNameOf = customerNamer(customers, locale);

  return sales
    .sort((left, right) => right.finalizedAt - left.finalizedAt)
    .map((sale): SalesHistoryRow => {
      const isReturn = sale.saleType === 'return';
      const totalLabelOf = (amount: number) => reportMoneyLabel(isReturn ? -amount : amount, options);
      const initialPayment = initialPayments.get(sale.id);
      const debt = { sale, initialPayment, outstandingAmount: outstandingBySale.get(sale.id) ?? 0 };
      const receipt = buildSaleReceiptSummary({
        sale,
        saleLines: linesBySale.get(sale.id) ?? [],
        ...options,
      });
      return {
        id: sale.id,
        customerName: customerNameOf(sale.customerId),
        totalLabel: totalLabelOf(sale.total),
        debtLabel: debtLabel(debt, options),
        timeLabel: formatTime(sale.finalizedAt, locale),
        dayLabel: formatDayKey(sale.dayKey, locale),
        status: sale.status,
        statusLabel: labelForSaleStatus(sale.status, locale),
        voidReasonLabel: sale.voidReason && labelForVoidReason(sale.voidReason, locale),
        finalizerLabel: formatFinalizedBy(sale, staffNames, locale),
        initialPaymentContextLabel: salePaymentContextLabel(sale.saleType, initialPayment, locale),
        initialPaymentLabel: describeSalePayment(initialPayment, options),
        paymentNoteLabel: initialPayment?.note || null,
        subtotalLabel: receipt.subtotalAmount === null ? null : totalLabelOf(receipt.subtotalAmount),
        discountLabel:
          receipt.discountAmount === null ? null : reportMoneyLabel(receipt.discountAmount, options),
        lines: receipt.lines,
        isReturn,
        isRetail: sale.saleType === 'retail',
        hasOutstandingDebt: hasOutstandingDebt(debt),
      };
    });
}
