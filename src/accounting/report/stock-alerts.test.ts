import { expect, test } from 'vitest';
import { sampleId, sampleProduct, sampleVariant } from '../../domain/commands/sample-records';
import { computeStockAlerts } from './stock-alerts';

const coat = sampleProduct({ modelName: 'Пальто' });
const variant = (number: number, color: string, changes = {}) =>
  sampleVariant({ id: sampleId(number), productId: coat.id, color, ...changes });

test('what is in use and has run out or is about to is listed, the emptiest first', () => {
  const variants = [
    variant(11, 'Белый'),
    variant(12, 'Синий'),
    variant(13, 'Серый'),
    variant(14, 'Алый 10'),
    variant(15, 'Алый 9'),
    variant(16, 'Чёрный', { isActive: false }),
    variant(17, 'Бежевый', { productId: sampleId(99) }),
  ];
  const stockByVariant = new Map([
    [sampleId(11), 6],
    [sampleId(12), 5],
    [sampleId(13), -2],
  ]);
  const { lowStockVariants, outOfStockVariants } = computeStockAlerts({
    products: [coat],
    variants,
    stockByVariant,
    locale: 'ru',
  });
  expect(lowStockVariants).toMatchObject([{ variantLabel: 'Синий', onHandLabel: '5 шт.' }]);
  expect(outOfStockVariants.map((row) => [row.productLabel, row.variantLabel, row.onHand])).toEqual([
    ['Пальто', 'Серый', -2],
    ['Неизвестный товар', 'Бежевый', 0],
    ['Пальто', 'Алый 9', 0],
    ['Пальто', 'Алый 10', 0],
  ]);
});
