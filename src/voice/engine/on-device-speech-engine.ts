import type { CreateSpeechEngine, RuntimeMessageCode } from '../speech-engine';
import { captureErrorMessage } from './capture-failure';
import { buildSpeechSegment, holdEngineState, idleEngineState, initialDiagnostics } from './engine-state';
import { type Microphone, openMicrophone, type RecordedPhrase } from './microphone';
import { restSharedAudioContext } from './prewarm-microphone';
import { decodeSegmentAudio } from './segment-audio';
import {
  loadSpeechModel,
  readSpeechModel,
  SpeechEngineLoadError,
  subscribeToSpeechModel,
  transcribeSpeech,
} from './speech-model';

/** From the tap on the microphone to its end. */
interface Listening {
  microphone: Microphone | null;
  /** Phrases are understood one after another, in the order in which they were said. */
  queue: RecordedPhrase[];
  isTranscribing: boolean;
}

/** The published speech model, run on this device. */
export const onDeviceSpeechEngine: CreateSpeechEngine = () => {
  const state = holdEngineState({
    ...idleEngineState,
    ...readSpeechModel(),
    diagnostics: {
      ...initialDiagnostics,
      path: 'whisper',
      supportStatus: 'supported',
      availabilityChecked: true,
    },
  });
  let isConnected = false;
  let listening: Listening | null = null;

  function fail(code: RuntimeMessageCode, lastErrorCode: string, lastErrorDiagnostic: string | null): void {
    state.set({ phase: 'error', errorMessage: { code } }, { lastErrorCode, lastErrorDiagnostic });
  }

  function end(): void {
    listening?.microphone?.close();
    listening = null;
    state.forgetResult();
    state.set({ phase: 'idle', isListening: false, isSpeechDetected: false, level: 0 });
  }

  async function start(): Promise<void> {
    if (!isConnected || listening) return;
    const own: Listening = { microphone: null, queue: [], isTranscribing: false };
    listening = own;
    state.set({ phase: 'processing', errorMessage: null });
    try {
      await loadSpeechModel();
      if (listening !== own) return;
      const microphone = await openMicrophone({
        onLevel: (level) => state.set({ level }),
        onSpeechDetected: (isSpeechDetected) => state.set({ isSpeechDetected }),
        onPhrase: (phrase) => {
          own.queue.push(phrase);
          if (listening === own) void transcribeQueue(own);
        },
        onLost: () => {
          if (listening !== own) return;
          end();
          fail('microphone-start-failed', 'microphone-lost', null);
        },
      });
      if (listening !== own) {
        microphone.close();
        // It has woken the sound again, after the sheet was closed.
        if (!isConnected) void restSharedAudioContext();
        return;
      }
      own.microphone = microphone;
      state.set({ phase: 'listening', isListening: true, errorMessage: null });
    } catch (error) {
      if (listening !== own) return;
      end();
      if (error instanceof SpeechEngineLoadError) {
        fail('local-recognition-failed', error.code, error.diagnostic);
      } else {
        const { code, diagnostic } = captureErrorMessage(error);
        fail(code, code, diagnostic);
      }
    }
  }

  async function transcribeQueue(own: Listening): Promise<void> {
    if (own.isTranscribing) return;
    own.isTranscribing = true;
    for (let phrase = own.queue.shift(); phrase && listening === own; phrase = own.queue.shift()) {
      state.set({ phase: 'processing' });
      await transcribe(own, phrase);
    }
    own.isTranscribing = false;
    if (listening === own && state.read().phase === 'processing') state.set({ phase: 'listening' });
  }

  async function transcribe(
    own: Listening,
    { recording, startedAt, endedAt }: RecordedPhrase,
  ): Promise<void> {
    if (!own.microphone) return;
    const samples = await decodeSegmentAudio(
      recording,
      (endedAt - startedAt) / 1_000,
      own.microphone.audioContext,
    ).catch((error: unknown) => {
      const { diagnostic } = captureErrorMessage(error);
      if (listening === own) fail('audio-processing-failed', 'audio-processing-failed', diagnostic);
    });
    if (!samples || listening !== own) return;
    try {
      const rawText = await transcribeSpeech(samples);
      const segment = buildSpeechSegment({ rawText, alternatives: [rawText], startedAt, endedAt });
      if (!segment || listening !== own) return;
      state.set({ errorMessage: null });
      state.showResult(segment);
    } catch (error) {
      const { code = 'transcription-failed', diagnostic = null } =
        error instanceof SpeechEngineLoadError ? error : {};
      if (listening === own) fail('local-recognition-failed', code, diagnostic);
    }
  }

  return {
    readState: state.read,
    subscribe: state.subscribe,
    connect: () => {
      isConnected = true;
      const takeModel = () => state.set(readSpeechModel());
      takeModel();
      const forgetModel = subscribeToSpeechModel(takeModel);
      return () => {
        forgetModel();
        end();
        isConnected = false;
        void restSharedAudioContext();
      };
    },
    start,
    stop: async () => end(),
    toggle: async () => (listening ? end() : await start()),
    clearTranscript: () => state.set({ transcript: '', latestSegment: null }),
  };
};
