import type { SyncMutation } from '../../domain/commands/sync-records';
import { withCrossTabLock } from '../../platform/locks';
import { posDatabase } from '../../store/database';
import { loadGrounded } from '../queue/given-up-grounds';
import { writeTurnLockName } from '../queue/lock-names';
import { changeQueue, storeMutations } from '../queue/mutation-store';
import { awaitsEdit, awaitsGround, markRequeued } from '../queue/mutations';
import { isMadeAnew } from '../queue/situation';
import { balanceTables, followBalances } from '../queue/waiting-balances';
import { areRenewalsAtHand, replaceWithWhatWaits } from './renewal';

/** Once the server has what they need they go out by themselves. Answers whether there were any. */
export async function releaseWhatHasGround(unresolved: readonly SyncMutation[]): Promise<boolean> {
  const grounded = await loadGrounded(unresolved);
  // Else they wait for the next run.
  if (grounded.length === 0 || !(await areRenewalsAtHand())) return false;
  await withCrossTabLock(writeTurnLockName, async () => {
    for (const held of grounded) await release(held);
  });
  return true;
}

/** What was made over a record that has been entered anew is made anew as well. */
async function release(held: SyncMutation): Promise<void> {
  if (isMadeAnew(held)) {
    const isReplaced = await replaceWithWhatWaits(held).then(
      () => true,
      () => false,
    );
    if (isReplaced) return;
  }
  // What no longer fits goes out as it was: refused, it gets a card of its own.
  await changeQueue(async () => {
    const current = await posDatabase.syncMutations.get(held.id);
    if (!current || !awaitsGround(current) || awaitsEdit(current)) return;
    await storeMutations([markRequeued(current, Date.now())]);
    await followBalances();
  }, balanceTables);
}
