import { loadReportDays } from '../../../accounting/report/kept-report-days';
import { rowsOfPeriod } from '../../../accounting/report/period-sales';
import { previousReportRange, type ReportRange } from '../../../accounting/report/report-periods';
import { summarizeBooks } from '../../../accounting/report/report-summary';
import type { ReportSummary } from '../../../accounting/report/report-summary-types';
import { defaultUiLocale } from '../../../domain/text/translate';
import { loadOverlayPendingChanges } from '../../../store/overlay';
import { loadRecordsBetween } from '../../../store/table-readers';
import { isInReportScope, type RecordScope } from '../scope/report-scope';

export type PreviousPeriodSummary = Pick<
  ReportSummary,
  | 'range'
  | 'collectedTotal'
  | 'grossSalesTotal'
  | 'profitTotal'
  | 'expensesTotal'
  | 'finalizedSalesCount'
  | 'outstandingCreatedTotal'
  | 'totalSoldQuantity'
>;

/** Null when the period has none before it. */
export async function loadPreviousPeriodSummary({
  range: shownRange,
  scope,
}: {
  range: ReportRange;
  scope: RecordScope;
}): Promise<PreviousPeriodSummary | null> {
  const range = previousReportRange(shownRange);
  if (range === null) return null;
  const pending = await loadOverlayPendingChanges();
  const [days, expenses] = await Promise.all([
    loadReportDays(pending),
    loadRecordsBetween('expenses', range.startDayKey, range.endDayKey, pending),
  ]);
  const ofScope = <Row extends { storeId?: string | null }>(rows: readonly Row[]) =>
    rows.filter((row) => isInReportScope(row, scope));
  // Only the sums are shown, so any language does and nothing needs a name.
  return summarizeBooks(
    { days: ofScope(rowsOfPeriod(days, range)), expenses: ofScope(expenses), goods: null, settlements: [] },
    { range, products: [], variants: [], customers: [], locale: defaultUiLocale },
  );
}
