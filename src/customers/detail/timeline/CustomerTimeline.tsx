// Everything that passed between the customer and the shop, by days, with what he owed after each.
import { useId, useMemo, useState } from 'react';
import type { DayKey } from '../../../domain/format/days';
import { formatMoneyAmount } from '../../../domain/format/money';
import { formatCount, formatNumber } from '../../../domain/format/numbers';
import { AmountRow } from '../../../ui/AmountRow';
import { Band } from '../../../ui/Band';
import { Button } from '../../../ui/Button';
import { Choice } from '../../../ui/Choice';
import { useLocale } from '../../../ui/LocaleProvider';
import { Money } from '../../../ui/Money';
import { TabPanel, TabStrip } from '../../../ui/TabStrip';
import { useText } from '../../../ui/use-text';
import type { CustomerBooks } from '../model/customer-books';
import type { ActivityPeriod, CustomerDetailViewModel } from '../model/customer-detail-model';
import type { CustomerTimelineItem, TimelineCategory } from '../model/timeline-item';
import type { TimelineActions } from './TimelineDetailsPanel';
import { TimelineRow } from './TimelineRow';
import { groupTimelineByDay, type TimelineDay, timelineBalanceText, timelineDayLabel } from './timeline-days';
import { operationCountForms, translateTimelineText } from './timeline-texts';

const activityPeriodOptions: readonly ActivityPeriod[] = ['7d', '30d', 'all'];
const periodWords = { '7d': 'for7d', '30d': 'for30d', all: 'forAll' } as const;

type TimelineFilterKey = 'all' | Exclude<TimelineCategory, 'draft'>;
const timelineFilterOptions: readonly TimelineFilterKey[] = ['all', 'purchase', 'payment', 'return', 'debt'];

const timelinePageSize = 10;

interface CustomerTimelineProps {
  model: CustomerDetailViewModel;
  books: CustomerBooks;
  today: DayKey;
  actions: TimelineActions;
}

export function CustomerTimeline({ model, books, today, actions }: CustomerTimelineProps) {
  const { locale } = useLocale();
  const t = useText(translateTimelineText);
  const tabsId = useId();
  const [filter, setFilter] = useState<TimelineFilterKey>('all');
  const [visibleCount, setVisibleCount] = useState(timelinePageSize);
  const [openedId, setOpenedId] = useState<string | null>(null);
  const { timelineItems: items } = model;
  const countOf = (value: TimelineFilterKey) => itemsOf(value, items).length;
  const filtered = useMemo(() => itemsOf(filter, items), [filter, items]);
  const days = useMemo(
    () => groupTimelineByDay(filtered.slice(0, visibleCount), books),
    [filtered, visibleCount, books],
  );

  function startAgain(next: TimelineFilterKey) {
    setFilter(next);
    setVisibleCount(timelinePageSize);
    setOpenedId(null);
  }

  return (
    <Band
      title={t('customers.timeline.title')}
      note={<span role="status">{formatCount(filtered.length, locale, operationCountForms)}</span>}
    >
      <CollectedMoney model={model} today={today} />
      <TabStrip
        id={tabsId}
        label={t('customers.timeline.title')}
        tabs={timelineFilterOptions.map((value) => {
          const label = t(`customers.timeline.filter.${value}`);
          const count = formatCount(countOf(value), locale, operationCountForms);
          return { value, label, spokenLabel: t('customers.timeline.filter.aria', { label, count }) };
        })}
        value={filter}
        onChange={startAgain}
        className="border-t border-line"
      />
      <TabPanel id={tabsId} value={filter} className="border-t border-line">
        {filtered.length === 0 && (
          <p className="px-4 py-6 text-center text-ink-muted">{t('customers.timeline.empty')}</p>
        )}
        {days.map((day) => (
          <section key={day.dayKey} className="divide-y divide-line">
            <DayHeading day={day} today={today} />
            {day.items.map((item) => (
              <TimelineRow
                key={item.id}
                item={item}
                books={books}
                isOpen={item.id === openedId}
                onToggle={() => setOpenedId(item.id === openedId ? null : item.id)}
                actions={actions}
              />
            ))}
          </section>
        ))}
        <TimelinePaging
          total={filtered.length}
          visibleCount={visibleCount}
          onShowMore={() => setVisibleCount(visibleCount + timelinePageSize)}
          onCollapse={() => startAgain(filter)}
        />
      </TabPanel>
    </Band>
  );
}

function itemsOf(filter: TimelineFilterKey, items: readonly CustomerTimelineItem[]) {
  return filter === 'all' ? items : items.filter(({ category }) => category === filter);
}

/** The period is that of the sum alone: the operations are always all there. */
function CollectedMoney({ model, today }: Pick<CustomerTimelineProps, 'model' | 'today'>) {
  const { locale } = useLocale();
  const t = useText(translateTimelineText);
  const [period, setPeriod] = useState<ActivityPeriod>('7d');
  return (
    <div className="px-4 pb-2">
      <Choice
        label={t('customers.timeline.period.aria')}
        options={activityPeriodOptions.map((value) => ({
          value,
          label: t(`customers.timeline.period.${value}`),
        }))}
        value={period}
        onChange={setPeriod}
      />
      <AmountRow
        className="mt-2"
        label={t('customers.timeline.collected', {
          period: t(`customers.timeline.period.${periodWords[period]}`),
        })}
      >
        <Money size="heading">{formatMoneyAmount(model.collectedAmount(period, today), locale)}</Money>
      </AmountRow>
    </div>
  );
}

/** Stays under the header while its day passes. */
function DayHeading({ day, today }: { day: TimelineDay; today: DayKey }) {
  const { locale } = useLocale();
  return (
    <h3 className="sticky top-[calc(56px+env(safe-area-inset-top))] z-10 flex min-h-8 flex-wrap items-center justify-between gap-x-3 bg-surface px-4 py-1 text-small text-ink-muted">
      <span className="font-medium">{timelineDayLabel(day.dayKey, today, locale)}</span>
      {day.closingBalance !== null && (
        <span className="ml-auto">{timelineBalanceText(day.closingBalance, locale)}</span>
      )}
    </h3>
  );
}

interface TimelinePagingProps {
  total: number;
  visibleCount: number;
  onShowMore: () => void;
  onCollapse: () => void;
}

function TimelinePaging({ total, visibleCount, onShowMore, onCollapse }: TimelinePagingProps) {
  const { locale } = useLocale();
  const t = useText(translateTimelineText);
  const hidden = total - visibleCount;
  if (total <= timelinePageSize) return null;
  const position = {
    visible: formatNumber(Math.min(total, visibleCount), locale),
    total: formatNumber(total, locale),
  };
  return (
    <div className="flex flex-wrap items-center justify-between gap-x-3 border-t border-line px-4 py-2">
      {hidden > 0 ? (
        <Button look="text" onClick={onShowMore}>
          {t('customers.timeline.showMore', {
            count: formatNumber(Math.min(timelinePageSize, hidden), locale),
          })}
        </Button>
      ) : (
        <Button look="text" onClick={onCollapse}>
          {t('customers.timeline.collapse', { count: formatNumber(timelinePageSize, locale) })}
        </Button>
      )}
      <span className="ml-auto text-small text-ink-muted">{t('customers.timeline.position', position)}</span>
    </div>
  );
}
