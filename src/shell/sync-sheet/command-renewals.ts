import { renewMapLevel } from '../../inventory/map/save-map-level';
import { renewContainerLocation } from '../../inventory/stock/location-mutators';
import { renewPurchase } from '../../procurement/commands/purchases';
import { renewReceipt } from '../../procurement/commands/receipts';
import type { CommandRenewals } from '../../sync/exchange/resend';

/** Refused over newer data, these are made again as they were typed. */
export const commandRenewals: CommandRenewals = {
  'purchase.save': renewPurchase,
  'purchase.receive': renewReceipt,
  'location.createContainer': renewContainerLocation,
  'warehouseMap.saveLevel': renewMapLevel,
};
