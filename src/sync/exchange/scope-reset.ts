import type { AuthSession } from '../../domain/records/session';
import { posDatabase } from '../../store/database';
import { isUnresolvedMutationStatus } from '../../store/overlay';
import { clearSnapshotStaging } from '../../store/snapshot-staging';
import { deleteCurrentStoreContext } from '../../store/store-context';
import { isMutationOfSession } from '../queue/mutation-accounts';
import { loadAllMutationsOrdered, storeMutations } from '../queue/mutation-store';
import { markScopeResetConflict } from '../queue/mutations';
import { assertSessionIdentity, loadOrCreateSyncState, updateSyncState } from '../queue/sync-state';
import { businessAndStaffTables, changeWhoseDevice, loadOpenSaleDrafts } from '../server/local-business-data';

export const storeAccessChangedMessage =
  'Доступ к магазину изменился. Локальные данные очищены и будут загружены заново.';

/**
 * The local data are no longer what this account may see, or no longer the server's. They go before anything
 * else happens, and the commands made against them wait for the user; a full pull follows.
 */
export async function resetForScopeChange(
  session: AuthSession,
  message: string,
  { isOtherData }: { isOtherData: boolean },
): Promise<void> {
  const now = Date.now();
  await changeWhoseDevice(async () => {
    await assertSessionIdentity(session);
    const { deviceId } = await loadOrCreateSyncState();
    const openDrafts = isOtherData ? [] : await loadOpenSaleDrafts();
    for (const table of businessAndStaffTables) await table.clear();
    await posDatabase.saleDrafts.bulkPut(openDrafts);
    await deleteCurrentStoreContext(session, deviceId);
    await posDatabase.localDataOwners.clear();
    await clearSnapshotStaging();

    // The data are the same as before, so the server can judge what was made against them.
    const stopped = isOtherData ? await loadAllMutationsOrdered() : [];
    const open = stopped.filter(
      (mutation) =>
        isMutationOfSession(mutation, session) &&
        mutation.restoreReplayRequired !== true &&
        mutation.status !== 'acked_needs_pull' &&
        isUnresolvedMutationStatus(mutation.status),
    );
    await storeMutations(open.map((mutation) => markScopeResetConflict(mutation, now, message)));
    await updateSyncState({ lastCursor: 0, lastSyncAt: null, status: 'syncing', errorMessage: null });
  });
}
