import type { ChangeRecord } from '../../domain/commands/change-records';
import {
  type PullResponse,
  syncCursorAheadCode,
  syncDatabaseEpochChangedCode,
  syncGenerationChangedCode,
  syncScopeChangedCode,
} from '../../domain/commands/wire';
import type { AuthSession } from '../../domain/records/session';
import { discardBody, HttpResponseTooLargeError } from '../../platform/http';
import { withCrossTabLock } from '../../platform/locks';
import {
  applyChangeRecordsInBatches,
  businessDataTables,
  currentBuild,
  isReadableChange,
} from '../../store/change-writer';
import { posDatabase } from '../../store/database';
import { SnapshotProtocolDowngradeError } from '../../store/snapshot-staging';
import { isStoreScopeChanged } from '../../store/store-context';
import { writeTurnLockName } from '../queue/lock-names';
import { loadMutationsWithStatus } from '../queue/mutation-store';
import { assertSessionIdentity, hasGenerationBinding, updateSyncStateOf } from '../queue/sync-state';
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
import { resetForScopeChange } from './scope-reset';
import { withoutOlderCarts } from './sent-carts';
import { isSameServerBinding } from './server-history';
import { loadUnansweredEntryIds, settleArrivedMutations } from './settle-arrived';
import { laterServerTime } from './snapshot';

/** However much has come, whoever sells waits for the writing of so many rows only. */
const changesPerTurn = 200;

/** Applies what has changed since the stored cursor. */
export async function pullIncrements(pull: PullContext): Promise<PullOutcome> {
  const { session, syncState } = pull;
  const start: PullPosition = { cursor: syncState.lastCursor, pagesReceived: 0, changesReceived: 0 };
  let received: Received = { position: start, serverTime: undefined, usesGet: false, hasMore: true };
  const unansweredEntryIds = await loadUnansweredEntryIds();
  let ownRowsEnd = await cursorOfAcceptedCommands();
  let changes: ChangeRecord[] = [];
  pull.report('pulling', start);
  while (received.hasMore) {
    const page = await receivePage(pull, received);
    if (page === needsSnapshot) return needsSnapshot;
    received = page;
    changes.push(...page.changes);
    const { position, hasMore } = page;
    // The rows of one command follow each other: the next page has the rest of them.
    if (page.changes.some(({ recordId }) => unansweredEntryIds.has(recordId))) {
      ownRowsEnd = Math.max(ownRowsEnd, position.cursor + 1);
    }
    if (position.cursor >= ownRowsEnd || !hasMore) {
      await applyInTurns(session, changes, {
        changesPerTurn: ownRowsEnd > 0 ? changes.length : changesPerTurn,
        retentionAnchor: page.serverTime && laterServerTime(syncState.trustedServerTime, page.serverTime),
      });
      // Where the connection breaks before the end, the next pull goes on from here.
      if (hasMore) await updateSyncStateOf(session, { lastCursor: position.cursor });
      ownRowsEnd = 0;
      changes = [];
    }
    pull.report('pulling', position);
  }
  const { position, serverTime = null } = received;
  return {
    position,
    businessGeneration: syncState.businessGeneration ?? null,
    databaseEpoch: syncState.databaseEpoch ?? null,
    serverTime,
    trustedServerTime: laterServerTime(syncState.trustedServerTime, serverTime),
  };
}

/** How far a pull has come, and how the server wants to be asked on. */
interface Received {
  position: PullPosition;
  /** Undefined before the first page. */
  serverTime: number | null | undefined;
  usesGet: boolean;
  hasMore: boolean;
}

type ReceivedPage = Received & { serverTime: number | null; changes: readonly ChangeRecord[] };

async function receivePage(
  pull: PullContext,
  { position, serverTime, usesGet }: Received,
): Promise<ReceivedPage | typeof needsSnapshot> {
  const { session, storeContext } = pull;
  const question = askForChangesAfter(position.cursor);
  const request = { ...question, isFullRefresh: false, mayWait: false, usesGet };
  const answer = await fetchPullPage(request).catch(nullWhenTooLarge);
  // The same question would get the same answer for ever. A snapshot comes in pages of its own.
  if (answer === null) return needsSnapshot;
  if (!answer.response.ok) return followRefusal(session, answer.response);

  const page = readPullPage(answer.json, pull);
  const pageTime = checkServerTime(page, serverTime);
  if (await isOtherServerData(pull, page)) return needsSnapshot;
  checkCursor(page, position.cursor, false);
  checkSnapshotFields(page, false, false);
  if (isStoreScopeChanged(storeContext, page.changes)) {
    await resetForScopeChange(session, { isOtherData: false });
    return needsSnapshot;
  }
  if (pull.unknownKinds.size > 0) await updateSyncStateOf(session, { unreadRowsBuild: currentBuild });
  return {
    position: positionAfter(position, page),
    serverTime: pageTime,
    usesGet: answer.usesGet,
    hasMore: page.hasMore === true,
    changes: page.changes,
  };
}

function nullWhenTooLarge(error: unknown): null {
  if (error instanceof HttpResponseTooLargeError) return null;
  throw error;
}

async function followRefusal(session: AuthSession, response: Response): Promise<typeof needsSnapshot> {
  const code = await readConflictCode(response);
  switch (code) {
    case syncCursorAheadCode:
    case syncDatabaseEpochChangedCode:
      return needsSnapshot;
    case syncScopeChangedCode:
    case syncGenerationChangedCode:
      await resetForScopeChange(session, { isOtherData: code === syncGenerationChangedCode });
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
    await resetForScopeChange(session, { isOtherData: true });
  }
  return !isBound || !isSameServerBinding(syncState, page);
}

/** Where the rows of the accepted commands end that still show as pending. No old answer has told it. */
async function cursorOfAcceptedCommands(): Promise<number> {
  const accepted = await loadMutationsWithStatus(['acked_needs_pull']);
  return Math.max(0, ...accepted.map(({ answeredCursor = Number.POSITIVE_INFINITY }) => answeredCursor));
}

interface TurnRules {
  changesPerTurn: number;
  retentionAnchor: number | null;
}

/** In turn with whoever writes the books: he reads what waits and what is here one after the other. */
async function applyInTurns(
  session: AuthSession,
  changes: readonly ChangeRecord[],
  { changesPerTurn, retentionAnchor }: TurnRules,
): Promise<void> {
  const { authSession, syncMutations, localPendingChanges } = posDatabase;
  const tables = [...businessDataTables, authSession, syncMutations, localPendingChanges];
  let applied = 0;
  do {
    const portion = changes.slice(applied, applied + changesPerTurn);
    const readable = portion.filter(isReadableChange);
    await withCrossTabLock(writeTurnLockName, () =>
      posDatabase.transaction('rw', tables, async () => {
        await assertSessionIdentity(session);
        await applyChangeRecordsInBatches(await withoutOlderCarts(readable));
        await settleArrivedMutations(retentionAnchor);
      }),
    );
    if (readable.length < portion.length) await updateSyncStateOf(session, { unreadRowsBuild: currentBuild });
    applied += portion.length;
  } while (applied < changes.length);
}
