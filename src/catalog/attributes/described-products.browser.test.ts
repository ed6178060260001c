import { expect, test } from 'vitest';
import { sampleId, sampleProduct, sampleVariant } from '../../domain/commands/sample-records';
import { compareWithPlainCount, oneOf, printOfRule, upTo } from '../../store/figures/kept-counts-in-test';
import { describedProducts, variantSizes } from './described-products';

const someGoods = {
  products: () =>
    sampleProduct({
      id: sampleId(1 + upTo(60)),
      modelName: `Модель ${upTo(9)}`,
      mergedIntoProductId: oneOf([null, null, sampleId(91)]),
      ...oneOf([{}, { seasons: ['summer' as const], tags: ['cut:трубы'], tagsConfirmedAt: 1 + upTo(9) }]),
    }),
  productVariants: () =>
    sampleVariant({
      id: sampleId(100 + upTo(200)),
      sizeRangeText: oneOf([null, '42-56', 'S-XL', '46']),
      mergedIntoVariantId: oneOf([null, null, sampleId(92)]),
    }),
};

test('what is kept of all goods is what their records say', async () => {
  await compareWithPlainCount(describedProducts, someGoods);
  await compareWithPlainCount(variantSizes, someGoods);
});

test('who changes what is kept of the goods gives it the next version', async () => {
  expect([
    await printOfRule(describedProducts, someGoods),
    await printOfRule(variantSizes, someGoods),
  ]).toEqual(['version 1: 936dd850', 'version 1: bbb62179']);
});
