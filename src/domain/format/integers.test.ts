import { expect, test } from 'vitest';
import { addSafeIntegers, multiplySafeIntegers, subtractSafeIntegers, sumSafeIntegers } from './integers';

const largest = Number.MAX_SAFE_INTEGER;

test.each([
  [() => addSafeIntegers(largest, 1), 'Integer sum must be a safe integer.'],
  [() => subtractSafeIntegers(-largest, 1), 'Integer difference must be a safe integer.'],
  [() => multiplySafeIntegers(94_906_266, 94_906_266), 'Integer product must be a safe integer.'],
  [() => addSafeIntegers(1.5, 1, 'Сумма'), 'Сумма must be a safe integer.'],
  [() => addSafeIntegers(0.5, 0.5), 'Integer sum must be a safe integer.'],
  [() => sumSafeIntegers([largest, 1, -1], 'Остаток товара'), 'Остаток товара must be a safe integer.'],
])('%s leaves the safe range', (compute, message) => {
  expect(compute).toThrow(new RangeError(message));
});

test('results up to the very edge are exact', () => {
  expect(addSafeIntegers(largest - 1, 1)).toBe(largest);
  expect(multiplySafeIntegers(94_906_265, 94_906_265)).toBe(9_007_199_136_250_225);
  expect(sumSafeIntegers([])).toBe(0);
});

test('a product of nothing has no sign', () => {
  expect(multiplySafeIntegers(0, -5)).toBe(0);
});
