import { expect, test } from 'vitest';
import { decodeProductTags, encodeProductTags } from './product-tags';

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
