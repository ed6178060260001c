import type { AuthSession } from '../domain/records/session';
import type { BootProgress } from '../sync/queue/sync-progress';
import type { AuthFailureKind } from '../sync/server/account-failures';
import { type ErrorDescriptor, localizedErrorDescriptor } from './error-descriptors';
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

/** Unless a reason was given in the reader's own words: that is newer, and says more. */
export function reportLostSession({ authFailure, error }: SessionState): Partial<SessionState> {
  if (error?.kind === 'localized') return {};
  return {
    authFailure: authFailure ?? 'session-expired',
    error: error ?? localizedErrorDescriptor('syncProvider.error.sessionExpired'),
  };
}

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
