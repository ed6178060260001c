// Reads what days are counted from: never more than the days asked for, and what proves a void.
import type { DayKey } from '../../domain/format/days';
import type { Payment, PaymentKind } from '../../domain/records/payments';
import { uniqueById } from '../../store/record-lists';
import type { Tables } from '../../store/stored-tables';
import { reversedSettlementId } from '../ledger/reversal-links';
import { findVoidedSettlementIds } from '../ledger/voided-payments';
import { countedPaymentsOf } from './counted-payments';
import type { DayRows } from './report-days';

/** They count whatever becomes of a sale, until a reversal takes them back. */
export const debtPaymentKinds: readonly PaymentKind[] = ['settlement', 'credit-payout', 'void-reversal'];

export async function readDayRows(dayKeys: Iterable<DayKey>, tables: Tables): Promise<DayRows> {
  const [sales, payments] = await Promise.all([
    tables.byIndex('sales', 'dayKey', dayKeys),
    tables.byIndex('payments', 'dayKey', dayKeys),
  ]);
  const saleIds = new Set(sales.map(({ id }) => id));
  const otherSaleIds = payments.flatMap(({ saleId }) => (saleId && !saleIds.has(saleId) ? saleId : []));
  const [saleLines, otherSales, voidedSettlementPaymentIds] = await Promise.all([
    tables.byIndex('saleLines', 'saleId', saleIds),
    tables.byIds('sales', otherSaleIds),
    findVoidedSettlements(payments, tables),
  ]);
  const countedPayments = countedPaymentsOf({
    sales: [...sales, ...otherSales],
    payments,
    paymentAllocations: [],
    voidedSettlementPaymentIds,
  });
  return { sales, saleLines, countedPayments };
}

/** What was paid on debts and paid out of advances on these days; without any, in all the years. */
export async function readDebtPayments(tables: Tables, dayKeys: readonly DayKey[] = []): Promise<Payment[]> {
  const payments =
    dayKeys.length === 0
      ? await tables.byIndex('payments', 'kind', debtPaymentKinds)
      : (await tables.byIndex('payments', 'dayKey', dayKeys)).filter(({ kind }) =>
          debtPaymentKinds.includes(kind),
        );
  const voidedSettlementPaymentIds = await findVoidedSettlements(payments, tables);
  return countedPaymentsOf({ sales: [], payments, paymentAllocations: [], voidedSettlementPaymentIds });
}

/** A settlement may have paid sales of any day: those are needed to tell whether all of it was taken back. */
export async function findVoidedSettlements(
  payments: readonly Payment[],
  tables: Tables,
): Promise<Set<string>> {
  const reversals = payments.filter((payment) => reversedSettlementId(payment) !== null);
  const reversed = await tables.byIds('payments', reversals.map(reversedSettlementId));
  const settlements = uniqueById([...reversed, ...reversals]);
  const paymentIds = settlements.map(({ id }) => id);
  const paymentAllocations = await tables.byIndex('paymentAllocations', 'paymentId', paymentIds);
  const sales = await tables.byIds(
    'sales',
    settlements.map(({ saleId }) => saleId),
  );
  return findVoidedSettlementIds({ sales, payments: settlements, paymentAllocations });
}
