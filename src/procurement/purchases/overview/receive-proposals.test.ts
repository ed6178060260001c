import { expect, test } from 'vitest';
import { sampleProduct, sampleVariant } from '../../../domain/commands/sample-records';
import { buildStoreLocation } from '../../../domain/records/locations';
import { testId } from '../../../store/test-device';
import { receiveCatalogDefaults, receiveLimitWarning } from './receive-proposals';

test.each([
  [5, 6, null],
  [8, 6, { kind: 'sourceLimit', pieces: 6 }],
  [15, 6, { kind: 'sourceLimit', pieces: 6 }],
  [10, 12, null],
  [15, 12, { kind: 'overage', pieces: 5 }],
])('%d pieces of the 10 that are expected, from a source of %d', (received, available, warning) => {
  expect(
    receiveLimitWarning({
      receivedQuantityPieces: received,
      orderRemainingQuantityPieces: 10,
      sourceAvailableQuantityPieces: available,
    }),
  ).toEqual(warning);
});

const product = sampleProduct();
const variant = sampleVariant({ defaultWholesalePrice: 90_000, defaultRetailPrice: 120_000 });
const line = {
  modelName: product.modelName,
  color: null,
  sizeRangeText: null,
  linkedProductId: null,
  linkedVariantId: null,
};
const nothing = {
  existingProductId: '',
  existingVariantId: '',
  wholesalePriceUzs: '0',
  retailPriceUzs: '0',
  locationId: '',
};

test('goods go onto the product of their name, at its prices, into the first place', () => {
  const store = buildStoreLocation();
  expect(
    receiveCatalogDefaults({
      target: line,
      products: [product],
      productVariants: [variant],
      activeLocations: [store],
    }),
  ).toEqual({
    existingProductId: product.id,
    existingVariantId: variant.id,
    wholesalePriceUzs: '90000',
    retailPriceUzs: '120000',
    locationId: store.id,
  });
});

test('two products of one name are left to be chosen from', () => {
  const namesake = sampleProduct({ id: testId(301) });
  const defaults = receiveCatalogDefaults({
    target: line,
    products: [product, namesake],
    productVariants: [variant, sampleVariant({ id: testId(302), productId: namesake.id })],
    activeLocations: [],
  });
  expect(defaults).toEqual(nothing);
});
