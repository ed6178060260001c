import { loadGoodsDescriptions } from '../../../catalog/attributes/described-products';
import { loadCatalogRecords } from '../../../catalog/rows/load-catalog-records';
import { emptyHiddenTagOptions, type HiddenTagOptions } from '../../../domain/records/app-settings';
import type { LocalCurrentStoreContext } from '../../../domain/records/session';
import { useCurrentStore } from '../../../session/use-current-store';
import { loadLocalAppSettings } from '../../../store/table-readers';
import { useBuiltWhenIdle } from '../../../ui/use-built-when-idle';
import { useLiveQuery } from '../../../ui/use-live-query';
import { loadTagChatData, type TagChatData, type TagChatRecords } from './tag-chat-data';

/** Each saved product changes the catalogue, just when the next question is being answered. */
const restMs = 1_000;
/** Soon, as nothing is asked before: the work itself goes in short steps. */
const latestMs = 100;

/** Null until it has been read. */
export function useTagChatData(focusProductId: string | null): TagChatData | null {
  const currentStore = useCurrentStore();
  const records = useLiveQuery(
    async () => (currentStore === undefined ? null : loadTagChatRecords(currentStore, focusProductId)),
    [currentStore, focusProductId],
    null,
    restMs,
  );
  return useBuiltWhenIdle(records, loadTagChatData, latestMs);
}

async function loadTagChatRecords(
  currentStore: LocalCurrentStoreContext | null,
  productId: string | null,
): Promise<TagChatRecords> {
  const readAt = performance.now();
  const catalog = await loadCatalogRecords({ currentStore, isOwner: true, withArchive: false, productId });
  // Read after it, so that they know every product that it shows.
  return { readAt, catalog, descriptions: await loadGoodsDescriptions() };
}

const nothingHidden = emptyHiddenTagOptions();

/** Read apart from the catalogue: a hidden option goes at once. */
export function useHiddenTagOptions(): HiddenTagOptions {
  return useLiveQuery(
    async () => (await loadLocalAppSettings())?.hiddenTagOptions ?? nothingHidden,
    [],
    nothingHidden,
  );
}
