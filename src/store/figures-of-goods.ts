import type { LocalPendingChange } from '../domain/commands/sync-records';
import { waitMs } from '../platform/idle';
import { type Goods, rowsOfGoods } from './current-goods';
import type { CountOfGoods } from './kept-counts';
import { type GoodsRequest, keepZone, lookUpApart } from './kept-states';
import { readTables } from './read-tables';
import { addUp, inOrderOfIds, type Sum } from './sums';

/** On a new phone the first count of ten years takes a minute. */
const longestWaitMs = 2_000;

/** The whole archive is counted as fast as it is looked up. */
const mostVariants = 20_000;

/**
 * The figures of these goods. Where the count of all goods is not there in time, nobody waits for it: what belongs to
 * the goods in use is soon looked up.
 */
export async function loadFiguresOfGoods<Figure extends Sum & { variantId: string }>(
  { name, tables }: CountOfGoods<Figure>,
  allFigures: Promise<readonly Figure[]>,
  goods: Promise<Pick<Goods, 'variants'>>,
  pendingChanges: readonly LocalPendingChange[],
): Promise<readonly Figure[]> {
  const lookUp = async (variants: Goods['variants']) => {
    if (variants.length > mostVariants) return allFigures;
    const found = await lookUpApart(name, {
      variantIds: variants.map(({ id }) => id),
      pendingChanges: pendingChanges.filter(({ table }) => tables.includes(table)),
    });
    return (found as readonly Figure[] | null) ?? allFigures;
  };
  const inTime = Promise.race([allFigures, waitMs(longestWaitMs)]);
  const [{ variants }, counted] = await keepZone(Promise.all([goods, inTime]));
  // The count may still be the first to end.
  const figures = counted ?? (await keepZone(Promise.race([allFigures, lookUp(variants)])));
  return rowsOfGoods({ variants }, figures);
}

/** Between two parts something can be sold. */
const variantsPerPart = 200;

/** The work of that thread. */
export async function lookUpFigures<Figure extends Sum>(
  { tables: names, countOfVariants }: CountOfGoods<Figure>,
  { variantIds, pendingChanges }: GoodsRequest,
): Promise<readonly Figure[]> {
  const figures = new Map<string, Figure>();
  for (let from = 0; from < variantIds.length; from += variantsPerPart) {
    const some = variantIds.slice(from, from + variantsPerPart);
    addUp(figures, await readTables(names, pendingChanges, (tables) => countOfVariants(some, tables)));
  }
  return inOrderOfIds(figures.values());
}
