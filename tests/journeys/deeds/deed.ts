import { addDaysToDayKey, type DayKey, toDayKey } from '../../../src/domain/format/days';
import type { ProductVariant } from '../../../src/domain/records/products';
import { posDatabase } from '../../../src/store/database';
import { loadLocalStockLots } from '../../../src/store/large-tables-in-test';
import { loadLocalCustomers, loadLocalProductVariants } from '../../../src/store/table-readers';
import type { Random } from '../../random';

/**
 * What somebody does with his phone: how often, compared with the others, and what it is. Who has signed a new record with
 * the note answers with the note: it has to be found in the books again, once.
 */
export type DeedTable = Readonly<
  Record<string, readonly [weight: number, act: (random: Random, note: string) => Promise<unknown>]>
>;

export const today = (): DayKey => toDayKey(Date.now());
export const nextWeek = (): DayKey => addDaysToDayKey(today(), 7);

export async function anyCustomer(random: Random): Promise<string> {
  return random.pick(await loadLocalCustomers())?.id ?? '';
}

/** Mostly of goods that there are any of. */
export async function anyVariant(random: Random): Promise<string> {
  // A seller's phone knows no lots.
  const stocked = [
    ...(await loadLocalStockLots()),
    ...(await posDatabase.stockAvailabilityProjections.toArray()),
  ];
  const inStock = new Set(stocked.map(({ variantId }) => variantId));
  const active = (await loadLocalProductVariants()).filter(({ isActive }) => isActive);
  const isOffered = ({ id }: ProductVariant) => inStock.has(id) || random.chance(0.05);
  return random.pick(active.filter(isOffered))?.id ?? '';
}
