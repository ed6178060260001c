import { describe, expect, it } from 'vitest';
import {
  buildProductSearchText,
  buildVariantKey,
  buildVariantSearchText,
  dedupeLabels,
  formatColorsLabel,
  formatVariantLabel,
  lineDisplayLabel,
  normalizeForMatching,
  normalizeOptionalText,
  normalizeSearchText,
  normalizeSearchTextOrFallback,
  readVariantSizeText,
} from './names';

it('cleans optional texts', () => {
  expect(normalizeOptionalText('  Qora \u00a0 koʻylak\n')).toBe('Qora koʻylak');
  expect(normalizeOptionalText(' \t ')).toBeNull();
  expect(normalizeOptionalText(undefined)).toBeNull();
});

it('folds width, case and spaces for searching', () => {
  expect(normalizeSearchText(' Ｎｉｋｅ   AIR ')).toBe('nike air');
});

it.each(["o'", 'o`', 'oʼ', 'o‘', 'o’', 'oʻ'])('matches %s whichever apostrophe was typed', (typed) => {
  expect(normalizeForMatching(`K${typed}ylak`)).toBe('ko\u02bbylak');
});

it('takes the first search text that says something', () => {
  expect(normalizeSearchTextOrFallback(' ', 'Куртка  Зима')).toBe('куртка зима');
  expect(normalizeSearchTextOrFallback(null, '')).toBe('unknown');
});

it('keeps the first form of each label', () => {
  expect(dedupeLabels(['Qora', 'qora ', '', null, 'Oq'])).toEqual(['Qora', 'Oq']);
  expect(formatColorsLabel(['Qora', 'QORA', 'Oq'])).toBe('Qora, Oq');
  expect(formatColorsLabel([' ', null])).toBeNull();
});

it('leaves blank parts out of a variant label', () => {
  expect(formatVariantLabel(' Qora ', '42-48')).toBe('Qora / 42-48');
  expect(formatVariantLabel(null, '42-48')).toBe('42-48');
  expect(formatVariantLabel(null, ' ')).toBe('');
});

it('reads the size of old rows', () => {
  expect(readVariantSizeText({ size: ' XL ' })).toBe('XL');
  expect(readVariantSizeText({ sizeRangeText: '42-48', size: 'XL' })).toBe('42-48');
});

it('builds search texts in a fixed order', () => {
  expect(buildProductSearchText('Nike Air', 'Обувь', ['Qora', 'qora', 'Oq'])).toBe('nike air обувь qora oq');
  expect(buildVariantSearchText('Nike Air', 'Qora', null, 'Обувь')).toBe('обувь nike air qora');
});

describe('variant key', () => {
  it.each([
    [[' Qora '], 'qora'],
    [[null], '__empty__'],
    [['Qora', null], 'qora::__empty__'],
    [[null, '42-48'], '__empty__::42-48'],
  ] as const)('of %j is %s', ([color, size], expected) => {
    expect(buildVariantKey(color, size)).toBe(expected);
  });
});

it('a line without a colour has no empty brackets', () => {
  expect(lineDisplayLabel({ itemLabel: 'Лён', colorNote: '' })).toBe('Лён');
  expect(lineDisplayLabel({ itemLabel: 'Лён', colorNote: 'Синий' })).toBe('Лён (Синий)');
});
