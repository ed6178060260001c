// What the business owes its suppliers, each in his own money. No account is stored: it follows each time from what was
// ordered, what came, what was missing, what was set right and what was paid. An amount above zero is owed to the
// supplier; all amounts are scaled by 10,000.
import { listsBy } from '../../domain/collections';
import { compareTexts } from '../../domain/format/collation';
import type { DayKey } from '../../domain/format/days';
import { subtractSafeIntegers } from '../../domain/format/integers';
import { multiplyMoneyAmount, sumSignedMoneyAmounts } from '../../domain/format/money';
import type {
  ProcurementCorrection,
  Purchase,
  PurchaseLine,
  Supplier,
  SupplierPayment,
  SupplierPaymentKind,
} from '../../domain/records/procurement';
import { isNotVoided } from '../../store/record-lists';
import { historyBy, type LineHistory, lineIdOf, lineOverReceipt } from '../rules/line-quantities';

interface LedgerEntry {
  /** Unique in the ledger: what kind of entry it is, and the record that it comes from. */
  id: string;
  supplierId: string;
  amountLocal: number;
  createdAt: number;
  dayKey: DayKey;
}

export interface PurchaseLedgerEntry extends LedgerEntry {
  kind: 'order' | 'over-receipt' | 'shortage' | 'correction';
  purchaseId: string;
  purchaseLineId: string;
}

export interface PaymentLedgerEntry extends LedgerEntry {
  kind: 'payment';
  purchaseId: null;
  purchaseLineId: null;
  supplierPaymentId: string;
  supplierPaymentKind: SupplierPaymentKind;
  originalPaymentId: string | null;
  canReversePayment: boolean;
}

export type SupplierLedgerEntry = PurchaseLedgerEntry | PaymentLedgerEntry;
export type SupplierLedgerEntryKind = SupplierLedgerEntry['kind'];

/** What the ledgers read; it may hold records of other suppliers. */
export interface SupplierBooks extends LineHistory {
  purchases: readonly Purchase[];
  lines: readonly PurchaseLine[];
  payments: readonly SupplierPayment[];
}

/** The receipts and shortages are those of the line. */
export function lineLedgerEntries({
  supplierId,
  purchase,
  line,
  receipts,
  shortages,
}: LineHistory & { supplierId: string; purchase: Purchase; line: PurchaseLine }): PurchaseLedgerEntry[] {
  const ofLine = { supplierId, purchaseId: line.purchaseId, purchaseLineId: line.id };
  const entries: PurchaseLedgerEntry[] = [
    {
      ...ofLine,
      id: `order:${line.id}`,
      kind: 'order',
      amountLocal: multiplyMoneyAmount(line.orderedUnitPriceLocal, line.orderedQuantityPieces),
      createdAt: line.createdAt,
      dayKey: purchase.orderedDayKey,
    },
  ];
  const { amountLocal, latestReceipt } = lineOverReceipt(line, receipts, shortages);
  if (latestReceipt !== null && amountLocal > 0) {
    entries.push({
      ...ofLine,
      id: `over-receipt:${line.id}`,
      kind: 'over-receipt',
      amountLocal,
      createdAt: latestReceipt.createdAt,
      dayKey: latestReceipt.receivedDayKey,
    });
  }
  for (const { id, purchaseId, quantityPieces, createdAt, dayKey } of shortages.filter(isNotVoided)) {
    entries.push({
      ...ofLine,
      purchaseId,
      id: `shortage:${id}`,
      kind: 'shortage',
      amountLocal: subtractSafeIntegers(
        0,
        multiplyMoneyAmount(line.orderedUnitPriceLocal, quantityPieces),
        'Supplier shortage amount',
      ),
      createdAt,
      dayKey,
    });
  }
  return entries;
}

export interface PurchaseLineContribution {
  purchaseLineId: string;
  amountLocal: number;
}

/** What each line of the purchase adds to the balance of its supplier. */
export function purchaseLineContributions({
  purchase,
  lines,
  ...history
}: LineHistory & { purchase: Purchase; lines: readonly PurchaseLine[] }): PurchaseLineContribution[] {
  const historyOf = historyBy(lineIdOf, history);
  return lines
    .filter(({ purchaseId }) => purchaseId === purchase.id)
    .map((line) => {
      const { corrections, ...received } = historyOf(line.id);
      const entries = lineLedgerEntries({ supplierId: purchase.supplierId, purchase, line, ...received });
      return {
        purchaseLineId: line.id,
        amountLocal: sumSignedMoneyAmounts([
          ...entries.map(({ amountLocal }) => amountLocal),
          ...corrections.map(({ amountLocalDelta }) => amountLocalDelta),
        ]),
      };
    });
}

