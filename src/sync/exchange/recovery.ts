import type { SyncMutation } from '../../domain/commands/sync-records';
import { type ServerCommandStatus, serverCommandStatusSchema } from '../../domain/commands/wire';
import {
  apiRequestTimeoutMs,
  errorBodyLimitBytes,
  readJsonResponse,
  readJsonResponseOrNull,
  readServerErrorMessage,
} from '../../platform/http';
import { withCrossTabLock } from '../../platform/locks';
import { isRemoteSyncEnabled } from '../../platform/run-mode';
import { posDatabase } from '../../store/database';
import { giveUp } from '../queue/given-up-grounds';
import { syncTransitionLockName, writeTurnLockName } from '../queue/lock-names';
import {
  changeQueue,
  OperationSettledError,
  requireFailed,
  storeWithoutPendingChanges,
} from '../queue/mutation-store';
import {
  awaitsAuthoritativeRefresh,
  duplicateSaleCode,
  finalMutationStatuses,
  isFailed,
  isLeftByColleague,
  isOverdue,
  markConfirmed,
  markPushOutcome,
  markSuperseded,
  needsManualReconciliation,
  reconciledCode,
  unknownCommandCode,
} from '../queue/mutations';
import { startSyncRun } from '../queue/queue';
import { recoveryRefusal } from '../queue/recovery-refusals';
import { joinRefusedEntries, refusalTables } from '../queue/refused-entries';
import { isMadeAnew, isRenewableEdit } from '../queue/situation';
import { assertSessionIdentity, loadAuthSession, NotSignedInError } from '../queue/sync-state';
import { followBalances } from '../queue/waiting-balances';
import { authorizedRequest } from '../server/authorized-request';
import { pullChanges, refreshAuthoritatively } from './pull';
import { recordPushResult, storeAnswered } from './push';
import { areRenewalsAtHand, loadCommandsBehind, renewEach } from './renewal';

const locallyRemovedMessage = 'Локальные несохранённые данные удалены после проверки серверного журнала.';

/**
 * Keeps what was typed. It runs before the command is gone, in the same transaction, and never for the work of a
 * colleague.
 */
export type KeepWhatIsGivenUp = () => unknown;

/** What was sold can stand there again as an open cart. */
const { customers, saleDrafts, syncState } = posDatabase;
const tablesOfGivingUp = [customers, saleDrafts, syncState, ...refusalTables];

/** Gives up an ordinary failure, once the server's own records are back on the device. */
export async function discardFailedMutation(mutationId: string, keep?: KeepWhatIsGivenUp): Promise<void> {
  const failed = await requireFailed(mutationId);
  if (needsManualReconciliation(failed)) {
    throw recoveryRefusal('reconcileFirst');
  }
  if (awaitsAuthoritativeRefresh(failed)) await refreshFor(mutationId);
  const waiting = (await loadCommandsBehind(failed)).filter(isMadeAnew);
  const canRenewAll = waiting.every(isRenewableEdit) || (await areRenewalsAtHand());

  const wasDiscarded = await changeQueue(async () => {
    const current = await posDatabase.syncMutations.get(mutationId);
    // The refresh or another window has settled it.
    if (!current || !isFailed(current)) return false;
    if (needsManualReconciliation(current)) {
      throw recoveryRefusal('reconcileAfterRefresh');
    }
    if (awaitsAuthoritativeRefresh(current)) {
      throw recoveryRefusal('notRefreshed');
    }
    const isKept = keep !== undefined && !isLeftByColleague(current);
    if (isKept) await keep();
    await giveUp(
      markSuperseded(current, Date.now(), current.lastErrorCode, 'Сброшено вручную пользователем.'),
      isKept,
    );
    return true;
  }, tablesOfGivingUp);
  if (!wasDiscarded) return;
  // What was made over it is made without it.
  const renewed = waiting.filter((mutation) => canRenewAll || isRenewableEdit(mutation));
  await withCrossTabLock(writeTurnLockName, () => renewEach(renewed));
  const run = startSyncRun();
  // Whoever goes on with what he had typed does not wait for the server.
  if (!keep) await run;
}

function refreshFor(mutationId: string): Promise<void> {
  return withCrossTabLock(syncTransitionLockName, async () => {
    const current = await posDatabase.syncMutations.get(mutationId);
    if (current && awaitsAuthoritativeRefresh(current)) await refreshAuthoritatively();
  });
}

/**
 * Settles a failure that followed a restore by what the server's journal says of this very command. No sync run may
 * come between the question and the answer's effect.
 */
export async function checkServerJournalAndDiscard(
  mutationId: string,
  keep?: KeepWhatIsGivenUp,
): Promise<void> {
  if (!isRemoteSyncEnabled()) {
    throw new Error('Проверка серверного журнала доступна только при общей синхронизации.');
  }
  await withCrossTabLock(syncTransitionLockName, async () => {
    const mutation = await requireFailed(mutationId);
    if (!needsManualReconciliation(mutation)) {
      throw recoveryRefusal('noJournalCheck');
    }
    const entry = await askJournal(mutation);
    await pullChanges({ forceFullRefresh: true });
    await settleByJournal(mutationId, entry, keep);
  });
}

/**
 * Looks up what became of a command that the server never answers for. What the journal says counts as the answer to
 * the push; without its word the command goes on being sent.
 */
