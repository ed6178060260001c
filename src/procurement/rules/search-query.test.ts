import { expect, test } from 'vitest';
import { matchesSearchQuery } from './search-query';

test.each([
  ['', true],
  ["  qo'ng'ir  KURTKA", true],
  ['kurtka qoʻngʻir', false],
])('"%s" is looked for in all texts as one: %s', (query, isFound) => {
  expect(matchesSearchQuery(query, [null, 'Qoʻngʻir', undefined, 'kurtka'])).toBe(isFound);
});
