import { addToSum } from '../domain/collections';
import { currentStockLocationId, type StockLocation } from '../domain/records/locations';
import type { StockOverviewStore } from '../domain/records/projections';
import type { LocalCurrentStoreContext } from '../domain/records/session';
import {
  type MovedPieces,
  type ProjectedStock,
  projectedStockByVariantAndLocation,
  type QuantityByLocation,
  stockBalanceByVariantAndLocation,
  warehouseContainerIds,
} from '../store/stock-balances';
import { isInCurrentStore } from '../store/store-scope';

export interface StockSources {
  currentStoreContext: Pick<LocalCurrentStoreContext, 'storeId' | 'source'> | null;
  stores: readonly StockOverviewStore[];
  locations: readonly StockLocation[];
  /** Single ones, or the sums of many. */
  movements: readonly MovedPieces[];
  stockAvailabilityProjections: readonly ProjectedStock[];
}

/** An owner's catalogue counts every store, a seller's what the server tells him, all other screens the store at work. */
export type StockScope = 'current-store' | 'with-other-stores' | 'all-visible';

/** What says how much lies where, whatever the places are called. */
export type PlacedStockSources = Pick<
  StockSources,
  'currentStoreContext' | 'movements' | 'stockAvailabilityProjections'
> & { stockScope?: StockScope | undefined };

/** Whole pieces; a variant that is missing from a map has none. */
export interface StockFigures {
  stockByVariant: ReadonlyMap<string, number>;
  storeStockByVariant: ReadonlyMap<string, number>;
  warehouseStockByVariant: ReadonlyMap<string, number>;
  stockByLocation: ReadonlyMap<string, QuantityByLocation>;
}

export interface SaleStockFigures<Movement>
  extends Pick<StockFigures, 'storeStockByVariant' | 'warehouseStockByVariant'> {
  storeLocationId: string | null;
  scopedMovements: readonly Movement[];
}

function movementsOfStore<Movement extends MovedPieces>(
  movements: readonly Movement[],
  store: StockSources['currentStoreContext'],
): readonly Movement[] {
  return store ? movements.filter((movement) => isInCurrentStore(movement, store)) : movements;
}

export function computeStoreAndWarehouseStock<Movement extends MovedPieces>(
  sources: StockSources & { movements: readonly Movement[] },
): SaleStockFigures<Movement> {
  const { currentStoreContext, movements } = sources;
  const { storeStockByVariant, warehouseStockByVariant } = resolveStockSources(sources);
  return {
    storeLocationId: currentStockLocationId(sources),
    scopedMovements: movementsOfStore(movements, currentStoreContext),
    storeStockByVariant,
    warehouseStockByVariant,
  };
}

/** In one store the server's figures win as soon as it has any. */
export function resolveStockSources({
  stockScope = 'current-store',
  ...sources
}: StockSources & { stockScope?: StockScope | undefined }): StockFigures {
  const stockByLocation = stockByVariantAndPlace({ ...sources, stockScope });
  const storeLocationIds = new Set(storeLocationIdsForScope({ ...sources, stockScope }));
  const warehouseIds = new Set(warehouseContainerIds(sources.locations));
  const stockByVariant = new Map<string, number>();
  const storeStockByVariant = new Map<string, number>();
  const warehouseStockByVariant = new Map<string, number>();
  for (const [variantId, quantities] of stockByLocation) {
    for (const [locationId, quantity] of quantities) {
      addToSum(stockByVariant, variantId, quantity, stockLabel);
      if (storeLocationIds.has(locationId)) addToSum(storeStockByVariant, variantId, quantity, stockLabel);
      if (warehouseIds.has(locationId)) addToSum(warehouseStockByVariant, variantId, quantity, stockLabel);
    }
  }
  return { stockByVariant, storeStockByVariant, warehouseStockByVariant, stockByLocation };
}

const stockLabel = 'Остаток товара';

export function stockByVariantAndPlace({
  stockScope = 'current-store',
  currentStoreContext,
  movements,
  stockAvailabilityProjections,
}: PlacedStockSources): ReadonlyMap<string, QuantityByLocation> {
  if (stockScope === 'all-visible' || !currentStoreContext)
    return stockBalanceByVariantAndLocation(movements);
  const { storeId } = currentStoreContext;
  if (storeId === null) return new Map();
  const projections = stockAvailabilityProjections.filter((projection) => projection.storeId === storeId);
  return projections.length > 0
    ? projectedStockByVariantAndLocation(projections)
    : stockBalanceByVariantAndLocation(movementsOfStore(movements, currentStoreContext));
}

/** Where stock counts as lying in a store. */
function storeLocationIdsForScope({
  stockScope,
  ...sources
}: Pick<StockSources, 'currentStoreContext' | 'stores' | 'locations'> & {
  stockScope: StockScope;
}): string[] {
  if (stockScope === 'current-store') {
    const locationId = currentStockLocationId(sources);
    return locationId === null ? [] : [locationId];
  }
  const activeStores = sources.stores.filter(({ status }) => status === 'active');
  return activeStores.length > 0
    ? [...new Set(activeStores.map(({ primaryStockLocationId }) => primaryStockLocationId))]
    : sources.locations.filter(({ kind }) => kind === 'store').map(({ id }) => id);
}
