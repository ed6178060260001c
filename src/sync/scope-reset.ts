import type { AuthSession } from '../domain/records/session';
import { posDatabase } from '../store/database';
import { isUnresolvedMutationStatus } from '../store/overlay';
import { clearSnapshotStaging } from '../store/snapshot-staging';
import { deleteCurrentStoreContext } from '../store/store-context';
import { businessAndStaffTables, changeWhoseDevice } from './local-business-data';
import { isMutationOfSession } from './mutation-accounts';
import { loadAllMutationsOrdered, storeMutations } from './mutation-store';
import { markScopeResetConflict } from './mutations';
import { assertSessionIdentity, loadOrCreateSyncState, updateSyncState } from './sync-state';

export const storeAccessChangedMessage =
  'Доступ к магазину изменился. Локальные данные очищены и будут загружены заново.';

/**
 * The local data are no longer what this account may see, or no longer the server's. They go before anything
 * else happens, and the commands made against them wait for the user; a full pull follows.
 */
export async function resetForScopeChange(session: AuthSession, message: string): Promise<void> {
  const now = Date.now();
  await changeWhoseDevice(async () => {
    await assertSessionIdentity(session);
    const { deviceId } = await loadOrCreateSyncState();
    for (const table of businessAndStaffTables) await table.clear();
    await deleteCurrentStoreContext(session, deviceId);
    await posDatabase.localDataOwners.clear();
    await clearSnapshotStaging();

    const open = (await loadAllMutationsOrdered()).filter(
      (mutation) =>
        isMutationOfSession(mutation, session) &&
        mutation.restoreReplayRequired !== true &&
        isUnresolvedMutationStatus(mutation.status),
    );
    await storeMutations(open.map((mutation) => markScopeResetConflict(mutation, now, message)));
    await updateSyncState({ lastCursor: 0, lastSyncAt: null, status: 'syncing', errorMessage: null });
  });
}
