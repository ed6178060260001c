import { expect, test } from 'vitest';
import { sampleId, sampleMovement, sampleProduct, sampleVariant } from '../domain/commands/sample-records';
import { buildStoreLocation } from '../domain/records/locations';
import { resolveStockSources } from '../inventory/stock-figures';
import { buildTransferLineLabels, buildTransferRows } from './transfer-rows';

test('only goods in use that lie somewhere can be moved, but old lists still name the others', () => {
  const shop = buildStoreLocation();
  const product = sampleProduct({ id: sampleId(1), modelName: ' Пальто  драп ' });
  const variant = (number: number, color: string, changes = {}) =>
    sampleVariant({ id: sampleId(number), productId: product.id, color, ...changes });
  const variants = [
    variant(11, 'Серый'),
    variant(12, 'Белый'),
    variant(13, 'Пустой'),
    variant(14, 'Убранный', { isActive: false }),
  ];
  const figures = resolveStockSources({
    currentStoreContext: null,
    stores: [],
    locations: [shop],
    movements: [11, 12, 14].map((number) =>
      sampleMovement({ variantId: sampleId(number), locationId: shop.id, quantityDelta: number }),
    ),
    stockAvailabilityProjections: [],
  });
  const goods = { products: [product], variants };
  expect(buildTransferRows({ ...goods, locations: [shop], figures })).toMatchObject([
    { productLabel: 'Пальто драп', variantLabel: 'Белый', onHandByLocationId: { [shop.id]: 12 } },
    { variantLabel: 'Серый', totalOnHand: 11, searchText: 'куртка куртка пальто драп серый' },
  ]);
  expect(buildTransferLineLabels(goods)).toHaveLength(4);
});
