import { expect, test } from 'vitest';
import { parseSizeRunRange, sizeRunsOverlap } from './size-run-ranges';

test.each([
  ['42-48', '46-52', true],
  ['42-48', '48', true],
  ['42-44', '46-52', false],
  ['S-L', 'M-XL', true],
  ['XXL', '2XL', true],
  ['XXS-M', 'S-L', true],
  ['44-50', 'M-XL', false],
  ['стандарт', 'Стандарт', true],
  ['стандарт', '42-48', false],
])('%s and %s overlap: %s', (left, right, overlap) => {
  expect(sizeRunsOverlap(parseSizeRunRange(left), parseSizeRunRange(right))).toBe(overlap);
});
