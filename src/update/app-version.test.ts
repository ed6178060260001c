import { afterEach, expect, test, vi } from 'vitest';
import { fetchAppVersion } from './app-version';

afterEach(() => vi.unstubAllGlobals());

const answerWith = (response: Response) => {
  const request = vi.fn<typeof fetch>(async () => response);
  vi.stubGlobal('fetch', request);
  return request;
};

test('the record of the server is read without the texts of a refusal', async () => {
  const request = answerWith(
    Response.json({ versionCode: 151, minSupportedAppVersionCode: 0, releaseNotes: ['Чек'], message: 'x' }),
  );
  expect(await fetchAppVersion('https://example.com/base', 1000)).toEqual({
    versionCode: 151,
    minSupportedAppVersionCode: 0,
    downloadUrl: null,
    releaseTitle: null,
    releaseNotes: ['Чек'],
  });
  expect(request.mock.calls[0]?.[0]).toBe('https://example.com/base/api/app-version');
});

test('a failed or strange answer is no version', async () => {
  answerWith(new Response('down', { status: 503 }));
  await expect(fetchAppVersion('https://example.com', 1000)).rejects.toThrow('HTTP 503');
  answerWith(Response.json({ versionCode: 151 }));
  await expect(fetchAppVersion('https://example.com', 1000)).rejects.toThrow('Invalid app-version response.');
});
