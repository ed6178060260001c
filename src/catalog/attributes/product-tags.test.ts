import { expect, test } from 'vitest';
import { normalizeAttributeText } from './attribute-words';
import { decodeProductTags, dedupeTagTexts, encodeProductTags } from './product-tags';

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

test('tags of no kind come back as they are stored, and of several cuts the first counts', () => {
  const other = ['Лето', ':x', 'style: ', 'Fabric:лён'];
  const tags = [
    'cut:трубы',
    'Лето',
    'cut:клёш',
    'details:карман',
    'details:карман',
    'style:a:b',
    ...other.slice(1),
  ];
  const decoded = {
    cut: 'трубы',
    fabric: null,
    details: ['карман'],
    style: 'a:b',
    sizeGroup: null,
    other,
  };
  expect(decodeProductTags(tags)).toEqual(decoded);
  expect(encodeProductTags(decoded)).toEqual(['cut:трубы', 'details:карман', 'style:a:b', ...other]);
});

test('blank values are not stored', () => {
  const tags = { cut: ' трубы ', fabric: '', details: ['карман', ' '], style: null, sizeGroup: 'рост 170' };
  expect(encodeProductTags({ ...tags, other: ['Лето'] })).toEqual([
    'cut:трубы',
    'details:карман',
    'sizeGroup:рост 170',
    'Лето',
  ]);
});

test('tags that compare equal are stored once, as first written', () => {
  expect(dedupeTagTexts(['cut:Трубы', 'cut трубы', '  ', '!!!', ' Лето  2026 '])).toEqual([
    'cut:Трубы',
    'Лето 2026',
  ]);
});
