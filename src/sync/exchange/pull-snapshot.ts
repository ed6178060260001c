import type { SyncSnapshotStageState } from '../../domain/commands/sync-records';
import { type PullResponse, syncSnapshotInvalidCode } from '../../domain/commands/wire';
import { isSchemaValidationError } from '../../domain/text/schema-issues';
import { discardBody, HttpResponseTooLargeError } from '../../platform/http';
import { withCrossTabLock } from '../../platform/locks';
import {
  beginSnapshotStaging,
  discardStagedSnapshot,
  SnapshotProtocolDowngradeError,
  stageSnapshotPage,
} from '../../store/snapshot-staging';
import { writeTurnLockName } from '../queue/lock-names';
import { assertSessionIdentity } from '../queue/sync-state';
import {
  checkCursor,
  checkServerTime,
  checkSnapshotFields,
  needsSnapshot,
  type PullContext,
  type PullOutcome,
  type PullPosition,
  pullRefusedMessage,
  readConflictCode,
  readPullPage,
} from './pull-context';
import {
  askForChangesAfter,
  askForSnapshot,
  fetchPullPage,
  type PullPageResult,
  type PullQuestion,
  RetryableSnapshotPullError,
} from './pull-page';
import { isSameServerBinding } from './server-history';
import { applyStagedSnapshot } from './snapshot';
import { findSnapshotOverlap, type SnapshotOverlap } from './snapshot-overlap';
import { findUnreadRows } from './unread-rows';

const snapshotProtocolVersion = 3;
const olderSnapshotProtocolVersion = 2;

/** Loads everything anew. Nothing changes on the device before the whole of it has arrived. */
export async function pullSnapshot(pull: PullContext, mayRestart: boolean): Promise<PullOutcome> {
  const { session, syncState } = pull;
  const { snapshotId, state } = await beginSnapshot(pull);
  try {
    const stage = await downloadSnapshot(pull, state, mayRestart);
    if (stage === needsSnapshot) {
      await discardStagedSnapshot(snapshotId);
      return needsSnapshot;
    }
    const position = positionOf(stage);
    pull.report('applying', position);
    const apply = (overlap: SnapshotOverlap) =>
      withCrossTabLock(writeTurnLockName, () =>
        applyStagedSnapshot(
          snapshotId,
          session,
          syncState.deviceId,
          (changesApplied, changesTotal) =>
            pull.report('applying', position, { changesApplied, changesTotal }),
          overlap,
        ),
      );
    const overlap = await findSnapshotOverlap(stage);
    const applied = await apply(overlap).catch(async (error) => {
      if (!isSchemaValidationError(error)) throw error;
      return apply({ ...overlap, unreadRows: await findUnreadRows(stage) });
    });
    return { ...applied, position };
  } catch (error) {
    if (!(error instanceof RetryableSnapshotPullError)) {
      await discardStagedSnapshot(snapshotId).catch(() => undefined);
    }
    throw error;
  }
}

/**
 * What an interrupted download has left goes on, and gets the newest changes at its end. One that was whole would take
 * back what has come since.
 */
async function beginSnapshot({ session, syncState }: PullContext) {
  const begun = await beginSnapshotStaging(session, assertSessionIdentity);
  const { pageCount, continuation, latestCursor } = begun.state;
  const isWhole = pageCount > 0 && continuation === null;
  if (!isWhole || latestCursor > syncState.lastCursor) return begun;
  await discardStagedSnapshot(begun.snapshotId);
  return beginSnapshotStaging(session, assertSessionIdentity);
}

/** How the server wants to be asked; old ones do not know every form. */
interface ServerManner {
  snapshotProtocol: number;
  knowsSnapshots: boolean;
  usesGet: boolean;
}

