import { allocateToOpenSales, type SaleAmount } from '../../../accounting/ledger/customer-ledger';
import type { CustomerDetailViewModel } from '../model/customer-detail-model';

export interface PaymentAllocationPreview {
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
): PaymentAllocationPreview {
  return {
    allocations: allocateToOpenSales({ paymentAmount: amount, openSales: openFinalizedSales }),
    balanceAfter: outstandingBalance - amount,
    createdCreditAmount: Math.max(0, amount - Math.max(openDebtBalance, 0)),
  };
}

export interface CreditPayoutPreview {
  isTooMuch: boolean;
  /** 0 while it cannot be paid out. */
  amount: number;
  creditAfter: number;
}

export function previewCreditPayout(typedAmount: number, availableCredit: number): CreditPayoutPreview {
  const isTooMuch = typedAmount > availableCredit;
  const amount = isTooMuch ? 0 : typedAmount;
  return { isTooMuch, amount, creditAfter: availableCredit - amount };
}
