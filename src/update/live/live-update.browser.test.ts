/*
 * Runs the live-update code against a faked native shell and a faked server, with manifests that
 * differ in sequence and digest. Most cases go through a whole check and look at its outcome, the
 * plugin calls and the stored sequence. Module state, such as the counts of failed downloads and
 * the startup promise, outlives a single test, so failing downloads use digests of their own and
 * the schedule is started in one test only.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { startFakeNativeShell } from '../../platform/fake-native-shell';
import { persistentStore } from '../../platform/key-value-store';

const build = 154;
const sequenceKey = `quillet:live-update:highest-sequence:${build}`;
const origin = 'https://updates.example.com';

/**
 * One digit fills the whole digest, so two manifests with the same sequence can still name
 * different bundles: 7 with a and 7 with c differ in id, digest and address.
 */
function manifestOf(sequence: number, digit = 'a') {
  const sha256 = digit.repeat(64);
  return {
    schemaVersion: 1,
    channel: 'production',
    nativeVersionCode: build,
    sequence,
    bundleId: `android-${build}-${sequence}-${sha256.slice(0, 16)}`,
    downloadUrl: `${origin}/releases/sha256/${sha256}.zip`,
    sha256,
    signature: 'c2lnbmF0dXJl',
    size: 1000,
    createdAt: '2026-12-01T10:00:00.000Z',
    sourceCommit: 'b'.repeat(40),
  };
}

const updater = {
  ready: vi.fn(),
  getCurrentBundle: vi.fn(),
  getNextBundle: vi.fn(),
  getDownloadedBundles: vi.fn(),
  getBlockedBundles: vi.fn(),
  downloadBundle: vi.fn(),
  setNextBundle: vi.fn(),
};
const shell = startFakeNativeShell({
  App: { getInfo: () => ({ build: String(build) }) },
  LiveUpdate: updater,
});
/**
 * Static imports would be evaluated before the fake shell is set up above; importing here keeps
 * the shell first.
 */
const { checkLiveUpdate } = await import('./live-update-check');
const { validateLiveUpdateManifest } = await import('./live-update-manifest');
const { startLiveUpdateChecks } = await import('./live-update-schedule');
const { recordHighestLiveUpdateSequence } = await import('./live-update-sequence');

const request = vi.fn<(address: string) => Promise<Response>>();
/**
 * Each call builds a new Response, because a body can be read only once and several tests check
 * more than once.
 */
const publish = (manifest: object | null) =>
  request.mockImplementation(async () =>
    manifest ? Response.json(manifest) : new Response(null, { status: 404 }),
  );

beforeEach(() => {
  vi.stubEnv('VITE_LIVE_UPDATE_ORIGIN', origin);
  // This also drops the answers set by the test before, so the defaults below must come after it,
  // and each test has to publish its own manifest.
  vi.resetAllMocks();
  localStorage.clear();
  updater.ready.mockReturnValue({ currentBundleId: null });
  updater.getCurrentBundle.mockReturnValue({ bundleId: null });
  updater.getNextBundle.mockReturnValue({ bundleId: null });
  updater.getDownloadedBundles.mockReturnValue({ bundleIds: [] });
  updater.getBlockedBundles.mockReturnValue({ bundleIds: [] });
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
  vi.unstubAllGlobals();
});

/**
 * Without a given updater the check loads the plugin itself and so reaches the fake shell.
 */
const check = () => checkLiveUpdate(build, undefined, persistentStore, request);

test('a newer bundle is downloaded with its digest and signature and staged', async () => {
  const manifest = manifestOf(7);
  publish(manifest);
  expect(await check()).toBe('staged');
  expect(request).toHaveBeenCalledWith(`${origin}/channels/production/${build}.json`, expect.anything());
  expect(updater.downloadBundle).toHaveBeenCalledWith({
    artifactType: 'zip',
    bundleId: manifest.bundleId,
    checksum: manifest.sha256,
    signature: manifest.signature,
    url: manifest.downloadUrl,
  });
  expect(updater.setNextBundle).toHaveBeenCalledWith({ bundleId: manifest.bundleId });
  expect(persistentStore.read(sequenceKey)).toBe('7');

  // Another bundle that is not newer can't push it out again.
  publish(manifestOf(7, 'c'));
  // The plugin still reports no current and no next bundle, and the id is a new one, so only the
  // recorded 7 can turn this manifest away.
  expect(await check()).toBe('no-update');
});

test('a bundle already on the phone is not downloaded again', async () => {
  publish(manifestOf(7));
  // The bundle is on the phone but neither running nor staged, so only the download is skipped and
  // staging still happens.
  updater.getDownloadedBundles.mockReturnValue({ bundleIds: [manifestOf(7).bundleId] });
  expect(await check()).toBe('staged');
  expect(updater.downloadBundle).not.toHaveBeenCalled();
});

test('a bundle that the phone cannot store is loaded three times at most, a newer one at once', async () => {
  publish(manifestOf(7, 'd'));
  updater.downloadBundle.mockRejectedValue(new Error('no space left'));
  const outcomes = [];
  // Rounds one to three reach the download and fail. From the fourth on the count of 3 ends the
  // check before it, without an error.
  for (let round = 0; round < 10; round += 1) outcomes.push(await check().catch(() => 'failed'));
  expect(outcomes).toEqual([...Array(3).fill('failed'), ...Array(7).fill('no-update')]);
  expect(updater.downloadBundle).toHaveBeenCalledTimes(3);

  publish(manifestOf(8, 'e'));
  // Failures are counted by bundle id, so this one is tried although the other has used up its
  // three.
  await expect(check()).rejects.toThrow('no space left');
});

