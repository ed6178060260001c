import { formatCount } from '../../domain/format/numbers';
import {
  defaultStoreLocationId,
  isStoreLocation,
  labelStoreLocations,
  type StockLocation,
} from '../../domain/records/locations';
import type { UiLocale } from '../../domain/text/translate';
import { locationPointUnitForms } from '../../domain/text/unit-forms';
import type { CatalogStatusFilter } from '../rows/catalog-rows';
import type { CatalogPlaces } from '../rows/product-catalog-data';
import { translateProductsText } from './product-list-texts';

/** A place that the list can be narrowed to. */
export type CatalogLocationOption = Pick<StockLocation, 'id' | 'label' | 'kind'>;

export function catalogLocationOptions(places: CatalogPlaces, locale: UiLocale): CatalogLocationOption[] {
  return labelCatalogLocations(visibleLocations(places), places, locale);
}

export function labelCatalogLocations(
  locations: readonly StockLocation[],
  { stores, currentStoreContext }: Pick<CatalogPlaces, 'stores' | 'currentStoreContext'>,
  locale: UiLocale,
): StockLocation[] {
  const storeLocationIds = new Set(
    stores.filter(({ status }) => status === 'active').map((store) => store.primaryStockLocationId),
  );
  return labelStoreLocations(
    locations,
    stores,
    currentStoreContext?.storeId,
    translateProductsText(locale, 'mobileProducts.location.currentSuffix'),
  ).map((location) =>
    location.id === defaultStoreLocationId && !storeLocationIds.has(location.id)
      ? { ...location, label: translateProductsText(locale, 'mobileProducts.location.systemStore') }
      : location,
  );
}

function visibleLocations({
  locations,
  stores,
  currentStoreContext,
  storeLocationAccess,
  canViewAll,
}: CatalogPlaces): StockLocation[] {
  const active = locations.filter(({ isActive }) => isActive);
  const storeId = currentStoreContext?.storeId;
  if (canViewAll || !storeId) return active;
  const store = stores.find(({ id, status }) => id === storeId && status === 'active');
  if (!store) return [];
  const viewable = new Set([
    store.primaryStockLocationId,
    ...storeLocationAccess
      .filter((access) => access.storeId === storeId && access.canViewStock)
      .map(({ locationId }) => locationId),
  ]);
  return active.filter(({ id }) => viewable.has(id));
}

/** Goods are received into the current store or a warehouse, never into another store. */
export function stockEntryLocations({
  locations,
  stores,
  currentStoreContext,
}: Pick<CatalogPlaces, 'locations' | 'stores' | 'currentStoreContext'>): StockLocation[] {
  const active = locations.filter(({ isActive }) => isActive);
  if (!currentStoreContext || stores.length === 0) return active;
  const activeStores = stores.filter(({ status }) => status === 'active');
  const store = activeStores.find(({ id }) => id === currentStoreContext.storeId);
  if (!store) return [];
  const storeLocationIds = activeStores.map(({ primaryStockLocationId }) => primaryStockLocationId);
  return active.filter(
    (location) =>
      location.id === store.primaryStockLocationId ||
      (!isStoreLocation(location) && !storeLocationIds.includes(location.id)),
  );
}

/** The places named by the address; null when it names none that there is. */
export function selectedCatalogLocationIds(
  options: readonly CatalogLocationOption[],
  named: readonly string[],
): string[] | null {
  const selected = options.map(({ id }) => id).filter((id) => named.includes(id));
  return selected.length > 0 ? selected : null;
}

export function catalogLocationLabel(
  options: readonly CatalogLocationOption[],
  selectedIds: readonly string[] | null,
  locale: UiLocale,
): string {
  if (selectedIds === null) return translateProductsText(locale, 'mobileProducts.location.allProducts');
  if (selectedIds.length === options.length) {
    return translateProductsText(locale, 'mobileProducts.location.allLocations');
  }
  const [only, ...others] = options.filter(({ id }) => selectedIds.includes(id));
  return only && others.length === 0
    ? only.label
    : formatCount(selectedIds.length, locale, locationPointUnitForms);
}

export function catalogFilterSummary(
  status: CatalogStatusFilter,
  locationLabel: string,
  locale: UiLocale,
): string {
  const statusKey = status === 'archived' ? 'mobileProducts.filter.archive' : 'mobileProducts.filter.active';
  return `${translateProductsText(locale, statusKey)} · ${locationLabel}`;
}
