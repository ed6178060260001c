/*
 * Pins down the Russian plural forms, the fold after three notes and the rules by which a note
 * gives up its first words as a title.
 */
import { expect, test } from 'vitest';
import { formatMoreHighlightsLabel, splitReleaseNoteLine, splitReleaseNotes } from './release-notes';

test('folded notes are counted in the form that Russian asks for', () => {
  expect([1, 21, 101].map((count) => formatMoreHighlightsLabel(count))).toEqual([
    'Ещё 1 изменение',
    'Ещё 21 изменение',
    'Ещё 101 изменение',
  ]);
  expect([2, 22, 104].map((count) => formatMoreHighlightsLabel(count))).toEqual([
    'Ещё 2 изменения',
    'Ещё 22 изменения',
    'Ещё 104 изменения',
  ]);
  // 11, 12, 14 and 112 end like 1, 2 and 4 but take the form for many, so the last digit alone
  // does not decide.
  for (const count of [0, 5, 11, 12, 14, 15, 112]) {
    expect(formatMoreHighlightsLabel(count)).toBe(`Ещё ${count} изменений`);
  }
  expect(formatMoreHighlightsLabel(2, 'uz-Latn')).toBe('Yana 2 ta oʻzgarish');
});

test('the first three notes are shown', () => {
  expect(splitReleaseNotes(['a', 'b', 'c', 'd'])).toEqual({
    visibleNotes: ['a', 'b', 'c'],
    hiddenNotes: ['d'],
  });
  expect(splitReleaseNotes(['a'], 0)).toEqual({ visibleNotes: [], hiddenNotes: ['a'] });
});

// The rows probe the limits: a title of two letters or of 53 is refused, a detail of two letters
// sends the search on to the next separator, and a second colon is not tried after the first has
// failed.
test.each([
  [' Продажи: итог больше не прыгает ', 'Продажи', 'итог больше не прыгает'],
  ['Склад - быстрее: карта открывается сразу', 'Склад - быстрее', 'карта открывается сразу'],
  ['Он: нет - карта открывается сразу', 'Он: нет', 'карта открывается сразу'],
  ['Чек | печать: да', 'Чек', 'печать: да'],
  ['Он: чек: печать работает', null, 'Он: чек: печать работает'],
  [`${'д'.repeat(53)}: печать работает`, null, `${'д'.repeat(53)}: печать работает`],
  [': печать работает', null, ': печать работает'],
  ['  ', null, ''],
])('%j is split into %j and %j', (note, title, detail) => {
  expect(splitReleaseNoteLine(note)).toEqual({ title, detail });
});
