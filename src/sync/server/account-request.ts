import { readAppBuildNumber } from '../../platform/build-number';
import { fetchWithApiTimeout } from '../../platform/http';
import { requireApiBaseUrl } from '../../platform/run-mode';
import { throwIfUpdateRequired } from './required-update';

/** A request about the account itself, which no session vouches for. */
export async function postAccountRequest(path: string, body: object): Promise<Response> {
  const headers = new Headers({ 'Content-Type': 'application/json' });
  await setAppVersionHeader(headers);
  const description = { method: 'POST', headers, body: JSON.stringify(body) };
  const response = await fetchWithApiTimeout(`${requireApiBaseUrl()}${path}`, description);
  await throwIfUpdateRequired(response);
  return response;
}

/** A browser always runs the newest build, so only the native app names its own. */
export async function setAppVersionHeader(headers: Headers): Promise<void> {
  const buildNumber = await readAppBuildNumber().catch(() => 0);
  if (buildNumber > 0) headers.set('X-App-Version-Code', String(buildNumber));
}
