import { findAnonymousDuplicateSales } from '../../accounting/finalize/duplicate-sales';
import { buildStaffNameDirectory } from '../../accounting/ledger/finalizer';
import { creditReversalTargetId, isImportedOpeningCredit } from '../../accounting/ledger/reversal-links';
import { customerNamer } from '../../accounting/report/customer-names';
import { reportMoneyLabel, reportPaymentMethodLabel } from '../../accounting/report/report-labels';
import { periodRangeForPreset } from '../../accounting/report/report-periods';
import { buildReportSummary } from '../../accounting/report/report-summary';
import type { ReportSummary } from '../../accounting/report/report-summary-types';
import { compareNewestFirst } from '../../accounting/report/rows-by-time';
import { buildSalesHistoryRows, type SalesHistoryRow } from '../../accounting/report/sales-history-rows';
import type { LocalPendingChange } from '../../domain/commands/sync-records';
import { formatTime } from '../../domain/format/dates';
import type { DayKey } from '../../domain/format/days';
import { subtractSafeIntegers } from '../../domain/format/integers';
import type { Sale } from '../../domain/records/sales';
import type { LocalCurrentStoreContext } from '../../domain/records/session';
import type { UiLocale } from '../../domain/text/translate';
import { pendingIdsOf } from '../../store/pending-changes';
import { filterToCurrentStore, paymentsForSales } from '../../store/store-scope';
import { buildCorrectionAudit } from './correction-audit';
import type { TodayRecords } from './load-today-records';
import { translateTodayText } from './today-texts';
import type {
  TodayOwnerFigures,
  TodaySaleRow,
  TodaySettlementRow,
  TodayViewModel,
} from './today-view-model-types';

export interface TodayInput {
  dayKey: DayKey;
  records: TodayRecords;
  currentStoreContext: LocalCurrentStoreContext | null;
  pendingChanges: readonly LocalPendingChange[];
  isOwner: boolean;
  locale: UiLocale;
}

/** The day as the store at work sees it. */
interface OwnDay extends TodayInput {
  voidedSettlementPaymentIds: ReadonlySet<string>;
  saleBalanceRows: ReturnType<typeof paymentsForSales>;
  returnOffsets: TodayInput['records']['paymentAllocations'];
  correctedSaleIds: ReadonlySet<string | null>;
}

export function buildTodayViewModel(input: TodayInput): TodayViewModel {
  const day = narrowToStore(input);
  const { dayKey, records, locale, isOwner } = day;
  const report = buildReportSummary({
    ...records,
    paymentAllocations: [],
    voidedSettlementPaymentIds: day.voidedSettlementPaymentIds,
    range: periodRangeForPreset('today', dayKey),
    locale,
  });
  const saleRows = buildSaleRows(day);
  const finalized = saleRows.filter(({ status }) => status === 'finalized');
  return {
    dayKey,
    isActive:
      saleRows.length > 0 ||
      report.outstandingCreatedTotal > 0 ||
      report.settlementsCollectedTotal > 0 ||
      report.creditPayoutsTotal > 0 ||
      (isOwner && report.expensesTotal > 0),
    soldTotal: report.soldTotal,
    salePaymentsCollectedToday: report.salePaymentsCollectedTotal,
    outstandingCreatedToday: report.outstandingCreatedTotal,
    returnCashRefundsToday: report.returnCashRefundsTotal,
    creditPayoutsToday: report.creditPayoutsTotal,
    returnSalesCount: report.returnSalesCount,
    voidedSalesCount: report.voidedSalesCount,
    finalizedSalesCount: report.finalizedSalesCount,
    totalSoldQuantityToday: report.totalSoldQuantity,
    allSoldVariantsToday: report.topSoldVariants ?? [],
    possibleAnonymousDuplicateSalesCount: saleRows.filter(
      ({ possibleAnonymousDuplicateCount }) => possibleAnonymousDuplicateCount > 0,
    ).length,
    sales: finalized.filter(({ isReturn }) => !isReturn),
    returns: finalized.filter(({ isReturn }) => isReturn),
    voidedSales: saleRows.filter(({ status }) => status === 'voided'),
    owner: isOwner ? ownerFigures(day, report) : null,
  };
}

/**
 * A seller's phone takes the word of a reversal for the void of a settlement, since the sales that it had paid may lie
 * elsewhere. What is still owed for a sale does not depend on the store that took the money.
 */
