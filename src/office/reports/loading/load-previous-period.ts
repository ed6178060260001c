import { previousReportRange, type ReportRange } from '../../../accounting/report/report-periods';
import type { ReportSummary } from '../../../accounting/report/report-summary-types';
import { defaultUiLocale } from '../../../domain/text/translate';
import type { RecordScope } from '../scope/report-scope';
import { buildOwnerReport } from './build-owner-report';
import { loadReportData } from './load-report-data';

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
  const data = await loadReportData({ range, scope, figuresOnly: true });
  // Only the sums are shown, so any language does.
  return buildOwnerReport({ range, scope, data }, defaultUiLocale);
}
