/*
 * Drives the Android speech engine against a fake native shell, where the plugin's methods are
 * mocks, so a test decides what the phone answers and when its events arrive. `beforeEach` makes a
 * fresh engine and connects it; tests that need another first answer disconnect, change the mock
 * and connect again. Results are read through `readState`, by `becomes` where the engine gets
 * there through promises and directly where an event changes the state at once. Fake timers let
 * limits of many seconds pass in a moment.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { startFakeNativeShell } from '../../platform/fake-native-shell';
import type { SpeechEngine } from '../speech-engine';

const speech = {
  getAvailability: vi.fn(),
  downloadLanguageModel: vi.fn(),
  startListening: vi.fn<(request: { sessionId: string; biasStrings: string[] }) => unknown>(),
  stopListening: vi.fn(),
};
/**
 * The fake shell has to stand before the engine's module is loaded. A static import would be
 * evaluated ahead of this call, hence the awaited one below.
 */
const shell = startFakeNativeShell({ NativeSpeech: speech });
const { androidSpeechEngine } = await import('./android-speech-engine');

/**
 * A promise that never settles: a native call that gets no answer.
 */
const silence = () => new Promise(() => undefined);
let phrases = ['3012 джинсы'];
let engine: SpeechEngine;
let disconnect: () => void;

beforeEach(() => {
  vi.resetAllMocks();
  // The fake clock also moves along with the real one; `later` makes it jump.
  vi.useFakeTimers({ shouldAdvanceTime: true });
  speech.getAvailability.mockReturnValue({ available: true, supportStatus: 'supported' });
  // The status comes before the call has returned. The engine accepts it because it has noted the
  // session's id before it asks the shell to open.
  speech.startListening.mockImplementation(({ sessionId }) => {
    emit('statusChange', { state: 'listening', sessionId });
    return {};
  });
  engine = androidSpeechEngine({ biasPhrases: () => phrases });
  disconnect = engine.connect();
});

afterEach(() => {
  disconnect();
  vi.useRealTimers();
});

const emit = (name: string, event: object) => shell.emit('NativeSpeech', name, event);
const becomes = (state: object) => expect.poll(() => engine.readState()).toMatchObject(state);
const later = (ms: number) => vi.advanceTimersByTimeAsync(ms);

test('a phrase is heard to its end, and what an earlier session says is ignored', async () => {
  void engine.start();
  await becomes({ isListening: true, phase: 'listening' });
  // Without a `sessionId` an event counts as the running session's.
  emit('partialResult', { text: '2085', alternatives: ['2085'] });
  emit('finalResult', { text: 'чужое', sessionId: 'earlier' });
  // Blank text makes no segment, so the transcript of the partial result stays.
  emit('finalResult', { text: '  ' });
  expect(engine.readState()).toMatchObject({ transcript: '2085', latestSegment: null });

  // The text is trimmed, the blank alternative is dropped, and 2,500 − 1,000 gives the 1,500 ms of
  // the segment.
  emit('finalResult', {
    text: ' 2085 пять штук ',
    alternatives: ['2085 5 штук', ' '],
    startedAt: 1_000,
    endedAt: 2_500,
  });
  expect(engine.readState()).toMatchObject({
    phase: 'result',
    transcript: '2085 пять штук',
    latestSegment: { text: '2085 пять штук', alternatives: ['2085 5 штук'], durationMs: 1_500 },
  });
  // The wait has to outlast the display time of a result; then the phase goes back to listening,
  // as the session still runs.
  await later(900);
  expect(engine.readState().phase).toBe('listening');

  // The same code twice: marked as retryable it leaves the session open, unmarked it ends it.
  emit('speechError', { code: 'network', retryable: true });
  expect(engine.readState()).toMatchObject({ isListening: true, errorMessage: null });
  emit('speechError', { code: 'network' });
  expect(engine.readState()).toMatchObject({
    isListening: false,
    phase: 'error',
    errorMessage: { code: 'android-network-failed' },
  });
});

