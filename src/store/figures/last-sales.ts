import { byId } from '../../domain/collections';
import type { LocalPendingChange } from '../../domain/commands/sync-records';
import type { Identified } from '../row-journal';
import { type KeptCount, readKeptCount } from './kept-counts';
import { addSold, changedSales, type SalesWithLines, type SoldSales } from './sold-sums';
import { inOrderOfIds, replaceFigures } from './sums';

/** When a variant was last sold. */
export interface LastSale extends Identified {
  variantId: string;
  /** Those of the sale and of its line. */
  storeIds: readonly [string | null, string | null];
  soldAt: number;
}

export function loadLastSales(pendingChanges: readonly LocalPendingChange[]): Promise<readonly LastSale[]> {
  return readKeptCount(lastSales, pendingChanges);
}

export const lastSales: KeptCount<LastSale> = {
  name: 'lastSales',
  version: '1',
  tables: ['sales', 'saleLines'],
  maxChanges: 10_000,
  countAll: async (tables) => {
    const sales: SoldSales = new Map();
    await tables.inParts('sales', (rows) => addSold(sales, rows));
    const latest = new Map<string, LastSale>();
    await tables.inParts('saleLines', (lines) => keepLatest(latest, sales, lines));
    return inOrderOfIds(latest.values());
  },
  correct: async (figures, changes, tables) => {
    const { before, now } = await changedSales(changes, tables);
    const [gone, come, known] = [latestOf(before), latestOf(now), byId(figures)];
    // Where the last sale was taken back, the one before it is looked for among all sales of the variant.
    const lost = new Set(
      [...gone.values()]
        .filter(({ id, soldAt }) => soldAt === soldAtOf(known, id) && soldAtOf(come, id) < soldAt)
        .map(({ variantId }) => variantId),
    );
    const lines = await tables.byIndex('saleLines', 'variantId', lost);
    const sales = await tables.byIds('sales', new Set(lines.map(({ saleId }) => saleId)));
    const later = [...come.values()].filter(
      ({ id, variantId, soldAt }) => !lost.has(variantId) && soldAt > soldAtOf(known, id),
    );
    const fresh = [...latestOf({ sales, lines }).values(), ...later];
    const ofLost = figures.filter(({ variantId }) => lost.has(variantId));
    return replaceFigures(figures, new Set([...ofLost, ...fresh].map(({ id }) => id)), fresh);
  },
};

const soldAtOf = (sales: ReadonlyMap<string, LastSale>, id: string) => sales.get(id)?.soldAt ?? -1;

function keepLatest(latest: Map<string, LastSale>, sales: SoldSales, lines: SalesWithLines['lines']): void {
  for (const { saleId, variantId, storeId } of lines) {
    const sale = sales.get(saleId);
    if (sale === undefined) continue;
    const storeIds = [sale.storeId ?? null, storeId ?? null] as const;
    const id = [variantId, ...storeIds].join(' ');
    const soldAt = sale.finalizedAt;
    if (soldAtOf(latest, id) < soldAt) latest.set(id, { id, variantId, storeIds, soldAt });
  }
}

function latestOf({ sales, lines }: SalesWithLines): ReadonlyMap<string, LastSale> {
  const latest = new Map<string, LastSale>();
  keepLatest(latest, addSold(new Map(), sales), lines);
  return latest;
}
