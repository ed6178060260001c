import type { SyncedTable } from '../domain/commands/wire';
import type { LocalPendingChange, MutationStatus } from '../domain/records/sync';
import { posDatabase } from './database';
import { comparePendingChanges, overlayPendingChanges, type ParseRecord } from './pending-changes';
import { readKeysByIndex, readRowsByIndex } from './rows';

/** The changes of these mutations are shown; a refused command no longer changes what the user sees. */
export const overlayMutationStatuses: readonly MutationStatus[] = [
  'queued',
  'pushing',
  'retryable',
  'auth_blocked',
  'acked_needs_pull',
];

export const unresolvedMutationStatuses: readonly MutationStatus[] = [
  'queued',
  'pushing',
  'acked_needs_pull',
  'retryable',
  'conflict',
  'rejected',
  'auth_blocked',
];

export function isUnresolvedMutationStatus(status: MutationStatus): boolean {
  return unresolvedMutationStatuses.includes(status);
}

/** A screen that reads several tables loads these once, first, and hands them to every reader. */
export function loadOverlayPendingChanges(): Promise<LocalPendingChange[]> {
  return loadPendingChangesInStatuses(overlayMutationStatuses);
}

export async function loadPendingChangesOfTables(
  tables: readonly SyncedTable[],
  statuses: readonly MutationStatus[] = overlayMutationStatuses,
): Promise<LocalPendingChange[]> {
  const changes = await loadPendingChangesInStatuses(statuses);
  return changes.filter((change) => tables.includes(change.table));
}

export async function loadRecordsWithOverlay<Row extends { id: string }>(input: {
  table: SyncedTable;
  loadConfirmed: () => PromiseLike<Row[]>;
  parseRecord: ParseRecord<Row>;
  preloadedChanges?: readonly LocalPendingChange[] | undefined;
  statuses?: readonly MutationStatus[] | undefined;
}): Promise<Row[]> {
  // The changes come first: one that the server confirms between the two reads is then found in both,
  // the other way round it would be found in neither.
  const pendingChanges =
    input.preloadedChanges ?? (await loadPendingChangesOfTables([input.table], input.statuses));
  const confirmedRecords = await input.loadConfirmed();
  return overlayPendingChanges({ ...input, confirmedRecords, pendingChanges });
}

/** Both reads see one moment: between two, one command can take the place of another, and neither would be found. */
async function loadPendingChangesInStatuses(
  statuses: readonly MutationStatus[],
): Promise<LocalPendingChange[]> {
  if (statuses.length === 0) return [];
  const { syncMutations, localPendingChanges } = posDatabase;
  const changes = await posDatabase.transaction('r', syncMutations, localPendingChanges, async () => {
    const mutationIds = await readKeysByIndex(syncMutations, 'status', statuses);
    return mutationIds.length === 0 ? [] : readRowsByIndex(localPendingChanges, 'mutationId', mutationIds);
  });
  return changes.sort(comparePendingChanges);
}
