import { expect, test } from 'vitest';
import { dedupeTagTexts, normalizeAttributeText } from './attribute-words';

test.each([
  [null, ''],
  ["Ko'ylak", 'koʻylak'],
  ['Koʼylak', 'koʻylak'],
  ['cut:Трубы', 'cut трубы'],
  ['T-Shirt!!', 't shirt'],
  ['  Лён,  хлопок ', 'лён хлопок'],
])('%j is compared as %j', (text, compared) => {
  expect(normalizeAttributeText(text)).toBe(compared);
});

test('tags that compare equal are stored once, as first written', () => {
  expect(dedupeTagTexts(['cut:Трубы', 'cut трубы', '  ', '!!!', ' Лето  2026 '])).toEqual([
    'cut:Трубы',
    'Лето 2026',
  ]);
});
