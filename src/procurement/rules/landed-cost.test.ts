import { afterEach, describe, expect, test } from 'vitest';
import { defaultMoneyConfig, setActiveMoneyConfig } from '../../domain/format/money';
import { testId } from '../../store/test-device';
import { testCargo, testCargoItem, testReceipt } from '../procurement-fixtures';
import { calculateLandedCost, cargoUsdPerPiece, type LandedCostInput } from './landed-cost';

const prices = (
  actualUnitPriceLocal: number,
  usdToLocalRate: number,
  cargoUsdPerUnit: number,
  usdToUzsRate: number,
): LandedCostInput => ({ actualUnitPriceLocal, usdToLocalRate, cargoUsdPerUnit, usdToUzsRate });
const jacket = prices(125_000, 72_000, 8_000, 126_500_000);

afterEach(() => setActiveMoneyConfig(null));

describe('the landed cost', () => {
  test.each<[string, LandedCostInput, number, number]>([
    ['is rounded up to the step', jacket, 5_000, 35_000],
    ['is exact below the step', jacket, 1, 32_082],
    ['stays where it is on the step already', prices(100_000, 10_000, 0, 120_000_000), 5_000, 120_000],
    ['of goods from Bishkek', prices(2_500_000, 1_000_000, 15_000, 128_000_000), 5_000, 55_000],
    ['of a gift is nothing', prices(0, 72_000, 0, 126_500_000), 5_000, 0],
    ['of a gift with the least freight is one step', prices(0, 72_000, 1, 126_500_000), 5_000, 5_000],
    ['does not depend on floating point', prices(147_000, 30_000, 7_000, 125_000_000), 5_000, 70_000],
  ])('%s', (_name, input, costRoundingStep, cost) => {
    expect(calculateLandedCost({ ...input, costRoundingStep }).suggestedUnitCostUzs).toBe(cost);
  });

  test('follows the step of the business, and gives way to a cost that was typed', () => {
    setActiveMoneyConfig({ ...defaultMoneyConfig, costRoundingStep: 1_000 });
    expect(calculateLandedCost(jacket)).toMatchObject({
      suggestedUnitCostUzs: 33_000,
      finalUnitCostUzs: 33_000,
    });
    expect(calculateLandedCost({ ...jacket, manualFinalUnitCostUzs: 0 }).finalUnitCostUzs).toBe(0);
  });

  test.each<[string, Parameters<typeof calculateLandedCost>[0]]>([
    ['Цена товара должно быть безопасным целым числом.', { ...jacket, actualUnitPriceLocal: -1 }],
    ['Курс USD к валюте закупа', { ...jacket, usdToLocalRate: 0 }],
    ['Карго на единицу', { ...jacket, cargoUsdPerUnit: 0.5 }],
    ['Курс USD к UZS', { ...jacket, usdToUzsRate: 0 }],
    [
      'Шаг округления себестоимости должен быть безопасным целым числом.',
      { ...jacket, costRoundingStep: 0.5 },
    ],
    ['Ручная себестоимость', { ...jacket, manualFinalUnitCostUzs: -1 }],
    [
      'Себестоимость вышла за безопасный диапазон',
      { ...jacket, actualUnitPriceLocal: Number.MAX_SAFE_INTEGER, usdToLocalRate: 1 },
    ],
  ])('is refused for a wrong figure: %s', (message, input) => {
    expect(() => calculateLandedCost(input)).toThrow(message);
  });
});

test('what a cargo costs is shared by all its pieces, also those that have come already', () => {
  const items = [
    testCargoItem({ allocatedQuantityPieces: 4 }),
    testCargoItem({ id: testId(110), allocatedQuantityPieces: 20 }),
    testCargoItem({ id: testId(111), cargoId: testId(112), allocatedQuantityPieces: 500 }),
  ];
  const receipts = [testReceipt({ cargoItemId: testId(109), receivedQuantityPieces: 6 })];
  const shareOf = (totalCostUsd: number) => cargoUsdPerPiece(testCargo({ totalCostUsd }), items, receipts);
  expect(shareOf(500_000)).toBe(16_667);
  expect(shareOf(0)).toBeNull();
  expect(cargoUsdPerPiece(testCargo({ totalCostUsd: 500_000 }), [], [])).toBeNull();
});
