// Into which store goods are received, counted and moved, and what a new lot costs.
import { isCountableAmount } from '../domain/format/money';
import {
  buildStoreLocation,
  currentStockLocationId,
  defaultStoreLocationId,
  isStoreLocation,
  type StockLocation,
} from '../domain/records/locations';
import type { StockOverviewStore } from '../domain/records/projections';
import type { LocalCurrentStoreContext } from '../domain/records/session';
import { stockRefusal } from './stock-refusals';

type StoreChoice = Pick<LocalCurrentStoreContext, 'storeId' | 'source'> | null;
type OperationStore = Pick<StockOverviewStore, 'id' | 'status' | 'primaryStockLocationId'>;

const isActiveStore = ({ status }: OperationStore) => status === 'active';

/** An owner of several stores may have been given one of them without noticing. */
export function needsCurrentStoreConfirmation(
  context: StoreChoice,
  stores: readonly OperationStore[],
): boolean {
  return context?.source === 'owner-default' && stores.filter(isActiveStore).length > 1;
}

/** The store that the pieces are booked to; null where there are no stores, as in the demo. */
export function requireStockOperationStore(
  context: StoreChoice,
  stores: readonly OperationStore[],
): string | null {
  if (!context) return null;
  if (!context.storeId) throw stockRefusal('storeNotChosen');
  if (needsCurrentStoreConfirmation(context, stores)) {
    throw stockRefusal('storeNotConfirmed');
  }
  return context.storeId;
}

/**
 * Where goods may be received or counted: the place asked for, else the current store's own. Null when that is another
 * store's place, or when it is not sure which store is meant. Whether the place exists and is in use, the caller sees.
 */
export function resolveStockOperationLocation({
  locationId,
  locations,
  stores,
  currentStoreContext,
}: {
  locationId: string | null;
  locations: readonly StockLocation[];
  stores: readonly OperationStore[];
  currentStoreContext: StoreChoice;
}): string | null {
  const activeStores = stores.filter(isActiveStore);
  const ownLocationId = currentStockLocationId({ currentStoreContext, stores, locations });
  const wantedId = locationId ?? ownLocationId;
  if (!currentStoreContext) return activeStores.length > 1 ? null : wantedId;
  if (ownLocationId === null || needsCurrentStoreConfirmation(currentStoreContext, stores)) return null;
  if (wantedId === ownLocationId) return ownLocationId;
  const location = locations.find(({ id }) => id === wantedId);
  const isOtherStores =
    location?.isActive === true &&
    (isStoreLocation(location) ||
      activeStores.some(({ primaryStockLocationId }) => primaryStockLocationId === wantedId));
  return isOtherStores ? null : wantedId;
}

/** The place itself, while it is in use. In the demo the shop's own may not be stored yet: the caller then adds it. */
export function findStockOperationLocation(
  wanted: Parameters<typeof resolveStockOperationLocation>[0],
): StockLocation | null {
  const id = resolveStockOperationLocation(wanted);
  const stored = wanted.locations.find((location) => location.id === id);
  if (stored) return stored.isActive ? stored : null;
  return id === defaultStoreLocationId ? buildStoreLocation() : null;
}

/** A lot without a cost would make every later sale of it look like pure profit. */
export function assertPositiveUnitCost(unitCost: number, operation: 'receive' | 'adjustment'): void {
  if (Number.isSafeInteger(unitCost) && unitCost > 0) return;
  throw stockRefusal(operation === 'receive' ? 'receiptWithoutCost' : 'surplusWithoutCost');
}

/** A barcode that got into the wrong field: no sum over the stock could be worked out any more. */
export function assertStockValueCountable(unitCost: number, pieces: number): void {
  if (isCountableAmount(unitCost, pieces)) return;
  throw stockRefusal('costTooLarge');
}
