import { type PluginListenerHandle, registerPlugin } from '@capacitor/core';

export interface SpeechRecognitionOptions {
  language: string;
  fallbackLanguages: readonly string[];
  preferOffline: boolean;
  useOnDevice: boolean;
  /** Phrases that the recogniser should favour. */
  biasStrings: readonly string[];
}

export interface SpeechAvailability {
  available: boolean;
  supportStatus?: string;
  errorCode?: string | null;
  errorMessage?: string | null;
  requestedLocale?: string | null;
  actualLocale?: string | null;
  usingOnDevice?: boolean;
  onDeviceAvailable?: boolean;
  modelDownloadRecommended?: boolean;
}

export interface SpeechSessionOptions extends SpeechRecognitionOptions {
  sessionId: string;
  continuous: boolean;
  maxResults: number;
  restartDelayMs: number;
  autoDownloadModel: boolean;
}

export interface SpeechSession {
  requestedLocale?: string | null;
  actualLocale?: string | null;
  usingOnDevice?: boolean;
}

interface SpeechEvent {
  /** Events of an earlier session may still arrive after a new one has begun. */
  sessionId?: string;
}

export interface SpeechEvents {
  statusChange: SpeechEvent & { state: string };
  partialResult: SpeechEvent & { text: string; alternatives?: string[] };
  finalResult: SpeechEvent & { text: string; alternatives?: string[]; startedAt?: number; endedAt?: number };
  speechError: SpeechEvent & { code?: string; message?: string; retryable?: boolean };
}

export interface NativeSpeechPlugin {
  getAvailability(options: SpeechRecognitionOptions): Promise<SpeechAvailability>;
  downloadLanguageModel(options: SpeechRecognitionOptions): Promise<void>;
  startListening(options: SpeechSessionOptions): Promise<SpeechSession>;
  stopListening(): Promise<void>;
  addListener<Name extends keyof SpeechEvents>(
    eventName: Name,
    listener: (event: SpeechEvents[Name]) => void,
  ): Promise<PluginListenerHandle>;
}

/** The phone's own recogniser; only the Android shell answers its calls. */
export const NativeSpeech = registerPlugin<NativeSpeechPlugin>('NativeSpeech');
