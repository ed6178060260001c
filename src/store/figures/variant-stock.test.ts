import { expect, test } from 'vitest';
import { sampleLot, sampleMovement, sampleVariant } from '../../domain/commands/sample-records';
import { defaultStoreLocationId } from '../../domain/records/locations';
import { testId } from '../test-device';
import { allocateTransferLotsOldestFirst } from './variant-stock';

const variantId = sampleVariant().id;
const container = testId(30);

/** The lots 2 and 3 came in together, lot 1 later; two phones have carried a piece of lot 4 away. */
const stockLots = [
  { number: 1, createdAt: 20 },
  { number: 3, createdAt: 10 },
  { number: 2, createdAt: 10 },
  { number: 4, createdAt: 5 },
].map(({ number, createdAt }) => sampleLot({ id: testId(number), createdAt }));
const stockMovements = [
  { lot: 1, pieces: 5, locationId: container },
  { lot: 2, pieces: 3, locationId: container },
  { lot: 3, pieces: 4, locationId: container },
  { lot: 4, pieces: -1, locationId: container },
  { lot: 3, pieces: 9, locationId: defaultStoreLocationId },
].map(({ lot, pieces: quantityDelta, locationId }, index) =>
  sampleMovement({ id: testId(50 + index), lotId: testId(lot), locationId, quantityDelta }),
);
const take = (quantity: number) =>
  allocateTransferLotsOldestFirst({
    variantId,
    locationId: container,
    quantity,
    stockLots,
    stockMovements,
  }).map(({ lotId, quantity: taken }) => [Number(lotId.slice(-1)), taken]);

test.each([
  [0, []],
  [3, [[2, 3]]],
  [
    8,
    [
      [2, 3],
      [3, 4],
      [1, 1],
    ],
  ],
])('%d pieces leave the oldest lots of their place first', (quantity, taken) => {
  expect(take(quantity)).toEqual(taken);
});

test('what lies elsewhere, or is missing from another lot, can not be taken', () => {
  expect(() => take(12)).toThrow('Недостаточно остатка в выбранной локации.');
});
