import { currentCacheShapeVersion } from '../../domain/commands/wire';
import { withCrossTabLock } from '../../platform/locks';
import { isRemoteSyncEnabled } from '../../platform/run-mode';
import { SnapshotProtocolDowngradeError } from '../../store/snapshot-staging';
import { syncTransitionLockName } from '../queue/lock-names';
import { supersedeRepeatedSaleVoids, supersedeSaleCorrections } from '../queue/mutation-superseding';
import {
  clearRetryDelays,
  convertRestoreBlockedToConflict,
  recoverInterruptedPushes,
  stampAuthoritativeRefresh,
} from '../queue/mutation-upkeep';
import { isAnythingToSend } from '../queue/push-batch';
import { registerSyncRun, type SyncRunOptions } from '../queue/queue';
import type { SyncProgress } from '../queue/sync-progress';
import {
  hasGenerationBinding,
  loadAuthSession,
  loadOrCreateSyncState,
  updateSyncState,
} from '../queue/sync-state';
import { refreshStaffProfiles } from '../server/admin-calls';
import { needsSignInOrUpdate, showOffline } from '../server/sync-failures';
import { pullChanges, refreshAuthoritatively } from './pull';
import { pushPendingMutations } from './push';
import { SnapshotCacheShapeUnsupportedError } from './snapshot';
import { mayReadMore } from './unread-rows';

export const syncIntervalMs = 15_000;

let isRunning = false;
let isRerunRequested = false;
let rerunOptions: SyncRunOptions | undefined;
let rerunTimer: ReturnType<typeof setTimeout> | undefined;

/**
 * Brings the device and the server together. While a run is under way, further calls return at once and are
 * joined into one more run after it.
 */
export async function runSync(options: SyncRunOptions = {}): Promise<void> {
  if (!isRemoteSyncEnabled()) return;
  if (isRunning) {
    isRerunRequested = true;
    rerunOptions = mergeSyncOptions(rerunOptions, options);
    return;
  }
  isRunning = true;
  isRerunRequested = false;
  try {
    await runOnce(options);
  } finally {
    isRunning = false;
  }
  if (isRerunRequested) scheduleRerun();
}

export function mergeSyncOptions(
  left: SyncRunOptions | undefined,
  right: SyncRunOptions | undefined,
): SyncRunOptions | undefined {
  if (!left && !right) return undefined;
  return {
    forceFullRefresh: Boolean(left?.forceFullRefresh || right?.forceFullRefresh),
    resetRetryTimers: Boolean(left?.resetRetryTimers || right?.resetRetryTimers),
  };
}

function scheduleRerun(): void {
  const options = rerunOptions;
  isRerunRequested = false;
  rerunOptions = undefined;
  clearTimeout(rerunTimer);
  rerunTimer = setTimeout(() => void runSync(options).catch(() => undefined), 0);
}

async function runOnce(options: SyncRunOptions): Promise<void> {
  let isFullRefresh = options.forceFullRefresh === true;
  try {
    const state = await loadOrCreateSyncState();
    const wasSignedIn = (await loadAuthSession()) !== null;
    isFullRefresh ||= state.cacheShapeVersion !== currentCacheShapeVersion;
    options.onProgress?.(progressAtRest('starting', isFullRefresh));
    await withCrossTabLock(syncTransitionLockName, async () => {
      // Whoever signed out while this run waited has lost no session.
      if (wasSignedIn && (await loadAuthSession()) === null) return;
      await exchangeWithServer(options, isFullRefresh);
    });
  } catch (error) {
    if (endsRun(error)) throw error;
    await showOffline(error);
    if (isFullRefresh) throw error;
  }
}

function progressAtRest(phase: SyncProgress['phase'], isFullRefresh: boolean): SyncProgress {
  return { phase, isFullRefresh, pagesReceived: 0, changesReceived: 0, cursor: 0 };
}

async function exchangeWithServer(options: SyncRunOptions, isFullRefresh: boolean): Promise<void> {
  await prepareQueue(options);
  if (isFullRefresh) await sendBeforeSnapshot();
  const pullFailure = await pullBeforePush(options, isFullRefresh);

  options.onProgress?.(progressAtRest('pushing', isFullRefresh));
  const hasPulled = await pushPendingMutations();
  // With nothing to send, the push has not noticed that the server is away.
  if (pullFailure && !hasPulled) await showOffline(pullFailure.error);

  await supersedeRepeatedSaleVoids();
  await refreshStaffProfiles().catch(() => undefined);
  await readWhatWasUnread();
}

/** At the end, as everything is loaded anew for it. */
async function readWhatWasUnread(): Promise<void> {
  if (!mayReadMore(await loadOrCreateSyncState())) return;
  await refreshAuthoritatively().catch(throwIfRunEnds);
}

/**
 * A whole snapshot takes long, and may not come at all on a weak line: what is unsent goes out before it. Only a phone
 * without data has nothing to go on from.
 */
async function sendBeforeSnapshot(): Promise<void> {
  if ((await loadOrCreateSyncState()).lastCursor === 0 || !(await isAnythingToSend())) return;
  try {
    await pullBeforePush({}, false);
    await pushPendingMutations();
  } catch (error) {
    throwIfRunEnds(error);
  }
}

/** Picks up what an earlier run, another window or a change of session has left behind. */
async function prepareQueue({ resetRetryTimers }: SyncRunOptions): Promise<void> {
  await convertRestoreBlockedToConflict();
  await recoverInterruptedPushes();
  await supersedeSaleCorrections({ afterAuthoritativePull: false });
  if (resetRetryTimers) await clearRetryDelays();
  await supersedeRepeatedSaleVoids();
}

/** Returns a failure that need not keep the queue from being sent. */
async function pullBeforePush(
  { onProgress }: SyncRunOptions,
  isFullRefresh: boolean,
): Promise<{ error: unknown } | null> {
  const isBound = hasGenerationBinding(await loadOrCreateSyncState());
  try {
    await pullChanges({ forceFullRefresh: isFullRefresh, onProgress });
    if (isFullRefresh) {
      await stampAuthoritativeRefresh();
      await updateSyncState({ cacheShapeVersion: currentCacheShapeVersion });
    }
    await supersedeSaleCorrections({ afterAuthoritativePull: true });
    return null;
  } catch (error) {
    if (isBound || isFullRefresh || endsRun(error)) throw error;
    return { error };
  }
}

function throwIfRunEnds(error: unknown): void {
  if (endsRun(error)) throw error;
}

/** Where these strike, the failing step has left the sync state as it should be. */
function endsRun(error: unknown): boolean {
  return (
    needsSignInOrUpdate(error) ||
    error instanceof SnapshotProtocolDowngradeError ||
    error instanceof SnapshotCacheShapeUnsupportedError
  );
}

registerSyncRun(runSync);
