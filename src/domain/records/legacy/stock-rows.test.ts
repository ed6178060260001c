import { expect, it } from 'vitest';
import { sampleMovement } from '../../commands/sample-records';
import { upgradeLegacyStockMovement } from './stock-rows';

it.each([
  [0, 0],
  [undefined, 7],
  [Number.NaN, 7],
  [-2, 7],
  [1.5, 7],
])('an old adjustment that counted %s pieces does not stop the upgrade', (countedOnHand, counted) => {
  const movement = sampleMovement({ movementType: 'adjustment', reason: 'damage' });
  expect(upgradeLegacyStockMovement({ ...movement, countedOnHand }, 7).countedOnHand).toBe(counted);
});
