import { expect, test } from 'vitest';
import { isSameData } from './while-same-rows';

test.each([
  ['equal rows', { id: 'a', sizes: ['46'] }, { id: 'a', sizes: ['46'] }, true],
  [
    'a field that has gone where an empty one has come',
    { id: 'a', note: 'x' },
    { id: 'a', day: undefined },
    false,
  ],
  ['an empty field in place of none', { id: 'a' }, { id: 'a', day: undefined }, false],
])('%s', (_what, left, right, isSame) => {
  expect(isSameData(left, right)).toBe(isSame);
  expect(isSameData(right, left)).toBe(isSame);
});
