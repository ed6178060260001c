import { addSafeIntegers } from '../../domain/format/integers';
import type { Purchase, PurchaseLine } from '../../domain/records/procurement';
import { type LineHistory, lineReceivedQuantity, lineShortageQuantity } from './line-quantities';

export type PurchaseLineStatus = 'pending' | 'partial' | 'received' | 'closed-shortage';
export type PurchaseStatus = 'in-transit' | 'partially-received' | 'closed';

export function purchaseLineStatus({
  line,
  ...history
}: LineHistory & { line: PurchaseLine }): PurchaseLineStatus {
  const received = lineReceivedQuantity({ purchaseLineId: line.id, ...history });
  const short = lineShortageQuantity({ purchaseLineId: line.id, ...history });
  if (received === 0 && short === 0) return 'pending';
  const resolved = addSafeIntegers(received, short, 'Resolved purchase quantity');
  if (short > 0 && resolved >= line.orderedQuantityPieces) return 'closed-shortage';
  return received >= line.orderedQuantityPieces ? 'received' : 'partial';
}

export function isOpenLineStatus(status: PurchaseLineStatus): status is 'pending' | 'partial' {
  return status === 'pending' || status === 'partial';
}

/** Put away for good; what was owed for it stays in its supplier's account. */
export function isArchivedPurchase({ archivedAt }: Pick<Purchase, 'archivedAt'>): boolean {
  return archivedAt !== null;
}

export function purchaseStatus({
  purchase,
  lines,
  ...history
}: LineHistory & { purchase: Purchase; lines: readonly PurchaseLine[] }): PurchaseStatus {
  const statuses = lines
    .filter(({ purchaseId }) => purchaseId === purchase.id)
    .map((line) => purchaseLineStatus({ line, ...history }));
  return purchaseStatusOfLines(statuses);
}

export function purchaseStatusOfLines(statuses: readonly PurchaseLineStatus[]): PurchaseStatus {
  if (statuses.every((status) => status === 'pending')) return 'in-transit';
  return statuses.some(isOpenLineStatus) ? 'partially-received' : 'closed';
}
