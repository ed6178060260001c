// The edit of a purchase or a cargo was refused and stands in its form again. What was booked over it waits until that is
// saved: sent before, a receipt would take the names and prices of the old order, and lock them, or find too little in
// the cargo.
import type { SyncMutation } from '../../domain/commands/sync-records';
import { collectTouchedRecordKeys } from '../../store/implied-changes';
import { isNeverSent } from '../../store/overlay';
import {
  loadUnresolvedMutations,
  pendingChangeKey,
  pendingChangesOf,
  storeMutations,
  storeWithoutPendingChanges,
} from './mutation-store';
import { isFailed, isLeftByColleague, isWaiting, markAwaitingGround, markReplaced } from './mutations';
import { awaitedKeysOf } from './push-batch';
import { joinWithLaterChanges } from './refused-entries';
import { editedRecordKey, isLaterEdit } from './situation';

const joinedMessage = 'Это изменение стоит в форме вместе с тем, которое сервер не принял.';

/** By itself, or once an owner sends what a colleague has left. */
const mayGoOut = (mutation: SyncMutation) => isWaiting(mutation) || isLeftByColleague(mutation);

/** Whoever has edited the same once more finds both in one form. */
export async function loadLaterEdits(refused: SyncMutation): Promise<SyncMutation[]> {
  return (await loadUnresolvedMutations()).filter(
    (mutation) => mayGoOut(mutation) && isLaterEdit(mutation, refused),
  );
}

/** Runs inside the transaction in which the edit is given up. */
export async function holdUntilSaved(refused: SyncMutation, names: string): Promise<void> {
  const key = editedRecordKey(refused);
  if (key === null) return;
  const now = Date.now();
  const laterEdits = await loadLaterEdits(refused);
  await storeWithoutPendingChanges(laterEdits.map((mutation) => markReplaced(mutation, now, joinedMessage)));
  const edits = [refused, ...laterEdits];
  // What was taken back again leaves nothing to wait.
  await joinWithLaterChanges((await loadMadeOver(edits)).filter(isNeverSent));
  const held = (await loadMadeOver(edits)).map((mutation) => ({
    // What a colleague has left goes nowhere before an owner sends it: only then does it wait.
    ...(isFailed(mutation) ? mutation : markAwaitingGround(mutation, now, names)),
    awaitedEdits: { ...mutation.awaitedEdits, [key]: names },
    updatedAt: Math.max(now, mutation.updatedAt + 1),
  }));
  await storeMutations(held);
}

/** Some may wait for another one already. */
async function loadMadeOver(edits: readonly SyncMutation[]): Promise<SyncMutation[]> {
  const changed = new Set(edits.flatMap((edit) => pendingChangesOf(edit)).map(pendingChangeKey));
  const created = new Set(edits.flatMap(awaitedKeysOf));
  return (await loadUnresolvedMutations()).filter(
    (mutation) =>
      edits.some(({ createdAt }) => mutation.createdAt > createdAt) &&
      mayGoOut(mutation) &&
      (pendingChangesOf(mutation).some((change) => changed.has(pendingChangeKey(change))) ||
        collectTouchedRecordKeys(mutation.command).some((key) => created.has(pendingChangeKey(key)))),
  );
}

/** Those that were saved again and are not settled yet: on their way, or refused once more. */
export async function loadAwaitedEdits({ id, awaitedEdits = {} }: SyncMutation): Promise<SyncMutation[]> {
  return (await loadUnresolvedMutations()).filter((mutation) => {
    const key = editedRecordKey(mutation);
    // Older versions let an edit wait for itself.
    return key !== null && key in awaitedEdits && mutation.id !== id;
  });
}

/** Its edits were given up in their forms: nothing waits for them any more. Runs inside the caller's transaction. */
export async function forgetAwaitedEdits(held: SyncMutation): Promise<void> {
  const saved = (await loadAwaitedEdits(held)).map(editedRecordKey);
  const isGivenUp = (key: string) => key in (held.awaitedEdits ?? {}) && !saved.includes(key);
  const waiting = (await loadUnresolvedMutations()).filter(isFailed);
  await storeMutations(waiting.flatMap((mutation) => freedOf(mutation, isGivenUp)));
}

/** The server has taken them. Runs inside the transaction that notes it. */
export async function noteSavedEdits(taken: readonly SyncMutation[]): Promise<void> {
  const edits = taken.filter((mutation) => editedRecordKey(mutation) !== null);
  if (edits.length === 0) return;
  const unresolved = await loadUnresolvedMutations();
  // Whoever has edited the same once more since is waited for as well.
  const stillEdited = new Set(unresolved.map(editedRecordKey));
  const freed = unresolved.filter(isFailed).flatMap((held) => {
    // A restored server gets older edits once more: those are not what stands in the form.
    const saved = edits.filter(({ createdAt }) => createdAt > held.createdAt).map(editedRecordKey);
    return freedOf(held, (key) => saved.includes(key) && !stillEdited.has(key));
  });
  await storeMutations(freed);
}

/** None where it waits on for all that it has waited for. */
function freedOf(held: SyncMutation, isOver: (key: string) => boolean): SyncMutation[] {
  const all = Object.entries(held.awaitedEdits ?? {});
  const awaited = all.filter(([key]) => !isOver(key));
  return awaited.length < all.length ? [{ ...held, awaitedEdits: Object.fromEntries(awaited) }] : [];
}
