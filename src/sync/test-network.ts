import { vi } from 'vitest';
import { buildSettings } from '../platform/build-settings';

export interface SentRequest {
  method: string;
  path: string;
  headers: Headers;
  body: unknown;
}

/** The network's edge: answers every request in the server's place and lists what was sent. */
export function answerRequests(
  answer: (request: SentRequest) => Response | Promise<Response>,
): SentRequest[] {
  const server = 'https://server.test';
  const sent: SentRequest[] = [];
  vi.spyOn(buildSettings, 'apiBaseUrl', 'get').mockReturnValue(server);
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (address, description = {}) => {
    const request = {
      method: description.method ?? 'GET',
      path: String(address).slice(server.length),
      headers: new Headers(description.headers),
      body: typeof description.body === 'string' ? JSON.parse(description.body) : undefined,
    };
    sent.push(request);
    return answer(request);
  });
  return sent;
}
