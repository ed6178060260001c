import { describe, expect, it } from 'vitest';
import { sampleId, sampleProduct, sampleVariant } from '../commands/sample-records';
import { pickCanonicalVariant } from './merged-goods';
import { productSchema, productVariantSchema } from './products';

describe('product', () => {
  it('gets an empty colour list, while attributes that nobody set stay absent', () => {
    const { colors, ...stored } = sampleProduct();
    expect(productSchema.parse(stored)).toEqual({ ...stored, colors: [] });
  });

  it('tells colours by their letters, and tags by their meaning', () => {
    expect(productSchema.safeParse(sampleProduct({ colors: ['Qora', 'qora'] })).success).toBe(true);
    expect(productSchema.safeParse(sampleProduct({ tags: ['Zamsh', 'zamsh'] })).error?.issues).toMatchObject([
      { path: ['tags'], message: 'Duplicate identifiers are not allowed.' },
    ]);
  });

  it.each([
    ['a season twice', { seasons: ['winter', 'winter'] }],
    ['a size run twice', { sizeRuns: ['42-48', '42-48'] }],
    ['a colour twice', { colors: ['Qora', 'Qora'] }],
    ['a colour of 81 characters', { colors: ['q'.repeat(81)] }],
    ['four size runs', { sizeRuns: ['1', '2', '3', '4'] }],
  ])('refuses %s', (_name, changes) => {
    expect(productSchema.safeParse({ ...sampleProduct(), ...changes }).success).toBe(false);
  });
});

it('holds longer colours in variants, and no empty packs', () => {
  expect(productVariantSchema.safeParse(sampleVariant({ color: 'q'.repeat(200) })).success).toBe(true);
  expect(productVariantSchema.safeParse(sampleVariant({ piecesPerPack: 0 })).success).toBe(false);
});

describe('canonical variant', () => {
  const older = sampleVariant({ id: sampleId(21), createdAt: 1, isActive: false });
  const newer = sampleVariant({ id: sampleId(22), createdAt: 2 });
  const twin = sampleVariant({ id: sampleId(23), createdAt: 2 });
  const merged = sampleVariant({ id: sampleId(24), createdAt: 0, mergedIntoVariantId: newer.id });

  it.each([
    ['an active one before an older inactive one', [older, twin, newer, merged], newer],
    ['an inactive one when there is no other', [merged, older], older],
    ['none among merged ones', [merged], null],
    ['none of none', [], null],
  ])('is %s', (_name, variants, expected) => {
    expect(pickCanonicalVariant(variants)).toBe(expected);
  });
});
