import type { SyncState } from '../domain/commands/sync-records';
import type { AppSettings } from '../domain/records/app-settings';
import type { AuthSession, LocalCurrentStoreContext, LocalDataOwner } from '../domain/records/session';
import { isLocalMode, isRemoteSyncEnabled } from '../platform/run-mode';
import { posDatabase } from '../store/database';
import { isDemoUpToDate } from '../store/demo/demo-version';
import { storeContextIdOf } from '../store/store-context';
import { loadLocalDataOwner, readSyncState } from '../sync/queue/sync-state';
import { hasDataOfHisOwn, loadSessionAtStart } from './boot-sequence';
import { sessionIdentityKey } from './session-identity';
import { initialSessionState, type SessionState } from './session-state';

/** Read before the app is drawn: without it the app would draw itself anew with each of these answers. */
export interface StartData {
  session: AuthSession | null;
  syncState: SyncState | null;
  currentStoreContext: LocalCurrentStoreContext | null;
  settings: AppSettings | undefined;
  /** There is nothing to wait for: whatever else belongs to a start goes on behind the open till. */
  isTillOpen: boolean;
}

export async function readStartData(): Promise<StartData> {
  // All at once: each answer may take its time on a cheap phone, and nothing is drawn before the last one.
  const [session, syncState, owner, storeContexts, settings] = await Promise.all([
    loadSessionAtStart(),
    readSyncState(),
    loadLocalDataOwner(),
    posDatabase.localCurrentStoreContexts.toArray(),
    posDatabase.appSettings.get('app'),
  ]);
  const storeContextId = syncState && storeContextIdOf(session, syncState.deviceId);
  return {
    session,
    syncState,
    currentStoreContext: storeContexts.find(({ id }) => id === storeContextId) ?? null,
    settings,
    isTillOpen: isRemoteSyncEnabled()
      ? canSellAtOnce(session, syncState, owner)
      : isLocalMode() && isDemoUpToDate(settings),
  };
}

function canSellAtOnce(
  session: AuthSession | null,
  syncState: SyncState | null,
  owner: LocalDataOwner | undefined,
): boolean {
  if (!session || !syncState || session.user.passwordChangeRequired) return false;
  return hasDataOfHisOwn(session, syncState, owner);
}

export function sessionStateAtStart(start: StartData | undefined): SessionState {
  if (!start?.isTillOpen) return initialSessionState;
  return { ...initialSessionState, status: 'ready', bootedIdentity: sessionIdentityKey(start.session) };
}
