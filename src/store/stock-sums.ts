import type { LocalPendingChange } from '../domain/commands/sync-records';
import type { StockMovement } from '../domain/records/stock';
import { changedIds, type KeptCount, readKeptCount, rowsBefore } from './kept-counts';
import { locationOf, type MovedPieces } from './stock-balances';
import { addUp, correctSums, inOrderOfIds, type Sum } from './sums';

/** What all movements of a variant in one place come to. It reads like a single movement. */
export type StockSum = Sum & MovedPieces;

/** How much lies where, without a look at the movements of all the years. */
export function loadStockSums(pendingChanges: readonly LocalPendingChange[]): Promise<readonly StockSum[]> {
  return readKeptCount(stockSums, pendingChanges);
}

export const stockSums: KeptCount<StockSum> = {
  name: 'stockSums',
  version: '1',
  tables: ['stockMovements'],
  maxChanges: 20_000,
  countAll: async (tables) => {
    const sums = new Map<string, StockSum>();
    await tables.inParts('stockMovements', (movements) => addUp(sums, movements.map(sumOfOne)));
    return inOrderOfIds(sums.values());
  },
  correct: async (sums, changes, tables) => {
    const come = await tables.byIds('stockMovements', changedIds('stockMovements', changes));
    const gone = rowsBefore('stockMovements', [], changes);
    return correctSums(sums, { gone: gone.map(sumOfOne), come: come.map(sumOfOne) });
  },
};

function sumOfOne(movement: StockMovement): StockSum {
  const { variantId, quantityDelta } = movement;
  const [storeId, locationId] = [movement.storeId ?? null, locationOf(movement)];
  const id = [variantId, locationId, storeId].join(' ');
  return { id, storeId, variantId, locationId, quantityDelta, rowCount: 1 };
}