export async function checkOverdueMutation(mutationId: string): Promise<void> {
  const { syncMutations } = posDatabase;
  await withCrossTabLock(syncTransitionLockName, async () => {
    const overdue = await syncMutations.get(mutationId);
    if (!overdue || !isOverdue(overdue)) throw new OperationSettledError();
    const entry = await askJournal(overdue);
    await changeQueue(async () => {
      const current = await syncMutations.get(mutationId);
      // The session may have been lost meanwhile.
      if (!current || !isOverdue(current)) return;
      if (entry === null) await storeAnswered([markUnknown(current, Date.now())]);
      else await recordPushResult(current, entry.status, entry.errorCode, entry.errorMessage);
    }, refusalTables);
  });
  void startSyncRun();
}

type JournalEntry = ServerCommandStatus & { status: Exclude<ServerCommandStatus['status'], 'pending'> };

/** What the server made of this very command; null when it does not know it. */
async function askJournal(mutation: SyncMutation): Promise<JournalEntry | null> {
  const entry = await fetchJournalEntry(mutation.command.commandId);
  if (entry === null) return null;
  if (!isEntryOf(entry, mutation)) {
    throw recoveryRefusal('otherInJournal');
  }
  const { status } = entry;
  if (status === 'pending') {
    throw recoveryRefusal('stillProcessed');
  }
  return { ...entry, status };
}

async function fetchJournalEntry(commandId: string): Promise<ServerCommandStatus | null> {
  const path = `/api/sync/commands/${encodeURIComponent(commandId)}/status`;
  const response = await authorizedRequest(path, { method: 'GET' }, apiRequestTimeoutMs);
  if (response.ok) {
    return serverCommandStatusSchema.parse(
      await readJsonResponse(response, errorBodyLimitBytes, apiRequestTimeoutMs),
    );
  }
  const body = await readJsonResponseOrNull(response, errorBodyLimitBytes, apiRequestTimeoutMs);
  // The page of a proxy that does not find the server is no word of the journal.
  if (response.status === 404 && body !== null) return null;
  throw new Error(readServerErrorMessage(body, 'Не удалось проверить исходную команду в журнале сервера.'));
}

function isEntryOf(entry: ServerCommandStatus, { command, payloadHash }: SyncMutation): boolean {
  return (
    entry.commandId === command.commandId &&
    entry.deviceId === command.deviceId &&
    entry.type === command.type &&
    entry.payloadHash === payloadHash
  );
}

async function settleByJournal(
  mutationId: string,
  entry: JournalEntry | null,
  keep?: KeepWhatIsGivenUp,
): Promise<void> {
  const session = await loadAuthSession();
  if (!session) throw new NotSignedInError('Сессия истекла. Войдите снова, чтобы завершить восстановление.');
  const { authSession, syncMutations } = posDatabase;
  await changeQueue(async () => {
    await assertSessionIdentity(session);
    const current = await syncMutations.get(mutationId);
    if (!current) return;
    if (!needsManualReconciliation(current)) {
      if (finalMutationStatuses.includes(current.status)) return;
      throw recoveryRefusal('changedMeanwhile');
    }
    if (entry && !isEntryOf(entry, current)) {
      throw new Error('Локальная команда изменилась во время проверки. Нужна ручная сверка владельцем.');
    }
    const now = Date.now();
    if (entry === null) await storeAnswered([markUnknown(current, now)]);
    else if (entry.status === 'applied')
      await storeWithoutPendingChanges([markConfirmed(current, now, null)]);
    else {
      const refused = markPushOutcome({ ...entry, status: entry.status, mutation: current, now });
      await joinRefusedEntries([refused]);
      // What was taken back or corrected here meanwhile leaves nothing to give up.
      if ((await syncMutations.get(mutationId))?.status !== current.status) return followBalances();
      // What the server has under another name is not entered once more.
      if (entry.errorCode !== duplicateSaleCode) await keep?.();
      await giveUp(markRefusedInJournal(current, entry, now), keep !== undefined);
    }
  }, [authSession, ...tablesOfGivingUp]);
}

/** Its changes stay, as those of any refused command: it may go out again. */
function markUnknown(mutation: SyncMutation, now: number): SyncMutation {
  return {
    ...mutation,
    status: 'rejected',
    lastErrorCode: unknownCommandCode,
    lastErrorMessage: 'На сервере этой операции нет.',
    restoreReplayRequired: false,
    authoritativeRefreshAt: now,
    updatedAt: now,
  };
}

function markRefusedInJournal(
  mutation: SyncMutation,
  { errorCode, errorMessage }: ServerCommandStatus,
  now: number,
): SyncMutation {
  const message = `${errorMessage ?? 'Сервер отклонил команду.'} ${locallyRemovedMessage}`;
  return {
    ...markSuperseded(mutation, now, errorCode, message),
    restoreReplayRequired: false,
    authoritativeRefreshAt: now,
  };
}

/** The restore flag stays: it keeps the command on the device for good, as the record of what was reconciled. */
export async function acknowledgeManualReconciliation(mutationId: string): Promise<void> {
  await changeQueue(async () => {
    const mutation = await requireFailed(mutationId);
    if (!needsManualReconciliation(mutation)) throw recoveryRefusal('noReconciliation');
    const message =
      'Ручная сверка подтверждена пользователем; исходная команда сохранена в локальном аудите.';
    // Its void would be refused in turn.
    await joinRefusedEntries([mutation]);
    await storeWithoutPendingChanges([
      { ...markSuperseded(mutation, Date.now(), reconciledCode, message), restoreReplayRequired: true },
    ]);
  }, refusalTables);
  await startSyncRun();
}
