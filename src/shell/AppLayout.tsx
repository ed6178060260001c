import { useEffect, useEffectEvent, useLayoutEffect } from 'react';
import { Navigate, Outlet, useLocation, useNavigate, useNavigationType } from 'react-router';
import { useCustomerCreditReturnReady } from '../accounting/payments/use-customer-credit-return-ready';
import { whenIdle } from '../platform/idle';
import { askToKeepData } from '../platform/kept-storage';
import { exitNativeApp } from '../platform/native-shell';
import { isPhoneDemoEnabled } from '../platform/run-mode';
import { pushNotificationOpenEvent } from '../session/push/push-device';
import { useSyncContext } from '../session/SyncProvider';
import { useCurrentCapabilities } from '../session/use-current-capabilities';
import { awaitsFirstData } from '../sync/queue/sync-state';
import { translateAppShellText } from '../sync/status/app-shell-texts';
import { SyncProblemBanner } from '../sync/status/SyncProblemBanner';
import { PageContainer } from '../ui/PageContainer';
import { SteadyBanner } from '../ui/SteadyBanner';
import { classNames } from '../ui/styles';
import { useStateUntil } from '../ui/use-state-until';
import { useText } from '../ui/use-text';
import { useApkUpdateContext } from '../update/package/ApkUpdateProvider';
import { ReleaseNotesSheet } from '../update/screens/ReleaseNotesSheet';
import { DataLoading } from './boot/DataLoading';
import { useAwaitsData } from './boot/use-awaits-data';
import { AppHeader, SyncStatusButton, settingsAddress } from './header/AppHeader';
import { HeaderStrip } from './header/HeaderStrip';
import { BottomNavigation } from './navigation/BottomNavigation';
import { closeTopmostModalDialog } from './navigation/close-topmost-dialog';
import { preloadScreens } from './navigation/screen-loading';
import { locationKey } from './navigation/tab-history';
import { useBackButton } from './navigation/use-back-button';
import { useRoomInPage } from './navigation/use-room-in-page';
import { useStartPage } from './navigation/use-start-page';
import { isProductDetailPath, useTabBack } from './navigation/use-tab-back';
import { OnboardingTour } from './onboarding/OnboardingTour';
import { ExitSheet } from './sign-out/ExitSheet';
import { SignOutFailureSheet, SignOutSheet } from './sign-out/SignOutSheets';
import { useSignOut } from './sign-out/use-sign-out';
import { StoreStrip } from './store-switcher/StoreStrip';
import { StoreSwitcher } from './store-switcher/StoreSwitcher';
import { useStoreLabel, useStoreSwitcher } from './store-switcher/use-store-switcher';
import { SyncSheet } from './sync-sheet/SyncSheet';
import { useSyncSheet } from './sync-sheet/use-sync-sheet';

const keepDataWithinMs = 10_000;

