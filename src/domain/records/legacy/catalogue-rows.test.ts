import { describe, expect, it } from 'vitest';
import { readVariantSizeText } from '../names';
import { type OldVariant, upgradeLegacyVariant, upgradeVariantSearchText } from './catalogue-rows';

const variant: OldVariant = {
  id: '00000000-0000-4000-9000-000000000001',
  productId: '00000000-0000-4000-9000-000000000002',
  color: ' Чёрный ',
  defaultWholesalePrice: 250_000,
  defaultRetailPrice: 290_000,
  isActive: true,
  createdAt: 1,
  updatedAt: 1,
};

describe('a variant from before size ranges', () => {
  it.each([
    ['without size range', { size: 'XL' }, 'чёрный::xl', 'XL'],
    ['with an empty size', { size: null }, 'чёрный::__empty__', null],
    ['with an empty size range', { size: 'XL', sizeRangeText: null }, 'чёрный', 'XL'],
    ['with a size range', { size: 'XL', sizeRangeText: '2XL-5XL' }, 'чёрный', '2XL-5XL'],
  ])('%s gets its key and size', (_case, sizes, variantKey, sizeRangeText) => {
    const upgraded = upgradeLegacyVariant({ ...variant, ...sizes }, 'Классик');
    expect(upgraded).toMatchObject({ variantKey, sizeRangeText, color: 'Чёрный', defaultUnitCost: 250_000 });
  });

  it('does not bring the old size back once the size range is cleared', () => {
    const upgraded = upgradeLegacyVariant({ ...variant, size: 'XL' }, 'Классик');
    expect(readVariantSizeText({ ...upgraded, sizeRangeText: null })).toBeNull();
  });

  it.each([
    ['its search text', { searchText: ' Старый  Текст', variantKey: 'key' }, 'старый текст'],
    ['its key', { searchText: ' ', variantKey: 'Key' }, 'key'],
    ['its id', {}, variant.id],
  ])('can be found by %s when nothing names it', (_case, stored, searchText) => {
    expect(upgradeLegacyVariant({ ...variant, color: null, ...stored }, '').searchText).toBe(searchText);
  });

  it('keeps a search text that it already has', () => {
    const stored = { ...variant, searchText: 'Мой  текст', variantKey: 'чёрный' };
    expect(upgradeVariantSearchText(stored, null).searchText).toBe('мой текст');
    expect(upgradeVariantSearchText({ ...stored, searchText: '' }, null).searchText).toBe('чёрный чёрный');
  });
});
