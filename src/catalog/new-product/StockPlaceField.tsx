import { SelectField } from '../../ui/SelectField';
import { useText } from '../../ui/use-text';
import { translateNewProductText } from './new-product-texts';
import { type StockEntryPlaces, shownStockEntryLocation } from './stock-entry-location';

interface StockPlaceFieldProps {
  places: StockEntryPlaces;
  value: string;
  onChange: (locationId: string) => void;
}

/** Where the first pieces lie. */
export function StockPlaceField({ places, value, onChange }: StockPlaceFieldProps) {
  const t = useText(translateNewProductText);
  const { activeLocations, storeLocationId } = places;
  const options = activeLocations.map(({ id, label }) => ({ value: id, label }));
  const fallback = { value: storeLocationId, label: t('mobileProducts.create.field.storeFallback') };
  return (
    <SelectField
      name="locationId"
      label={t('mobileProducts.create.field.stockLocation')}
      options={options.length > 0 ? options : [fallback]}
      value={shownStockEntryLocation(value, places)}
      onChange={onChange}
    />
  );
}
