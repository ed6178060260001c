import type { ChangeRecord } from '../domain/commands/change-records';
import {
  formatStageRecordId,
  type SyncSnapshotStageRecord,
  type SyncSnapshotStageState,
  snapshotStageChunkSize,
  snapshotStageStateId,
} from '../domain/commands/sync-records';
import type { PullResponse } from '../domain/commands/wire';
import { generateUuid } from '../domain/records/ids';
import type { AuthSession } from '../domain/records/session';
import { posDatabase } from './database';

/** How many stage records the commit of a snapshot reads and applies at a time. */
export const stageRecordsPerCommitRead = 5;

export class SnapshotStagingConflictError extends Error {
  override name = 'SnapshotStagingConflictError';

  constructor(message = 'Снимок данных был заменен другой синхронизацией.') {
    super(message);
  }
}

export class SnapshotProtocolDowngradeError extends SnapshotStagingConflictError {
  override name = 'SnapshotProtocolDowngradeError';

  constructor() {
    super('Сервер сменил протокол во время загрузки снимка. Снимок будет загружен заново.');
  }
}

export type SnapshotOwner = Pick<SyncSnapshotStageState, 'userId' | 'businessId' | 'membershipId' | 'role'>;
export type AssertSessionIdentity = (session: AuthSession) => PromiseLike<void>;

export function snapshotOwnerOfSession({ user }: AuthSession): SnapshotOwner {
  const { id: userId, businessId, membershipId, role } = user;
  if (!businessId || !membershipId) {
    throw new SnapshotStagingConflictError('Для снимка нужна активная бизнес-сессия.');
  }
  return { userId, businessId, membershipId, role };
}

export function isStagedFor(state: SyncSnapshotStageState, owner: SnapshotOwner): boolean {
  return (
    state.userId === owner.userId &&
    state.businessId === owner.businessId &&
    state.membershipId === owner.membershipId &&
    state.role === owner.role
  );
}

/** Whether an interrupted run of this member has left a part of a snapshot that can go on. */
export async function isSnapshotStagedFor(session: AuthSession): Promise<boolean> {
  const { businessId, membershipId } = session.user;
  if (!businessId || !membershipId) return false;
  const stored = await posDatabase.syncSnapshotStageState.get(snapshotStageStateId);
  return stored !== undefined && isResumable(stored, snapshotOwnerOfSession(session));
}

/** What has arrived of a snapshot; undefined while none is being loaded. */
export async function readSnapshotStage(): Promise<SyncSnapshotStageState | undefined> {
  return posDatabase.syncSnapshotStageState.get(snapshotStageStateId);
}

/** Resumes what an interrupted run of the same member has staged, else starts afresh. */
export async function beginSnapshotStaging(
  session: AuthSession,
  assertSessionIdentity: AssertSessionIdentity,
): Promise<{ snapshotId: string; state: SyncSnapshotStageState }> {
  const owner = snapshotOwnerOfSession(session);
  const fresh = emptyStageState(generateUuid(), owner);
  return inStagingTransaction(session, assertSessionIdentity, async () => {
    const stored = await posDatabase.syncSnapshotStageState.get(snapshotStageStateId);
    if (stored && isResumable(stored, owner)) {
      return { snapshotId: stored.snapshotId, state: stored };
    }
    await posDatabase.syncSnapshotStageRecords.clear();
    await posDatabase.syncSnapshotStageState.put(fresh);
    return { snapshotId: fresh.snapshotId, state: fresh };
  });
}