/** What stands around every screen, and the sheets that any of them may need. */
export function AppLayout() {
  const text = useText(translateAppShellText);
  const location = useLocation();
  const navigate = useNavigate();
  const { remoteEnabled, session, syncState } = useSyncContext();
  const { defaultRoute, isOwner } = useCurrentCapabilities();
  const release = useApkUpdateContext();
  const path = location.pathname;
  const here = locationKey(location);
  const isDemo = !remoteEnabled && isPhoneDemoEnabled();
  const needsRoom = useRoomInPage();
  const hasNavigation = !isProductDetailPath(path) && !needsRoom;

  const stores = useStoreSwitcher(path);
  const storeLabel = useStoreLabel(stores);
  const signOut = useSignOut(path, here);
  const [isAskingToExit, setAskingToExit] = useStateUntil(here, false);
  const areNotesOpen = release.isReleaseNotesOpen && release.hasReleaseNotes;
  const isShellSheetOpen = isAskingToExit || signOut.isAsking || areNotesOpen;
  const sync = useSyncSheet(path, stores.currentStore?.name ?? null);
  // Data from before owners were recorded are loaded anew as well, but are there meanwhile.
  const areDataDue = remoteEnabled && awaitsFirstData(syncState) && stores.stores.length === 0;
  const isPageCovered = useAwaitsData(areDataDue) && here !== settingsAddress(isOwner);

  const startPage = useStartPage(defaultRoute);
  const stepBack = useTabBack(defaultRoute);
  useBackButton(() => {
    if (isAskingToExit) void exitNativeApp();
    else if (!closeTopmostModalDialog() && !stepBack()) setAskingToExit(true);
  });
  usePushNotificationOpen(() => navigate('/'));
  useEffect(preloadScreens, []);
  // He may be offline when he first opens a customer.
  useCustomerCreditReturnReady();
  // Not for the demo's data. Whoever works with his own has the reason before his eyes, should the browser ask him.
  useEffect(() => (remoteEnabled ? whenIdle(askToKeepData, keepDataWithinMs) : undefined), [remoteEnabled]);

  return (
    <div
      className={classNames(
        'flex min-h-[max(100dvh,var(--kept-height,0px))] flex-col',
        !hasNavigation && '[--nav-height:env(safe-area-inset-bottom)] [--nav-width:0px]',
      )}
    >
      {/* Before the banner: where both come at once, the page behind the sheet makes room for it unseen. */}
      {sync.isOpen && <SyncSheet state={sync} />}
      <AppHeader
        syncButton={
          remoteEnabled && (
            <SyncStatusButton label={sync.issues.label} color={sync.issues.dotColor} onOpen={sync.open} />
          )
        }
      />
      <div className="bg-band pl-(--nav-width) text-on-band">
        {isDemo && (
          <HeaderStrip
            action={{
              label: text('appShell.demo.exit'),
              accessibleName: text('appShell.demo.ariaLabel'),
              onPress: signOut.ask,
            }}
          >
            {`${text('appShell.demo.label')} · ${text('appShell.demo.detail')}`}
          </HeaderStrip>
        )}
        {remoteEnabled && session?.user.businessId && stores.stores.length > 0 && (
          <StoreStrip
            storeLabel={storeLabel}
            onSwitch={session.user.role === 'owner' && stores.stores.length > 1 ? stores.open : undefined}
          />
        )}
        {remoteEnabled && (
          <SteadyBanner page={path}>
            <SyncProblemBanner mutations={sync.issues.failed} onOpen={sync.open} />
          </SteadyBanner>
        )}
      </div>

      {isPageCovered && (
        <div className="pointer-events-none fixed inset-0 pl-(--nav-width)">
          <PageContainer className="justify-center">
            <DataLoading />
          </PageContainer>
        </div>
      )}
      {/* Hidden, not taken away: what is typed in its sheets stays there. */}
      <main
        tabIndex={-1}
        className={classNames(
          'flex flex-1 flex-col outline-none pb-(--nav-height) pl-(--nav-width) *:grow',
          isPageCovered && 'invisible',
        )}
      >
        <PageTop path={path} />
        {startPage ? <Navigate to={startPage} replace /> : <Outlet />}
      </main>

      <StoreSwitcher
        isOpen={stores.isOpen}
        currentStoreLabel={storeLabel}
        errorCode={stores.errorCode}
        isConfirming={stores.isConfirming}
        blockingDraftCount={stores.blockingDraftCount}
        pendingStore={stores.pendingStore}
        stores={stores.stores}
        currentStoreId={stores.currentStoreId}
        onClose={stores.close}
        onClearPendingStore={stores.clearPendingStore}
        onConfirmPendingStore={stores.confirmPendingStore}
        onSelectStore={stores.selectStore}
      />
      {isAskingToExit && <ExitSheet onClose={() => setAskingToExit(false)} />}
      {signOut.isAsking && <SignOutSheet state={signOut} isDemo={isDemo} />}
      {signOut.failure && (
        <SignOutFailureSheet
          state={signOut}
          onCheckSync={
            remoteEnabled
              ? () => {
                  signOut.forgetFailure();
                  sync.open();
                }
              : undefined
          }
        />
      )}
      {areNotesOpen && (
        <ReleaseNotesSheet
          releaseTitle={release.releaseTitle}
          releaseNotes={release.releaseNotes}
          onClose={release.dismissReleaseNotes}
        />
      )}
      <OnboardingTour
        session={session}
        remoteEnabled={remoteEnabled}
        currentPath={path}
        navigate={(route, replace) => navigate(route, { replace })}
        autoPromptBlocked={isShellSheetOpen || sync.isOpen || signOut.failure !== null}
      />
      {hasNavigation && <BottomNavigation />}
    </div>
  );
}

/**
 * A page opens at its top, however far down the last one was. It stands before the page, so that one which remembers
 * its place has the last word.
 */
function PageTop({ path }: { path: string }) {
  const isBrowserStep = useNavigationType() === 'POP';
  // biome-ignore lint/correctness/useExhaustiveDependencies: another page is the reason
  useLayoutEffect(() => {
    if (!isBrowserStep) window.scrollTo({ left: 0, top: 0, behavior: 'instant' });
  }, [path]);
  return null;
}

/** The only notices there are tell the owner of new sales, which the first screen shows. */
function usePushNotificationOpen(onOpen: () => void): void {
  const open = useEffectEvent(onOpen);
  useEffect(() => {
    const listener = (event: Event) => {
      if (event instanceof CustomEvent && event.detail?.route === '/') open();
    };
    window.addEventListener(pushNotificationOpenEvent, listener);
    return () => window.removeEventListener(pushNotificationOpenEvent, listener);
  }, []);
}
