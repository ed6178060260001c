// What the summary adds to the figures: sums, shares, and how they have changed.
import { subtractSafeIntegers } from '../../../domain/format/integers';
import { formatNumber, formatPercentOf } from '../../../domain/format/numbers';
import type { UiLocale } from '../../../domain/text/translate';

export interface DeltaBadge {
  tone: 'good' | 'bad';
  label: string;
}

/** Null where nothing can be compared, and for less than half a percent. */
export function reportDeltaBadge({
  current,
  previous,
  goodWhen,
  locale,
}: {
  current: number;
  previous: number | null | undefined;
  goodWhen: 'up' | 'down';
  locale: UiLocale;
}): DeltaBadge | null {
  if (!previous) return null;
  const difference = current - previous;
  const percent = Math.round((Math.abs(difference) / Math.abs(previous)) * 100);
  if (percent === 0) return null;
  const direction = difference > 0 ? 'up' : 'down';
  return {
    tone: direction === goodWhen ? 'good' : 'bad',
    label: `${direction === 'up' ? '+' : '−'}${formatNumber(percent, locale)}%`,
  };
}

/** A loss may be many times what was sold. */
export function profitSharePercent(profit: number, grossSales: number, locale: UiLocale): string {
  if (profit >= 0) return formatPercentOf(profit, grossSales);
  const percent = Math.round((Math.abs(profit) / grossSales) * 100);
  return percent === 0 ? '0%' : `−${formatNumber(percent, locale)}%`;
}

export function profitAfterExpenses({
  profitTotal,
  expensesTotal,
}: {
  profitTotal: number;
  expensesTotal: number;
}): number {
  return subtractSafeIntegers(profitTotal, expensesTotal, 'Report profit after expenses');
}

/** 0 without a sale. */
export function averageCheck({
  grossSalesTotal,
  finalizedSalesCount,
}: {
  grossSalesTotal: number;
  finalizedSalesCount: number;
}): number {
  return finalizedSalesCount === 0 ? 0 : Math.round(grossSalesTotal / finalizedSalesCount);
}
