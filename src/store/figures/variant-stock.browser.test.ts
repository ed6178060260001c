import { expect, test } from 'vitest';
import { sampleId, sampleMovement } from '../../domain/commands/sample-records';
import type { LocalPendingChange } from '../../domain/commands/sync-records';
import type { StockMovement } from '../../domain/records/stock';
import { keepPhoneFree } from '../../platform/idle';
import { posDatabase } from '../database';
import { type MovedLotPieces, onHandAtLocation, stockBalanceByLot } from '../stock-balances';
import { oneOf, upTo } from './kept-counts-in-test';
import { loadStockSums } from './stock-sums';
import { loadMovedPieces } from './variant-stock';

const [bestSeller, other] = [sampleId(401), sampleId(402)];
const [shop, warehouse] = [sampleId(71), sampleId(72)];
const [store, otherStore] = [sampleId(91), sampleId(92)];
const soldOutLot = sampleId(50);

const someMovements = (first: number, count: number, variantId: string) =>
  Array.from({ length: count }, (_none, index) =>
    sampleMovement({
      id: sampleId(first + index),
      variantId,
      storeId: oneOf([store, otherStore, null]),
      locationId: oneOf([shop, warehouse]),
      lotId: oneOf([null, sampleId(51), sampleId(52), sampleId(53)]),
      quantityDelta: upTo(19) - 9,
    }),
  );
const waitingFor = (payload: StockMovement): LocalPendingChange =>
  ({
    id: payload.id,
    mutationId: 'sale',
    changeIndex: 0,
    createdAt: 1,
    table: 'stockMovements',
    recordId: payload.id,
    operation: 'upsert',
    payload,
  }) as const;

/** All that anybody asks of movements. */
function figuresOf(movements: readonly MovedLotPieces[]) {
  return [store, otherStore, null].flatMap((storeId) => {
    const ofStore = movements.filter((movement) => movement.storeId === storeId);
    return [shop, warehouse].flatMap((locationId) =>
      [bestSeller, other].map((variantId) => {
        const lots = stockBalanceByLot(ofStore, { variantIds: [variantId], locationIds: [locationId] });
        return {
          onHand: onHandAtLocation(ofStore, variantId, locationId),
          lots: new Map([...lots].filter(([, pieces]) => pieces !== 0).sort()),
          hadLots: ofStore.some((movement) => movement.variantId === variantId && Boolean(movement.lotId)),
        };
      }),
    );
  });
}

test('of a best seller the sums are read, which leave the same in every lot', async () => {
  const inAndOut = [30, -12, -18].map((quantityDelta, index) =>
    sampleMovement({ id: sampleId(10 + index), variantId: bestSeller, lotId: soldOutLot, quantityDelta }),
  );
  await posDatabase.stockMovements.bulkPut([
    ...inAndOut,
    ...someMovements(1_000, 400, bestSeller),
    ...someMovements(2_000, 40, other),
  ]);
  const waiting = someMovements(1_390, 20, bestSeller).map(waitingFor);
  const load = () => loadMovedPieces([bestSeller, other, bestSeller], waiting);
  const movements = await load();
  expect(movements).toHaveLength(453);

  await loadStockSums(waiting);
  const sums = await load();
  expect(sums.length).toBeLessThan(80);
  expect(figuresOf(sums)).toEqual(figuresOf(movements));
  expect(sums.some(({ lotId }) => lotId === soldOutLot)).toBe(false);

  // What a transaction has written nobody else knows yet.
  await posDatabase.transaction('rw', posDatabase.stockMovements, async () => {
    await posDatabase.stockMovements.bulkPut(someMovements(3_000, 7, bestSeller));
    expect(await load()).toHaveLength(460);
  });
  const plain = await posDatabase.transaction('r', posDatabase.stockMovements, async () => await load());
  expect(figuresOf(await load())).toEqual(figuresOf(plain));
});

test('while all stock is counted anew, nobody waits for it', async () => {
  // A busy machine may need another moment also for what has been counted.
  const expectSums = () =>
    expect.poll(async () => (await loadMovedPieces([bestSeller], [])).length).toBeLessThan(40);
  await posDatabase.stockMovements.clear();
  await posDatabase.stockMovements.bulkPut(someMovements(1_000, 300, bestSeller));
  await loadStockSums([]);
  await expectSums();

  await posDatabase.stockMovements.clear();
  await posDatabase.stockMovements.bulkPut(someMovements(1_000, 310, bestSeller));
  // A count rests while somebody saves.
  keepPhoneFree();
  expect(await loadMovedPieces([bestSeller], [])).toHaveLength(310);
  await loadStockSums([]);
  await expectSums();
});
