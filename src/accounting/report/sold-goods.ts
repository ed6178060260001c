// What was sold of each variant minus what came back.
import { groupBy } from '../../domain/collections';
import type { LocalPendingChange } from '../../domain/commands/sync-records';
import { addSafeIntegers } from '../../domain/format/integers';
import type { Sale, SaleLine } from '../../domain/records/sales';
import { type KeptCount, readKeptCount } from '../../store/figures/kept-counts';
import { changedSales, type SalesWithLines } from '../../store/figures/sold-sums';
import { inOrderOfIds, replaceFigures } from '../../store/figures/sums';
import { findRow } from '../../store/row-copies';
import { sortOutSales } from './period-sales';
import { realizedLineRevenue } from './realized-revenue';

/** In the sales of one store. */
export interface SoldGoods {
  id: string;
  variantId: string;
  storeId: string | null;
  quantity: number;
  /** Of the lines, before a discount on the whole sale. */
  totalAmount: number;
  /** With the lines' shares of such discounts. */
  revenue: number;
  cost: number;
  /** Whatever came back. */
  soldQuantity: number;
}

const nothing = { quantity: 0, totalAmount: 0, revenue: 0, cost: 0, soldQuantity: 0 };
const amounts = Object.keys(nothing) as (keyof typeof nothing)[];

/** Of all the years. */
export function loadEverSoldGoods(
  pendingChanges: readonly LocalPendingChange[],
): Promise<readonly SoldGoods[]> {
  return readKeptCount(soldGoods, pendingChanges);
}

export const soldGoods: KeptCount<SoldGoods> = {
  name: 'soldGoods',
  version: '1',
  tables: ['sales', 'saleLines'],
  maxChanges: 10_000,
  countAll: async (tables) => {
    const goods: GoodsById = new Map();
    await tables.inParts('sales', async (sales, firstId, lastId) => {
      addGoods(goods, sumSoldGoods(sales, await tables.between('saleLines', 'saleId', firstId, lastId)));
    });
    return inOrderOfIds(withoutEmpty(goods));
  },
  correct: async (figures, changes, tables) => {
    const { before, now } = await changedSales(changes, tables);
    const sumOf = ({ sales, lines }: SalesWithLines) => sumSoldGoods(sales, lines);
    const changed: GoodsById = new Map();
    addGoods(changed, sumOf(now));
    addGoods(changed, sumOf(before), -1);
    for (const id of [...changed.keys()]) {
      const known = findRow(id, figures);
      if (known) addGoods(changed, [known]);
    }
    return replaceFigures(figures, changed.keys(), withoutEmpty(changed));
  },
};

/** Each sale must have all its lines: they share its discount. */
export function sumSoldGoods(sales: readonly Sale[], saleLines: readonly SaleLine[]): SoldGoods[] {
  const { goodsSales, returns } = sortOutSales(sales);
  const linesBySale = groupBy(saleLines, ({ saleId }) => saleId);
  const goods: GoodsById = new Map();
  for (const sale of [...goodsSales, ...returns]) {
    const lines = linesBySale.get(sale.id) ?? [];
    const revenue = realizedLineRevenue({ sale, lines, arithmeticLabel: 'Product revenue' });
    const storeId = sale.storeId ?? null;
    const isReturn = sale.saleType === 'return';
    for (const { id, variantId, quantity, lineTotal, costTotal } of lines) {
      const sold = {
        id: `${variantId} ${storeId}`,
        variantId,
        storeId,
        quantity,
        totalAmount: lineTotal,
        revenue: revenue.get(id) ?? 0,
        cost: costTotal,
        soldQuantity: isReturn ? 0 : quantity,
      };
      addGoods(goods, [sold], isReturn ? -1 : 1);
    }
  }
  return [...goods.values()];
}

/** What is left of the goods without the others. */
export function subtractGoods(goods: readonly SoldGoods[], others: readonly SoldGoods[]): SoldGoods[] {
  const left: GoodsById = new Map();
  addGoods(left, goods);
  addGoods(left, others, -1);
  return withoutEmpty(left);
}

type GoodsById = Map<string, SoldGoods>;

function addGoods(sums: GoodsById, goods: readonly SoldGoods[], sign: 1 | -1 = 1): void {
  for (const sold of goods) {
    const sum = sums.get(sold.id) ?? { ...sold, ...nothing };
    sums.set(sold.id, sum);
    for (const amount of amounts) {
      sum[amount] = addSafeIntegers(sum[amount], sign * sold[amount], 'Sold goods');
    }
  }
}

const withoutEmpty = (goods: GoodsById) =>
  [...goods.values()].filter((sold) => amounts.some((amount) => sold[amount] !== 0));
