import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import type { SpeechEngine } from '../speech-engine';
import { onDeviceSpeechEngine } from './on-device-speech-engine';
import { getSharedAudioContext } from './prewarm-microphone';
import type { SpeechWorkerReply, SpeechWorkerRequest } from './speech-worker-messages';

/** Stands for the worker with its model of 77 MiB. */
class FakeWorker {
  static all: FakeWorker[] = [];
  onmessage: ((event: { data: SpeechWorkerReply }) => void) | null = null;
  onerror: ((event: { message: string }) => void) | null = null;
  readonly requests: SpeechWorkerRequest[] = [];
  isEnded = false;

  constructor() {
    FakeWorker.all.push(this);
  }

  postMessage(request: SpeechWorkerRequest): void {
    this.requests.push(request);
  }

  terminate(): void {
    this.isEnded = true;
  }

  say(data: SpeechWorkerReply): void {
    this.onmessage?.({ data });
  }
}

const worker = () => FakeWorker.all.at(-1) ?? expect.fail('No worker was started.');
const runs = () => worker().requests.flatMap((request) => (request.type === 'run' ? [request.data] : []));

let engine: SpeechEngine;
let disconnect: () => void;
/** How loud it is at the microphone. */
let voice: GainNode;
let track: MediaStreamTrack | undefined;

function openSheet(): void {
  engine = onDeviceSpeechEngine({});
  disconnect = engine.connect();
}

beforeEach(async () => {
  FakeWorker.all = [];
  vi.stubGlobal('Worker', FakeWorker);
  await userEvent.click(document.body);
  const context = getSharedAudioContext();
  if (!context) return expect.fail('This browser has no sound.');
  const tone = new OscillatorNode(context, { frequency: 400 });
  const room = new MediaStreamAudioDestinationNode(context);
  voice = new GainNode(context, { gain: 0 });
  tone.connect(voice).connect(room);
  tone.start();
  [track] = room.stream.getAudioTracks();
  vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockResolvedValue(room.stream);
  openSheet();
});

afterEach(() => {
  disconnect();
  // The model outlives the sheets; a worker that dies takes it along.
  FakeWorker.all.at(-1)?.onerror?.({ message: 'The test is over.' });
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  vi.useRealTimers();
});

const becomes = (state: object) => expect.poll(() => engine.readState()).toMatchObject(state);
const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

async function listen(): Promise<void> {
  void engine.start();
  await expect.poll(() => FakeWorker.all.length).toBe(1);
  worker().say({ status: 'ready' });
  await becomes({ isListening: true, phase: 'listening' });
}

test('a phrase is recorded from its first sound, beside the talk of the hall, and understood', async () => {
  await listen();
  voice.gain.value = 0.12;
  await pause(3_500);
  voice.gain.value = 0.3;
  await pause(1_000);
  voice.gain.value = 0.12;
  await expect.poll(runs, { timeout: 15_000 }).toHaveLength(1);

  const [phrase] = runs();
  const audio = [...(phrase?.audio ?? [])];
  const isLoud = (sample: number) => Math.abs(sample) > 0.25;
  expect(audio.findIndex(isLoud) / 16_000).toBeGreaterThan(0.05);
  // The phrase ends soon after its last word.
  expect((audio.length - audio.findLastIndex(isLoud)) / 16_000).toBeLessThan(4);
  worker().say({
    status: 'complete',
    requestId: phrase?.requestId ?? '',
    result: { text: '2085 пять штук' },
    durationMs: 1,
  });
  await becomes({ phase: 'result', latestSegment: { text: '2085 пять штук' } });
  await becomes({ phase: 'listening' });
});

test('a sheet that was closed during the load finds the model ready', async () => {
  void engine.start();
  await expect.poll(() => FakeWorker.all.length).toBe(1);
  worker().say({ status: 'progress', name: 'm', file: 'encoder.onnx', progress: 30, loaded: 30, total: 100 });
  expect(engine.readState().progressItems).toEqual([{ file: 'encoder.onnx', progress: 30, total: 100 }]);
  disconnect();
  worker().say({ status: 'ready' });
  openSheet();
  expect(engine.readState().engineStatus).toBe('ready');
  void engine.start();
  await becomes({ isListening: true });
  expect(worker().requests).toHaveLength(1);
});

test('a load that says nothing for a minute has failed, and the next tap begins anew', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  void engine.start();
  await expect.poll(() => FakeWorker.all.length).toBe(1);
  await vi.advanceTimersByTimeAsync(60_000);
  await becomes({
    engineStatus: 'error',
    phase: 'error',
    errorMessage: { code: 'local-recognition-failed' },
  });
  expect(worker().isEnded).toBe(true);

  void engine.start();
  await expect.poll(() => FakeWorker.all.length).toBe(2);
  worker().say({ status: 'ready' });
  await becomes({ isListening: true, errorMessage: null });
});

test('a worker that dies over a phrase is replaced at the next one', async () => {
  await listen();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  voice.gain.value = 0.3;
  await pause(500);
  voice.gain.value = 0;
  await expect.poll(runs, { timeout: 15_000 }).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(60_000);
  await becomes({ isListening: true, errorMessage: { code: 'local-recognition-failed' } });
  expect(worker().isEnded).toBe(true);
});

test('a microphone that somebody takes away is said to be gone', async () => {
  await listen();
  track?.dispatchEvent(new Event('ended'));
  await becomes({ isListening: false, errorMessage: { code: 'microphone-start-failed' } });
});

test.each([
  ['NotAllowedError', 'microphone-permission-denied'],
  ['NotFoundError', 'microphone-not-found'],
  ['AbortError', 'microphone-start-failed'],
])('%s is said as %s', async (name, code) => {
  vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockRejectedValue(new DOMException('', name));
  void engine.start();
  await expect.poll(() => FakeWorker.all.length).toBe(1);
  worker().say({ status: 'ready' });
  await becomes({ phase: 'error', isListening: false, errorMessage: { code } });
});

test('what was recorded before the sheet closed is understood by nobody', async () => {
  await listen();
  voice.gain.value = 0.3;
  await pause(1_000);
  await engine.stop();
  voice.gain.value = 0;
  expect(track?.readyState).toBe('ended');
  await pause(2_000);
  expect(runs()).toEqual([]);
  expect(engine.readState().phase).toBe('idle');
});

test('once the sheet is closed the sound rests, also when the microphone opens only then', async () => {
  const late = track?.clone() ?? expect.fail('There is no microphone.');
  await listen();
  disconnect();
  await expect.poll(() => voice.context.state).toBe('suspended');

  let allow = () => {};
  const asking = new Promise<MediaStream>((resolve) => {
    allow = () => resolve(new MediaStream([late]));
  });
  const ask = vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockReturnValue(asking);
  openSheet();
  void engine.start();
  await expect.poll(() => ask).toHaveBeenCalledTimes(2);
  disconnect();
  allow();
  await expect.poll(() => late.readyState).toBe('ended');
  // So long it may take to wake.
  await pause(500);
  await expect.poll(() => voice.context.state).toBe('suspended');
});
