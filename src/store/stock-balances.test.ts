import { describe, expect, it } from 'vitest';
import { defaultStoreLocationId } from '../domain/records/locations';
import type { StockAvailabilityProjection } from '../domain/records/projections';
import type { StockMovement } from '../domain/records/stock';
import {
  onHandAtLocation,
  projectedStockByVariant,
  stockBalanceByLot,
  stockBalanceByVariant,
  stockBalanceByVariantAndLocation,
} from './stock-balances';

function movement(variantId: string, quantityDelta: number, place: Partial<StockMovement> = {}) {
  return { variantId, quantityDelta, locationId: 'hall', lotId: null, ...place } as StockMovement;
}

const movements = [
  movement('shirt', 10, { lotId: 'lot-1' }),
  movement('shirt', -3, { lotId: 'lot-1' }),
  movement('shirt', 5, { locationId: 'container', lotId: 'lot-2' }),
  // Rows from before there were locations.
  movement('shirt', 2, { locationId: undefined }),
  movement('coat', -1),
];

describe('stock balances', () => {
  it('sums the movements by variant, by location and by lot', () => {
    expect(Object.fromEntries(stockBalanceByVariant(movements))).toEqual({ shirt: 14, coat: -1 });
    expect(stockBalanceByVariantAndLocation(movements).get('shirt')).toEqual(
      new Map([
        ['hall', 7],
        ['container', 5],
        [defaultStoreLocationId, 2],
      ]),
    );
    expect(Object.fromEntries(stockBalanceByLot(movements))).toEqual({ 'lot-1': 7, 'lot-2': 5 });
  });

  it.each([
    ['one location', { locationIds: ['hall'] }, { shirt: 7, coat: -1 }],
    ['the built-in store', { locationIds: [defaultStoreLocationId] }, { shirt: 2 }],
    ['lots, which leaves out stock without one', { lotIds: ['lot-1', 'lot-2'] }, { shirt: 12 }],
    ['an empty list', { variantIds: [] }, {}],
  ])('restricts to %s', (_name, filter, expected) => {
    expect(Object.fromEntries(stockBalanceByVariant(movements, filter))).toEqual(expected);
  });

  it('reads a missing balance as none on hand', () => {
    expect(onHandAtLocation(movements, 'shirt', defaultStoreLocationId)).toBe(2);
    expect(onHandAtLocation(movements, 'shirt', 'elsewhere')).toBe(0);
  });

  it('names what overflowed', () => {
    const huge = [movement('shirt', Number.MAX_SAFE_INTEGER), movement('shirt', 1)];
    expect(() => stockBalanceByVariant(huge)).toThrow(
      new RangeError('Остаток товара must be a safe integer.'),
    );
  });

  it('never counts a projection without a store among chosen stores', () => {
    const projections = [
      { storeId: 'alpha', locationId: 'hall', variantId: 'shirt', quantityOnHand: 4 },
      { storeId: null, locationId: 'hall', variantId: 'shirt', quantityOnHand: 30 },
    ].map((row) => row as StockAvailabilityProjection);
    expect(projectedStockByVariant(projections, { storeIds: ['alpha'] }).get('shirt')).toBe(4);
    expect(projectedStockByVariant(projections).get('shirt')).toBe(34);
  });
});
