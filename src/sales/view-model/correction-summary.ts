import { addToSum } from '../../domain/collections';
import { subtractSafeIntegers, sumSafeIntegers } from '../../domain/format/integers';
import type { CorrectionSourceData } from './sale-page-records';
import type { CorrectionSummary } from './view-model-types';

/** A correction takes the old sale back first: what it paid, used up and gave is free again. */
export function summarizeCorrectionSource({
  sale,
  saleLines,
  payments,
  paymentAllocations,
}: CorrectionSourceData): CorrectionSummary {
  const payment = payments.find(({ kind }) => kind === 'sale-time') ?? null;
  const paidDirectly = payment?.amount ?? 0;
  const directAllocated = sumSafeIntegers(
    paymentAllocations
      .filter(({ saleId, paymentId }) => saleId === sale.id && paymentId === payment?.id)
      .map(({ amount }) => amount),
    'Correction original direct payment allocation',
  );
  const above = (amount: number, label: string) =>
    Math.max(0, subtractSafeIntegers(amount, directAllocated, label));
  const appliedCredit = above(sale.paidTotal, 'Correction applied customer credit');
  const createdCredit = above(paidDirectly, 'Correction created customer credit');

  const restoredQuantityByVariant = new Map<string, number>();
  for (const { variantId, quantity } of saleLines) {
    addToSum(restoredQuantityByVariant, variantId, quantity, 'Correction restored stock quantity');
  }
  return {
    isSourceVoided: sale.status === 'voided',
    sourceCustomerId: sale.customerId,
    originalTotal: sale.total,
    originalDiscountAmount: Math.max(
      0,
      subtractSafeIntegers(sale.subtotal, sale.total, 'Correction original discount'),
    ),
    originalPaidTotal: sale.paidTotal,
    originalDebtRemaining: sale.debtRemaining,
    suggestedMode: sale.debtRemaining === 0 ? 'full' : paidDirectly > 0 ? 'partial' : 'debt',
    suggestedPaymentAmount: paidDirectly,
    suggestedPaymentMethod: payment?.method ?? 'cash',
    availableCustomerCreditAdjustment: subtractSafeIntegers(
      appliedCredit,
      createdCredit,
      'Correction available customer credit adjustment',
    ),
    restoredQuantityByVariant,
  };
}
