import {
  type SyncSnapshotStageState,
  type SyncState,
  snapshotStageStateId,
  syncSnapshotStageRecordSchema,
  syncStateSchema,
  type VisibilityIdentity,
} from '../../domain/commands/sync-records';
import { currentCacheShapeVersion } from '../../domain/commands/wire';
import { sumSafeIntegers } from '../../domain/format/integers';
import type { SaleDraft } from '../../domain/records/sale-drafts';
import { type AuthSession, localDataOwnerSchema } from '../../domain/records/session';
import { TranslatedError } from '../../domain/text/validation-texts';
import { applyChangeRecordsInBatches, businessDataTables, currentBuild } from '../../store/change-writer';
import { posDatabase } from '../../store/database';
import {
  assertStagedSnapshotId,
  discardStagedSnapshot,
  isStagedFor,
  SnapshotStagingConflictError,
  snapshotOwnerOfSession,
  stageRecordsPerCommitRead,
} from '../../store/snapshot-staging';
import { deleteCurrentStoreContext, resolveVisibilityIdentity } from '../../store/store-context';
import { isInHandsOf } from '../queue/mutation-accounts';
import { loadAllMutationsOrdered } from '../queue/mutation-store';
import { assertSessionIdentity, readSyncState } from '../queue/sync-state';
import { loadOpenSaleDrafts, localBusinessDataTables, ownsOpenDrafts } from '../server/local-business-data';
import { inReachableStore, isOlderCart } from './sent-carts';
import { compareServerHistory, type HistoryChange } from './server-history';
import { settleArrivedMutations } from './settle-arrived';
import { replayAfterDatabaseRestore, stopAfterDataReplaced } from './snapshot-mutations';
import { noOverlap, type SnapshotOverlap } from './snapshot-overlap';

const serverOutdatedTexts = {
  ru: 'Сервер ещё обновляется. Полная синхронизация будет повторена без изменения локальных данных.',
  'uz-Latn':
    'Server hali yangilanyapti. Toʻliq sinxronlash keyinroq takrorlanadi, telefondagi maʻlumotlar oʻzgarmaydi.',
};

/** The server does not yet fill all tables that this build reads. */
export class SnapshotCacheShapeUnsupportedError extends TranslatedError {
  override readonly name = 'SnapshotCacheShapeUnsupportedError';

  constructor() {
    super((locale) => serverOutdatedTexts[locale]);
  }
}

export interface StagedSnapshotResult {
  latestCursor: number;
  changeCount: number;
  pageCount: number;
  businessGeneration: string | null;
  databaseEpoch: string | null;
  serverTime: number | null;
  trustedServerTime: number | null;
}

export type SnapshotProgress = (changesApplied: number, changesTotal: number) => void;

/**
 * Makes a downloaded snapshot the data of this device: all of it, or nothing changes. The commands that it shows are
 * settled with it.
 */
export async function applyStagedSnapshot(
  snapshotId: string,
  session: AuthSession,
  deviceId: string,
  onProgress?: SnapshotProgress,
  overlap = noOverlap,
): Promise<StagedSnapshotResult> {
  const now = Date.now();
  const { authSession, syncState, syncMutations, localPendingChanges } = posDatabase;
  const tables = [...localBusinessDataTables, authSession, syncState, syncMutations, localPendingChanges];
  return posDatabase.transaction('rw', tables, async () => {
    await assertSessionIdentity(session);
    const stage = await readCompleteStage(snapshotId, session);
    const openDrafts = (await ownsOpenDrafts(session)) ? await loadOpenSaleDrafts() : [];
    await clearAllBut(overlap);
    await applyStageRecords(stage, overlap, onProgress);
    await recordDataOwner(session, stage.latestCursor, now);

    const known = await readSyncState();
    const history = compareServerHistory(known, stage);
    const before = known?.visibilityIdentity ?? null;
    const visibilityIdentity = await resolveIdentity(session, deviceId, before);
    const state = syncStateAfter(stage, {
      known,
      deviceId,
      visibilityIdentity,
      unreadRowsBuild: overlap.unreadRows ? currentBuild : null,
      now,
    });
    await settleMutations(session, history, now);
    await settleArrivedMutations(stage.serverTime == null ? null : (state.trustedServerTime ?? null));
    if (isDataReplaced(history)) await deleteCurrentStoreContext(session, deviceId);
    else await putBackOpenDrafts(openDrafts, visibilityIdentity);
    await syncState.put(state);
    await discardStagedSnapshot(snapshotId);
    return resultOf(stage, state);
  });
}

async function readCompleteStage(snapshotId: string, session: AuthSession): Promise<SyncSnapshotStageState> {
  const stage = await posDatabase.syncSnapshotStageState.get(snapshotStageStateId);
  assertStagedSnapshotId(stage, snapshotId);
  if ((stage.cacheShapeVersion ?? 0) < currentCacheShapeVersion) {
    throw new SnapshotCacheShapeUnsupportedError();
  }
  const isOwn = isStagedFor(stage, snapshotOwnerOfSession(session));
  if (!isOwn || stage.pageCount === 0 || stage.continuation !== null) {
    throw new Error('Снимок не завершен или принадлежит другой сессии.');
  }
  return stage;
}