test('blocked, running, older and missing bundles change nothing', async () => {
  publish(manifestOf(7));
  updater.getBlockedBundles.mockReturnValue({ bundleIds: [manifestOf(7).bundleId] });
  expect(await check()).toBe('blocked');

  updater.getBlockedBundles.mockReturnValue({ bundleIds: [] });
  // The blocked round has already recorded 7, so the answer below also shows that ids are compared
  // before sequences.
  updater.getCurrentBundle.mockReturnValue({ bundleId: manifestOf(7).bundleId });
  expect(await check()).toBe('current');

  publish(manifestOf(6));
  expect(await check()).toBe('no-update');
  publish(null);
  expect(await check()).toBe('no-update');
  // 139 is one below the lowest native version that takes live updates.
  expect(await checkLiveUpdate(139, undefined, persistentStore, request)).toBe('unsupported-native-version');
  expect(updater.setNextBundle).not.toHaveBeenCalled();
});

test('a phone that can remember nothing keeps the bundle that it runs', async () => {
  // Nothing can be read back, so the 7 in the id of the running bundle is all that turns 6 away.
  const forgetful = { ...persistentStore, read: () => null, write: () => false };
  updater.getCurrentBundle.mockReturnValue({ bundleId: manifestOf(7).bundleId });
  publish(manifestOf(6));
  expect(await checkLiveUpdate(build, undefined, forgetful, request)).toBe('no-update');
});

// Each row changes one field of a manifest that is otherwise accepted. The signature of 2049
// characters and the size of 64 MiB plus one byte both lie just one beyond their limits.
test.each([
  ['another build', { nativeVersionCode: 155 }],
  ['a time without milliseconds', { createdAt: '2026-12-01T10:00:00Z' }],
  ['a long signature', { signature: 'a'.repeat(2049) }],
  ['an address with a query', { downloadUrl: `${manifestOf(7).downloadUrl}?a=1` }],
  ['another origin', { downloadUrl: manifestOf(7).downloadUrl.replace('updates', 'other') }],
  ['the id of another digest', { bundleId: manifestOf(7, 'c').bundleId }],
  ['a bundle of more than 64 MiB', { size: 64 * 1024 * 1024 + 1 }],
])('a manifest with %s is refused', async (_name, change) => {
  // Proves that the unchanged manifest passes, so the refusal below comes from the changed field.
  expect(validateLiveUpdateManifest(manifestOf(7), build)).not.toBeNull();
  publish({ ...manifestOf(7), ...change });
  await expect(check()).rejects.toThrow('Live-update manifest failed validation.');
});

test('the highest sequence never goes down, and an unreadable one counts as none', () => {
  // Text that is no number counts as no sequence, so the 5 is written over it.
  localStorage.setItem(sequenceKey, 'many');
  recordHighestLiveUpdateSequence(build, 5);
  // 3 and 0 are not above 5; 5.5 is, but it is no whole number.
  for (const sequence of [3, 0, 5.5]) recordHighestLiveUpdateSequence(build, sequence);
  expect(persistentStore.read(sequenceKey)).toBe('5');
});

test('the first start confirms the bundle; a return to the app checks again after 15 minutes', async () => {
  vi.stubGlobal('fetch', request);
  publish(null);
  // Only Date is faked. The real timers keep running, which expect.poll needs for its retries.
  vi.useFakeTimers({ toFake: ['Date'], now: 1_000_000_000 });
  const minutesLater = (minutes: number) => {
    vi.setSystemTime(1_000_000_000 + minutes * 60_000);
    shell.emit('App', 'appStateChange', { isActive: true });
  };
  vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  // Only the first call fails; the second gets the default answer from beforeEach.
  updater.ready.mockRejectedValueOnce(new Error('bridge closed'));
  startLiveUpdateChecks();
  // The startup promise is cleared just before the warning is written, so after this wait a new
  // start is accepted.
  await expect.poll(() => console.warn).toHaveBeenCalledTimes(1);
  expect(request).not.toHaveBeenCalled();

  startLiveUpdateChecks();
  // Finds the startup under way and does nothing, hence two calls of ready in all, the failed one
  // included.
  startLiveUpdateChecks();
  // The listener is added after the first check has ended, so this wait covers that check too.
  await expect.poll(() => shell.listenerCount('App', 'appStateChange')).toBe(1);
  expect(updater.ready).toHaveBeenCalledTimes(2);
  expect(request).toHaveBeenCalledTimes(1);

  minutesLater(10);
  expect(request).toHaveBeenCalledTimes(1);
  minutesLater(16);
  // The check at 16 minutes has become the last one, so only one minute has passed and no further
  // request goes out.
  minutesLater(17);
  expect(request).toHaveBeenCalledTimes(2);

  // A clock that was set back would otherwise stop the checks for as long as it was ahead.
  await expect
    .poll(() => {
      // This is 76 minutes before the last check. It is repeated because an event during the
      // earlier check only joins that one; after the third request no time has passed, so the
      // count stays at 3.
      minutesLater(-60);
      return request.mock.calls.length;
    })
    .toBe(3);
});
