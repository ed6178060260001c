import { generateUuid } from '../../domain/records/ids';
import type { EngineStatus, ModelProgressItem, RuntimeMessage } from '../speech-engine';
import {
  type SpeechRuntimeConfig,
  voiceInputConfig,
  wasmSpeechEngine,
  webgpuSpeechEngine,
} from '../voice-settings';
import type { SpeechModelRequest, SpeechWorkerReply, SpeechWorkerRequest } from './speech-worker-messages';

// One model for the whole run of the app: it stays loaded, and its load goes on, whether or not a sheet is open.

/** A worker that has work and says nothing for so long is dead: the phone may have taken its memory. */
const longestSilenceMs = 60_000;

export interface SpeechModelState {
  engineStatus: EngineStatus;
  runtimeConfig: SpeechRuntimeConfig | null;
  loadingMessage: RuntimeMessage | null;
  progressItems: readonly ModelProgressItem[];
}

/** The worker's own words for what went wrong. */
export class SpeechEngineLoadError extends Error {
  override readonly name = 'SpeechEngineLoadError';
  readonly code: string;
  readonly diagnostic: string | null;

  constructor(code: string, diagnostic: string | null) {
    super('speech-engine-load-failed');
    this.code = code;
    this.diagnostic = diagnostic;
  }
}

interface Waiting<Result> {
  resolve: (result: Result) => void;
  reject: (error: Error) => void;
}

const listeners = new Set<() => void>();
const transcriptions = new Map<string, Waiting<string>>();
let state: SpeechModelState = {
  engineStatus: 'idle',
  runtimeConfig: null,
  loadingMessage: null,
  progressItems: [],
};
let worker: Worker | null = null;
let loading: (Waiting<void> & { promise: Promise<void> }) | null = null;
let silenceTimer: number | undefined;

export const readSpeechModel = () => state;

export function subscribeToSpeechModel(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

function set(change: Partial<SpeechModelState>): void {
  state = { ...state, ...change };
  for (const listener of listeners) listener();
}

/** Ends when the model can be used; whoever comes while it is on its way waits for the same load. */
export function loadSpeechModel(): Promise<void> {
  if (state.engineStatus === 'ready') return Promise.resolve();
  return (loading ?? beginLoad()).promise;
}

function beginLoad() {
  let waiting: Waiting<void> = { resolve: () => undefined, reject: () => undefined };
  const promise = new Promise<void>((resolve, reject) => {
    waiting = { resolve, reject };
  });
  // The sheet that asked may be gone when it fails.
  promise.catch(() => undefined);
  loading = { ...waiting, promise };
  set({ engineStatus: 'loading', progressItems: [] });
  watchForSilence();
  void chooseSpeechEngine().then((runtimeConfig) => {
    set({ runtimeConfig, loadingMessage: { code: 'preparing-model', model: runtimeConfig.modelId } });
    ask({ type: 'load', data: modelRequest() });
  });
  return loading;
}

export async function transcribeSpeech(audio: Float32Array<ArrayBuffer>): Promise<string> {
  const requestId = generateUuid();
  return await new Promise((resolve, reject) => {
    transcriptions.set(requestId, { resolve, reject });
    watchForSilence();
    ask({ type: 'run', data: { ...modelRequest(), audio, requestId } }, [audio.buffer]);
  });
}

/** A graphics processor hears faster, where the device lets us have one. */
export async function chooseSpeechEngine(): Promise<SpeechRuntimeConfig> {
  const { gpu } = navigator as { gpu?: { requestAdapter: () => Promise<unknown> } };
  const adapter = await gpu?.requestAdapter().catch(() => null);
  return adapter ? webgpuSpeechEngine : wasmSpeechEngine;
}

function modelRequest(): SpeechModelRequest {
  const { modelId, device } = state.runtimeConfig ?? wasmSpeechEngine;
  const language = voiceInputConfig.recognition.whisperLanguage;
  return { modelId, device: device === 'webgpu' ? 'webgpu' : 'wasm', language };
}

function ask(request: SpeechWorkerRequest, transferred: Transferable[] = []): void {
  worker ??= startWorker();
  worker.postMessage(request, transferred);
}

function startWorker(): Worker {
  const started = new Worker(new URL('./speech-worker.ts', import.meta.url), { type: 'module' });
  started.onmessage = ({ data }: MessageEvent<SpeechWorkerReply>) => take(data);
  started.onerror = ({ message }) => giveUp('worker-failed', message || null);
  return started;
}

function take(reply: SpeechWorkerReply): void {
  switch (reply.status) {
    case 'loading':
      set({
        engineStatus: 'loading',
        loadingMessage:
          reply.step === 'warming-model'
            ? { code: 'warming-model' }
            : { code: 'preparing-model', model: reply.model },
      });
      break;
    case 'initiate':
      setProgress(reply.file, { progress: null, total: null });
      break;
    case 'progress':
      setProgress(reply.file, { progress: reply.progress, total: reply.total });
      break;
    case 'done':
      set({ progressItems: state.progressItems.filter(({ file }) => file !== reply.file) });
      break;
    case 'ready':
      set({ engineStatus: 'ready' });
      endLoad()?.resolve();
      break;
    case 'complete':
      endTranscription(reply.requestId)?.resolve(reply.result.text);
      break;
    case 'error': {
      const error = new SpeechEngineLoadError(reply.code, reply.diagnostic);
      if (reply.code === 'transcription-failed') endTranscription(reply.requestId)?.reject(error);
      else {
        set({ engineStatus: 'error' });
        endLoad()?.reject(error);
      }
    }
  }
  watchForSilence();
}

function setProgress(file: string, { progress, total }: Omit<ModelProgressItem, 'file'>): void {
  const item = { file, progress: clampModelProgress(progress), total: positiveTotalOrNull(total) };
  const isKnown = state.progressItems.some((known) => known.file === file);
  set({
    progressItems: isKnown
      ? state.progressItems.map((known) =>
          known.file === file ? { ...item, total: item.total ?? known.total } : known,
        )
      : [...state.progressItems, item],
  });
}

const clampModelProgress = (progress: number | null) =>
  progress !== null && Number.isFinite(progress) ? Math.min(100, Math.max(0, progress)) : null;

const positiveTotalOrNull = (total: number | null) =>
  total !== null && Number.isFinite(total) && total > 0 ? total : null;

function endLoad() {
  const ended = loading;
  loading = null;
  return ended;
}

function endTranscription(requestId: string) {
  const ended = transcriptions.get(requestId);
  transcriptions.delete(requestId);
  return ended;
}

function watchForSilence(): void {
  window.clearTimeout(silenceTimer);
  if (!loading && transcriptions.size === 0) return;
  silenceTimer = window.setTimeout(() => giveUp('worker-silent', null), longestSilenceMs);
}

/** The next load begins with a worker of its own. */
function giveUp(code: string, diagnostic: string | null): void {
  window.clearTimeout(silenceTimer);
  worker?.terminate();
  worker = null;
  const error = new SpeechEngineLoadError(code, diagnostic);
  set({ engineStatus: 'error' });
  endLoad()?.reject(error);
  for (const requestId of transcriptions.keys()) endTranscription(requestId)?.reject(error);
}
