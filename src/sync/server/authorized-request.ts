import { authSessionInvalidCode } from '../../domain/commands/wire';
import type { AuthSession } from '../../domain/records/session';
import { readTextField } from '../../domain/unchecked-fields';
import {
  apiRequestTimeoutMs,
  errorBodyLimitBytes,
  fetchWithApiTimeout,
  readJsonResponseOrNull,
} from '../../platform/http';
import { withCrossTabLock } from '../../platform/locks';
import { requireApiBaseUrl } from '../../platform/run-mode';
import { readStoredStoreContext } from '../../store/store-context';
import { authRefreshLockName } from '../queue/lock-names';
import {
  hasGenerationBinding,
  loadOrCreateSyncState,
  loadSessionExpecting,
  NotSignedInError,
  requireUnchangedSession,
  SessionChangedError,
  sessionExpiredSyncMessage,
} from '../queue/sync-state';
import { setAppVersionHeader } from './account-request';
import { throwIfUpdateRequired } from './required-update';
import { signOutAfterSessionLoss } from './session-loss';
import { dropSessionIfUnchanged, refreshAuthSession, refreshAuthSessionOnce } from './session-refresh';

interface ApiCall {
  path: string;
  description: RequestInit;
  timeoutMs: number;
}

interface AuthorizedAnswer {
  response: Response;
  /** The session that the request was sent with. */
  session: AuthSession;
}

/** Sends as the signed-in user and renews his session when the server asks for it; the status is the caller's. */
export async function authorizedRequest(
  path: string,
  description: RequestInit = {},
  timeoutMs: number = apiRequestTimeoutMs,
): Promise<Response> {
  const call = { path, description, timeoutMs };
  const first = await sendWithSession(call, await loadSessionOrSignOut());
  const answer = await repeatWhenRefused(call, first, refreshAuthSessionOnce);
  if (await isSessionInvalidResponse(answer.response)) {
    const retry = () => retryWithStoredSessionOrSignOut(call, answer.session);
    return (await withCrossTabLock(authRefreshLockName, retry)).response;
  }
  await requireUnchangedSession(answer.session);
  return answer.response;
}

/** `authorizedRequest` for callers that hold the refresh lock, which nobody can take twice. */
export async function authorizedRequestWithSession(
  path: string,
  description: RequestInit,
  timeoutMs: number = apiRequestTimeoutMs,
  expectedSession?: AuthSession,
): Promise<AuthorizedAnswer> {
  const call = { path, description, timeoutMs };
  const first = await sendWithSession(call, await loadSessionOrSignOut(expectedSession));
  const answer = await repeatWhenRefused(call, first, refreshAuthSession);
  if (await isSessionInvalidResponse(answer.response)) {
    return retryWithStoredSessionOrSignOut(call, answer.session);
  }
  await requireUnchangedSession(answer.session);
  return answer;
}

export async function authorizedApiFetch(
  path: string,
  description?: RequestInit,
  timeoutMs?: number,
): Promise<Response> {
  if (!path.startsWith('/api/')) throw new Error('Authorized API paths must start with /api/.');
  return authorizedRequest(path, description, timeoutMs);
}

export async function loadSessionOrSignOut(expected?: AuthSession): Promise<AuthSession> {
  return (await loadSessionExpecting(expected)) ?? signOutWith(new NotSignedInError());
}

async function signOutWith(error: NotSignedInError): Promise<never> {
  await signOutAfterSessionLoss(error.message);
  throw error;
}

async function repeatWhenRefused(
  call: ApiCall,
  answer: AuthorizedAnswer,
  refresh: (refused: AuthSession) => Promise<AuthSession | null>,
): Promise<AuthorizedAnswer> {
  if (!(await isSessionInvalidResponse(answer.response))) return answer;
  const renewed = await refresh(answer.session);
  return renewed ? sendWithSession(call, renewed) : answer;
}

/** The renewed session was refused as well. Only one that another window has stored since can still help. */
async function retryWithStoredSessionOrSignOut(
  call: ApiCall,
  refused: AuthSession,
): Promise<AuthorizedAnswer> {
  const replacement = await dropSessionIfUnchanged(refused);
  if (replacement) {
    const answer = await sendWithSession(call, replacement);
    if (!(await isSessionInvalidResponse(answer.response))) {
      await requireUnchangedSession(replacement);
      return answer;
    }
    if (await dropSessionIfUnchanged(replacement)) throw new SessionChangedError();
  }
  return signOutWith(new NotSignedInError(sessionExpiredSyncMessage));
}

async function sendWithSession(call: ApiCall, session: AuthSession): Promise<AuthorizedAnswer> {
  const response = await sendAuthorizedRequest(session, call.path, call.description, call.timeoutMs);
  await throwIfUpdateRequired(response);
  return { response, session };
}

/** Sends as this session and leaves everything else to the caller. */
export async function sendAuthorizedRequest(
  session: AuthSession,
  path: string,
  description: RequestInit = {},
  timeoutMs: number = apiRequestTimeoutMs,
): Promise<Response> {
  const headers = new Headers(description.headers);
  headers.set('Authorization', `Bearer ${session.token}`);
  if (description.body && !headers.has('Content-Type')) headers.set('Content-Type', 'application/json');
  await setAppVersionHeader(headers);
  await setScopeHeaders(headers, session);
  return fetchWithApiTimeout(`${requireApiBaseUrl()}${path}`, { ...description, headers }, timeoutMs);
}

/** Tells the server for which data and which store the device speaks. */
async function setScopeHeaders(headers: Headers, session: AuthSession): Promise<void> {
  const { membershipId, businessId } = session.user;
  if (membershipId) headers.set('X-Quillet-Membership-Id', membershipId);
  if (businessId) headers.set('X-Quillet-Business-Id', businessId);

  const syncState = await loadOrCreateSyncState();
  if (hasGenerationBinding(syncState)) {
    headers.set('X-Quillet-Business-Generation', syncState.businessGeneration);
    headers.set('X-Quillet-Database-Epoch', syncState.databaseEpoch);
  }

  const context = await readStoredStoreContext(session, syncState.deviceId);
  if (!context) return;
  if (context.storeId !== null) headers.set('X-Quillet-Current-Store-Id', context.storeId);
  if (context.scopeEpoch !== null) headers.set('X-Quillet-Scope-Epoch', String(context.scopeEpoch));
}

/** A body can be read once, but is asked about several times. */
const sessionInvalidChecks = new WeakMap<Response, Promise<boolean>>();

/** Any other 401 refuses this request, not the session. */
async function isSessionInvalidResponse(response: Response): Promise<boolean> {
  if (response.status !== 401) return false;
  const known = sessionInvalidChecks.get(response);
  if (known) return known;
  const check = readJsonResponseOrNull(response.clone(), errorBodyLimitBytes, apiRequestTimeoutMs).then(
    (body) => readTextField(body, 'code') === authSessionInvalidCode,
  );
  sessionInvalidChecks.set(response, check);
  return check;
}
