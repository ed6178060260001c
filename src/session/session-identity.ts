import type { AuthSession } from '../domain/records/session';

/** Two sessions with the same key belong to the same person in the same place; a fresh token changes nothing. */
export function sessionIdentityKey(session: AuthSession | null | undefined): string | null {
  if (!session) return null;
  const { id, businessId, membershipId, role, passwordChangeRequired } = session.user;
  const readiness = passwordChangeRequired ? 'password-change-required' : 'ready';
  return [id, businessId ?? '', membershipId ?? '', role, readiness].join('\u0000');
}