async function clearAllBut({ rows, unreadRows }: SnapshotOverlap): Promise<void> {
  for (const table of businessDataTables) {
    const kept = rows.get(table.name);
    const unread = unreadRows?.get(table.name);
    if (!kept?.size && !unread) {
      await table.clear();
      continue;
    }
    const ids = (await table.toCollection().primaryKeys()) as string[];
    const others = ids.filter((id) => !kept?.has(id));
    if (kept && ids.length - others.length < kept.size) throw new SnapshotStagingConflictError();
    await table.bulkDelete(others.filter((id) => !unread?.has(id)));
  }
}

/** Reads a few records at a time: a whole snapshot may not fit into a cheap phone's memory. */
async function applyStageRecords(
  { snapshotId, changeCount }: SyncSnapshotStageState,
  overlap: SnapshotOverlap,
  onProgress: SnapshotProgress | undefined,
): Promise<void> {
  onProgress?.(0, changeCount);
  let changesApplied = sumSafeIntegers([...overlap.stageRecords.values()], 'Snapshot changes');
  const ids = await posDatabase.syncSnapshotStageRecords.toCollection().primaryKeys();
  const toWrite = ids.filter((id) => !overlap.stageRecords.has(id));
  for (let start = 0; start < toWrite.length; start += stageRecordsPerCommitRead) {
    const records = await readStageRecords(toWrite.slice(start, start + stageRecordsPerCommitRead));
    if (records.some((record) => record.snapshotId !== snapshotId)) {
      throw new Error('Хранилище снимка содержит данные другой синхронизации.');
    }
    const changes = records.flatMap((record) => record.changes);
    await applyChangeRecordsInBatches(
      changes.filter(
        ({ table, recordId }) =>
          !overlap.rows.get(table)?.has(recordId) && !overlap.unreadRows?.get(table)?.has(recordId),
      ),
    );
    changesApplied += changes.length;
    onProgress?.(changesApplied, changeCount);
  }
  if (changesApplied !== changeCount) throw new Error('Снимок сохранен не полностью.');
}

async function readStageRecords(ids: readonly string[]) {
  const rows = await posDatabase.syncSnapshotStageRecords.bulkGet([...ids]);
  return rows.map((row) => syncSnapshotStageRecordSchema.parse(row));
}

async function recordDataOwner(
  { user }: AuthSession,
  snapshotCursor: number,
  updatedAt: number,
): Promise<void> {
  const { id: userId, businessId = null } = user;
  await posDatabase.localDataOwners.put(
    localDataOwnerSchema.parse({ id: 'owner', userId, businessId, snapshotCursor, updatedAt }),
  );
}

/** An owner keeps the store in which he worked before. */
function resolveIdentity(
  session: AuthSession,
  deviceId: string,
  before: VisibilityIdentity | null,
): Promise<VisibilityIdentity | null> {
  return before?.role === 'owner'
    ? resolveVisibilityIdentity(session, deviceId, before.selectedStoreId, before.selectedStoreSource)
    : resolveVisibilityIdentity(session, deviceId);
}

/** A change of what the member may see stops no command: the server takes it or refuses it. */
async function settleMutations(session: AuthSession, history: HistoryChange, now: number): Promise<void> {
  if (!isDataReplaced(history) && !history.isEpochChanged) return;
  const mutations = (await loadAllMutationsOrdered()).filter((row) => isInHandsOf(row, session));
  if (isDataReplaced(history)) await stopAfterDataReplaced(mutations, history, now);
  else await replayAfterDatabaseRestore(mutations, session.user.id, now);
}

function isDataReplaced({ isGenerationChanged, isTimelineClosed }: HistoryChange): boolean {
  return isGenerationChanged || isTimelineClosed;
}

async function putBackOpenDrafts(
  openDrafts: readonly SaleDraft[],
  identity: VisibilityIdentity | null,
): Promise<void> {
  for (const draft of openDrafts) {
    const stored = await posDatabase.saleDrafts.get(draft.id);
    if (!stored || isOlderCart(stored, draft))
      await posDatabase.saleDrafts.put(inReachableStore(draft, identity));
  }
}

interface SyncStateSources {
  known: SyncState | null;
  deviceId: string;
  visibilityIdentity: VisibilityIdentity | null;
  unreadRowsBuild: string | null;
  now: number;
}

function syncStateAfter(
  stage: SyncSnapshotStageState,
  { known, deviceId, visibilityIdentity, unreadRowsBuild, now }: SyncStateSources,
): SyncState {
  return syncStateSchema.parse({
    deviceId,
    ...known,
    id: 'sync',
    lastCursor: stage.latestCursor,
    lastSyncAt: now,
    status: 'idle',
    errorMessage: null,
    businessGeneration: stage.businessGeneration ?? null,
    databaseEpoch: stage.databaseEpoch ?? null,
    visibilityIdentity,
    trustedServerTime: laterServerTime(known?.trustedServerTime, stage.serverTime),
    cacheShapeVersion: stage.cacheShapeVersion ?? 0,
    unreadRowsBuild,
  });
}

/** Null when neither is known. */
export function laterServerTime(
  left: number | null | undefined,
  right: number | null | undefined,
): number | null {
  return Math.max(left ?? 0, right ?? 0) || null;
}

function resultOf(stage: SyncSnapshotStageState, { trustedServerTime }: SyncState): StagedSnapshotResult {
  return {
    latestCursor: stage.latestCursor,
    changeCount: stage.changeCount,
    pageCount: stage.pageCount,
    businessGeneration: stage.businessGeneration ?? null,
    databaseEpoch: stage.databaseEpoch ?? null,
    serverTime: stage.serverTime ?? null,
    trustedServerTime: trustedServerTime ?? null,
  };
}
