// What a speech engine gives whoever listens with it: the phone's own recogniser and the model on the device alike.
import type { SpeechRuntimeConfig } from './voice-settings';

export type EngineStatus = 'idle' | 'loading' | 'ready' | 'error';
export type SpeechPhase = 'idle' | 'processing' | 'listening' | 'result' | 'error';

/** What an engine has to say; `runtimeMessageText` puts it into words. */
export type RuntimeMessage = { code: 'preparing-model'; model: string } | { code: RuntimeMessageCode };

export type RuntimeMessageCode =
  | 'warming-model'
  | 'android-checking-russian'
  | 'android-starting-russian'
  | 'android-model-download'
  | 'microphone-permission-denied'
  | 'microphone-not-found'
  | 'browser-microphone-unsupported'
  | 'recording-unsupported'
  | 'audio-unavailable'
  | 'microphone-start-failed'
  | 'audio-processing-failed'
  | 'local-recognition-failed'
  | 'android-audio-failed'
  | 'android-network-failed'
  | 'android-service-failed'
  | 'android-rate-limited'
  | 'android-recognizer-unavailable'
  | 'russian-language-not-supported'
  | 'russian-language-unavailable'
  | 'android-support-check-failed'
  | 'android-download-monitor-failed'
  | 'android-recognition-failed';

/** One phrase, heard to its end. */
export interface SpeechSegment {
  id: string;
  /** Trimmed, never empty. */
  text: string;
  rawText: string;
  /** What else it may have been, the likeliest first. */
  alternatives: readonly string[];
  /** Epoch milliseconds, as `endedAt`. */
  startedAt: number;
  endedAt: number;
  durationMs: number;
}

/** One file of the model on its way to the device. */
export interface ModelProgressItem {
  file: string;
  /** 0 to 100, null while it is not known. */
  progress: number | null;
  total: number | null;
}

export interface SpeechDiagnostics {
  path: 'android-native' | 'whisper';
  requestedLocale: string;
  actualLocale: string;
  fallbackLocales: readonly string[];
  whisperLanguage: string;
  supportStatus: string;
  availabilityChecked: boolean;
  usingOnDevice: boolean;
  modelDownloadRecommended: boolean;
  biasPhrasesCount: number;
  lastErrorCode: string | null;
  lastErrorDiagnostic: string | null;
  alternativesCount: number;
}

export interface SpeechEngineState {
  /** Whether the recogniser or its model can be used. */
  engineStatus: EngineStatus;
  /** What it is doing now. */
  phase: SpeechPhase;
  /** The microphone is open. */
  isListening: boolean;
  isSpeechDetected: boolean;
  /** How loud it is, 0 to 1. It changes ten times a second, so a new level alone is told to nobody. */
  level: number;
  /** What has been heard of the phrase so far, then the whole phrase. */
  transcript: string;
  latestSegment: SpeechSegment | null;
  progressItems: readonly ModelProgressItem[];
  loadingMessage: RuntimeMessage | null;
  errorMessage: RuntimeMessage | null;
  runtimeConfig: SpeechRuntimeConfig | null;
  diagnostics: SpeechDiagnostics;
}

export interface SpeechEngine {
  /** The same object until something changes. */
  readState: () => SpeechEngineState;
  subscribe: (onChange: () => void) => () => void;
  /**
   * Gets ready to listen, and says in its answer how to end that: no microphone stays open. An engine may be connected
   * again after its end; unconnected it does nothing.
   */
  connect: () => () => void;
  start: () => Promise<void>;
  /** Answers once the microphone is closed, or is as good as closed. */
  stop: () => Promise<void>;
  toggle: () => Promise<void>;
  /** Forgets the transcript and the latest segment. */
  clearTranscript: () => void;
}

export interface SpeechEngineOptions {
  /** Phrases that the recogniser should favour, asked for at each start; a running session keeps its own. */
  biasPhrases?: () => readonly string[];
}

/** Makes an engine without touching the microphone yet. */
export type CreateSpeechEngine = (options: SpeechEngineOptions) => SpeechEngine;
