// On a new phone the first count of ten years takes a minute. Until it is there, the figures of the goods in use are
// looked up for them alone.
import type { LocalPendingChange } from '../../domain/commands/sync-records';
import { waitMs } from '../../platform/idle';
import { keepZone } from '../../platform/query-zone';
import { isKept, type KeptSource, letGo, lookUpApart, readKept, type VariantsRequest } from '../kept-states';
import { wholeTables } from '../stored-tables';
import { type Counted, unchanged } from './counted-figures';
import { type Goods, rowsOfGoods } from './current-goods';
import { type CountOfGoods, sourceOf } from './kept-counts';
import { addUp, inOrderOfIds, type Sum } from './sums';

/** Mostly the count is there sooner. */
const longestWaitMs = 2_000;

/** The whole archive is counted as fast as it is looked up. */
const mostVariants = 20_000;

/**
 * The figures of these goods. Where the count of all goods is not there in time, nobody waits for it: what belongs to
 * the goods in use is soon looked up, and follows the changes until the count is there.
 */
export async function loadFiguresOfGoods<Figure extends Sum & { variantId: string }>(
  count: CountOfGoods<Figure>,
  allFigures: Promise<readonly Figure[]>,
  goods: Promise<Pick<Goods, 'variants'>>,
  pendingChanges: readonly LocalPendingChange[],
): Promise<readonly Figure[]> {
  const name = `${count.name} of goods`;
  const patienceMs = isKept(name) && !isKept(count.name) ? 0 : longestWaitMs;
  const inTime = Promise.race([allFigures, waitMs(patienceMs)]);
  const [{ variants }, counted] = await keepZone(Promise.all([goods, inTime]));
  if (counted) {
    letGo(name);
    return rowsOfGoods({ variants }, counted);
  }
  const lookedUp =
    variants.length > mostVariants ? allFigures : readLookedUp(name, count, variants, pendingChanges);
  // The count may still be the first to end.
  const figures = await keepZone(Promise.race([allFigures, lookedUp.catch(() => allFigures)]));
  return rowsOfGoods({ variants }, figures);
}

async function readLookedUp<Figure extends Sum>(
  name: string,
  count: CountOfGoods<Figure>,
  variants: Goods['variants'],
  pendingChanges: readonly LocalPendingChange[],
): Promise<readonly Figure[]> {
  const variantIds = variants.map(({ id }) => id);
  const { tables, takeOver } = sourceOf(count, Infinity);
  const source: KeptSource<Counted<Figure>, readonly LocalPendingChange[]> = {
    name,
    // Of other goods nothing is known yet.
    version: variantIds.join(' '),
    tables,
    takeOver,
    readAnew: async (_transaction, place) => {
      const figures = await lookUpApart(count.name, { variantIds, place });
      if (!figures) throw new Error('Only the whole count can tell.');
      return unchanged(figures as readonly Figure[]);
    },
  };
  const waiting = pendingChanges.filter(({ table }) => tables.includes(table));
  return (await readKept(source, waiting)).shown;
}

const variantsPerPart = 200;

/** The work of that thread. */
export async function lookUpFigures<Figure extends Sum>(
  { countOfVariants }: CountOfGoods<Figure>,
  { variantIds, place }: VariantsRequest,
): Promise<readonly Figure[]> {
  const tables = wholeTables(place);
  const figures = new Map<string, Figure>();
  for (let from = 0; from < variantIds.length; from += variantsPerPart) {
    addUp(figures, await countOfVariants(variantIds.slice(from, from + variantsPerPart), tables));
  }
  return inOrderOfIds(figures.values());
}
