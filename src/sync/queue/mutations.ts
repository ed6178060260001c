import { hashCommandPayload } from '../../domain/commands/payload-hash';
import {
  type MutationStatus,
  type SyncMutation,
  syncMutationSchema,
} from '../../domain/commands/sync-records';
import {
  immutableHistoryRequiredCode,
  immutableHistoryRequiredMessage,
  type SyncCommand,
  syncGenerationChangedCode,
} from '../../domain/commands/wire';

export const sendableMutationStatuses: readonly MutationStatus[] = ['queued', 'retryable', 'auth_blocked'];
export const failedMutationStatuses: readonly MutationStatus[] = ['conflict', 'rejected'];
export const finalMutationStatuses: readonly MutationStatus[] = ['confirmed', 'superseded'];
export const unsentMutationStatuses: readonly MutationStatus[] = [...sendableMutationStatuses, 'pushing'];
/** While a command is in one of these, later commands for the same records wait. */
export const orderingBlockingStatuses: readonly MutationStatus[] = [
  ...unsentMutationStatuses,
  ...failedMutationStatuses,
];

/** Written by older versions, when the member's access to a store had changed. */
export const scopeResetCode = 'scope-reset-required';
const resetErrorCodes = [scopeResetCode, syncGenerationChangedCode];
export const manualReconciliationCode = 'restore-replay-manual-reconciliation';
export const replayUnsupportedCode = 'restore-replay-unsupported';
export const restoreErrorCodes = [...resetErrorCodes, replayUnsupportedCode, manualReconciliationCode];
/** How a request fails as a whole: maybe because of one of its commands. */
export const requestFailureCodes = {
  offline: 'network-error',
  unreadable: 'unreadable-answer',
  refused: 'push-failed',
} as const;
/** The app was closed while the command was on its way. */
export const interruptedCode = 'interrupted';
export const supersededCode = 'superseded';
/** An owner has compared it with the server's data himself. */
export const reconciledCode = 'manual-reconciled';
/** The server has the same sale already, under another id. */
export const duplicateSaleCode = 'duplicate-sale';
/** A refusal like any other: what the server does not know can be sent again or given up. */
export const unknownCommandCode = 'command-unknown';
/** Nobody has refused it: it waits for an owner's decision, because whoever recorded it is not here to send it. */
export const colleagueCommandCode = 'recorded-by-colleague';
/** Nor this: it belongs to something new that was refused, and goes out once that is saved anew. */
const groundMissingCode = 'ground-missing';
const groundMissingMessage = 'Сначала нужно сохранить заново: ';

const saleCorrectionCommandTypes = [
  'sale.correct-customer',
  'sale.correct-line-variant',
  'sale.correct-lines',
];

export const staleSaleCorrectionMessage = `${immutableHistoryRequiredMessage} Устаревшая локальная корректировка удалена; показана авторитетная история.`;
const generationChangedMessage =
  'Серверные данные были восстановлены или заменены. Это офлайн-изменение нельзя отправить автоматически.';
const replayUnsupportedMessage =
  'После восстановления базы нельзя автоматически повторить устаревшую коррекцию продажи. Нужна ручная сверка с историей до резервной копии.';
const manualReconciliationMessage =
  'После восстановления базы это изменение нельзя безопасно повторить или сбросить. Сверьте его с авторитетными данными вручную.';

export const retryBaseDelayMs = 5_000;
const maxPushRetryDelayMs = 300_000;
/** While the whole server is away nothing is even tried: after some minutes of this the fault is in the command. */
export const attemptsUntilStuck = 5;
const overdueAfterMs = 30 * 60_000;

export function pushRetryDelayMs(attemptCount: number): number {
  return Math.min(retryBaseDelayMs * 2 ** Math.max(attemptCount - 1, 0), maxPushRetryDelayMs);
}

/** Ids are lower-case UUIDs, so comparing their texts gives the order of the database's index too. */
export function sortMutationsByCreation(mutations: readonly SyncMutation[]): SyncMutation[] {
  return mutations.toSorted(
    (left, right) => left.createdAt - right.createdAt || (left.id < right.id ? -1 : 1),
  );
}

export function isFailed(mutation: SyncMutation): boolean {
  return failedMutationStatuses.includes(mutation.status);
}

function hasErrorCode({ lastErrorCode }: SyncMutation, codes: readonly string[]): boolean {
  return lastErrorCode !== null && codes.includes(lastErrorCode);
}

/** Caught by a reset of the local data: a new sign-in does not free it. */
export function isHeldByReset(mutation: SyncMutation): boolean {
  return mutation.status === 'auth_blocked' && hasErrorCode(mutation, resetErrorCodes);
}

