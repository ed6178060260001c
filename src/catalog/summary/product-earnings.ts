import { realizedLineRevenue } from '../../accounting/report/realized-revenue';
import { groupBy } from '../../domain/collections';
import { addSafeIntegers, subtractSafeIntegers } from '../../domain/format/integers';
import type { Sale, SaleLine } from '../../domain/records/sales';

export interface ProductEarnings {
  revenue: number;
  cost: number;
  profit: number;
  soldQuantity: number;
}

/**
 * Of finalized sales alone. What comes back from a customer takes its money along, but was sold all the same. A sale
 * must have all its lines, also those of other goods: they share its discount.
 */
export function computeProductEarnings(
  variantIds: ReadonlySet<string>,
  sales: readonly Sale[],
  saleLines: readonly SaleLine[],
): ProductEarnings {
  const linesBySale = groupBy(saleLines, ({ saleId }) => saleId);
  let [revenue, cost, soldQuantity] = [0, 0, 0];
  for (const sale of sales) {
    if (sale.status !== 'finalized') continue;
    const lines = linesBySale.get(sale.id) ?? [];
    const shares = realizedLineRevenue({ sale, lines, arithmeticLabel: 'Product revenue' });
    const isReturn = sale.saleType === 'return';
    const book = isReturn ? subtractSafeIntegers : addSafeIntegers;
    for (const line of lines.filter(({ variantId }) => variantIds.has(variantId))) {
      revenue = book(revenue, shares.get(line.id) ?? 0, 'Product revenue');
      cost = book(cost, line.costTotal ?? 0, 'Product cost');
      if (!isReturn) soldQuantity = addSafeIntegers(soldQuantity, line.quantity, 'Sold product quantity');
    }
  }
  return { revenue, cost, profit: subtractSafeIntegers(revenue, cost, 'Product profit'), soldQuantity };
}
