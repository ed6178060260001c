// What the report of the purchases is about: the chosen purchases, what was paid in those days, and what is owed today.
import { type DayKey, isDayKeyInRange } from '../../../domain/format/days';
import type { UiLocale } from '../../../domain/text/translate';
import { downloadCsvFile } from '../../export/download-csv';
import { translateProcurementExportText } from '../../export/procurement-export-texts';
import { buildProcurementReportCsv } from '../../export/report-csv';
import {
  type CurrencyTotals,
  type ProcurementReportSummary,
  procurementReportSummary,
} from '../../ledger/report-summary';
import { supplierLedgersBySupplier } from '../../ledger/supplier-ledger';
import type { DayRange } from '../filters/purchase-period';
import type { PurchaseFilters } from '../filters/use-purchase-filters';
import type { ProcurementOverview, SupplierOverviewRow } from '../overview/procurement-overview';

export type ReportChoice = Pick<PurchaseFilters, 'supplierId' | 'range' | 'purchases' | 'purchaseIds'>;

export interface ProcurementReport {
  summary: ProcurementReportSummary;
  /** The active ones of its suppliers. */
  supplierRows: readonly SupplierOverviewRow[];
}

export function procurementReport(overview: ProcurementOverview, choice: ReportChoice): ProcurementReport {
  const payments = overview.supplierPayments.filter(({ dayKey }) => isInRange(dayKey, choice.range));
  const supplierIds = new Set(
    choice.supplierId === null
      ? [...choice.purchases, ...payments].map(({ supplierId }) => supplierId)
      : [choice.supplierId],
  );
  const suppliers = overview.suppliers.filter(({ id }) => supplierIds.has(id));
  const isOfChosen = ({ purchaseId }: { purchaseId: string }) => choice.purchaseIds.has(purchaseId);
  const summary = procurementReportSummary({
    suppliers,
    purchases: choice.purchases,
    lines: overview.purchaseLines.filter(isOfChosen),
    receipts: overview.purchaseReceipts.filter(isOfChosen),
    shortages: overview.purchaseShortages.filter(isOfChosen),
    corrections: overview.procurementCorrections.filter(isOfChosen),
    payments: payments.filter(({ supplierId }) => supplierIds.has(supplierId)),
    // Whatever the period, a balance is today's.
    ledgerEntriesBySupplierId: supplierLedgersBySupplier({
      suppliers,
      purchases: overview.purchases,
      lines: overview.purchaseLines,
      receipts: overview.purchaseReceipts,
      shortages: overview.purchaseShortages,
      corrections: overview.procurementCorrections,
      payments: overview.supplierPayments,
    }),
  });
  return {
    summary,
    supplierRows: overview.supplierRows.filter(({ supplierId }) => supplierIds.has(supplierId)),
  };
}

function isInRange(dayKey: DayKey, range: DayRange | null): boolean {
  return range === null || isDayKeyInRange(dayKey, range.startDayKey, range.endDayKey);
}

export function hasReportData(summary: ProcurementReportSummary): boolean {
  const counts = [
    summary.purchaseCount,
    summary.inTransitLineCount,
    summary.orderedQuantityPieces,
    summary.receivedQuantityPieces,
    summary.shortageQuantityPieces,
    summary.correctionQuantityPieces,
  ];
  const totals: CurrencyTotals[] = [
    summary.paymentTotalsByCurrency,
    summary.positiveBalanceTotalsByCurrency,
    summary.negativeBalanceTotalsByCurrency,
    summary.shortageTotalsByCurrency,
  ];
  return [...counts, ...totals.flatMap(({ CNY, KGS }) => [CNY, KGS])].some((figure) => figure !== 0);
}

export function exportProcurementReport(
  overview: ProcurementOverview,
  { summary, supplierRows }: ProcurementReport,
  { supplierId, range, purchaseIds, today }: PurchaseFilters,
  locale: UiLocale,
): void {
  const isOfChosen = ({ purchaseId }: { purchaseId: string }) => purchaseIds.has(purchaseId);
  const supplier = overview.supplierRows.find((row) => row.supplierId === supplierId);
  const csv = buildProcurementReportCsv({
    reportSummary: summary,
    purchases: overview.purchaseRows.filter(isOfChosen),
    suppliers: supplierRows,
    transitLines: overview.transitLineRows.filter(isOfChosen),
    startDayKey: range?.startDayKey ?? '',
    endDayKey: range?.endDayKey ?? today,
    supplierLabel:
      supplier?.supplierName ??
      translateProcurementExportText(
        locale,
        supplierId === null ? 'procurementExport.allSuppliers' : 'procurementExport.unknownSupplier',
      ),
    isPeriodReport: range !== null,
    locale,
  });
  downloadCsvFile(reportFileName(supplierId, range), csv);
}

export function reportFileName(supplierId: string | null, range: DayRange | null): string {
  const days = range ? `${range.startDayKey}-to-${range.endDayKey}` : 'all';
  return `procurement-report-${[days, supplierId].filter(Boolean).join('-')}.csv`;
}
