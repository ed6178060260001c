import { addToSum } from '../../domain/collections';
import { type DayKey, isDayKeyInRange } from '../../domain/format/days';
import type { StockSources } from '../../inventory/stock-figures';
import { firstRecentDay, isSoldIn, type SoldSum, type SoldSums } from '../../store/figures/sold-sums';

export interface SoldQuantities {
  soldByVariant: ReadonlyMap<string, number>;
  recentlySoldByVariant: ReadonlyMap<string, number>;
}

export interface SoldGoods {
  sold: SoldSums;
  today: DayKey;
  /** Null for the whole business. */
  store: StockSources['currentStoreContext'];
}

export function soldQuantities({ sold, today, store }: SoldGoods): SoldQuantities {
  const firstDay = firstRecentDay(today);
  const isRecent = ({ dayKey }: SoldSum) => dayKey !== null && isDayKeyInRange(dayKey, firstDay, today);
  return {
    soldByVariant: piecesByVariant(sold.ofAllDays, store),
    recentlySoldByVariant: piecesByVariant(sold.ofRecentDays.filter(isRecent), store),
  };
}

function piecesByVariant(sums: readonly SoldSum[], store: SoldGoods['store']): Map<string, number> {
  const pieces = new Map<string, number>();
  for (const sum of sums) {
    if (isSoldIn(store, sum)) addToSum(pieces, sum.variantId, sum.quantityDelta, 'Sold product quantity');
  }
  return pieces;
}
