// One purchase as its page shows it: how much of every line has come, and what can still be done about it.
import { listsBy } from '../../../domain/collections';
import type { DayKey } from '../../../domain/format/days';
import { sumSafeIntegers } from '../../../domain/format/integers';
import type {
  ProcurementCargo,
  ProcurementCargoItem,
  ProcurementCorrection,
  PurchaseLine,
  PurchaseReceipt,
  PurchaseShortage,
  Supplier,
  SupplierCurrency,
  SupplierPayment,
} from '../../../domain/records/procurement';
import { isNotVoided } from '../../../store/record-lists';
import { awaitsEdit } from '../../../sync/queue/mutations';
import type { DisplayedMutation } from '../../../sync/status/mutation-card';
import { type CatalogueMerges, mergedLinksOf } from '../../commands/catalogue-merges';
import type { PurchaseBundle } from '../../commands/purchase-bundle';
import { purchaseLineContributions } from '../../ledger/supplier-ledger';
import {
  compareReceiptOrder,
  historyBy,
  lineIdOf,
  lineOpenQuantity,
  lineReceivedQuantity,
  lineShortageQuantity,
  lineTravellingQuantity,
} from '../../rules/line-quantities';
import { isOverdueOn } from '../../rules/moments';
import { sortPurchaseLinesByCreation } from '../../rules/purchase-lines';
import {
  areHeaderFieldsLocked,
  type DeleteRefusal,
  hasAccountingHistory,
  hasActiveStockEffect,
  isTravelling,
  type LineLock,
  lineLock,
  refusalToDelete,
} from '../../rules/purchase-locks';
import {
  isArchivedPurchase,
  type PurchaseLineStatus,
  type PurchaseStatus,
  purchaseLineStatus,
  purchaseStatus,
} from '../../rules/statuses';
import { type PurchaseTimelineRow, purchaseTimeline } from './purchase-timeline';

/** Everything that is read for the page. */
export interface PurchaseDetailRecords {
  bundle: PurchaseBundle;
  /** Null when he is not on the device. */
  supplier: Supplier | null;
  payments: readonly SupplierPayment[];
  cargoes: readonly ProcurementCargo[];
  /** Refused commands that touch the purchase, a line of it or what of it is in a cargo. */
  blockingMutations: readonly DisplayedMutation[];
  merges: CatalogueMerges;
  locationLabels: ReadonlyMap<string, string>;
}

export interface PurchaseDetailLineRow {
  line: PurchaseLine;
  status: PurchaseLineStatus;
  receivedQuantity: number;
  shortageQuantity: number;
  remainingQuantity: number;
  /** What still travels in cargo. */
  cargoQuantity: number;
  receipts: readonly PurchaseReceipt[];
  corrections: readonly ProcurementCorrection[];
  /** Without those that were taken back. */
  shortages: readonly PurchaseShortage[];
  cargoItems: readonly ProcurementCargoItem[];
  lock: LineLock | null;
  canDeleteLine: boolean;
  /** Has become part of another. */
  hasMergedProduct: boolean;
  hasMergedVariant: boolean;
}

interface QuantityTotals {
  totalOrderedQuantity: number;
  /** Corrections are counted apart. */
  totalReceivedQuantity: number;
  totalCorrectionQuantity: number;
  totalShortageQuantity: number;
  /** Parts of 1, of what was ordered. */
  receivedShare: number;
  shortageShare: number;
}

export interface PurchaseDetailView extends PurchaseDetailRecords, QuantityTotals {
  status: PurchaseStatus;
  lineRows: readonly PurchaseDetailLineRow[];
  timelineRows: readonly PurchaseTimelineRow[];
  isArchived: boolean;
  isSyncBlocked: boolean;
  /** What only waits for an edit does not keep it from being saved. */
  isEditBlocked: boolean;
  /** Void records are history, too. */
  hasAccountingHistory: boolean;
  /** Null when the purchase can be deleted. */
  deleteRefusal: DeleteRefusal | 'sync' | null;
  isTravelling: boolean;
  hasActiveStockEffect: boolean;
  archiveOffered: boolean;
  /** Its supplier, mode and day stay as they are. */
  headerFieldsLocked: boolean;
  /** What the purchase adds to the balance of its supplier. */
  supplierContribution: number;
  supplierCurrency: SupplierCurrency;
}

