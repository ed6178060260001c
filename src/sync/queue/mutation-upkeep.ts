import {
  type MutationStatus,
  mutationRetentionMs,
  type SyncMutation,
  syncStateSchema,
} from '../../domain/commands/sync-records';
import { posDatabase } from '../../store/database';
import { noteSavedEdits } from './awaited-edits';
import {
  changeQueue,
  deletePendingChangesOf,
  loadMutationsWithStatus,
  storeMutations,
  storeWithoutPendingChanges,
  storeWithPendingChanges,
} from './mutation-store';
import {
  awaitsAuthoritativeRefresh,
  failedMutationStatuses,
  finalMutationStatuses,
  interruptedCode,
  isRestoreBlocked,
  isRestoreReplay,
  markConfirmed,
} from './mutations';
import { joinRefusedEntries, refusalTables } from './refused-entries';
import { readSyncState } from './sync-state';
import { followBalances } from './waiting-balances';

const mutationMaintenanceIntervalMs = 3_600_000;

/** A command that a reset caught before the session was lost: a new sign-in alone must not send it. */
export async function convertRestoreBlockedToConflict(): Promise<void> {
  const now = Date.now();
  await changeQueue(async () => {
    const blocked = (await loadMutationsWithStatus(['auth_blocked'])).filter(isRestoreBlocked);
    await storeWithPendingChanges(
      blocked.map((mutation) => ({
        ...mutation,
        status: 'conflict',
        nextRetryAt: null,
        restoreReplayRequired: true,
        updatedAt: now,
      })),
    );
  });
}

/** The app was closed, or the window died, while a push was out. */
export async function recoverInterruptedPushes(): Promise<void> {
  const now = Date.now();
  await changeQueue(async () => {
    const interrupted = await loadMutationsWithStatus(['pushing']);
    await storeMutations(
      interrupted.map((mutation) => ({
        ...mutation,
        status: 'retryable',
        lastErrorCode: mutation.lastErrorCode ?? interruptedCode,
        lastErrorMessage: mutation.lastErrorMessage ?? 'Синхронизация была прервана и будет повторена.',
        nextRetryAt: now,
        updatedAt: now,
      })),
    );
  });
}

export async function clearRetryDelays(): Promise<void> {
  const now = Date.now();
  const { syncMutations } = posDatabase;
  await changeQueue(async () => {
    for (const status of ['queued', 'retryable'] satisfies MutationStatus[]) {
      const waiting = syncMutations
        .where('[status+nextRetryAt]')
        .between([status, now], [status, Number.MAX_SAFE_INTEGER], false, true);
      await storeMutations(
        (await waiting.toArray()).map((mutation) => ({ ...mutation, nextRetryAt: now, updatedAt: now })),
      );
    }
  });
}

/** A pull has brought the server's own records back. */
export async function confirmAckedMutations(retentionAnchor: number | null): Promise<void> {
  const now = Date.now();
  await changeQueue(async () => {
    const acked = await loadMutationsWithStatus(['acked_needs_pull']);
    await storeWithoutPendingChanges(acked.map((mutation) => markConfirmed(mutation, now, retentionAnchor)));
    await noteSavedEdits(acked);
  });
}

export async function stampAuthoritativeRefresh(): Promise<void> {
  const now = Date.now();
  await changeQueue(async () => {
    const refreshed = (await loadMutationsWithStatus(failedMutationStatuses))
      .filter(awaitsAuthoritativeRefresh)
      .map((mutation) => ({ ...mutation, authoritativeRefreshAt: now, updatedAt: now }));
    await storeMutations(refreshed);
    if (refreshed.length === 0) return;
    // Where the server had spoken of other data, it only shows now what it has.
    await joinRefusedEntries(refreshed);
    await followBalances();
  }, refusalTables);
}

/** Forgets settled commands after their time, by the server's clock: a phone's may be years off. */
export async function purgeRetainedMutations(serverTime: number): Promise<void> {
  const { syncState, syncMutations, localPendingChanges } = posDatabase;
  await posDatabase.transaction('rw', syncState, syncMutations, localPendingChanges, async () => {
    const state = await readSyncState();
    if (!state) return;
    const last = state.lastMutationMaintenanceServerTime ?? null;
    if (last !== null && serverTime - last < mutationMaintenanceIntervalMs) return;

    const settled = (await loadMutationsWithStatus(finalMutationStatuses)).filter(
      (mutation) => !isRestoreReplay(mutation),
    );
    await anchorRetention(settled, serverTime);
    const expired = settled.filter(
      ({ retentionAnchoredAtServerTime: anchor }) =>
        typeof anchor === 'number' && anchor < serverTime - mutationRetentionMs,
    );
    await deletePendingChangesOf(expired);
    await syncMutations.bulkDelete(expired.map(({ id }) => id));

    await syncState.put(
      syncStateSchema.parse({
        ...state,
        trustedServerTime: Math.max(state.trustedServerTime ?? 0, serverTime),
        lastMutationMaintenanceServerTime: serverTime,
      }),
    );
  });
}

async function anchorRetention(settled: readonly SyncMutation[], serverTime: number): Promise<void> {
  const unanchored = settled.filter((mutation) => (mutation.retentionAnchoredAtServerTime ?? null) === null);
  await storeMutations(
    unanchored.map((mutation) => ({ ...mutation, retentionAnchoredAtServerTime: serverTime })),
  );
}
