import { groupBy } from '../../domain/collections';
import type { LocalPendingChange, SyncMutation } from '../../domain/commands/sync-records';
import { syncDatabaseEpochChangedCode } from '../../domain/commands/wire';
import { posDatabase } from '../../store/database';
import { isUnresolvedMutationStatus } from '../../store/overlay';
import {
  deletePendingChangesOf,
  pendingChangesOf,
  storeMutations,
  storeWithPendingChanges,
} from '../queue/mutation-store';
import {
  isFailedRestoreReplay,
  isHeldByReset,
  isLeftByColleague,
  isRestoreReplay,
  isSaleCorrectionCommand,
  markGenerationChangedConflict,
  markManualReconciliationConflict,
  markReplayUnsupported,
  unsentMutationStatuses,
} from '../queue/mutations';
import type { HistoryChange } from './server-history';
import { findArrived } from './settle-arrived';

// What a snapshot means for the commands of its account. All of it runs inside the snapshot's transaction.

const settledStatuses = ['confirmed', 'acked_needs_pull'];
const replayMessage = 'База данных была восстановлена. Изменение будет безопасно повторено.';

/**
 * The server's data are others than those that the commands were made against. What it had accepted is in them, unless
 * the database itself went back too.
 */
export function stopAfterDataReplaced(
  mutations: readonly SyncMutation[],
  { isGenerationChanged, isEpochChanged, isTimelineClosed }: HistoryChange,
  now: number,
): Promise<void> {
  const mayHaveForgotten = isGenerationChanged && isEpochChanged;
  const stopped = mutations.flatMap((mutation) => {
    if (isFailedRestoreReplay(mutation)) return [];
    if (isRestoreReplay(mutation) || (mayHaveForgotten && isSettled(mutation))) {
      return [markManualReconciliationConflict(mutation, now)];
    }
    const isOpen = isSettled(mutation) ? isTimelineClosed : isUnresolvedMutationStatus(mutation.status);
    return isOpen ? [markGenerationChangedConflict(mutation, now)] : [];
  });
  return storeWithPendingChanges(stopped);
}

/**
 * The server went back to a backup of the same data: it gets again what it may have forgotten. It had taken all of it,
 * so an owner sends what colleagues have sent from here as well: nobody else would.
 */
export async function replayAfterDatabaseRestore(
  mutations: readonly SyncMutation[],
  userId: string,
  now: number,
): Promise<void> {
  const unsent = mutations.filter(
    (mutation) =>
      (unsentMutationStatuses.includes(mutation.status) && !isHeldByReset(mutation)) ||
      isLeftByColleague(mutation),
  );
  const settled = mutations.filter(isSettled);
  const corrections = settled.filter(isSaleCorrectionCommand);
  const replays = [
    ...unsent.filter(isRestoreReplay),
    ...settled
      .filter((mutation) => !isSaleCorrectionCommand(mutation))
      .map((mutation) => ({ ...markForReplay(mutation, now), userId })),
  ];

  // Those of the unsent ones stay: a customer's new debt is not in the command that they are built from.
  await deletePendingChangesOf([...settled, ...replays]);
  await storeWithPendingChanges(unsent.filter((mutation) => !isRestoreReplay(mutation)));
  await storeMutations([...replays, ...corrections.map((mutation) => markReplayUnsupported(mutation, now))]);
  await posDatabase.localPendingChanges.bulkPut(await findForgotten(replays));
}

/**
 * What the backup lacks of these. The rest is among the server's rows: shown as pending too, three weeks of sales would
 * leave the shelves a second time, and old prices come back.
 */
async function findForgotten(replays: readonly SyncMutation[]): Promise<LocalPendingChange[]> {
  const changes = replays.flatMap((mutation) => pendingChangesOf(mutation, mutation.balances));
  const arrivedIds = await findArrived(changes);
  const doubtful = changes.filter(({ mutationId }) => !arrivedIds.has(mutationId));
  const forgotten: LocalPendingChange[] = [];
  for (const [table, changesOfTable] of groupBy(doubtful, (change) => change.table)) {
    const rows = await posDatabase.table(table).bulkGet(changesOfTable.map(({ recordId }) => recordId));
    forgotten.push(...changesOfTable.filter((change, index) => !isUpToDate(rows[index], change)));
  }
  return forgotten;
}

function isUpToDate(
  row: Dated | undefined,
  { operation, payload, balanceChange }: LocalPendingChange,
): boolean {
  // A balance can be newer, and lack the sale all the same.
  if (operation === 'delete' || balanceChange !== undefined || row?.updatedAt === undefined) return false;
  return row.updatedAt >= ((payload as Dated).updatedAt ?? 0);
}

interface Dated {
  updatedAt?: number;
}

function isSettled({ status }: SyncMutation): boolean {
  return settledStatuses.includes(status);
}

function markForReplay(mutation: SyncMutation, now: number): SyncMutation {
  return {
    ...mutation,
    status: 'retryable',
    // It had got through. Counted on, one failed request would make weeks of sales travel one by one.
    attemptCount: 0,
    lastErrorCode: syncDatabaseEpochChangedCode,
    lastErrorMessage: replayMessage,
    ackedAt: null,
    confirmedAt: null,
    retentionAnchoredAtServerTime: null,
    nextRetryAt: now,
    restoreReplayRequired: true,
    updatedAt: now,
  };
}
