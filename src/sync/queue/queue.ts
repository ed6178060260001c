import type { Table } from 'dexie';
import type { CommandType } from '../../domain/commands/command-payloads';
import type { SyncMutation } from '../../domain/commands/sync-records';
import type { SyncCommand } from '../../domain/commands/wire';
import type { AuthSession } from '../../domain/records/session';
import { withCrossTabLock } from '../../platform/locks';
import { isRemoteSyncEnabled } from '../../platform/run-mode';
import { posDatabase } from '../../store/database';
import { isNeverSent } from '../../store/overlay';
import { localSessionFenceLockName } from './lock-names';
import { addWithPendingChanges, type ExtraPendingChange, storeWithoutPendingChanges } from './mutation-store';
import { supersedeRepeatedSaleVoids } from './mutation-superseding';
import { buildQueuedMutation, markSuperseded, supersededCode } from './mutations';
import type { SyncProgress } from './sync-progress';
import {
  isOwnedBy,
  isSameSessionIdentity,
  isSameSessionToken,
  loadAuthSession,
  loadLocalDataOwner,
  NotSignedInError,
  SessionChangedError,
} from './sync-state';

const replacedSaveMessages: Partial<Record<CommandType, string>> = {
  'warehouseMap.saveLevel': 'Этот промежуточный снимок карты заменён более новым и не будет отправлен.',
  'transferDraft.upsert': 'Эта запись списка переноса заменена более новой и не будет отправлена.',
};

export interface SyncEnqueueRequest<Result = void> {
  command: SyncCommand;
  basis?: object | undefined;
  /** Parts of the same change, which go out after the command. */
  followedBy?: readonly SyncCommand[];
  /** The session under which the mutator read its records. */
  expectedSession?: AuthSession;
  /** The tables that `applyLocal` writes. */
  tables?: readonly Table[];
  /** The mutator's own writes: they stand or fall with the command. */
  applyLocal?: () => Promise<Result>;
  /**
   * Changes that show at once although no command implies them, such as a customer's new debt. They go when the last part
   * has been settled.
   */
  additionalPendingChanges?: readonly ExtraPendingChange[];
}

export interface SyncRunOptions {
  forceFullRefresh?: boolean;
  resetRetryTimers?: boolean;
  onProgress?: (progress: SyncProgress) => void;
}

type SyncRun = (options?: SyncRunOptions) => Promise<void>;

let registeredRun: SyncRun | null = null;

/** The run uses the queue, so the queue cannot import the run: it registers itself when it loads. */
export function registerSyncRun(run: SyncRun): void {
  registeredRun = run;
}

/** Never fails: a run leaves its own outcome in the sync state. */
export async function startSyncRun(options?: SyncRunOptions): Promise<void> {
  await registeredRun?.(options).catch(() => undefined);
}

/**
 * The only way into the queue: the command, what it changes on the screens and the mutator's own writes are
 * stored together or not at all. Returns what `applyLocal` returned.
 */
export async function enqueueSyncCommand<Result = void>(
  request: SyncEnqueueRequest<Result>,
): Promise<Result | undefined> {
  const result = await withCrossTabLock(localSessionFenceLockName, () => storeCommand(request));
  // The command is safe by now: whoever sells does not wait for this. Every run repeats it.
  if (request.command.type === 'sale.void') void supersedeRepeatedSaleVoids().catch(() => undefined);
  void startSyncRun();
  return result;
}

function storeCommand<Result>(request: SyncEnqueueRequest<Result>): Promise<Result | undefined> {
  const { authSession, localDataOwners, syncMutations, localPendingChanges } = posDatabase;
  const tables = [
    authSession,
    localDataOwners,
    syncMutations,
    localPendingChanges,
    ...(request.tables ?? []),
  ];
  return posDatabase.transaction('rw', tables, async () => {
    const session = await loadSessionThatMayQueue(request.expectedSession);

    const { id: userId = null, businessId = null } = session?.user ?? {};
    const { command, basis } = request;
    const queued = { ...buildQueuedMutation(command, userId, businessId), basis };
    const result = await request.applyLocal?.();
    const mutation = await takeOverUnsentSave(queued);
    const following = (request.followedBy ?? []).map((command) => ({
      ...buildQueuedMutation(command, userId, businessId),
      basis,
    }));

    const mutations = [mutation, ...following];
    await Promise.all(
      mutations.map((part) =>
        addWithPendingChanges(part, part === mutations.at(-1) ? request.additionalPendingChanges : []),
      ),
    );
    return result;
  });
}

async function loadSessionThatMayQueue(expected: AuthSession | undefined): Promise<AuthSession | null> {
  const [session, owner] = await Promise.all([loadAuthSession(), loadLocalDataOwner()]);
  if (isRemoteSyncEnabled() && !session) throw new NotSignedInError();
  if (
    expected &&
    !(session && isSameSessionIdentity(session, expected) && isSameSessionToken(session, expected))
  ) {
    throw new SessionChangedError();
  }
  if (isRemoteSyncEnabled() && session?.user.businessId && !isOwnedBy(session, owner)) {
    throw new Error(
      'Локальные данные для этой учетной записи еще не готовы. Дождитесь завершения синхронизации.',
    );
  }
  return session;
}

/**
 * The map editor saves after every stroke, a transfer list after every line. A save that has not gone out yet makes way
 * for the next one, which takes over its basis: to the server both are one change.
 */
async function takeOverUnsentSave(queued: SyncMutation): Promise<SyncMutation> {
  const { command, userId, businessId = null } = queued;
  if (savedRecordId(command) === null) return queued;
  const previous = await posDatabase.syncMutations
    .orderBy('createdAt')
    .reverse()
    .filter(
      (mutation) =>
        mutation.status !== 'superseded' &&
        mutation.userId === userId &&
        (mutation.businessId ?? null) === businessId,
    )
    .first();
  if (!previous || !isUnsentSaveOfSame(previous, command)) return queued;

  await storeWithoutPendingChanges([
    markSuperseded(previous, Date.now(), supersededCode, replacedSaveMessages[command.type]),
  ]);
  const { baseUpdatedAt } = previous.command;
  const together = buildQueuedMutation({ ...command, baseUpdatedAt, payloadHash: null }, userId, businessId);
  return { ...together, basis: previous.basis };
}

/** Null for a command that no later one makes superfluous. */
function savedRecordId(command: SyncCommand): string | null {
  switch (command.type) {
    case 'warehouseMap.saveLevel':
      return command.payload.level.id;
    case 'transferDraft.upsert':
      return command.payload.draft.id;
    default:
      return null;
  }
}

function isUnsentSaveOfSame(previous: SyncMutation, command: SyncCommand): boolean {
  return (
    previous.command.type === command.type &&
    savedRecordId(previous.command) === savedRecordId(command) &&
    isNeverSent(previous) &&
    previous.nextRetryAt === null
  );
}
