import type { AuthSession } from '../domain/records/session';
import type { BootProgress } from '../sync/queue/sync-progress';
import type { AuthFailureKind } from '../sync/server/account-failures';
import type { ErrorDescriptor } from './error-descriptors';
import { sessionIdentityKey } from './session-identity';

export type BootStatus = 'booting' | 'login' | 'password_change' | 'ready' | 'error';

export interface SessionState {
  status: BootStatus;
  /** Whose data the last start or account operation made ready. */
  bootedIdentity: string | null;
  bootProgress: BootProgress | null;
  /** Login, demo start, password change or logout is running. */
  isAuthenticating: boolean;
  authFailure: AuthFailureKind | null;
  error: ErrorDescriptor | null;
}

export const initialSessionState: SessionState = {
  status: 'booting',
  bootedIdentity: null,
  bootProgress: null,
  isAuthenticating: false,
  authFailure: null,
  error: null,
};

export type UpdateSession = (
  change: Partial<SessionState> | ((state: SessionState) => Partial<SessionState>),
) => void;

/** What the views see: with a server, the stored session has the last word. */
export function publishedBootStatus(
  { status, bootedIdentity }: Pick<SessionState, 'status' | 'bootedIdentity'>,
  session: AuthSession | null | undefined,
  remoteEnabled: boolean,
): BootStatus {
  if (!remoteEnabled) return status;
  if (session === null) return 'login';
  if (session?.user.passwordChangeRequired) return 'password_change';
  if (status === 'ready' && sessionIdentityKey(session) !== bootedIdentity) return 'booting';
  return status;
}
