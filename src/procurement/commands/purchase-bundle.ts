import type { CommandType } from '../../domain/commands/command-payloads';
import type { LocalPendingChange } from '../../domain/commands/sync-records';
import {
  type ProcurementCargoItem,
  type ProcurementCorrection,
  type Purchase,
  type PurchaseLine,
  type PurchaseReceipt,
  type PurchaseShortage,
  purchaseSchema,
} from '../../domain/records/procurement';
import { findBlockingMutationsForRecords } from '../../store/blocked-records';
import { isNotVoided } from '../../store/record-lists';
import { loadRecordsWhere, loadRecordsWhereEither } from '../../store/table-readers';
import type { MadeCommand } from '../../sync/exchange/renewal';
import { lineReceivedQuantity } from '../rules/line-quantities';
import { refusal } from '../rules/refusal-texts';
import { purchaseStatus } from '../rules/statuses';

/** A purchase with all that hangs on it, void records too. */
export interface PurchaseBundle {
  purchase: Purchase;
  lines: PurchaseLine[];
  receipts: PurchaseReceipt[];
  shortages: PurchaseShortage[];
  corrections: ProcurementCorrection[];
  cargoItems: ProcurementCargoItem[];
}

export async function loadPurchaseBundle(
  purchaseId: string,
  pendingChanges: readonly LocalPendingChange[],
): Promise<PurchaseBundle | null> {
  const [purchase] = await loadRecordsWhere('purchases', 'id', [purchaseId], pendingChanges);
  if (!purchase) return null;
  const lines = await loadRecordsWhere('purchaseLines', 'purchaseId', [purchaseId], pendingChanges);
  const purchaseLineId = lines.map(({ id }) => id);
  const links = { purchaseId: [purchaseId], purchaseLineId };
  const [receipts, shortages, corrections, cargoItems] = await Promise.all([
    loadRecordsWhereEither('purchaseReceipts', links, pendingChanges),
    loadRecordsWhereEither('purchaseShortages', links, pendingChanges),
    loadRecordsWhereEither('procurementCorrections', links, pendingChanges),
    loadRecordsWhere('procurementCargoItems', 'purchaseLineId', purchaseLineId, pendingChanges),
  ]);
  return { purchase, lines, receipts, shortages, corrections, cargoItems };
}

export async function requirePurchaseBundle(
  purchaseId: string,
  pendingChanges: readonly LocalPendingChange[],
): Promise<PurchaseBundle> {
  const bundle = await loadPurchaseBundle(purchaseId, pendingChanges);
  if (!bundle) throw refusal('purchase.gone');
  return bundle;
}

export function requirePurchaseLine({ lines }: PurchaseBundle, lineId: string): PurchaseLine {
  const line = lines.find(({ id }) => id === lineId);
  if (!line) throw refusal('purchase.lineGone');
  return line;
}

/** The purchase as a change at this time leaves it, given all that then hangs on it. */
export function changedPurchase(after: PurchaseBundle, updatedAt: number, closedAt = updatedAt): Purchase {
  const isClosed = purchaseStatus(after) === 'closed';
  return purchaseSchema.parse({ ...after.purchase, updatedAt, closedAt: isClosed ? closedAt : null });
}

/** Corrections may have taken pieces that another receipt had brought: then the opposite one has to come first. */
export function assertReceivedCovers(
  removedPieces: number,
  { id: purchaseLineId }: PurchaseLine,
  bundle: PurchaseBundle,
): void {
  if (removedPieces > 0 && removedPieces > lineReceivedQuantity({ purchaseLineId, ...bundle })) {
    throw refusal('correction.aboveReceived');
  }
}

type BookedRow = Pick<PurchaseReceipt, 'id'> & { purchaseLineId: string | null; voidedAt?: number | null };

/** What the line had when a record was booked on it, and what of it was taken back by then; it stays with the command. */
export function bookedSoFar(rows: readonly BookedRow[], line: PurchaseLine) {
  const ofLine = rows.filter((row) => row.purchaseLineId === line.id);
  const takenBack = ofLine.filter((row) => !isNotVoided(row));
  return { bookedIds: ofLine.map(({ id }) => id), takenBackIds: takenBack.map(({ id }) => id) };
}

/** What the server has refused to take back may be what is booked now: first it is decided whether it stays. */
export async function assertNoneInDoubt({ bookedIds }: ReturnType<typeof bookedSoFar>): Promise<void> {
  if ((await findBlockingMutationsForRecords(bookedIds)).length > 0) throw refusal('purchase.inDoubt');
}

/**
 * What stands on the same line now and did not when a refused record was made: others have booked it since, or the server
 * has refused to take it back. It may be the same pieces: sent again unseen, they would be there twice.
 */
export function bookedMeanwhile<Row extends BookedRow>(
  rows: readonly Row[],
  made: Pick<BookedRow, 'id' | 'purchaseLineId'>,
  { basis }: Pick<MadeCommand<CommandType>, 'basis'>,
  canBeSame = (_ofOthers: Row) => true,
): Row[] {
  // Commands of older versions don't tell what they knew: whatever the line has may be the same goods.
  const { bookedIds = [], takenBackIds = [] } = (basis ?? {}) as Partial<ReturnType<typeof bookedSoFar>>;
  return rows
    .filter((row) => row.purchaseLineId === made.purchaseLineId && row.id !== made.id && isNotVoided(row))
    .filter((row) => takenBackIds.includes(row.id) || (!bookedIds.includes(row.id) && canBeSame(row)));
}