export async function stageSnapshotPage(input: {
  snapshotId: string;
  session: AuthSession;
  expectedContinuation: string | null;
  response: PullResponse;
  assertSessionIdentity: AssertSessionIdentity;
}): Promise<SyncSnapshotStageState> {
  const { snapshotId, response } = input;
  return inStagingTransaction(input.session, input.assertSessionIdentity, async () => {
    const state = await posDatabase.syncSnapshotStageState.get(snapshotStageStateId);
    assertStagedSnapshotId(state, snapshotId);
    if (state.continuation !== input.expectedContinuation) {
      throw new SnapshotStagingConflictError('Страница снимка пришла не по порядку.');
    }
    const next = stageStateAfterPage(state, response);
    await posDatabase.syncSnapshotStageRecords.bulkAdd(
      splitPageIntoStageRecords(snapshotId, state.pageCount, response.changes),
    );
    await posDatabase.syncSnapshotStageState.put(next);
    return next;
  });
}

export function splitPageIntoStageRecords(
  snapshotId: string,
  pageIndex: number,
  changes: readonly ChangeRecord[],
): SyncSnapshotStageRecord[] {
  const chunkCount = Math.ceil(changes.length / snapshotStageChunkSize);
  return Array.from({ length: chunkCount }, (_, chunkIndex) => ({
    id: formatStageRecordId(snapshotId, pageIndex, chunkIndex),
    snapshotId,
    pageIndex,
    chunkIndex,
    changes: changes.slice(chunkIndex * snapshotStageChunkSize, (chunkIndex + 1) * snapshotStageChunkSize),
  }));
}

export function assertStagedSnapshotId(
  state: SyncSnapshotStageState | null | undefined,
  snapshotId: string,
): asserts state is SyncSnapshotStageState {
  if (state?.snapshotId !== snapshotId) throw new SnapshotStagingConflictError();
}

export async function discardStagedSnapshot(snapshotId: string): Promise<void> {
  const { syncSnapshotStageRecords, syncSnapshotStageState } = posDatabase;
  await posDatabase.transaction('rw', syncSnapshotStageRecords, syncSnapshotStageState, async () => {
    const state = await syncSnapshotStageState.get(snapshotStageStateId);
    if (state?.snapshotId === snapshotId) {
      await syncSnapshotStageRecords.where('snapshotId').equals(snapshotId).delete();
      await syncSnapshotStageState.delete(snapshotStageStateId);
    }
  });
}

export async function clearSnapshotStaging(): Promise<void> {
  const { syncSnapshotStageRecords, syncSnapshotStageState } = posDatabase;
  await posDatabase.transaction('rw', syncSnapshotStageRecords, syncSnapshotStageState, async () => {
    await syncSnapshotStageRecords.clear();
    await syncSnapshotStageState.clear();
  });
}

function inStagingTransaction<Result>(
  session: AuthSession,
  assertSessionIdentity: AssertSessionIdentity,
  work: () => Promise<Result>,
): PromiseLike<Result> {
  const { authSession, syncSnapshotStageRecords, syncSnapshotStageState } = posDatabase;
  return posDatabase.transaction(
    'rw',
    authSession,
    syncSnapshotStageRecords,
    syncSnapshotStageState,
    async () => {
      await assertSessionIdentity(session);
      return work();
    },
  );
}

function isResumable(state: SyncSnapshotStageState, owner: SnapshotOwner): boolean {
  return isStagedFor(state, owner) && state.pageCount > 0 && state.mode !== 'pending';
}

function emptyStageState(snapshotId: string, owner: SnapshotOwner): SyncSnapshotStageState {
  return {
    id: snapshotStageStateId,
    snapshotId,
    ...owner,
    mode: 'pending',
    continuation: null,
    latestCursor: 0,
    pageCount: 0,
    changeCount: 0,
    businessGeneration: null,
    databaseEpoch: null,
    legacyTimelineClosed: null,
    serverTime: null,
    cacheShapeVersion: null,
    updatedAt: Date.now(),
  };
}

