import type { LocalCurrentStoreContext } from '../../domain/records/session';
import { posDatabase } from '../../store/database';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { onHandAtLocation } from '../../store/stock-balances';
import { computeCurrentStoreContext, currentStoreTables } from '../../store/store-context';
import { loadLocalStockLocations, loadLocalStores, loadRecordsWhere } from '../../store/table-readers';
import { findStockOperationLocation } from '../operation-store';
import { stockRefusal } from '../stock-refusals';

/** What a count was computed from. */
export interface StockAdjustPrecondition {
  storeContext: LocalCurrentStoreContext | null;
  variantId: string;
  locationId: string;
  observedOnHand: number;
}

/** A snapshot from the server takes no turn: it may have changed the stock since the count was prepared. */
export function checkAdjustPrecondition(expected: StockAdjustPrecondition) {
  return {
    tables: [...currentStoreTables, posDatabase.stockLocations, posDatabase.stockMovements],
    run: async () => {
      const { variantId, locationId } = expected;
      const pendingChanges = await loadOverlayPendingChanges();
      const [currentStoreContext, locations, stores, movements] = await Promise.all([
        computeCurrentStoreContext(),
        loadLocalStockLocations(pendingChanges),
        loadLocalStores(pendingChanges),
        loadRecordsWhere('stockMovements', 'variantId', [variantId], pendingChanges),
      ]);
      const location = findStockOperationLocation({ locationId, locations, stores, currentStoreContext });
      if (!location || !isSameStoreContext(currentStoreContext, expected.storeContext)) {
        throw stockRefusal('storeChangedDuringCount');
      }
      if (onHandAtLocation(movements, variantId, locationId) !== expected.observedOnHand) {
        throw stockRefusal('changedDuringCount');
      }
    },
  };
}

const comparedContextFields = [
  'id',
  'businessId',
  'membershipId',
  'userId',
  'deviceId',
  'storeId',
  'scopeEpoch',
] as const;

function isSameStoreContext(
  left: LocalCurrentStoreContext | null,
  right: LocalCurrentStoreContext | null,
): boolean {
  return comparedContextFields.every((field) => left?.[field] === right?.[field]);
}
