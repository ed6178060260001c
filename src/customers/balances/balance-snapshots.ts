import type { AccountingRows } from '../../accounting/ledger/customer-ledger';
import { groupBy } from '../../domain/collections';
import { compareTexts } from '../../domain/format/collation';
import type { Payment } from '../../domain/records/payments';
import { type LedgerPart, startRunningBalance } from './running-balance';

export interface TimelineBalanceSnapshot {
  balanceBefore: number;
  balanceAfter: number;
}

interface BalanceEvent extends LedgerPart {
  /** "sale:" or "payment:" and the record's id. */
  id: string;
  at: number;
}

/** The balance just before and just after each operation of one customer, as the records of this device explain it. */
export function computeBalanceSnapshots({
  customerId,
  ...rows
}: AccountingRows & { customerId: string }): Map<string, TimelineBalanceSnapshot> {
  const own = rowsOfCustomer(customerId, rows);
  const running = startRunningBalance(customerId, own);
  const snapshots = new Map<string, TimelineBalanceSnapshot>();
  let balanceBefore = 0;
  for (const event of balanceEvents(own)) {
    const balanceAfter = running.add(event);
    snapshots.set(event.id, { balanceBefore, balanceAfter });
    balanceBefore = balanceAfter;
  }
  return snapshots;
}

function rowsOfCustomer(customerId: string, rows: AccountingRows): AccountingRows {
  const sales = rows.sales.filter((sale) => sale.customerId === customerId);
  const saleIds = new Set(sales.map(({ id }) => id));
  const allocations = rows.paymentAllocations.filter(({ saleId }) => saleIds.has(saleId));
  const allocatedIds = new Set(allocations.map(({ paymentId }) => paymentId));
  const payments = rows.payments.filter(
    (payment) =>
      payment.customerId === customerId || saleIds.has(payment.saleId ?? '') || allocatedIds.has(payment.id),
  );
  const paymentIds = new Set(payments.map(({ id }) => id));
  return {
    sales,
    payments,
    paymentAllocations: allocations.filter(({ paymentId }) => paymentIds.has(paymentId)),
  };
}

/** What was paid with a sale belongs to the sale; of the same moment, a sale comes before a payment. */
function balanceEvents({ sales, payments }: AccountingRows): BalanceEvent[] {
  const paidWithSale = groupBy(payments.filter(isSaleTimePayment), ({ saleId }) => saleId);
  const saleEvents = sales.map((sale) => ({
    id: `sale:${sale.id}`,
    at: sale.finalizedAt,
    sales: [sale],
    payments: paidWithSale.get(sale.id) ?? [],
  }));
  const paymentEvents = payments
    .filter((payment) => !isSaleTimePayment(payment))
    .map((payment) => ({
      id: `payment:${payment.id}`,
      at: payment.createdAt,
      sales: [],
      payments: [payment],
    }));
  return [...saleEvents, ...paymentEvents].sort(
    (left, right) =>
      left.at - right.at || right.sales.length - left.sales.length || compareTexts(left.id, right.id),
  );
}

const isSaleTimePayment = ({ kind }: Payment) => kind === 'sale-time';
