// Reads the records of a period, and what they refer to. A month and more come from the copies in memory.
import { reversedSettlementId } from '../../../accounting/ledger/reversal-links';
import { findVoidedSettlementIds } from '../../../accounting/ledger/voided-payments';
import type { ReportRange } from '../../../accounting/report/report-periods';
import type { MoneyConfig } from '../../../domain/format/money';
import type { PaymentMethodLabels } from '../../../domain/records/app-settings';
import type { Customer } from '../../../domain/records/customers';
import type { Payment, PaymentAllocation } from '../../../domain/records/payments';
import type { Product, ProductVariant } from '../../../domain/records/products';
import type { BusinessStaffProfile } from '../../../domain/records/staff';
import { loadOverlayPendingChanges } from '../../../store/overlay';
import { isNotVoided, uniqueById } from '../../../store/record-lists';
import type { StoreScopedRows } from '../../../store/store-scope';
import {
  loadBusinessStaffProfiles,
  loadLocalAppSettings,
  loadLocalProducts,
  loadLocalProductVariants,
  loadRecordsBetween,
  loadRecordsWhere,
} from '../../../store/table-readers';
import { isInReportScope, type RecordScope } from '../scope/report-scope';
import { createQueryProgressTracker, type ReportLoadProgress } from './load-progress';

export interface ReportData {
  /** Of the period. Among the sales are those of other days and stores that were paid in it. */
  rows: StoreScopedRows;
  products: readonly Product[];
  variants: readonly ProductVariant[];
  customers: readonly Customer[];
  voidedSettlementPaymentIds: ReadonlySet<string>;
  /** What the period's sales were ever paid with. */
  saleBalanceRows: { payments: readonly Payment[]; paymentAllocations: readonly PaymentAllocation[] };
  /** Which older debts the period's returns have paid. */
  returnOffsets: readonly PaymentAllocation[];
  staffProfiles: readonly BusinessStaffProfile[];
  paymentMethodLabels: PaymentMethodLabels | undefined;
  moneyConfig: MoneyConfig | undefined;
}

export interface ReportDataRequest {
  range: ReportRange;
  scope: RecordScope;
  /** The figures alone need neither the names of the goods nor what is still owed on each sale. */
  figuresOnly?: boolean;
  onProgress?: (progress: ReportLoadProgress) => void;
}

export async function loadReportData({
  range: { startDayKey, endDayKey },
  scope,
  figuresOnly = false,
  onProgress,
}: ReportDataRequest): Promise<ReportData> {
  const pending = await loadOverlayPendingChanges();
  const track = createQueryProgressTracker(onProgress);
  const ofScope = <Row extends { storeId?: string | null }>(rows: readonly Row[]) =>
    rows.filter((row) => isInReportScope(row, scope));
  const unlessFigures = <Row>(read: () => Promise<readonly Row[]>) => track(figuresOnly ? [] : read());

  const everyPayment = loadRecordsBetween('payments', startDayKey, endDayKey, pending);
  const [settings, staffProfiles, products, variants, sales, payments, reversals, expenses] =
    await Promise.all([
      track(loadLocalAppSettings(pending).then((record) => (record ? [record] : []))),
      track(loadBusinessStaffProfiles()),
      unlessFigures(() => loadLocalProducts(pending)),
      unlessFigures(() => loadLocalProductVariants(pending)),
      track(loadRecordsBetween('sales', startDayKey, endDayKey, pending).then(ofScope)),
      track(everyPayment.then(ofScope)),
      // A settlement may be taken back in another store than the one that took it.
      track(everyPayment.then((rows) => rows.filter((row) => reversedSettlementId(row) !== null))),
      track(
        loadRecordsBetween('expenses', startDayKey, endDayKey, pending).then((rows) =>
          ofScope(rows).filter(isNotVoided),
        ),
      ),
    ]);

  const saleIds = idsOf(sales);
  const customerIds = [...sales, ...payments].map(({ customerId }) => customerId);
  const paidSaleIds = payments.map(({ saleId }) => saleId);
  const reversedIds = reversals.map(reversedSettlementId);
  const [saleLines, reversed, customers, allocations, paymentsOfSales, paidSales] = await Promise.all([
    track(loadRecordsWhere('saleLines', 'saleId', saleIds, pending)),
    track(loadRecordsWhere('payments', 'id', reversedIds, pending)),
    track(loadRecordsWhere('customers', 'id', customerIds, pending)),
    unlessFigures(() => loadRecordsWhere('paymentAllocations', 'saleId', saleIds, pending)),
    unlessFigures(() => loadRecordsWhere('payments', 'saleId', saleIds, pending)),
    track(loadRecordsWhere('sales', 'id', paidSaleIds, pending)),
  ]);

  const settlements = uniqueById([...reversed, ...reversals]);
  const returns = paymentsOfSales.filter(({ kind }) => kind === 'return-debt-offset');
  const [allocationsOfSettlements, allocatedPayments, returnOffsets] = await Promise.all([
    track(loadRecordsWhere('paymentAllocations', 'paymentId', idsOf(settlements), pending)),
    unlessFigures(() => loadRecordsWhere('payments', 'id', paymentIdsOf(allocations), pending)),
    unlessFigures(() => loadRecordsWhere('paymentAllocations', 'paymentId', idsOf(returns), pending)),
  ]);
  const settledSaleIds = [...settlements, ...allocationsOfSettlements].map(({ saleId }) => saleId);
  const settledSales = await track(loadRecordsWhere('sales', 'id', settledSaleIds, pending));

  return {
    rows: {
      sales: uniqueById([...sales, ...paidSales]),
      saleLines,
      payments,
      paymentAllocations: [],
      stockMovements: [],
      expenses,
    },
    products,
    variants,
    customers,
    voidedSettlementPaymentIds: findVoidedSettlementIds({
      sales: settledSales,
      payments: settlements,
      paymentAllocations: allocationsOfSettlements,
    }),
    saleBalanceRows: {
      payments: uniqueById([...allocatedPayments, ...paymentsOfSales]),
      paymentAllocations: allocations,
    },
    returnOffsets,
    staffProfiles,
    paymentMethodLabels: settings[0]?.paymentMethodLabels,
    moneyConfig: settings[0]?.moneyConfig,
  };
}

const idsOf = (rows: readonly { id: string }[]) => rows.map(({ id }) => id);
const paymentIdsOf = (allocations: readonly PaymentAllocation[]) =>
  allocations.map(({ paymentId }) => paymentId);
