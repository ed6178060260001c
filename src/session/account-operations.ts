import type { LocalCurrentStoreContext } from '../domain/records/session';
import { importOrReload } from '../platform/reload-page';
import { isPhoneDemoEnabled, isRemoteSyncEnabled, setPhoneDemoEnabled } from '../platform/run-mode';
import { saveSelectedStoreContext } from '../store/store-context';
import { changeAccountPassword, loginWithPassword, logoutAndClearLocalData } from '../sync/account/accounts';
import { PhoneDemoBlockedError, startPhoneDemo, wipeLocalBusinessData } from '../sync/account/phone-demo';
import { runSync } from '../sync/exchange/run-sync';
import { type SyncProgress, syncProgressToBootStage } from '../sync/queue/sync-progress';
import { deleteAuthSession, loadAuthSession, loadOrCreateSyncState } from '../sync/queue/sync-state';
import { type AuthOperation, classifyAuthFailure } from '../sync/server/account-failures';
import { RequiredAppUpdateError } from '../sync/server/required-update';
import {
  diagnosticErrorDescriptor,
  type ErrorDescriptor,
  errorDescriptorFor,
  localizedErrorDescriptor,
  obstacleOnPhone,
} from './error-descriptors';
import { sessionIdentityKey } from './session-identity';
import type { SessionState, UpdateSession } from './session-state';

export interface AccountOperations {
  login: (email: string, password: string) => Promise<void>;
  startDemo: () => Promise<void>;
  changePassword: (currentPassword: string, newPassword: string) => Promise<void>;
  logout: () => Promise<void>;
  sync: () => Promise<void>;
  selectCurrentStore: (storeId: string) => Promise<LocalCurrentStoreContext>;
}

interface Controls {
  update: UpdateSession;
  handOverRequiredUpdate: (error: RequiredAppUpdateError) => void;
  /** The sign-out that follows was wanted: it is not reported as a lost session. */
  forgetSession: () => void;
}

const atLogin = { status: 'login', bootedIdentity: null, bootProgress: null } as const;

/**
 * The operations that a person starts. Each sets what the views show and then fails with the same error,
 * so that the calling screen can end its own busy state.
 */
