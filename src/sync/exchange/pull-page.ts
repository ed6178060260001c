import { cacheShapeHeader, currentCacheShapeVersion } from '../../domain/commands/wire';
import {
  discardBody,
  HttpResponseBodyReadError,
  maxSyncRequestTimeoutMs,
  readJsonResponse,
  syncResponseLimitBytes,
} from '../../platform/http';
import { waitMs } from '../../platform/idle';
import { retryBaseDelayMs } from '../queue/mutations';
import { isAnythingToSend } from '../queue/push-batch';
import { isNetworkError } from '../server/account-failures';
import { authorizedRequest } from '../server/authorized-request';
import { needsSignInOrUpdate } from '../server/sync-failures';

const maxSnapshotPageRetries = 5;
const maxRetryAfterMs = 300_000;
const pullPath = '/api/sync/pull';

/** The connection did not last, but what has come of the snapshot is kept for the next pull. */
export class RetryableSnapshotPullError extends Error {
  override readonly name = 'RetryableSnapshotPullError';

  constructor(cause: unknown) {
    super('Временная ошибка загрузки снимка. Сохранённый прогресс будет продолжен при следующей попытке.', {
      cause,
    });
  }
}

export interface PullPageRequest {
  body: object;
  /** The same question to a server that knows only the GET form. */
  legacyPath: string;
  isFullRefresh: boolean;
  /**
   * Without a connection it waits for one. Whoever has data to work with does not, nor for a server in trouble while
   * something is unsent: his sales wait behind it.
   */
  mayWait: boolean;
  usesGet: boolean;
}

export interface PullPageResult {
  response: Response;
  /** Null for an answer with a failure status, whose body is still unread. */
  json: unknown;
  usesGet: boolean;
}

export type PullQuestion = Pick<PullPageRequest, 'body' | 'legacyPath'>;

export function askForChangesAfter(cursor: number): PullQuestion {
  return { body: { cursor }, legacyPath: `${pullPath}?cursor=${cursor}` };
}

export function askForSnapshot(snapshotProtocol: number, snapshotContinuation: string | null): PullQuestion {
  const body = { cursor: 0, snapshot: true, snapshotProtocol };
  const legacyPath = `${pullPath}?cursor=0&snapshot=1&snapshotProtocol=${snapshotProtocol}`;
  if (snapshotContinuation === null) return { body, legacyPath };
  return {
    body: { ...body, snapshotContinuation },
    legacyPath: `${legacyPath}&snapshotContinuation=${encodeURIComponent(snapshotContinuation)}`,
  };
}

/** An incremental pull comes again in seconds by itself; a snapshot is too long to begin again each time. */
export async function fetchPullPage(request: PullPageRequest): Promise<PullPageResult> {
  if (!request.isFullRefresh) return readPage(await send(request));

  let { usesGet } = request;
  for (let attempt = 0; ; attempt += 1) {
    const outcome = await trySnapshotPage({ ...request, usesGet });
    if ('page' in outcome) return outcome.page;
    const isOffline = !outcome.response && isNetworkError(outcome.failure);
    if (attempt === maxSnapshotPageRetries || (isOffline && !request.mayWait))
      throw new RetryableSnapshotPullError(outcome.failure);
    usesGet = outcome.usesGet;
    const delayMs = snapshotRetryDelayMs(attempt, outcome.response);
    if (request.mayWait) await waitMs(delayMs);
    else if (!(await waitWithNothingToSend(delayMs))) throw new RetryableSnapshotPullError(outcome.failure);
  }
}

/** Answers false as soon as something has to go out; the next run goes on with the snapshot. */
async function waitWithNothingToSend(delayMs: number): Promise<boolean> {
  for (let leftMs = delayMs; leftMs > 0; leftMs -= retryBaseDelayMs) {
    if (await isAnythingToSend()) return false;
    await waitMs(Math.min(leftMs, retryBaseDelayMs));
  }
  return !(await isAnythingToSend());
}

type SentPage = Omit<PullPageResult, 'json'>;
type SnapshotAttempt = { page: PullPageResult } | { failure: unknown; usesGet: boolean; response?: Response };

async function trySnapshotPage(request: PullPageRequest): Promise<SnapshotAttempt> {
  let sent: SentPage;
  try {
    sent = await send(request);
  } catch (error) {
    if (needsSignInOrUpdate(error)) throw error;
    return { failure: error, usesGet: request.usesGet };
  }
  const { response, usesGet } = sent;
  if (response.status === 429 || response.status >= 500) {
    discardBody(response);
    const failure = new Error(`Snapshot page temporarily failed with HTTP ${response.status}.`);
    return { failure, usesGet, response };
  }
  try {
    return { page: await readPage(sent) };
  } catch (error) {
    if (!isInterruptedRead(error)) throw error;
    return { failure: error, usesGet };
  }
}

function isInterruptedRead(error: unknown): boolean {
  const isTimeout = error instanceof DOMException && error.name === 'TimeoutError';
  return isTimeout || error instanceof HttpResponseBodyReadError;
}

async function send({ body, legacyPath, usesGet }: PullPageRequest): Promise<SentPage> {
  const headers = { [cacheShapeHeader]: String(currentCacheShapeVersion) };
  if (!usesGet) {
    const response = await authorizedRequest(pullPath, {
      method: 'POST',
      headers,
      body: JSON.stringify(body),
    });
    if (response.status !== 404 && response.status !== 405) return { response, usesGet };
    discardBody(response);
  }
  return { response: await authorizedRequest(legacyPath, { method: 'GET', headers }), usesGet: true };
}

async function readPage(sent: SentPage): Promise<PullPageResult> {
  if (!sent.response.ok) return { ...sent, json: null };
  const json = await readJsonResponse(sent.response, syncResponseLimitBytes, maxSyncRequestTimeoutMs);
  return { ...sent, json };
}

export function snapshotRetryDelayMs(attempt: number, response?: Response): number {
  const wanted = parseRetryAfterMs(response?.headers.get('Retry-After') ?? '');
  return wanted ?? Math.min(retryBaseDelayMs * 2 ** attempt, maxRetryAfterMs);
}

/** Seconds or a date, which begins with the name of its day. */
function parseRetryAfterMs(header: string): number | null {
  const value = header.trim();
  if (/^\d+$/.test(value)) return Math.min(Number(value) * 1000, maxRetryAfterMs);
  const date = /^[a-z]/i.test(value) ? Date.parse(value) : Number.NaN;
  return Number.isNaN(date) ? null : Math.min(Math.max(date - Date.now(), 0), maxRetryAfterMs);
}
