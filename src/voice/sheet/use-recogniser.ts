// The speech engine for as long as the sheet is open: it listens only while somebody can see that it does.
import { useEffect, useMemo, useRef, useState, useSyncExternalStore } from 'react';
import type { VariantPickerRow } from '../../catalog/variant-picker-rows';
import { keepScreenAwake } from '../../platform/screen-awake';
import { useLatest } from '../../ui/use-latest';
import { voiceBiasPhrases } from '../match/voice-catalog';
import type { CreateSpeechEngine, SpeechEngineState } from '../speech-engine';

export interface Recogniser {
  speech: SpeechEngineState;
  start: () => Promise<void>;
  stop: () => Promise<void>;
  toggle: () => Promise<void>;
  /** Forgets what was said, unless something new has been said since. */
  forgetSegment: (segmentId: string | null) => void;
}

export function useRecogniser({
  createEngine,
  rows,
  startsItself,
}: {
  createEngine: CreateSpeechEngine;
  rows: readonly VariantPickerRow[];
  startsItself: boolean;
}): Recogniser {
  const latestRows = useLatest(rows);
  const [engine] = useState(() => createEngine({ biasPhrases: () => voiceBiasPhrases(latestRows.current) }));
  const speech = useSyncExternalStore(engine.subscribe, engine.readState);
  useEffect(() => engine.connect(), [engine]);

  /** Null until it was first asked to listen. Whoever has stopped it starts it again himself. */
  const isWanted = useRef<boolean | null>(null);
  const operations = useMemo(() => {
    const start = () => {
      isWanted.current = true;
      return engine.start();
    };
    const stop = () => {
      isWanted.current = false;
      return engine.stop();
    };
    return {
      start,
      stop,
      toggle: () => {
        isWanted.current = !engine.readState().isListening;
        return engine.toggle();
      },
      forgetSegment: (segmentId: string | null) => {
        if (engine.readState().latestSegment?.id === segmentId) engine.clearTranscript();
      },
    };
  }, [engine]);

  useEffect(() => {
    if (startsItself && isWanted.current !== false) void operations.start();
  }, [startsItself, operations]);

  // A locked phone hears nothing, whatever the recogniser says; when it is seen again it listens again.
  useEffect(() => {
    let wasOn = false;
    const onVisibilityChange = () => {
      const { isListening, phase } = engine.readState();
      if (document.visibilityState === 'visible') {
        if (wasOn && isWanted.current) void engine.start();
      } else {
        wasOn = isListening || (isWanted.current === true && phase === 'processing');
        if (wasOn) void engine.stop();
      }
    };
    document.addEventListener('visibilitychange', onVisibilityChange);
    return () => document.removeEventListener('visibilitychange', onVisibilityChange);
  }, [engine]);
  useEffect(() => (speech.isListening ? keepScreenAwake() : undefined), [speech.isListening]);

  return { speech, ...operations };
}
