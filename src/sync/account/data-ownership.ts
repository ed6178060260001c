import { currentCacheShapeVersion } from '../../domain/commands/wire';
import {
  type AuthSession,
  type LocalCurrentStoreContext,
  localDataOwnerSchema,
} from '../../domain/records/session';
import { withCrossTabLock } from '../../platform/locks';
import { revokePhotoUrls } from '../../platform/photo-urls';
import { posDatabase } from '../../store/database';
import { clearSnapshotStaging, isSnapshotStagedFor } from '../../store/snapshot-staging';
import { formatStoreContextId, getSessionBusinessScope } from '../../store/store-context';
import { localSessionFenceLockName, syncTransitionLockName } from '../queue/lock-names';
import {
  assertNoForeignMutations,
  assignAnonymousMutations,
  isMutationOfSession,
  leaveColleaguesMutationsToOwner,
} from '../queue/mutation-accounts';
import { deletePendingChangesOf } from '../queue/mutation-store';
import {
  assertSessionTokenUnchanged,
  isLocalDataOwnedBy,
  isSameSessionIdentity,
  loadAuthSession,
  readSyncState,
  updateSyncState,
} from '../queue/sync-state';
import {
  changeWhoseDevice,
  clearAllButOpenDrafts,
  clearLocalBusinessData,
  ownsOpenDrafts,
} from '../server/local-business-data';
import { matchesRememberedAccount } from '../server/remembered-account';

/** The next run loads everything. */
const notYetSynced = { lastCursor: 0, lastSyncAt: null, status: 'idle', errorMessage: null } as const;

/** The state that goes with empty business tables, which have the current shape by nature. */
export const emptyDeviceSyncState = { ...notYetSynced, cacheShapeVersion: currentCacheShapeVersion } as const;

/** Keeps sync runs and the queue out while the session or the owner of the local data changes. */
export function withSessionLocks<Result>(work: () => Promise<Result>): Promise<Result> {
  return withCrossTabLock(syncTransitionLockName, () => withCrossTabLock(localSessionFenceLockName, work));
}

/** Returns whether the data on the device are this account's and were kept. */
export function claimLocalDataAtBoot(session: AuthSession): Promise<boolean> {
  return withSessionLocks(async () => {
    await assertSessionTokenUnchanged(session);
    return prepareLocalDataForSession(session);
  });
}

/**
 * No account may see or send the data of another one. Returns whether the local data were kept; where unsent
 * commands of another account are in the way it fails, and nothing is lost. Only an owner may come in over those of
 * his own business, and settles them.
 */
export async function prepareLocalDataForSession(
  session: AuthSession,
  mustDiscard = false,
): Promise<boolean> {
  await leaveColleaguesMutationsToOwner(session);
  const { id: userId, businessId = null } = session.user;
  const isFirstDownloadBegun =
    !mustDiscard && (await isDeviceEmpty()) && (await isSnapshotStagedFor(session));
  if (!isFirstDownloadBegun) await clearSnapshotStaging();
  if (mustDiscard) {
    await assertNoForeignMutations(session);
    await resetLocalBusinessState({ discardCommandsOf: session });
    return false;
  }
  const isKept =
    !(await isSeenInOtherRole(session)) &&
    ((await isLocalDataOwnedBy(session)) || (await claimUnownedLocalData(session)));
  if (isKept) {
    await assignAnonymousMutations(userId, businessId);
    await assertNoForeignMutations(session);
    return true;
  }
  await assertNoForeignMutations(session);
  // There is nothing to reset yet, and the download goes on where it was interrupted.
  if (isFirstDownloadBegun) return false;
  await resetLocalBusinessState({ keepOpenDrafts: await ownsOpenDrafts(session) });
  return false;
}

/** His role has changed since, and the app was closed before the lost session had cleared the device. */
async function isSeenInOtherRole({ user }: AuthSession): Promise<boolean> {
  const seenBy = (await readSyncState())?.visibilityIdentity;
  return seenBy?.userId === user.id && seenBy.role !== user.role;
}

async function isDeviceEmpty(): Promise<boolean> {
  const { localDataOwners, stores } = posDatabase;
  return (await localDataOwners.count()) + (await stores.count()) === 0;
}

/** Data from before owners were recorded stay with the account that demonstrably made them. */
async function claimUnownedLocalData(session: AuthSession): Promise<boolean> {
  const { authSession, stores, localCurrentStoreContexts, localDataOwners, syncState, syncMutations } =
    posDatabase;
  const tables = [authSession, stores, localCurrentStoreContexts, localDataOwners, syncState, syncMutations];
  return posDatabase.transaction('rw', tables, async () => {
    if (await localDataOwners.get('owner')) return isLocalDataOwnedBy(session);
    if (!(await isEveryTraceOf(session))) return false;

    const { id: userId, businessId = null } = session.user;
    await localDataOwners.put(
      localDataOwnerSchema.parse({
        id: 'owner',
        userId,
        businessId,
        snapshotCursor: 0,
        updatedAt: Date.now(),
      }),
    );
    await assignAnonymousMutations(userId, businessId);
    await assertNoForeignMutations(session);
    await updateSyncState(notYetSynced);
    return true;
  });
}

async function isEveryTraceOf(session: AuthSession): Promise<boolean> {
  const scope = getSessionBusinessScope(session);
  const [stored, state] = await Promise.all([loadAuthSession(), readSyncState()]);
  if (!scope || !state || !stored || !isSameSessionIdentity(stored, session)) return false;
  if (!matchesRememberedAccount(session)) return false;

  const stores = await posDatabase.stores.toArray();
  const contexts = await posDatabase.localCurrentStoreContexts.toArray();
  const own = { ...scope, userId: session.user.id, deviceId: state.deviceId };
  return (
    stores.length + contexts.length > 0 &&
    stores.every(({ businessId }) => businessId === scope.businessId) &&
    contexts.every((context) => isContextOf(context, own))
  );
}

function isContextOf(
  context: LocalCurrentStoreContext,
  own: Pick<LocalCurrentStoreContext, 'businessId' | 'membershipId' | 'userId' | 'deviceId'>,
): boolean {
  return (
    context.id === formatStoreContextId(own.businessId, own.membershipId, own.deviceId) &&
    context.businessId === own.businessId &&
    context.membershipId === own.membershipId &&
    context.userId === own.userId &&
    context.deviceId === own.deviceId
  );
}

interface ResetOptions {
  /** The account whose commands go as well; all others stay. */
  discardCommandsOf?: AuthSession;
  keepOpenDrafts?: boolean;
}

export async function resetLocalBusinessState(options: ResetOptions = {}): Promise<void> {
  const { discardCommandsOf: session, keepOpenDrafts = false } = options;
  revokePhotoUrls();
  await changeWhoseDevice(async () => {
    if (session) await deleteMutationsOf(session);
    await (keepOpenDrafts ? clearAllButOpenDrafts() : clearLocalBusinessData());
    await updateSyncState(emptyDeviceSyncState);
  });
}

async function deleteMutationsOf(session: AuthSession): Promise<void> {
  const mutations = await posDatabase.syncMutations
    .filter((mutation) => isMutationOfSession(mutation, session))
    .toArray();
  await deletePendingChangesOf(mutations);
  await posDatabase.syncMutations.bulkDelete(mutations.map(({ id }) => id));
}
