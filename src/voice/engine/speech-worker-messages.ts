import type { ProgressInfo } from '@huggingface/transformers';
import type { SpeechRuntimeConfig } from '../voice-settings';

export interface SpeechModelRequest {
  modelId: string;
  device: Exclude<SpeechRuntimeConfig['device'], 'native'>;
  language: string;
}

export type SpeechWorkerRequest =
  | { type: 'load'; data: SpeechModelRequest }
  /** The samples are mono, at 16,000 a second. */
  | { type: 'run'; data: SpeechModelRequest & { audio: Float32Array; requestId: string } };

export type SpeechWorkerReply =
  | { status: 'loading'; step: 'preparing-model'; model: string }
  | { status: 'loading'; step: 'warming-model' }
  /** What the runtime tells of the files that it fetches. */
  | ProgressInfo
  /** A load has ended. The runtime says the same as soon as the model stands, before it is warm. */
  | { status: 'ready' }
  | { status: 'complete'; requestId: string; result: { text: string }; durationMs: number }
  | { status: 'error'; code: 'model-load-failed'; diagnostic: string | null }
  | { status: 'error'; code: 'transcription-failed'; diagnostic: string | null; requestId: string };
