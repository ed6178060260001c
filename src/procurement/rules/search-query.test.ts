import { expect, test } from 'vitest';
import { matchesSearchQuery } from './search-query';

test.each([
  ['', true],
  ["  qo'ng'ir  KURTKA", true],
  ['kurtka qoʻng', true],
  ['kurtka qora', false],
])('every word of "%s" is looked for in all texts: %s', (query, isFound) => {
  expect(matchesSearchQuery(query, [null, 'Qoʻngʻir', undefined, 'kurtka'])).toBe(isFound);
});
