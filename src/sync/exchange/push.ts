import type { SyncMutation } from '../../domain/commands/sync-records';
import {
  type PushCommandStatus,
  type PushRequest,
  type PushResponse,
  pushResponseSchema,
  syncDatabaseEpochChangedCode,
  syncGenerationChangedCode,
  syncScopeChangedCode,
} from '../../domain/commands/wire';
import type { AuthSession } from '../../domain/records/session';
import { readTextField } from '../../domain/unchecked-fields';
import {
  apiRequestTimeoutMs,
  errorBodyLimitBytes,
  maxSyncRequestTimeoutMs,
  readJsonResponse,
  readJsonResponseOrNull,
  syncResponseLimitBytes,
} from '../../platform/http';
import { withCrossTabLock } from '../../platform/locks';
import { isRemoteSyncEnabled } from '../../platform/run-mode';
import { posDatabase } from '../../store/database';
import { readAllRows } from '../../store/rows';
import { writeTurnLockName } from '../queue/lock-names';
import {
  assertNoForeignMutations,
  assignAnonymousMutations,
  requeueAuthBlockedMutations,
} from '../queue/mutation-accounts';
import {
  changeQueue,
  deletePendingChangesOf,
  loadUnresolvedMutations,
  storeMutations,
} from '../queue/mutation-store';
import {
  awaitsAuthoritativeRefresh,
  isFailed,
  isRestoreReplay,
  isSaleCorrectionCommand,
  isSendableNow,
  markAckedNeedsPull,
  markPushing,
  markPushOutcome,
  markRetryable,
  markSuperseded,
  requestFailureCodes,
} from '../queue/mutations';
import { isSuspect, selectPushBatch } from '../queue/push-batch';
import { joinRefusedEntries, refusalTables } from '../queue/refused-entries';
import {
  loadAuthSession,
  NotSignedInError,
  sessionExpiredSyncMessage,
  updateSyncState,
} from '../queue/sync-state';
import { followBalances } from '../queue/waiting-balances';
import { isNetworkError } from '../server/account-failures';
import { authorizedRequest } from '../server/authorized-request';
import { needsSignInOrUpdate } from '../server/sync-failures';
import { releaseWhatHasGround } from './held-commands';
import { pullChanges, refreshAuthoritatively } from './pull';
import { resetForScopeChange } from './scope-reset';

const resetCodes = [syncGenerationChangedCode, syncDatabaseEpochChangedCode, syncScopeChangedCode];
const pushFailedMessage = 'Не удалось отправить изменения на сервер.';
const timeForEachCommandMs = 3_000;

/**
 * Sends the queue in batches, each followed by a pull, until nothing more can go out now. Returns whether it
 * has pulled.
 */
export async function pushPendingMutations(): Promise<boolean> {
  if (!isRemoteSyncEnabled()) return false;
  await updateSyncState({ status: 'syncing', errorMessage: null });
  let hasPulled = false;
  let clearedSuspects = 0;
  for (;;) {
    // Nobody who sells waits for a long queue.
    await withCrossTabLock(writeTurnLockName, async () => undefined);
    const step = await takePushStep(clearedSuspects);
    if (step === 'done') return hasPulled;
    if (step === 'cleared-suspect') clearedSuspects += 1;
    hasPulled ||= step !== 'requeued';
  }
}

/** What one pass over the queue came to. */
type PushStep = 'pulled' | 'cleared-suspect' | 'requeued' | 'done';

