import { renewMapLevel } from '../../inventory/map/save-map-level';
import { renewContainerLocation } from '../../inventory/stock/location-mutators';
import { renewCorrection } from '../../procurement/commands/corrections';
import { renewEstimatedArrival, renewPurchase } from '../../procurement/commands/purchases';
import { renewReceiptVoid } from '../../procurement/commands/receipt-voids';
import { renewReceipt } from '../../procurement/commands/receipts';
import { renewShortage, renewShortageDeletion } from '../../procurement/commands/shortages';
import type { CommandRenewals } from '../../sync/exchange/renewal';

/** Refused over newer data, these are made again as they were typed. */
export const commandRenewals: CommandRenewals = {
  'purchase.save': renewPurchase,
  'purchase.set-estimated-arrival': renewEstimatedArrival,
  'purchase.receive': renewReceipt,
  'purchase.void-receipt': renewReceiptVoid,
  'purchase.record-shortage': renewShortage,
  'purchase.delete-shortage': renewShortageDeletion,
  'procurement.correct': renewCorrection,
  'location.createContainer': renewContainerLocation,
  'warehouseMap.saveLevel': renewMapLevel,
};
