import { isOpenSaleDraft } from '../../domain/records/sale-drafts';
import { hasUnsavedForms } from '../../ui/use-unsaved-form';
import { loadMutationsWithStatus } from '../queue/mutation-store';
import { isFailed, isLeftByColleague, unsentMutationStatuses } from '../queue/mutations';
import { readSyncState } from '../queue/sync-state';
import { loadOpenSaleDrafts } from '../server/local-business-data';

/** What waits on this phone for the one whose session was lost. */
export async function loadHeldWork() {
  const waiting = await loadMutationsWithStatus([...unsentMutationStatuses, 'conflict']);
  const unsentCount = waiting.filter((mutation) => !isFailed(mutation) || isLeftByColleague(mutation)).length;
  return { unsentCount, ...(await loadUnfinishedWork()) };
}

/** What an earlier demo left waits for nobody. */
export async function loadUnfinishedWork(): Promise<{ hasOpenCart: boolean; hasForms: boolean }> {
  // A sign-in whose data did not come has left its own word there. Only an emptied device is idle without anybody.
  const wasSessionLost = ((await readSyncState())?.status ?? 'idle') !== 'idle';
  return {
    hasOpenCart: wasSessionLost && (await loadOpenSaleDrafts()).some(isOpenSaleDraft),
    hasForms: wasSessionLost && hasUnsavedForms(),
  };
}
