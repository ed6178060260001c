import { expect, test } from 'vitest';
import { hasOpenBalance } from './hidden-customers';

test('credit is an open balance, a debt below nothing is not', () => {
  expect(hasOpenBalance({ outstandingBalance: 0, creditBalance: 5 })).toBe(true);
  expect(hasOpenBalance({ outstandingBalance: -5, creditBalance: 0 })).toBe(false);
});
