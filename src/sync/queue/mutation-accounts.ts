import type { AuthSession } from '../../domain/records/session';
import type { SyncMutation } from '../../domain/records/sync';
import { posDatabase } from '../../store/database';
import {
  changeQueue,
  loadMutationsWithStatus,
  loadUnresolvedMutations,
  storeMutations,
  storeWithPendingChanges,
} from './mutation-store';
import { isHeldByReset, markRequeued } from './mutations';
import { isLocalDataOwner } from './sync-state';

export function isMutationOfSession(mutation: SyncMutation, { user }: AuthSession): boolean {
  return isMutationOfAccount(mutation, user.id, user.businessId ?? null);
}

function isMutationOfAccount(mutation: SyncMutation, userId: string, businessId: string | null): boolean {
  return (
    (mutation.userId === null || mutation.userId === userId) && (mutation.businessId ?? null) === businessId
  );
}

export function findForeignMutation(
  mutations: readonly SyncMutation[],
  userId: string,
  businessId: string | null,
): SyncMutation | undefined {
  return mutations.find((mutation) => !isMutationOfAccount(mutation, userId, businessId));
}

export async function assertNoForeignMutations(userId: string, businessId: string | null): Promise<void> {
  if (findForeignMutation(await loadUnresolvedMutations(), userId, businessId)) {
    throw new Error(
      'На этом устройстве есть незавершенные изменения другой учетной записи. Сначала завершите или разберите их.',
    );
  }
}

/** Commands from before accounts were recorded go to the account that owns the local data, and to no other. */
export async function assignAnonymousMutations(userId: string, businessId: string | null): Promise<void> {
  if (businessId === null) return;
  const now = Date.now();
  const { localDataOwners, syncMutations } = posDatabase;
  await posDatabase.transaction('rw', localDataOwners, syncMutations, async () => {
    if (!(await isLocalDataOwner(userId, businessId))) return;
    const adopted = adoptableMutations(await loadUnresolvedMutations(), userId);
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
  const now = Date.now();
  await changeQueue(async () => {
    const held = (await loadMutationsWithStatus(['auth_blocked'])).filter(
      (mutation) => !isHeldByReset(mutation) && isMutationOfAccount(mutation, userId, businessId),
    );
    await storeWithPendingChanges(held.map((mutation) => markRequeued(mutation, now)));
  });
}
