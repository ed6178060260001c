import { labelStoreLocations, type StockLocation } from '../domain/records/locations';
import type { StockOverviewStore } from '../domain/records/projections';
import type { LocalCurrentStoreContext } from '../domain/records/session';
import type { StoreStoragePreference } from '../domain/records/stores';

type StoreChoice = Pick<LocalCurrentStoreContext, 'storeId'> | null;

const isActiveStore = ({ status }: StockOverviewStore) => status === 'active';

export function isPickableStockLocation({
  isActive,
  kind,
}: Pick<StockLocation, 'isActive' | 'kind'>): boolean {
  return isActive && (kind === 'store' || kind === 'warehouse-container');
}

/** Where stock may be put or taken from; a seller without a store of his own gets nothing. */
export function visibleStockLocations({
  locations,
  stores = [],
  currentStoreContext,
  isSeller,
  currentStoreSuffix,
}: {
  locations: readonly StockLocation[];
  stores?: readonly StockOverviewStore[];
  currentStoreContext: StoreChoice;
  isSeller: boolean;
  currentStoreSuffix?: string;
}): StockLocation[] {
  const storeId = currentStoreContext?.storeId ?? null;
  if (isSeller && !stores.some((store) => store.id === storeId && isActiveStore(store))) return [];
  return labelStoreLocations(locations.filter(isPickableStockLocation), stores, storeId, currentStoreSuffix);
}

/** A seller moves goods into his store or out of it, never between two other places. */
export function isTransferRouteAllowed({
  fromLocationId,
  toLocationId,
  sellerStoreLocationId,
}: {
  fromLocationId: string;
  toLocationId: string;
  /** Null for an owner. */
  sellerStoreLocationId: string | null;
}): boolean {
  if (fromLocationId === toLocationId) return false;
  return (
    sellerStoreLocationId === null ||
    fromLocationId === sellerStoreLocationId ||
    toLocationId === sellerStoreLocationId
  );
}

type OrderedLocation = Pick<StockLocation, 'sortOrder' | 'label'>;

export function compareLocationsBySortOrder(left: OrderedLocation, right: OrderedLocation): number {
  return left.sortOrder - right.sortOrder || left.label.localeCompare(right.label, 'ru');
}

/** The store itself first, then the warehouses that it uses most. */
export function sortLocationsByStorePreference({
  locations,
  stores,
  preferences,
  currentStoreContext,
}: {
  locations: readonly StockLocation[];
  stores: readonly StockOverviewStore[];
  preferences: readonly StoreStoragePreference[];
  currentStoreContext: StoreChoice;
}): StockLocation[] {
  const storeId = currentStoreContext?.storeId;
  const store = stores.find((candidate) => candidate.id === storeId && isActiveStore(candidate));
  const preferenceByLocation = new Map(
    preferences
      .filter((preference) => preference.storeId === storeId)
      .map((preference) => [preference.locationId, preference]),
  );
  /** What decides first stands first; the smaller comes before the larger. */
  const placeOf = ({ id }: StockLocation) => {
    if (id === store?.primaryStockLocationId) return [0];
    const preference = preferenceByLocation.get(id);
    return preference ? [1, preference.isQuickAccess ? 0 : 1, preference.priority] : [2];
  };
  return locations.toSorted(
    (left, right) =>
      compareNumbers(placeOf(left), placeOf(right)) || compareLocationsBySortOrder(left, right),
  );
}

function compareNumbers(left: readonly number[], right: readonly number[]): number {
  return (
    left.map((number, index) => number - (right[index] ?? 0)).find((difference) => difference !== 0) ?? 0
  );
}
