import { loadCatalogRecords } from '../../../catalog/rows/load-catalog-records';
import { emptyHiddenTagOptions, type HiddenTagOptions } from '../../../domain/records/app-settings';
import { useCurrentStore } from '../../../session/use-current-store';
import { loadLocalAppSettings } from '../../../store/table-readers';
import { useBuiltWhenIdle } from '../../../ui/use-built-when-idle';
import { useLiveQuery } from '../../../ui/use-live-query';
import { loadTagChatData, type TagChatData } from './tag-chat-data';

/** Each saved product changes the catalogue, just when the next question is being answered. */
const restMs = 1_000;
/** Soon, as nothing is asked before: the work itself goes in short steps. */
const latestMs = 100;

/** Null until it has been read. */
export function useTagChatData(): TagChatData | null {
  const currentStore = useCurrentStore();
  const records = useLiveQuery(
    async () => {
      const readAt = performance.now();
      return currentStore === undefined
        ? null
        : { readAt, records: await loadCatalogRecords({ currentStore, isOwner: true, withArchive: true }) };
    },
    [currentStore],
    null,
    restMs,
  );
  return useBuiltWhenIdle(records, loadTagChatData, latestMs);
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
