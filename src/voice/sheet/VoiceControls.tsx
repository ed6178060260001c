import { Badge } from '../../ui/Badge';
import { Button } from '../../ui/Button';
import { useText } from '../../ui/use-text';
import { MicrophoneButton } from '../MicrophoneButton';
import { nativeSpeechRuntime } from '../voice-settings';
import { type SalesVoiceTextKey, translateSalesVoiceText } from '../voice-texts';
import { isBusyWith, type VoiceInput } from './use-voice-input';

interface VoiceStatus {
  tone: 'action' | 'warning' | 'neutral';
  label: SalesVoiceTextKey;
}

/** The microphone, large enough for a thumb that holds jeans, and beside it the way out. */
export function VoiceControls({ voice, isReady }: { voice: VoiceInput; isReady: boolean }) {
  const t = useText(translateSalesVoiceText);
  const { speech, isChoosing, isPausing } = voice;
  const isHeld = isBusyWith(voice);
  const isBusy = !isReady || speech.phase === 'processing' || speech.engineStatus === 'loading' || isHeld;
  const microphoneLabel = speech.isListening ? 'stop' : isBusy ? 'busy' : 'start';
  const status = voiceStatusOf(voice, isReady);
  return (
    <section className="flex items-center gap-4 pb-3">
      <div className="min-w-0 flex-1">
        <div role="status" aria-live="polite" className="min-h-5.5">
          {status && <Badge tone={status.tone}>{t(status.label)}</Badge>}
        </div>
        <h3 className="mt-1 font-medium">{t('salesVoice.prompt.title')}</h3>
        <Button look="text" disabled={isHeld} onClick={voice.chooseManually} className="text-left">
          {t('salesVoice.action.chooseManually')}
        </Button>
      </div>
      <div className="mr-1.5">
        <MicrophoneButton
          size="large"
          active={speech.isListening}
          busy={isBusy}
          danger={speech.phase === 'error'}
          disabled={isChoosing || isPausing || (!speech.isListening && isBusy)}
          ariaLabel={t(`salesVoice.microphone.${microphoneLabel}`)}
          onClick={voice.toggleMicrophone}
        />
      </div>
    </section>
  );
}

/** Null after a failure: its message says more. */
function voiceStatusOf({ speech, isAdding }: VoiceInput, isReady: boolean): VoiceStatus | null {
  const { engineStatus, phase, isListening, runtimeConfig } = speech;
  if (!isReady) return { tone: 'warning', label: 'salesVoice.state.productsLoading' };
  if (engineStatus === 'error' || phase === 'error') return null;
  if (engineStatus === 'loading') {
    const isNative = runtimeConfig?.device === nativeSpeechRuntime.device;
    return {
      tone: 'warning',
      label: isNative ? 'salesVoice.state.recognitionPreparing' : 'salesVoice.state.modelLoading',
    };
  }
  if (phase === 'processing' || isAdding) return { tone: 'warning', label: 'salesVoice.state.processing' };
  return isListening
    ? { tone: 'action', label: 'salesVoice.state.listening' }
    : { tone: 'neutral', label: 'salesVoice.state.stopped' };
}
