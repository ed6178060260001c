export const defaultHttpTimeoutMs = 30_000;
export const defaultMaxResponseBytes = 16 * 1024 * 1024;
export const defaultMaxMessageCharacters = 2000;

export const apiRequestTimeoutMs = 15_000;
export const maxSyncRequestTimeoutMs = 60_000;
export const errorBodyLimitBytes = 64 * 1024;
export const authResponseLimitBytes = 1024 * 1024;
export const syncResponseLimitBytes = 16 * 1024 * 1024;

export class HttpResponseTooLargeError extends Error {
  override readonly name = 'HttpResponseTooLargeError';
  readonly maxBytes: number;

  constructor(maxBytes: number) {
    super(`HTTP response exceeded the ${maxBytes}-byte safety limit.`);
    this.maxBytes = maxBytes;
  }
}

export class HttpResponseBodyReadError extends Error {
  override readonly name = 'HttpResponseBodyReadError';

  constructor(cause: unknown) {
    super('HTTP response body stream failed before completion.', { cause });
  }
}

/** Of the platform's abort kind, so that its name alone tells a time-out from a cancellation. */
export function makeHttpTimeoutError(timeoutMs: number): DOMException {
  return new DOMException(`HTTP request timed out after ${timeoutMs} ms.`, 'TimeoutError');
}

export function assertPositiveSafeInteger(value: unknown, name: string): asserts value is number {
  if (!Number.isSafeInteger(value) || Number(value) < 1) {
    throw new Error(`${name} must be a positive safe integer.`);
  }
}

export type RequestFunction = (address: string, description: RequestInit) => Promise<Response>;

/** The time limit ends with the response's head; the body has its own in `readBodyWithinLimits`. */
export async function fetchWithTimeout(
  address: string,
  description: RequestInit = {},
  timeoutMs: number = defaultHttpTimeoutMs,
  request: RequestFunction = fetch,
): Promise<Response> {
  assertPositiveSafeInteger(timeoutMs, 'timeoutMs');
  const ownAbort = new AbortController();
  const callerSignal = description.signal;
  const abortForCaller = () => ownAbort.abort(callerSignal?.reason);
  if (callerSignal?.aborted) abortForCaller();
  else callerSignal?.addEventListener('abort', abortForCaller, { once: true });
  const timer = setTimeout(() => ownAbort.abort(makeHttpTimeoutError(timeoutMs)), timeoutMs);
  try {
    return await request(address, {
      ...description,
      redirect: description.redirect ?? 'error',
      signal: ownAbort.signal,
    });
  } finally {
    clearTimeout(timer);
    callerSignal?.removeEventListener('abort', abortForCaller);
  }
}

export function fetchWithApiTimeout(
  address: string,
  description: RequestInit = {},
  timeoutMs: number = apiRequestTimeoutMs,
  request?: RequestFunction,
): Promise<Response> {
  return fetchWithTimeout(address, description, timeoutMs, request);
}

export function readDeclaredContentLength(response: Response): number | null {
  const header = response.headers.get('content-length');
  if (header === null || !/^[0-9]+$/.test(header)) return null;
  const length = Number(header);
  return Number.isSafeInteger(length) ? length : null;
}

export interface BodyText {
  text: string;
  byteLength: number;
}

/** Holds at most `maxBytes` of the body, decodes strict UTF-8 and gives up after `timeoutMs` for the whole of it. */
export async function readBodyWithinLimits(
  response: Response,
  maxBytes: number,
  timeoutMs: number,
): Promise<BodyText> {
  const decoder = new TextDecoder('utf-8', { fatal: true });
  const pieces: string[] = [];
  const byteLength = await readChunks(response, maxBytes, timeoutMs, (chunk) =>
    pieces.push(decoder.decode(chunk, { stream: true })),
  );
  pieces.push(decoder.decode());
  return { text: pieces.join(''), byteLength };
}

