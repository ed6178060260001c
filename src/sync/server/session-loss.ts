import { isLocalMode } from '../../platform/run-mode';
import { posDatabase } from '../../store/database';
import { loadAllMutationsOrdered, storeMutations } from '../queue/mutation-store';
import { isRestoreReplay, markAuthBlocked, orderingBlockingStatuses } from '../queue/mutations';
import { loadAuthSession, SessionChangedError, updateSyncState } from '../queue/sync-state';
import {
  changeWhoseDevice,
  clearAllButOpenDrafts,
  clearLocalBusinessData,
  mayHoldOpenDrafts,
} from './local-business-data';

const statusesToHold = ['queued', 'retryable', 'pushing'];

/**
 * Leaves nothing on the device that the next user could read or send, and holds the unsent commands and open
 * carts for the account's next sign-in.
 */
export async function signOutAfterSessionLoss(message: string): Promise<void> {
  await changeWhoseDevice(async () => {
    // Somebody has signed in or opened the demo meanwhile: what lies here is theirs.
    if (isLocalMode() || (await loadAuthSession())) throw new SessionChangedError();
    await holdUnsentCommands(message);
    await ((await mayHoldOpenDrafts()) ? clearAllButOpenDrafts() : clearLocalBusinessData());
    await updateSyncState({ lastCursor: 0, lastSyncAt: null, status: 'error', errorMessage: message });
  });
}

/** Runs inside the caller's transaction. */
async function holdUnsentCommands(message: string): Promise<void> {
  const now = Date.now();
  const mutations = await loadAllMutationsOrdered();
  const unsent = mutations.filter(
    (mutation) => !isRestoreReplay(mutation) && statusesToHold.includes(mutation.status),
  );
  await storeMutations(unsent.map((mutation) => markAuthBlocked(mutation, now, message)));
  // What waits for a refused command is found by the rows of both. Those of accepted ones come back from the server.
  const held = mutations.filter(
    (mutation) => isRestoreReplay(mutation) || orderingBlockingStatuses.includes(mutation.status),
  );
  await posDatabase.localPendingChanges
    .where('mutationId')
    .noneOf(held.map(({ id }) => id))
    .delete();
}
