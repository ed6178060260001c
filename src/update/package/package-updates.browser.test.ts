/*
 * Runs the package follower against a fake native shell and a fake server, with fake timers
 * driving its intervals and timeouts. Each test starts a follower, lets the first check end, then
 * plays the shell's part by emitting events and reads the resulting state. The installer's
 * promises stay open by default, so an attempt moves on through emitted events or the passing of
 * time unless a test resolves them.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { startFakeNativeShell } from '../../platform/fake-native-shell';
import { setPhoneDemoEnabled } from '../../platform/run-mode';
import { answerRequests } from '../../sync/test-network';
import type { PackageUpdates } from './package-updates';

interface StartRequest {
  attemptId: string;
  expectedVersionCode: string;
}

/**
 * The offered records are measured against this build: 151 is newer, 150 is the one that runs.
 */
const installed = 150;
const installer = {
  startUpdate: vi.fn<(request: StartRequest) => Promise<unknown>>(),
  cancelUpdate: vi.fn<(request: { attemptId: string }) => Promise<unknown>>(),
};
const shell = startFakeNativeShell({
  App: { getInfo: () => ({ build: String(installed) }) },
  ApkInstaller: installer,
});
/**
 * A static import would be hoisted above the call that sets up the fake shell; loading here makes
 * sure the module finds the shell in place.
 */
const { followPackageUpdates } = await import('./package-updates');

const record = (fields: object = {}) => ({
  versionCode: 151,
  minSupportedAppVersionCode: 140,
  downloadUrl: `https://packages.example.com/releases/sha256/${'a'.repeat(64)}.apk`,
  releaseTitle: 'Осень',
  releaseNotes: ['Быстрее'],
  ...fields,
});
/**
 * The minimum of 151 is above the installed 150, so this record also reads as required when it
 * comes from a check.
 */
const refusal = record({ minSupportedAppVersionCode: 151, message: 'Обновитесь сегодня.' });

let updates: PackageUpdates;
let stop: () => void;

beforeEach(() => {
  localStorage.clear();
  vi.useFakeTimers();
  // A promise that never settles keeps the attempt open, so its end has to come from an event or a
  // timeout.
  installer.startUpdate.mockReturnValue(new Promise(() => undefined));
  installer.cancelUpdate.mockReturnValue(new Promise(() => undefined));
});

