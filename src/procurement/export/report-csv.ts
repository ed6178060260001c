// The purchases report as a file for a spreadsheet.
import { formatDayKey } from '../../domain/format/dates';
import type { DayKey } from '../../domain/format/days';
import { subtractSafeIntegers } from '../../domain/format/integers';
import { formatScaledAmountWithCurrency } from '../../domain/format/scaled-decimals';
import type { PurchaseMode, SupplierCurrency, SupplierRegion } from '../../domain/records/procurement';
import type { TranslationParameters, UiLocale } from '../../domain/text/translate';
import type { ProcurementReportSummary } from '../ledger/report-summary';
import type { PurchaseStatus } from '../rules/statuses';
import { type CsvCell, csvRow } from './csv';
import {
  exportPurchaseModeKeys,
  exportPurchaseStatusKeys,
  exportRegionKeys,
  exportTransitStatusKeys,
  type ProcurementExportTextKey,
  translateProcurementExportText,
} from './procurement-export-texts';

export interface ExportedPurchase {
  orderedDayKey: DayKey;
  supplierName: string;
  mode: PurchaseMode;
  status: PurchaseStatus;
  lineCount: number;
  receivedLineCount: number;
  note: string | null;
}

export interface ExportedTransitLine {
  orderedDayKey: DayKey;
  supplierName: string;
  modelName: string;
  category: string | null;
  status: keyof typeof exportTransitStatusKeys;
  orderedQuantityPieces: number;
  receivedQuantityPieces: number;
  shortageQuantityPieces: number;
  remainingQuantityPieces: number;
}

export interface ExportedSupplier {
  supplierName: string;
  region: SupplierRegion;
  currency: SupplierCurrency;
  balanceLocal: number;
  openPurchaseCount: number;
}

export interface ProcurementReportExport {
  reportSummary: ProcurementReportSummary;
  purchases: readonly ExportedPurchase[];
  transitLines: readonly ExportedTransitLine[];
  suppliers: readonly ExportedSupplier[];
  /** Empty for a report over all time. */
  startDayKey: DayKey | '';
  endDayKey: DayKey;
  supplierLabel: string;
  isPeriodReport: boolean;
  locale: UiLocale;
}

type Row = readonly CsvCell[];

const emptyRow: Row = [];
/** Spreadsheets take a file for UTF-8 only when it begins with this mark. */
const byteOrderMark = '\uFEFF';

export function buildProcurementReportCsv(report: ProcurementReportExport): string {
  const { locale, reportSummary } = report;
  const t = textsIn(locale);
  const period = `${formatDayKey(report.startDayKey, locale)} - ${formatDayKey(report.endDayKey, locale)}`;
  const rows: Row[] = [
    [t('title')],
    [t('period'), period],
    [t('supplier'), report.supplierLabel],
    emptyRow,
    ...summaryRows(reportSummary, locale),
    emptyRow,
    ...(report.isPeriodReport ? [[t('balance.periodNote')]] : []),
    [t('balance.title', { currency: 'CNY' })],
    ...procurementBalanceRows(reportSummary, 'CNY', locale),
    emptyRow,
    [t('balance.title', { currency: 'KGS' })],
    ...procurementBalanceRows(reportSummary, 'KGS', locale),
    emptyRow,
    ...purchaseRows(report.purchases, locale),
    emptyRow,
    ...transitRows(report.transitLines, locale),
    emptyRow,
    ...supplierRows(report.suppliers, locale),
  ];
  return `${byteOrderMark}${rows.map(csvRow).join('\n')}`;
}

type ShortKey = ProcurementExportTextKey extends `procurementExport.${infer Key}` ? Key : never;

function textsIn(locale: UiLocale) {
  return (key: ShortKey, parameters?: TranslationParameters) =>
    translateProcurementExportText(locale, `procurementExport.${key}`, parameters);
}

