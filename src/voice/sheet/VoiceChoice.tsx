import type { ReactNode } from 'react';
import { formatNumber } from '../../domain/format/numbers';
import { Badge } from '../../ui/Badge';
import { Button } from '../../ui/Button';
import { ButtonRow, ListRow } from '../../ui/ListRow';
import { useLocale } from '../../ui/LocaleProvider';
import { useText } from '../../ui/use-text';
import type { VoiceOptionMatch } from '../match/option-score';
import type { VoiceDecision } from '../match/voice-decision';
import { translateSalesVoiceText } from '../voice-texts';
import { isBusyWith, type VoiceInput } from './use-voice-input';
import { type VoiceMatchWording, wordVoiceMatch } from './voice-wording';

/** Which of these? The rows mostly differ by colour and size, so these are large. */
export function VoiceChoice({ voice, decision }: { voice: VoiceInput; decision: VoiceDecision }) {
  const t = useText(translateSalesVoiceText);
  return (
    <section className="-mx-4 divide-y divide-line">
      <div className="px-4 pt-3 pb-2">
        <div className="text-small text-ink-muted">{t('salesVoice.match.section.similar')}</div>
        <div className="flex flex-wrap items-center gap-x-3">
          <h3 role="status" className="flex-[1_1_8rem] text-heading text-balance">
            {t('salesVoice.selection.title')}
          </h3>
          <Button look="text" disabled={isBusyWith(voice)} onClick={voice.retry}>
            {t('salesVoice.selection.retry')}
          </Button>
        </div>
      </div>
      {decision.matches.map((match, index) => (
        <VoiceChoiceRow
          key={`${match.option.variantId} ${match.option.colorNote}`}
          match={match}
          decision={decision}
          position={index + 1}
          isDisabled={voice.isAdding}
          onChoose={() => voice.addMatch(match, decision)}
        />
      ))}
    </section>
  );
}

function VoiceChoiceRow({
  match,
  decision,
  position,
  isDisabled,
  onChoose,
}: {
  match: VoiceOptionMatch;
  decision: VoiceDecision;
  position: number;
  isDisabled: boolean;
  onChoose: () => void;
}) {
  const t = useText(translateSalesVoiceText);
  const { locale } = useLocale();
  const goods = wordVoiceMatch(match, decision, locale);
  return (
    <ButtonRow
      disabled={isDisabled}
      onClick={onChoose}
      aria-label={t('salesVoice.match.selectAria', {
        position: formatNumber(position, locale),
        count: formatNumber(decision.matches.length, locale),
        product: goods.product,
        variant: goods.variant ?? goods.code ?? goods.product,
        quantity: goods.quantity,
        confidence: goods.confidence,
        store: goods.store,
        warehouse: goods.warehouse,
      })}
    >
      <MatchLines
        goods={goods}
        action={<span className="font-medium text-action-ink">{t('salesVoice.match.action.select')}</span>}
      />
    </ButtonRow>
  );
}

/** A match that is only shown. */
export function VoiceMatchRow({ match, decision }: { match: VoiceOptionMatch; decision: VoiceDecision }) {
  const { locale } = useLocale();
  return (
    <ListRow>
      <MatchLines goods={wordVoiceMatch(match, decision, locale)} />
    </ListRow>
  );
}

function MatchLines({ goods, action }: { goods: VoiceMatchWording; action?: ReactNode }) {
  const t = useText(translateSalesVoiceText);
  return (
    <>
      <span className="flex flex-wrap items-baseline gap-x-2">
        <span className="font-semibold">{goods.product}</span>
        <span className="text-small text-ink-muted">{goods.category}</span>
        <span className="ml-auto">{action}</span>
      </span>
      <span className="block text-phrase">{goods.variant}</span>
      <span className="flex flex-wrap items-center gap-x-2 text-small text-ink-muted">
        {t('salesVoice.match.quantity', { quantity: goods.quantity })}
        {goods.code && <Badge small>{t('salesVoice.match.code', { code: goods.code })}</Badge>}
        <span className="ml-auto">{goods.confidence}</span>
      </span>
      <span className="block text-small text-ink-muted">
        {t('salesVoice.match.stockStore', { count: goods.store })} ·{' '}
        {t('salesVoice.match.stockWarehouse', { count: goods.warehouse })}
      </span>
    </>
  );
}
