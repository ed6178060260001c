import { groupBy } from '../../domain/collections';
import type { LocalPendingChange, SyncMutation } from '../../domain/commands/sync-records';
import type { Sale } from '../../domain/records/sales';
import type { TransferDraft } from '../../domain/records/transfer-drafts';
import { posDatabase } from '../../store/database';
import { readRowsByIndex } from '../../store/rows';
import {
  deletePendingChangesOf,
  loadMutationsWithStatus,
  loadRequeuedMutations,
  storeMutations,
} from '../queue/mutation-store';
import { confirmAckedMutations } from '../queue/mutation-upkeep';
import { isLeftByColleague, isRestoreReplay, markAckedNeedsPull } from '../queue/mutations';
import { followBalances } from '../queue/waiting-balances';

/** A row here is written once, by the command that makes it. */
const entryTables = ['saleLines', 'payments', 'stockMovements'];

/**
 * The server's rows take the place of the pending ones at once: seen together, they would count twice. Runs inside the
 * transaction that brings them.
 */
export async function settleArrivedMutations(retentionAnchor: number | null): Promise<void> {
  const unanswered = await loadUnansweredMutations();
  const arrivedIds = await findArrived(await loadChangesOf(unanswered));
  const arrived = unanswered.filter(({ id }) => arrivedIds.has(id));
  const now = Date.now();
  await deletePendingChangesOf(arrived);
  // What a restored server may have lost goes out anyway.
  const settled = arrived.filter((mutation) => !isRestoreReplay(mutation));
  await storeMutations(settled.map((mutation) => markAckedNeedsPull(mutation, now)));
  await confirmAckedMutations(retentionAnchor);
  await followBalances();
}

/** The ids of the rows by which a pull shows that the server has taken a command although its answer got lost. */
export async function loadUnansweredEntryIds(): Promise<ReadonlySet<string>> {
  const changes = await loadChangesOf(await loadUnansweredMutations());
  return new Set(changes.filter(isEntry).map(({ recordId }) => recordId));
}

/** They were sent, and nobody knows what became of them. */
async function loadUnansweredMutations(): Promise<SyncMutation[]> {
  const unsettled = [
    ...(await loadRequeuedMutations()),
    ...(await loadMutationsWithStatus(['retryable', 'auth_blocked'])),
    ...(await loadMutationsWithStatus(['conflict'])).filter(isLeftByColleague),
  ];
  return unsettled.filter(({ lastAttemptAt }) => lastAttemptAt !== null);
}

function loadChangesOf(mutations: readonly SyncMutation[]): Promise<LocalPendingChange[]> {
  const ids = mutations.map(({ id }) => id);
  return readRowsByIndex(posDatabase.localPendingChanges, 'mutationId', ids);
}

function isEntry(change: LocalPendingChange): boolean {
  return entryTables.includes(change.table) || isNewSale(change) || carriedGoodsId(change) !== null;
}

/** A debt that was only written down has neither goods nor money. A sale that stood here before is at most voided. */
function isNewSale({ table, payload }: LocalPendingChange): boolean {
  return table === 'sales' && payload !== null && (payload as Sale).status !== 'voided';
}

/** A seller's transfer is booked by the server itself, under this id, which its list names as well. */
function carriedGoodsId({ table, payload }: Pick<LocalPendingChange, 'table' | 'payload'>): string | null {
  if (table !== 'transferDrafts' || !payload) return null;
  return (payload as TransferDraft).completedTransferGroupId ?? null;
}

/** The ids of the commands whose entries are here among the server's rows. */
export async function findArrived(changes: readonly LocalPendingChange[]): Promise<Set<string>> {
  const arrived = new Set<string>();
  for (const [table, entries] of groupBy(changes.filter(isEntry), (entry) => entry.table)) {
    const rows = await posDatabase.table(table).bulkGet(entries.map(({ recordId }) => recordId));
    for (const [index, entry] of entries.entries()) {
      const payload = rows[index];
      // The list has been here before, only not as one whose goods were carried over.
      if (payload && carriedGoodsId({ table, payload }) === carriedGoodsId(entry))
        arrived.add(entry.mutationId);
    }
  }
  return arrived;
}
