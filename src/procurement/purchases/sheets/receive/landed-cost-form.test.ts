import { expect, test } from 'vitest';
import { landedCostFormula, receiveCostSummaryText } from './landed-cost-form';

const typed = {
  actualUnitPriceLocal: '68',
  cargoUsdPerUnit: '0.5',
  usdToLocalRate: '7,2',
  usdToUzsRate: '12650',
  manualFinalUnitCostUzs: '',
};

test.each([
  ['the automatic cost, rounded up to the step', {}, 'Авто: 130 000 сум'],
  ['no cost while the freight is missing', { cargoUsdPerUnit: '' }, 'Заполните цену, карго и курсы'],
  ['no cost at a rate of nothing', { usdToLocalRate: '0' }, 'Заполните цену, карго и курсы'],
  ['goods that cost nothing on the way', { cargoUsdPerUnit: '0' }, 'Авто: 120 000 сум'],
  ['what was typed instead', { manualFinalUnitCostUzs: '125 000' }, 'Вручную: 125 000 сум'],
  ['a typed cost that is no amount', { manualFinalUnitCostUzs: '12,5' }, 'Проверьте ручную себестоимость'],
])('the receipt says %s', (_, changes, text) => {
  expect(receiveCostSummaryText({ ...typed, ...changes }, 'ru')).toBe(text);
});

test('the formula shows the figures as they were typed', () => {
  expect(landedCostFormula(typed)).toBe('(68 / 7,2 + 0.5) × 12650');
});