function stageStateAfterPage(state: SyncSnapshotStageState, page: PullResponse): SyncSnapshotStageState {
  assertPageIsComplete(page);
  if (state.pageCount > 0) {
    assertPageContinuesSnapshot(state, page);
  }
  const mode = modeAfterPage(state, page);
  if (mode === 'legacy' && page.latestCursor < state.latestCursor) {
    throw new SnapshotStagingConflictError('Курсор устаревшего снимка пошел назад.');
  }
  return {
    ...state,
    ...bindingOf(state.pageCount === 0 ? page : state),
    mode,
    continuation: page.snapshotContinuation ?? null,
    latestCursor: page.latestCursor,
    pageCount: state.pageCount + 1,
    changeCount: state.changeCount + page.changes.length,
    serverTime: page.serverTime ?? null,
    updatedAt: Date.now(),
  };
}

/** What the first page fixes for the whole snapshot. */
function bindingOf(source: PullResponse | SyncSnapshotStageState) {
  return {
    businessGeneration: source.businessGeneration ?? null,
    databaseEpoch: source.databaseEpoch ?? null,
    legacyTimelineClosed: source.legacyTimelineClosed ?? null,
    cacheShapeVersion: source.cacheShapeVersion ?? null,
  };
}

function assertPageIsComplete(page: PullResponse): void {
  const hasMore = page.hasMore === true;
  const isContinued = Boolean(page.snapshotContinuation);
  const isBound = Boolean(page.businessGeneration && page.databaseEpoch);
  if ((page.snapshotPhase || isContinued) && !isBound) throw new SnapshotProtocolDowngradeError();
  if (isContinued && !hasMore) {
    throw new SnapshotStagingConflictError('Сервер вернул некорректное продолжение снимка.');
  }
  if (page.snapshotPhase && hasMore !== isContinued) {
    throw new SnapshotStagingConflictError('Сервер оборвал защищенное продолжение снимка.');
  }
}

function assertPageContinuesSnapshot(state: SyncSnapshotStageState, page: PullResponse): void {
  const expected = bindingOf(state);
  const actual = bindingOf(page);
  const isSameSource =
    actual.businessGeneration === expected.businessGeneration &&
    actual.databaseEpoch === expected.databaseEpoch &&
    actual.legacyTimelineClosed === expected.legacyTimelineClosed &&
    actual.cacheShapeVersion === expected.cacheShapeVersion;
  if (!isSameSource || !isServerTimeInOrder(state.serverTime ?? null, page.serverTime ?? null)) {
    throw new SnapshotProtocolDowngradeError();
  }
}

function isServerTimeInOrder(previous: number | null, next: number | null): boolean {
  return previous === null || next === null ? previous === next : next >= previous;
}

function modeAfterPage(state: SyncSnapshotStageState, page: PullResponse): SyncSnapshotStageState['mode'] {
  const { snapshotPhase: phase, snapshotContinuation: continuation, latestCursor } = page;
  switch (state.mode) {
    case 'pending':
      if (phase === 'catch-up') {
        throw new SnapshotStagingConflictError('Сервер начал снимок с некорректной фазы.');
      }
      if (phase || continuation) return 'paged-snapshot';
      return page.hasMore ? 'legacy' : 'pending';
    case 'paged-snapshot':
      if (!phase) throw new SnapshotProtocolDowngradeError();
      if (phase === 'catch-up') {
        if (latestCursor <= state.latestCursor) {
          throw new SnapshotStagingConflictError('Продолжение снимка не продвинуло курсор.');
        }
        return 'catch-up';
      }
      if (latestCursor !== state.latestCursor) {
        throw new SnapshotStagingConflictError('Курсор снимка изменился между страницами.');
      }
      return 'paged-snapshot';
    case 'catch-up':
      if (phase !== 'catch-up' || latestCursor <= state.latestCursor) {
        throw new SnapshotStagingConflictError('Некорректная страница завершения снимка.');
      }
      return 'catch-up';
    case 'legacy':
      if (phase || continuation) {
        throw new SnapshotStagingConflictError('Сервер сменил протокол посреди снимка.');
      }
      return 'legacy';
  }
}
