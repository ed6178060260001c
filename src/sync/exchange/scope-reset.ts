import type { AuthSession } from '../../domain/records/session';
import { posDatabase } from '../../store/database';
import { clearSnapshotStaging } from '../../store/snapshot-staging';
import { deleteCurrentStoreContext } from '../../store/store-context';
import { isInHandsOf } from '../queue/mutation-accounts';
import { loadUnresolvedMutations, storeMutations } from '../queue/mutation-store';
import { isRestoreReplay, markGenerationChangedConflict } from '../queue/mutations';
import { assertSessionIdentity, loadOrCreateSyncState, updateSyncState } from '../queue/sync-state';
import { businessAndStaffTables, changeWhoseDevice, loadOpenSaleDrafts } from '../server/local-business-data';

/**
 * The local data are no longer what this account may see, or no longer the server's. They go before anything else
 * happens, and a full pull follows. Open carts and unsent commands stay, unless the server has other data altogether.
 */
export async function resetForScopeChange(
  session: AuthSession,
  { isOtherData }: { isOtherData: boolean },
): Promise<void> {
  await changeWhoseDevice(async () => {
    await assertSessionIdentity(session);
    const { deviceId } = await loadOrCreateSyncState();
    const openDrafts = isOtherData ? [] : await loadOpenSaleDrafts();
    for (const table of businessAndStaffTables) await table.clear();
    await posDatabase.saleDrafts.bulkPut(openDrafts);
    await deleteCurrentStoreContext(session, deviceId);
    await posDatabase.localDataOwners.clear();
    await clearSnapshotStaging();
    if (isOtherData) await stopUnsentCommands(session);
    await updateSyncState({ lastCursor: 0, lastSyncAt: null, status: 'syncing', errorMessage: null });
  });
}

/** What the server has accepted is not unsent: the snapshot shows what has become of it. */
async function stopUnsentCommands(session: AuthSession): Promise<void> {
  const now = Date.now();
  const unsent = (await loadUnresolvedMutations()).filter(
    (mutation) =>
      isInHandsOf(mutation, session) && !isRestoreReplay(mutation) && mutation.status !== 'acked_needs_pull',
  );
  await storeMutations(unsent.map((mutation) => markGenerationChangedConflict(mutation, now)));
}
