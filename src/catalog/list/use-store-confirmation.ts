import { needsCurrentStoreConfirmation } from '../../inventory/operation-store';
import { useOptionalSyncContext } from '../../session/SyncProvider';
import { useText } from '../../ui/use-text';
import type { CatalogPlaces } from '../rows/product-catalog-data';
import { translateProductsText } from './product-list-texts';

export interface StoreConfirmation {
  storeSelectionRequired: boolean;
  currentStoreLabel: string | null;
  onConfirmCurrentStore: () => Promise<void>;
}

/** An owner of several stores confirms the one that was chosen for him before goods are booked to it. */
export function useStoreConfirmation({
  stores,
  currentStoreContext,
}: Pick<CatalogPlaces, 'stores' | 'currentStoreContext'>): StoreConfirmation {
  const text = useText(translateProductsText);
  const sync = useOptionalSyncContext();
  const storeId = currentStoreContext?.storeId ?? null;
  const storeSelectionRequired = needsCurrentStoreConfirmation(currentStoreContext, stores);
  return {
    storeSelectionRequired,
    currentStoreLabel: stores.find(({ id }) => id === storeId)?.name ?? null,
    async onConfirmCurrentStore() {
      if (!storeSelectionRequired) return;
      if (storeId === null || sync === null) {
        throw new Error(text('mobileProducts.screen.storeSelectionRequired'));
      }
      await sync.selectCurrentStore(storeId);
    },
  };
}
