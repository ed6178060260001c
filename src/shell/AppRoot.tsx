import { useEffect } from 'react';
import { RouterProvider } from 'react-router';
import { setActiveMoneyConfig } from '../domain/format/money';
import type { AppSettings } from '../domain/records/app-settings';
import { setPaymentMethodLabelOverrides } from '../domain/text/labels';
import { exitNativeApp, isNativeApp } from '../platform/native-shell';
import { clearCustomerListReturnSnapshots, clearProductListReturnSnapshots } from '../session/list-return';
import { useSyncContext } from '../session/SyncProvider';
import { loadLocalAppSettings } from '../store/table-readers';
import { useIsLong } from '../ui/use-is-long';
import { useLiveQuery } from '../ui/use-live-query';
import { startLiveUpdateChecks } from '../update/live/live-update-schedule';
import { usePwaUpdate } from '../update/PwaUpdateProvider';
import { type ApkUpdateContextValue, useApkUpdateContext } from '../update/package/ApkUpdateProvider';
import { RequiredUpdateScreen } from '../update/screens/RequiredUpdateScreen';
import { useUpdateTurn } from '../update/screens/use-update-turn';
import type { WebUpdateState } from '../update/use-page-update';
import { LoginScreen } from './account/LoginScreen';
import { PasswordChangeScreen } from './account/PasswordChangeScreen';
import { BootScreen } from './BootScreen';
import { useBackButton } from './navigation/use-back-button';
import { appRouter } from './routes';
import { useFullStorageNotice } from './use-full-storage-notice';

/** Shows exactly one whole screen: what must be settled before work comes first. */
export function AppRoot({ settingsAtStart }: { settingsAtStart?: AppSettings | undefined }) {
  const sync = useSyncContext();
  const apkUpdate = useApkUpdateContext();
  const webUpdate = usePwaUpdate();
  const { bootStatus, session, isAuthenticating: isSubmitting, authFailure, errorMessage } = sync;
  const { isInitialCheckPending } = apkUpdate;
  useFullStorageNotice();
  const isLongBoot = useIsLong(bootStatus === 'booting');
  const isUpdateDue = useUpdateTurn(apkUpdate.required);

  // The screens of the router know their own way back; from all others it leads out of the app.
  useBackButton(
    () => {
      if (isUpdateDue || bootStatus !== 'booting') void exitNativeApp();
    },
    isUpdateDue || bootStatus !== 'ready',
  );

  // Set before the screens below render, so that they already speak the business's money and words.
  const settings = useLiveQuery(loadLocalAppSettings, [], settingsAtStart);
  setActiveMoneyConfig(settings?.moneyConfig);
  setPaymentMethodLabelOverrides(settings?.paymentMethodLabels);

  const isSignedOut = bootStatus === 'login' && session === null;
  useEffect(() => {
    if (!isSignedOut) return;
    clearCustomerListReturnSnapshots();
    clearProductListReturnSnapshots();
  }, [isSignedOut]);

  useEffect(() => {
    if (!isInitialCheckPending) startLiveUpdateChecks();
  }, [isInitialCheckPending]);

  if (isUpdateDue) {
    const target = isNativeApp() ? packageUpdate(apkUpdate) : pageUpdate(webUpdate);
    return (
      <RequiredUpdateScreen
        {...target}
        message={apkUpdate.requiredMessage}
        releaseTitle={apkUpdate.releaseTitle}
        releaseNotes={apkUpdate.releaseNotes}
      />
    );
  }
  // Whoever has his own data sells meanwhile: a refusal closes the till when it comes.
  if (isInitialCheckPending && bootStatus !== 'ready') return <BootScreen status="checking-update" />;
  switch (bootStatus) {
    case 'booting':
      // A start that is over in a moment would pay more for drawing the rail than for itself.
      if (!isLongBoot && !isSubmitting) return null;
      return <BootScreen status="preparing-workspace" progress={sync.bootProgress} />;
    case 'error':
      return <BootScreen diagnostic={errorMessage} />;
    case 'login':
      return (
        <LoginScreen
          isSubmitting={isSubmitting}
          authFailure={authFailure}
          errorMessage={errorMessage}
          onSubmit={({ email, password }) => sync.login(email, password)}
          onStartDemo={sync.startDemo}
        />
      );
    case 'password_change':
      return (
        <PasswordChangeScreen
          email={session?.user.email ?? null}
          isSubmitting={isSubmitting}
          authFailure={authFailure}
          errorMessage={errorMessage}
          onSubmit={({ currentPassword, newPassword }) => sync.changePassword(currentPassword, newPassword)}
          onLogout={sync.logout}
        />
      );
    case 'ready':
      return <RouterProvider router={appRouter} />;
  }
}

function packageUpdate(state: ApkUpdateContextValue) {
  return {
    updateTarget: 'apk',
    canStartUpdate: state.canStartUpdate,
    isUpdating: state.downloading,
    updatePhase: state.updatePhase,
    downloadProgress: state.downloadProgress,
    updateError: state.updateError,
    updateErrorCode: state.updateErrorCode,
    manualDownloadUrl: state.manualDownloadUrl,
    onUpdate: state.startUpdate,
  } as const;
}

function pageUpdate({ canUpdate, isUpdating, updateErrorCode, update }: WebUpdateState) {
  return {
    updateTarget: 'web',
    canStartUpdate: canUpdate,
    isUpdating,
    updatePhase: isUpdating ? 'downloading' : updateErrorCode ? 'failed' : 'idle',
    downloadProgress: null,
    updateError: null,
    updateErrorCode,
    manualDownloadUrl: null,
    onUpdate: update,
  } as const;
}
