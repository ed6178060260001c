import { sumSafeIntegers } from '../../domain/format/integers';
import type { StockOverviewStore } from '../../domain/records/projections';
import type { CatalogLocationOption } from './catalog-location-options';

/** A line of the stock column: one store, or all warehouses together. */
export interface CatalogStockGroup {
  id: string;
  kind: 'store' | 'warehouses';
  label: string;
  /** Null where a store has none, and for warehouses. */
  color: string | null;
  locationIds: readonly string[];
}

export const storeGroupId = (storeId: string) => `store:${storeId}`;

export function buildCatalogStockGroups({
  locations,
  stores,
  warehouseLabel,
}: {
  locations: readonly CatalogLocationOption[];
  stores: readonly StockOverviewStore[];
  warehouseLabel: string;
}): CatalogStockGroup[] {
  const locationIds = new Set(locations.map(({ id }) => id));
  const shownStores = stores
    .filter(
      ({ status, primaryStockLocationId }) => status === 'active' && locationIds.has(primaryStockLocationId),
    )
    .sort((left, right) => left.sortOrder - right.sortOrder || left.name.localeCompare(right.name, 'ru'));
  const storeLocationIds = new Set(shownStores.map(({ primaryStockLocationId }) => primaryStockLocationId));
  const otherStoreLocations = locations.filter(
    ({ id, kind }) => kind === 'store' && !storeLocationIds.has(id),
  );
  const warehouseIds = locations.filter(({ kind }) => kind === 'warehouse-container').map(({ id }) => id);
  return [
    ...shownStores.map((store) => ({
      id: storeGroupId(store.id),
      kind: 'store' as const,
      label: store.name,
      color: store.color,
      locationIds: [store.primaryStockLocationId],
    })),
    ...otherStoreLocations.map(({ id, label }) => ({
      id: `store-location:${id}`,
      kind: 'store' as const,
      label,
      color: null,
      locationIds: [id],
    })),
    ...(warehouseIds.length === 0
      ? []
      : [
          {
            id: 'warehouses',
            kind: 'warehouses' as const,
            label: warehouseLabel,
            color: null,
            locationIds: warehouseIds,
          },
        ]),
  ];
}

export type CountedStockGroup = CatalogStockGroup & { quantity: number };

export function withGroupQuantities({
  onHandByLocationId,
  groups,
}: {
  onHandByLocationId: Readonly<Record<string, number>>;
  groups: readonly CatalogStockGroup[];
}): CountedStockGroup[] {
  return groups.map((group) => ({
    ...group,
    quantity: sumSafeIntegers(
      group.locationIds.map((id) => onHandByLocationId[id] ?? 0),
      `Catalog stock summary for ${group.label}`,
    ),
  }));
}