export function purchaseDetailView(records: PurchaseDetailRecords): PurchaseDetailView {
  const { bundle, supplier } = records;
  const isArchived = isArchivedPurchase(bundle.purchase);
  const isSyncBlocked = records.blockingMutations.length > 0;
  const lineRows = purchaseLineRows(records, { canChange: !isArchived && !isSyncBlocked });
  const deleteRefusal = isSyncBlocked && !isArchived ? 'sync' : refusalToDelete(bundle);
  const isOnTheRoad = isTravelling(bundle);
  return {
    ...records,
    status: purchaseStatus(bundle),
    lineRows,
    timelineRows: purchaseTimeline(bundle, records.payments),
    ...quantityTotals(bundle),
    isArchived,
    isSyncBlocked,
    isEditBlocked: !records.blockingMutations.every(awaitsEdit),
    hasAccountingHistory: hasAccountingHistory(bundle),
    deleteRefusal,
    isTravelling: isOnTheRoad,
    hasActiveStockEffect: hasActiveStockEffect(bundle),
    archiveOffered: !isArchived && deleteRefusal !== null && !isSyncBlocked && !isOnTheRoad,
    headerFieldsLocked: areHeaderFieldsLocked(bundle),
    supplierContribution: sumSafeIntegers(
      purchaseLineContributions(bundle).map(({ amountLocal }) => amountLocal),
      'Purchase supplier contribution',
    ),
    supplierCurrency: supplier?.currency ?? 'CNY',
  };
}

function quantityTotals({ lines, receipts, shortages, corrections }: PurchaseBundle): QuantityTotals {
  const totalOrderedQuantity = sumSafeIntegers(
    lines.map((line) => line.orderedQuantityPieces),
    'Purchase ordered quantity',
  );
  const totalReceivedQuantity = sumSafeIntegers(
    receipts.filter(isNotVoided).map((receipt) => receipt.receivedQuantityPieces),
    'Purchase received quantity',
  );
  const totalShortageQuantity = sumSafeIntegers(
    shortages.filter(isNotVoided).map((shortage) => shortage.quantityPieces),
    'Purchase shortage quantity',
  );
  const shareOf = (quantity: number) => quantity / Math.max(totalOrderedQuantity, 1);
  return {
    totalOrderedQuantity,
    totalReceivedQuantity,
    totalCorrectionQuantity: sumSafeIntegers(
      corrections.map((correction) => correction.quantityDeltaPieces),
      'Purchase correction quantity',
    ),
    totalShortageQuantity,
    receivedShare: shareOf(totalReceivedQuantity),
    shortageShare: shareOf(totalShortageQuantity),
  };
}

function purchaseLineRows(
  { bundle, merges }: PurchaseDetailRecords,
  { canChange }: { canChange: boolean },
): PurchaseDetailLineRow[] {
  const { purchase, lines } = bundle;
  const historyOf = historyBy(lineIdOf, bundle);
  const cargoItemsOf = listsBy(bundle.cargoItems, lineIdOf);
  return sortPurchaseLinesByCreation(lines).map((line) => {
    const { corrections, shortages: allShortages, ...booked } = historyOf(line.id);
    // The newest first: only that one can be taken back.
    const receipts = booked.receipts.toSorted((a, b) => compareReceiptOrder(b, a));
    const cargoItems = cargoItemsOf(line.id);
    const shortages = allShortages.filter(isNotVoided);
    const history = { purchaseLineId: line.id, receipts, shortages, corrections };
    const lock = lineLock(line.id, { purchase, receipts, shortages: allShortages, corrections, cargoItems });
    return {
      line,
      status: purchaseLineStatus({ line, ...history }),
      receivedQuantity: lineReceivedQuantity(history),
      shortageQuantity: lineShortageQuantity(history),
      remainingQuantity: Math.max(lineOpenQuantity({ line, ...history }), 0),
      cargoQuantity: lineTravellingQuantity({ line, cargoItems, ...history }),
      receipts,
      corrections,
      shortages,
      cargoItems,
      lock,
      canDeleteLine: canChange && lock === null && lines.length > 1,
      ...mergedLinksOf(line, merges),
    };
  });
}

export function isArrivalOverdue(
  { bundle: { purchase }, status }: PurchaseDetailView,
  today: DayKey,
): boolean {
  return status !== 'closed' && isOverdueOn(purchase.estimatedArrivalDayKey, today);
}
