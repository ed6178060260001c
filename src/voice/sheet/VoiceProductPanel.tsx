// The goods that were recognised, to be read from a metre away while both hands are full.
import { AmountRow } from '../../ui/AmountRow';
import { Badge } from '../../ui/Badge';
import { useLocale } from '../../ui/LocaleProvider';
import { Spinner } from '../../ui/Spinner';
import { useText } from '../../ui/use-text';
import { translateSalesVoiceText } from '../voice-texts';
import type { AddedProduct } from './use-voice-input';
import { formatVoiceUnitCount, piecesToAdd, wordVoiceMatch } from './voice-wording';

/** Once the goods are added only the caption changes: what was read stays where it is. */
export function VoiceProductPanel({
  match,
  decision,
  state,
}: AddedProduct & { state: 'recognised' | 'adding' | 'added' }) {
  const t = useText(translateSalesVoiceText);
  const { locale } = useLocale();
  const goods = wordVoiceMatch(match, decision, locale);
  return (
    <section
      data-theme="dark"
      className="hero -mx-4 -mb-[calc(16px+env(safe-area-inset-bottom))] flex flex-1 flex-col bg-surface px-4 pt-3 pb-[calc(16px+env(safe-area-inset-bottom))]"
    >
      <div role="status" className="flex min-h-6 items-center justify-between gap-3">
        {state === 'added' ? (
          <h3 className="text-body font-normal text-success">{t('salesVoice.added.label')}</h3>
        ) : (
          <>
            <h3 className="text-body font-normal text-ink-muted">
              {t('salesVoice.match.section.recognized')}
            </h3>
            {state === 'adding' && <Badge icon={<Spinner />}>{t('salesVoice.match.action.adding')}</Badge>}
          </>
        )}
      </div>
      <div className="mt-2 text-call text-balance wrap-anywhere">{goods.product}</div>
      {goods.variant && <div className="text-phrase font-normal">{goods.variant}</div>}
      <div className="mt-6 text-ink-muted">{t('salesVoice.match.quantityLabel')}</div>
      <div className="flex flex-wrap gap-x-[0.25em] text-call">
        <span>{goods.said}</span>
        {goods.pieces && <span>= {goods.pieces}</span>}
      </div>
      <div className="mt-auto pt-4">
        <div className="border-t border-line pt-2">
          <AmountRow label={t('salesVoice.match.stockStoreLabel')}>
            <span className="text-heading">{goods.store}</span>
          </AmountRow>
          <AmountRow label={t('salesVoice.match.stockWarehouseLabel')}>
            <span className="text-heading">{goods.warehouse}</span>
          </AmountRow>
          <div className="mt-1 flex flex-wrap items-center gap-2 text-small text-ink-muted">
            {goods.code && <Badge>{t('salesVoice.match.code', { code: goods.code })}</Badge>}
            <span>{goods.category}</span>
            <span className="ml-auto">{goods.confidence}</span>
          </div>
        </div>
      </div>
    </section>
  );
}

/** The last goods that were added, under the question that came after them. */
export function AddedNote({ match, decision }: AddedProduct) {
  const t = useText(translateSalesVoiceText);
  const { locale } = useLocale();
  const { option } = match;
  const { productLabel, displayCode } = option;
  const pieces = piecesToAdd(decision, option) ?? 0;
  return (
    <section role="status" className="-mx-4 mt-auto border-t-8 border-page px-4 pt-3">
      <h3 className="text-small text-success">{t('salesVoice.added.label')}</h3>
      <div className="flex flex-wrap items-center gap-x-2">
        <span className="font-semibold">{productLabel}</span>
        {displayCode && <Badge small>{t('salesVoice.match.code', { code: displayCode })}</Badge>}
      </div>
      <div className="text-small text-ink-muted">
        {t('salesVoice.added.summary', {
          quantity: formatVoiceUnitCount(pieces, 'pieces', locale),
          confidence: wordVoiceMatch(match, decision, locale).confidence,
        })}
      </div>
    </section>
  );
}
