import { isOpenSaleDraft } from '../../domain/records/sale-drafts';
import { hasUnsavedForms } from '../../ui/use-unsaved-form';
import { loadMutationsWithStatus } from '../queue/mutation-store';
import { readSyncState } from '../queue/sync-state';
import { loadOpenSaleDrafts } from '../server/local-business-data';

/** What waits on this phone for the one whose session was lost. */
export async function loadHeldWork() {
  const unsentCount = (await loadMutationsWithStatus(['auth_blocked'])).length;
  return { unsentCount, ...(await loadUnfinishedWork()) };
}

/** What an earlier demo left waits for nobody. */
export async function loadUnfinishedWork(): Promise<{ hasOpenCart: boolean; hasForms: boolean }> {
  const wasSessionLost = (await readSyncState())?.status === 'error';
  return {
    hasOpenCart: wasSessionLost && (await loadOpenSaleDrafts()).some(isOpenSaleDraft),
    hasForms: wasSessionLost && hasUnsavedForms(),
  };
}
