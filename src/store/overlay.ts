import { isSameList } from '../domain/collections';
import type { LocalPendingChange, MutationStatus, SyncMutation } from '../domain/commands/sync-records';
import type { SyncedTable } from '../domain/commands/wire';
import { whileSameRows } from '../domain/while-same-rows';
import { posDatabase } from './database';
import {
  applyPendingChanges,
  comparePendingChanges,
  type ParseRecord,
  pendingChangesOfTable,
} from './pending-changes';
import { readCopiedRows } from './row-copies';
import { isHeldInMemory, isTableEmpty, readAllRows, readKeysByIndex, readRowsByIndex } from './rows';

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

/**
 * What waits after a day without a connection is asked for again and again, so it comes from memory. Settled commands
 * stay on disk.
 */
export async function readMutationsInStatuses(statuses: readonly MutationStatus[]): Promise<SyncMutation[]> {
  const { syncMutations } = posDatabase;
  if (!isHeldInMemory(syncMutations) || !statuses.every(isUnresolvedMutationStatus)) {
    return readRowsByIndex(syncMutations, 'status', statuses);
  }
  const unresolved = { index: 'status', values: unresolvedMutationStatuses };
  return (await readCopiedRows(syncMutations, unresolved)).filter(({ status }) => statuses.includes(status));
}

/** A screen that reads several tables loads these once, first, and hands them to every reader. */
export function loadOverlayPendingChanges(): Promise<LocalPendingChange[]> {
  return loadPendingChangesInStatuses(overlayMutationStatuses);
}

export function loadPendingChangesOfTables(
  tables: readonly SyncedTable[],
  statuses: readonly MutationStatus[] = overlayMutationStatuses,
): Promise<LocalPendingChange[]> {
  return loadPendingChangesInStatuses(statuses, (change) => tables.includes(change.table));
}

export async function loadRecordsWithOverlay<Row extends { id: string }>(input: {
  table: SyncedTable;
  loadConfirmed: () => PromiseLike<readonly Row[]>;
  parseRecord: ParseRecord<Row>;
  preloadedChanges?: readonly LocalPendingChange[] | undefined;
  statuses?: readonly MutationStatus[] | undefined;
}): Promise<readonly Row[]> {
  // The changes come first: one that the server confirms between the two reads is then found in both,
  // the other way round it would be found in neither.
  const pendingChanges =
    input.preloadedChanges ?? (await loadPendingChangesOfTables([input.table], input.statuses));
  const confirmedRecords = await input.loadConfirmed();
  return layOver({ ...input, confirmedRecords, pendingChanges });
}

interface LaidOver {
  confirmedRecords: readonly unknown[];
  changes: readonly LocalPendingChange[];
  records: readonly unknown[];
}

const lastLaidOver = new Map<SyncedTable, LaidOver>();

/** The same list again as long as neither the table nor what waits for it has changed. */
function layOver<Row extends { id: string }>({
  table,
  confirmedRecords,
  pendingChanges,
  parseRecord,
}: {
  table: SyncedTable;
  confirmedRecords: readonly Row[];
  pendingChanges: readonly LocalPendingChange[];
  parseRecord: ParseRecord<Row>;
}): readonly Row[] {
  const changes = pendingChangesOfTable(pendingChanges, table);
  const last = lastLaidOver.get(table);
  if (last?.confirmedRecords === confirmedRecords && isSameList(last.changes, changes)) {
    return last.records as readonly Row[];
  }
  const records = applyPendingChanges(confirmedRecords, changes, parseRecord);
  if (changes.length > 0) lastLaidOver.set(table, { confirmedRecords, changes, records });
  return records;
}

/**
 * After a day without a connection these are many, so they come from the copy in memory. Meanwhile one command can
 * take the place of another: the commands are asked for before and after, so that one of the two is found.
 */
async function loadPendingChangesInStatuses(
  statuses: readonly MutationStatus[],
  isWanted: (change: LocalPendingChange) => boolean = () => true,
): Promise<LocalPendingChange[]> {
  const { syncMutations, localPendingChanges } = posDatabase;
  // Mostly nothing waits, and every reader asks.
  if (await isTableEmpty(localPendingChanges)) return [];
  const before = await readKeysByIndex(syncMutations, 'status', statuses);
  const changes = await readAllRows(localPendingChanges);
  const mutationIds = [...before, ...(await readKeysByIndex(syncMutations, 'status', statuses))];
  return changesInOrder({ changes, mutationIds }).filter(isWanted);
}

/** Thousands may wait, and every reader of every screen asks for them. */
const changesInOrder = whileSameRows(
  ({ changes, mutationIds }: { changes: readonly LocalPendingChange[]; mutationIds: readonly string[] }) => {
    const shown = new Set(mutationIds);
    return changes.filter(({ mutationId }) => shown.has(mutationId)).sort(comparePendingChanges);
  },
);
