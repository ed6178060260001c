import { createServer, type RequestListener, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterEach, describe, expect, test, vi } from 'vitest';
import {
  assertPositiveSafeInteger,
  fetchWithTimeout,
  HttpResponseBodyReadError,
  HttpResponseTooLargeError,
  readBodyWithinLimits,
  readDeclaredContentLength,
  readErrorMessage,
  readJsonResponse,
  readJsonResponseOrNull,
  readPlainErrorMessage,
  readServerErrorMessage,
} from './http';

let server: Server | undefined;

async function serve(answer: RequestListener): Promise<string> {
  const started = createServer(answer);
  server = started;
  await new Promise<void>((resolve) => started.listen(0, '127.0.0.1', resolve));
  return `http://127.0.0.1:${(started.address() as AddressInfo).port}/`;
}

afterEach(() => {
  server?.closeAllConnections();
  server?.close();
  server = undefined;
});

describe('requests', () => {
  test('a redirect is not followed', async () => {
    const visited: (string | undefined)[] = [];
    const address = await serve((request, response) => {
      visited.push(request.url);
      response.writeHead(302, { location: '/elsewhere' }).end();
    });
    await expect(fetchWithTimeout(address, { redirect: undefined })).rejects.toThrow(TypeError);
    expect(visited).toEqual(['/']);
  });

  test('a silent server ends the request with a time-out', async () => {
    const address = await serve(() => undefined);
    await expect(fetchWithTimeout(address, {}, 30)).rejects.toMatchObject({
      name: 'TimeoutError',
      message: 'HTTP request timed out after 30 ms.',
    });
  });

  test('the caller may give up, before or during the request', async () => {
    const received = vi.fn();
    const address = await serve(received);
    await expect(fetchWithTimeout(address, { signal: AbortSignal.abort(new Error('left')) })).rejects.toThrow(
      'left',
    );
    expect(received).not.toHaveBeenCalled();

    const leaving = new AbortController();
    const request = fetchWithTimeout(address, { signal: leaving.signal });
    leaving.abort(new Error('left later'));
    await expect(request).rejects.toThrow('left later');
  });

  test.each([0, -1, 1.5, Number.NaN, 2 ** 53])('%s is no time limit', async (limit) => {
    await expect(fetchWithTimeout('https://example.com', {}, limit)).rejects.toThrow(
      'timeoutMs must be a positive safe integer.',
    );
    expect(() => assertPositiveSafeInteger(limit, 'maxBytes')).toThrow('maxBytes must be');
  });
});

describe('bodies', () => {
  test('a head at once and a stalled body end at the time limit of the body', async () => {
    const address = await serve((_request, response) => {
      response.writeHead(200).write('{"half":');
    });
    const response = await fetchWithTimeout(address);
    await expect(readBodyWithinLimits(response, 100, 30)).rejects.toMatchObject({ name: 'TimeoutError' });
  });

  test('a connection lost in the middle is a broken body', async () => {
    const address = await serve((_request, response) => {
      response.writeHead(200, { 'content-length': '100' }).write('{"half":', () => response.destroy());
    });
    const response = await fetchWithTimeout(address);
    await expect(readBodyWithinLimits(response, 100, 1000)).rejects.toThrow(HttpResponseBodyReadError);
  });

  test('the limit counts bytes, declared or not', async () => {
    const eightBytes = 'сумм';
    const read = (limit: number, headers?: HeadersInit) =>
      readBodyWithinLimits(new Response(eightBytes, { headers }), limit, 1000);
    expect(await read(8)).toEqual({ text: eightBytes, byteLength: 8 });
    await expect(read(7)).rejects.toMatchObject({
      name: 'HttpResponseTooLargeError',
      maxBytes: 7,
      message: 'HTTP response exceeded the 7-byte safety limit.',
    });
    await expect(read(8, { 'content-length': '9' })).rejects.toThrow(HttpResponseTooLargeError);
  });

  test('a letter cut in two by the network is whole again, a broken one is refused', async () => {
    const bytes = new TextEncoder().encode('ʻ');
    const inPieces = (...pieces: Uint8Array[]) =>
      new Response(
        new ReadableStream({
          start(controller) {
            for (const piece of pieces) controller.enqueue(piece);
            controller.close();
          },
        }),
      );
    expect((await readBodyWithinLimits(inPieces(bytes.slice(0, 1), bytes.slice(1)), 10, 1000)).text).toBe(
      'ʻ',
    );
    await expect(readBodyWithinLimits(inPieces(bytes.slice(0, 1)), 10, 1000)).rejects.toThrow(TypeError);
  });

  test('only plain digits declare a length', () => {
    const declared = (length: string) =>
      readDeclaredContentLength({ headers: { get: () => length } } as unknown as Response);
    expect(declared('12')).toBe(12);
    expect(['12a', '-1', ' 12', '', '9007199254740993'].map(declared)).toEqual([
      null,
      null,
      null,
      null,
      null,
    ]);
  });

  test('an empty body is no JSON, the word null is', async () => {
    await expect(readJsonResponse(new Response(''))).rejects.toThrow('HTTP response body is empty.');
    await expect(readJsonResponse(new Response('{'))).rejects.toThrow(SyntaxError);
    expect(await readJsonResponse(new Response('null'))).toBeNull();
    expect(await readJsonResponse(new Response('{}'))).toEqual({});
    expect(await readJsonResponseOrNull(new Response('{'))).toBeNull();
  });
});

describe('error texts', () => {
  test('the server is quoted without control characters and not at any length', async () => {
    const quote = (message: unknown) => readServerErrorMessage({ message }, 'fallback');
    expect(quote('  \u0000word\n ')).toBe(' word');
    expect(quote('a\tb\u007fc')).toBe('a\tb c');
    expect(quote('x'.repeat(2500))).toHaveLength(2000);
    expect([quote('  '), quote(5), readServerErrorMessage(null, 'fallback')]).toEqual(
      Array(3).fill('fallback'),
    );
    expect(await readErrorMessage(new Response('<html>'), 'fallback')).toBe('fallback');
    expect(await readErrorMessage(Response.json({ message: 'Нет доступа' }), 'fallback')).toBe('Нет доступа');
  });

  test('only plain errors speak to people', () => {
    expect(readPlainErrorMessage(new Error(' Нет места '))).toBe('Нет места');
    const silent = [
      new Error(' '),
      new TypeError('x is undefined'),
      new HttpResponseTooLargeError(1),
      'text',
      null,
    ];
    expect(silent.map(readPlainErrorMessage)).toEqual(silent.map(() => null));
  });
});