/** The same for what is no text, such as a picture. */
export async function readFileWithinLimits(
  response: Response,
  maxBytes: number = defaultMaxResponseBytes,
  timeoutMs: number = defaultHttpTimeoutMs,
): Promise<Blob> {
  const chunks: BodyChunk[] = [];
  await readChunks(response, maxBytes, timeoutMs, (chunk) => chunks.push(chunk));
  return new Blob(chunks, { type: response.headers.get('content-type') ?? '' });
}

/** Returns how many bytes there were. */
async function readChunks(
  response: Response,
  maxBytes: number,
  timeoutMs: number,
  take: (chunk: BodyChunk) => void,
): Promise<number> {
  assertPositiveSafeInteger(maxBytes, 'maxBytes');
  assertPositiveSafeInteger(timeoutMs, 'timeoutMs');
  if ((readDeclaredContentLength(response) ?? 0) > maxBytes) {
    discardBody(response);
    throw new HttpResponseTooLargeError(maxBytes);
  }
  if (!response.body) return 0;

  const reader = response.body.getReader();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const timeout = new Promise<never>((_resolve, reject) => {
    timer = setTimeout(() => reject(makeHttpTimeoutError(timeoutMs)), timeoutMs);
  });
  const nextChunk = () => Promise.race([readChunk(reader), timeout]);
  let byteLength = 0;
  try {
    for (let chunk = await nextChunk(); !chunk.done; chunk = await nextChunk()) {
      byteLength += chunk.value.byteLength;
      if (byteLength > maxBytes) throw new HttpResponseTooLargeError(maxBytes);
      take(chunk.value);
    }
    return byteLength;
  } catch (error) {
    reader.cancel(error).catch(() => undefined);
    throw error;
  } finally {
    clearTimeout(timer);
    reader.releaseLock();
  }
}

/** Frees the connection of an answer that nobody will read. */
export function discardBody(response: Response): void {
  response.body?.cancel().catch(() => undefined);
}

type BodyChunk = Uint8Array<ArrayBuffer>;

async function readChunk(
  reader: ReadableStreamDefaultReader<BodyChunk>,
): Promise<ReadableStreamReadResult<BodyChunk>> {
  try {
    return await reader.read();
  } catch (error) {
    throw new HttpResponseBodyReadError(error);
  }
}

export async function readJsonResponse(
  response: Response,
  maxBytes: number = defaultMaxResponseBytes,
  timeoutMs: number = defaultHttpTimeoutMs,
): Promise<unknown> {
  const body = await readBodyWithinLimits(response, maxBytes, timeoutMs);
  if (body.byteLength === 0) throw new SyntaxError('HTTP response body is empty.');
  return JSON.parse(body.text);
}

/** For callers that only look for a code or a message: an unreadable body has none. */
export async function readJsonResponseOrNull(
  response: Response,
  maxBytes?: number,
  timeoutMs?: number,
): Promise<unknown> {
  try {
    return await readJsonResponse(response, maxBytes, timeoutMs);
  } catch {
    return null;
  }
}

// biome-ignore lint/suspicious/noControlCharactersInRegex: these are the characters to take out.
const controlCharacters = /[\u0000-\u0008\u000b\u000c\u000e-\u001f\u007f]/g;

export function readServerErrorMessage(
  body: unknown,
  fallback: string,
  maxCharacters: number = defaultMaxMessageCharacters,
): string {
  assertPositiveSafeInteger(maxCharacters, 'maxCharacters');
  const message = typeof body === 'object' && body !== null && 'message' in body ? body.message : null;
  if (typeof message !== 'string' || message.trim() === '') return fallback;
  return message.trim().replace(controlCharacters, ' ').slice(0, maxCharacters);
}

/** The server's own words for a refused request, else the fallback. */
export async function readErrorMessage(response: Response, fallback: string): Promise<string> {
  const body = await readJsonResponseOrNull(response, errorBodyLimitBytes, apiRequestTimeoutMs);
  return readServerErrorMessage(body, fallback);
}

/** Only plain errors carry words written for people; a named kind has its own text on the screen. */
export function readPlainErrorMessage(error: unknown): string | null {
  const isPlain = error instanceof Error && Object.getPrototypeOf(error) === Error.prototype;
  return (isPlain && error.message.trim()) || null;
}
