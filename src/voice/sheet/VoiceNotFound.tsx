import { formatNumber } from '../../domain/format/numbers';
import { Button } from '../../ui/Button';
import { useLocale } from '../../ui/LocaleProvider';
import { useText } from '../../ui/use-text';
import type { VoiceDecision } from '../match/voice-decision';
import { voiceInputConfig } from '../voice-settings';
import { translateSalesVoiceText } from '../voice-texts';
import { isBusyWith, type VoiceInput } from './use-voice-input';
import { VoiceMatchRow } from './VoiceChoice';

/** Nothing was added: why, and what to say instead. */
export function VoiceNotFound({ voice, decision }: { voice: VoiceInput; decision: VoiceDecision }) {
  const t = useText(translateSalesVoiceText);
  const { locale } = useLocale();
  const { blockedUnavailable, command, topMatch } = decision;
  const reason = blockedUnavailable
    ? 'unavailable'
    : command.quantitySource === 'rejected'
      ? 'quantityRejected'
      : 'notFound';
  const max = formatNumber(voiceInputConfig.parser.maxQuantity, locale);
  return (
    <>
      <section className="pt-3 pb-4">
        <div role="status">
          <h3 className="text-heading">{t(`salesVoice.${reason}.title`)}</h3>
          <p className="mt-1 mb-3 text-ink-muted text-pretty">
            {t(`salesVoice.${reason}.description`, { max })}
          </p>
        </div>
        <Button look="secondary" disabled={isBusyWith(voice)} onClick={voice.retry} className="w-full">
          {t('salesVoice.action.retry')}
        </Button>
      </section>
      {topMatch && (
        <section className="-mx-4 border-t-8 border-page pt-3">
          <h3 className="px-4 text-small text-ink-muted">
            {t(`salesVoice.match.section.${blockedUnavailable ? 'requested' : 'closest'}`)}
          </h3>
          <VoiceMatchRow match={topMatch} decision={decision} />
        </section>
      )}
    </>
  );
}
