// The balance of one customer while his records come in one after the other. A record changes what its neighbours owe or
// hold, so only these go through the ledger again: all of it for each of 2,000 operations takes seconds.
import {
  type CreditConsumer,
  type CustomerCreditBalance,
  listCreditEntries,
  settleCredits,
  totalAvailableCredit,
} from '../../accounting/ledger/customer-credit';
import {
  type AccountingRows,
  computeSaleBalances,
  isFinalizedNonReturnSale,
  type SaleAmount,
  totalOutstanding,
} from '../../accounting/ledger/customer-ledger';
import {
  creditPayoutVoidTargetId,
  saleCorrectionCreditSourceId,
} from '../../accounting/ledger/reversal-links';
import { groupBy } from '../../domain/collections';
import { addSafeIntegers, subtractSafeIntegers } from '../../domain/format/integers';
import type { Payment, PaymentAllocation } from '../../domain/records/payments';
import type { Sale } from '../../domain/records/sales';

export interface LedgerPart {
  sales: readonly Sale[];
  payments: readonly Payment[];
}

export interface RunningBalance {
  /** Answers the balance with these records in it: debt minus credit. */
  add: (records: LedgerPart) => number;
}

const balanceLabel = 'Historical customer balance';

export function startRunningBalance(customerId: string, rows: AccountingRows): RunningBalance {
  const links = linkRecords(rows);
  const known = { sales: new Set<string>(), payments: new Set<string>() };
  const owed = new Map<string, number>();
  const credits = new Map<string, CustomerCreditBalance>();
  const consumers = new Map<string, CreditConsumer>();
  let debt = 0;
  let credit = 0;

  function changeDebt(saleId: string, amount: number) {
    const change = subtractSafeIntegers(amount, owed.get(saleId) ?? 0, balanceLabel);
    debt = addSafeIntegers(debt, change, balanceLabel);
    owed.set(saleId, amount);
  }

  return {
    add(records) {
      for (const { id } of records.sales) known.sales.add(id);
      for (const { id } of records.payments) known.payments.add(id);
      const untouched = findUntouchedDebt(records, links);
      if (untouched !== null) {
        changeDebt(untouched.saleId, untouched.amount);
        return subtractSafeIntegers(debt, credit, balanceLabel);
      }
      const { saleIds, paymentIds } = neighboursOf(records, links);
      const ledger = knownRowsAround(saleIds, paymentIds, links, known);

      for (const sale of computeSaleBalances(ledger)) changeDebt(sale.saleId, totalOutstanding([sale]));
      const entries = listCreditEntries(ledger);
      for (const paymentId of paymentIds) {
        credits.delete(paymentId);
        consumers.delete(paymentId);
      }
      const isOwn = (entry: { paymentId: string; customerId: string }) =>
        entry.customerId === customerId && paymentIds.has(entry.paymentId);
      for (const credit of entries.credits.filter(isOwn)) credits.set(credit.paymentId, credit);
      for (const consumer of entries.consumers.filter(isOwn)) consumers.set(consumer.paymentId, consumer);

      const left = settleCredits({ credits: [...credits.values()], consumers: [...consumers.values()] });
      credit = totalAvailableCredit(left);
      return subtractSafeIntegers(debt, credit, balanceLabel);
    },
  };
}

/** Most sales are paid when they are made, in whole or in part, and no other record ever touches them. */
function findUntouchedDebt(
  { sales: [sale], payments: [payment] }: LedgerPart,
  links: RecordLinks,
): SaleAmount | null {
  if (!sale || !payment || !isFinalizedNonReturnSale(sale) || payment.amount > sale.total) return null;
  const allocations = links.allocationsOfSale.get(sale.id) ?? [];
  const ofPayment = links.allocationsOfPayment.get(payment.id) ?? [];
  const isUntouched =
    allocations.length === 1 &&
    ofPayment.length === 1 &&
    allocations[0] === ofPayment[0] &&
    allocations[0]?.amount === payment.amount &&
    links.paymentsWithSale.get(sale.id)?.length === 1 &&
    !links.paymentsAgainst.has(payment.id) &&
    !links.voidedSaleOf.has(sale.id);
  return isUntouched ? { saleId: sale.id, amount: sale.total - payment.amount } : null;
}

