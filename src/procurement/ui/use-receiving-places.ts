import { useMemo } from 'react';
import {
  type CatalogLocationOption,
  labelCatalogLocations,
} from '../../catalog/list/catalog-location-options';
import { type StoreConfirmation, useStoreConfirmation } from '../../catalog/list/use-store-confirmation';
import type { LocalCurrentStoreContext } from '../../domain/records/session';
import { movementStoreIdForLocation } from '../../inventory/movement-stores';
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

export interface ReceivingPlaces {
  /** The current store's own place first and by its name; undefined until they are read. */
  places: readonly CatalogLocationOption[] | undefined;
  /** Pieces in a warehouse are the current store's: null unless he who puts them there has yet to confirm it. */
  unconfirmedStoreFor: (locationId: string | null) => StoreConfirmation | null;
}

/** Where goods can be put. */
export function useReceivingPlaces(): ReceivingPlaces {
  const { locale } = useLocale();
  const currentStoreContext = useCurrentStore();
  const read = useLiveQuery(
    async () => (currentStoreContext === undefined ? undefined : loadPlaces(currentStoreContext)),
    [currentStoreContext],
  );
  const places = useMemo(() => read && labelCatalogLocations(read.locations, read, locale), [read, locale]);
  const { stores, currentStoreContext: storeContext } = read ?? nothingRead;
  const store = useStoreConfirmation({ stores, currentStoreContext: storeContext });
  return {
    places,
    unconfirmedStoreFor: (locationId) =>
      store.storeSelectionRequired &&
      locationId &&
      movementStoreIdForLocation(locationId, stores, null) === null
        ? store
        : null,
  };
}

const nothingRead = { stores: [], currentStoreContext: null };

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
