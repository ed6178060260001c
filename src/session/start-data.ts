import type { SyncState } from '../domain/commands/sync-records';
import type { AuthSession, LocalCurrentStoreContext } from '../domain/records/session';
import { isLocalMode, isRemoteSyncEnabled } from '../platform/run-mode';
import { posDatabase } from '../store/database';
import { isDemoUpToDate } from '../store/demo/demo-version';
import { readStoredStoreContext } from '../store/store-context';
import { loadAuthSession, readSyncState } from '../sync/queue/sync-state';
import { hasDataOfHisOwn } from './boot-sequence';
import { sessionIdentityKey } from './session-identity';
import { initialSessionState, type SessionState } from './session-state';

/** Read before the app is drawn: without it the app would draw itself anew with each of these answers. */
export interface StartData {
  session: AuthSession | null;
  syncState: SyncState | null;
  currentStoreContext: LocalCurrentStoreContext | null;
  /** There is nothing to wait for: whatever else belongs to a start goes on behind the open till. */
  isTillOpen: boolean;
}

export async function readStartData(): Promise<StartData> {
  const [session, syncState] = await Promise.all([loadAuthSession(), readSyncState()]);
  const [currentStoreContext, isTillOpen] = await Promise.all([
    session && syncState ? readStoredStoreContext(session, syncState.deviceId) : null,
    isRemoteSyncEnabled() ? canSellAtOnce(session, syncState) : isDemoReady(),
  ]);
  return { session, syncState, currentStoreContext, isTillOpen };
}

async function canSellAtOnce(session: AuthSession | null, syncState: SyncState | null): Promise<boolean> {
  if (!session || !syncState || session.user.passwordChangeRequired) return false;
  return hasDataOfHisOwn(session, syncState);
}

async function isDemoReady(): Promise<boolean> {
  return isLocalMode() && isDemoUpToDate(await posDatabase.appSettings.get('app'));
}

export function sessionStateAtStart(start: StartData | undefined): SessionState {
  if (!start?.isTillOpen) return initialSessionState;
  return { ...initialSessionState, status: 'ready', bootedIdentity: sessionIdentityKey(start.session) };
}
