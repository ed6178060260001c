import { useLayoutEffect, useRef } from 'react';
import { Badge } from '../../ui/Badge';
import { useLocale } from '../../ui/LocaleProvider';
import { useText } from '../../ui/use-text';
import type { SpokenProductCommand } from '../command/spoken-command';
import { translateSalesVoiceText } from '../voice-texts';
import { formatVoiceUnitCount } from './voice-wording';

/** Did it hear me right? The phrase, and what it was taken for. */
export function VoicePhrase({ phrase, command }: { phrase: string; command: SpokenProductCommand | null }) {
  const t = useText(translateSalesVoiceText);
  const section = useRef<HTMLElement>(null);
  // Before an error shows itself, which matters more.
  useLayoutEffect(() => {
    if (command && section.current) showWhatFollows(section.current);
  }, [command]);
  return (
    <section ref={section} className="-mx-4 border-y-8 border-page px-4 pt-3 pb-4">
      <div className="text-small text-ink-muted">{t('salesVoice.transcript.last')}</div>
      <p lang="ru" className="text-phrase text-balance wrap-anywhere">
        {phrase}
      </p>
      {/* The place of the badges is kept: what stands below must not jump with every phrase. */}
      <div className="mt-2 flex min-h-4.5 flex-wrap gap-2">
        {command && <CommandBadges command={command} />}
      </div>
    </section>
  );
}

/** With large text what came of the phrase would stand below the fold. */
function showWhatFollows(phrase: HTMLElement): void {
  const isLow = phrase.getBoundingClientRect().bottom > window.innerHeight * 0.6;
  phrase.scrollIntoView({ block: isLow ? 'start' : 'nearest' });
}

function CommandBadges({ command }: { command: SpokenProductCommand }) {
  const t = useText(translateSalesVoiceText);
  const { locale } = useLocale();
  const { productQuery, quantity, quantityUnit, quantitySource, codeCandidates, attributes } = command;
  const [code] = codeCandidates;
  return (
    <>
      <Badge small>
        {t('salesVoice.command.query', {
          query: productQuery || t('salesVoice.command.queryUnknown'),
        })}
      </Badge>
      {quantitySource !== 'rejected' && (
        <Badge small tone={quantityUnit === 'packs' ? 'warning' : 'neutral'}>
          {t('salesVoice.command.quantity', {
            quantity: formatVoiceUnitCount(quantity, quantityUnit, locale),
          })}
        </Badge>
      )}
      {code && <Badge small>{t('salesVoice.command.code', { code })}</Badge>}
      {attributes.size && (
        <Badge small>{t('salesVoice.command.size', { size: attributes.size.toUpperCase() })}</Badge>
      )}
    </>
  );
}
