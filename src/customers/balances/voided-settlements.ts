import type { AccountingRows } from '../../accounting/ledger/customer-ledger';
import { creditReversalTargetId } from '../../accounting/ledger/reversal-links';
import { findVoidedSettlementIds } from '../../accounting/ledger/voided-payments';

/** A seller may not hold all the rows that prove a void, so for him its credit reversal is proof enough. */
export function visibleVoidedSettlementIds({
  sales,
  payments,
  paymentAllocations,
  useSellerVisibleSettlementVoidFallback = false,
}: AccountingRows & { useSellerVisibleSettlementVoidFallback?: boolean }): Set<string> {
  const voided = findVoidedSettlementIds({ sales, payments, paymentAllocations });
  if (!useSellerVisibleSettlementVoidFallback) return voided;
  for (const payment of payments) {
    const settlementId = creditReversalTargetId(payment);
    if (settlementId !== null) voided.add(settlementId);
  }
  return voided;
}
