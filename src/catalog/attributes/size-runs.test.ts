import { expect, test } from 'vitest';
import { dedupeSizeRunTexts, normalizeSizeRun } from './size-runs';

test.each([
  [null, null],
  ['   ', null],
  ['46', '46'],
  ['17', '17'],
  ['16', null],
  ['016', null],
  ['16-20', '16–20'],
  ['42 44 46 48', '42–48'],
  ['56-42', '56–42'],
  ['42–56', '42–56'],
  ['s/m/l/xl', 'S–XL'],
  ['S - M', 'S–M'],
  ['2xl', '2XL'],
  ['3x', '3X'],
  // These are typed with Cyrillic letters.
  ['ХЛ', 'XL'],
  ['м', 'M'],
  ['10xl', '10xl'],
  ['XXXXXL', 'XXXXXL'],
  ['XXXXS', 'XXXXS'],
  ['Размер 46', 'Размер 46'],
  ['42-56  рост 170', '42-56 рост 170'],
  ['!!!', '!!!'],
])('the size text %j is the run %j', (text, run) => {
  expect(normalizeSizeRun(text)).toBe(run);
});

test('equal size runs are stored once, as first written', () => {
  expect(dedupeSizeRunTexts(['S–XL', 's–xl', ' 42–56 ', '  '])).toEqual(['S–XL', '42–56']);
});