function summaryRows(summary: ProcurementReportSummary, locale: UiLocale): Row[] {
  const t = textsIn(locale);
  return [
    [t('summary.title')],
    [t('summary.purchaseCount'), summary.purchaseCount],
    [t('summary.operationalPurchaseCount'), summary.operationalPurchaseCount],
    [t('summary.historicalPurchaseCount'), summary.historicalPurchaseCount],
    [t('summary.openPurchaseCount'), summary.openPurchaseCount],
    [t('summary.lineCount'), summary.lineCount],
    [t('summary.inTransitLineCount'), summary.inTransitLineCount],
    [t('summary.orderedPieces'), summary.orderedQuantityPieces],
    [t('summary.receivedPieces'), summary.receivedQuantityPieces],
    [t('summary.shortagePieces'), summary.shortageQuantityPieces],
    [t('summary.correctionPieces'), summary.correctionQuantityPieces],
  ];
}

export function procurementBalanceRows(
  summary: ProcurementReportSummary,
  currency: SupplierCurrency,
  locale: UiLocale,
): Row[] {
  const t = textsIn(locale);
  const amount = (value: number) => formatScaledAmountWithCurrency(value, currency, locale);
  const shortages = subtractSafeIntegers(0, summary.shortageTotalsByCurrency[currency]);
  return [
    [t('balance.currency'), currency],
    [t('balance.weOwe'), amount(summary.positiveBalanceTotalsByCurrency[currency])],
    [t('balance.suppliersOwe'), amount(summary.negativeBalanceTotalsByCurrency[currency])],
    [t('balance.shortages'), amount(shortages)],
    [t('balance.corrections'), amount(summary.correctionTotalsByCurrency[currency])],
    [t('balance.payments'), amount(summary.paymentTotalsByCurrency[currency])],
  ];
}

function purchaseRows(purchases: readonly ExportedPurchase[], locale: UiLocale): Row[] {
  const t = textsIn(locale);
  return [
    [t('purchases.title')],
    [
      t('purchases.orderDate'),
      t('supplier'),
      t('purchases.mode'),
      t('purchases.status'),
      t('purchases.lines'),
      t('purchases.closedLines'),
      t('purchases.note'),
    ],
    ...purchases.map((purchase) => [
      formatDayKey(purchase.orderedDayKey, locale),
      purchase.supplierName,
      translateProcurementExportText(locale, exportPurchaseModeKeys[purchase.mode]),
      translateProcurementExportText(locale, exportPurchaseStatusKeys[purchase.status]),
      purchase.lineCount,
      purchase.receivedLineCount,
      purchase.note,
    ]),
  ];
}

function transitRows(lines: readonly ExportedTransitLine[], locale: UiLocale): Row[] {
  const t = textsIn(locale);
  return [
    [t('transit.title')],
    [
      t('purchases.orderDate'),
      t('supplier'),
      t('transit.model'),
      t('transit.category'),
      t('purchases.status'),
      t('transit.ordered'),
      t('transit.received'),
      t('transit.shortage'),
      t('transit.remaining'),
    ],
    ...lines.map((line) => [
      formatDayKey(line.orderedDayKey, locale),
      line.supplierName,
      line.modelName,
      line.category,
      translateProcurementExportText(locale, exportTransitStatusKeys[line.status]),
      line.orderedQuantityPieces,
      line.receivedQuantityPieces,
      line.shortageQuantityPieces,
      line.remainingQuantityPieces,
    ]),
  ];
}

function supplierRows(suppliers: readonly ExportedSupplier[], locale: UiLocale): Row[] {
  const t = textsIn(locale);
  return [
    [t('suppliers.title')],
    [
      t('supplier'),
      t('suppliers.region'),
      t('suppliers.currency'),
      t('suppliers.balance'),
      t('suppliers.openPurchases'),
    ],
    ...suppliers.map((supplier) => [
      supplier.supplierName,
      translateProcurementExportText(locale, exportRegionKeys[supplier.region]),
      supplier.currency,
      formatScaledAmountWithCurrency(supplier.balanceLocal, supplier.currency, locale),
      supplier.openPurchaseCount,
    ]),
  ];
}
