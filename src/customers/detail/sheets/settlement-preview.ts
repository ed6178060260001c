import { allocateToOpenSales, type SaleAmount } from '../../../accounting/ledger/customer-ledger';
import type { CustomerDetailViewModel } from '../model/customer-detail-model';

export interface SettlementPreview {
  /** The oldest sale first. */
  allocations: SaleAmount[];
  balanceAfter: number;
  createdCreditAmount: number;
}

/** What a payment of this amount will do, by the rules that it is recorded with. */
export function previewSettlement(
  amount: number,
  {
    outstandingBalance,
    openDebtBalance,
    openFinalizedSales,
  }: Pick<CustomerDetailViewModel, 'outstandingBalance' | 'openDebtBalance' | 'openFinalizedSales'>,
): SettlementPreview {
  return {
    allocations: allocateToOpenSales({ paymentAmount: amount, openSales: openFinalizedSales }),
    balanceAfter: outstandingBalance - amount,
    createdCreditAmount: Math.max(0, amount - Math.max(openDebtBalance, 0)),
  };
}
