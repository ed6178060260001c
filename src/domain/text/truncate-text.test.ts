import { expect, test } from 'vitest';
import { truncateText } from './truncate-text';

test('cuts a text at its limit, but never an emoji in half', () => {
  expect(truncateText('12345', 5)).toBe('12345');
  expect(truncateText('123456', 5)).toBe('12345');
  expect(truncateText('123👕', 5)).toBe('123👕');
  expect(truncateText('1234👕', 5)).toBe('1234');
});