export function accountOperations({
  update,
  handOverRequiredUpdate,
  forgetSession,
}: Controls): AccountOperations {
  const onProgress = (progress: SyncProgress) => update({ bootProgress: syncProgressToBootStage(progress) });

  async function whileAuthenticating(start: Partial<SessionState>, work: () => Promise<void>): Promise<void> {
    update({ ...start, authFailure: null, error: null, isAuthenticating: true });
    try {
      await work();
    } finally {
      update({ isAuthenticating: false });
    }
  }

  /** Ends an operation that failed: a required update has its own screen, everything else is shown here. */
  function fail(
    error: unknown,
    shown: Partial<SessionState>,
    whenUpdateRequired: Partial<SessionState> = {},
  ): never {
    if (error instanceof RequiredAppUpdateError) {
      handOverRequiredUpdate(error);
      update(whenUpdateRequired);
    } else {
      update(shown);
    }
    throw error;
  }

  const login = (email: string, password: string) =>
    whileAuthenticating(
      { status: 'booting', bootProgress: { stage: 'authenticating', value: 20 } },
      async () => {
        try {
          // Another window may have opened the demo, in which nothing is ever sent.
          setPhoneDemoEnabled(false);
          const session = await loginWithPassword(email, password, { onProgress });
          update(
            session.user.passwordChangeRequired
              ? { status: 'password_change', bootedIdentity: null, bootProgress: null }
              : { status: 'ready', bootedIdentity: sessionIdentityKey(session), bootProgress: null },
          );
        } catch (error) {
          forgetSession();
          fail(
            error,
            {
              status: 'login',
              bootProgress: null,
              // A kind has one text for all: it would hide what is in the way on this phone.
              authFailure: obstacleOnPhone(error) ? null : classifyAuthFailure(error, 'login'),
              error: errorDescriptorFor(error, 'syncProvider.error.loginFailed'),
            },
            { status: 'login' },
          );
        }
      },
    );

  const startDemo = () =>
    whileAuthenticating({}, async () => {
      try {
        await startPhoneDemo();
        setPhoneDemoEnabled(true);
        // Not remembered, the demo would end at the login again and leave its data behind.
        if (!isPhoneDemoEnabled())
          throw new Error('Браузер не сохраняет настройки, поэтому демо не открыть.');
        const { seedDemoData } = await importOrReload(() => import('../store/demo/seed-demo-data'));
        await seedDemoData();
        await loadOrCreateSyncState();
        forgetSession();
        update({ status: 'ready', bootedIdentity: null, bootProgress: null });
      } catch (error) {
        setPhoneDemoEnabled(false);
        update({
          status: 'login',
          bootProgress: null,
          // The demo's own file has to be fetched once; the browser says so in English.
          authFailure: error instanceof TypeError ? 'network' : null,
          error:
            error instanceof PhoneDemoBlockedError
              ? localizedErrorDescriptor('syncProvider.error.phoneDemoUnsynced')
              : errorDescriptorFor(error, 'syncProvider.error.phoneDemoFailed'),
        });
        throw error;
      }
    });

  const changePassword = (currentPassword: string, newPassword: string) =>
    whileAuthenticating({ bootProgress: { stage: 'changing-password', value: 20 } }, async () => {
      let passwordTaken = false;
      try {
        const session = await changeAccountPassword(currentPassword, newPassword);
        passwordTaken = true;
        await runSync({ forceFullRefresh: true, resetRetryTimers: true, onProgress });
        update({ status: 'ready', bootedIdentity: sessionIdentityKey(session), bootProgress: null });
      } catch (error) {
        const sessionKept = (await loadAuthSession().catch(() => undefined)) !== null;
        fail(error, { bootProgress: null, ...passwordFailure(error, passwordTaken, sessionKept) });
      }
    });

  const logout = () =>
    whileAuthenticating({}, async () => {
      if (!isRemoteSyncEnabled()) return leaveDemo();
      try {
        await logoutAndClearLocalData();
        forgetSession();
        update(atLogin);
      } catch (error) {
        const authFailure = await operationFailure(error, 'logout');
        update({ authFailure, error: errorDescriptorFor(error, 'syncProvider.error.logoutFailed') });
        throw error;
      }
    });

  async function leaveDemo(): Promise<void> {
    if (!isPhoneDemoEnabled()) return;
    await wipeLocalBusinessData();
    setPhoneDemoEnabled(false);
    await deleteAuthSession();
    forgetSession();
    update(atLogin);
  }

  async function selectCurrentStore(storeId: string): Promise<LocalCurrentStoreContext> {
    const session = await loadAuthSession();
    if (session === null) throw new Error('Нет активной сессии для выбора магазина.');
    const { deviceId } = await loadOrCreateSyncState();
    return saveSelectedStoreContext(session, deviceId, storeId);
  }

  const sync = () => runSync({ resetRetryTimers: true });

  return { login, startDemo, changePassword, logout, sync, selectCurrentStore };
}

/**
 * A refused password leaves everyone where he was. Once the server has taken it, the data must be loaded
 * again: without a booted identity the next start sequence does that.
 */
function passwordFailure(
  error: unknown,
  passwordTaken: boolean,
  sessionKept: boolean,
): Partial<SessionState> {
  const detail = error instanceof Error ? error.message : null;
  if (!sessionKept) {
    return {
      status: 'login',
      authFailure: 'session-expired',
      error: detail
        ? diagnosticErrorDescriptor(detail)
        : localizedErrorDescriptor('syncProvider.error.sessionExpired'),
    };
  }
  if (!passwordTaken) {
    return {
      authFailure: obstacleOnPhone(error) ? null : classifyAuthFailure(error, 'change-password'),
      error: errorDescriptorFor(error, 'syncProvider.error.passwordChangeFailed'),
    };
  }
  const loadFailed: ErrorDescriptor = detail
    ? localizedErrorDescriptor('syncProvider.error.passwordChangedLoadFailedWithDetail', { detail })
    : localizedErrorDescriptor('syncProvider.error.passwordChangedLoadFailed');
  return { status: 'error', bootedIdentity: null, authFailure: null, error: loadFailed };
}

async function operationFailure(error: unknown, operation: AuthOperation) {
  const session = await loadAuthSession().catch(() => undefined);
  return session === null ? 'session-expired' : classifyAuthFailure(error, operation);
}
