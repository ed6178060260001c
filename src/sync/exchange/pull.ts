import type { AuthSession, LocalCurrentStoreContext } from '../../domain/records/session';
import { isRemoteSyncEnabled } from '../../platform/run-mode';
import { currentBuild } from '../../store/change-writer';
import { posDatabase } from '../../store/database';
import { SnapshotProtocolDowngradeError, SnapshotStagingConflictError } from '../../store/snapshot-staging';
import { resolveVisibilityIdentity, saveResolvedStoreContext } from '../../store/store-context';
import { supersedeLegacyProductMerges } from '../queue/mutation-superseding';
import { purgeRetainedMutations, stampAuthoritativeRefresh } from '../queue/mutation-upkeep';
import type { SyncProgress } from '../queue/sync-progress';
import {
  assertSessionIdentity,
  loadOrCreateSyncState,
  requireUnchangedSession,
  updateSyncState,
  updateSyncStateOf,
} from '../queue/sync-state';
import { loadSessionOrSignOut } from '../server/authorized-request';
import { needsSignInOrUpdate, showOffline } from '../server/sync-failures';
import { needsSnapshot, type PullContext, type PulledData } from './pull-context';
import { pullIncrements } from './pull-increments';
import { pullSnapshot } from './pull-snapshot';

const maxSnapshotRestarts = 1;

export interface PullOptions {
  forceFullRefresh?: boolean | undefined;
  onProgress?: ((progress: SyncProgress) => void) | undefined;
  /** How often this chain of pulls has begun its snapshot again. */
  snapshotContinuationRestarts?: number;
}

/** Brings the server's records to the device. Callers hold the lock of the sync runs. */
export async function pullChanges(options: PullOptions = {}): Promise<void> {
  const syncState = await loadOrCreateSyncState();
  if (!isRemoteSyncEnabled()) return;
  const session = await loadSessionOrSignOut();
  const storeContext = await refreshStoreContextForSession(session, syncState.deviceId);
  await updateSyncState({ status: 'syncing', errorMessage: null });

  // Nothing is here yet, or a reset has cleared it and its full pull did not get through.
  const isFullRefresh = options.forceFullRefresh === true || syncState.lastCursor === 0;
  const restarts = options.snapshotContinuationRestarts ?? 0;
  const mayRestart = isFullRefresh && restarts < maxSnapshotRestarts;
  const pullAnew = (snapshotContinuationRestarts: number) =>
    pullForSession(session, { ...options, forceFullRefresh: true, snapshotContinuationRestarts });
  const pull: PullContext = {
    session,
    syncState,
    storeContext,
    report: (phase, position, applied) =>
      options.onProgress?.({ phase, isFullRefresh, ...position, ...applied }),
    unknownKinds: new Set(),
  };
  try {
    const pulled = await (isFullRefresh ? pullSnapshot(pull, mayRestart) : pullIncrements(pull));
    if (pulled === needsSnapshot) await pullAnew(isFullRefresh ? restarts + 1 : 0);
    else await finishPull(pull, pulled);
  } catch (error) {
    if (mayRestart && error instanceof SnapshotProtocolDowngradeError) return pullAnew(restarts + 1);
    // These leave the sync state to whoever acts on them.
    const isLeftOpen = needsSignInOrUpdate(error) || error instanceof SnapshotStagingConflictError;
    if (!isLeftOpen) await showOffline(error);
    throw error;
  }
}

export async function pullForSession(session: AuthSession, options: PullOptions): Promise<void> {
  await requireUnchangedSession(session);
  await pullChanges(options);
}

/** After the server has refused a command: the device must not go on from what it believed. */
export async function refreshAuthoritatively(): Promise<void> {
  await pullChanges({ forceFullRefresh: true });
  await stampAuthoritativeRefresh();
}

/** The store that this device works in, by the records it holds now. */
export async function refreshStoreContextForSession(
  session: AuthSession,
  deviceId: string,
): Promise<LocalCurrentStoreContext | null> {
  const tables = [
    posDatabase.authSession,
    posDatabase.localCurrentStoreContexts,
    posDatabase.stores,
    posDatabase.membershipStoreScopeEpochs,
    posDatabase.businessMembershipStoreAssignments,
    posDatabase.syncState,
  ];
  return posDatabase.transaction('rw', tables, async () => {
    await assertSessionIdentity(session);
    return saveResolvedStoreContext(session, deviceId);
  });
}

async function finishPull(
  { session, syncState, report, unknownKinds }: PullContext,
  pulled: PulledData,
): Promise<void> {
  const { position, serverTime, trustedServerTime, businessGeneration, databaseEpoch } = pulled;
  const { deviceId } = syncState;
  const context = await refreshStoreContextForSession(session, deviceId);
  const visibilityIdentity = await resolveVisibilityIdentity(
    session,
    deviceId,
    context?.storeId,
    context?.source,
  );
  await updateSyncStateOf(session, {
    lastCursor: position.cursor,
    lastSyncAt: Date.now(),
    status: 'idle',
    errorMessage: null,
    businessGeneration,
    databaseEpoch,
    visibilityIdentity,
    trustedServerTime,
    ...(unknownKinds.size > 0 && { unreadRowsBuild: currentBuild }),
  });
  await supersedeLegacyProductMerges();
  if (serverTime !== null && trustedServerTime !== null) await purgeRetainedMutations(trustedServerTime);
  report('complete', position);
}
