import type { SyncState } from '../domain/commands/sync-records';
import type { AuthSession, LocalDataOwner } from '../domain/records/session';
import { isLocalMode, isRemoteSyncEnabled, setPhoneDemoEnabled } from '../platform/run-mode';
import { claimLocalDataAtBoot } from '../sync/account/data-ownership';
import { runSync } from '../sync/exchange/run-sync';
import { syncProgressToBootStage } from '../sync/queue/sync-progress';
import {
  isLocalDataOwnedBy,
  isOwnedBy,
  loadAuthSession,
  loadLocalDataOwner,
  loadOrCreateSyncState,
} from '../sync/queue/sync-state';
import { rememberLastAccount } from '../sync/server/remembered-account';
import { RequiredAppUpdateError } from '../sync/server/required-update';
import { whenScreenIsRead } from '../ui/use-live-query';
import { errorDescriptorFor, localizedErrorDescriptor } from './error-descriptors';
import { sessionIdentityKey } from './session-identity';
import { reportLostSession, type UpdateSession } from './session-state';

interface BootRun {
  /** Does nothing once the run is stale: a newer identity or operation has taken over. */
  update: UpdateSession;
  isStale: () => boolean;
  handOverRequiredUpdate: (error: RequiredAppUpdateError) => void;
}

/** Takes the app from opening to "ready", or to the login, the password change or the error card. */
export async function runBootSequence(run: BootRun): Promise<void> {
  try {
    run.update({ bootProgress: { stage: 'opening-local-database', value: 12 } });
    const session = await loadSessionAtStart();
    await (isRemoteSyncEnabled() ? bootWithServer(run, session) : bootWithoutServer(run));
  } catch (error) {
    if (run.isStale()) return;
    if (error instanceof RequiredAppUpdateError) return run.handOverRequiredUpdate(error);
    run.update({
      status: 'error',
      bootProgress: null,
      error: errorDescriptorFor(error, 'syncProvider.error.bootstrapFailed'),
    });
  }
}

/**
 * Whoever is signed in has left the demo. A phone that died soon afterwards still takes it for open, and what he enters
 * there would never be sent.
 */
export async function loadSessionAtStart(): Promise<AuthSession | null> {
  const session = await loadAuthSession();
  if (session !== null) setPhoneDemoEnabled(false);
  return session;
}

async function bootWithoutServer({ update }: BootRun): Promise<void> {
  if (!isLocalMode()) {
    const error = localizedErrorDescriptor('syncProvider.error.remoteConfigUnavailable');
    return update({ status: 'error', bootProgress: null, error });
  }
  const { seedDemoData } = await import('../store/demo/seed-demo-data');
  await seedDemoData();
  update({ status: 'ready', bootProgress: null, error: null });
}

async function bootWithServer(run: BootRun, session: AuthSession | null): Promise<void> {
  const { update } = run;
  if (session === null) return endAtLogin(run, (await loadOrCreateSyncState()).status === 'error');
  if (session.user.passwordChangeRequired) {
    return update({ status: 'password_change', bootedIdentity: null, bootProgress: null, error: null });
  }

  // Whoever has data of his own sells at once. That makes this run stale: it goes on behind the open till.
  if (hasDataOfHisOwn(session, await loadOrCreateSyncState(), await loadLocalDataOwner())) {
    // A dead phone may have forgotten him, and would later give up his open carts with a lost session.
    rememberLastAccount(session);
    openTill(run, session);
    await new Promise<void>((resolve) => whenScreenIsRead(resolve, 3_000));
  }

  const dataKept = await claimLocalDataAtBoot(session);
  const { lastCursor } = await loadOrCreateSyncState();
  await syncAtBoot(run, lastCursor, dataKept);

  const sessionNow = await loadAuthSession();
  if (sessionNow === null) return endAtLogin(run, true);
  if (await isLocalDataOwnedBy(sessionNow)) return openTill(run, sessionNow);
  update(({ error }) => ({
    status: 'error',
    bootProgress: null,
    error: error ?? localizedErrorDescriptor('syncProvider.error.localOwnershipFailed'),
  }));
}

export function hasDataOfHisOwn(
  session: AuthSession,
  { lastCursor }: SyncState,
  owner: LocalDataOwner | undefined,
): boolean {
  return lastCursor > 0 && isOwnedBy(session, owner);
}

function openTill({ update }: BootRun, session: AuthSession): void {
  update({ status: 'ready', bootedIdentity: sessionIdentityKey(session), bootProgress: null });
}

/** A failure is kept for the screens to show, but does not keep anyone from working. */
async function syncAtBoot(run: BootRun, lastCursor: number, dataKept: boolean): Promise<void> {
  const stage = lastCursor === 0 ? 'preparing-full-snapshot' : 'refreshing-data';
  run.update({ bootProgress: { stage, value: 20 } });
  try {
    await runSync({
      forceFullRefresh: lastCursor === 0 || !dataKept,
      resetRetryTimers: true,
      onProgress: (progress) => run.update({ bootProgress: syncProgressToBootStage(progress) }),
    });
  } catch (error) {
    if (error instanceof RequiredAppUpdateError) return run.handOverRequiredUpdate(error);
    run.update({ error: errorDescriptorFor(error, 'syncProvider.error.syncFailed') });
  }
}

function endAtLogin({ update }: BootRun, sessionWasLost: boolean): void {
  update((state) => ({
    status: 'login',
    bootedIdentity: null,
    bootProgress: null,
    ...(sessionWasLost && reportLostSession(state)),
  }));
}
