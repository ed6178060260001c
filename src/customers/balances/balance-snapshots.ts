import type { AccountingRows } from '../../accounting/ledger/customer-ledger';
import { groupBy } from '../../domain/collections';
import { compareTexts } from '../../domain/format/collation';
import type { DayKey } from '../../domain/format/days';
import type { Payment } from '../../domain/records/payments';
import { type LedgerPart, startRunningBalance } from './running-balance';

export interface TimelineBalanceSnapshot {
  balanceBefore: number;
  balanceAfter: number;
}

export interface BalanceHistory {
  /** Just before and just after each operation, by its id. */
  balanceSnapshots: ReadonlyMap<string, TimelineBalanceSnapshot>;
  /** What the customer owed after the last record of each day; the newest day closes with what he owes now. */
  closingBalances: ReadonlyMap<DayKey, number>;
}

interface BalanceEvent extends LedgerPart {
  /** "sale:" or "payment:" and the record's id. */
  id: string;
  at: number;
  dayKey: DayKey;
}

/** The balance of one customer through all his operations, as the records of this device explain it. */
export function computeBalanceHistory({
  customerId,
  ...rows
}: AccountingRows & { customerId: string }): BalanceHistory {
  const own = rowsOfCustomer(customerId, rows);
  const running = startRunningBalance(customerId, own);
  const balanceSnapshots = new Map<string, TimelineBalanceSnapshot>();
  const closingBalances = new Map<DayKey, number>();
  let newestDay = '';
  let balanceBefore = 0;
  let moment = { at: 0, balance: 0 };
  for (const event of balanceEvents(own)) {
    const balanceAfter = running.add(event);
    if (event.at !== moment.at) moment = { at: event.at, balance: balanceBefore };
    // The payment of a return, or of its void, is of the same moment and has come in already.
    if (event.sales[0]?.saleType === 'return') balanceBefore = moment.balance;
    balanceSnapshots.set(event.id, { balanceBefore, balanceAfter });
    // Also after what shows in the row of another record, such as the void of a payment.
    closingBalances.set(event.dayKey, balanceAfter);
    if (event.dayKey > newestDay) newestDay = event.dayKey;
    balanceBefore = balanceAfter;
  }
  if (newestDay !== '') closingBalances.set(newestDay, balanceBefore);
  return { balanceSnapshots, closingBalances };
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

/**
 * What was paid with a sale belongs to the sale. Of the same moment, a sale comes last: the history shows it above what
 * its return or void did to payments, so that the balance on top is the one that is left.
 */
function balanceEvents({ sales, payments }: AccountingRows): BalanceEvent[] {
  const paidWithSale = groupBy(payments.filter(isSaleTimePayment), ({ saleId }) => saleId);
  const saleEvents = sales.map((sale) => ({
    id: `sale:${sale.id}`,
    at: sale.finalizedAt,
    dayKey: sale.dayKey,
    sales: [sale],
    payments: paidWithSale.get(sale.id) ?? [],
  }));
  const paymentEvents = payments
    .filter((payment) => !isSaleTimePayment(payment))
    .map((payment) => ({
      id: `payment:${payment.id}`,
      at: payment.createdAt,
      dayKey: payment.dayKey,
      sales: [],
      payments: [payment],
    }));
  return [...saleEvents, ...paymentEvents].sort(
    (left, right) =>
      left.at - right.at || left.sales.length - right.sales.length || compareTexts(left.id, right.id),
  );
}

const isSaleTimePayment = ({ kind }: Payment) => kind === 'sale-time';
