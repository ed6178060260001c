import type { Expense } from '../../domain/records/expenses';
import { isNotVoided } from '../../store/record-lists';
import { sumAmounts } from '../ledger/customer-ledger';
import { buildStaffNameDirectory } from '../ledger/finalizer';
import { buildCollectedByMethodRows, summarizeSettlementsByCustomer } from './collected-money-rows';
import { countedPaymentsOf } from './counted-payments';
import { customerNamer } from './customer-names';
import { buildDailySalesRows } from './daily-sales-rows';
import { buildExpenseRows, summarizeExpensesByCategory } from './expense-rows';
import { goodsLabeller } from './goods-labels';
import { countPeriodBooks, type PeriodBooks } from './period-books';
import { rowsOfPeriod } from './period-sales';
import { addPeriodSums, collectedTotalOfMethods } from './report-days';
import { type ReportRange, reportRangeLabelRu } from './report-periods';
import type { ReportNames, ReportSummary, ReportSummaryInput } from './report-summary-types';
import { buildSellerRows } from './seller-rows';
import { buildSoldVariantRows } from './sold-variant-rows';

/** Every figure of a period. Money that a screen shows is worked out here and nowhere else. */
export function buildReportSummary(input: ReportSummaryInput): ReportSummary {
  const countedPayments = countedPaymentsOf({
    sales: input.sales,
    payments: input.payments,
    paymentAllocations: input.paymentAllocations ?? [],
    voidedSettlementPaymentIds: input.voidedSettlementPaymentIds,
  });
  const books = countPeriodBooks({
    sales: rowsOfPeriod(input.sales, input.range),
    saleLines: input.saleLines,
    countedPayments: rowsOfPeriod(countedPayments, input.range),
  });
  return summarizeBooks({ ...books, expenses: input.expenses ?? [] }, input);
}

/** The same from the books of the period alone. */
export function summarizeBooks(
  { days, goods, settlements, expenses }: PeriodBooks & { expenses: readonly Expense[] },
  names: ReportNames & { range: ReportRange },
): ReportSummary {
  const { range } = names;
  const { methods, sellers, ...totals } = addPeriodSums(days);
  const periodExpenses = rowsOfPeriod(expenses, range).filter(isNotVoided);
  return {
    ...totals,
    range,
    rangeLabel: reportRangeLabelRu(range),
    soldTotal: totals.grossSalesTotal - totals.returnSalesTotal,
    collectedTotal: collectedTotalOfMethods(methods),
    cashTotal: collectedTotalOfMethods(methods.filter(({ method }) => method === 'cash')),
    expensesTotal: sumAmounts(periodExpenses),
    expenseCategoryRows: summarizeExpensesByCategory(periodExpenses, names),
    expenseRows: buildExpenseRows(periodExpenses, names),
    topSoldVariants: goods && buildSoldVariantRows(goods, goodsLabeller(names), names),
    settlementCustomerRows: summarizeSettlementsByCustomer({
      settlements,
      customerNameOf: customerNamer(names.customers, names.locale),
      options: names,
    }),
    collectedByMethodRows: buildCollectedByMethodRows(methods, names),
    dailySalesRows: buildDailySalesRows(days, range, names),
    sellerRows: buildSellerRows(sellers, buildStaffNameDirectory(names.staffProfiles ?? []), names),
  };
}
