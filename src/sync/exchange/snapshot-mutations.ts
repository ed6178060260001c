import { type SyncMutation, syncMutationSchema } from '../../domain/records/sync';
import { isUnresolvedMutationStatus } from '../../store/overlay';
import { deletePendingChangesOf, storeMutations, storeWithPendingChanges } from '../queue/mutation-store';
import {
  isFailedRestoreReplay,
  isHeldByReset,
  isSaleCorrectionCommand,
  markGenerationChangedConflict,
  markManualReconciliationConflict,
  markScopeResetConflict,
  replayUnsupportedCode,
} from '../queue/mutations';
import { storeAccessChangedMessage } from './scope-reset';
import type { HistoryChange } from './server-history';

// What a snapshot means for the commands of its account. All of it runs inside the snapshot's transaction.

const settledStatuses = ['confirmed', 'acked_needs_pull'];
const statusesSentAnyway = ['queued', 'pushing', 'retryable', 'auth_blocked'];

const correctionAfterRestoreMessage =
  'После восстановления базы нельзя автоматически повторить устаревшую коррекцию продажи. Нужна ручная сверка с историей до резервной копии.';
const replayMessage = 'База данных была восстановлена. Изменение будет безопасно повторено.';

/** The server's data are others than those that the commands were made against. */
export function stopAfterDataReplaced(
  mutations: readonly SyncMutation[],
  history: HistoryChange,
  now: number,
): Promise<void> {
  return stopMutations(mutations, {
    now,
    catchesSettled: history.isGenerationChanged && history.isEpochChanged,
    isOpen: ({ status }) =>
      isUnresolvedMutationStatus(status) || (history.isTimelineClosed && status === 'confirmed'),
    stop: (mutation) => markGenerationChangedConflict(mutation, now),
  });
}

/** The account has lost access to records that its commands may rest on. */
export function stopAfterScopeLoss(
  mutations: readonly SyncMutation[],
  { isEpochChanged }: HistoryChange,
  now: number,
): Promise<void> {
  return stopMutations(mutations, {
    now,
    catchesSettled: isEpochChanged,
    isOpen: ({ status }) =>
      isEpochChanged && status !== 'acked_needs_pull' && isUnresolvedMutationStatus(status),
    stop: (mutation) => markScopeResetConflict(mutation, now, storeAccessChangedMessage),
  });
}

interface StopRules {
  now: number;
  /** Whether the server may have lost what it had accepted. */
  catchesSettled: boolean;
  isOpen: (mutation: SyncMutation) => boolean;
  stop: (mutation: SyncMutation) => SyncMutation;
}

function stopMutations(
  mutations: readonly SyncMutation[],
  { now, catchesSettled, isOpen, stop }: StopRules,
): Promise<void> {
  const stopped = mutations.flatMap((mutation) => {
    if (isFailedRestoreReplay(mutation)) return [];
    const isReplay = mutation.restoreReplayRequired === true;
    if (isReplay || (catchesSettled && isSettled(mutation))) {
      return [markManualReconciliationConflict(mutation, now)];
    }
    return isOpen(mutation) ? [stop(mutation)] : [];
  });
  return storeWithPendingChanges(stopped);
}

/** The server went back to a backup of the same data: it gets again what it may have forgotten. */
export async function replayAfterDatabaseRestore(
  mutations: readonly SyncMutation[],
  now: number,
): Promise<void> {
  const unsent = mutations.filter(
    (mutation) => statusesSentAnyway.includes(mutation.status) && !isHeldByReset(mutation),
  );
  const settled = mutations.filter(isSettled);
  const corrections = settled.filter(isSaleCorrectionCommand);
  const replayed = settled.filter((mutation) => !isSaleCorrectionCommand(mutation));

  await deletePendingChangesOf([...unsent, ...settled]);
  await storeWithPendingChanges([...unsent, ...replayed.map((mutation) => markForReplay(mutation, now))]);
  await storeMutations(corrections.map((mutation) => markReplayUnsupported(mutation, now)));
}

function isSettled({ status }: SyncMutation): boolean {
  return settledStatuses.includes(status);
}

function markForReplay(mutation: SyncMutation, now: number): SyncMutation {
  return syncMutationSchema.parse({
    ...mutation,
    status: 'retryable',
    lastErrorCode: 'sync-database-epoch-changed',
    lastErrorMessage: replayMessage,
    ackedAt: null,
    confirmedAt: null,
    retentionAnchoredAtServerTime: null,
    nextRetryAt: now,
    restoreReplayRequired: true,
    updatedAt: now,
  });
}

function markReplayUnsupported(mutation: SyncMutation, now: number): SyncMutation {
  return syncMutationSchema.parse({
    ...mutation,
    status: 'conflict',
    lastErrorCode: replayUnsupportedCode,
    lastErrorMessage: correctionAfterRestoreMessage,
    nextRetryAt: null,
    restoreReplayRequired: true,
    updatedAt: now,
  });
}
