import {
  type ChangeRecord,
  type PullResponse,
  syncCursorAheadCode,
  syncDatabaseEpochChangedCode,
  syncGenerationChangedCode,
  syncScopeChangedCode,
} from '../domain/commands/wire';
import type { AuthSession } from '../domain/records/session';
import { discardBody } from '../platform/http';
import { applyChangeRecordsInBatches, businessDataTables } from '../store/change-writer';
import { posDatabase } from '../store/database';
import { SnapshotProtocolDowngradeError } from '../store/snapshot-staging';
import { isStoreScopeChanged } from '../store/store-context';
import {
  checkCursor,
  checkServerTime,
  checkSnapshotFields,
  needsSnapshot,
  type PullContext,
  type PullOutcome,
  type PullPosition,
  positionAfter,
  pullRefusedMessage,
  readConflictCode,
  readPullPage,
} from './pull-context';
import { askForChangesAfter, fetchPullPage } from './pull-page';
import { resetForScopeChange, storeAccessChangedMessage } from './scope-reset';
import { isSameServerBinding } from './server-history';
import { laterServerTime } from './snapshot';
import { assertSessionIdentity, hasGenerationBinding } from './sync-state';

const generationChangedMessage =
  'Поколение серверных данных изменилось. Нужна безопасная полная синхронизация.';

/** Applies what has changed since the stored cursor, page by page. */
export async function pullIncrements(pull: PullContext): Promise<PullOutcome> {
  const { session, syncState, storeContext } = pull;
  let position: PullPosition = { cursor: syncState.lastCursor, pagesReceived: 0, changesReceived: 0 };
  let serverTime: number | null | undefined;
  let usesGet = false;
  let hasMore = true;
  pull.report('pulling', position);
  while (hasMore) {
    const question = askForChangesAfter(position.cursor);
    const answer = await fetchPullPage({ ...question, isFullRefresh: false, usesGet });
    usesGet = answer.usesGet;
    if (!answer.response.ok) return followRefusal(session, answer.response);

    const page = readPullPage(answer.json);
    serverTime = checkServerTime(page, serverTime);
    if (await isOtherServerData(pull, page)) return needsSnapshot;
    checkCursor(page, position.cursor, false);
    checkSnapshotFields(page, false, false);
    if (isStoreScopeChanged(storeContext, page.changes)) {
      await resetForScopeChange(session, storeAccessChangedMessage);
      return needsSnapshot;
    }
    await applyPage(session, page.changes);
    position = positionAfter(position, page);
    hasMore = page.hasMore === true;
    pull.report('pulling', position);
  }
  return {
    position,
    businessGeneration: syncState.businessGeneration ?? null,
    databaseEpoch: syncState.databaseEpoch ?? null,
    serverTime: serverTime ?? null,
    trustedServerTime: laterServerTime(syncState.trustedServerTime, serverTime),
  };
}

async function followRefusal(session: AuthSession, response: Response): Promise<typeof needsSnapshot> {
  switch (await readConflictCode(response)) {
    case syncCursorAheadCode:
    case syncDatabaseEpochChangedCode:
      return needsSnapshot;
    case syncScopeChangedCode:
    case syncGenerationChangedCode:
      await resetForScopeChange(session, storeAccessChangedMessage);
      return needsSnapshot;
    default:
      discardBody(response);
      throw new Error(pullRefusedMessage);
  }
}

/** The page belongs to data that the device does not hold; other data altogether go at once. */
async function isOtherServerData({ session, syncState }: PullContext, page: PullResponse): Promise<boolean> {
  const isBound = hasGenerationBinding(syncState);
  if (!page.businessGeneration) {
    if (isBound) throw new SnapshotProtocolDowngradeError();
    return false;
  }
  if (isBound && syncState.businessGeneration !== page.businessGeneration) {
    await resetForScopeChange(session, generationChangedMessage);
  }
  return !isBound || !isSameServerBinding(syncState, page);
}

async function applyPage(session: AuthSession, changes: readonly ChangeRecord[]): Promise<void> {
  if (changes.length === 0) return;
  await posDatabase.transaction('rw', [...businessDataTables, posDatabase.authSession], async () => {
    await assertSessionIdentity(session);
    await applyChangeRecordsInBatches(changes);
  });
}
