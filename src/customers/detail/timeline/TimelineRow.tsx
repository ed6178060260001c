import {
  ArrowDown,
  ArrowUp,
  Clock,
  type LucideIcon,
  Minus,
  Pencil,
  ShoppingBag,
  Undo2,
  Wallet,
  X,
} from 'lucide-react';
import { Fragment } from 'react';
import { formatTime } from '../../../domain/format/dates';
import { formatMoneyAmount } from '../../../domain/format/money';
import { Badge } from '../../../ui/Badge';
import { ArrowRightIcon } from '../../../ui/icons';
import { ButtonRow, RowLine } from '../../../ui/ListRow';
import { useLocale } from '../../../ui/LocaleProvider';
import { Money, type MoneyProps } from '../../../ui/Money';
import { classNames } from '../../../ui/styles';
import { useText } from '../../../ui/use-text';
import type { TimelineEventKind } from '../model/timeline-item';
import { TimelineDetailsPanel, type TimelineItemProps } from './TimelineDetailsPanel';
import { type BalanceDirection, balanceDirection, timelineBalanceText } from './timeline-days';
import { translateTimelineText } from './timeline-texts';

interface TimelineRowProps extends TimelineItemProps {
  isOpen: boolean;
  onToggle: () => void;
}

export function TimelineRow({ item, books, isOpen, onToggle, actions }: TimelineRowProps) {
  const { locale } = useLocale();
  const t = useText(translateTimelineText);
  const panelId = `customer-timeline-detail-${item.id}`;
  const { title, subtitle, balanceSnapshot } = item;
  const amount = formatMoneyAmount(item.amountValue, locale);
  return (
    <article>
      <ButtonRow
        chevron="down"
        aria-expanded={isOpen}
        aria-controls={panelId}
        aria-label={t('customers.timeline.toggle', {
          action: t(isOpen ? 'customers.timeline.hide' : 'customers.timeline.show'),
          title,
          amount,
        })}
        onClick={onToggle}
      >
        {/* With large text the lines go under the icon: beside it the amount would find no room. */}
        <span className="flex flex-wrap gap-x-3">
          <TimelineEventIcon kind={item.eventKind} />
          <span className="block min-w-0 flex-[1_1_9rem]">
            {/* Beside the icon a narrow phone has room for a short title and an amount of seven digits. */}
            <RowLine
              end={<BalanceChange direction={balanceDirection(item)}>{amount}</BalanceChange>}
              className="*:first:basis-[11.6ch]"
            >
              {title}
            </RowLine>
            <RowLine
              quiet
              end={balanceSnapshot && timelineBalanceText(balanceSnapshot.balanceAfter, locale)}
              className="*:first:basis-[3rem]"
            >
              {formatTime(item.occurredAt)}
            </RowLine>
            <RowLine quiet>
              <ArrowText>{subtitle}</ArrowText>
            </RowLine>
            {item.isPendingSync && (
              <Badge small tone="info">
                {t('customers.timeline.pending')}
              </Badge>
            )}
            {item.isOtherStore && (
              <span className="block text-small text-warning">
                {`${item.storeLabel} · ${t('customers.timeline.otherStore')}`}
              </span>
            )}
          </span>
        </span>
      </ButtonRow>
      {isOpen && <TimelineDetailsPanel id={panelId} item={item} books={books} actions={actions} />}
    </article>
  );
}

const tones = {
  success: 'bg-success-tint text-success',
  plain: 'bg-sunken text-ink',
  muted: 'bg-sunken text-ink-faint',
};

const eventLooks: Record<TimelineEventKind, [Icon: LucideIcon, tone: keyof typeof tones]> = {
  settlement: [Wallet, 'success'],
  'correction-credit': [Wallet, 'success'],
  'return-debt-offset': [Wallet, 'success'],
  return: [Undo2, 'success'],
  'return-cash': [Undo2, 'success'],
  'opening-debt': [Clock, 'plain'],
  'sale-void': [X, 'muted'],
  'settlement-void': [X, 'muted'],
  'payment-void': [X, 'muted'],
  draft: [Pencil, 'muted'],
  sale: [ShoppingBag, 'plain'],
  'credit-payout': [ShoppingBag, 'plain'],
};

function TimelineEventIcon({ kind }: { kind: TimelineEventKind }) {
  const [Icon, tone] = eventLooks[kind];
  return (
    <span
      className={classNames('flex size-10 shrink-0 items-center justify-center rounded-full', tones[tone])}
    >
      <Icon aria-hidden="true" className="size-5" />
    </span>
  );
}

const directionLooks: Record<
  BalanceDirection,
  { Icon: LucideIcon; tone: MoneyProps['tone']; color: string }
> = {
  increase: { Icon: ArrowUp, tone: 'plain', color: 'text-ink-muted' },
  decrease: { Icon: ArrowDown, tone: 'in', color: 'text-success' },
  flat: { Icon: Minus, tone: 'plain', color: 'text-ink-faint' },
  unknown: { Icon: Minus, tone: 'plain', color: 'text-ink-faint' },
};

/** The amount has no sign: the arrow tells whether the customer owes more or less after it. */
function BalanceChange({ direction, children }: { direction: BalanceDirection; children: string }) {
  const { Icon, tone, color } = directionLooks[direction];
  const isQuiet = direction === 'flat' || direction === 'unknown';
  return (
    <span className="inline-flex items-center gap-1">
      <Icon aria-hidden="true" className={classNames('size-4', color)} />
      <Money tone={tone} className={isQuiet ? 'text-ink-muted' : ''}>
        {children}
      </Money>
    </span>
  );
}

/** The typeface has no arrow. */
function ArrowText({ children }: { children: string }) {
  return children.split(' → ').map((part, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: the parts of one text never move
    <Fragment key={index}>
      {index > 0 && (
        <>
          {' '}
          <ArrowRightIcon />{' '}
        </>
      )}
      {part}
    </Fragment>
  ));
}
