// From what was heard to a line of the sale.
import { useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import type { VariantPickerRow } from '../../catalog/variant-picker-rows';
import { lazily } from '../../domain/format/lazily';
import { useLocale } from '../../ui/LocaleProvider';
import { useLatest } from '../../ui/use-latest';
import { useSingleRun } from '../../ui/use-single-run';
import { asksForNothing } from '../command/spoken-command';
import { saysHowMany } from '../command/spoken-quantity';
import type { VoiceOptionMatch } from '../match/option-score';
import { addQuantitySaidLater } from '../match/quantity-said-later';
import { decideVoiceAlternatives } from '../match/voice-alternatives';
import { buildVoiceCatalogOptions } from '../match/voice-catalog';
import type { VoiceDecision } from '../match/voice-decision';
import type { CreateSpeechEngine, SpeechEngineState, SpeechSegment } from '../speech-engine';
import { useRecogniser } from './use-recogniser';
import { piecesToAdd } from './voice-wording';

/** What was said, and the goods that it came to. */
export interface VoiceProduct {
  variantId: string;
  colorNote: string | null;
  quantity: number;
}

export interface VoiceInputProps {
  rows: readonly VariantPickerRow[];
  /** The rows are those of the draft on the screen. */
  isReady: boolean;
  /** Adds a line to the draft; fails by rejecting. */
  onAddProduct: (product: VoiceProduct) => Promise<void>;
  /** Corrects the line that was added last. */
  onChangeQuantity: (product: VoiceProduct) => Promise<void>;
  onChooseManually: () => void;
}

export interface AddedProduct {
  match: VoiceOptionMatch;
  decision: VoiceDecision;
}

export type VoiceAddError = 'pack-missing' | 'add-failed';

export interface VoiceInput {
  speech: SpeechEngineState;
  decision: VoiceDecision | null;
  added: AddedProduct | null;
  addError: VoiceAddError | null;
  isAdding: boolean;
  isChoosing: boolean;
  /** The recogniser is being stopped, so that the seller can choose in peace. */
  isPausing: boolean;
  addMatch: (match: VoiceOptionMatch, decision: VoiceDecision) => Promise<void>;
  chooseManually: () => Promise<void>;
  retry: () => void;
  toggleMicrophone: () => void;
}

export function useVoiceInput({
  rows,
  isReady,
  onAddProduct,
  onChangeQuantity,
  onChooseManually,
  createEngine,
  isClosing,
}: VoiceInputProps & {
  createEngine: CreateSpeechEngine;
  /** What is heard while the sheet goes down is no longer meant for it. */
  isClosing: boolean;
}): VoiceInput {
  const { locale } = useLocale();
  const adding = useSingleRun();
  const choosing = useSingleRun();
  const pausing = useSingleRun();
  const [decision, setDecision] = useState<VoiceDecision | null>(null);
  const [added, setAdded] = useState<AddedProduct | null>(null);
  const [addError, setAddError] = useState<VoiceAddError | null>(null);
  const isOpen = useRef(true);
  const handledSegmentId = useRef<string | null>(null);
  const readOptions = useMemo(() => lazily(() => buildVoiceCatalogOptions(rows)), [rows]);
  const isLeaving = isClosing || choosing.isRunning;
  const latestLeaving = useLatest(isLeaving);
  // Only Russian is understood: whoever reads Uzbek says first that he is going to speak it.
  const { speech, start, stop, toggle, forgetSegment } = useRecogniser({
    createEngine,
    rows,
    startsItself: isReady && locale === 'ru' && !isLeaving,
  });

  useEffect(() => {
    isOpen.current = true;
    return () => {
      isOpen.current = false;
    };
  }, []);
  useEffect(() => {
    if (isClosing) void stop();
  }, [isClosing, stop]);

  const storeMatch = (store: typeof onAddProduct, match: VoiceOptionMatch, decided: VoiceDecision) =>
    adding.run(async () => {
      setAddError(null);
      try {
        const { option } = match;
        const quantity = piecesToAdd(decided, option);
        if (quantity === null) return setAddError('pack-missing');
        await store({ variantId: option.variantId, colorNote: option.colorNote, quantity });
        setAdded({ match, decision: decided });
        setDecision(null);
        forgetSegment(handledSegmentId.current);
        if (!latestLeaving.current) void start();
      } catch {
        setAddError('add-failed');
      }
    });

  const addMatch = (match: VoiceOptionMatch, decided: VoiceDecision) =>
    storeMatch(onAddProduct, match, decided);

  /** Goods that were just named without a quantity, or in packs of unknown size. */
  function findGoodsWithoutQuantity() {
    if (decision === null) {
      return added && !saysHowMany(added.decision.command) ? { ...added, store: onChangeQuantity } : null;
    }
    const { kind, topMatch: match } = decision;
    const lacksPieces = addError === 'pack-missing' && kind === 'auto-add' && match !== null;
    return lacksPieces ? { match, decision, store: onAddProduct } : null;
  }

  const takeUp = useEffectEvent((segment: SpeechSegment) => {
    if (segment.id === handledSegmentId.current) return;
    handledSegmentId.current = segment.id;
    const next = decideVoiceAlternatives([segment.text, ...segment.alternatives], readOptions());
    if (asksForNothing(next.command)) return;
    const waiting = next.kind === 'auto-add' ? null : findGoodsWithoutQuantity();
    const withQuantity = waiting && addQuantitySaidLater(waiting.match, waiting.decision, segment.text);
    if (withQuantity) return void storeMatch(waiting.store, waiting.match, withQuantity);
    setDecision(next);
    setAddError(null);
    if (next.kind === 'auto-add' && next.topMatch) void addMatch(next.topMatch, next);
    // Nothing more is heard while the seller chooses.
    if (next.kind === 'needs-selection') void pausing.run(stop);
  });
  const { latestSegment } = speech;
  const canTakeUp = isReady && !isLeaving && !adding.isRunning;
  useEffect(() => {
    if (canTakeUp && latestSegment) takeUp(latestSegment);
  }, [canTakeUp, latestSegment]);

  return {
    speech,
    decision,
    added,
    addError,
    isAdding: adding.isRunning,
    isChoosing: choosing.isRunning,
    isPausing: pausing.isRunning,
    addMatch,
    chooseManually: async () => {
      if (adding.isRunningNow() || pausing.isRunningNow()) return;
      await choosing.run(async () => {
        await stop();
        if (isOpen.current) onChooseManually();
      });
    },
    retry: () => {
      setDecision(null);
      setAddError(null);
      void start();
    },
    toggleMicrophone: () => {
      setAddError(null);
      void toggle();
    },
  };
}

/** Something is under way that was begun here: nothing else can be begun. */
export function isBusyWith({ isAdding, isChoosing, isPausing }: VoiceInput): boolean {
  return isAdding || isChoosing || isPausing;
}
