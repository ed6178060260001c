import { syncStateSchema } from '../../domain/commands/sync-records';
import {
  type AuthSession,
  authSessionSchema,
  type LoginResponse,
  loginResponseSchema,
} from '../../domain/records/session';
import { readTextField } from '../../domain/unchecked-fields';
import {
  apiRequestTimeoutMs,
  authResponseLimitBytes,
  errorBodyLimitBytes,
  readErrorMessage,
  readJsonResponse,
  readJsonResponseOrNull,
  readServerErrorMessage,
} from '../../platform/http';
import { withCrossTabLock } from '../../platform/locks';
import { revokePhotoUrls } from '../../platform/photo-urls';
import { posDatabase } from '../../store/database';
import { runSync } from '../exchange/run-sync';
import { authRefreshLockName, syncTransitionLockName } from '../queue/lock-names';
import { requeueAuthBlockedMutations, UnsentChangesOfOthersError } from '../queue/mutation-accounts';
import { loadUnresolvedMutations } from '../queue/mutation-store';
import { convertRestoreBlockedToConflict } from '../queue/mutation-upkeep';
import type { SyncProgress } from '../queue/sync-progress';
import {
  assertSessionTokenUnchanged,
  deleteAuthSession,
  isLocalDataOwnedBy,
  isSameSessionIdentity,
  loadAuthSession,
  loadOrCreateSyncState,
  NotSignedInError,
  SessionChangedError,
} from '../queue/sync-state';
import {
  type AuthOperation,
  AuthResponseError,
  classifyAuthFailure,
  LogoutBlockedByPendingMutationsError,
  NewPasswordMayHoldError,
} from '../server/account-failures';
import { postAccountRequest } from '../server/account-request';
import { fetchColleagueNames } from '../server/admin-calls';
import { authorizedRequestWithSession } from '../server/authorized-request';
import { changeWhoseDevice, clearLocalBusinessData } from '../server/local-business-data';
import { forgetLastAccount, rememberLastAccount } from '../server/remembered-account';
import { signOutAfterSessionLoss } from '../server/session-loss';
import { dropSessionIfUnchanged } from '../server/session-refresh';
import { needsSignInOrUpdate } from '../server/sync-failures';
import { emptyDeviceSyncState, prepareLocalDataForSession, withSessionLocks } from './data-ownership';
import {
  forgetPasswordChange,
  isAnyPasswordChangeUnanswered,
  isPasswordChangeUnanswered,
  notePasswordChange,
} from './unanswered-password-change';

interface LoginOptions {
  onProgress?: (progress: SyncProgress) => void;
}

export async function loginWithPassword(
  email: string,
  password: string,
  { onProgress }: LoginOptions = {},
): Promise<AuthSession> {
  const storedBefore = await loadAuthSession();
  const response = await postAccountRequest('/api/auth/login', { email, password });
  if (!response.ok) {
    const refusal = await readAuthResponseError(response, 'Не удалось войти.');
    throw isAnyPasswordChangeUnanswered() ? withNewPasswordInMind(refusal, 'login') : refusal;
  }
  const answer = await readJsonResponse(response, authResponseLimitBytes, apiRequestTimeoutMs);
  return adoptAuthSession(loginResponseSchema.parse(answer), storedBefore, onProgress);
}

async function readAuthResponseError(response: Response, fallback: string): Promise<AuthResponseError> {
  const body = await readJsonResponseOrNull(response, errorBodyLimitBytes, apiRequestTimeoutMs);
  return new AuthResponseError(
    readServerErrorMessage(body, fallback),
    response.status,
    readTextField(body, 'code'),
  );
}

async function adoptAuthSession(
  answer: LoginResponse,
  storedBefore: AuthSession | null,
  onProgress: LoginOptions['onProgress'],
): Promise<AuthSession> {
  const { discardLocalBusinessStateOnLogin: mustDiscard, ...fields } = answer;
  const session = authSessionSchema.parse(fields);
  const dataKept = await withSessionLocks(async () => {
    await assertStoredSession(storedBefore);
    const kept = await prepareLocalDataForSession(session, mustDiscard);
    await storeSession(session, storedBefore);
    return kept;
  }).catch((error: unknown) => nameColleagues(error, session));
  // He is signed in by now, and the push sets free what this could not.
  await requeueAuthBlockedMutations(session.user.id, session.user.businessId ?? null).catch(() => undefined);
  if (!session.user.passwordChangeRequired) await loadDataForSignIn(session, dataKept, onProgress);
  rememberLastAccount(session);
  forgetPasswordChange();
  return session;
}

/** Whoever cannot sign in for a colleague's unsent changes has to know whom to ask. */
async function nameColleagues(error: unknown, session: AuthSession): Promise<never> {
  if (error instanceof UnsentChangesOfOthersError && error.colleagueIds.length > 0) {
    error.colleagueNames = await fetchColleagueNames(session, error.colleagueIds).catch(() => []);
  }
  throw error;
}

async function assertStoredSession(expected: AuthSession | null): Promise<void> {
  if (expected) await assertSessionTokenUnchanged(expected);
  else if (await loadAuthSession()) throw new SessionChangedError();
}

async function storeSession(session: AuthSession, expected: AuthSession | null): Promise<void> {
  await posDatabase.transaction('rw', posDatabase.authSession, async () => {
    await assertStoredSession(expected);
    await posDatabase.authSession.put(session);
  });
}

