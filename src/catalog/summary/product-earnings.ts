import type { SoldGoods } from '../../accounting/report/sold-goods';
import { subtractSafeIntegers, sumSafeIntegers } from '../../domain/format/integers';

export interface ProductEarnings {
  revenue: number;
  cost: number;
  profit: number;
  soldQuantity: number;
}

/** What comes back from a customer takes its money along, but was sold all the same. */
export function computeProductEarnings(
  variantIds: ReadonlySet<string>,
  goods: readonly SoldGoods[],
): ProductEarnings {
  const own = goods.filter(({ variantId }) => variantIds.has(variantId));
  const sumOf = (amount: 'revenue' | 'cost' | 'soldQuantity') =>
    sumSafeIntegers(
      own.map((sold) => sold[amount]),
      'Product earnings',
    );
  const [revenue, cost] = [sumOf('revenue'), sumOf('cost')];
  const profit = subtractSafeIntegers(revenue, cost, 'Product profit');
  return { revenue, cost, profit, soldQuantity: sumOf('soldQuantity') };
}
