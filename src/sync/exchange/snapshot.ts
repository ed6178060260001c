import { currentCacheShapeVersion } from '../../domain/commands/wire';
import type { SaleDraft } from '../../domain/records/sale-drafts';
import { type AuthSession, localDataOwnerSchema } from '../../domain/records/session';
import {
  type SyncSnapshotStageState,
  type SyncState,
  snapshotStageStateId,
  syncSnapshotStageRecordSchema,
  syncStateSchema,
  type VisibilityIdentity,
} from '../../domain/records/sync';
import { applyChangeRecordsInBatches } from '../../store/change-writer';
import { posDatabase } from '../../store/database';
import {
  assertStagedSnapshotId,
  discardStagedSnapshot,
  isStagedFor,
  snapshotOwnerOfSession,
  stageRecordsPerCommitRead,
} from '../../store/snapshot-staging';
import { deleteCurrentStoreContext, resolveVisibilityIdentity } from '../../store/store-context';
import { isMutationOfSession } from '../queue/mutation-accounts';
import { loadAllMutationsOrdered } from '../queue/mutation-store';
import { assertSessionIdentity, clearBusinessTables, readSyncState } from '../queue/sync-state';
import { loadOpenSaleDrafts, localBusinessDataTables, ownsOpenDrafts } from '../server/local-business-data';
import { compareServerHistory, type HistoryChange } from './server-history';
import { replayAfterDatabaseRestore, stopAfterDataReplaced, stopAfterScopeLoss } from './snapshot-mutations';
import { hasLostVisibility } from './visibility-losses';

/** The server does not yet fill all tables that this build reads. */
export class SnapshotCacheShapeUnsupportedError extends Error {
  override readonly name = 'SnapshotCacheShapeUnsupportedError';

  constructor() {
    super('Сервер ещё обновляется. Полная синхронизация будет повторена без изменения локальных данных.');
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

/** Makes a downloaded snapshot the data of this device: all of it, or nothing changes. */
export async function applyStagedSnapshot(
  snapshotId: string,
  session: AuthSession,
  deviceId: string,
  onProgress?: SnapshotProgress,
): Promise<StagedSnapshotResult> {
  const now = Date.now();
  const { authSession, syncState, syncMutations, localPendingChanges } = posDatabase;
  const tables = [...localBusinessDataTables, authSession, syncState, syncMutations, localPendingChanges];
  return posDatabase.transaction('rw', tables, async () => {
    await assertSessionIdentity(session);
    const stage = await readCompleteStage(snapshotId, session);
    const openDrafts = (await ownsOpenDrafts(session)) ? await loadOpenSaleDrafts() : [];
    await clearBusinessTables();
    await applyStageRecords(stage, onProgress);
    await recordDataOwner(session, stage.latestCursor, now);

    const known = await readSyncState();
    const history = compareServerHistory(known, stage);
    const before = known?.visibilityIdentity ?? null;
    const visibilityIdentity = await resolveIdentity(session, deviceId, before);
    const event = await classifyEvent(session, before, stage, history);
    await settleMutations(event, session, history, now);
    if (event === 'data-replaced' || event === 'scope-lost') {
      await deleteCurrentStoreContext(session, deviceId);
    }
    if (event !== 'data-replaced') await putBackNewerDrafts(openDrafts);
    const state = syncStateAfter(stage, { known, deviceId, visibilityIdentity, now });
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

/** Reads a few records at a time: a whole snapshot may not fit into a cheap phone's memory. */
async function applyStageRecords(
  { snapshotId, changeCount }: SyncSnapshotStageState,
  onProgress: SnapshotProgress | undefined,
): Promise<void> {
  let changesApplied = 0;
  let records = await readStageRecordsAfter('');
  onProgress?.(0, changeCount);
  while (records.length > 0) {
    if (records.some((record) => record.snapshotId !== snapshotId)) {
      throw new Error('Хранилище снимка содержит данные другой синхронизации.');
    }
    const changes = records.flatMap((record) => record.changes);
    await applyChangeRecordsInBatches(changes);
    changesApplied += changes.length;
    onProgress?.(changesApplied, changeCount);
    records = await readStageRecordsAfter(records.at(-1)?.id ?? '');
  }
  if (changesApplied !== changeCount) throw new Error('Снимок сохранен не полностью.');
}

async function readStageRecordsAfter(id: string) {
  const rows = await posDatabase.syncSnapshotStageRecords
    .where('id')
    .above(id)
    .limit(stageRecordsPerCommitRead)
    .toArray();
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

/** What has happened to the business's data since the device last knew them. */
type SnapshotEvent = 'data-replaced' | 'scope-lost' | 'database-restored' | 'nothing';

async function classifyEvent(
  session: AuthSession,
  before: VisibilityIdentity | null,
  stage: SyncSnapshotStageState,
  history: HistoryChange,
): Promise<SnapshotEvent> {
  if (history.isGenerationChanged || history.isTimelineClosed) return 'data-replaced';
  // As for a device on which the owner has picked no store: his own switching between stores is no loss.
  const after = await resolveIdentity(session, 'none', before);
  if (before && after && hasLostVisibility(before, after)) return 'scope-lost';
  if (!history.isEpochChanged) return stage.scopeResetRequired ? 'scope-lost' : 'nothing';
  return before && after ? 'database-restored' : 'scope-lost';
}

async function settleMutations(
  event: SnapshotEvent,
  session: AuthSession,
  history: HistoryChange,
  now: number,
): Promise<void> {
  if (event === 'nothing') return;
  const mutations = (await loadAllMutationsOrdered()).filter((row) => isMutationOfSession(row, session));
  if (event === 'data-replaced') await stopAfterDataReplaced(mutations, history, now);
  else if (event === 'scope-lost') await stopAfterScopeLoss(mutations, history, now);
  else await replayAfterDatabaseRestore(mutations, now);
}

/** The server holds a cart as it was last sent, or as a sale by now. */
async function putBackNewerDrafts(openDrafts: readonly SaleDraft[]): Promise<void> {
  for (const draft of openDrafts) {
    const stored = await posDatabase.saleDrafts.get(draft.id);
    const isOlder = stored?.status === 'draft' && stored.updatedAt < draft.updatedAt;
    if (!stored || isOlder) await posDatabase.saleDrafts.put(draft);
  }
}

interface SyncStateSources {
  known: SyncState | null;
  deviceId: string;
  visibilityIdentity: VisibilityIdentity | null;
  now: number;
}

function syncStateAfter(
  stage: SyncSnapshotStageState,
  { known, deviceId, visibilityIdentity, now }: SyncStateSources,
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
