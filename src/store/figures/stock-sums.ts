// How much lies where, without a look at the movements of all the years.
import { Dexie } from 'dexie';
import { groupBy, sumByKey } from '../../domain/collections';
import type { LocalPendingChange } from '../../domain/commands/sync-records';
import type { StockMovement } from '../../domain/records/stock';
import { waitMs } from '../../platform/idle';
import { keepZone } from '../../platform/query-zone';
import { rowsBeginningWith } from '../row-copies';
import { locationOf, type MovedLotPieces, type MovedPieces } from '../stock-balances';
import type { Tables } from '../stored-tables';
import type { Goods } from './current-goods';
import { loadFiguresOfGoods } from './figures-of-goods';
import { type CountOfGoods, changedIds, readKeptCount, rowsBefore } from './kept-counts';
import { addUp, correctSums, inOrderOfIds, type Sum } from './sums';

/**
 * What all movements of a variant in one place come to. It reads like a single movement. Of goods with many movements
 * each lot has its own sum.
 */
export type StockSum = Sum &
  MovedPieces & {
    /** Absent where the lots are not told apart. */
    lotId?: string | null;
  };

type LotSum = StockSum & MovedLotPieces;

/** A best seller gets thousands a year; fewer than these are read as fast as their sums. */
const manyMovements = 200;

/** None until they have been counted. */
let lastSums: readonly StockSum[] = [];

export async function loadStockSums(
  pendingChanges: readonly LocalPendingChange[],
): Promise<readonly StockSum[]> {
  lastSums = await readKeptCount(stockSums, pendingChanges);
  return lastSums;
}

export const loadStockOfGoods = (
  goods: Promise<Pick<Goods, 'variants'>>,
  pendingChanges: readonly LocalPendingChange[],
): Promise<readonly StockSum[]> =>
  loadFiguresOfGoods(stockSums, loadStockSums(pendingChanges), goods, pendingChanges);

/** Inside a transaction its own writes count, which no sum has yet. */
export function hasLotSums(variantId: string): boolean {
  return !Dexie.currentTransaction && lotSumsOf(variantId, lastSums).length > 0;
}

/** When the sums have to be counted anew, which takes long, nobody waits for them. */
const longestWaitMs = 500;

/** None of a variant that has few movements, and none at all when they are not there in time. */
export async function loadLotSums(
  variantIds: readonly string[],
  pendingChanges: readonly LocalPendingChange[],
): Promise<LotSum[]> {
  const inTime = Promise.race([loadStockSums(pendingChanges), waitMs(longestWaitMs)]);
  lastSums = (await keepZone(inTime)) ?? [];
  return variantIds.flatMap((variantId) => lotSumsOf(variantId, lastSums));
}

/** About so many are read at a time, but all of a variant together. */
const rowsPerPart = 2_000;

export const stockSums: CountOfGoods<StockSum> = countStock(manyMovements);

export function countStock(movementsToTellLots: number): CountOfGoods<StockSum> {
  const isBusy = (sums: readonly StockSum[]) =>
    sums.reduce((count, { rowCount }) => count + rowCount, 0) >= movementsToTellLots;

  /** Goods that have got many movements since, or have them no longer, are counted in the other way. */
  async function tellLots(
    sums: readonly StockSum[],
    variantIds: Iterable<string>,
    tables: Tables,
  ): Promise<readonly StockSum[]> {
    const misfits = new Map<string, readonly StockSum[]>();
    for (const variantId of variantIds) {
      const known = sumsOfVariant(variantId, sums);
      if (isBusy(known) !== known.some(isOfLot)) misfits.set(variantId, known);
    }
    const come = new Map<string, StockSum>();
    for (const movement of await tables.byIndex('stockMovements', 'variantId', misfits.keys())) {
      addUp(
        come,
        isBusy(misfits.get(movement.variantId) ?? []) ? sumsByLot(movement) : [sumByPlace(movement)],
      );
    }
    return correctSums(sums, { gone: [...misfits.values()].flat(), come: [...come.values()] });
  }

  return {
    name: 'stockSums',
    version: `2 ${movementsToTellLots}`,
    tables: ['stockMovements'],
    maxChanges: 20_000,
    countAll: async (tables) => {
      const byPlace = new Map<string, StockSum>();
      await tables.inParts('stockMovements', (movements) => addUp(byPlace, movements.map(sumByPlace)));
      const rowCounts = sumByKey(byPlace.values(), variantOf, ({ rowCount }) => rowCount, 'Движения товара');
      const busy = [...rowCounts].filter(([, rowCount]) => rowCount >= movementsToTellLots);
      let rowsSoFar = 0;
      const parts = groupBy(busy, ([, rowCount]) => {
        rowsSoFar += rowCount;
        return Math.floor(rowsSoFar / rowsPerPart);
      });
      let sums: readonly StockSum[] = inOrderOfIds(byPlace.values());
      for (const part of parts.values()) {
        const variantIds = part.map(([variantId]) => variantId);
        sums = await tellLots(sums, variantIds, tables);
      }
      return sums;
    },
    correct: async (sums, changes, tables) => {
      const come = await tables.byIds('stockMovements', changedIds('stockMovements', changes));
      const gone = rowsBefore('stockMovements', [], changes);
      const sumsOf = (movement: StockMovement) =>
        sumsOfVariant(movement.variantId, sums).some(isOfLot) ? sumsByLot(movement) : sumByPlace(movement);
      const corrected = correctSums(sums, { gone: gone.flatMap(sumsOf), come: come.flatMap(sumsOf) });
      return tellLots(corrected, [...gone, ...come].map(variantOf), tables);
    },
    countOfVariants: async (variantIds, tables) =>
      (await tables.byIndex('stockMovements', 'variantId', variantIds)).map(sumByPlace),
  };
}

const variantOf = ({ variantId }: MovedPieces) => variantId;
const isOfLot = (sum: StockSum): sum is LotSum => sum.lotId !== undefined;

/** Their ids begin with that of the variant. */
const sumsOfVariant = (variantId: string, sums: readonly StockSum[]) =>
  rowsBeginningWith(`${variantId} `, sums);
const lotSumsOf = (variantId: string, sums: readonly StockSum[]) =>
  sumsOfVariant(variantId, sums).filter(isOfLot);

function sumByPlace(movement: StockMovement): StockSum {
  const { variantId, quantityDelta } = movement;
  const [storeId, locationId] = [movement.storeId ?? null, locationOf(movement)];
  const id = [variantId, locationId, storeId].join(' ');
  return { id, storeId, variantId, locationId, quantityDelta, rowCount: 1 };
}

/**
 * A lot's sum has its pieces, but not the number of its movements, so that nothing is left of an empty one. That there
 * were lots is told by a sum without pieces, which counts the movements of them all.
 */
function sumsByLot(movement: StockMovement): StockSum[] {
  const place = sumByPlace(movement);
  const sumOf = (lotId: string | null, figures: Partial<Sum>) => ({
    ...place,
    id: `${place.id} ${lotId}`,
    lotId,
    ...figures,
  });
  const { lotId } = movement;
  return lotId ? [sumOf('lots', { quantityDelta: 0 }), sumOf(lotId, { rowCount: 0 })] : [sumOf(null, {})];
}
