// What can still be done with a purchase once something has come of it. The commands refuse by these rules, and the
// screens offer by them.
import type { ProcurementCargoItem, Purchase, PurchaseLine } from '../../domain/records/procurement';
import { isNotVoided } from '../../store/record-lists';
import { type LineHistory, lineTravellingQuantity } from './line-quantities';
import { lineHasCargoItems, lineHasHistory } from './purchase-lines';
import { isArchivedPurchase } from './statuses';

interface PurchaseRecords extends LineHistory {
  purchase: Purchase;
  lines: readonly PurchaseLine[];
  cargoItems: readonly ProcurementCargoItem[];
}

/** Why what was ordered can no longer be changed. */
export type LineLock = 'historical' | 'history' | 'cargo';

export function lineLock(
  lineId: string,
  { purchase, cargoItems, ...history }: Omit<PurchaseRecords, 'lines'>,
): LineLock | null {
  if (purchase.mode === 'historical') return 'historical';
  if (lineHasHistory(lineId, history)) return 'history';
  return lineHasCargoItems(lineId, cargoItems) ? 'cargo' : null;
}

/** Its supplier, mode and day stay as they are. */
export function areHeaderFieldsLocked(records: PurchaseRecords): boolean {
  const { purchase, lines } = records;
  return purchase.mode === 'historical' || lines.some(({ id }) => lineLock(id, records) !== null);
}

/** Void records are history, too. */
export function hasAccountingHistory({ receipts, shortages, corrections = [] }: LineHistory): boolean {
  return receipts.length + shortages.length + corrections.length > 0;
}

export type DeleteRefusal = 'archived' | 'historical' | 'cargo' | 'accounting';

/** Null when the purchase can be deleted. */
export function refusalToDelete({
  purchase,
  lines,
  cargoItems,
  ...history
}: PurchaseRecords): DeleteRefusal | null {
  if (isArchivedPurchase(purchase)) return 'archived';
  if (purchase.mode === 'historical' && lines.length > 0) return 'historical';
  if (cargoItems.length > 0) return 'cargo';
  return hasAccountingHistory(history) ? 'accounting' : null;
}

/** Something of it may still come out of a cargo. */
export function isTravelling({ lines, ...records }: PurchaseRecords): boolean {
  return lines.some((line) => lineTravellingQuantity({ line, ...records }) > 0);
}

/** Also of pieces that the order no longer waits for. */
export function hasCargoAllocation({ cargoItems }: Pick<PurchaseRecords, 'cargoItems'>): boolean {
  return cargoItems.some(({ allocatedQuantityPieces }) => allocatedQuantityPieces > 0);
}

/** Its pieces count in the stock, so what is owed for them can't be wiped out. */
export function hasActiveStockEffect({
  receipts,
  corrections = [],
}: Pick<LineHistory, 'receipts' | 'corrections'>): boolean {
  return (
    receipts.some(isNotVoided) || corrections.some(({ quantityDeltaPieces }) => quantityDeltaPieces !== 0)
  );
}
