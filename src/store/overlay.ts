// What waits for the server, laid over the stored rows: so the user sees what he has entered.
import { isSameList } from '../domain/collections';
import type { SyncedTable } from '../domain/commands/change-records';
import type { LocalPendingChange, MutationStatus, SyncMutation } from '../domain/commands/sync-records';
import { oncePerList } from '../domain/once-per-list';
import { whileSameRows } from '../domain/while-same-rows';
import { posDatabase } from './database';
import { collectCreatedRecordKeys } from './implied-changes';
import { watchTables } from './kept-states';
import {
  applyPendingChanges,
  comparePendingChanges,
  type ParseRecord,
  pendingChangesOfTable,
} from './pending-changes';
import { isTableCopied, readCopiedRows } from './row-copies';
import { isHeldInMemory, readAllRows, readKeysByIndex, readRowsByIndex } from './rows';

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
  return (await readCopiedRows(syncMutations, unresolved)).filter(({ status }) => statuses.includes(status));
}

const unresolved = { index: 'status', values: unresolvedMutationStatuses };

/**
 * All that is unresolved, for whoever shows what it changes. That comes and goes with the pending changes, or with a
 * refusal: a live query is not read again for each step that a long queue takes on its way to the server.
 */
export function readWaitingMutations(): Promise<readonly SyncMutation[]> {
  const { syncMutations, localPendingChanges } = posDatabase;
  return readCopiedRows(syncMutations, unresolved, () =>
    Promise.all([
      watchTables([localPendingChanges.name]),
      readRowsByIndex(syncMutations, 'status', ['conflict', 'rejected']),
    ]),
  );
}

/** Older versions noted in the status alone that they were sending it. */
export function isNeverSent({ status, attemptCount, lastAttemptAt }: SyncMutation): boolean {
  return status === 'queued' && attemptCount === 0 && lastAttemptAt === null;
}

/** In a new command, which is younger than its place in the queue: the server may know its records. */
export function isSentAgain({ command, createdAt }: SyncMutation): boolean {
  return command.createdAt !== createdAt;
}

/** The sales and payments that wait and were never sent. None are known until somebody has needed all that is unresolved. */
export async function readIdsKnownOnlyHere(
  pendingChanges: readonly LocalPendingChange[],
): Promise<ReadonlySet<string>> {
  const { syncMutations } = posDatabase;
  const isAtHand = isHeldInMemory(syncMutations) && isTableCopied(syncMutations.name, unresolved);
  return pendingChanges.length > 0 && isAtHand ? idsKnownOnlyHere(await readWaitingMutations()) : new Set();
}

const idsKnownOnlyHere = oncePerList((mutations: readonly SyncMutation[]) => {
  const created = mutations
    .filter((mutation) => isNeverSent(mutation) && !isSentAgain(mutation))
    .flatMap(({ command }) => collectCreatedRecordKeys(command));
  // Others may have been there before the command.
  const entered = created.filter(({ table }) => table === 'sales' || table === 'payments');
  return new Set(entered.map(({ recordId }) => recordId));
});

/** From the rows in memory, if somebody has needed them: thousands of keys take longer than a look into the journal. */
async function readMutationIds(statuses: readonly MutationStatus[]): Promise<string[]> {
  const { syncMutations } = posDatabase;
  if (!isHeldInMemory(syncMutations) || !isTableCopied(syncMutations.name, unresolved)) {
    return readKeysByIndex(syncMutations, 'status', statuses);
  }
  const isShown = statuses === overlayMutationStatuses;
  const mutations = await (isShown ? readWaitingMutations() : readMutationsInStatuses(statuses));
  return mutations.filter(({ status }) => statuses.includes(status)).map(({ id }) => id);
}

/** A screen that reads several tables loads these once, first, and hands them to every reader. */
export function loadOverlayPendingChanges(): Promise<LocalPendingChange[]> {
  return loadPendingChangesInStatuses(overlayMutationStatuses);
}

export function loadPendingChangesOfTables(
  tables: readonly SyncedTable[],
  statuses: readonly MutationStatus[] = overlayMutationStatuses,
): Promise<LocalPendingChange[]> {
  return loadPendingChangesInStatuses(statuses, tables);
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
 * After a day without a connection these are many, so they come from memory; until somebody has needed them all, those
 * of a few tables are read alone.
 */
async function loadPendingChangesInStatuses(
  statuses: readonly MutationStatus[],
  tables?: readonly SyncedTable[],
): Promise<LocalPendingChange[]> {
  const { localPendingChanges } = posDatabase;
  const mutationIds = await readMutationIds(statuses);
  // Mostly nothing waits, and every reader asks.
  if (mutationIds.length === 0) return [];
  const isInMemory = isHeldInMemory(localPendingChanges);
  const isPart = tables !== undefined && !(isInMemory && isTableCopied(localPendingChanges.name));
  const changes = isPart
    ? await readRowsByIndex(localPendingChanges, 'table', tables)
    : await readAllRows(localPendingChanges);
  // Meanwhile one command can have taken the place of another: one of the two is found.
  const known = new Set(mutationIds);
  const isNew = changes.some(({ mutationId }) => !known.has(mutationId));
  if (isNew) mutationIds.push(...(await readMutationIds(statuses)));
  if (isPart) return changesInOrder({ changes, mutationIds });
  // What is read from disk are other objects, for which the figures that rest on those in memory would be made anew.
  const all = (isInMemory ? allChangesInOrder : changesInOrder)({ changes, mutationIds });
  return tables ? all.filter(({ table }) => tables.includes(table)) : all;
}

interface WaitingChanges {
  changes: readonly LocalPendingChange[];
  mutationIds: readonly string[];
}

function changesInOrder({ changes, mutationIds }: WaitingChanges): LocalPendingChange[] {
  const shown = new Set(mutationIds);
  return changes.filter(({ mutationId }) => shown.has(mutationId)).sort(comparePendingChanges);
}

/** Thousands may wait, and every reader of every screen asks for them. */
const allChangesInOrder = whileSameRows(changesInOrder);
