// Sends what the server has refused once more, as a new command.
import type { SyncMutation } from '../../domain/commands/sync-records';
import { withCrossTabLock } from '../../platform/locks';
import { forgetAwaitedEdits } from '../queue/awaited-edits';
import { syncTransitionLockName, writeTurnLockName } from '../queue/lock-names';
import { changeQueue, requireFailed } from '../queue/mutation-store';
import { awaitsEdit, isRestoreReplay } from '../queue/mutations';
import { startSyncRun } from '../queue/queue';
import { recoveryRefusal } from '../queue/recovery-refusals';
import { canResendManually, isMadeAnew } from '../queue/situation';
import { pullChanges } from './pull';
import { fetchRenewals, replaceWithWhatWaits } from './renewal';

/** Sends a refused command anew, in the old one's place in the queue, and with it what waits for it. */
export async function resendRejectedMutation(mutationId: string): Promise<void> {
  if (isMadeAnew(await requireResendable(mutationId))) {
    await fetchRenewals();
    await withCrossTabLock(syncTransitionLockName, () => pullChanges());
  }
  await withCrossTabLock(writeTurnLockName, async () => {
    const refused = await requireResendable(mutationId);
    if (awaitsEdit(refused)) await changeQueue(() => forgetAwaitedEdits(refused));
    else await replaceWithWhatWaits(refused);
  });
  await startSyncRun({ forceFullRefresh: true, resetRetryTimers: true });
}

async function requireResendable(mutationId: string): Promise<SyncMutation> {
  const refused = await requireFailed(mutationId);
  if (isRestoreReplay(refused)) {
    throw recoveryRefusal('notReplaceable');
  }
  if (!canResendManually(refused)) throw recoveryRefusal('notResendable');
  return refused;
}