function narrowToStore(input: TodayInput): OwnDay {
  const { records, currentStoreContext } = input;
  const { paidElsewhere } = records;
  const paymentAllocations = [...records.paymentAllocations, ...paidElsewhere.paymentAllocations];
  const own = filterToCurrentStore({ ...records, stockMovements: [], currentStoreContext });
  const isSeller = currentStoreContext?.source === 'seller-assignment';
  return {
    ...input,
    records: { ...records, ...own },
    voidedSettlementPaymentIds: new Set([
      ...records.voidedSettlementPaymentIds,
      ...(isSeller ? records.payments.flatMap((payment) => creditReversalTargetId(payment) ?? []) : []),
    ]),
    saleBalanceRows: paymentsForSales({
      saleIds: own.sales.map(({ id }) => id),
      payments: [...records.payments, ...paidElsewhere.payments],
      paymentAllocations,
    }),
    returnOffsets: paymentAllocations,
    correctedSaleIds: new Set(own.sales.map(({ correctsSaleId }) => correctsSaleId)),
  };
}

function buildSaleRows(day: OwnDay): TodaySaleRow[] {
  const { dayKey, records, returnOffsets, saleBalanceRows, locale } = day;
  const { sales, saleLines } = records;
  const salesById = new Map(sales.map((sale) => [sale.id, sale]));
  const duplicates = findAnonymousDuplicateSales({ dayKey, sales, saleLines });
  const pendingIds = pendingIdsOf('sales', day.pendingChanges);
  const rows = buildSalesHistoryRows({
    ...records,
    range: periodRangeForPreset('today', dayKey),
    staffNames: buildStaffNameDirectory(records.staffProfiles),
    saleBalanceRows,
    returnOffsets,
    locale,
  });
  return rows.flatMap((row) => {
    const sale = salesById.get(row.id);
    if (!sale) return [];
    // The row puts into words what somebody reads: a copy would read all of it.
    return Object.assign(row, {
      ...correctionOf(sale, salesById, day),
      customerId: sale.customerId,
      isPendingSync: pendingIds.has(sale.id),
      canVoid: isStanding(row),
      canCorrect: isStanding(row) && sale.originType === 'sale' && !row.isReturn,
      hasKnownFinalizer: Boolean(sale.finalizedByUsername),
      possibleAnonymousDuplicateCount: duplicates.get(sale.id) ?? 0,
    });
  });
}

const isStanding = ({ status }: SalesHistoryRow) => status === 'finalized';

function correctionOf(
  sale: Sale,
  salesById: ReadonlyMap<string, Sale>,
  { records, correctedSaleIds, locale }: OwnDay,
): Pick<TodaySaleRow, 'correctionLabel' | 'correctionAudit'> {
  if (!sale.correctsSaleId) {
    const isCorrected = correctedSaleIds.has(sale.id);
    const label = isCorrected ? translateTodayText(locale, 'today.sale.correction.source') : null;
    return { correctionLabel: label, correctionAudit: null };
  }
  const source = salesById.get(sale.correctsSaleId);
  const linesOf = ({ id }: Sale) => records.saleLines.filter(({ saleId }) => saleId === id);
  return {
    correctionLabel: translateTodayText(locale, 'today.sale.correction.replacement'),
    correctionAudit: source
      ? buildCorrectionAudit({
          source,
          replacement: sale,
          sourceLines: linesOf(source),
          replacementLines: linesOf(sale),
          ...records,
          locale,
        })
      : null,
  };
}

function ownerFigures(day: OwnDay, report: ReportSummary): TodayOwnerFigures {
  const { collectedTotal, expensesTotal, profitTotal, soldTotal } = report;
  return {
    settlementsCollectedToday: report.settlementsCollectedTotal,
    expensesTotal,
    moneyAfterExpenses: subtractSafeIntegers(collectedTotal, expensesTotal, 'Money after expenses'),
    profitAfterExpenses: subtractSafeIntegers(profitTotal, expensesTotal, 'Profit after expenses'),
    costOfGoods: subtractSafeIntegers(soldTotal, profitTotal, 'Cost of goods'),
    settlementRows: buildSettlementRows(day),
    expenseRows: report.expenseRows,
  };
}

function buildSettlementRows(day: OwnDay): TodaySettlementRow[] {
  const { dayKey, records, voidedSettlementPaymentIds, locale } = day;
  const options = { locale, paymentMethodLabels: records.paymentMethodLabels };
  const customerNameOf = customerNamer(records.customers, locale);
  const pendingIds = pendingIdsOf('payments', day.pendingChanges);
  return records.payments
    .filter(
      (payment) =>
        payment.kind === 'settlement' &&
        payment.dayKey === dayKey &&
        !voidedSettlementPaymentIds.has(payment.id) &&
        !isImportedOpeningCredit(payment),
    )
    .sort(compareNewestFirst)
    .map((payment) => ({
      paymentId: payment.id,
      isPendingSync: pendingIds.has(payment.id),
      customerId: payment.customerId ?? '',
      customerName: customerNameOf(payment.customerId),
      amountLabel: reportMoneyLabel(payment.amount, options),
      methodLabel: reportPaymentMethodLabel(payment.method, options),
      timeLabel: formatTime(payment.createdAt),
    }));
}
