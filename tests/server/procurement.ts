import type { SyncCommand } from '../../src/domain/commands/wire';
import type { ProcurementCargoItem, PurchaseReceipt } from '../../src/domain/records/procurement';
import {
  lineOpenQuantity,
  lineUnassignedQuantity,
  receiptCountedQuantity,
} from '../../src/procurement/rules/line-quantities';
import { hasCargoAllocation } from '../../src/procurement/rules/purchase-locks';
import { isArchivedPurchase } from '../../src/procurement/rules/statuses';
import { type Business, listOf, rowsOf } from './business';
import { Refusal } from './refusal';

/** Cargoes are changed apart from the purchases that they bring, so only here both are known as they are. */
export function settleCargo(business: Business, command: SyncCommand): SyncCommand {
  switch (command.type) {
    case 'purchase.receive': {
      const { receipt, cargoItem } = command.payload;
      const open = Math.max(0, lineOpenQuantity(historyOf(business, receipt.purchaseLineId)));
      const awaited = Math.min(receipt.receivedQuantityPieces, open);
      if (!cargoItem) assertUnassigned(business, receipt.purchaseLineId, awaited);
      const settled = cargoItem ? changeItem(business, cargoItem, -awaited) : cargoItem;
      return { ...command, payload: { ...command.payload, cargoItem: settled } };
    }
    case 'purchase.void-receipt': {
      const { receipt, cargoItem, purchase } = command.payload;
      if (!cargoItem) return command;
      const returned = isArchivedPurchase(purchase) ? 0 : awaitedPieces(business, receipt);
      return {
        ...command,
        payload: { ...command.payload, cargoItem: changeItem(business, cargoItem, returned) },
      };
    }
    case 'purchase.record-shortage': {
      const { purchaseLineId, quantityPieces } = command.payload.shortage;
      assertUnassigned(business, purchaseLineId, quantityPieces);
      return command;
    }
    case 'cargo.save':
      for (const item of command.payload.items) {
        const known = rowsOf(business, 'procurementCargoItems').get(item.id)?.allocatedQuantityPieces ?? 0;
        const added = item.allocatedQuantityPieces - known;
        if (added > 0) assertUnassigned(business, item.purchaseLineId, added);
      }
      return command;
    case 'purchase.archive':
    case 'purchase.archive-duplicate': {
      const cargoItems = listOf(business, 'procurementCargoItems').filter(
        ({ purchaseLineId }) =>
          rowsOf(business, 'purchaseLines').get(purchaseLineId)?.purchaseId === command.payload.purchase.id,
      );
      if (hasCargoAllocation({ cargoItems })) throw inCargo();
      return command;
    }
    default:
      return command;
  }
}

const inCargo = () => new Refusal('conflict', 'cargo-changed', 'Карго изменили на другом устройстве.');

function historyOf(business: Business, purchaseLineId: string) {
  const line = rowsOf(business, 'purchaseLines').get(purchaseLineId);
  if (!line) throw new Refusal('conflict', 'line-missing', 'Строка закупки удалена.');
  return {
    line,
    receipts: listOf(business, 'purchaseReceipts'),
    shortages: listOf(business, 'purchaseShortages'),
    corrections: listOf(business, 'procurementCorrections'),
    cargoItems: listOf(business, 'procurementCargoItems'),
  };
}

function assertUnassigned(business: Business, purchaseLineId: string, pieces: number): void {
  const history = historyOf(business, purchaseLineId);
  const purchase = rowsOf(business, 'purchases').get(history.line.purchaseId);
  if (!purchase || isArchivedPurchase(purchase)) throw inCargo();
  if (pieces > lineUnassignedQuantity(history)) throw inCargo();
}

function awaitedPieces(business: Business, receipt: PurchaseReceipt): number {
  const stored = { ...receipt, voidedAt: null };
  return receiptCountedQuantity({ ...historyOf(business, receipt.purchaseLineId), receipt: stored });
}

function changeItem(business: Business, sent: ProcurementCargoItem, pieces: number): ProcurementCargoItem {
  const stored = rowsOf(business, 'procurementCargoItems').get(sent.id);
  const allocatedQuantityPieces = (stored?.allocatedQuantityPieces ?? 0) + pieces;
  if (!stored || allocatedQuantityPieces < 0) throw inCargo();
  return { ...stored, allocatedQuantityPieces, updatedAt: sent.updatedAt };
}