afterEach(() => {
  // Stopping comes before the real timers return, because the follower's interval was made by the
  // fake ones.
  stop();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/** Fake timers stand still, but what the shell and the server answer takes its real time. */
const settled = (read: () => unknown) => vi.waitFor(() => expect(read()).toBeTruthy(), 10_000);
const phase = () => updates.read().updatePhase;
/**
 * Takes the id from the latest call, so reported events belong to the newest attempt.
 */
const attemptId = () => installer.startUpdate.mock.lastCall?.[0].attemptId ?? '';

async function startWith(answer: object = record()): Promise<void> {
  answerRequests(() => Response.json(answer));
  updates = followPackageUpdates();
  stop = updates.start();
  // In the demo nothing is pending from the outset, so this wait ends at once there.
  await settled(() => !updates.read().isInitialCheckPending);
}

async function startUpdate(): Promise<void> {
  // Calls are counted from where they stood, so an earlier attempt cannot satisfy the wait.
  const { length } = installer.startUpdate.mock.calls;
  updates.actions.startUpdate();
  await settled(() => installer.startUpdate.mock.calls.length > length);
}

const report = (state: string, fields: object = {}) =>
  shell.emit('ApkInstaller', 'updateState', { attemptId: attemptId(), state, ...fields });

// The http address has to arrive in the state as null, since availability tests for nothing else
// about it. The installed build opens its notes because the cleared storage holds no version
// already seen.
test.each([
  ['a newer build', record(), { available: true, required: false, isReleaseNotesOpen: false }],
  [
    'a build that serves this one no more',
    record({ minSupportedAppVersionCode: 151 }),
    { available: true, required: true },
  ],
  [
    'a newer build without an address',
    record({ downloadUrl: 'http://packages.example.com/a.apk' }),
    { available: false },
  ],
  ['the installed build', record({ versionCode: installed }), { available: false, isReleaseNotesOpen: true }],
])('%s is told', async (_name, answer, state) => {
  await startWith(answer);
  expect(updates.read()).toMatchObject(state);
});

test('the demo asks no server; whoever leaves it is told when he comes back to the app', async () => {
  // Must precede startWith: the follower decides on creation whether a first check is pending.
  setPhoneDemoEnabled(true);
  await startWith();
  // The subscription to the shell takes time; an event emitted before it stands would be lost.
  await settled(() => shell.listenerCount('App', 'appStateChange') === 1);
  // One full interval passes, so the periodic recheck fires and has to stop before it asks the
  // server.
  await vi.advanceTimersByTimeAsync(600_000);
  expect(fetch).not.toHaveBeenCalled();
  setPhoneDemoEnabled(false);
  shell.emit('App', 'appStateChange', { isActive: true });
  await settled(() => updates.read().available);
});

test('what is new opens by itself once', async () => {
  await startWith(record({ versionCode: installed }));
  updates.actions.dismissReleaseNotes();
  stop();
  // The second follower starts with nothing remembered, so only the stored version can keep the
  // notes closed.
  await startWith(record({ versionCode: installed }));
  expect(updates.read().isReleaseNotesOpen).toBe(false);
  updates.actions.openReleaseNotes();
  expect(updates.read().isReleaseNotesOpen).toBe(true);
});

test('a silent server keeps nobody waiting, and an answer from before a refusal does not undo it', async () => {
  let answer: (response: Response) => void = () => undefined;
  answerRequests(
    () =>
      new Promise((resolve) => {
        answer = resolve;
      }),
  );
  updates = followPackageUpdates();
  stop = updates.start();
  expect(updates.read().isInitialCheckPending).toBe(true);
  // The open check holds number 1 and the refusal takes number 2, so the answer that follows is
  // older and gets dropped.
  updates.actions.reportRequiredUpdate(refusal);
  answer(Response.json(record()));
  // Goes past the 5 seconds the first check may take, so a late change by it would show.
  await vi.advanceTimersByTimeAsync(6_000);
  expect(updates.read()).toMatchObject({ required: true, isInitialCheckPending: false });
});

test('another refusal leaves the attempt and its failure on the screen', async () => {
  await startWith(refusal);
  await startUpdate();
  report('downloading', { progress: 42 });
  // A refusal replaces the package fields alone; the progress of 42 has to come through it, and so
  // does the error code further down.
  updates.actions.reportRequiredUpdate(refusal);
  expect(updates.read()).toMatchObject({ downloadProgress: 42, requiredMessage: 'Обновитесь сегодня.' });

  report('failed', { code: 'SIGNATURE_MISMATCH' });
  updates.actions.reportRequiredUpdate(refusal);
  expect(updates.read()).toMatchObject({
    updatePhase: 'failed',
    updateErrorCode: 'SIGNATURE_MISMATCH',
    downloading: false,
  });
});

test('a shell that falls silent ends the attempt, and another starts only when it has given up the first', async () => {
  await startWith();
  await startUpdate();
  expect(installer.startUpdate).toHaveBeenLastCalledWith(
    expect.objectContaining({ expectedVersionCode: '151' }),
  );
  // Kept for the answer to cancelUpdate below, which names the attempt given up.
  const silent = attemptId();
  await vi.advanceTimersByTimeAsync(15_000);
  // The attempt has failed for the user, yet downloading stays true until the shell confirms that
  // it let go.
  expect(updates.read()).toMatchObject({ updateErrorCode: 'NATIVE_UPDATE_TIMEOUT', downloading: true });

  // While the first attempt is still held, a new start must not reach the installer, so the count
  // stays as it was.
  const { length } = installer.startUpdate.mock.calls;
  updates.actions.startUpdate();
  expect(installer.startUpdate).toHaveBeenCalledTimes(length);

  // The first question to give up was never answered: the next return to the app asks again.
  await vi.advanceTimersByTimeAsync(5_000);
  installer.cancelUpdate.mockResolvedValue({ attemptId: silent, cancelled: true });
  shell.emit('App', 'appStateChange', { isActive: true });
  await settled(() => !updates.read().downloading);
  expect(phase()).toBe('failed');
  await startUpdate();
  expect(phase()).toBe('downloading');
});

test('neither the way to the settings nor time in the background counts as silence', async () => {
  await startWith();
  await startUpdate();
  shell.emit('App', 'appStateChange', { isActive: false });
  // Far beyond the 15 seconds of silence that end an attempt in the foreground.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(phase()).toBe('downloading');
  shell.emit('App', 'appStateChange', { isActive: true });
  report('awaiting-permission');
  // Waiting for the user's permission has no such limit, even in the foreground.
  await vi.advanceTimersByTimeAsync(600_000);
  expect(phase()).toBe('awaiting-permission');

  // Back from the system's installer without a new build.
  report('opening-installer');
  shell.emit('App', 'appStateChange', { isActive: true });
  expect(updates.read()).toMatchObject({ updatePhase: 'idle', downloading: false });
});

// A text that is no code still fails the attempt, but leaves updateErrorCode null; the phase alone
// then tells of the failure.
test.each([
  ['a failure with a code', { code: 'INSTALL_PERMISSION_DENIED' }, 'INSTALL_PERMISSION_DENIED'],
  ['a failure with a text in place of its code', { code: 'no space' }, null],
])('%s', async (_name, event, code) => {
  await startWith();
  await startUpdate();
  report('failed', event);
  expect(updates.read()).toMatchObject({ updatePhase: 'failed', updateErrorCode: code, downloading: false });
});

test('an answer for another attempt is a failure', async () => {
  await startWith();
  // Replaces the open promise before the attempt starts, so the installer answers at once with an
  // id that is not the one it was given.
  installer.startUpdate.mockResolvedValue({ attemptId: 'another', installerOpened: true });
  await startUpdate();
  await settled(() => phase() === 'failed');
  expect(updates.read().updateErrorCode).toBeNull();
});
