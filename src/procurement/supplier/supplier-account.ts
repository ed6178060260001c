// One supplier's account: every entry with the balance after it, and what was ordered from him.
import { listsBy } from '../../domain/collections';
import type { DayKey } from '../../domain/format/days';
import { addSafeIntegers } from '../../domain/format/integers';
import type { Purchase, Supplier, SupplierPaymentKind } from '../../domain/records/procurement';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { loadRecordsWhere } from '../../store/table-readers';
import {
  type SupplierBooks,
  type SupplierLedgerEntry,
  type SupplierLedgerEntryKind,
  supplierLedger,
} from '../ledger/supplier-ledger';
import { orderedTotal, sumLedgerAmounts } from '../rules/amounts';
import { historyBy } from '../rules/line-quantities';
import { sortPurchasesNewestFirst } from '../rules/purchase-lines';
import {
  isOpenLineStatus,
  type PurchaseStatus,
  purchaseLineStatus,
  purchaseStatusOfLines,
} from '../rules/statuses';

export interface SupplierLedgerRowView {
  id: string;
  kind: SupplierLedgerEntryKind;
  amountLocal: number;
  runningBalanceLocal: number;
  dayKey: DayKey;
  purchaseId: string | null;
  supplierPaymentId: string | null;
  supplierPaymentKind: SupplierPaymentKind | null;
  canReversePayment: boolean;
}

export interface SupplierPurchaseRowView
  extends Pick<
    Purchase,
    'id' | 'orderedDayKey' | 'estimatedArrivalDayKey' | 'note' | 'mode' | 'archivedAt' | 'archiveReason'
  > {
  status: PurchaseStatus;
  lineCount: number;
  /** Lines that nothing more is to come for. */
  receivedLineCount: number;
  totalOrderedLocal: number;
}

export interface SupplierAccountView {
  supplier: Supplier;
  ledgerRows: SupplierLedgerRowView[];
  purchaseCount: number;
  balanceLocal: number;
  purchases: SupplierPurchaseRowView[];
}

/** Null when there is no such supplier. */
export async function loadSupplierAccount(supplierId: string): Promise<SupplierAccountView | null> {
  const pendingChanges = await loadOverlayPendingChanges();
  const [[supplier], purchases, payments] = await Promise.all([
    loadRecordsWhere('suppliers', 'id', [supplierId], pendingChanges),
    loadRecordsWhere('purchases', 'supplierId', [supplierId], pendingChanges),
    loadRecordsWhere('supplierPayments', 'supplierId', [supplierId], pendingChanges),
  ]);
  if (!supplier) return null;
  const purchaseIds = purchases.map(({ id }) => id);
  const [lines, receipts, shortages, corrections] = await Promise.all([
    loadRecordsWhere('purchaseLines', 'purchaseId', purchaseIds, pendingChanges),
    loadRecordsWhere('purchaseReceipts', 'purchaseId', purchaseIds, pendingChanges),
    loadRecordsWhere('purchaseShortages', 'purchaseId', purchaseIds, pendingChanges),
    loadRecordsWhere('procurementCorrections', 'purchaseId', purchaseIds, pendingChanges),
  ]);
  return supplierAccountView(supplier, { purchases, lines, receipts, shortages, corrections, payments });
}

/** The books are the supplier's own. */
export function supplierAccountView(supplier: Supplier, books: Required<SupplierBooks>): SupplierAccountView {
  const entries = supplierLedger({ supplier, ...books });
  return {
    supplier,
    ledgerRows: withRunningBalance(entries),
    purchaseCount: books.purchases.length,
    balanceLocal: sumLedgerAmounts(entries),
    purchases: purchaseRows(books),
  };
}

function withRunningBalance(entries: readonly SupplierLedgerEntry[]): SupplierLedgerRowView[] {
  let runningBalanceLocal = 0;
  return entries.map((entry) => {
    runningBalanceLocal = addSafeIntegers(runningBalanceLocal, entry.amountLocal, 'Supplier running balance');
    const isPayment = entry.kind === 'payment';
    return {
      id: entry.id,
      kind: entry.kind,
      amountLocal: entry.amountLocal,
      runningBalanceLocal,
      dayKey: entry.dayKey,
      purchaseId: entry.purchaseId,
      supplierPaymentId: isPayment ? entry.supplierPaymentId : null,
      supplierPaymentKind: isPayment ? entry.supplierPaymentKind : null,
      canReversePayment: isPayment && entry.canReversePayment,
    };
  });
}

function purchaseRows(books: Required<SupplierBooks>): SupplierPurchaseRowView[] {
  const linesOf = listsBy(books.lines, purchaseIdOf);
  const historyOf = historyBy(purchaseIdOf, books);
  return sortPurchasesNewestFirst(books.purchases).map((purchase) => {
    const lines = linesOf(purchase.id);
    const history = historyOf(purchase.id);
    const statuses = lines.map((line) => purchaseLineStatus({ line, ...history }));
    return {
      id: purchase.id,
      orderedDayKey: purchase.orderedDayKey,
      estimatedArrivalDayKey: purchase.estimatedArrivalDayKey,
      note: purchase.note,
      mode: purchase.mode,
      archivedAt: purchase.archivedAt,
      archiveReason: purchase.archiveReason,
      status: purchaseStatusOfLines(statuses),
      lineCount: lines.length,
      receivedLineCount: statuses.filter((status) => !isOpenLineStatus(status)).length,
      totalOrderedLocal: orderedTotal(lines),
    };
  });
}

const purchaseIdOf = ({ purchaseId }: { purchaseId: string }) => purchaseId;
