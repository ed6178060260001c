import { groupBy } from '../domain/collections';
import type { MutationStatus, SyncMutation } from '../domain/commands/sync-records';
import type { SyncCommand } from '../domain/commands/wire';
import { compareTexts } from '../domain/format/collation';
import { readTextField } from '../domain/unchecked-fields';
import { posDatabase } from './database';
import { projectCommandChanges } from './implied-changes';
import { distinctNonEmptyStrings } from './record-lists';
import { readRowsByIndex } from './rows';

export const blockingMutationStatuses: readonly MutationStatus[] = ['conflict', 'rejected'];

/** A refused command with the ids of all records that it touches, whatever their table. */
export type MutationRecordIds = { mutation: SyncMutation; recordIds: Set<string> };

export async function loadBlockingMutations(): Promise<MutationRecordIds[]> {
  const mutations = await readRowsByIndex(posDatabase.syncMutations, 'status', blockingMutationStatuses);
  if (mutations.length === 0) return [];
  const mutationIds = mutations.map(({ id }) => id);
  const changes = await readRowsByIndex(posDatabase.localPendingChanges, 'mutationId', mutationIds);
  const changesByMutation = groupBy(changes, ({ mutationId }) => mutationId);
  return mutations.map((mutation) => ({
    mutation,
    recordIds: new Set([
      ...(changesByMutation.get(mutation.id) ?? []).map(({ recordId }) => recordId),
      ...distinctNonEmptyStrings(recordIdsInPayload(mutation.command)),
    ]),
  }));
}

/** The refused commands that touch any of the records, oldest first. */
export async function findBlockingMutationsForRecords(
  recordIds: Iterable<string>,
  known?: readonly MutationRecordIds[],
): Promise<SyncMutation[]> {
  const wanted = [...new Set(recordIds)];
  const blocking = known ?? (await loadBlockingMutations());
  return blocking
    .filter((entry) => wanted.some((id) => entry.recordIds.has(id)))
    .map(({ mutation }) => mutation)
    .sort((left, right) => left.createdAt - right.createdAt || compareTexts(left.id, right.id));
}

export function recordIdsIn(blocking: readonly MutationRecordIds[]): Set<string> {
  return new Set(blocking.flatMap(({ recordIds }) => [...recordIds]));
}

/** The lines that a receipt, a shortage or a cargo only names wait with it. */
function recordIdsInPayload(command: SyncCommand): (string | null)[] {
  return projectCommandChanges(command).flatMap(({ recordId, payload }) => [
    recordId,
    readTextField(payload, 'purchaseLineId'),
  ]);
}
