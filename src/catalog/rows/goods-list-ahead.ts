import { isRemoteSyncEnabled } from '../../platform/run-mode';
import { resolveSessionRole } from '../../session/roles';
import { computeStoreContextAhead } from '../../store/store-context';
import { loadAuthSession } from '../../sync/queue/sync-state';
import { keptReading } from '../../ui/kept-reading';
import { loadCatalogRecords } from './load-catalog-records';

/** The goods in use, as their list shows them first. */
export const goodsListAhead = keptReading(async () => {
  const [isOwner, currentStore] = await Promise.all([isOwnersPhone(), computeStoreContextAhead()]);
  const records = await loadCatalogRecords({ currentStore, isOwner, withArchive: false });
  return { isOwner, currentStore, records };
});

export async function isOwnersPhone(): Promise<boolean> {
  return resolveSessionRole(await loadAuthSession(), isRemoteSyncEnabled()) === 'owner';
}