async function takePushStep(clearedSuspects: number): Promise<PushStep> {
  const unresolved = await loadUnresolvedMutations();
  if (unresolved.length === 0) return finishWith('idle', null);
  const session = await loadAuthSession();
  if (!session) throw new NotSignedInError();
  await assertNoForeignMutations(session);

  const held = unresolved.find(({ status }) => status === 'auth_blocked');
  if (held) return releaseHeldMutations(held, session);

  if (await releaseWhatHasGround(unresolved)) return 'requeued';

  const pendingChanges = await readAllRows(posDatabase.localPendingChanges);
  const batch = selectPushBatch(unresolved, pendingChanges, Date.now(), clearedSuspects);
  if (batch.length > 0) {
    await pushMutations(batch);
    await pullChanges();
    return batch.some(isSuspect) ? 'cleared-suspect' : 'pulled';
  }
  if (unresolved.some(({ status }) => status === 'acked_needs_pull')) {
    await pullChanges();
    return 'pulled';
  }
  if (unresolved.some(awaitsAuthoritativeRefresh)) {
    await refreshAuthoritatively();
    return 'pulled';
  }
  const failed = unresolved.find(isFailed);
  if (!failed) return finishWith('idle', null);
  return finishWith('error', failed.lastErrorMessage ?? 'Есть изменение, которое нужно разобрать вручную.');
}

async function finishWith(status: 'idle' | 'error', errorMessage: string | null): Promise<'done'> {
  await updateSyncState({ status, errorMessage });
  return 'done';
}

async function releaseHeldMutations(held: SyncMutation, { user }: AuthSession): Promise<PushStep> {
  const { id: userId, businessId = null } = user;
  await assignAnonymousMutations(userId, businessId);
  await requeueAuthBlockedMutations(userId, businessId);
  const current = await posDatabase.syncMutations.get(held.id);
  if (current?.status !== 'auth_blocked') return 'requeued';
  return finishWith('error', current.lastErrorMessage ?? sessionExpiredSyncMessage);
}

/** What became of one request, once the queue says so too. */
type PushOutcome =
  { kind: 'answered'; needsRefresh: boolean } | { kind: 'reset'; code: string } | { kind: 'refused' };

export async function pushMutations(batch: readonly SyncMutation[]): Promise<void> {
  const claimed = await claimForPush(batch);
  if (claimed.length === 0) return;
  const outcome = await sendAndRecord(claimed);
  if (outcome.kind === 'refused') throw new Error(pushFailedMessage);
  if (outcome.kind === 'reset') await reloadAfterReset(outcome.code);
  else if (outcome.needsRefresh) await refreshAuthoritatively();
}

/** Another window may have settled some of them since they were chosen. */
export async function claimForPush(batch: readonly SyncMutation[]): Promise<SyncMutation[]> {
  const now = Date.now();
  const { syncMutations } = posDatabase;
  return posDatabase.transaction('rw', syncMutations, async () => {
    const stored = await syncMutations.bulkGet(batch.map(({ id }) => id));
    const claimed = stored
      .filter((mutation) => mutation !== undefined)
      .filter((mutation) => isSendableNow(mutation, now))
      .map((mutation) => markPushing(mutation, now));
    await storeMutations(claimed);
    return claimed;
  });
}

async function sendAndRecord(claimed: readonly SyncMutation[]): Promise<PushOutcome> {
  const timeLimitMs = Math.min(
    apiRequestTimeoutMs + timeForEachCommandMs * claimed.length,
    maxSyncRequestTimeoutMs,
  );
  const request: PushRequest = { commands: claimed.map(({ command }) => command) };
  try {
    const response = await authorizedRequest(
      '/api/sync/push',
      { method: 'POST', body: JSON.stringify(request) },
      timeLimitMs,
    );
    if (!response.ok) return await recordRefusal(claimed, response, timeLimitMs);
    const answer = await readJsonResponse(response, syncResponseLimitBytes, timeLimitMs);
    return await recordAnswer(claimed, pushResponseSchema.parse(answer));
  } catch (error) {
    // Without an answer nobody knows whether the server has them. It takes each command only once.
    if (!needsSignInOrUpdate(error)) {
      const [code, message] = isNetworkError(error)
        ? [requestFailureCodes.offline, 'Нет связи с сервером. Повторим автоматически.']
        : [requestFailureCodes.unreadable, 'Ответ сервера не удалось прочитать. Повторим автоматически.'];
      await retryLater(claimed, code, message).catch(() => undefined);
    }
    throw error;
  }
}

function retryLater(claimed: readonly SyncMutation[], code: string | null, message: string): Promise<void> {
  return storeMutations(claimed.map((mutation) => markRetryable(mutation, code, message)));
}

