import { isFinalizedNonReturnSale, type PaymentEffectRow } from '../../accounting/ledger/customer-ledger';
import { addToSum } from '../../domain/collections';
import { subtractSafeIntegers } from '../../domain/format/integers';
import type { Sale } from '../../domain/records/sales';

/** What was still owed on a sale right after each payment to it, by the id of the effect row. */
export function allocationRemainingDebts(
  sales: readonly Sale[],
  effectRows: readonly PaymentEffectRow[],
): Map<string, number> {
  const salesById = new Map(sales.map((sale) => [sale.id, sale]));
  const paid = new Map<string, number>();
  const remaining = new Map<string, number>();
  for (const { id, saleId, effectAmount } of effectRows) {
    const sale = salesById.get(saleId);
    if (sale === undefined) continue;
    addToSum(paid, saleId, effectAmount, 'Customer allocation running effect');
    const paidAmount = Math.min(Math.max(paid.get(saleId) ?? 0, 0), sale.total);
    const left = subtractSafeIntegers(sale.total, paidAmount, 'Customer allocation remaining debt');
    remaining.set(id, isFinalizedNonReturnSale(sale) ? Math.max(left, 0) : 0);
  }
  return remaining;
}
