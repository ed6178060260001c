import type { AccountingRows } from '../../accounting/ledger/customer-ledger';
import { visibleVoidedSettlementIds } from './voided-settlements';

export interface CustomerActivity {
  /** All but the records of voids. */
  finalizedSalesCount: number;
  lastDebtRepaymentAt: number | null;
  latestAt: number | null;
}

/** What was voided did not happen: neither a voided settlement nor its void counts as activity. */
export function customerActivity({
  customerId,
  ...ledger
}: AccountingRows & {
  customerId: string;
  useSellerVisibleSettlementVoidFallback: boolean;
}): CustomerActivity {
  const sales = ledger.sales.filter(({ status }) => status !== 'void-reversal');
  const saleIds = new Set<string | null>(sales.map(({ id }) => id));
  const voidedIds = visibleVoidedSettlementIds(ledger);
  const payments = ledger.payments.filter(
    (payment) =>
      payment.kind !== 'void-reversal' &&
      !voidedIds.has(payment.id) &&
      (payment.customerId === customerId || saleIds.has(payment.saleId)),
  );
  const paidAt = payments.map(({ createdAt }) => createdAt);
  return {
    finalizedSalesCount: sales.length,
    lastDebtRepaymentAt: latestOf(
      payments.filter(({ kind }) => kind === 'settlement').map(({ createdAt }) => createdAt),
    ),
    latestAt: latestOf([...sales.map(({ updatedAt }) => updatedAt), ...paidAt]),
  };
}

const latestOf = (times: readonly number[]) => (times.length > 0 ? Math.max(...times) : null);
