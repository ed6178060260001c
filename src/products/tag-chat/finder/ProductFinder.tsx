// The owner names another product; the answers stand under the talk, in place of the question.
import { translateProductAttributesText } from '../../../catalog/attributes/product-attributes-texts';
import { formatNumber } from '../../../domain/format/numbers';
import type { UiLocale } from '../../../domain/text/translate';
import { Button } from '../../../ui/Button';
import { ButtonRow } from '../../../ui/ListRow';
import { useLocale } from '../../../ui/LocaleProvider';
import { useText } from '../../../ui/use-text';
import { Bubble } from '../talk/Bubble';
import { type ChatText, capitalized } from '../talk/chat-texts';
import type { FinderItem } from './finder-items';
import type { FinderMessage, FinderState } from './finder-talk';

interface ProductFinderProps {
  talk: FinderState;
  /** Of the button that opened it. */
  startLabel: string;
  postponedIds: readonly string[];
  onPick: (productId: string) => void;
  onReject: () => void;
  onCancel: () => void;
}

export function ProductFinder({
  talk: { log, matches, suggestions },
  startLabel,
  postponedIds,
  onPick,
  onReject,
  onCancel,
}: ProductFinderProps) {
  const { locale } = useLocale();
  const text = useText(translateProductAttributesText);
  const [onlyMatch, ...others] = matches ?? [];
  const isOnly = onlyMatch !== undefined && others.length === 0;
  const listed = isOnly ? [] : (matches ?? suggestions);
  const statusOf = (item: FinderItem) => finderStatusLine(item, postponedIds, text, locale);
  return (
    <div aria-live="polite" className="mt-6">
      <ol className="space-y-3">
        {log.map((message, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: what has been said keeps its place
          <li key={index}>
            <Bubble mine={message.from === 'user'}>
              <p className={message.from === 'bot' && index === log.length - 1 ? 'text-title' : undefined}>
                {finderMessageText(message, startLabel, text, locale)}
              </p>
              {message.from === 'bot' && message.type === 'one' && (
                <p className="text-small text-ink-muted">{statusOf(message.match)}</p>
              )}
            </Bubble>
          </li>
        ))}
      </ol>
      {listed.length > 0 && (
        <div className="-mx-4 mt-3 divide-y divide-line bg-surface sm:mx-0 sm:rounded-toast">
          {listed.map((item) => (
            <ButtonRow key={item.id} onClick={() => onPick(item.id)}>
              <span className="block font-semibold">{item.modelName}</span>
              <span className="block text-small text-ink-muted">{statusOf(item)}</span>
            </ButtonRow>
          ))}
        </div>
      )}
      <div className="mt-3 flex flex-wrap gap-2">
        {isOnly && (
          <Button onClick={() => onPick(onlyMatch.id)}>{text('mobileProductAttributes.finder.yes')}</Button>
        )}
        {matches && (
          <Button look="secondary" onClick={onReject}>
            {text(`mobileProductAttributes.finder.${isOnly ? 'no' : 'none'}`)}
          </Button>
        )}
        <Button look="text" className="px-2" onClick={onCancel}>
          {text('mobileProductAttributes.finder.cancel')}
        </Button>
      </div>
    </div>
  );
}

function finderMessageText(
  message: FinderMessage,
  startLabel: string,
  text: ChatText,
  locale: UiLocale,
): string {
  switch (message.type) {
    case 'start':
      return startLabel;
    case 'text':
      return capitalized(message.text);
    case 'reject':
      return text(`mobileProductAttributes.finder.${message.many ? 'none' : 'no'}`);
    case 'ask':
      return text(`mobileProductAttributes.finder.${message.suggest ? 'askSuggest' : 'ask'}`);
    case 'notFound':
      return text('mobileProductAttributes.finder.notFound', { query: message.query });
    case 'one':
      return text('mobileProductAttributes.finder.one', { name: message.match.modelName });
    case 'many': {
      const count = formatNumber(message.count, locale);
      const shown = formatNumber(message.shown, locale);
      return message.shown < message.count
        ? text('mobileProductAttributes.finder.manyLimited', { count, shown })
        : text('mobileProductAttributes.finder.many', { count });
    }
  }
}

function finderStatusLine(
  { id, category, onHand, isConfirmed }: FinderItem,
  postponedIds: readonly string[],
  text: ChatText,
  locale: UiLocale,
): string {
  const status = isConfirmed ? 'confirmed' : postponedIds.includes(id) ? 'postponed' : 'pending';
  return [
    category,
    text('mobileProductAttributes.card.stock', { count: formatNumber(onHand, locale) }),
    text(`mobileProductAttributes.finder.status.${status}`),
  ]
    .filter(Boolean)
    .join(' · ');
}