/** With his data still on the device a seller can work without a connection; on an empty one he cannot. */
async function loadDataForSignIn(
  session: AuthSession,
  dataKept: boolean,
  onProgress: LoginOptions['onProgress'],
): Promise<void> {
  const { lastCursor } = await loadOrCreateSyncState();
  const forceFullRefresh = lastCursor === 0 || !dataKept;
  try {
    await runSync({ forceFullRefresh, resetRetryTimers: true, onProgress });
  } catch (error) {
    if (!needsSignInOrUpdate(error) && (dataKept || (await isLocalDataOwnedBy(session)))) return;
    // Whatever has become of the session, the run's own failure is what the user has to know.
    await dropSessionIfUnchanged(session).catch(() => null);
    throw error;
  }
}

export async function changeAccountPassword(
  currentPassword: string,
  newPassword: string,
): Promise<AuthSession> {
  const expected = await loadAuthSession();
  if (!expected) throw new NotSignedInError();
  const mayHoldAlready = isPasswordChangeUnanswered(expected.user.id);
  return withCrossTabLock(syncTransitionLockName, () =>
    withCrossTabLock(authRefreshLockName, async () => {
      notePasswordChange(expected.user.id);
      let { response, session } = await postPasswordChange(currentPassword, newPassword, expected);
      if (!response.ok) {
        const refusal = await readAuthResponseError(response, 'Не удалось сменить пароль.');
        // When a connection breaks, the browser asks a second time by itself. Then this is the refusal of its repetition,
        // and the server knows the new password by now.
        if (classifyAuthFailure(refusal, 'change-password') === 'current-password-invalid') {
          ({ response, session } = await postPasswordChange(newPassword, newPassword, session));
        }
        if (!response.ok) throw toPasswordRefusal(refusal, response.status, mayHoldAlready);
      }
      const answer = await readJsonResponse(response, authResponseLimitBytes, apiRequestTimeoutMs);
      const renewed = authSessionSchema.parse(answer);
      if (!isSameSessionIdentity(renewed, session)) throw new SessionChangedError();
      await storeSession(renewed, session);
      forgetPasswordChange();
      return renewed;
    }),
  );
}

function postPasswordChange(currentPassword: string, newPassword: string, session: AuthSession) {
  const body = JSON.stringify({ currentPassword, newPassword });
  const description = { method: 'POST', body };
  return authorizedRequestWithSession('/api/auth/change-password', description, apiRequestTimeoutMs, session);
}

function toPasswordRefusal(
  refusal: AuthResponseError,
  lastStatus: number,
  mayHoldAlready: boolean,
): AuthResponseError {
  if (mayHoldAlready) return withNewPasswordInMind(refusal, 'change-password');
  const isCurrentWrong = classifyAuthFailure(refusal, 'change-password') === 'current-password-invalid';
  // A server in trouble may have taken it all the same, and an earlier change stays in doubt.
  const isInDoubt = lastStatus >= 500 || (isCurrentWrong && lastStatus !== 401);
  if (!isInDoubt) forgetPasswordChange();
  return refusal;
}

/** Where a password is refused that has been changed, maybe, without an answer. */
function withNewPasswordInMind(refusal: AuthResponseError, operation: AuthOperation): AuthResponseError {
  const kind = classifyAuthFailure(refusal, operation);
  if (kind !== 'current-password-invalid' && kind !== 'invalid-credentials') return refusal;
  return new NewPasswordMayHoldError(refusal.message, refusal.statusCode, refusal.code);
}

export async function logoutAndClearLocalData(): Promise<void> {
  await convertRestoreBlockedToConflict();
  // A run that is under way takes no second call, but it sends these as well.
  if (await hasUnresolved()) await withCrossTabLock(syncTransitionLockName, async () => undefined);
  // What it cannot send is still there for the next line.
  if (await hasUnresolved()) await runSync({ resetRetryTimers: true }).catch(() => undefined);
  await assertNothingUnresolved();
  const session = await loadAuthSession();
  if (!session) {
    const error = new NotSignedInError('Сессия истекла. Войдите снова, чтобы завершить выход корректно.');
    await signOutAfterSessionLoss(error.message);
    throw error;
  }
  await withSessionLocks(async () => {
    await assertNothingUnresolved();
    const ended = await withCrossTabLock(authRefreshLockName, () => endServerSession(session));
    await clearDeviceAfterLogout(ended);
  });
  forgetLastAccount();
  forgetPasswordChange();
}

async function assertNothingUnresolved(): Promise<void> {
  if (await hasUnresolved()) throw new LogoutBlockedByPendingMutationsError();
}

async function hasUnresolved(): Promise<boolean> {
  return (await loadUnresolvedMutations()).length > 0;
}

async function endServerSession(expected: AuthSession): Promise<AuthSession> {
  const { response, session } = await authorizedRequestWithSession(
    '/api/auth/logout',
    { method: 'POST' },
    apiRequestTimeoutMs,
    expected,
  );
  if (response.ok) return session;
  const fallback = 'Не удалось завершить серверную сессию. Повторите выход при стабильном подключении.';
  throw new Error(await readErrorMessage(response, fallback));
}

async function clearDeviceAfterLogout(session: AuthSession): Promise<void> {
  const { syncState, syncMutations, localPendingChanges } = posDatabase;
  const { deviceId } = await loadOrCreateSyncState();
  await changeWhoseDevice(async () => {
    await assertSessionTokenUnchanged(session);
    await deleteAuthSession();
    await clearLocalBusinessData();
    await syncMutations.clear();
    await localPendingChanges.clear();
    await syncState.put(syncStateSchema.parse({ id: 'sync', deviceId, ...emptyDeviceSyncState }));
  });
  revokePhotoUrls();
}
