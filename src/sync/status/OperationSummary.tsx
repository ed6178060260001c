import { keepDigitGroupsTogether } from '../../domain/format/money';
import { useLocale } from '../../ui/LocaleProvider';
import { Money } from '../../ui/Money';
import { type MutationDisplayCard, relativeTimeLabel } from './mutation-card';

/** A command as whoever entered it remembers it. */
export function OperationSummary({ card }: { card: MutationDisplayCard }) {
  const { locale } = useLocale();
  return (
    <>
      <div className="flex flex-wrap items-baseline justify-between gap-x-3">
        <h3 className="text-heading">{card.heading}</h3>
        <span className="ml-auto text-ink-muted text-small">
          {relativeTimeLabel(card.occurredAt, locale)}
        </span>
      </div>
      {card.totalLabel && (
        <p>
          <Money size="title">{card.totalLabel}</Money>
        </p>
      )}
      {card.customerLabel && <p className="font-semibold">{card.customerLabel}</p>}
      {card.authorLabel && <p className="font-semibold">{card.authorLabel}</p>}
      {card.itemLabels.map((label, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two lines of a sale may read the same
        <p key={index} className="text-pretty">
          {keepDigitGroupsTogether(label)}
        </p>
      ))}
      {card.moreItemsLabel && <p className="text-ink-muted">{card.moreItemsLabel}</p>}
      {card.paymentLabel && (
        <p className="text-ink-muted text-small">{keepDigitGroupsTogether(card.paymentLabel)}</p>
      )}
    </>
  );
}
