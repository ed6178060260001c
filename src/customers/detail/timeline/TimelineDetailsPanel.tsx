import { Link } from 'react-router';
import { Button } from '../../../ui/Button';
import { ItemLabel } from '../../../ui/FactText';
import { ShareIcon } from '../../../ui/icons';
import { RowLine } from '../../../ui/ListRow';
import { useLocale } from '../../../ui/LocaleProvider';
import { Money } from '../../../ui/Money';
import { useLiveQuery } from '../../../ui/use-live-query';
import { useText } from '../../../ui/use-text';
import type { CustomerBooks } from '../model/customer-books';
import { loadTimelineDetails } from '../model/load-timeline-details';
import type { CustomerTimelineItem, TimelineDetailLine, TimelineDetails } from '../model/timeline-item';
import { timelineBalanceText } from './timeline-days';
import { translateTimelineText } from './timeline-texts';

export interface TimelineActions {
  /** Whether the user may void or correct the item at all. */
  mayTakeBack: (item: CustomerTimelineItem) => boolean;
  onVoid: (item: CustomerTimelineItem) => void;
  onCorrect: (item: CustomerTimelineItem) => void;
  onShare: (details: TimelineDetails) => void;
}

export interface TimelineItemProps {
  item: CustomerTimelineItem;
  books: CustomerBooks;
  actions: TimelineActions;
}

export function TimelineDetailsPanel({ id, item, books, actions }: TimelineItemProps & { id: string }) {
  const { locale } = useLocale();
  const t = useText(translateTimelineText);
  const details = useLiveQuery(async () => loadTimelineDetails(item, books), [item, books]);
  if (!details) return null;
  const { lines, facts, note, voidBlockedReason } = details;
  const { balanceSnapshot } = item;
  return (
    <div id={id} className="grid animate-item-in gap-3 px-4 pb-3">
      {lines.length > 0 && (
        <ul className="grid gap-2">
          {lines.map((line) => (
            <li key={line.id}>
              <DetailLine line={line} />
            </li>
          ))}
        </ul>
      )}
      <dl className="grid gap-1 text-small">
        {balanceSnapshot && (
          <DetailFact label={t('customers.timeline.balance.before')}>
            {timelineBalanceText(balanceSnapshot.balanceBefore, locale)}
          </DetailFact>
        )}
        {facts.map(({ label, value }) => (
          <DetailFact key={label} label={label}>
            {value}
          </DetailFact>
        ))}
      </dl>
      {note && <p className="wrap-anywhere">{note}</p>}
      {voidBlockedReason && <p className="text-small text-ink-muted">{voidBlockedReason}</p>}
      <DetailActions item={item} details={details} actions={actions} />
    </div>
  );
}

function DetailLine({ line }: { line: TimelineDetailLine }) {
  const { primaryLabel, secondaryLabel, quantityLabel, amountLabel, href, outcome } = line;
  return (
    <>
      <RowLine end={<Money>{amountLabel}</Money>}>
        {href ? (
          <Link to={href} className="tap-44 font-medium text-action-ink">
            <ItemLabel>{primaryLabel}</ItemLabel>
          </Link>
        ) : (
          <span className="font-medium">
            <ItemLabel>{primaryLabel}</ItemLabel>
          </span>
        )}
      </RowLine>
      <RowLine quiet>
        {outcome ? (
          <span className={outcome.tone === 'closed' ? 'text-success' : 'text-warning'}>{outcome.label}</span>
        ) : (
          [quantityLabel, secondaryLabel].filter(Boolean).join(' · ')
        )}
      </RowLine>
    </>
  );
}

function DetailFact({ label, children }: { label: string; children: string }) {
  return (
    <div className="flex flex-wrap justify-between gap-x-3">
      <dt className="text-ink-muted">{label}</dt>
      <dd className="ml-auto text-right">{children}</dd>
    </div>
  );
}

function DetailActions({
  item,
  details,
  actions,
}: Omit<TimelineItemProps, 'books'> & { details: TimelineDetails }) {
  const t = useText(translateTimelineText);
  const { shareReceipt, paymentShareReceipt, correctActionLabel, voidActionLabel } = details;
  const mayTakeBack = actions.mayTakeBack(item);
  const canShare = shareReceipt !== null || paymentShareReceipt !== null;
  const canCorrect = mayTakeBack && correctActionLabel !== null;
  const canVoid = mayTakeBack && voidActionLabel !== null;
  if (!canShare && !canCorrect && !canVoid) return null;
  return (
    <div className="flex flex-wrap gap-2 *:grow">
      {canShare && (
        <Button
          look="secondary"
          compact
          icon={<ShareIcon className="size-5" />}
          onClick={() => actions.onShare(details)}
        >
          {t('customers.share.action')}
        </Button>
      )}
      {canCorrect && (
        <Button look="secondary" compact onClick={() => actions.onCorrect(item)}>
          {correctActionLabel}
        </Button>
      )}
      {canVoid && (
        <Button look="secondary" compact isDanger onClick={() => actions.onVoid(item)}>
          {voidActionLabel}
        </Button>
      )}
    </div>
  );
}
