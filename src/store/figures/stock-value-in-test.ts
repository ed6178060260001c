import { addToSum } from '../../domain/collections';
import { multiplyMoneyAmount, sumMoneyAmounts } from '../../domain/format/money';
import type { ProductVariant } from '../../domain/records/products';
import type { StockLot, StockMovement } from '../../domain/records/stock';

/** Stock of a lot is worth the lot's cost, stock without a lot the variant's default cost. */
export function onHandStockValueAtCost(input: {
  stockLots: readonly StockLot[];
  variants: readonly ProductVariant[];
  stockMovements: readonly StockMovement[];
}): number {
  const lotCosts = new Map(input.stockLots.map((lot) => [lot.id, lot.unitCost]));
  const variantCosts = new Map(input.variants.map((variant) => [variant.id, variant.defaultUnitCost]));
  const lotBalances = new Map<string, number>();
  const lotlessBalances = new Map<string, number>();
  for (const movement of input.stockMovements) {
    if (movement.lotId) {
      addToSum(lotBalances, movement.lotId, movement.quantityDelta, 'Остаток партии');
    } else {
      addToSum(lotlessBalances, movement.variantId, movement.quantityDelta, 'Остаток товара без партии');
    }
  }
  return sumMoneyAmounts([
    ...valuesAtCost(lotBalances, lotCosts),
    ...valuesAtCost(lotlessBalances, variantCosts),
  ]);
}

function valuesAtCost(balances: Map<string, number>, unitCosts: Map<string, number>): number[] {
  const values: number[] = [];
  for (const [id, quantity] of balances) {
    const unitCost = unitCosts.get(id);
    if (unitCost !== undefined && quantity > 0) {
      values.push(multiplyMoneyAmount(unitCost, quantity));
    }
  }
  return values;
}
