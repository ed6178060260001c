// The six lists behind the figures: how many records each has, and what they come to in one line.

import { signedPieceQuantityLabel } from '../../../accounting/report/report-labels';
import type { ReportSummary } from '../../../accounting/report/report-summary-types';
import { receiptCountForms, recordCountForms } from '../../../accounting/report/report-unit-forms';
import { sumSafeIntegers } from '../../../domain/format/integers';
import { formatMoneyAmount } from '../../../domain/format/money';
import { type CountForms, formatCount, formatSignedCount } from '../../../domain/format/numbers';
import type { UiLocale } from '../../../domain/text/translate';
import { pieceUnitForms } from '../../../domain/text/unit-forms';
import type { StockSnapshot } from '../loading/build-stock-snapshot';
import {
  categoryCountForms,
  customerUnitForms,
  paymentCountForms,
  positionUnitForms,
} from '../texts/count-forms';
import { translateReportsText } from '../texts/reports-texts';
import { averageCheck } from './report-figures';

export const reportDetailTabKeys = [
  'sales',
  'settlements',
  'expenses',
  'products',
  'movements',
  'stock',
] as const;

export type ReportDetailTabKey = (typeof reportDetailTabKeys)[number];

export interface DetailRecords {
  report: ReportSummary;
  /** Null until it is there. */
  stock: StockSnapshot | null;
}

/** Null while nobody knows. */
export function reportTabCount(tab: ReportDetailTabKey, { report, stock }: DetailRecords): number | null {
  switch (tab) {
    case 'sales':
      return report.salesRowCount;
    case 'settlements':
      return settlementCount(report);
    case 'expenses':
      return report.expenseRows.length;
    case 'products':
      return report.totalSoldQuantity;
    case 'movements':
      return stock?.movementRecordCount ?? null;
    case 'stock':
      return stock && stock.lowStockVariants.length + stock.outOfStockVariants.length;
  }
}

export function reportTabSummary(tab: ReportDetailTabKey, records: DetailRecords, locale: UiLocale): string {
  const count = reportTabCount(tab, records);
  if (count === null) return translateReportsText(locale, 'mobileReports.snapshot.loading');
  const hasNothing = count === 0 && (tab !== 'products' || records.report.topSoldVariants.length === 0);
  if (!hasNothing) return summaryOf(tab, records, count, locale);
  return translateReportsText(
    locale,
    tab === 'stock' ? 'mobileReports.snapshot.noShortage' : 'mobileReports.tabs.summary.empty',
  );
}

function summaryOf(
  tab: ReportDetailTabKey,
  { report, stock }: DetailRecords,
  count: number,
  locale: UiLocale,
): string {
  const money = (amount: number) => formatMoneyAmount(amount, locale);
  const counted = (rows: readonly unknown[] = [], forms: CountForms = positionUnitForms) =>
    formatCount(rows.length, locale, forms);
  switch (tab) {
    case 'sales':
      return translateReportsText(locale, 'mobileReports.tabs.summary.sales', {
        checks: formatCount(count, locale, receiptCountForms),
        amount: money(report.grossSalesTotal),
        average: money(averageCheck(report)),
      });
    case 'settlements':
      return translateReportsText(locale, 'mobileReports.tabs.summary.settlements', {
        payments: formatCount(count, locale, paymentCountForms),
        customers: counted(report.settlementCustomerRows, customerUnitForms),
        amount: money(report.settlementsCollectedTotal),
      });
    case 'expenses':
      return translateReportsText(locale, 'mobileReports.tabs.summary.expenses', {
        entries: formatCount(count, locale, recordCountForms),
        amount: money(report.expensesTotal),
        categories: counted(report.expenseCategoryRows, categoryCountForms),
      });
    case 'products':
      return translateReportsText(locale, 'mobileReports.tabs.summary.products', {
        pieces: formatSignedCount(count, locale, pieceUnitForms),
        positions: counted(report.topSoldVariants),
        amount: money(report.grossSalesTotal),
      });
    case 'movements': {
      const deltas = stock?.movementSummaryRows.map(({ netQuantityDelta }) => netQuantityDelta) ?? [];
      const delta = sumSafeIntegers(deltas, 'Report movement summary delta');
      return translateReportsText(locale, 'mobileReports.tabs.summary.movements', {
        entries: formatCount(count, locale, recordCountForms),
        delta: signedPieceQuantityLabel(delta, locale),
      });
    }
    case 'stock':
      return translateReportsText(locale, 'mobileReports.tabs.summary.stock', {
        low: counted(stock?.lowStockVariants),
        out: counted(stock?.outOfStockVariants),
      });
  }
}

function settlementCount({ settlementCustomerRows }: ReportSummary): number {
  return sumSafeIntegers(
    settlementCustomerRows.map(({ paymentCount }) => paymentCount),
    'Report settlement tab count',
  );
}