/** Oldest entry first. Archived purchases stay in it: what was owed for them was owed. */
export function supplierLedger({
  supplier,
  purchases,
  lines,
  receipts,
  shortages,
  corrections = [],
  payments,
}: SupplierBooks & { supplier: Pick<Supplier, 'id'> }): SupplierLedgerEntry[] {
  const supplierId = supplier.id;
  const ownPurchases = new Map(
    purchases.filter((purchase) => purchase.supplierId === supplierId).map((row) => [row.id, row]),
  );
  const historyOf = historyBy(lineIdOf, { receipts, shortages });
  const lineEntries = lines.flatMap((line) => {
    const purchase = ownPurchases.get(line.purchaseId);
    return purchase ? lineLedgerEntries({ supplierId, purchase, line, ...historyOf(line.id) }) : [];
  });
  const purchaseOfLine = new Map(lines.map(({ id, purchaseId }) => [id, purchaseId]));
  const correctionEntries = corrections.flatMap((correction): PurchaseLedgerEntry[] => {
    const purchaseId = purchaseOfLine.get(correction.purchaseLineId) ?? correction.purchaseId;
    // One that only changes pieces moves no money.
    if (correction.amountLocalDelta === 0 || !ownPurchases.has(purchaseId)) return [];
    return [correctionEntry(correction, supplierId, purchaseId)];
  });
  const ownPayments = payments.filter((payment) => payment.supplierId === supplierId);
  const entries = [...lineEntries, ...correctionEntries, ...paymentEntries(ownPayments)];
  return entries.sort((a, b) => a.createdAt - b.createdAt || compareTexts(a.id, b.id));
}

function correctionEntry(
  { id, purchaseLineId, amountLocalDelta, createdAt, dayKey }: ProcurementCorrection,
  supplierId: string,
  purchaseId: string,
): PurchaseLedgerEntry {
  return {
    id: `correction:${id}`,
    supplierId,
    kind: 'correction',
    amountLocal: amountLocalDelta,
    createdAt,
    dayKey,
    purchaseId,
    purchaseLineId,
  };
}

function paymentEntries(payments: readonly SupplierPayment[]): PaymentLedgerEntry[] {
  const reversedIds = new Set(payments.map(({ originalPaymentId }) => originalPaymentId));
  return payments.map((payment) => ({
    id: `payment:${payment.id}`,
    supplierId: payment.supplierId,
    kind: 'payment',
    amountLocal: subtractSafeIntegers(0, paidAmount(payment), 'Supplier payment amount'),
    createdAt: payment.createdAt,
    dayKey: payment.dayKey,
    purchaseId: null,
    purchaseLineId: null,
    supplierPaymentId: payment.id,
    supplierPaymentKind: payment.kind,
    originalPaymentId: payment.originalPaymentId,
    canReversePayment: payment.kind === 'payment' && !reversedIds.has(payment.id),
  }));
}

/** A reversal takes the money back. */
export function paidAmount({ kind, amountLocal }: Pick<SupplierPayment, 'kind' | 'amountLocal'>): number {
  return kind === 'reversal' ? -amountLocal : amountLocal;
}

/** The ledgers of many suppliers from one pass over their books, in the order of the suppliers. */
export function supplierLedgersBySupplier({
  suppliers,
  purchases,
  lines,
  payments,
  ...history
}: SupplierBooks & { suppliers: readonly Pick<Supplier, 'id'>[] }): Map<string, SupplierLedgerEntry[]> {
  const supplierOfPurchase = new Map(purchases.map(({ id, supplierId }) => [id, supplierId]));
  const supplierOfLine = new Map(
    lines.map(({ id, purchaseId }) => [id, supplierOfPurchase.get(purchaseId)] as const),
  );
  const purchasesOf = listsBy(purchases, ({ supplierId }) => supplierId);
  const linesOf = listsBy(lines, ({ id }) => supplierOfLine.get(id));
  const historyOf = historyBy(({ purchaseLineId }) => supplierOfLine.get(purchaseLineId), history);
  const paymentsOf = listsBy(payments, ({ supplierId }) => supplierId);
  return new Map(
    suppliers.map((supplier) => [
      supplier.id,
      supplierLedger({
        supplier,
        purchases: purchasesOf(supplier.id),
        lines: linesOf(supplier.id),
        payments: paymentsOf(supplier.id),
        ...historyOf(supplier.id),
      }),
    ]),
  );
}
