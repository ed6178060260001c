import { expect, test } from 'vitest';
import { colorSwatchFor } from '../../catalog/color-swatch';
import { formatCount } from '../../domain/format/numbers';
import { itemUnitForms } from '../../domain/text/unit-forms';
import { parsePackSizeInput } from './labels';

test('counted goods take the right form', () => {
  expect([0, 3, 21].map((count) => formatCount(count, 'ru', itemUnitForms))).toEqual([
    '0 товаров',
    '3 товара',
    '21 товар',
  ]);
  expect(formatCount(5, 'uz-Latn', itemUnitForms)).toBe('5 ta tovar');
});

test.each([
  [' 12 ', 12],
  ['0', null],
  ['-3', null],
  ['1.5', null],
  ['', null],
])('the pack size typed as "%s" is %j', (text, size) => {
  expect(parsePackSizeInput(text)).toBe(size);
});

test.each([
  ['Toʻq sariq', '#F97316'],
  ['sariq', '#FACC15'],
  ['Oq', '#FFFFFF'],
  ['Koʻk', '#2563EB'],
  ['Тёмно-синий', '#2563EB'],
  ['toqilgan', '#D8DCE4'],
])('"%s" is shown as %s', (color, swatch) => {
  expect(colorSwatchFor(color)).toBe(swatch);
});
