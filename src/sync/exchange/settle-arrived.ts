import type { LocalPendingChange, SyncMutation } from '../../domain/commands/sync-records';
import { posDatabase } from '../../store/database';
import { readRowsByIndex } from '../../store/rows';
import { loadMutationsWithStatus, loadRequeuedMutations, storeMutations } from '../queue/mutation-store';
import { confirmAckedMutations } from '../queue/mutation-upkeep';
import { isLeftByColleague, markAckedNeedsPull } from '../queue/mutations';

/** A row here is written once, by the command that makes it. */
const entryTables = ['saleLines', 'payments', 'stockMovements'];

/**
 * The server's rows take the place of the pending ones at once: seen together, they would count twice. Runs inside the
 * transaction that brings them.
 */
export async function settleArrivedMutations(retentionAnchor: number | null): Promise<void> {
  const unanswered = await loadUnansweredMutations();
  const arrivedIds = await findArrived(await loadEntriesOf(unanswered));
  const now = Date.now();
  await storeMutations(
    unanswered.filter(({ id }) => arrivedIds.has(id)).map((mutation) => markAckedNeedsPull(mutation, now)),
  );
  await confirmAckedMutations(retentionAnchor);
}

/** The ids of the rows by which a pull shows that the server has taken a command although its answer got lost. */
export async function loadUnansweredEntryIds(): Promise<ReadonlySet<string>> {
  const entries = await loadEntriesOf(await loadUnansweredMutations());
  return new Set(entries.map(({ recordId }) => recordId));
}

/** They were sent, and nobody knows what became of them. What a restored server may have lost goes out anyway. */
async function loadUnansweredMutations(): Promise<SyncMutation[]> {
  const unsettled = [
    ...(await loadRequeuedMutations()),
    ...(await loadMutationsWithStatus(['retryable'])),
    ...(await loadMutationsWithStatus(['conflict'])).filter(isLeftByColleague),
  ];
  return unsettled.filter(
    ({ lastAttemptAt, restoreReplayRequired }) => lastAttemptAt !== null && restoreReplayRequired !== true,
  );
}

async function loadEntriesOf(mutations: readonly SyncMutation[]): Promise<LocalPendingChange[]> {
  const ids = mutations.map(({ id }) => id);
  const changes = await readRowsByIndex(posDatabase.localPendingChanges, 'mutationId', ids);
  return changes.filter(({ table }) => entryTables.includes(table));
}

async function findArrived(entries: readonly LocalPendingChange[]): Promise<Set<string>> {
  const arrived = new Set<string>();
  for (const table of entryTables) {
    const entriesOfTable = entries.filter((entry) => entry.table === table);
    const rows = await posDatabase.table(table).bulkGet(entriesOfTable.map(({ recordId }) => recordId));
    for (const [index, entry] of entriesOfTable.entries()) if (rows[index]) arrived.add(entry.mutationId);
  }
  return arrived;
}
