import { expect, test } from 'vitest';
import { correctPlace } from './count-correction';

const lotsOf = (pieces: readonly number[]) =>
  pieces.map((count, index) => ({ lot: { id: `L${index}` }, pieces: count }));

test.each([
  {
    name: 'missing pieces',
    lots: [3, 2, 10],
    onHand: 15,
    counted: 11,
    changes: { L0: -3, L1: -1 },
    added: 0,
  },
  { name: 'more than known', lots: [3], onHand: 3, counted: 5, changes: {}, added: 2 },
  { name: 'nothing to put right', lots: [3, 2], onHand: 5, counted: 5, changes: {}, added: 0 },
  { name: 'a lot below 0', lots: [-5, 5], onHand: 0, counted: 0, changes: { L0: 5, L1: -5 }, added: 0 },
  { name: 'less than nothing', lots: [-5], onHand: -5, counted: 0, changes: { L0: 5 }, added: 0 },
  { name: 'pieces without a lot', lots: [5], onHand: 14, counted: 14, changes: { null: -9 }, added: 9 },
])('$name', ({ lots, onHand, counted, changes, added }) => {
  const correction = correctPlace({ lots: lotsOf(lots), onHand, counted });
  expect(
    Object.fromEntries(correction.changes.map(({ lotId, quantityDelta }) => [lotId, quantityDelta])),
  ).toEqual(changes);
  expect(correction.newLotPieces).toBe(added);
});

test('whatever lay there, the place then holds what was counted, and all of it in lots', () => {
  let seed = 7;
  const random = (from: number, to: number) => {
    seed = (seed * 48_271) % 2_147_483_647;
    return from + (seed % (to - from + 1));
  };
  for (let round = 0; round < 2_000; round++) {
    const lots = lotsOf(Array.from({ length: random(0, 5) }, () => random(-6, 9)));
    const withoutLot = random(-4, 4);
    const onHand = lots.reduce((sum, { pieces }) => sum + pieces, withoutLot);
    const counted = random(0, 20);
    const { changes, newLotPieces } = correctPlace({ lots, onHand, counted });
    const after = new Map<string | null, number>([
      [null, withoutLot],
      ...lots.map(({ lot, pieces }) => [lot.id, pieces] as const),
    ]);
    for (const { lotId, quantityDelta } of changes) {
      after.set(lotId, (after.get(lotId) ?? 0) + quantityDelta);
    }
    expect(after.get(null)).toBe(0);
    expect(Math.min(...after.values())).toBeGreaterThanOrEqual(0);
    expect([...after.values()].reduce((sum, pieces) => sum + pieces, newLotPieces)).toBe(counted);
  }
});
