import { expect, test } from 'vitest';
import { realizedLineRevenue } from './realized-revenue';

const realize = (
  total: number,
  lineTotals: readonly number[],
  originType: 'sale' | 'opening-balance' = 'sale',
) => {
  const lines = lineTotals.map((lineTotal, index) => ({ id: 'abc'[index] ?? '', lineTotal }));
  return [...realizedLineRevenue({ sale: { total, originType }, lines }).values()];
};

test.each([
  [10, [5, 3], [6, 4]],
  [1_000, [300, 300, 300], [334, 333, 333]],
  [100, [1, 1, 1], [34, 33, 33]],
  [50, [0, 0], [0, 0]],
  [9_007_199_254_740_991, [3_000_000_001, 6_000_000_001], [3_002_399_751_913_930, 6_004_799_502_827_061]],
])('a total of %d over lines of %j brings %j', (total, lineTotals, expected) => {
  const revenue = realize(total, lineTotals);
  expect(revenue).toEqual(expected);
});

test('an opening balance sold nothing, and a broken line total is not spread', () => {
  expect(realize(10, [5, 5], 'opening-balance')).toEqual([0, 0]);
  expect(() => realize(10, [-1])).toThrow('Realized sale revenue must be a safe non-negative integer.');
});
