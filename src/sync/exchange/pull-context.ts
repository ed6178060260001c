import { changeOperationSchema, syncedTableSchema } from '../../domain/commands/change-records';
import type { SyncState } from '../../domain/commands/sync-records';
import { currentCacheShapeVersion, type PullResponse, pullResponseSchema } from '../../domain/commands/wire';
import type { AuthSession, LocalCurrentStoreContext } from '../../domain/records/session';
import { readTextField } from '../../domain/unchecked-fields';
import { apiRequestTimeoutMs, errorBodyLimitBytes, readJsonResponseOrNull } from '../../platform/http';
import { SnapshotProtocolDowngradeError } from '../../store/snapshot-staging';
import type { SyncProgress } from '../queue/sync-progress';
import { SnapshotCacheShapeUnsupportedError } from './snapshot';

export const pullRefusedMessage = 'Не удалось получить обновления с сервера.';
export const invalidSyncCursorMessage = 'Сервер вернул некорректный курсор синхронизации.';

/** What a pull knows when it begins. */
export interface PullContext {
  session: AuthSession;
  syncState: SyncState;
  storeContext: LocalCurrentStoreContext | null;
  report: (phase: SyncProgress['phase'], position: PullPosition, applied?: AppliedChanges) => void;
  /** Changes of the server that only a later build knows. */
  unknownKinds: Set<string>;
}

export type PullPosition = Pick<SyncProgress, 'cursor' | 'pagesReceived' | 'changesReceived'>;
type AppliedChanges = Pick<SyncProgress, 'changesApplied' | 'changesTotal'>;

/** What a pull has brought. */
export interface PulledData {
  position: PullPosition;
  businessGeneration: string | null;
  databaseEpoch: string | null;
  /** Null when the server names no time. */
  serverTime: number | null;
  trustedServerTime: number | null;
}

/** What the pages so far have shown is not enough: the device needs a new snapshot. */
export const needsSnapshot = 'needs-snapshot';
export type PullOutcome = PulledData | typeof needsSnapshot;

export function readPullPage(json: unknown, { unknownKinds }: PullContext): PullResponse {
  if (json === null) throw new Error('Сервер вернул пустой успешный ответ синхронизации.');
  const page = pullResponseSchema.parse(withoutUnknownKinds(json, unknownKinds));
  if ((page.cacheShapeVersion ?? 0) < currentCacheShapeVersion) {
    throw new SnapshotCacheShapeUnsupportedError();
  }
  return page;
}

/** One of them would keep all others, and whatever is unsent, waiting until the app is updated. */
function withoutUnknownKinds(json: unknown, unknownKinds: Set<string>): unknown {
  const page: { changes?: unknown } = Object(json);
  if (!Array.isArray(page.changes)) return json;
  const changes = page.changes.filter((change) => {
    const [table, operation] = ['table', 'operation'].map((name) => readTextField(change, name));
    const isKnown =
      (table === null || syncedTableSchema.safeParse(table).success) &&
      (operation === null || changeOperationSchema.safeParse(operation).success);
    if (!isKnown) unknownKinds.add(`${operation} ${table}`);
    return isKnown;
  });
  return { ...page, changes };
}

/** `previous` is undefined before the first page. Returns the time of this one. */
export function checkServerTime(page: PullResponse, previous: number | null | undefined): number | null {
  const serverTime = page.serverTime ?? null;
  if (previous === undefined) return serverTime;
  if ((serverTime === null) !== (previous === null)) throw new SnapshotProtocolDowngradeError();
  if ((serverTime ?? 0) < (previous ?? 0)) {
    throw new Error('Server sync time moved backwards within one pull.');
  }
  return serverTime;
}

/** The pages of a snapshot's tables share one cursor; all others must come closer to the end. */
export function checkCursor(page: PullResponse, sentCursor: number, isPagedSnapshot: boolean): void {
  const standsStill = page.hasMore === true && page.latestCursor === sentCursor && !isPagedSnapshot;
  if (page.latestCursor < sentCursor || standsStill) throw new Error(invalidSyncCursorMessage);
}

export function checkSnapshotFields(page: PullResponse, mayContinue: boolean, mayCatchUp: boolean): void {
  if (page.snapshotContinuation && !(mayContinue && page.hasMore)) {
    throw new Error('Сервер вернул некорректное продолжение снимка.');
  }
  if (page.snapshotPhase && !(mayContinue && (mayCatchUp || page.snapshotPhase === 'tables'))) {
    throw new Error('Сервер вернул некорректную фазу снимка.');
  }
}

export function positionAfter(position: PullPosition, page: PullResponse): PullPosition {
  return {
    cursor: page.latestCursor,
    pagesReceived: position.pagesReceived + 1,
    changesReceived: position.changesReceived + page.changes.length,
  };
}

/** The server explains a conflict with the state of this device by a code. */
export async function readConflictCode(response: Response): Promise<string | null> {
  if (response.status !== 409) return null;
  return readTextField(
    await readJsonResponseOrNull(response, errorBodyLimitBytes, apiRequestTimeoutMs),
    'code',
  );
}
