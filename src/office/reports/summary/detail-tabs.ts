// The six lists behind the figures: how many records each has, and what they come to in one line.
import { signedPieceQuantityLabel } from '../../../accounting/report/report-labels';
import type { ReportSummary } from '../../../accounting/report/report-summary-types';
import { receiptCountForms, recordCountForms } from '../../../accounting/report/report-unit-forms';
import type { MovementFigures } from '../../../accounting/report/stock-figures';
import { sumSafeIntegers } from '../../../domain/format/integers';
import { formatMoneyAmount } from '../../../domain/format/money';
import { type CountForms, formatCount, formatSignedCount } from '../../../domain/format/numbers';
import type { TranslationParameters, UiLocale } from '../../../domain/text/translate';
import { pieceUnitForms } from '../../../domain/text/unit-forms';
import type { StockSnapshot } from '../loading/load-stock-snapshot';
import { categoryCountForms, payerForms, paymentCountForms, positionUnitForms } from '../texts/count-forms';
import { type ReportsTextKey, translateReportsText } from '../texts/reports-texts';
import { averageCheck } from './report-figures';

export interface DetailRecords {
  report: ReportSummary;
  /** Null until they are there, as the movements. */
  stock: StockSnapshot | null;
  movements: MovementFigures | null;
}

interface TabFacts {
  count: number;
  summary: string;
  /** Where a count of 0 alone does not say so. */
  isEmpty?: boolean;
  emptyText?: ReportsTextKey;
}

type Writer = ReturnType<typeof writerIn>;

/** In the order in which they are shown; null while nobody knows. */
const detailTabs = {
  sales: ({ report }, { t, counted, money }) => ({
    count: report.salesRowCount,
    summary: t('mobileReports.tabs.summary.sales', {
      // Not the rows of the list: returns and voids are in neither sum.
      checks: counted(report.finalizedSalesCount, receiptCountForms),
      amount: money(report.grossSalesTotal),
      average: money(averageCheck(report)),
    }),
  }),
  settlements: ({ report }, { t, counted, money }) => {
    const count = sumSafeIntegers(
      report.settlementCustomerRows.map(({ paymentCount }) => paymentCount),
      'Report settlement tab count',
    );
    return {
      count,
      summary: t('mobileReports.tabs.summary.settlements', {
        payments: counted(count, paymentCountForms),
        customers: counted(report.settlementCustomerRows.length, payerForms),
        amount: money(report.settlementsCollectedTotal),
      }),
    };
  },
  expenses: ({ report }, { t, counted, money }) => ({
    count: report.expenseRows.length,
    summary: t('mobileReports.tabs.summary.expenses', {
      entries: counted(report.expenseRows.length, recordCountForms),
      amount: money(report.expensesTotal),
      categories: counted(report.expenseCategoryRows.length, categoryCountForms),
    }),
  }),
  products: ({ report: { topSoldVariants, totalSoldQuantity, grossSalesTotal } }, writer) =>
    topSoldVariants && {
      count: totalSoldQuantity,
      // As many pieces may have come back as were sold.
      isEmpty: totalSoldQuantity === 0 && topSoldVariants.length === 0,
      summary: writer.t('mobileReports.tabs.summary.products', {
        pieces: formatSignedCount(totalSoldQuantity, writer.locale, pieceUnitForms),
        positions: writer.counted(topSoldVariants.length, positionUnitForms),
        amount: writer.money(grossSalesTotal),
      }),
    },
  movements: ({ movements }, { t, counted, locale }) => {
    if (!movements) return null;
    const delta = sumSafeIntegers(
      movements.movementSummaryRows.map(({ netQuantityDelta }) => netQuantityDelta),
      'Report movement summary delta',
    );
    return {
      count: movements.movementRecordCount,
      summary: t('mobileReports.tabs.summary.movements', {
        entries: counted(movements.movementRecordCount, recordCountForms),
        delta: signedPieceQuantityLabel(delta, locale),
      }),
    };
  },
  stock: ({ stock }, { t, counted }) =>
    stock && {
      count: stock.lowStockVariants.length + stock.outOfStockVariants.length,
      emptyText: 'mobileReports.snapshot.noShortage',
      summary: t('mobileReports.tabs.summary.stock', {
        low: counted(stock.lowStockVariants.length, positionUnitForms),
        out: counted(stock.outOfStockVariants.length, positionUnitForms),
      }),
    },
} satisfies Record<string, (records: DetailRecords, writer: Writer) => TabFacts | null>;

export type ReportDetailTabKey = keyof typeof detailTabs;
export const reportDetailTabKeys = Object.keys(detailTabs) as ReportDetailTabKey[];

/** The count is null while nobody knows it. */
export function describeReportTab(
  tab: ReportDetailTabKey,
  records: DetailRecords,
  locale: UiLocale,
): { count: number | null; summary: string } {
  const writer = writerIn(locale);
  const facts: TabFacts | null = detailTabs[tab](records, writer);
  if (!facts) return { count: null, summary: writer.t('mobileReports.snapshot.loading') };
  const { count, summary, isEmpty = count === 0, emptyText = 'mobileReports.tabs.summary.empty' } = facts;
  return { count, summary: isEmpty ? writer.t(emptyText) : summary };
}

function writerIn(locale: UiLocale) {
  return {
    locale,
    t: (key: ReportsTextKey, parameters?: TranslationParameters) =>
      translateReportsText(locale, key, parameters),
    money: (amount: number) => formatMoneyAmount(amount, locale),
    counted: (count: number, forms: CountForms) => formatCount(count, locale, forms),
  };
}
