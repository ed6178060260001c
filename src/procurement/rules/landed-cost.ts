// What a piece has cost when it lies in the store: its price and its freight, in the money of the business.

import { sumSafeIntegers } from '../../domain/format/integers';
import { getActiveMoneyConfig } from '../../domain/format/money';
import type {
  ProcurementCargo,
  ProcurementCargoItem,
  PurchaseReceipt,
} from '../../domain/records/procurement';
import { cargoItemQuantity } from './line-quantities';

/** Amounts and rates are scaled by 10,000. */
export interface LandedCostInput {
  actualUnitPriceLocal: number;
  usdToLocalRate: number;
  cargoUsdPerUnit: number;
  usdToUzsRate: number;
}

export interface LandedCostBreakdown {
  /** The first three are for display only. */
  goodsUsdPerUnit: number;
  landedUsdPerUnit: number;
  rawUnitCostUzs: number;
  suggestedUnitCostUzs: number;
  finalUnitCostUzs: number;
}

const scale = 10_000;

const inputRules = [
  ['actualUnitPriceLocal', 0, 'Цена товара'],
  ['usdToLocalRate', 1, 'Курс USD к валюте закупа'],
  ['cargoUsdPerUnit', 0, 'Карго на единицу'],
  ['usdToUzsRate', 1, 'Курс USD к UZS'],
] as const;

export function calculateLandedCost({
  costRoundingStep = getActiveMoneyConfig().costRoundingStep,
  manualFinalUnitCostUzs = null,
  ...input
}: LandedCostInput & {
  costRoundingStep?: number;
  manualFinalUnitCostUzs?: number | null;
}): LandedCostBreakdown {
  for (const [name, smallest, label] of inputRules) {
    if (!isWholeNumber(input[name], smallest)) {
      throw new RangeError(`${label} должно быть безопасным целым числом.`);
    }
  }
  if (!isWholeNumber(costRoundingStep, 1)) {
    throw new RangeError('Шаг округления себестоимости должен быть безопасным целым числом.');
  }
  if (manualFinalUnitCostUzs !== null && !isWholeNumber(manualFinalUnitCostUzs, 0)) {
    throw new RangeError('Ручная себестоимость должна быть безопасным целым числом.');
  }

  const goodsUsdPerUnit = input.actualUnitPriceLocal / input.usdToLocalRate;
  const landedUsdPerUnit = goodsUsdPerUnit + input.cargoUsdPerUnit / scale;
  const suggestedUnitCostUzs = landedCostExact({ ...input, step: costRoundingStep });
  return {
    goodsUsdPerUnit,
    landedUsdPerUnit,
    rawUnitCostUzs: (landedUsdPerUnit * input.usdToUzsRate) / scale,
    suggestedUnitCostUzs,
    finalUnitCostUzs: manualFinalUnitCostUzs ?? suggestedUnitCostUzs,
  };
}

/** Rounded up to the step. Floating point would give 110 000 where 105 000 is right. */
export function landedCostExact({ step, ...input }: LandedCostInput & { step: number }): number {
  const price = BigInt(input.actualUnitPriceLocal);
  const localRate = BigInt(input.usdToLocalRate);
  const cargo = BigInt(input.cargoUsdPerUnit);
  const one = BigInt(scale);
  const dividend = BigInt(input.usdToUzsRate) * (price * one + cargo * localRate);
  const divisorOfStep = localRate * one * one * BigInt(step);
  const cost = ((dividend + divisorOfStep - 1n) / divisorOfStep) * BigInt(step);
  if (cost > BigInt(Number.MAX_SAFE_INTEGER)) {
    throw new RangeError('Себестоимость вышла за безопасный диапазон.');
  }
  return Number(cost);
}

/**
 * The share of one piece in what the whole cargo costs, scaled as that is; null while its cost is unknown. Pieces that
 * have come from it already have borne their part.
 */
export function cargoUsdPerPiece(
  { id, totalCostUsd }: Pick<ProcurementCargo, 'id' | 'totalCostUsd'>,
  cargoItems: readonly ProcurementCargoItem[],
  receipts: readonly PurchaseReceipt[],
): number | null {
  const pieces = sumSafeIntegers(
    cargoItems.filter(({ cargoId }) => cargoId === id).map((item) => cargoItemQuantity(item, receipts)),
    'Cargo quantity',
  );
  return totalCostUsd > 0 && pieces > 0 ? Math.round(totalCostUsd / pieces) : null;
}

function isWholeNumber(value: number, smallest: number): boolean {
  return Number.isSafeInteger(value) && value >= smallest;
}
