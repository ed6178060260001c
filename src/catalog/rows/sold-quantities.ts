import { addToSum } from '../../domain/collections';
import { rowDifference } from '../../domain/follow-rows';
import { addDaysToDayKey, type DayKey, isDayKeyInRange } from '../../domain/format/days';
import type { Sale, SaleLine } from '../../domain/records/sales';

export interface SoldQuantities {
  soldByVariant: ReadonlyMap<string, number>;
  recentlySoldByVariant: ReadonlyMap<string, number>;
}

/** Today and the 29 days before it. */
const recentDays = 30;

export interface SoldGoods {
  sales: readonly Sale[];
  saleLines: readonly SaleLine[];
  today: DayKey;
}

/** Pieces of all finalized sales; what came back from customers is not taken off. */
export function countSoldQuantities({ sales, saleLines, today }: SoldGoods): SoldQuantities {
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

/** Counts them all once, and from then on only the sales that have changed since the last time. */
export function followSoldQuantities(): typeof countSoldQuantities {
  let last: { goods: SoldGoods; sold: SoldQuantities } | null = null;
  return (goods) => {
    last = { goods, sold: last ? countSoldSince(last, goods) : countSoldQuantities(goods) };
    return last.sold;
  };
}

function countSoldSince(last: { goods: SoldGoods; sold: SoldQuantities }, goods: SoldGoods): SoldQuantities {
  const sales = rowDifference(last.goods.sales, goods.sales);
  const lines = rowDifference(last.goods.saleLines, goods.saleLines);
  const changedIds = new Set([
    ...[...sales.gone, ...sales.come].map(({ id }) => id),
    ...[...lines.gone, ...lines.come].map(({ saleId }) => saleId),
  ]);
  if (last.goods.today !== goods.today || changedIds.size > goods.sales.length / 4) {
    return countSoldQuantities(goods);
  }
  if (changedIds.size === 0) return last.sold;
  const countChanged = ({ today, ...rows }: SoldGoods) =>
    countSoldQuantities({
      today,
      sales: rows.sales.filter(({ id }) => changedIds.has(id)),
      saleLines: rows.saleLines.filter(({ saleId }) => changedIds.has(saleId)),
    });
  const [before, after] = [countChanged(last.goods), countChanged(goods)];
  return {
    soldByVariant: changedSums(last.sold.soldByVariant, before.soldByVariant, after.soldByVariant),
    recentlySoldByVariant: changedSums(
      last.sold.recentlySoldByVariant,
      before.recentlySoldByVariant,
      after.recentlySoldByVariant,
    ),
  };
}

type Sums = ReadonlyMap<string, number>;

function changedSums(sums: Sums, before: Sums, after: Sums): Sums {
  const changed = new Map(sums);
  for (const [key, quantity] of before) addToSum(changed, key, -quantity, 'Sold product quantity');
  for (const [key, quantity] of after) addToSum(changed, key, quantity, 'Sold product quantity');
  return changed;
}
