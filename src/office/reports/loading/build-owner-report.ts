// Turns what was read into figures. Nothing here reads, so another language needs no new reading.
import type { ReportRange } from '../../../accounting/report/report-periods';
import { summarizeBooks } from '../../../accounting/report/report-summary';
import type { ReportSummary } from '../../../accounting/report/report-summary-types';
import type { UiLocale } from '../../../domain/text/translate';
import { isInReportScope, type RecordScope } from '../scope/report-scope';
import type { ReportData } from './load-report-data';

/** What one report is built from, in either language. */
export interface ReportBuildContext {
  range: ReportRange;
  scope: RecordScope;
  data: ReportData;
}

export function buildOwnerReport(
  { range, scope, data: { books, expenses, names } }: ReportBuildContext,
  locale: UiLocale,
): ReportSummary {
  const ofScope = <Row extends { storeId?: string | null }>(rows: readonly Row[]) =>
    rows.filter((row) => isInReportScope(row, scope));
  return summarizeBooks(
    {
      days: ofScope(books.days),
      goods: books.goods && ofScope(books.goods),
      settlements: ofScope(books.settlements),
      expenses: ofScope(expenses),
    },
    { ...names, range, locale },
  );
}
