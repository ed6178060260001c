// How much was sold, without a look at the sales of all the years.
import type { LocalPendingChange } from '../../domain/commands/sync-records';
import { addDaysToDayKey, type DayKey } from '../../domain/format/days';
import type { Sale, SaleLine } from '../../domain/records/sales';
import { isInCurrentStore } from '../store-scope';
import type { Tables } from '../stored-tables';
import { type Goods, rowsOfGoods } from './current-goods';
import { loadFiguresOfGoods } from './figures-of-goods';
import {
  type CountOfGoods,
  changedIds,
  type KeptCount,
  type RowsBefore,
  readKeptCount,
  rowsBefore,
} from './kept-counts';
import { addUp, correctSums, inOrderOfIds, type Sum } from './sums';

/** Pieces of a variant in finalized sales; what came back from customers is not taken off. */
export interface SoldSum extends Sum {
  variantId: string;
  /** Those of the sale and of its line. */
  storeIds: readonly [string | null, string | null];
  /** Null in the sums of all days. */
  dayKey: DayKey | null;
}

export interface SoldSums {
  ofAllDays: readonly SoldSum[];
  /** Day by day, also of some days before the recent ones. */
  ofRecentDays: readonly SoldSum[];
}

/** Both the sale and its line must belong to the store. */
export function isSoldIn(
  store: Parameters<typeof isInCurrentStore>[1],
  { storeIds }: Pick<SoldSum, 'storeIds'>,
): boolean {
  return storeIds.every((storeId) => isInCurrentStore({ storeId }, store));
}

/** Today and the 29 days before it are the recent ones. */
export const firstRecentDay = (today: DayKey): DayKey => addDaysToDayKey(today, -29);

export async function loadSoldSums(
  pendingChanges: readonly LocalPendingChange[],
  today: DayKey,
): Promise<SoldSums> {
  const [ofAllDays, ofRecentDays] = await Promise.all([
    readKeptCount(soldSums, pendingChanges),
    readKeptCount(recentlySoldSums(today), pendingChanges),
  ]);
  return { ofAllDays, ofRecentDays };
}

export async function loadSoldOfGoods(
  goods: Promise<Pick<Goods, 'variants'>>,
  pendingChanges: readonly LocalPendingChange[],
  today: DayKey,
): Promise<SoldSums> {
  const [ofAllDays, ofRecentDays] = await Promise.all([
    loadFiguresOfGoods(soldSums, readKeptCount(soldSums, pendingChanges), goods, pendingChanges),
    readKeptCount(recentlySoldSums(today), pendingChanges),
  ]);
  return { ofAllDays, ofRecentDays: rowsOfGoods(await goods, ofRecentDays) };
}

export const soldOfGoods = (
  goods: Pick<Goods, 'variants'>,
  { ofAllDays, ofRecentDays }: SoldSums,
): SoldSums => ({
  ofAllDays: rowsOfGoods(goods, ofAllDays),
  ofRecentDays: rowsOfGoods(goods, ofRecentDays),
});

export const soldSums: CountOfGoods<SoldSum> = {
  name: 'soldSums',
  version: '1',
  tables: ['sales', 'saleLines'],
  maxChanges: 10_000,
  countAll: async (tables) => {
    const sales: SoldSales = new Map();
    await tables.inParts('sales', (rows) => addSold(sales, rows));
    const sums = new Map<string, SoldSum>();
    await tables.inParts('saleLines', (lines) => addUp(sums, soldPieces(sales, lines)));
    return inOrderOfIds(sums.values());
  },
  correct: correctSoldSums(),
  countOfVariants: async (variantIds, tables) => {
    const lines = await tables.byIndex('saleLines', 'variantId', variantIds);
    const sales = await tables.byIds(
      'sales',
      lines.map(({ saleId }) => saleId),
    );
    return soldPieces(addSold(new Map(), sales), lines);
  },
};

/** Begun anew with every month. */
export function recentlySoldSums(today: DayKey): KeptCount<SoldSum> {
  const since = `${firstRecentDay(today).slice(0, 7)}-01`;
  return {
    name: 'recentlySoldSums',
    version: `1 ${since}`,
    tables: ['sales', 'saleLines'],
    maxChanges: 2_000,
    countAll: async (tables) => {
      const sales = addSold(new Map(), await tables.between('sales', 'dayKey', since), since);
      const sums = new Map<string, SoldSum>();
      addUp(sums, soldPieces(sales, await tables.byIndex('saleLines', 'saleId', sales.keys())));
      return inOrderOfIds(sums.values());
    },
    correct: correctSoldSums(since),
  };
}

/** By id, what a sale says of its lines. */
export type SoldSales = Map<string, Pick<Sale, 'storeId' | 'finalizedAt'> & Pick<SoldSum, 'dayKey'>>;

export function addSold(sold: SoldSales, sales: readonly Sale[], since?: DayKey): SoldSales {
  for (const { id, storeId, dayKey, finalizedAt, status, saleType } of sales) {
    if (status !== 'finalized' || saleType === 'return' || (since && dayKey < since)) continue;
    sold.set(id, { storeId, finalizedAt, dayKey: since ? dayKey : null });
  }
  return sold;
}

function soldPieces(sales: SoldSales, lines: readonly SaleLine[]): SoldSum[] {
  return lines.flatMap(({ saleId, variantId, storeId, quantity }) => {
    const sale = sales.get(saleId);
    if (sale === undefined) return [];
    const { dayKey } = sale;
    const storeIds = [sale.storeId ?? null, storeId ?? null] as const;
    const id = [variantId, dayKey, ...storeIds].join(' ');
    return [{ id, variantId, storeIds, dayKey, quantityDelta: quantity, rowCount: 1 }];
  });
}

function correctSoldSums(since?: DayKey): KeptCount<SoldSum>['correct'] {
  return async (sums, changes, tables) => {
    const { before, now } = await changedSales(changes, tables);
    const piecesOf = ({ sales, lines }: SalesWithLines) =>
      soldPieces(addSold(new Map(), sales, since), lines);
    return correctSums(sums, { gone: piecesOf(before), come: piecesOf(now) });
  };
}

export interface SalesWithLines {
  sales: readonly Sale[];
  lines: readonly SaleLine[];
}

/** A sale counts with all its lines: whatever has changed of it, it is taken off as it was and put in as it is. */
export async function changedSales(
  changes: RowsBefore,
  tables: Tables,
): Promise<{ before: SalesWithLines; now: SalesWithLines }> {
  const changedLines = await tables.byIds('saleLines', changedIds('saleLines', changes));
  const saleIds = new Set([
    ...changedIds('sales', changes),
    ...[...changedLines, ...rowsBefore('saleLines', [], changes)].map(({ saleId }) => saleId),
  ]);
  const [sales, lines] = await Promise.all([
    tables.byIds('sales', saleIds),
    tables.byIndex('saleLines', 'saleId', saleIds),
  ]);
  const before = {
    sales: rowsBefore('sales', sales, changes),
    lines: rowsBefore('saleLines', lines, changes),
  };
  return { before, now: { sales, lines } };
}
