import type { Payment } from '../../domain/records/payments';
import { changedIds, type RowsBefore, rowsBefore } from '../../store/figures/kept-counts';
import { distinctNonEmptyStrings } from '../../store/record-lists';
import type { Tables } from '../../store/stored-tables';

export interface ChangedLedger {
  payments: Payment[];
  /** Those whose balance may have become another one. */
  saleIds: ReadonlySet<string | null>;
}

/** What the changes touch, as it was before and as it is now: a payment may have settled another sale than today. */
export async function findChangedLedger(changes: RowsBefore, tables: Tables): Promise<ChangedLedger> {
  const changedAllocations = [
    ...(await tables.byIds('paymentAllocations', changedIds('paymentAllocations', changes))),
    ...rowsBefore('paymentAllocations', [], changes),
  ];
  const paymentIds = new Set([
    ...changedIds('payments', changes),
    ...changedAllocations.map(({ paymentId }) => paymentId),
  ]);
  const [paymentsNow, allocations] = await Promise.all([
    tables.byIds('payments', paymentIds),
    tables.byIndex('paymentAllocations', 'paymentId', paymentIds),
  ]);
  const payments = [...paymentsNow, ...rowsBefore('payments', [], changes)];
  const paidSaleIds = [...payments, ...allocations, ...changedAllocations].map(({ saleId }) => saleId);
  return { payments, saleIds: new Set([...changedIds('sales', changes), ...paidSaleIds]) };
}

/** Also those to whom a changed record belonged before. A payment may settle the sale of another customer. */
export async function changedCustomerIds(changes: RowsBefore, tables: Tables): Promise<string[]> {
  const { payments, saleIds } = await findChangedLedger(changes, tables);
  const sales = await tables.byIds('sales', saleIds);
  return customerIdsOf([...payments, ...sales, ...rowsBefore('sales', [], changes)]);
}

export const customerIdsOf = (rows: readonly { customerId: string | null }[]) =>
  distinctNonEmptyStrings(rows.map(({ customerId }) => customerId));
