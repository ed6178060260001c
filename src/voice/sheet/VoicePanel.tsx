// Everything in the voice sheet, from the top: what the recogniser does, what it heard, what came of it.
import { useEffect, useLayoutEffect, useRef } from 'react';
import { isAndroidApp } from '../../platform/native-shell';
import { Alert } from '../../ui/Alert';
import { useLocale } from '../../ui/LocaleProvider';
import { showWhole } from '../../ui/show-whole';
import { classNames } from '../../ui/styles';
import { useText } from '../../ui/use-text';
import { androidSpeechEngine } from '../engine/android-speech-engine';
import { onDeviceSpeechEngine } from '../engine/on-device-speech-engine';
import type { CreateSpeechEngine } from '../speech-engine';
import { runtimeMessageText, translateSalesVoiceText } from '../voice-texts';
import { ModelProgress } from './ModelProgress';
import { useVoiceInput, type VoiceInput, type VoiceInputProps } from './use-voice-input';
import { VoiceChoice } from './VoiceChoice';
import { VoiceControls } from './VoiceControls';
import { VoiceNotFound } from './VoiceNotFound';
import { VoicePhrase } from './VoicePhrase';
import { AddedNote, VoiceProductPanel } from './VoiceProductPanel';
import { voiceRuntimeText } from './voice-wording';

/** What the sheet around the panel has to know of it. */
export interface VoiceSheetFrame {
  /** It can't be closed just now. */
  isHeld: boolean;
  /** What is folded away once the first phrase is there. */
  guidance: string | null;
}

export interface VoicePanelProps extends VoiceInputProps {
  isClosing: boolean;
  onFrameChange: (frame: VoiceSheetFrame) => void;
  createEngine?: CreateSpeechEngine;
}

export function VoicePanel({
  isClosing,
  onFrameChange,
  createEngine = isAndroidApp() ? androidSpeechEngine : onDeviceSpeechEngine,
  ...props
}: VoicePanelProps) {
  const t = useText(translateSalesVoiceText);
  const { locale } = useLocale();
  const { rows, isReady } = props;
  const voice = useVoiceInput({ ...props, createEngine, isClosing });
  const { speech, decision, added } = voice;
  const understood = decision ?? added?.decision ?? null;
  const phrase = speech.transcript || understood?.transcript || null;
  const guidance = [
    t('salesVoice.prompt.examples'),
    t('salesVoice.capability.russianOnly'),
    speech.runtimeConfig && voiceRuntimeText(speech.runtimeConfig, locale),
  ]
    .filter(Boolean)
    .join(' ');
  const isHeld = voice.isAdding || voice.isChoosing;
  useEffect(
    () => onFrameChange({ isHeld, guidance: phrase ? guidance : null }),
    [onFrameChange, isHeld, guidance, phrase],
  );

  return (
    <div className="@container flex min-h-[calc(var(--sheet-room)-20px-2.75rem-16px-env(safe-area-inset-bottom))] flex-col">
      <VoiceControls voice={voice} isReady={isReady} />
      {!phrase && <p className="pb-3 text-small text-pretty text-ink-muted">{guidance}</p>}
      {!isReady && (
        <p role="status" className="pb-3 text-ink-muted">
          {t('salesVoice.products.preparing')}
        </p>
      )}
      {isReady && rows.length === 0 && <p className="pb-3 text-ink-muted">{t('salesVoice.empty')}</p>}
      {speech.engineStatus === 'loading' && <ModelProgress speech={speech} />}
      {phrase && (
        <VoicePhrase
          phrase={phrase}
          command={phrase === understood?.transcript ? understood.command : null}
        />
      )}
      <VoiceOutcome voice={voice} />
      <VoiceErrors voice={voice} floats={phrase !== null} />
    </div>
  );
}

function VoiceOutcome({ voice }: { voice: VoiceInput }) {
  const { decision, added } = voice;
  if (decision?.kind === 'auto-add' && decision.topMatch) {
    return (
      <VoiceProductPanel
        match={decision.topMatch}
        decision={decision}
        state={voice.isAdding ? 'adding' : 'recognised'}
      />
    );
  }
  if (decision === null) return added && <VoiceProductPanel {...added} state="added" />;
  return (
    <>
      {decision.kind === 'needs-selection' ? (
        <VoiceChoice voice={voice} decision={decision} />
      ) : (
        <VoiceNotFound voice={voice} decision={decision} />
      )}
      {added && <AddedNote {...added} />}
    </>
  );
}

/**
 * Beside goods it floats over the lower edge, so that nothing moves under the finger. With large text it would hide the
 * microphone: then it stands above everything.
 */
function VoiceErrors({ voice, floats }: { voice: VoiceInput; floats: boolean }) {
  const { speech, addError, decision } = voice;
  const t = useText(translateSalesVoiceText);
  const { locale } = useLocale();
  const message = speech.errorMessage
    ? runtimeMessageText(locale, speech.errorMessage)
    : addError &&
      t(addError === 'pack-missing' ? 'salesVoice.error.packMissing' : 'salesVoice.error.addFailed');
  const alert = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another phrase may end with the same message
  useLayoutEffect(() => showWhole(alert.current), [message, decision]);
  if (!message) return null;
  const lacksModel =
    speech.engineStatus === 'error' && speech.errorMessage?.code === 'local-recognition-failed';
  return (
    <div
      className={classNames(
        floats && 'sticky bottom-0 flex h-0 flex-col justify-end',
        floats && '@max-[16rem]:static @max-[16rem]:order-first @max-[16rem]:h-auto @max-[16rem]:pb-3',
      )}
    >
      <Alert ref={alert} className={floats ? 'shadow-toast' : undefined}>
        {message} {lacksModel && t('salesVoice.model.needsInternet')}
      </Alert>
    </div>
  );
}
