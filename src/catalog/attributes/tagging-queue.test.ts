import { expect, test } from 'vitest';
import { sampleId, sampleProduct, sampleVariant } from '../../domain/commands/sample-records';
import { tablesInTest } from '../../store/figures/tables-in-test';
import { describeProducts, variantSizes } from './described-products';
import { buildUntaggedProductQueue, focusedTaggingEntry } from './tagging-queue';
import { sizeRunOptions, tagValuesInUse } from './values-in-use';

const named = (number: number, modelName: string, changes = {}) =>
  sampleProduct({ id: sampleId(number), modelName, ...changes });
const row = (number: number, totalOnHand: number, recentSoldQuantity = 0, isArchived = false) => ({
  id: sampleId(number),
  totalOnHand,
  recentSoldQuantity,
  isArchived,
});

const products = [
  named(1, 'Ёлка'),
  named(2, 'Продавался'),
  named(3, 'Много'),
  named(4, 'Жилет'),
  named(5, 'Распродан'),
  named(6, 'Размечен', { tagsConfirmedAt: 5 }),
  named(7, 'Объединён', { mergedIntoProductId: sampleId(1) }),
  named(8, 'В архиве'),
  named(9, 'Не в каталоге'),
];
const catalog = {
  products,
  variants: [sampleVariant({ id: sampleId(20), productId: sampleId(6), isActive: false })],
  rows: [
    ...[row(1, 10), row(2, 50, 2), row(3, 30), row(4, 10), row(5, 0)],
    ...[row(6, 10, 1), row(7, 10), row(8, 10, 0, true)],
  ],
  defaults: { garmentType: null, sizeRun: null },
};

test('untagged goods in stock wait, the unsold before the sold and many pieces before few', () => {
  const names = buildUntaggedProductQueue(catalog).map(({ product }) => product.modelName);
  expect(names).toEqual(['Много', 'Ёлка', 'Жилет', 'Продавался']);
});

test('a product opened by name comes in any state, but a merged one', () => {
  const open = (number: number) => focusedTaggingEntry({ ...catalog, productId: sampleId(number) });
  expect(open(6)).toMatchObject({ variants: catalog.variants, onHand: 10, recentSoldQuantity: 1 });
  expect(open(9)).toMatchObject({ variants: [], onHand: 0, recentSoldQuantity: 0 });
  expect(open(7)).toBeNull();
  expect(open(99)).toBeNull();
});

test('the most used size runs are offered, those of the variants too', async () => {
  const runs = ['48', '46', '44–50', 'S–XL', 'M'];
  const described = describeProducts([
    ...runs.map((run) => sampleProduct({ sizeRuns: [run] })),
    named(1, 'Объединён', { ...products[6], sizeRuns: ['99'] }),
  ]);
  const variant = (number: number, sizeRangeText: string, mergedIntoVariantId: string | null = null) =>
    sampleVariant({ id: sampleId(number), sizeRangeText, mergedIntoVariantId });
  const merged = [5, 6, 7].map((number) => variant(number, '46', sampleId(1)));
  const productVariants = [variant(1, 's-xl'), variant(2, '7'), variant(3, '7'), ...merged];
  const sizes = await variantSizes.countAll(tablesInTest({ productVariants }));
  const options = sizeRunOptions({ products: described, sizes }, 4);
  expect(options).toEqual(['S–XL', '44–50', '46', '48']);
});

test('tag values that compare equal are offered once', () => {
  expect(
    tagValuesInUse(
      describeProducts([
        sampleProduct({ tags: ['details:карман', 'cut:Трубы', 'Новинка'] }),
        sampleProduct({ tags: ['cut:трубы', 'fabric:трубы'] }),
        sampleProduct({ tags: ['cut:клёш'], mergedIntoProductId: sampleId(1) }),
      ]),
    ),
  ).toEqual([
    { group: 'cut', value: 'Трубы' },
    { group: 'details', value: 'карман' },
    { group: 'fabric', value: 'трубы' },
  ]);
});
