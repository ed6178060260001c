import { expect, test } from 'vitest';
import { randomSource } from '../../tests/random';
import { sampleId, sampleMovement } from '../domain/commands/sample-records';
import type { StockMovement } from '../domain/records/stock';
import { countWholeStock, stockByVariantAndPlace } from './stock-figures';

const { upTo } = randomSource(12);
const storeIds = [sampleId(91), sampleId(92), null];
const locationIds = [sampleId(71), sampleId(72)];

const movement = () =>
  sampleMovement({
    id: sampleId(1 + upTo(300)),
    variantId: sampleId(400 + upTo(12)),
    storeId: storeIds[upTo(3)] ?? null,
    locationId: locationIds[upTo(2)] ?? '',
    quantityDelta: upTo(9) - 4,
  });

test('the count that follows the whole table is the count of the table, whatever has come, gone or changed', () => {
  const stores = [null, { storeId: sampleId(91), source: 'owner-default' as const }];
  let movements: StockMovement[] = [];
  for (let step = 0; step < 300; step += 1) {
    const added = Array.from({ length: upTo(step % 40 === 0 ? 150 : 5) }, movement);
    const goneIds = new Set([...added.map(({ id }) => id), ...(step % 3 === 0 ? [sampleId(upTo(300))] : [])]);
    const kept = movements.filter(({ id }) => !goneIds.has(id));
    // What has not reached the server yet stands behind the others.
    movements =
      step % 2 === 0 ? [...kept, ...added] : [...kept, ...added].sort((a, b) => (a.id < b.id ? -1 : 1));
    for (const currentStoreContext of stores) {
      const sources = { currentStoreContext, movements, stockAvailabilityProjections: [] };
      const followed = stockByVariantAndPlace(sources, countWholeStock);
      expect(piecesIn(followed), `step ${step}`).toEqual(piecesIn(stockByVariantAndPlace(sources)));
    }
  }
});

/** A place that has nothing left may be named or not. */
const piecesIn = (stock: ReturnType<typeof stockByVariantAndPlace>) =>
  [...stock]
    .flatMap(([variantId, places]) => [...places].map(([place, pieces]) => [variantId, place, pieces]))
    .filter(([, , pieces]) => pieces !== 0)
    .sort();