interface RecordLinks {
  salesById: ReadonlyMap<string, Sale>;
  paymentsById: ReadonlyMap<string, Payment>;
  allocationsOfPayment: ReadonlyMap<string, PaymentAllocation[]>;
  allocationsOfSale: ReadonlyMap<string, PaymentAllocation[]>;
  paymentsWithSale: ReadonlyMap<string | null, Payment[]>;
  /** The payments that undo something of another one. */
  paymentsAgainst: ReadonlyMap<string | null, Payment[]>;
  /** The sale that a void record takes back. */
  voidedSaleOf: ReadonlyMap<string | null, Sale>;
}

function linkRecords({ sales, payments, paymentAllocations }: AccountingRows): RecordLinks {
  return {
    salesById: new Map(sales.map((sale) => [sale.id, sale])),
    paymentsById: new Map(payments.map((payment) => [payment.id, payment])),
    allocationsOfPayment: groupBy(paymentAllocations, ({ paymentId }) => paymentId),
    allocationsOfSale: groupBy(paymentAllocations, ({ saleId }) => saleId),
    paymentsWithSale: groupBy(payments, ({ saleId }) => saleId),
    paymentsAgainst: groupBy(payments, undonePaymentId),
    voidedSaleOf: new Map(sales.map((sale) => [sale.voidedBySaleId, sale])),
  };
}

function undonePaymentId(payment: Payment): string | null {
  return saleCorrectionCreditSourceId(payment) ?? creditPayoutVoidTargetId(payment);
}

/** Whose debt and whose credit these records can change. */
function neighboursOf(
  { sales, payments }: LedgerPart,
  links: RecordLinks,
): { saleIds: Set<string>; paymentIds: Set<string> } {
  const saleIds = new Set<string>();
  const paymentIds = new Set<string>();
  const addSale = (id: string | null | undefined) => id && saleIds.add(id);
  for (const { id } of sales) {
    addSale(id);
    addSale(links.voidedSaleOf.get(id)?.id);
    for (const { paymentId } of links.allocationsOfSale.get(id) ?? []) {
      paymentIds.add(paymentId);
      addSale(links.paymentsById.get(paymentId)?.saleId);
    }
  }
  for (const payment of payments) {
    paymentIds.add(payment.id);
    const undoneId = undonePaymentId(payment);
    if (undoneId !== null) paymentIds.add(undoneId);
    addSale(payment.saleId);
    for (const { saleId } of links.allocationsOfPayment.get(payment.id) ?? []) addSale(saleId);
  }
  for (const saleId of saleIds) {
    for (const { id } of links.paymentsWithSale.get(saleId) ?? []) paymentIds.add(id);
  }
  for (const paymentId of paymentIds) addSale(links.paymentsById.get(paymentId)?.saleId);
  return { saleIds, paymentIds };
}

/** All that the ledger looks at for the figures of these sales and payments, as far as it has come in. */
function knownRowsAround(
  saleIds: ReadonlySet<string>,
  paymentIds: ReadonlySet<string>,
  links: RecordLinks,
  known: { sales: ReadonlySet<string>; payments: ReadonlySet<string> },
): AccountingRows {
  const around = new Set(paymentIds);
  for (const saleId of saleIds) {
    for (const { id } of links.paymentsWithSale.get(saleId) ?? []) around.add(id);
    for (const { paymentId } of links.allocationsOfSale.get(saleId) ?? []) around.add(paymentId);
  }
  for (const paymentId of paymentIds) {
    for (const { id } of links.paymentsAgainst.get(paymentId) ?? []) around.add(id);
  }
  const payments = [...around].flatMap((id) =>
    known.payments.has(id) ? (links.paymentsById.get(id) ?? []) : [],
  );
  return {
    sales: [...saleIds].flatMap((id) => {
      const sale = known.sales.has(id) ? links.salesById.get(id) : undefined;
      return sale ? asKnownThen(sale, links, known.sales) : [];
    }),
    payments,
    paymentAllocations: payments
      .flatMap(({ id }) => links.allocationsOfPayment.get(id) ?? [])
      .filter(({ saleId }) => known.sales.has(saleId)),
  };
}

/** A voided sale stood until its void came in; one whose void is not among the records was voided all along. */
function asKnownThen(sale: Sale, links: RecordLinks, knownSales: ReadonlySet<string>): Sale {
  const { status, voidedBySaleId } = sale;
  const isVoidedLater =
    status === 'voided' &&
    voidedBySaleId !== null &&
    links.salesById.has(voidedBySaleId) &&
    !knownSales.has(voidedBySaleId);
  return isVoidedLater ? { ...sale, status: 'finalized', voidedBySaleId: null, voidReason: null } : sale;
}
