import type { AccountingRows } from '../../accounting/ledger/customer-ledger';
import { groupBy } from '../../domain/collections';
import { rowDifference } from '../../domain/follow-rows';
import type { Payment } from '../../domain/records/payments';
import { distinctNonEmptyStrings } from '../../store/record-lists';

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

interface SharedOut {
  rows: AccountingRows;
  /** The ledgers as they were when all of them were last shared out. */
  ledgerOf: LedgerOf;
  changedLedgers: ReadonlyMap<string, AccountingRows>;
}

/** Shares them all out once, and from then on only those of the customers with whom something has happened since. */
export function followLedgers(): (rows: AccountingRows) => LedgerOf {
  let last: SharedOut | null = null;
  return (rows) => {
    last = (last && shareOutSince(last, rows)) ?? {
      rows,
      ledgerOf: ledgersByCustomer(rows),
      changedLedgers: new Map(),
    };
    const { ledgerOf, changedLedgers } = last;
    return (customerId) => changedLedgers.get(customerId) ?? ledgerOf(customerId);
  };
}

const maxChangedLedgers = 300;

/** Null when so much has changed that it is quicker to begin anew. */
function shareOutSince(last: SharedOut, rows: AccountingRows): SharedOut | null {
  const customerIds = changedCustomerIds(last.rows, rows);
  if (customerIds.size === 0) return { ...last, rows };
  if (customerIds.size + last.changedLedgers.size > maxChangedLedgers) return null;
  const ledgerOf = ledgersByCustomer(rowsOfCustomers(rows, customerIds));
  const changedLedgers = new Map(last.changedLedgers);
  for (const customerId of customerIds) changedLedgers.set(customerId, ledgerOf(customerId));
  return { ...last, rows, changedLedgers };
}

/** Also those to whom a changed record belonged before. */
function changedCustomerIds(before: AccountingRows, after: AccountingRows): Set<string> {
  const sales = changedRows(before.sales, after.sales);
  const payments = changedRows(before.payments, after.payments);
  const allocations = changedRows(before.paymentAllocations, after.paymentAllocations);
  if (sales.length + payments.length + allocations.length === 0) return new Set();
  const paymentIds = new Set([
    ...payments.map(({ id }) => id),
    ...allocations.map(({ paymentId }) => paymentId),
  ]);
  const owners = [before, after].flatMap((rows) => {
    const ownPayments = rows.payments.filter(({ id }) => paymentIds.has(id));
    const ownAllocations = rows.paymentAllocations.filter(({ paymentId }) => paymentIds.has(paymentId));
    const saleIds = new Set([...ownPayments, ...ownAllocations].map(({ saleId }) => saleId));
    return [...ownPayments, ...rows.sales.filter(({ id }) => saleIds.has(id))];
  });
  return new Set(distinctNonEmptyStrings([...sales, ...owners].map(({ customerId }) => customerId)));
}

function changedRows<Row extends { id: string }>(before: readonly Row[], after: readonly Row[]): Row[] {
  const { gone, come } = rowDifference(before, after);
  return [...gone, ...come];
}

/** All that the ledgers of these customers are made of. */
function rowsOfCustomers(rows: AccountingRows, customerIds: ReadonlySet<string | null>): AccountingRows {
  const sales = rows.sales.filter(({ customerId }) => customerIds.has(customerId));
  const saleIds = new Set<string | null>(sales.map(({ id }) => id));
  const settling = rows.paymentAllocations.filter(({ saleId }) => saleIds.has(saleId));
  const settlingIds = new Set(settling.map(({ paymentId }) => paymentId));
  const payments = rows.payments.filter(
    ({ id, customerId, saleId }) => customerIds.has(customerId) || saleIds.has(saleId) || settlingIds.has(id),
  );
  const paymentIds = new Set(payments.map(({ id }) => id));
  return {
    sales,
    payments,
    paymentAllocations: rows.paymentAllocations.filter(({ paymentId }) => paymentIds.has(paymentId)),
  };
}
