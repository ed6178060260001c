import type { LocalPendingChange } from '../../domain/commands/sync-records';
import { toDayKey } from '../../domain/format/days';
import { addSafeIntegers, subtractSafeIntegers } from '../../domain/format/integers';
import {
  type ProcurementCargoItem,
  type PurchaseLine,
  type PurchaseReceipt,
  procurementCargoItemSchema,
  purchaseReceiptSchema,
} from '../../domain/records/procurement';
import { buildStockMovement, type StockMovement } from '../../domain/records/stock';
import { loadMovedPieces } from '../../store/figures/variant-stock';
import { isNotVoided } from '../../store/record-lists';
import { onHandAtLocation, stockBalanceByLot } from '../../store/stock-balances';
import { loadRecordsWhere } from '../../store/table-readers';
import type { RenewCommand } from '../../sync/exchange/renewal';
import { writeChange } from '../../sync/queue/write-change';
import { receiptCountedQuantity } from '../rules/line-quantities';
import { nextActionTimestamp } from '../rules/moments';
import { assertNoLaterReceipt } from '../rules/receipt-order';
import { refusal } from '../rules/refusal-texts';
import { isArchivedPurchase } from '../rules/statuses';
import { requireProcurementOwner } from './procurement-owner';
import {
  assertReceivedCovers,
  changedPurchase,
  type PurchaseBundle,
  requirePurchaseBundle,
  requirePurchaseLine,
} from './purchase-bundle';

export async function voidPurchaseReceipt(receiptId: string): Promise<void> {
  const { session } = await requireProcurementOwner();
  return writeChange(session, async (pendingChanges) => ({
    commands: [await voidCommand(receiptId, pendingChanges)],
    result: undefined,
  }));
}

export const renewReceiptVoid: RenewCommand<'purchase.void-receipt'> = async (
  { payload },
  pendingChanges,
) => {
  await requireProcurementOwner();
  return voidCommand(payload.receipt.id, pendingChanges);
};

async function voidCommand(receiptId: string, pendingChanges: readonly LocalPendingChange[]) {
  const [receipt] = await loadRecordsWhere('purchaseReceipts', 'id', [receiptId], pendingChanges);
  if (!receipt) throw refusal('void.gone');
  if (!isNotVoided(receipt)) throw refusal('void.repeated');
  const bundle = await requirePurchaseBundle(receipt.purchaseId, pendingChanges);
  const line = requirePurchaseLine(bundle, receipt.purchaseLineId);
  assertNoLaterReceipt({
    receipts: bundle.receipts,
    purchaseLineId: line.id,
    receiptId,
    receivedAt: receipt.receivedAt,
    createdAt: receipt.createdAt,
    refusalKey: 'void.laterFirst',
  });

  const voidedAt = nextActionTimestamp('Void timestamp', bundle.purchase.updatedAt, receipt.createdAt);
  const cargoItem = giveBackToCargo(bundle, line, receipt, voidedAt);
  const reversalMovement = await takeOutOfStock(receipt, voidedAt, pendingChanges);
  assertReceivedCovers(receipt.receivedQuantityPieces, line, bundle);
  const voidedReceipt = purchaseReceiptSchema.parse({ ...receipt, voidedAt });
  const after = {
    ...bundle,
    receipts: bundle.receipts.map((other) => (other.id === receiptId ? voidedReceipt : other)),
  };
  return {
    type: 'purchase.void-receipt',
    payload: {
      receipt: voidedReceipt,
      purchase: changedPurchase(after, voidedAt, bundle.purchase.closedAt ?? voidedAt),
      cargoItem,
      reversalMovement,
    },
    baseUpdatedAt: bundle.purchase.updatedAt,
  } as const;
}

/** Only the pieces that the order had waited for were in the cargo. Nothing travels for an archived purchase. */
function giveBackToCargo(
  { cargoItems, purchase, ...history }: PurchaseBundle,
  line: PurchaseLine,
  receipt: PurchaseReceipt,
  updatedAt: number,
): ProcurementCargoItem | null {
  if (!receipt.cargoItemId) return null;
  const item = cargoItems.find(({ id }) => id === receipt.cargoItemId);
  if (!item) throw refusal('void.cargoGone');
  const returned = isArchivedPurchase(purchase) ? 0 : receiptCountedQuantity({ line, receipt, ...history });
  return procurementCargoItemSchema.parse({
    ...item,
    allocatedQuantityPieces: addSafeIntegers(
      item.allocatedQuantityPieces,
      returned,
      'Restored cargo quantity',
    ),
    updatedAt,
  });
}

/** Null for a historical receipt, which brought nothing into stock. */
async function takeOutOfStock(
  receipt: PurchaseReceipt,
  createdAt: number,
  pendingChanges: readonly LocalPendingChange[],
): Promise<StockMovement | null> {
  const { stockMovementId, stockLotId: lotId, variantId, locationId, receivedQuantityPieces } = receipt;
  if (!stockMovementId && !lotId) return null;
  if (!stockMovementId || !lotId || !variantId || !locationId) {
    throw refusal('void.brokenLinks');
  }
  const [[received], movements] = await Promise.all([
    loadRecordsWhere('stockMovements', 'id', [stockMovementId], pendingChanges),
    loadMovedPieces([variantId], pendingChanges),
  ]);
  if (received?.variantId !== variantId) {
    throw refusal('void.movementGone');
  }
  const onHand = onHandAtLocation(movements, variantId, locationId);
  const place = { variantIds: [variantId], locationIds: [locationId], lotIds: [lotId] };
  const ofLot = stockBalanceByLot(movements, place).get(lotId) ?? 0;
  if (Math.min(onHand, ofLot) < receivedQuantityPieces) {
    throw refusal('void.goodsGone');
  }
  return buildStockMovement({
    storeId: received.storeId,
    variantId,
    locationId,
    lotId,
    dayKey: toDayKey(Date.now()),
    movementType: 'adjustment',
    quantityDelta: -receivedQuantityPieces,
    reason: 'count-correction',
    countedOnHand: subtractSafeIntegers(onHand, receivedQuantityPieces),
    createdAt,
  });
}
