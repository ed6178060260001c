// Sends what the server has refused once more, as a new command.
import type { SyncMutation } from '../../domain/commands/sync-records';
import { withCrossTabLock } from '../../platform/locks';
import { posDatabase } from '../../store/database';
import { readAllRows } from '../../store/rows';
import { syncTransitionLockName, writeTurnLockName } from '../queue/lock-names';
import { loadUnresolvedMutations, requireFailed } from '../queue/mutation-store';
import { isRestoreReplay } from '../queue/mutations';
import { commandsBehindRefused } from '../queue/push-batch';
import { startSyncRun } from '../queue/queue';
import { recoveryRefusal } from '../queue/recovery-refusals';
import { canResendManually, isMadeAnew } from '../queue/situation';
import { pullChanges } from './pull';
import { fetchRenewals, replaceByNewCommand } from './renewal';

/**
 * Sends a refused command anew, in the old one's place in the queue. What was made after it over the same records, and
 * waits for it, is renewed with it: the server would refuse each of them in turn.
 */
export async function resendRejectedMutation(mutationId: string): Promise<void> {
  if (isMadeAnew(await requireResendable(mutationId))) {
    await fetchRenewals();
    await withCrossTabLock(syncTransitionLockName, () => pullChanges());
  }
  await withCrossTabLock(writeTurnLockName, async () => {
    const refused = await requireResendable(mutationId);
    const waiting = await loadCommandsBehind(refused);
    await replaceByNewCommand(refused);
    for (const mutation of waiting.filter(isMadeAnew)) {
      // What no longer fits goes out as it was: refused, it gets a card of its own.
      await replaceByNewCommand(mutation).catch(() => undefined);
    }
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

async function loadCommandsBehind({ id }: SyncMutation): Promise<SyncMutation[]> {
  const mutations = await loadUnresolvedMutations();
  const pendingChanges = await readAllRows(posDatabase.localPendingChanges);
  return commandsBehindRefused(mutations, pendingChanges).get(id) ?? [];
}
