import { addToSum } from '../../domain/collections';
import { addDaysToDayKey, type DayKey, isDayKeyInRange } from '../../domain/format/days';
import type { Sale, SaleLine } from '../../domain/records/sales';

export interface SoldQuantities {
  soldByVariant: ReadonlyMap<string, number>;
  recentlySoldByVariant: ReadonlyMap<string, number>;
}

/** Today and the 29 days before it. */
const recentDays = 30;

/** Pieces of all finalized sales; what came back from customers is not taken off. */
export function countSoldQuantities({
  sales,
  saleLines,
  today,
}: {
  sales: readonly Sale[];
  saleLines: readonly SaleLine[];
  today: DayKey;
}): SoldQuantities {
  const firstRecentDay = addDaysToDayKey(today, 1 - recentDays);
  const isRecentBySale = new Map(
    sales
      .filter(({ status, saleType }) => status === 'finalized' && saleType !== 'return')
      .map(({ id, dayKey }) => [id, isDayKeyInRange(dayKey, firstRecentDay, today)]),
  );
  const soldByVariant = new Map<string, number>();
  const recentlySoldByVariant = new Map<string, number>();
  for (const { saleId, variantId, quantity } of saleLines) {
    const isRecent = isRecentBySale.get(saleId);
    if (isRecent === undefined) continue;
    addToSum(soldByVariant, variantId, quantity, 'Sold product quantity');
    if (isRecent) addToSum(recentlySoldByVariant, variantId, quantity, 'Recent sold product quantity');
  }
  return { soldByVariant, recentlySoldByVariant };
}
