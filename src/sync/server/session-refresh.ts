import { uuidSchema } from '../../domain/records/fields';
import { generateUuid } from '../../domain/records/ids';
import { type AuthSession, authSessionSchema } from '../../domain/records/session';
import {
  apiRequestTimeoutMs,
  authResponseLimitBytes,
  readErrorMessage,
  readJsonResponse,
} from '../../platform/http';
import { withCrossTabLock } from '../../platform/locks';
import { posDatabase } from '../../store/database';
import { authRefreshLockName } from '../queue/lock-names';
import {
  assertSessionTokenUnchanged,
  isSameSessionIdentity,
  isSameSessionToken,
  loadSessionExpecting,
} from '../queue/sync-state';
import { postAccountRequest } from './account-request';

/** The refreshes that this window has under way: requests refused together wait for one. */
const refreshFlights = new Map<string, Promise<AuthSession | null>>();

function refreshFlightKey({ user, token, refreshToken, issuedAt }: AuthSession): string {
  return [user.id, user.businessId ?? '', user.membershipId ?? '', token, refreshToken ?? '', issuedAt].join(
    '\0',
  );
}

/** The session to go on with, or null when none is left. */
export async function refreshAuthSessionOnce(refused?: AuthSession): Promise<AuthSession | null> {
  const stored = await loadSessionExpecting(refused);
  if (!stored || (refused && !isSameSessionToken(stored, refused))) return stored;

  const key = refreshFlightKey(stored);
  const underWay = refreshFlights.get(key);
  if (underWay) return underWay;
  const flight = withCrossTabLock(authRefreshLockName, () => refreshAuthSession(stored)).finally(() =>
    refreshFlights.delete(key),
  );
  refreshFlights.set(key, flight);
  return flight;
}

/** `refreshAuthSessionOnce` for callers that hold the refresh lock. */
export async function refreshAuthSession(refused: AuthSession): Promise<AuthSession | null> {
  const stored = await loadSessionExpecting(refused);
  // Another window was faster.
  if (!stored || !isSameSessionToken(stored, refused)) return stored;
  if (!stored.refreshToken) return dropSessionIfUnchanged(stored);

  const rotating = await ensureRefreshRotationId(stored);
  const response = await postAccountRequest('/api/auth/refresh', {
    refreshToken: rotating.refreshToken,
    rotationRequestId: rotating.refreshRotationRequestId,
  });
  if (response.status === 401) return dropSessionIfUnchanged(rotating);
  if (!response.ok) throw new Error(await readErrorMessage(response, 'Не удалось обновить сессию.'));
  const answer = await readJsonResponse(response, authResponseLimitBytes, apiRequestTimeoutMs);
  return storeRefreshedSession(rotating, authSessionSchema.parse(answer));
}

/**
 * The server gives out each refresh token's successor once. The stored id tells it that a repeated request,
 * after an answer that got lost, is still the same one.
 */
function ensureRefreshRotationId(session: AuthSession): PromiseLike<AuthSession> {
  return posDatabase.transaction('rw', posDatabase.authSession, async () => {
    await assertSessionTokenUnchanged(session);
    if (uuidSchema.safeParse(session.refreshRotationRequestId).success) return session;
    const rotating = { ...session, refreshRotationRequestId: generateUuid() };
    await posDatabase.authSession.put(rotating);
    return rotating;
  });
}

async function storeRefreshedSession(
  refused: AuthSession,
  refreshed: AuthSession,
): Promise<AuthSession | null> {
  if (isSameSessionIdentity(refused, refreshed)) return replaceSessionIfUnchanged(refused, refreshed);
  const withOldRole = { ...refreshed, user: { ...refreshed.user, role: refused.user.role } };
  if (!isSameSessionIdentity(refused, withOldRole)) {
    throw new Error('Сервер вернул сессию для другого пользователя или бизнеса.');
  }
  // What lies here is what his old role showed him: he signs in anew, as after any lost session.
  return dropSessionIfUnchanged(refused);
}

/** Returns what is stored afterwards: null, or the session that replaced the refused one meanwhile. */
export function dropSessionIfUnchanged(refused: AuthSession): Promise<AuthSession | null> {
  return replaceSessionIfUnchanged(refused, null);
}

async function replaceSessionIfUnchanged(
  refused: AuthSession,
  replacement: AuthSession | null,
): Promise<AuthSession | null> {
  const { authSession } = posDatabase;
  return posDatabase.transaction('rw', authSession, async () => {
    const stored = await loadSessionExpecting(refused);
    if (!stored || !isSameSessionToken(stored, refused)) return stored;
    await (replacement ? authSession.put(replacement) : authSession.delete('session'));
    return replacement;
  });
}
