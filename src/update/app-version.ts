import { discardBody, fetchWithTimeout, readJsonResponse } from '../platform/http';
import {
  type AppVersionRecord,
  appVersionMaxResponseBytes,
  parseAppVersionPayload,
} from '../sync/server/required-update';

export type AppVersionInfo = Omit<AppVersionRecord, 'code' | 'message'>;

/** Asks the server for its newest build and the oldest one that it still serves. */
export async function fetchAppVersion(apiBaseUrl: string, timeoutMs: number): Promise<AppVersionInfo> {
  const response = await fetchWithTimeout(
    `${apiBaseUrl}/api/app-version`,
    { headers: { Accept: 'application/json' }, credentials: 'omit' },
    timeoutMs,
  );
  if (!response.ok) {
    discardBody(response);
    throw new Error(`HTTP ${response.status}`);
  }
  const record = parseAppVersionPayload(
    await readJsonResponse(response, appVersionMaxResponseBytes, timeoutMs),
  );
  if (!record) throw new Error('Invalid app-version response.');
  const { code: _code, message: _message, ...info } = record;
  return info;
}
