import { groupBy } from '../../domain/collections';
import { sumMoneyAmounts, sumSignedMoneyAmounts } from '../../domain/format/money';
import type { Payment, PaymentKind } from '../../domain/records/payments';
import type { Sale } from '../../domain/records/sales';
import { isNotVoided } from '../../store/record-lists';
import { sumAmounts } from '../ledger/customer-ledger';
import { buildStaffNameDirectory } from '../ledger/finalizer';
import { summarizeCollectedByMethod, summarizeSettlementsByCustomer } from './collected-money-rows';
import { collectedTotalOf, countedPaymentsOf } from './counted-payments';
import { customerNamer } from './customer-names';
import { buildDailySalesRows } from './daily-sales-rows';
import { buildExpenseRows, summarizeExpensesByCategory } from './expense-rows';
import { type GoodsLabeller, goodsLabeller } from './goods-labels';
import { countSalesHistorySales, type PeriodSales, rowsOfPeriod, salesOfPeriod } from './period-sales';
import { realizedProfitTotal } from './realized-profit';
import { type ReportRange, reportRangeLabelRu } from './report-periods';
import type { ReportSummary, ReportSummaryInput } from './report-summary-types';
import { summarizeSellers } from './seller-rows';
import { summarizeSoldVariants } from './sold-variant-rows';

/** Every figure of a period. Money that a screen shows is worked out here and nowhere else. */
export function buildReportSummary(input: ReportSummaryInput): ReportSummary {
  const { range } = input;
  const periodSales = salesOfPeriod(input.sales, range);
  const countedPayments = rowsOfPeriod(
    countedPaymentsOf({
      sales: input.sales,
      payments: input.payments,
      paymentAllocations: input.paymentAllocations ?? [],
      voidedSettlementPaymentIds: input.voidedSettlementPaymentIds,
    }),
    range,
  );
  return {
    ...emptyReportSummary(range),
    salesRowCount: countSalesHistorySales(range, input.sales),
    dailySalesRows: buildDailySalesRows({
      range,
      goodsSales: periodSales.goodsSales,
      countedPayments,
      options: input,
    }),
    ...salesFigures(periodSales),
    ...goodsFigures(periodSales, goodsLabeller(input), input),
    ...moneyFigures(countedPayments, input),
    ...expenseFigures(input),
  };
}

const totalsOf = (sales: readonly Sale[]) => sales.map(({ total }) => total);

function salesFigures({ finalized, goodsSales, returns, voids }: PeriodSales) {
  const grossSalesTotal = sumMoneyAmounts(totalsOf(goodsSales));
  const returnSalesTotal = sumMoneyAmounts(totalsOf(returns));
  const unpaidOf = (sales: readonly Sale[]) =>
    sumMoneyAmounts(sales.map(({ debtRemaining }) => debtRemaining));
  return {
    soldTotal: grossSalesTotal - returnSalesTotal,
    grossSalesTotal,
    returnSalesTotal,
    finalizedSalesCount: goodsSales.length,
    returnSalesCount: returns.length,
    voidedSalesCount: voids.length,
    voidedSalesTotal: sumMoneyAmounts(totalsOf(voids)),
    outstandingCreatedTotal: unpaidOf(finalized.filter(({ saleType }) => saleType !== 'return')),
    salesOutstandingCreatedTotal: unpaidOf(goodsSales),
  };
}

function goodsFigures(
  { goodsSales, returns }: PeriodSales,
  labelsOf: GoodsLabeller,
  input: ReportSummaryInput,
) {
  const sales = [...goodsSales, ...returns];
  const salesById = new Map(sales.map((sale) => [sale.id, sale]));
  const saleLines = input.saleLines.filter(({ saleId }) => salesById.has(saleId));
  const linesBySale = groupBy(saleLines, ({ saleId }) => saleId);
  return {
    costOfGoodsSoldTotal: sumSignedMoneyAmounts(
      saleLines.map(({ saleId, costTotal }) =>
        salesById.get(saleId)?.saleType === 'return' ? -costTotal : costTotal,
      ),
    ),
    profitTotal: realizedProfitTotal({ sales, linesBySale }),
    ...summarizeSoldVariants({ sales, saleLines, labelsOf, options: input }),
    sellerRows: summarizeSellers({
      goodsSales,
      linesBySale,
      staffNames: buildStaffNameDirectory(input.staffProfiles ?? []),
      options: input,
    }),
  };
}

function moneyFigures(countedPayments: readonly Payment[], input: ReportSummaryInput) {
  const ofKind = (kind: PaymentKind) => countedPayments.filter((payment) => payment.kind === kind);
  const settlements = ofKind('settlement');
  return {
    collectedTotal: collectedTotalOf(countedPayments),
    salePaymentsCollectedTotal: sumAmounts(ofKind('sale-time')),
    settlementsCollectedTotal: sumAmounts(settlements),
    returnCashRefundsTotal: sumAmounts(ofKind('return-cash')),
    creditPayoutsTotal: sumAmounts(ofKind('credit-payout')),
    cashTotal: collectedTotalOf(countedPayments.filter(({ method }) => method === 'cash')),
    settlementCustomerRows: summarizeSettlementsByCustomer({
      settlements,
      customerNameOf: customerNamer(input.customers, input.locale),
      options: input,
    }),
    collectedByMethodRows: summarizeCollectedByMethod(countedPayments, input),
  };
}

function expenseFigures(input: ReportSummaryInput) {
  const expenses = rowsOfPeriod(input.expenses ?? [], input.range).filter(isNotVoided);
  return {
    expensesTotal: sumAmounts(expenses),
    expenseCategoryRows: summarizeExpensesByCategory(expenses, input),
    expenseRows: buildExpenseRows(expenses, input),
  };
}

/** What a screen shows until the first figures are there. */
export function emptyReportSummary(range: ReportRange): ReportSummary {
  return {
    range,
    rangeLabel: reportRangeLabelRu(range),
    soldTotal: 0,
    grossSalesTotal: 0,
    returnSalesTotal: 0,
    finalizedSalesCount: 0,
    returnSalesCount: 0,
    voidedSalesCount: 0,
    voidedSalesTotal: 0,
    salesRowCount: 0,
    costOfGoodsSoldTotal: 0,
    profitTotal: 0,
    collectedTotal: 0,
    salePaymentsCollectedTotal: 0,
    settlementsCollectedTotal: 0,
    returnCashRefundsTotal: 0,
    creditPayoutsTotal: 0,
    cashTotal: 0,
    outstandingCreatedTotal: 0,
    salesOutstandingCreatedTotal: 0,
    expensesTotal: 0,
    expenseCategoryRows: [],
    expenseRows: [],
    totalSoldQuantity: 0,
    topSoldVariants: [],
    settlementCustomerRows: [],
    collectedByMethodRows: [],
    dailySalesRows: [],
    sellerRows: [],
  };
}
