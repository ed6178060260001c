import { type AutomaticSpeechRecognitionPipeline, env, pipeline } from '@huggingface/transformers';
import type { SpeechModelRequest, SpeechWorkerReply, SpeechWorkerRequest } from './speech-worker-messages';

const speechModelRevision = '608c49e61301901684bc36cac8f74b95ff6b5a8e';

const speechDeviceOptions = {
  wasm: { device: 'wasm', dtype: 'q8' },
  webgpu: { device: 'webgpu', dtype: { encoder_model: 'fp32', decoder_model_merged: 'q4' } },
} as const;

env.allowLocalModels = false;
if (import.meta.env.VITE_MODEL_HUB) env.remoteHost = import.meta.env.VITE_MODEL_HUB;
// The recogniser's program comes with the app; by default it would be fetched from a public host.
if (env.backends.onnx.wasm) env.backends.onnx.wasm.wasmPaths = undefined;

const reply = (message: SpeechWorkerReply) => self.postMessage(message);

let held: { key: string; model: Promise<AutomaticSpeechRecognitionPipeline> } | null = null;

/** One model at a time. Whoever asks while it is being built waits for the same one. */
function loadModel({ modelId, device }: SpeechModelRequest): Promise<AutomaticSpeechRecognitionPipeline> {
  const key = `${device} ${modelId}`;
  if (held?.key === key) return held.model;
  const model = pipeline('automatic-speech-recognition', modelId, {
    ...speechDeviceOptions[device],
    revision: speechModelRevision,
    progress_callback: reply,
  });
  const own = { key, model };
  held = own;
  model.catch(() => {
    if (held === own) held = null;
  });
  return model;
}

async function transcribe(request: SpeechModelRequest, audio: Float32Array): Promise<string> {
  const model = await loadModel(request);
  const { text } = await model(audio, { task: 'transcribe', language: request.language, chunk_length_s: 20 });
  return text.trim();
}

async function load(request: SpeechModelRequest): Promise<void> {
  reply({ status: 'loading', step: 'preparing-model', model: request.modelId });
  try {
    await loadModel(request);
    if (request.device === 'webgpu') {
      reply({ status: 'loading', step: 'warming-model' });
      await transcribe(request, new Float32Array(16_000));
    }
    reply({ status: 'ready' });
  } catch (error) {
    reply({ status: 'error', code: 'model-load-failed', diagnostic: diagnosticOf(error) });
  }
}

async function run({
  audio,
  requestId,
  ...request
}: SpeechModelRequest & { audio: Float32Array; requestId: string }) {
  const startedAt = performance.now();
  try {
    const text = await transcribe(request, audio);
    reply({ status: 'complete', requestId, result: { text }, durationMs: performance.now() - startedAt });
  } catch (error) {
    reply({ status: 'error', code: 'transcription-failed', diagnostic: diagnosticOf(error), requestId });
  }
}

const diagnosticOf = (error: unknown) => (error instanceof Error && error.message.trim()) || null;

/** The model can't listen to two phrases at once. */
let turn = Promise.resolve();

self.onmessage = ({ data: { type, data } }: MessageEvent<SpeechWorkerRequest>) => {
  turn = turn.then(() => (type === 'load' ? load(data) : run(data)));
};
