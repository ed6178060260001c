import type { AccountingRows } from '../../accounting/ledger/customer-ledger';
import { groupBy } from '../../domain/collections';
import type { Payment } from '../../domain/records/payments';

export type LedgerOf = (customerId: string) => AccountingRows;

const nothing: readonly never[] = [];

/**
 * Shares out all records among the customers whose balance follows from them: the same that `loadCustomerLedger` reads
 * for one. A payment that settles the sale of another customer belongs to both.
 */
export function ledgersByCustomer({ sales, payments, paymentAllocations }: AccountingRows): LedgerOf {
  const customerOfSale = new Map(sales.map(({ id, customerId }) => [id, customerId]));
  const salesOf = groupBy(sales, ({ customerId }) => customerId);
  const allocationsOf = groupBy(paymentAllocations, ({ paymentId }) => paymentId);
  const paymentsOf = new Map<string, Payment[]>();
  function share(payment: Payment, customerId: string | null | undefined) {
    if (!customerId) return;
    const group = paymentsOf.get(customerId);
    if (group === undefined) paymentsOf.set(customerId, [payment]);
    // Its customer and those of its sales are mostly one.
    else if (group.at(-1) !== payment) group.push(payment);
  }
  for (const payment of payments) {
    share(payment, payment.customerId);
    if (payment.saleId !== null) share(payment, customerOfSale.get(payment.saleId));
    for (const { saleId } of allocationsOf.get(payment.id) ?? nothing)
      share(payment, customerOfSale.get(saleId));
  }
  const ledgers = new Map<string, AccountingRows>();
  return (customerId) => {
    const ownPayments = paymentsOf.get(customerId) ?? nothing;
    const ledger = ledgers.get(customerId) ?? {
      sales: salesOf.get(customerId) ?? nothing,
      payments: ownPayments,
      paymentAllocations: ownPayments.flatMap(({ id }) => allocationsOf.get(id) ?? []),
    };
    ledgers.set(customerId, ledger);
    return ledger;
  };
}
