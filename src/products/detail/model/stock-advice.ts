// How things stand with a product's stock, and what to do about it first.
import type { ProductDetailSummary } from '../../../catalog/summary/product-detail-summary';
import type { RoleCapabilities } from '../../../session/roles';

const lowStockLimit = 5;

export type StockStatus = 'out' | 'storeOut' | 'low' | 'available';

/** Whether there is a variant that can be received, counted and moved. */
export function canMoveStock({ isArchived, variantRows }: ProductDetailSummary): boolean {
  return !isArchived && variantRows.some(({ isActive }) => isActive);
}

/** The store where the user is, nameless where there is only one, as in the demo. */
export function currentStoreOf({
  locationRows,
  storeOnHand,
}: Pick<ProductDetailSummary, 'locationRows' | 'storeOnHand'>): { name: string | null; onHand: number } {
  const row = locationRows.find(({ isCurrentStore }) => isCurrentStore);
  return { name: row?.storeName ?? null, onHand: row?.quantity ?? storeOnHand };
}

export function productStockStatus(summary: ProductDetailSummary): StockStatus {
  const { totalOnHand } = summary;
  const storeOnHand = currentStoreOf(summary).onHand;
  if (totalOnHand <= 0) return 'out';
  if (storeOnHand <= 0) return 'storeOut';
  return Math.min(storeOnHand, totalOnHand) <= lowStockLimit ? 'low' : 'available';
}

export interface PrimaryAction {
  action: 'receive' | 'transfer';
  /** Why it is urgent. */
  need: 'empty' | 'low';
}

/** Null when nothing is urgent, or when the user may not do what is. */
export function productPrimaryAction(
  summary: ProductDetailSummary,
  { canReceiveInventory, canDirectTransferInventory }: RoleCapabilities,
): PrimaryAction | null {
  const urgent = canMoveStock(summary) ? mostUrgentAction(summary) : null;
  const isAllowed = urgent?.action === 'receive' ? canReceiveInventory : canDirectTransferInventory;
  return isAllowed ? urgent : null;
}

function mostUrgentAction(summary: ProductDetailSummary): PrimaryAction | null {
  const { totalOnHand, warehouseOnHand } = summary;
  const storeOnHand = currentStoreOf(summary).onHand;
  if (totalOnHand <= 0) return { action: 'receive', need: 'empty' };
  if (storeOnHand <= lowStockLimit && warehouseOnHand > 0) {
    return { action: 'transfer', need: storeOnHand <= 0 ? 'empty' : 'low' };
  }
  return storeOnHand > 0 && totalOnHand <= lowStockLimit ? { action: 'receive', need: 'low' } : null;
}
