import { expect, test } from 'vitest';
import {
  type CountForms,
  formatCount,
  formatNumber,
  formatPercentOf,
  formatRecordCount,
  formatSignedCount,
} from './numbers';

const sales: CountForms = { ru: ['продажа', 'продажи', 'продаж'], 'uz-Latn': 'ta savdo' };

test.each([
  [0, '0 продаж'],
  [1, '1 продажа'],
  [3, '3 продажи'],
  [5, '5 продаж'],
  [11, '11 продаж'],
  [14, '14 продаж'],
  [21, '21 продажа'],
  [112, '112 продаж'],
  [1022, '1\u00a0022 продажи'],
])('%d in Russian is %j', (count, text) => {
  expect(formatCount(count, 'ru', sales)).toBe(text);
});

test('an Uzbek word does not change with its number', () => {
  expect([1, 3].map((count) => formatCount(count, 'uz-Latn', sales))).toEqual(['1 ta savdo', '3 ta savdo']);
});

test('only signed counts may be negative', () => {
  expect(() => formatCount(-1, 'ru', sales)).toThrow('Count must not be negative');
  expect(() => formatCount(0.5, 'ru', sales)).toThrow(new RangeError('Count must be a safe integer'));
  expect(formatSignedCount(-3, 'ru', sales)).toBe('-3 продажи');
  expect(formatRecordCount(1000)).toBe('1000 записей');
  expect(formatRecordCount(-2, 'uz-Latn')).toBe('-2 ta yozuv');
});

test('whole numbers read as the phone itself would write them', () => {
  const russian = new Intl.NumberFormat('ru-UZ');
  const samples = [0, 7, 999, 1_000, 12_345, 999_999, 1_000_000, 987_654_321, Number.MAX_SAFE_INTEGER];
  for (const value of samples.flatMap((sample) => [sample, -sample || 0])) {
    expect(formatNumber(value, 'uz-Latn')).toBe(russian.format(value));
  }
});

test('the negative of zero is zero, and what is no number is refused', () => {
  expect(formatNumber(-0, 'ru')).toBe('0');
  expect(() => formatNumber(Number.NaN, 'ru')).toThrow('Number must be finite');
});

test.each([
  [1, 3, '33%'],
  [23, 40, '58%'],
  [5, 0, '0%'],
  [-1, 5, '0%'],
  [7, 5, '100%'],
])('%d of %d is %s', (part, total, text) => {
  expect(formatPercentOf(part, total)).toBe(text);
});
