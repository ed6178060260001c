// Turns what was read into figures. Nothing here reads, so another language needs no new reading.
import { buildStaffNameDirectory } from '../../../accounting/ledger/finalizer';
import type { ReportRange } from '../../../accounting/report/report-periods';
import { buildReportSummary } from '../../../accounting/report/report-summary';
import type { ReportSummary } from '../../../accounting/report/report-summary-types';
import { buildSalesHistoryRows, type SalesHistoryRow } from '../../../accounting/report/sales-history-rows';
import type { UiLocale } from '../../../domain/text/translate';
import { filterRowsToScope, type RecordScope } from '../scope/report-scope';
import type { ReportData } from './load-report-data';

/** What one report is built from, in either language. */
export interface ReportBuildContext {
  range: ReportRange;
  scope: RecordScope;
  data: ReportData;
}

export function buildOwnerReport(context: ReportBuildContext, locale: UiLocale): ReportSummary {
  const { range, scope, data } = context;
  return buildReportSummary({ ...data, ...filterRowsToScope(data.rows, scope), range, locale });
}

export function buildReportSalesRows(context: ReportBuildContext, locale: UiLocale): SalesHistoryRow[] {
  const { range, scope, data } = context;
  const staffNames = buildStaffNameDirectory(data.staffProfiles);
  return buildSalesHistoryRows({
    ...data,
    ...filterRowsToScope(data.rows, scope),
    range,
    staffNames,
    locale,
  });
}