async function recordRefusal(
  claimed: readonly SyncMutation[],
  response: Response,
  timeLimitMs: number,
): Promise<PushOutcome> {
  const body = await readJsonResponseOrNull(response, errorBodyLimitBytes, timeLimitMs);
  const code = readTextField(body, 'code');
  if (response.status !== 409 || code === null || !resetCodes.includes(code)) {
    // Too many requests are no fault of what this one held.
    const failure = response.status === 429 ? 'too-many-requests' : requestFailureCodes.refused;
    await retryLater(claimed, failure, pushFailedMessage);
    return { kind: 'refused' };
  }
  const message = readTextField(body, 'message')?.trim() || 'Требуется полное обновление данных.';
  await retryLater(claimed, code, message);
  return { kind: 'reset', code };
}

/** All results or none: a half-recorded answer would send settled commands again. */
async function recordAnswer(
  claimed: readonly SyncMutation[],
  { results, latestCursor: answeredCursor }: PushResponse,
): Promise<PushOutcome> {
  const resultOf = new Map(results.map((result) => [result.commandId, result]));
  const answered = claimed.map((sent) => {
    const mutation = { ...sent, answeredCursor };
    const result = resultOf.get(mutation.id);
    if (result) return withResult(mutation, result.status, result.errorCode, result.errorMessage);
    return markRetryable(mutation, 'missing-result', 'Сервер не вернул статус для отправленного изменения.');
  });
  const store = () => storeAnswered(answered);
  // What is refused no longer shows: whoever reads what a customer owes, and adds to it, has to be through with it.
  await (answered.some(isFailed) ? withCrossTabLock(writeTurnLockName, store) : store());
  return { kind: 'answered', needsRefresh: results.some(({ errorCode }) => isOfOtherData(errorCode)) };
}

export function storeAnswered(mutations: readonly SyncMutation[]): Promise<void> {
  return changeQueue(async () => {
    await deletePendingChangesOf(mutations.filter(({ status }) => status === 'superseded'));
    await storeMutations(mutations);
    await joinRefusedEntries(mutations.filter(({ lastErrorCode }) => !isOfOtherData(lastErrorCode)));
    if (mutations.some(isFailed)) await followBalances();
  }, refusalTables);
}

/** After plain refusals the data are loaded anew only once, when the whole queue is through. */
function isOfOtherData(errorCode: string | null): boolean {
  return errorCode === syncGenerationChangedCode || errorCode === syncDatabaseEpochChangedCode;
}

export function recordPushResult(
  mutation: SyncMutation,
  status: PushCommandStatus,
  errorCode: string | null,
  errorMessage: string | null,
): Promise<void> {
  return storeAnswered([withResult(mutation, status, errorCode, errorMessage)]);
}

function withResult(
  mutation: SyncMutation,
  status: PushCommandStatus,
  errorCode: string | null,
  errorMessage: string | null,
): SyncMutation {
  const now = Date.now();
  switch (status) {
    case 'applied':
    case 'duplicate':
      return markAckedNeedsPull(mutation, now);
    case 'retryable':
      return markRetryable(
        mutation,
        errorCode,
        errorMessage ?? 'Сервер временно не смог принять изменение. Попробуем еще раз.',
      );
    case 'conflict':
    case 'rejected':
      if (isSaleCorrectionCommand(mutation) && !isRestoreReplay(mutation)) {
        return markSuperseded(mutation, now, errorCode ?? undefined, errorMessage ?? undefined);
      }
      return markPushOutcome({ mutation, status, errorCode, errorMessage, now });
  }
}

/** The server speaks of other data than the device holds. */
async function reloadAfterReset(code: string): Promise<void> {
  if (code !== syncDatabaseEpochChangedCode) {
    const session = await loadAuthSession();
    if (!session) throw new NotSignedInError(sessionExpiredSyncMessage);
    await resetForScopeChange(session, { isOtherData: code === syncGenerationChangedCode });
  }
  await pullChanges({ forceFullRefresh: true });
}
