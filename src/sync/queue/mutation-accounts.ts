import type { SyncMutation } from '../../domain/commands/sync-records';
import type { AuthSession } from '../../domain/records/session';
import { posDatabase } from '../../store/database';
import {
  changeQueue,
  changeWhatIsFound,
  loadMutationsWithStatus,
  loadUnresolvedMutations,
  storeMutations,
  storeWithPendingChanges,
} from './mutation-store';
import { convertRestoreBlockedToConflict } from './mutation-upkeep';
import {
  isHeldByReset,
  isLeftByColleague,
  isRestoreReplay,
  markAwaitingGround,
  markLeftByColleague,
  markRequeued,
  unsentMutationStatuses,
} from './mutations';
import { startSyncRun } from './queue';
import { recoveryRefusal } from './recovery-refusals';
import { isLocalDataOwner, loadAuthSession } from './sync-state';
import { balanceTables, followBalances } from './waiting-balances';

export function isMutationOfSession(mutation: SyncMutation, { user }: AuthSession): boolean {
  return isMutationOfAccount(mutation, user.id, user.businessId ?? null);
}

/** His own, and as an owner also what colleagues have left here, but for what only they may send. */
export function isInHandsOf(mutation: SyncMutation, session: AuthSession): boolean {
  return isMutationOfSession(mutation, session) || (!isUnsent(mutation) && isOwnerOver(mutation, session));
}

function isUnsent({ status }: SyncMutation): boolean {
  return unsentMutationStatuses.includes(status);
}

function isOwnerOver({ businessId }: SyncMutation, { user }: AuthSession): boolean {
  return user.role === 'owner' && Boolean(businessId) && businessId === user.businessId;
}

function isMutationOfAccount(mutation: SyncMutation, userId: string, businessId: string | null): boolean {
  return (
    (mutation.userId === null || mutation.userId === userId) && (mutation.businessId ?? null) === businessId
  );
}

/** Somebody else's changes wait on this phone, and they are not this member's to settle. */
export class UnsentChangesOfOthersError extends Error {
  /** Empty when they belong to another business, of which he may learn nothing. */
  readonly colleagueIds: readonly string[];
  colleagueNames: readonly string[] = [];

  constructor(colleagueIds: readonly string[]) {
    super(
      'На этом устройстве есть незавершенные изменения другой учетной записи. Сначала завершите или разберите их.',
    );
    this.colleagueIds = colleagueIds;
  }
}

export async function assertNoForeignMutations(session: AuthSession): Promise<void> {
  // What the server has accepted comes back with anybody's data.
  const foreign = (await loadUnresolvedMutations()).filter(
    (mutation) => mutation.status !== 'acked_needs_pull' && !isInHandsOf(mutation, session),
  );
  if (foreign.length === 0) return;
  const colleagueIds = foreign
    .filter(({ businessId }) => Boolean(businessId) && businessId === session.user.businessId)
    .flatMap(({ userId }) => userId ?? []);
  throw new UnsentChangesOfOthersError([...new Set(colleagueIds)]);
}

/** An owner signs in over what others recorded here: none of it goes out, or is lost, without his word. */
export async function leaveColleaguesMutationsToOwner(session: AuthSession): Promise<void> {
  if (session.user.role !== 'owner') return;
  const now = Date.now();
  await convertRestoreBlockedToConflict();
  await changeWhatIsFound(
    async () =>
      (await loadMutationsWithStatus(unsentMutationStatuses)).filter(
        (mutation) => !isMutationOfSession(mutation, session) && isOwnerOver(mutation, session),
      ),
    (unsent) => storeShown(unsent.map((mutation) => markLeftByColleague(mutation, now))),
  );
}

/**
 * The owner answers for the command from now on. It goes out unchanged: its records name whoever made them, and the
 * server, which may have it already, takes it only once.
 */
export async function sendColleaguesMutation(mutationId: string): Promise<void> {
  const { authSession, syncMutations, localPendingChanges, customerDebtProjections } = posDatabase;
  const tables = [authSession, syncMutations, localPendingChanges, customerDebtProjections];
  await posDatabase.transaction('rw', tables, async () => {
    const [session, mutation] = [await loadAuthSession(), await syncMutations.get(mutationId)];
    if (!mutation || !isLeftByColleague(mutation)) return;
    if (!session || !isInHandsOf(mutation, session)) {
      throw recoveryRefusal('ownerSends');
    }
    await storeShown([{ ...markSentOn(mutation), userId: session.user.id }]);
    await followBalances();
  });
  await startSyncRun({ resetRetryTimers: true });
}

/** What was made over a refused edit waits while that stands in its form. */
function markSentOn(mutation: SyncMutation): SyncMutation {
  const now = Date.now();
  const names = Object.values(mutation.awaitedEdits ?? {});
  return names.length > 0 ? markAwaitingGround(mutation, now, names.join(', ')) : markRequeued(mutation, now);
}

/** Commands from before accounts were recorded go to the account that owns the local data, and to no other. */
export async function assignAnonymousMutations(userId: string, businessId: string | null): Promise<void> {
  if (businessId === null) return;
  const now = Date.now();
  const { localDataOwners, syncMutations } = posDatabase;
  const loadAdoptable = async () => adoptableMutations(await loadUnresolvedMutations(), userId);
  if ((await loadAdoptable()).length === 0) return;
  await posDatabase.transaction('rw', localDataOwners, syncMutations, async () => {
    if (!(await isLocalDataOwner(userId, businessId))) return;
    const adopted = await loadAdoptable();
    await storeMutations(adopted.map((mutation) => ({ ...mutation, userId, businessId, updatedAt: now })));
  });
}

function adoptableMutations(unresolved: readonly SyncMutation[], userId: string): SyncMutation[] {
  const withoutBusiness = unresolved.filter(({ businessId }) => (businessId ?? null) === null);
  const nobodyElse =
    withoutBusiness.length === unresolved.length &&
    unresolved.every((mutation) => mutation.userId === null || mutation.userId === userId);
  return withoutBusiness.filter(
    (mutation) => mutation.userId === userId || (mutation.userId === null && nobodyElse),
  );
}

/** The account is back: its commands go out again, and what they changed shows again. */
export async function requeueAuthBlockedMutations(userId: string, businessId: string | null): Promise<void> {
  await changeQueue(async () => {
    const held = (await loadMutationsWithStatus(['auth_blocked', 'conflict'])).filter(
      (mutation) =>
        (mutation.status === 'auth_blocked' ? !isHeldByReset(mutation) : isLeftByColleague(mutation)) &&
        isMutationOfAccount(mutation, userId, businessId),
    );
    await storeShown(held.map(markSentOn));
    await followBalances();
  }, balanceTables);
}

/** What is sent again after a restore already shows as far as the server lacks it: the rest would count twice. */
async function storeShown(mutations: readonly SyncMutation[]): Promise<void> {
  await storeMutations(mutations.filter(isRestoreReplay));
  await storeWithPendingChanges(mutations.filter((mutation) => !isRestoreReplay(mutation)));
}
