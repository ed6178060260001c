import { beforeEach, expect, test, vi } from 'vitest';
import { startFakeNativeShell } from './fake-native-shell';

const getInfo = vi.fn(async () => ({ build: '154' }));

// The number is kept for the life of the page, so every test begins a new one.
beforeEach(() => {
  vi.resetModules();
  getInfo.mockClear();
});

test('a build number is made of digits alone', async () => {
  const { parseBuildNumber } = await import('./build-number');
  expect([' 154 ', 154].map(parseBuildNumber)).toEqual([154, 154]);
  const refused = ['0', '-3', '1.5', '12a', '', 1.5, -1, null, undefined, {}, '9007199254740993'];
  expect(refused.map(parseBuildNumber)).toEqual(refused.map(() => 0));
});

test('a browser has no build number and never asks the shell', async () => {
  startFakeNativeShell({ App: { getInfo } }).leave();
  const { readAppBuildNumber } = await import('./build-number');
  expect(await readAppBuildNumber()).toBe(0);
  expect(getInfo).not.toHaveBeenCalled();
});

test('the shell is asked once, and again only after a failure', async () => {
  startFakeNativeShell({ App: { getInfo } });
  const { readAppBuildNumber } = await import('./build-number');
  getInfo.mockRejectedValueOnce(new Error('bridge closed'));

  const failed = await Promise.allSettled([readAppBuildNumber(), readAppBuildNumber()]);
  expect(failed.map(({ status }) => status)).toEqual(['rejected', 'rejected']);
  expect(getInfo).toHaveBeenCalledTimes(1);

  expect(await Promise.all([readAppBuildNumber(), readAppBuildNumber()])).toEqual([154, 154]);
  expect(await readAppBuildNumber()).toBe(154);
  expect(getInfo).toHaveBeenCalledTimes(2);
});
