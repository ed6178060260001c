import { useMemo } from 'react';
import { currentStockLocationId, defaultStoreLocationId } from '../../domain/records/locations';
import { loadTransferLists, type TransferLists } from '../../inventory/transfer-lists/stored-drafts';
import type { TransferLineLabel } from '../../inventory/transfer-rows';
import {
  isTransferDisabled,
  type TransferSheetSources,
} from '../../inventory/transfers/transfer-sheet-inputs';
import { useCurrentCapabilities } from '../../session/use-current-capabilities';
import { loadGoodsOf } from '../../store/figures/current-goods';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { useLiveQuery } from '../../ui/use-live-query';
import { useText } from '../../ui/use-text';
import type { ProductCatalogData } from '../rows/product-catalog-data';
import { buildTransferLineLabels } from '../transfer-rows';
import { translateProductsText } from './product-list-texts';

export interface ProductTransferLists extends TransferLists {
  sources: Omit<TransferSheetSources, 'rows'>;
  isTransferDisabled: boolean;
}

/** Null until the catalogue and the lists have been read. */
export function useTransferLists(catalog: ProductCatalogData | null): ProductTransferLists | null {
  const text = useText(translateProductsText);
  const { isOwner } = useCurrentCapabilities();
  const lists = useLiveQuery(() => loadTransferLists());
  const currentStoreSuffix = text('mobileProducts.location.currentSuffix');
  return useMemo(() => {
    if (!catalog || !lists) return null;
    const { places, transferGoods } = catalog;
    const sources = {
      transferDrafts: lists.drafts,
      locations: places.locations,
      stores: places.stores,
      currentStoreContext: places.currentStoreContext,
      currentStoreLocationId: currentStockLocationId(places) ?? defaultStoreLocationId,
      isSeller: !isOwner,
      currentStoreSuffix,
    };
    return {
      ...lists,
      sources,
      isTransferDisabled: isTransferDisabled({ ...sources, hasGoods: transferGoods.hasGoods }),
    };
  }, [catalog, lists, isOwner, currentStoreSuffix]);
}

/** Names also goods that are gone, for the lines of old lists. */
export function useLineLabels(
  { drafts, refusedDrafts }: TransferLists,
  currentLabels: readonly TransferLineLabel[],
): readonly TransferLineLabel[] {
  return useLiveQuery(
    async () => {
      const known = new Set(currentLabels.map(({ variantId }) => variantId));
      const lines = [...drafts, ...refusedDrafts].flatMap((draft) => draft.lines);
      const others = lines.flatMap(({ variantId }) => (known.has(variantId) ? [] : variantId));
      const goods = await loadGoodsOf(others, await loadOverlayPendingChanges());
      return [...currentLabels, ...buildTransferLineLabels(goods)];
    },
    [drafts, refusedDrafts, currentLabels],
    currentLabels,
  );
}
