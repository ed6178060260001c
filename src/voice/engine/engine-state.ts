/*
 * Keeps an engine's state as a snapshot that is replaced at each change, and tells subscribers
 * about it. Engines start from the idle values and initial diagnostics given here, feed changes in
 * through `set`, and hand finished segments to `showResult`, which shows them for a while by means
 * of a timer. `buildSpeechSegment` makes such a segment from what was heard.
 */
import { generateUuid } from '../../domain/records/ids';
import type { SpeechDiagnostics, SpeechEngineState, SpeechSegment } from '../speech-engine';
import { voiceInputConfig, voiceResultDisplayMs } from '../voice-settings';

export const idleEngineState: Omit<SpeechEngineState, 'diagnostics'> = {
  engineStatus: 'idle',
  phase: 'idle',
  isListening: false,
  isSpeechDetected: false,
  level: 0,
  transcript: '',
  latestSegment: null,
  progressItems: [],
  loadingMessage: null,
  errorMessage: null,
  runtimeConfig: null,
};

const { primaryLocale, fallbackLocales, whisperLanguage } = voiceInputConfig.recognition;

/**
 * Leaves out the path, the support status and whether availability was checked; the engine adds
 * those itself.
 */
export const initialDiagnostics = {
  requestedLocale: primaryLocale,
  actualLocale: primaryLocale,
  fallbackLocales,
  whisperLanguage,
  usingOnDevice: false,
  modelDownloadRecommended: false,
  biasPhrasesCount: 0,
  lastErrorCode: null,
  lastErrorDiagnostic: null,
  alternativesCount: 0,
} as const satisfies Partial<SpeechDiagnostics>;

type StateChange = Partial<Omit<SpeechEngineState, 'diagnostics'>>;

export interface EngineStateHolder {
  read: () => SpeechEngineState;
  subscribe: (onChange: () => void) => () => void;
  set: (change: StateChange, diagnostics?: Partial<SpeechDiagnostics>) => void;
  /** Shown for a moment, then the microphone's own phase again. */
  showResult: (segment: SpeechSegment) => void;
  forgetResult: () => void;
}

export function holdEngineState(initial: SpeechEngineState): EngineStateHolder {
  const listeners = new Set<() => void>();
  let state = initial;
  let resultTimer: number | undefined;

  function set(change: StateChange, diagnostics?: Partial<SpeechDiagnostics>): void {
    // A new object each time, so snapshots already read do not change. Diagnostics are merged one
    // level deeper, since a plain spread would lose the fields not named in the change.
    state = {
      ...state,
      ...change,
      ...(diagnostics && { diagnostics: { ...state.diagnostics, ...diagnostics } }),
    };
    // The level moves ten times a second; whoever shows it looks for himself.
    if (Object.keys(change).join() === 'level') return;
    // `{ level: 0.3 }` ends above without a call; `{ level: 0, phase: 'idle' }` and even an empty
    // change get here.
    for (const listener of listeners) listener();
  }

  return {
    read: () => state,
    subscribe: (onChange) => {
      listeners.add(onChange);
      return () => listeners.delete(onChange);
    },
    set,
    showResult: (latestSegment) => {
      set(
        { phase: 'result', transcript: latestSegment.text, latestSegment },
        {
          alternativesCount: latestSegment.alternatives.length,
          lastErrorCode: null,
          lastErrorDiagnostic: null,
        },
      );
      // Without this, the timer of an earlier result would cut short the display of the next.
      window.clearTimeout(resultTimer);
      resultTimer = window.setTimeout(() => {
        // The phase may have moved on meanwhile, by a partial result for instance, and is then
        // left alone. Transcript and segment stay in any case.
        if (state.phase === 'result') set({ phase: state.isListening ? 'listening' : 'idle' });
      }, voiceResultDisplayMs);
    },
    // Stops the timer only; the caller sets the phase.
    forgetResult: () => window.clearTimeout(resultTimer),
  };
}

interface HeardPhrase {
  rawText: string;
  alternatives: readonly string[];
  startedAt: number;
  endedAt: number;
}

/** Null when nothing was understood. */
export function buildSpeechSegment({ rawText, alternatives, ...times }: HeardPhrase): SpeechSegment | null {
  const text = rawText.trim();
  if (!text) return null;
  // `rawText` keeps its outer spaces. Should the end lie before the start, say 1,000 against
  // 1,500, the duration is 0 and not −500.
  return {
    id: generateUuid(),
    text,
    rawText,
    alternatives: alternatives.filter((alternative) => alternative.trim() !== ''),
    ...times,
    durationMs: Math.max(0, times.endedAt - times.startedAt),
  };
}
