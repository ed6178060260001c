/*
 * Keeps one state for the app's own package, made of what checks and refusals tell and of how far
 * an installation has come, and tells listeners of each change. Once started, it checks at first,
 * at intervals and on each return to the foreground. Checks and refusals share one numbering, so
 * an older answer cannot replace a newer one. The attempts write their part through the same
 * setter.
 */
import { readNativeBuildNumber } from '../../platform/build-number';
import { isNativeApp, subscribeToAppState } from '../../platform/native-shell';
import { isRemoteSyncEnabled, requireApiBaseUrl } from '../../platform/run-mode';
import type { AppVersionRecord } from '../../sync/server/required-update';
import { fetchAppVersion } from '../app-version';
import { hasReleaseInfoContent } from '../release-notes';
import { type AttemptState, followPackageAttempts, noAttempt } from './package-attempts';
import { checkedVersionState, noPackage, type PackageState, requiredUpdateState } from './package-state';
import { readSeenReleaseNotesVersion, storeSeenReleaseNotesVersion } from './seen-release-notes';

export const initialAppVersionCheckTimeoutMs = 5_000;
export const appVersionRecheckTimeoutMs = 15_000;
export const appVersionCheckIntervalMs = 600_000;

export type ApkUpdateState = PackageState & AttemptState;

export interface PackageUpdates {
  subscribe: (listener: () => void) => () => void;
  read: () => ApkUpdateState;
  /** Looks for newer builds until the answer is called. */
  start: () => () => void;
  actions: PackageUpdateActions;
}

export interface PackageUpdateActions {
  startUpdate: () => void;
  /** Takes what a `RequiredAppUpdateError` carries. */
  reportRequiredUpdate: (record: AppVersionRecord) => void;
  openReleaseNotes: () => void;
  dismissReleaseNotes: () => void;
}

/** Who leaves the demo for his own data is told of newer builds from the next check on. */
const isChecked = () => isNativeApp() && isRemoteSyncEnabled();

/** Follows the app's own package: is there a newer one, is this one still served, how far is its installation. */
export function followPackageUpdates(): PackageUpdates {
  const listeners = new Set<() => void>();
  // Without a check to wait for, as in the demo, nothing is pending from the start.
  let state: ApkUpdateState = { ...noPackage, ...noAttempt, isInitialCheckPending: isChecked() };
  let seenVersion = 0;
  let lastStarted = 0;
  let lastApplied = 0;

  function set(change: Partial<ApkUpdateState>): void {
    // Merging keeps the attempt fields when a package transition returns only its own. A new
    // object is made for each change, and read gives the same one until the next.
    state = { ...state, ...change };
    for (const listener of listeners) listener();
  }

  const attempts = followPackageAttempts(set);

  /** Checks may overlap; an answer counts only while no later one has come. */
  async function check(timeoutMs: number): Promise<void> {
    if (!isChecked()) return;
    lastStarted += 1;
    const number = lastStarted;
    try {
      // Both are needed before anything is applied; if either fails, the catch leaves the state as
      // it was.
      const [info, installed] = await Promise.all([
        fetchAppVersion(requireApiBaseUrl(), timeoutMs),
        readNativeBuildNumber(),
      ]);
      // If check 2 was applied while check 1 was still open, 1 < 2 drops the late answer. A failed
      // check never raises lastApplied, so an older one may still count.
      if (number < lastApplied) return;
      lastApplied = number;
      // The higher of memory and storage wins, so notes closed in this run stay closed whatever
      // the storage returns.
      seenVersion = Math.max(seenVersion, readSeenReleaseNotesVersion());
      set(checkedVersionState(state, { info, installed, seen: seenVersion }));
    } catch {
      // What is known stays; the next check is at most ten minutes away.
    }
  }

  return {
    subscribe: (listener) => {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
    read: () => state,
    start: () => {
      if (!isNativeApp()) return () => undefined;
      const recheck = () => void check(appVersionRecheckTimeoutMs);
      const follow = (isActive: boolean) => {
        if (!isActive) return attempts.leaveForeground();
        attempts.enterForeground();
        recheck();
      };
      // The page and the shell may both report the same return; two checks then overlap, which the
      // numbering allows.
      const followPage = () => follow(document.visibilityState === 'visible');

      // No event comes for a page that is already visible, so the attempts are told here.
      if (document.visibilityState === 'visible') attempts.enterForeground();
      // A second start, or one after a refusal, skips the first check; the interval and the return
      // to the app still bring rechecks.
      if (lastStarted === 0) {
        // Cleared on failure and in the demo too, so nobody waits for an answer that will not
        // come.
        void check(initialAppVersionCheckTimeoutMs).finally(() => set({ isInitialCheckPending: false }));
      }
      const timer = window.setInterval(recheck, appVersionCheckIntervalMs);
      const forgetShell = subscribeToAppState(follow);
      document.addEventListener('visibilitychange', followPage);
      return () => {
        window.clearInterval(timer);
        forgetShell();
        document.removeEventListener('visibilitychange', followPage);
        attempts.stop();
      };
    },
    actions: {
      startUpdate: () => {
        const { downloadUrl, releaseInfo } = state;
        // Address and version come from the same state, so the attempt expects the build that the
        // address was offered with.
        if (downloadUrl && releaseInfo) void attempts.start(downloadUrl, releaseInfo.versionCode);
      },
      reportRequiredUpdate: (record) => {
        // Taking a number and applying it at once outdates all checks still open; one started
        // later may lift the refusal again.
        lastStarted += 1;
        lastApplied = lastStarted;
        set(requiredUpdateState(state, record));
      },
      openReleaseNotes: () => {
        if (state.releaseInfo && hasReleaseInfoContent(state.releaseInfo)) set({ isReleaseNotesOpen: true });
      },
      dismissReleaseNotes: () => {
        const { releaseInfo, localVersionCode } = state;
        // Closing the notes of 151 while 150 runs stores nothing, so they can still open by
        // themselves once 151 is installed.
        if (localVersionCode > 0 && releaseInfo?.versionCode === localVersionCode) {
          seenVersion = Math.max(seenVersion, localVersionCode);
          storeSeenReleaseNotesVersion(localVersionCode);
        }
        set({ isReleaseNotesOpen: false });
      },
    },
  };
}
