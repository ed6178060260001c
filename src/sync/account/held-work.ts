import { isOpenSaleDraft } from '../../domain/records/sale-drafts';
import { loadMutationsWithStatus } from '../queue/mutation-store';
import { readSyncState } from '../queue/sync-state';
import { loadOpenSaleDrafts } from '../server/local-business-data';

/** What waits on this phone for the one whose session was lost. */
export async function loadHeldWork(): Promise<{ unsentCount: number; hasOpenCart: boolean }> {
  return {
    unsentCount: (await loadMutationsWithStatus(['auth_blocked'])).length,
    hasOpenCart: await isCartWaiting(),
  };
}

/** One that an earlier demo left does not. */
export async function isCartWaiting(): Promise<boolean> {
  const wasSessionLost = (await readSyncState())?.status === 'error';
  return wasSessionLost && (await loadOpenSaleDrafts()).some(isOpenSaleDraft);
}
