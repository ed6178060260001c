// A seller sees what lies in other stores beside his own stock. The server keeps these rows; nothing here changes them.
import type { StockLocation } from '../domain/records/locations';
import type { StockOverviewStore } from '../domain/records/projections';
import type { StockOverview } from '../store/other-stores';
import { movedStock, type ProjectedStock } from '../store/stock-balances';
import { isInCurrentStore } from '../store/store-scope';
import type { StockScope, StockSources } from './stock-figures';

export const emptyStockOverview: StockOverview = { stores: [], locations: [], levels: [], unsent: [] };

/** A seller's stock with what lies elsewhere; null when the server tells nothing of other stores. */
export function withOtherStores<Sources extends StockSources>(
  own: Sources,
  overview: StockOverview,
): (Sources & { stockScope: StockScope }) | null {
  const currentStoreId = own.currentStoreContext?.storeId;
  if (!currentStoreId || !hasStockOverviewRows(overview)) return null;
  return {
    ...own,
    stockScope: 'with-other-stores',
    stores: mergeOverviewStores(own.stores, overview),
    locations: mergeOverviewLocations(own.locations, overview),
    stockAvailabilityProjections: mergeOverviewLevelsIntoProjections({
      ownProjections: ownStock(own, currentStoreId),
      ownLocationIds: own.locations.map(({ id }) => id),
      overview,
      currentStoreId,
    }),
  };
}

/** Of the own store the server may have told nothing yet. */
function ownStock(
  { currentStoreContext, movements, stockAvailabilityProjections }: StockSources,
  currentStoreId: string,
): readonly ProjectedStock[] {
  if (stockAvailabilityProjections.length > 0) return stockAvailabilityProjections;
  return movements
    .filter((movement) => isInCurrentStore(movement, currentStoreContext))
    .map((movement) => movedStock(movement, currentStoreId));
}

function hasStockOverviewRows({ stores, locations, levels }: StockOverview): boolean {
  return stores.length + locations.length + levels.length > 0;
}

/** The own ones first. */
function mergeOverviewStores(
  ownStores: readonly StockOverviewStore[],
  overview: StockOverview,
): StockOverviewStore[] {
  return [...ownStores, ...othersInOrder(ownStores, overview.stores)];
}

export function mergeOverviewLocations(
  ownLocations: readonly StockLocation[],
  overview: StockOverview,
): StockLocation[] {
  const others = othersInOrder(ownLocations, overview.locations);
  return [
    ...ownLocations,
    ...others.map((location) => ({
      ...location,
      key: location.id,
      isSystem: false,
      createdAt: 0,
      updatedAt: 0,
    })),
  ];
}

function othersInOrder<Row extends { id: string; sortOrder: number }>(
  own: readonly { id: string }[],
  rows: readonly Row[],
): Row[] {
  const ownIds = new Set(own.map(({ id }) => id));
  return rows.filter(({ id }) => !ownIds.has(id)).sort((left, right) => left.sortOrder - right.sortOrder);
}

/** Other places count as if they belonged to the current store, so that one sum covers them all. */
export function mergeOverviewLevelsIntoProjections({
  ownProjections,
  ownLocationIds,
  overview,
  currentStoreId,
}: {
  ownProjections: readonly ProjectedStock[];
  ownLocationIds: Iterable<string>;
  overview: StockOverview;
  currentStoreId: string;
}): ProjectedStock[] {
  const ownIds = new Set(ownLocationIds);
  const pairOf = ({ locationId, variantId }: Pick<ProjectedStock, 'locationId' | 'variantId'>) =>
    `${locationId} ${variantId}`;
  // The server may count the same pieces for the store as well.
  const counted = new Set(ownProjections.map(pairOf));
  const levels = overview.levels.flatMap((level) => {
    const pair = pairOf(level);
    if (ownIds.has(level.locationId) || counted.has(pair)) return [];
    counted.add(pair);
    const { locationId, variantId, quantityOnHand } = level;
    return [{ storeId: currentStoreId, locationId, variantId, quantityOnHand }];
  });
  const movedElsewhere = overview.unsent
    .filter(({ storeId }) => storeId !== currentStoreId)
    .map((movement) => movedStock(movement, currentStoreId));
  return [...ownProjections, ...levels, ...movedElsewhere];
}
