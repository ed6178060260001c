import type { Table } from 'dexie';
import {
  type LocalPendingChange,
  localPendingChangeSchema,
  type MutationStatus,
  type SyncMutation,
} from '../../domain/commands/sync-records';
import { posDatabase } from '../../store/database';
import { buildPendingChangesForCommand } from '../../store/implied-changes';
import { readMutationsInStatuses, unresolvedMutationStatuses } from '../../store/overlay';
import { readKeysByIndex } from '../../store/rows';
import { isFailed, sortMutationsByCreation } from './mutations';

export async function loadAllMutationsOrdered(): Promise<SyncMutation[]> {
  return sortMutationsByCreation(await posDatabase.syncMutations.toArray());
}

export function loadUnresolvedMutations(): Promise<SyncMutation[]> {
  return loadMutationsWithStatus(unresolvedMutationStatuses);
}

export async function loadMutationsWithStatus(statuses: readonly MutationStatus[]): Promise<SyncMutation[]> {
  return sortMutationsByCreation(await readMutationsInStatuses(statuses));
}

/** Another window, or a sync run, was quicker. */
export class OperationSettledError extends Error {
  constructor() {
    super('С этой операцией уже разобрались.');
  }
}

export async function requireFailed(mutationId: string): Promise<SyncMutation> {
  const mutation = await posDatabase.syncMutations.get(mutationId);
  if (!mutation || !isFailed(mutation)) throw new OperationSettledError();
  return mutation;
}

/** Held for a while, as over a lost session. What nobody has tried to send yet has no such time. */
export function loadRequeuedMutations(): Promise<SyncMutation[]> {
  return posDatabase.syncMutations
    .where('[status+nextRetryAt]')
    .between(['queued', 0], ['queued', Number.MAX_SAFE_INTEGER])
    .toArray();
}

/**
 * 0 when nothing is unresolved. Reads one record of each status, as it runs before every command. Whoever counts once a
 * refusal has shown no longer counts what was refused, so the time at which it showed matters too.
 */
export async function newestUnresolvedTime(): Promise<number> {
  const { syncMutations } = posDatabase;
  const newestOf = (status: MutationStatus) =>
    syncMutations
      .where('[status+createdAt]')
      .between([status, 0], [status, Number.MAX_SAFE_INTEGER], true, true)
      .last();
  const newest = await posDatabase.transaction('r', syncMutations, () =>
    Promise.all(unresolvedMutationStatuses.map(newestOf)),
  );
  return Math.max(
    0,
    ...newest.flatMap((mutation) => [mutation?.createdAt ?? 0, mutation?.authoritativeRefreshAt ?? 0]),
  );
}

/** The table and id of a row, as one text. */
export function pendingChangeKey({
  table,
  recordId,
}: Pick<LocalPendingChange, 'table' | 'recordId'>): string {
  return `${table}:${recordId}`;
}

export type ExtraPendingChange = Pick<
  LocalPendingChange,
  'table' | 'recordId' | 'operation' | 'payload' | 'balanceChange'
>;

/**
 * The row changes that a stored command implies, then those that its mutator adds. All carry the time of the
 * mutation, so that readers see them in the order in which they are pushed. (The command of a resent mutation
 * is younger than the mutation itself.)
 */
export function pendingChangesOf(
  mutation: SyncMutation,
  extraChanges: readonly ExtraPendingChange[] = [],
): LocalPendingChange[] {
  const { id: mutationId, command, createdAt } = mutation;
  const implied = buildPendingChangesForCommand(mutationId, { ...command, createdAt });
  const extra = extraChanges.map((change, position) => {
    const changeIndex = implied.length + position;
    const id = `${mutationId}:${changeIndex}`;
    return localPendingChangeSchema.parse({ ...change, id, mutationId, changeIndex, createdAt });
  });
  return [...implied, ...extra];
}

/** Enters a command with all that it changes. Runs inside the caller's transaction. */
export async function addWithPendingChanges(
  mutation: SyncMutation,
  extraChanges?: readonly ExtraPendingChange[],
): Promise<void> {
  const changes = pendingChangesOf(mutation, extraChanges);
  const balances = changes.filter(({ balanceChange }) => balanceChange !== undefined);
  await Promise.all([
    posDatabase.syncMutations.add({ ...mutation, balances }),
    posDatabase.localPendingChanges.bulkAdd(changes),
  ]);
}

/** Runs inside the caller's transaction. */
export async function deletePendingChangesOf(mutations: readonly SyncMutation[]): Promise<void> {
  if (mutations.length === 0) return;
  const ids = mutations.map(({ id }) => id);
  const { localPendingChanges } = posDatabase;
  const changeIds = await readKeysByIndex(localPendingChanges, 'mutationId', ids);
  if (changeIds.length > 0) await localPendingChanges.bulkDelete(changeIds);
}

/** Writes nothing when there is nothing to write, so that no screen reads again for it. */
export async function storeMutations(mutations: readonly SyncMutation[]): Promise<void> {
  if (mutations.length > 0) await posDatabase.syncMutations.bulkPut(mutations);
}

/** Settled commands no longer show. Runs inside the caller's transaction. */
export async function storeWithoutPendingChanges(mutations: readonly SyncMutation[]): Promise<void> {
  await deletePendingChangesOf(mutations);
  await storeMutations(mutations);
}

/** Shows the commands again. Runs inside the caller's transaction. */
export async function storeWithPendingChanges(mutations: readonly SyncMutation[]): Promise<void> {
  await storeMutations(mutations);
  const changes = mutations.flatMap((mutation) => pendingChangesOf(mutation, mutation.balances));
  if (changes.length > 0) await posDatabase.localPendingChanges.bulkPut(changes);
}

/** One transaction over the queue, and over what goes along with it: what it reads cannot change before it writes. */
export function changeQueue<Result>(
  work: () => Promise<Result>,
  alongWith: readonly Table[] = [],
): Promise<Result> {
  const { syncMutations, localPendingChanges } = posDatabase;
  return posDatabase.transaction('rw', [syncMutations, localPendingChanges, ...alongWith], work);
}

/**
 * For what is mostly not there: whoever sells must not wait for the search. So the queue is taken only where something
 * is found, and searched once more.
 */
export async function changeWhatIsFound(
  find: () => Promise<SyncMutation[]>,
  change: (found: readonly SyncMutation[]) => Promise<void>,
): Promise<void> {
  if ((await find()).length > 0) await changeQueue(async () => change(await find()));
}
