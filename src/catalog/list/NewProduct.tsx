import { currentStockLocationId, defaultStoreLocationId } from '../../domain/records/locations';
import { useLocale } from '../../ui/LocaleProvider';
import { CreateProductSheet } from '../new-product/CreateProductSheet';
import type { CatalogPlaces } from '../rows/product-catalog-data';
import { labelCatalogLocations, stockEntryLocations } from './catalog-location-options';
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
