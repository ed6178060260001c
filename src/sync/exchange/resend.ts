// Sends what the server has refused once more, as a new command.
import type { SyncMutation } from '../../domain/commands/sync-records';
import { withCrossTabLock } from '../../platform/locks';
import { forgetAwaitedEdits } from '../queue/awaited-edits';
import { syncTransitionLockName, writeTurnLockName } from '../queue/lock-names';
import { changeQueue, loadUnresolvedMutations, requireFailed } from '../queue/mutation-store';
import { isRestoreReplay } from '../queue/mutations';
import { startSyncRun } from '../queue/queue';
import { recoveryRefusal } from '../queue/recovery-refusals';
import { canResendManually, isMadeAnew } from '../queue/situation';
import { releaseWhatHasGround } from './held-commands';
import { pullChanges } from './pull';
import { fetchRenewals, replaceWithWhatWaits } from './renewal';

/** Sends a refused command anew, in the old one's place in the queue, and with it what waits for it. */
export async function resendRejectedMutation(mutationId: string): Promise<void> {
  if (isMadeAnew(await requireResendable(mutationId))) await fetchToday();
  await withCrossTabLock(writeTurnLockName, async () =>
    replaceWithWhatWaits(await requireResendable(mutationId)),
  );
  await startSyncRun({ forceFullRefresh: true, resetRetryTimers: true });
}

/** All that waited for edits that were given up goes out without them, in its order. */
export async function sendWithoutEdits(held: SyncMutation): Promise<void> {
  await changeQueue(() => forgetAwaitedEdits(held));
  await releaseWhatHasGround(await loadUnresolvedMutations());
  void startSyncRun({ resetRetryTimers: true });
}

/** The data over which a command is made anew. */
export async function fetchToday(): Promise<void> {
  await fetchRenewals();
  await withCrossTabLock(syncTransitionLockName, () => pullChanges());
}

async function requireResendable(mutationId: string): Promise<SyncMutation> {
  const refused = await requireFailed(mutationId);
  if (isRestoreReplay(refused)) {
    throw recoveryRefusal('notReplaceable');
  }
  if (!canResendManually(refused)) throw recoveryRefusal('notResendable');
  return refused;
}