test('new stock does not start a running session anew; the next one favours it', async () => {
  await engine.start();
  phrases = ['3012 джинсы', '2085 худи'];
  emit('partialResult', { text: '2085' });
  expect(speech.startListening).toHaveBeenCalledTimes(1);
  await engine.stop();
  await engine.start();
  // The phrases are read anew for each opening: one for the first session, two for the second.
  expect(speech.startListening.mock.calls.map(([{ biasStrings }]) => biasStrings.length)).toEqual([1, 2]);
});

test('two quick taps open one session', async () => {
  // The first call takes the session before it waits for anything, so the second finds it taken
  // and returns.
  void engine.start();
  void engine.start();
  await becomes({ isListening: true });
  expect(speech.startListening).toHaveBeenCalledTimes(1);
});

test('a shell that never answers "stop" keeps nobody: the microphone opens again', async () => {
  await engine.start();
  speech.stopListening.mockImplementation(silence);
  const stopped = engine.stop();
  await later(2_000);
  await stopped;
  expect(engine.readState()).toMatchObject({ phase: 'idle', isListening: false });
  void engine.start();
  await becomes({ isListening: true });
});

test('a session that never opens fails, and one that opens after its end is closed', async () => {
  let open: (session: object) => void = () => undefined;
  speech.startListening.mockImplementation(
    () =>
      new Promise((resolve) => {
        open = resolve;
      }),
  );
  void engine.start();
  // The limit for opening begins to run with this call, so the clock may jump only after it.
  await expect.poll(() => speech.startListening.mock.calls.length).toBe(1);
  await later(12_000);
  await becomes({ phase: 'error', errorMessage: { code: 'android-service-failed' } });
  expect(speech.stopListening).not.toHaveBeenCalled();
  // The shell answers after the engine has given up; the session is then closed, though no one
  // called `stop`.
  open({});
  await expect.poll(() => speech.stopListening.mock.calls.length).toBe(1);
});

test.each([
  [{ available: false }, 'android-recognizer-unavailable'],
  [{ available: false, errorCode: 'cannot-check-support' }, 'android-support-check-failed'],
  [{ available: true, supportStatus: 'language-not-supported' }, 'russian-language-not-supported'],
])('%j is said when the sheet opens', async (availability, code) => {
  disconnect();
  speech.getAvailability.mockReturnValue(availability);
  disconnect = engine.connect();
  await becomes({ engineStatus: 'error', errorMessage: { code } });
});

test('a missing language is asked for once a start, and looked for again at the next', async () => {
  disconnect();
  const missing = { available: true, supportStatus: 'language-unavailable', modelDownloadRecommended: true };
  speech.getAvailability.mockReturnValue(missing);
  disconnect = engine.connect();
  await becomes({ errorMessage: { code: 'russian-language-unavailable' } });
  expect(speech.downloadLanguageModel).not.toHaveBeenCalled();
  // The start asks for the language and still fails; it also forgets the answer, so the next start
  // sees the changed mock.
  await engine.start();
  expect(speech.downloadLanguageModel).toHaveBeenCalledTimes(1);

  speech.getAvailability.mockReturnValue({ available: true });
  void engine.start();
  await becomes({ isListening: true, errorMessage: null });
});

test('a check that never answers is given up', async () => {
  disconnect();
  speech.getAvailability.mockImplementation(silence);
  disconnect = engine.connect();
  // One question comes from the connection made in `beforeEach`, the other from this one.
  await expect.poll(() => speech.getAvailability.mock.calls.length).toBe(2);
  await later(12_000);
  await becomes({ errorMessage: { code: 'android-support-check-failed' } });
});

test('a sheet that mounts twice leaves one set of listeners, and none behind it', async () => {
  // `beforeEach` has connected once already, so this is the second mount. Listeners are removed
  // through promises, hence the polling.
  disconnect();
  disconnect = engine.connect();
  await expect.poll(() => shell.listenerCount('NativeSpeech', 'finalResult')).toBe(1);
  disconnect();
  await expect.poll(() => shell.listenerCount('NativeSpeech', 'finalResult')).toBe(0);
});
