import { beforeEach, expect, test, vi } from 'vitest';
import { startFakeNativeShell } from './fake-native-shell';

const attemptId = '3f2b8c1e-5d6a-4f70-9b1c-2a3d4e5f6071';
const shell = startFakeNativeShell({ ApkInstaller: { cancelUpdate: () => undefined } });
const {
  apkAttemptCleanups,
  cancelApkUpdate,
  clampProgressPercent,
  formatVersionCode,
  normalizeApkAttemptId,
  rememberRetiredApkAttempt,
  retireApkUpdateAttempt,
  retiredApkAttemptIds,
} = await import('./package-installer');

beforeEach(() => {
  apkAttemptCleanups.clear();
  retiredApkAttemptIds.clear();
});

test('attempt ids are UUIDs of version 4, in lower case', () => {
  expect(normalizeApkAttemptId(` ${attemptId.toUpperCase()} `)).toBe(attemptId);
  for (const other of ['', 'x', attemptId.replace('-4f70', '-1f70'), attemptId.replace('-9b1c', '-7b1c')]) {
    expect(() => normalizeApkAttemptId(other)).toThrow('Android update attempt ID must be a valid UUID v4.');
  }
});

test('version codes are positive safe integers', () => {
  expect(formatVersionCode(155)).toBe('155');
  for (const code of [0, -1, 1.5, 2 ** 53, Number.NaN]) expect(() => formatVersionCode(code)).toThrow();
});

test('progress is a whole percent or unknown', () => {
  expect([49.5, 140, -3].map(clampProgressPercent)).toEqual([50, 100, 0]);
  expect([Number.POSITIVE_INFINITY, '50', null].map(clampProgressPercent)).toEqual([
    undefined,
    undefined,
    undefined,
  ]);
});

test('the 64 attempts retired last are remembered', () => {
  for (let attempt = 0; attempt < 64; attempt += 1) rememberRetiredApkAttempt(`attempt-${attempt}`);
  rememberRetiredApkAttempt('attempt-0');
  rememberRetiredApkAttempt('attempt-64');
  expect(retiredApkAttemptIds.size).toBe(64);
  expect(retiredApkAttemptIds.has('attempt-0')).toBe(true);
  expect(retiredApkAttemptIds.has('attempt-1')).toBe(false);
});

test('retiring an attempt removes its listener', async () => {
  const cleanup = vi.fn();
  apkAttemptCleanups.set(attemptId, cleanup);
  await retireApkUpdateAttempt(attemptId.toUpperCase());
  expect(cleanup).toHaveBeenCalledTimes(1);
  expect([...retiredApkAttemptIds]).toEqual([attemptId]);
});

test('only an answer for the same attempt counts as cancelled', async () => {
  const cancelWith = (answer: unknown) => {
    shell.plugins.ApkInstaller = { cancelUpdate: () => answer };
    return cancelApkUpdate(attemptId);
  };
  expect(await cancelWith({ attemptId, cancelled: true })).toBe(true);
  expect(await cancelWith({ attemptId, cancelled: false })).toBe(false);
  for (const answer of [undefined, { attemptId }, { attemptId: 'another', cancelled: true }]) {
    await expect(cancelWith(answer)).rejects.toThrow('cancelled an unexpected update attempt');
  }
});