async function downloadSnapshot(
  pull: PullContext,
  begun: SyncSnapshotStageState,
  mayRestart: boolean,
): Promise<SyncSnapshotStageState | typeof needsSnapshot> {
  let stage = begun;
  let manner: ServerManner = {
    snapshotProtocol: snapshotProtocolVersion,
    knowsSnapshots: true,
    usesGet: false,
  };
  let serverTime: number | null | undefined;
  let hasMore = stage.pageCount === 0 || stage.continuation !== null;
  pull.report('pulling', positionOf(stage));
  while (hasMore) {
    const answer = await askForNextPage(stage, manner, pull.syncState.lastCursor === 0);
    if ('manner' in answer) {
      manner = answer.manner;
      continue;
    }
    manner = { ...manner, usesGet: answer.usesGet };
    if (!answer.response.ok) {
      if (mayRestart && (await isSnapshotLost(stage, answer.response))) return needsSnapshot;
      discardBody(answer.response);
      throw new Error(pullRefusedMessage);
    }
    const page = readPullPage(answer.json, pull);
    serverTime = checkServerTime(page, serverTime);
    checkSnapshotPage(stage, page);
    stage = await stageSnapshotPage({
      snapshotId: stage.snapshotId,
      session: pull.session,
      expectedContinuation: stage.continuation,
      response: page,
      assertSessionIdentity,
    });
    hasMore = page.hasMore === true;
    pull.report('pulling', positionOf(stage));
  }
  return stage;
}

/** Returns another manner where the server does not understand the first question for a snapshot. */
async function askForNextPage(
  stage: SyncSnapshotStageState,
  manner: ServerManner,
  mayWait: boolean,
): Promise<PullPageResult | { manner: ServerManner }> {
  const request = { ...nextQuestion(stage, manner), isFullRefresh: true, mayWait, usesGet: manner.usesGet };
  if (stage.pageCount > 0 || !manner.knowsSnapshots) return fetchPullPage(request);
  try {
    const answer = await fetchPullPage(request);
    const isProtocolUnknown =
      answer.response.status === 400 && manner.snapshotProtocol === snapshotProtocolVersion;
    if (!isProtocolUnknown) return answer;
    discardBody(answer.response);
    return {
      manner: { ...manner, snapshotProtocol: olderSnapshotProtocolVersion, usesGet: answer.usesGet },
    };
  } catch (error) {
    // It put everything into one answer. By cursor it cuts the same data into pages.
    if (error instanceof HttpResponseTooLargeError) return { manner: { ...manner, knowsSnapshots: false } };
    throw error;
  }
}

function nextQuestion(stage: SyncSnapshotStageState, manner: ServerManner): PullQuestion {
  const isPaged = stage.continuation !== null || (stage.pageCount === 0 && manner.knowsSnapshots);
  return isPaged
    ? askForSnapshot(manner.snapshotProtocol, stage.continuation)
    : askForChangesAfter(sentCursorOf(stage));
}

function sentCursorOf({ mode, latestCursor }: SyncSnapshotStageState): number {
  return mode === 'legacy' ? latestCursor : 0;
}

/** The server no longer knows what it has sent so far. */
async function isSnapshotLost(
  { continuation }: SyncSnapshotStageState,
  response: Response,
): Promise<boolean> {
  if (continuation !== null && (response.status === 400 || response.status === 404)) return true;
  return (await readConflictCode(response)) === syncSnapshotInvalidCode;
}

function checkSnapshotPage(stage: SyncSnapshotStageState, page: PullResponse): void {
  if (stage.pageCount > 0 && !isSameServerBinding(stage, page)) throw new SnapshotProtocolDowngradeError();
  const isContinuation = stage.continuation !== null;
  const isPaged = isContinuation || Boolean(page.snapshotContinuation || page.snapshotPhase);
  checkCursor(page, sentCursorOf(stage), isPaged);
  checkSnapshotFields(page, true, isContinuation);
}

function positionOf(stage: SyncSnapshotStageState): PullPosition {
  return {
    cursor: stage.latestCursor,
    pagesReceived: stage.pageCount,
    changesReceived: stage.changeCount,
  };
}