export function isSendableNow(mutation: SyncMutation, now: number): boolean {
  return (
    sendableMutationStatuses.includes(mutation.status) &&
    !isHeldByReset(mutation) &&
    isDue(mutation.nextRetryAt, now)
  );
}

/** No wait is longer than the longest delay: the phone's clock ran ahead when such a time was set. */
function isDue(nextRetryAt: number | null, now: number): boolean {
  return nextRetryAt === null || nextRetryAt <= now || nextRetryAt > now + maxPushRetryDelayMs;
}

export function needsManualReconciliation(mutation: SyncMutation): boolean {
  return isFailed(mutation) && (isRestoreReplay(mutation) || hasErrorCode(mutation, restoreErrorCodes));
}

export function awaitsAuthoritativeRefresh(mutation: SyncMutation): boolean {
  return (
    isFailed(mutation) &&
    !needsManualReconciliation(mutation) &&
    (mutation.authoritativeRefreshAt ?? null) === null
  );
}

export function isRestoreBlocked(mutation: SyncMutation): boolean {
  return mutation.status === 'auth_blocked' && hasErrorCode(mutation, restoreErrorCodes);
}

/** The server had taken it before it was restored from a backup, and gets it once more. */
export function isRestoreReplay({ restoreReplayRequired }: SyncMutation): boolean {
  return restoreReplayRequired === true;
}

export function isFailedRestoreReplay(mutation: SyncMutation): boolean {
  return isRestoreReplay(mutation) && isFailed(mutation);
}

export function isLeftByColleague(mutation: SyncMutation): boolean {
  return isFailed(mutation) && hasErrorCode(mutation, [colleagueCommandCode]);
}

export function awaitsGround(mutation: SyncMutation): boolean {
  return isFailed(mutation) && hasErrorCode(mutation, [groundMissingCode]);
}

/** To go out by itself, now or once what it needs is saved. */
export function isWaiting(mutation: SyncMutation): boolean {
  return sendableMutationStatuses.includes(mutation.status) || awaitsGround(mutation);
}

/** What it waits for has been there before, and is only edited: no reason to keep it from being saved. */
export function awaitsEdit(mutation: SyncMutation): boolean {
  return awaitsGround(mutation) && Object.keys(mutation.awaitedEdits ?? {}).length > 0;
}

/** The names of what it waits for. */
export function missingGround({ lastErrorMessage }: SyncMutation): string {
  return lastErrorMessage?.replace(groundMissingMessage, '') ?? '';
}

/** The server was there each time, and still nobody knows what became of it: the user may have it looked up. */
export function isOverdue({ status, attemptCount, firstFailedAt, lastAttemptAt }: SyncMutation): boolean {
  if (status !== 'retryable' && status !== 'pushing') return false;
  if (!firstFailedAt || !lastAttemptAt || attemptCount < attemptsUntilStuck) return false;
  return lastAttemptAt - firstFailedAt >= overdueAfterMs;
}

export function needsDecision(mutation: SyncMutation): boolean {
  return isFailed(mutation) || isOverdue(mutation);
}

/** Only stored queues of old versions hold such commands. */
export function isSaleCorrectionCommand(mutation: SyncMutation): boolean {
  return saleCorrectionCommandTypes.includes(mutation.command.type);
}

export function buildQueuedMutation(
  command: SyncCommand,
  userId: string | null,
  businessId: string | null,
): SyncMutation {
  const payloadHash = command.payloadHash ?? hashCommandPayload(command);
  return syncMutationSchema.parse({
    id: command.commandId,
    command: { ...command, payloadHash },
    userId,
    businessId,
    payloadHash,
    status: 'queued',
    attemptCount: 0,
    lastErrorCode: null,
    lastErrorMessage: null,
    lastAttemptAt: null,
    nextRetryAt: null,
    ackedAt: null,
    confirmedAt: null,
    createdAt: command.createdAt,
    updatedAt: command.createdAt,
  });
}

/** From now on the server may have it, whatever ends this attempt. */
export function markPushing(mutation: SyncMutation, now: number): SyncMutation {
  return { ...mutation, status: 'pushing', lastAttemptAt: now, updatedAt: now };
}

export function markAckedNeedsPull(mutation: SyncMutation, now: number): SyncMutation {
  return {
    ...mutation,
    status: 'acked_needs_pull',
    attemptCount: mutation.attemptCount + 1,
    lastErrorCode: null,
    lastErrorMessage: null,
    firstFailedAt: null,
    lastAttemptAt: now,
    nextRetryAt: null,
    ackedAt: now,
    updatedAt: now,
  };
}

