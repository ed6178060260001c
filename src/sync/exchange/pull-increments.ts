import {
  type ChangeRecord,
  type PullResponse,
  syncCursorAheadCode,
  syncDatabaseEpochChangedCode,
  syncGenerationChangedCode,
  syncScopeChangedCode,
} from '../../domain/commands/wire';
import type { AuthSession } from '../../domain/records/session';
import { discardBody } from '../../platform/http';
import { withCrossTabLock } from '../../platform/locks';
import { applyChangeRecordsInBatches, businessDataTables } from '../../store/change-writer';
import { posDatabase } from '../../store/database';
import { SnapshotProtocolDowngradeError } from '../../store/snapshot-staging';
import { isStoreScopeChanged } from '../../store/store-context';
import { writeTurnLockName } from '../queue/lock-names';
import { confirmAckedMutations } from '../queue/mutation-upkeep';
import { assertSessionIdentity, hasGenerationBinding } from '../queue/sync-state';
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

const generationChangedMessage =
  'Поколение серверных данных изменилось. Нужна безопасная полная синхронизация.';

/** Applies what has changed since the stored cursor, page by page. */
export async function pullIncrements(pull: PullContext): Promise<PullOutcome> {
  const { session, syncState, storeContext } = pull;
  let position: PullPosition = { cursor: syncState.lastCursor, pagesReceived: 0, changesReceived: 0 };
  let serverTime: number | null | undefined;
  let usesGet = false;
  let hasMore = true;
  const changes: ChangeRecord[] = [];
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
      await resetForScopeChange(session, storeAccessChangedMessage, { isOtherData: false });
      return needsSnapshot;
    }
    changes.push(...page.changes);
    position = positionAfter(position, page);
    hasMore = page.hasMore === true;
    pull.report('pulling', position);
  }
  const trustedServerTime = laterServerTime(syncState.trustedServerTime, serverTime);
  // In turn with whoever writes the books: he reads what waits and what is here one after the other.
  await withCrossTabLock(writeTurnLockName, () =>
    applyChanges(session, changes, serverTime == null ? null : trustedServerTime),
  );
  return {
    position,
    businessGeneration: syncState.businessGeneration ?? null,
    databaseEpoch: syncState.databaseEpoch ?? null,
    serverTime: serverTime ?? null,
    trustedServerTime,
  };
}

async function followRefusal(session: AuthSession, response: Response): Promise<typeof needsSnapshot> {
  const code = await readConflictCode(response);
  switch (code) {
    case syncCursorAheadCode:
    case syncDatabaseEpochChangedCode:
      return needsSnapshot;
    case syncScopeChangedCode:
    case syncGenerationChangedCode:
      await resetForScopeChange(session, storeAccessChangedMessage, {
        isOtherData: code === syncGenerationChangedCode,
      });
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
    await resetForScopeChange(session, generationChangedMessage, { isOtherData: true });
  }
  return !isBound || !isSameServerBinding(syncState, page);
}

/** The server's records take the place of the pending ones at once: seen together, they would count twice. */
async function applyChanges(
  session: AuthSession,
  changes: readonly ChangeRecord[],
  retentionAnchor: number | null,
): Promise<void> {
  const { authSession, syncMutations, localPendingChanges } = posDatabase;
  const tables = [...businessDataTables, authSession, syncMutations, localPendingChanges];
  await posDatabase.transaction('rw', tables, async () => {
    await assertSessionIdentity(session);
    await applyChangeRecordsInBatches(changes);
    await confirmAckedMutations(retentionAnchor);
  });
}
