// For tests: an engine that hears what the test says.

import type { CreateSpeechEngine, SpeechEngineState } from '../speech-engine';
import { holdEngineState, idleEngineState, initialDiagnostics } from './engine-state';

/**
 * The test's side and the engine's side of one shared state: what is said or set here is what the
 * engine's readers see.
 */
export interface FakeSpeech {
  createEngine: CreateSpeechEngine;
  say: (text: string, ...alternatives: string[]) => void;
  set: (change: Partial<Omit<SpeechEngineState, 'diagnostics'>>) => void;
  read: () => SpeechEngineState;
}

/**
 * The state is made here and not in `createEngine`, so engines created from one fake share it, and
 * a test can prepare it before any is created.
 */
export function fakeSpeech(): FakeSpeech {
  const { read, subscribe, set } = holdEngineState({
    ...idleEngineState,
    engineStatus: 'ready',
    diagnostics: {
      ...initialDiagnostics,
      path: 'whisper',
      supportStatus: 'supported',
      availabilityChecked: true,
    },
  });
  let isConnected = false;
  let segments = 0;
  // `isListening` needs a connection as well; the phase follows the request alone.
  const listen = (isListening: boolean) =>
    set({ isListening: isListening && isConnected, phase: isListening ? 'listening' : 'idle' });
  return {
    createEngine: () => ({
      readState: read,
      subscribe,
      connect: () => {
        isConnected = true;
        return () => {
          listen(false);
          isConnected = false;
        };
      },
      start: async () => listen(true),
      stop: async () => listen(false),
      toggle: async () => listen(!read().isListening),
      clearTranscript: () => set({ transcript: '', latestSegment: null }),
    }),
    say(text, ...alternatives) {
      // Counted ids, "1", "2" and so on, keep the same words said twice apart as two segments.
      segments += 1;
      const times = { startedAt: 0, endedAt: 0, durationMs: 0 };
      const latestSegment = { id: String(segments), text, rawText: text, alternatives, ...times };
      // Works without a start or a connection, and leaves the phase as it is: no "result" phase,
      // no timer.
      set({ transcript: text, latestSegment });
    },
    set,
    read,
  };
}
