import { groupBy } from '../../../domain/collections';
import { formatDayKey } from '../../../domain/format/dates';
import { addDaysToDayKey, type DayKey } from '../../../domain/format/days';
import { subtractSafeIntegers } from '../../../domain/format/integers';
import type { UiLocale } from '../../../domain/text/translate';
import { customerBalanceLabel } from '../../balances/balance-labels';
import type { CustomerBooks } from '../model/customer-books';
import type { CustomerTimelineItem } from '../model/timeline-item';
import { translateTimelineText } from './timeline-texts';

export interface TimelineDay {
  dayKey: DayKey;
  items: CustomerTimelineItem[];
  /** Null for days of carts alone. */
  closingBalance: number | null;
}

/** The items come newest first. An entry that was dated back stands under its own day, though it was made later. */
export function groupTimelineByDay(
  items: readonly CustomerTimelineItem[],
  { closingBalances }: Pick<CustomerBooks, 'closingBalances'>,
): TimelineDay[] {
  return [...groupBy(items, ({ dayKey }) => dayKey)]
    .sort(([left], [right]) => (left < right ? 1 : -1))
    .map(([dayKey, ofDay]) => ({
      dayKey,
      items: ofDay,
      closingBalance: closingBalances.get(dayKey) ?? null,
    }));
}

export function timelineDayLabel(dayKey: DayKey, today: DayKey, locale: UiLocale): string {
  const date = formatDayKey(dayKey, locale);
  if (dayKey === today) return translateTimelineText(locale, 'customers.timeline.today', { date });
  if (dayKey === addDaysToDayKey(today, -1)) {
    return translateTimelineText(locale, 'customers.timeline.yesterday', { date });
  }
  return date;
}

export function timelineBalanceText(balance: number, locale: UiLocale): string {
  return balance === 0
    ? translateTimelineText(locale, 'customers.timeline.balance.clear')
    : customerBalanceLabel(balance, locale);
}

export type BalanceDirection = 'increase' | 'decrease' | 'flat' | 'unknown';

/** Whether the customer owes more or less after the operation. What a return does, the row of its payment tells. */
export function balanceDirection(item: CustomerTimelineItem): BalanceDirection {
  const { balanceSnapshot, sourceType, category } = item;
  if (balanceSnapshot === null) return 'unknown';
  if (sourceType === 'sale' && category === 'return') return 'flat';
  const { balanceBefore, balanceAfter } = balanceSnapshot;
  const delta = subtractSafeIntegers(balanceAfter, balanceBefore, 'Customer timeline debt delta');
  if (delta === 0) return 'flat';
  return delta > 0 ? 'increase' : 'decrease';
}
