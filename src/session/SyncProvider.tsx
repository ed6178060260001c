import {
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import type { SyncState } from '../domain/commands/sync-records';
import type { AuthSession, LocalCurrentStoreContext } from '../domain/records/session';
import { isRemoteSyncEnabled } from '../platform/run-mode';
import { posDatabase } from '../store/database';
import { readStoredStoreContext } from '../store/store-context';
import type { BootProgress } from '../sync/queue/sync-progress';
import { loadAuthSession, readSyncState } from '../sync/queue/sync-state';
import type { AuthFailureKind } from '../sync/server/account-failures';
import { RequiredAppUpdateError } from '../sync/server/required-update';
import { useOptionalLocale } from '../ui/LocaleProvider';
import { useLiveQuery } from '../ui/use-live-query';
import { useApkUpdateContext } from '../update/package/ApkUpdateProvider';
import { type AccountOperations, accountOperations } from './account-operations';
import { runBootSequence } from './boot-sequence';
import { errorDescriptorFor, errorDescriptorText, localizedErrorDescriptor } from './error-descriptors';
import { sessionIdentityKey } from './session-identity';
import { type BootStatus, publishedBootStatus, reportLostSession, type UpdateSession } from './session-state';
import { type StartData, sessionStateAtStart } from './start-data';
import { usePeriodicSync } from './use-periodic-sync';

export interface SyncContextValue extends AccountOperations {
  remoteEnabled: boolean;
  bootStatus: BootStatus;
  bootProgress: BootProgress | null;
  isAuthenticating: boolean;
  authFailure: AuthFailureKind | null;
  errorMessage: string | null;
  /** Undefined until the device's record has been read. */
  session: AuthSession | null | undefined;
  syncState: SyncState | null;
  currentStoreContext: LocalCurrentStoreContext | null;
}

export const syncContext = createContext<SyncContextValue | null>(null);

export function useSyncContext(): SyncContextValue {
  const value = useContext(syncContext);
  if (value === null) throw new Error('useSyncContext must be used inside SyncProvider.');
  return value;
}

export function useOptionalSyncContext(): SyncContextValue | null {
  return useContext(syncContext);
}

/** Only rows of an old build take so long: they are rebuilt one by one. */
const longOpeningMs = 5_000;

/** Owns the life of the session in the interface: start, account operations, and a sync every few seconds. */
export function SyncProvider({ start, children }: { start?: StartData | undefined; children: ReactNode }) {
  const { reportRequiredUpdate } = useApkUpdateContext();
  const locale = useOptionalLocale()?.locale ?? 'ru';
  const remoteEnabled = isRemoteSyncEnabled();
  const [state, setState] = useState(() => sessionStateAtStart(start));
  const isBehindOpenTill = useRef(start?.isTillOpen === true);
  const hadSession = useRef(false);

  const session = useLiveQuery(loadAuthSession, [], start?.session);
  const syncState = useLiveQuery(readSyncState, [], start?.syncState) ?? null;
  const identity = sessionIdentityKey(session);
  const deviceId = syncState?.deviceId;
  const currentStoreContext =
    useLiveQuery(
      async () => (session && deviceId ? await readStoredStoreContext(session, deviceId) : null),
      [session, deviceId],
      start?.currentStoreContext,
    ) ?? null;
  const bootStatus = publishedBootStatus(state, session, remoteEnabled);

  const update = useCallback<UpdateSession>((change) => {
    setState((current) => ({ ...current, ...(typeof change === 'function' ? change(current) : change) }));
  }, []);

  const handOverRequiredUpdate = useCallback(
    (error: RequiredAppUpdateError) => {
      reportRequiredUpdate(error.payload);
      update({ bootProgress: null, authFailure: null, error: null });
    },
    [reportRequiredUpdate, update],
  );

  const operations = useMemo(
    () =>
      accountOperations({
        update,
        handOverRequiredUpdate,
        forgetSession: () => {
          hadSession.current = false;
        },
      }),
    [update, handOverRequiredUpdate],
  );

  useEffect(() => {
    if (session) hadSession.current = true;
  }, [session]);

  const { isAuthenticating, bootedIdentity, status } = state;
  const sessionUnread = session === undefined;

  // While the database does not open, the reads above wait for it without a word, and no start follows.
  useEffect(() => {
    const timer = window.setInterval(() => {
      // Only an upgrade has hold of the database before it is open to others.
      if (posDatabase.isOpen()) update({ bootProgress: { stage: 'upgrading-local-database', value: 12 } });
    }, longOpeningMs);
    posDatabase
      .open()
      .catch((error: unknown) => {
        const descriptor = errorDescriptorFor(error, 'syncProvider.error.bootstrapFailed');
        update({ status: 'error', bootProgress: null, error: descriptor });
      })
      .finally(() => window.clearInterval(timer));
    return () => window.clearInterval(timer);
  }, [update]);

  // A change of any of these makes a running start stale, whether or not another one follows.
  useEffect(() => {
    if (isAuthenticating) return;
    // The till stood open from the first drawing on: what is left of the start changes nothing before it.
    let stale = isBehindOpenTill.current;
    isBehindOpenTill.current = false;
    if (stale && !remoteEnabled) return;
    const isBooted = identity !== null && identity === bootedIdentity;
    if (!stale && remoteEnabled && (sessionUnread || isBooted)) return;
    void runBootSequence({
      update: (change) => {
        if (!stale) update(change);
      },
      isStale: () => stale,
      handOverRequiredUpdate,
    });
    return () => {
      stale = true;
    };
  }, [
    isAuthenticating,
    sessionUnread,
    bootedIdentity,
    remoteEnabled,
    identity,
    update,
    handOverRequiredUpdate,
  ]);

  // Another window signed out, or the server ended the session.
  useEffect(() => {
    if (!remoteEnabled || isAuthenticating || session !== null) return;
    if (status !== 'login') update({ status: 'login', bootProgress: null });
    update({ bootedIdentity: null });
    const expired = localizedErrorDescriptor('syncProvider.error.sessionExpired');
    if (hadSession.current) {
      hadSession.current = false;
      update({ authFailure: 'session-expired', error: expired });
    } else if (syncState?.status === 'error') {
      update(reportLostSession);
    }
  }, [remoteEnabled, isAuthenticating, session, status, syncState?.status, update]);

  // A run that waits for a sign-out to end would find nobody signed in, and call the session lost.
  const isAtWork = bootStatus === 'ready' && !isAuthenticating && !!session;
  usePeriodicSync(remoteEnabled && isAtWork, session, (error) => {
    if (error instanceof RequiredAppUpdateError) return handOverRequiredUpdate(error);
    update({ error: errorDescriptorFor(error, 'syncProvider.error.refreshFailed') });
  });

  const errorMessage = errorDescriptorText(state.error, locale);
  const { bootProgress, authFailure } = state;
  const value = useMemo<SyncContextValue>(
    () => ({
      ...operations,
      remoteEnabled,
      bootStatus,
      bootProgress,
      isAuthenticating,
      authFailure,
      errorMessage,
      session,
      syncState,
      currentStoreContext,
    }),
    [
      operations,
      remoteEnabled,
      bootStatus,
      bootProgress,
      isAuthenticating,
      authFailure,
      errorMessage,
      session,
      syncState,
      currentStoreContext,
    ],
  );
  return <syncContext.Provider value={value}>{children}</syncContext.Provider>;
}
