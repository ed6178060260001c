import { authSessionInvalidCode } from '../../src/domain/commands/wire';
import { generateUuid } from '../../src/domain/records/ids';
import type { Business, Member } from './business';
import { type Call, HttpError, type OpenCall, type Session } from './calls';

const tokenLifetimeMs = 3_600_000;

export const sessionExpired = () => new HttpError(401, 'Сессия истекла.', authSessionInvalidCode);

export function logIn({ business, sessions, body }: OpenCall): object {
  const member = business.members.find((row) => row.email === String(body.email).trim().toLowerCase());
  if (!member?.isActive || member.password !== body.password) {
    throw new HttpError(401, 'Неверная почта или пароль.', 'invalid-credentials');
  }
  return { ...openSession(sessions, business, member), discardLocalBusinessStateOnLogin: false };
}

export function refresh({ business, sessions, body }: OpenCall): object {
  const rotationId = String(body.rotationRequestId);
  // An answer that got lost is given again.
  const given = [...sessions.values()].find(({ rotations }) => rotations.has(rotationId));
  if (given) return given.rotations.get(rotationId) ?? {};
  const found = [...sessions].find(([, session]) => session.refreshToken === body.refreshToken);
  if (!found?.[1].member.isActive) throw sessionExpired();
  const [token, { member }] = found;
  sessions.delete(token);
  const renewed = openSession(sessions, business, member);
  sessions.get(renewed.token)?.rotations.set(rotationId, renewed);
  return renewed;
}

export function changePassword({ business, sessions, session: { member }, body }: Call): object {
  if (member.password !== body.currentPassword) throw new HttpError(401, 'Текущий пароль неверен.');
  member.password = String(body.newPassword);
  member.passwordChangeRequired = false;
  return openSession(sessions, business, member);
}

export function logOut({ sessions, session }: Call): void {
  for (const [token, row] of sessions) if (row === session) sessions.delete(token);
}

/** The access tokens end at once, of all members or of one; a refresh still helps unless its tokens end as well. */
export function expireSessions(
  sessions: Map<string, Session>,
  refreshTokensToo: boolean,
  member?: Member,
): void {
  const open = [...sessions].filter(([, session]) => !member || session.member === member);
  for (const [token, session] of open) {
    sessions.delete(token);
    if (!refreshTokensToo) sessions.set(`expired:${session.refreshToken}`, session);
  }
}

function openSession(sessions: Map<string, Session>, business: Business, member: Member) {
  const [token, refreshToken, now] = [generateUuid(), generateUuid(), Date.now()];
  sessions.set(token, { member, refreshToken, rotations: new Map() });
  const { userId, username, displayName, email, membershipId, role, passwordChangeRequired } = member;
  const user = {
    id: userId,
    username,
    displayName,
    email,
    passwordChangeRequired,
    membershipId,
    businessId: business.id,
    businessSlug: 'bozor',
    businessDisplayName: 'Бозор',
    role,
  };
  return { id: 'session', token, refreshToken, user, issuedAt: now, expiresAt: now + tokenLifetimeMs };
}
