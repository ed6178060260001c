import { useMemo } from 'react';
import {
  type CatalogLocationOption,
  labelCatalogLocations,
} from '../../catalog/list/catalog-location-options';
import type { LocalCurrentStoreContext } from '../../domain/records/session';
import { sortLocationsByStorePreference } from '../../inventory/store-locations';
import { useCurrentStore } from '../../session/use-current-store';
import { loadOverlayPendingChanges } from '../../store/overlay';
import {
  loadLocalStockLocations,
  loadLocalStoreStoragePreferences,
  loadLocalStores,
} from '../../store/table-readers';
import { useLocale } from '../../ui/LocaleProvider';
import { useLiveQuery } from '../../ui/use-live-query';

/** Where goods can be put, the current store's own place first and by its name. Undefined until they are read. */
export function useReceivingPlaces(): readonly CatalogLocationOption[] | undefined {
  const { locale } = useLocale();
  const currentStoreContext = useCurrentStore();
  const places = useLiveQuery(
    async () => (currentStoreContext === undefined ? undefined : loadPlaces(currentStoreContext)),
    [currentStoreContext],
  );
  return useMemo(() => places && labelCatalogLocations(places.locations, places, locale), [places, locale]);
}

async function loadPlaces(currentStoreContext: LocalCurrentStoreContext | null) {
  const pendingChanges = await loadOverlayPendingChanges();
  const [locations, stores, preferences] = await Promise.all([
    loadLocalStockLocations(pendingChanges),
    loadLocalStores(pendingChanges),
    loadLocalStoreStoragePreferences(pendingChanges),
  ]);
  const active = locations.filter(({ isActive }) => isActive);
  return {
    stores,
    currentStoreContext,
    locations: sortLocationsByStorePreference({
      locations: active,
      stores,
      preferences,
      currentStoreContext,
    }),
  };
}
