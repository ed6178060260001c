import { expect, test } from 'vitest';
import { sampleVoiceRow, sampleVoiceRows } from '../sample-rows';
import { optionMatchesSize } from './option-attributes';
import { buildVoiceCatalogOptions, voiceBiasPhrases } from './voice-catalog';

test.each([
  ['46 – 52', '48', true],
  ['46-52', '54', false],
  ['46-52', '46-52', true],
  ['46-52', '48-50', false],
  ['S-XL', 'm', true],
  ['2XL-5XL', 'xxxxl', true],
  ['2XL-5XL', 'xl', false],
  ['46/48', '48', true],
])('goods of size %s for the asked size %s: %s', (sizeRangeText, size, fits) => {
  const [option] = buildVoiceCatalogOptions([sampleVoiceRow({ label: '2085', sizeRangeText })]);
  expect(option && optionMatchesSize(option, size)).toBe(fits);
});

test('the recogniser is told the words of the catalogue, two hundred at most', () => {
  const phrases = voiceBiasPhrases(sampleVoiceRows);
  expect(phrases).toEqual(
    expect.arrayContaining(['код', 'пачка', '2085', 'футболки', 'джинсы 3012', '3012']),
  );
  const many = Array.from({ length: 300 }, (_, index) => sampleVoiceRow({ label: `Модель ${index}` }));
  expect(voiceBiasPhrases(many)).toHaveLength(200);
});
