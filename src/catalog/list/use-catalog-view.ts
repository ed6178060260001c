import { useMemo } from 'react';
import type { UiLocale } from '../../domain/text/translate';
import { useLocale } from '../../ui/LocaleProvider';
import { type CatalogListing, listCatalogRows } from '../rows/catalog-listing';
import type { ProductCatalogData } from '../rows/product-catalog-data';
import {
  type CatalogLocationOption,
  catalogFilterSummary,
  catalogLocationLabel,
  catalogLocationOptions,
  selectedCatalogLocationIds,
} from './catalog-location-options';
import { buildCatalogStockGroups, type CatalogStockGroup, storeGroupId } from './catalog-stock-groups';
import { translateProductsText } from './product-list-texts';
import type { ListChoice } from './use-list-choice';

/** The catalogue as the user has asked for it. */
export interface CatalogView {
  /** Null until the catalogue has been read. */
  listing: CatalogListing | null;
  locationOptions: readonly CatalogLocationOption[];
  selectedLocationIds: readonly string[] | null;
  locationLabel: string;
  filterSummary: string;
  stockGroups: readonly CatalogStockGroup[];
  currentStoreGroupId: string | null;
}

export function useCatalogView(
  catalog: ProductCatalogData | null,
  { statusFilter, namedLocationIds, sortOption }: ListChoice,
  query: string,
): CatalogView {
  const { locale } = useLocale();
  const { locationOptions, stockGroups, currentStoreGroupId } = useMemo(
    () => placesOf(catalog, locale),
    [catalog, locale],
  );
  const named = namedLocationIds.join(' ');
  const selectedLocationIds = useMemo(
    () => selectedCatalogLocationIds(locationOptions, named.split(' ')),
    [locationOptions, named],
  );
  const listing = useMemo(
    () => catalog && listCatalogRows(catalog.index, { query, statusFilter, selectedLocationIds, sortOption }),
    [catalog, query, statusFilter, selectedLocationIds, sortOption],
  );
  const locationLabel = catalogLocationLabel(locationOptions, selectedLocationIds, locale);
  return {
    listing,
    locationOptions,
    selectedLocationIds,
    locationLabel,
    filterSummary: catalogFilterSummary(statusFilter, locationLabel, locale),
    stockGroups,
    currentStoreGroupId,
  };
}

function placesOf(catalog: ProductCatalogData | null, locale: UiLocale) {
  if (catalog === null) return { locationOptions: [], stockGroups: [], currentStoreGroupId: null };
  const { places } = catalog;
  const locationOptions = catalogLocationOptions(places, locale);
  const storeId = places.currentStoreContext?.storeId;
  return {
    locationOptions,
    stockGroups: buildCatalogStockGroups({
      locations: locationOptions,
      stores: places.stores,
      warehouseLabel: translateProductsText(locale, 'mobileProducts.card.warehouses'),
    }),
    currentStoreGroupId: storeId ? storeGroupId(storeId) : null,
  };
}