export function markRetryable(
  mutation: SyncMutation,
  errorCode: string | null,
  errorMessage: string | null,
  now = Date.now(),
): SyncMutation {
  const attemptCount = mutation.attemptCount + 1;
  if (!Number.isSafeInteger(attemptCount)) {
    throw new Error('Sync mutation attempt count exceeded the safe integer range.');
  }
  return {
    ...mutation,
    status: 'retryable',
    attemptCount,
    lastErrorCode: errorCode,
    lastErrorMessage: errorMessage,
    firstFailedAt: Math.min(mutation.firstFailedAt ?? now, now),
    lastAttemptAt: now,
    nextRetryAt: now + pushRetryDelayMs(attemptCount),
    updatedAt: now,
  };
}

export interface PushRefusal {
  mutation: SyncMutation;
  status: Extract<MutationStatus, 'conflict' | 'rejected'>;
  errorCode: string | null;
  errorMessage: string | null;
  now: number;
}

export function markPushOutcome({
  mutation,
  status,
  errorCode,
  errorMessage,
  now,
}: PushRefusal): SyncMutation {
  return {
    ...mutation,
    status,
    attemptCount: mutation.attemptCount + 1,
    lastErrorCode: errorCode,
    lastErrorMessage: errorMessage,
    lastAttemptAt: now,
    nextRetryAt: null,
    authoritativeRefreshAt: null,
    updatedAt: now,
  };
}

export function markSuperseded(
  mutation: SyncMutation,
  now: number,
  code: string | null = immutableHistoryRequiredCode,
  message: string | null = staleSaleCorrectionMessage,
): SyncMutation {
  return {
    ...mutation,
    status: 'superseded',
    lastErrorCode: code,
    lastErrorMessage: message,
    nextRetryAt: null,
    updatedAt: now,
  };
}

/** What the server said of it stays readable before the reason. */
export function markReplaced(mutation: SyncMutation, now: number, reason: string): SyncMutation {
  const message = [mutation.lastErrorMessage, reason].filter(Boolean).join(' ');
  return markSuperseded(mutation, now, mutation.lastErrorCode ?? supersededCode, message);
}

export function markConfirmed(
  mutation: SyncMutation,
  now: number,
  retentionAnchor: number | null,
): SyncMutation {
  return {
    ...mutation,
    status: 'confirmed',
    confirmedAt: now,
    restoreReplayRequired: false,
    retentionAnchoredAtServerTime: retentionAnchor ?? mutation.retentionAnchoredAtServerTime ?? null,
    updatedAt: now,
  };
}

export function markAuthBlocked(mutation: SyncMutation, now: number, reason: string): SyncMutation {
  return {
    ...mutation,
    status: 'auth_blocked',
    lastErrorCode: mutation.lastErrorCode ?? 'auth-blocked',
    lastErrorMessage: reason,
    nextRetryAt: null,
    updatedAt: now,
  };
}

export function markRequeued(mutation: SyncMutation, now: number): SyncMutation {
  return {
    ...mutation,
    status: 'queued',
    lastErrorCode: null,
    lastErrorMessage: null,
    nextRetryAt: now,
    updatedAt: now,
  };
}

/** The sign-in that leaves it to an owner loads all data anew, so nothing has to be loaded before he decides. */
export function markLeftByColleague(mutation: SyncMutation, now: number): SyncMutation {
  return {
    ...mutation,
    status: 'conflict',
    lastErrorCode: colleagueCommandCode,
    lastErrorMessage: 'Это записал другой сотрудник, и на сервер это ещё не отправлено.',
    nextRetryAt: null,
    authoritativeRefreshAt: now,
    updatedAt: now,
  };
}

export function markAwaitingGround(mutation: SyncMutation, now: number, names: string): SyncMutation {
  return {
    ...mutation,
    status: 'rejected',
    lastErrorCode: groundMissingCode,
    lastErrorMessage: `${groundMissingMessage}${names}`,
    nextRetryAt: null,
    authoritativeRefreshAt: now,
    updatedAt: now,
  };
}

export function markGenerationChangedConflict(mutation: SyncMutation, now: number): SyncMutation {
  return restoreConflict(mutation, now, syncGenerationChangedCode, generationChangedMessage);
}

/** The server no longer takes the corrections of older versions. */
export function markReplayUnsupported(mutation: SyncMutation, now: number): SyncMutation {
  return restoreConflict(mutation, now, replayUnsupportedCode, replayUnsupportedMessage);
}

export function markManualReconciliationConflict(
  mutation: SyncMutation,
  now: number,
  message = manualReconciliationMessage,
): SyncMutation {
  return restoreConflict(mutation, now, manualReconciliationCode, message);
}

/** The local data it was made against are gone: it must not go out by itself any more. */
function restoreConflict(mutation: SyncMutation, now: number, code: string, message: string): SyncMutation {
  return {
    ...mutation,
    status: 'conflict',
    lastErrorCode: code,
    lastErrorMessage: message,
    nextRetryAt: null,
    restoreReplayRequired: true,
    updatedAt: now,
  };
}
