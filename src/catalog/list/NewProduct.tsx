import {
  currentStockLocationId,
  defaultStoreLocationId,
  isStoreLocation,
  type StockLocation,
} from '../../domain/records/locations';
import { useLocale } from '../../ui/LocaleProvider';
import { CreateProductSheet } from '../new-product/CreateProductSheet';
import type { CatalogPlaces } from '../rows/product-catalog-data';
import { labelCatalogLocations } from './catalog-location-options';
import { useStoreConfirmation } from './use-store-confirmation';

export interface NewProductProps {
  places: CatalogPlaces;
  onClose: () => void;
  onCreated: (productId: string) => void;
}

export function NewProduct({ places, onClose, onCreated }: NewProductProps) {
  const { locale } = useLocale();
  const confirmation = useStoreConfirmation(places);
  return (
    <CreateProductSheet
      {...confirmation}
      activeLocations={labelCatalogLocations(stockEntryLocations(places), places, locale)}
      storeLocationId={currentStockLocationId(places) ?? defaultStoreLocationId}
      onClose={onClose}
      onCreated={onCreated}
    />
  );
}

/** The first pieces of a product go into the current store or a warehouse, never into another store. */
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
