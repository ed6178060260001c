/*
 * Confirms the running bundle to the shell once the local database could be read, then looks for a
 * newer one, and looks again when the app becomes active after 15 minutes or more. Module
 * variables carry the state: the startup promise blocks a second start, overlapping checks share
 * the promise in flight, and the time of the last check sets the pace.
 */
import { readNativeBuildNumber } from '../../platform/build-number';
import { isNativeApp, loadAppPlugin, loadLiveUpdatePlugin } from '../../platform/native-shell';
import { posDatabase } from '../../store/database';
import { liveUpdateBundleSequence, liveUpdateMinNativeVersionCode } from './live-update-channel';
import { checkLiveUpdate } from './live-update-check';
import { recordHighestLiveUpdateSequence } from './live-update-sequence';

export const liveUpdateRecheckIntervalMs = 15 * 60 * 1000;

let liveUpdateStartup: Promise<void> | null = null;
let liveUpdateCheckInFlight: Promise<void> | null = null;
let lastLiveUpdateCheckAt = 0;

/** Runs once in the life of the app; only a start that failed may be repeated. */
export function startLiveUpdateChecks(): void {
  if (!isNativeApp() || liveUpdateStartup) return;
  liveUpdateStartup = confirmBundleAndKeepChecking().catch((error: unknown) => {
    liveUpdateStartup = null;
    console.warn(
      'Live-update startup failed; continuing with the current embedded or verified bundle.',
      error,
    );
  });
}

async function confirmBundleAndKeepChecking(): Promise<void> {
  const { currentBundleId } = await confirmLiveBundleReady();
  const nativeVersionCode = await readNativeBuildNumber();
  // This leaves before the listener is added: the bundle of such a build is confirmed, but no
  // checks follow.
  if (nativeVersionCode < liveUpdateMinNativeVersionCode) return;

  recordHighestLiveUpdateSequence(
    nativeVersionCode,
    liveUpdateBundleSequence(currentBundleId, nativeVersionCode),
  );
  // A failed check is caught inside, so the listener below is added even when the phone is offline
  // at the start.
  await runLiveUpdateCheck(nativeVersionCode);
  const { App } = await loadAppPlugin();
  await App.addListener('appStateChange', ({ isActive }) => {
    // After 10 minutes this is 600,000, short of the 900,000 needed; after 16 minutes it is
    // 960,000 and a check is due.
    const passedMs = Date.now() - lastLiveUpdateCheckAt;
    // The clock may have been set back.
    const isDue = passedMs < 0 || passedMs >= liveUpdateRecheckIntervalMs;
    if (isActive && isDue) runLiveUpdateCheck(nativeVersionCode);
  });
}

/** The shell falls back to the earlier bundle unless this one proves that it can open the seller's data. */
export async function confirmLiveBundleReady() {
  await verifyLocalDatabaseReadable();
  const { LiveUpdate } = await loadLiveUpdatePlugin();
  return await LiveUpdate.ready();
}

export async function verifyLocalDatabaseReadable(): Promise<void> {
  // The values are not looked at. A read that rejects is what keeps ready() from being called.
  await Promise.all([
    posDatabase.appSettings.get('app'),
    posDatabase.authSession.get('session'),
    posDatabase.syncState.get('sync'),
  ]);
}

/** Never fails; whoever asks during a check gets that one. */
export function runLiveUpdateCheck(nativeVersionCode: number): Promise<void> {
  if (liveUpdateCheckInFlight) return liveUpdateCheckInFlight;
  // Set before the outcome is known, so a failed check waits out the interval as well.
  lastLiveUpdateCheckAt = Date.now();
  // The callback runs later than this assignment, even for a check that ends at once, so the
  // finished promise can't stay behind and block the next check.
  liveUpdateCheckInFlight = checkQuietly(nativeVersionCode).finally(() => {
    liveUpdateCheckInFlight = null;
  });
  return liveUpdateCheckInFlight;
}

async function checkQuietly(nativeVersionCode: number): Promise<void> {
  try {
    await checkLiveUpdate(nativeVersionCode);
  } catch (error) {
    console.warn(
      'Signed live-update check failed; continuing with the current embedded or verified bundle.',
      error,
    );
  }
}
