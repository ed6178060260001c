import { findChangedLedger } from '../../accounting/ledger/changed-ledger';
import { customerBalance } from '../../accounting/ledger/customer-balance';
import type { AccountingRows } from '../../accounting/ledger/customer-ledger';
import type { LocalPendingChange } from '../../domain/commands/sync-records';
import type { Payment, PaymentAllocation } from '../../domain/records/payments';
import type { CustomerDebtProjection } from '../../domain/records/projections';
import type { Sale } from '../../domain/records/sales';
import { textSharer } from '../../domain/share-texts';
import { type KeptCount, type RowsBefore, readKeptCount, rowsBefore } from '../../store/kept-counts';
import { distinctNonEmptyStrings, uniqueById } from '../../store/record-lists';
import type { Tables, WholeTables } from '../../store/stored-tables';
import { inOrderOfIds, replaceFigures } from '../../store/sums';
import { type CustomerActivity, customerActivity } from './customer-activity';
import { ledgersByCustomer } from './ledgers-by-customer';

/** What the books of all the years say of a customer, by his id. */
export interface CustomerFigures
  extends CustomerActivity,
    Pick<CustomerDebtProjection, 'outstandingBalance' | 'creditBalance'> {
  id: string;
  openSalesCount: number;
}

export const noCustomerFigures: Omit<CustomerFigures, 'id'> = {
  outstandingBalance: 0,
  creditBalance: 0,
  openSalesCount: 0,
  finalizedSalesCount: 0,
  lastDebtRepaymentAt: null,
  latestAt: null,
};

/** Only of those with whom something has happened. */
export function loadCustomerFigures(
  pendingChanges: readonly LocalPendingChange[],
  isSeller: boolean,
): Promise<readonly CustomerFigures[]> {
  return readKeptCount(customerFigures(isSeller), pendingChanges);
}

/** A seller sees other proofs of a void than an owner, and so another last payment. */
export function customerFigures(isSeller: boolean): KeptCount<CustomerFigures> {
  return {
    name: isSeller ? 'customerFiguresForSeller' : 'customerFigures',
    version: '1',
    tables: ['sales', 'payments', 'paymentAllocations'],
    maxChanges: 1_000,
    countAll: async (tables) => {
      const rows = await readLedgerRows(tables);
      return figuresOfCustomers(customerIdsOf([...rows.sales, ...rows.payments]), rows, isSeller);
    },
    correct: async (figures, changes, tables) => {
      const ids = await changedCustomerIds(changes, tables);
      return replaceFigures(figures, ids, figuresOfCustomers(ids, await ledgerRowsOf(ids, tables), isSeller));
    },
  };
}

async function readLedgerRows(tables: WholeTables): Promise<AccountingRows> {
  const sales: Sale[] = [];
  const payments: Payment[] = [];
  const paymentAllocations: PaymentAllocation[] = [];
  const share = textSharer();
  await tables.inParts('sales', (part) => {
    for (const sale of part) if (sale.customerId !== null) sales.push(share(sale));
  });
  await tables.inParts('payments', (part) => payments.push(...part.map(share)));
  await tables.inParts('paymentAllocations', (part) => paymentAllocations.push(...part.map(share)));
  return { sales, payments, paymentAllocations };
}

export function figuresOfCustomers(
  customerIds: readonly string[],
  rows: AccountingRows,
  isSeller: boolean,
): CustomerFigures[] {
  const ledgerOf = ledgersByCustomer(rows);
  const figures = customerIds.flatMap((id) => {
    const ledger = ledgerOf(id);
    if (ledger.sales.length + ledger.payments.length === 0) return [];
    const { outstandingBalance, creditBalance, openSales } = customerBalance(id, ledger);
    const activity = customerActivity({
      ...ledger,
      customerId: id,
      useSellerVisibleSettlementVoidFallback: isSeller,
    });
    return [{ id, outstandingBalance, creditBalance, openSalesCount: openSales.length, ...activity }];
  });
  return inOrderOfIds(figures);
}

const customerIdsOf = (rows: readonly { customerId: string | null }[]) =>
  distinctNonEmptyStrings(rows.map(({ customerId }) => customerId));

/** Also those to whom a changed record belonged before. A payment may settle the sale of another customer. */
async function changedCustomerIds(changes: RowsBefore, tables: Tables): Promise<string[]> {
  const { payments, saleIds } = await findChangedLedger(changes, tables);
  const sales = await tables.byIds('sales', saleIds);
  return customerIdsOf([...payments, ...sales, ...rowsBefore('sales', [], changes)]);
}

/** All that the ledgers of these customers are made of. */
async function ledgerRowsOf(customerIds: readonly string[], tables: Tables): Promise<AccountingRows> {
  const sales = await tables.byIndex('sales', 'customerId', customerIds);
  const saleIds = sales.map(({ id }) => id);
  const [own, ofSales, settling] = await Promise.all([
    tables.byIndex('payments', 'customerId', customerIds),
    tables.byIndex('payments', 'saleId', saleIds),
    tables.byIndex('paymentAllocations', 'saleId', saleIds),
  ]);
  const settlingIds = settling.map(({ paymentId }) => paymentId);
  const payments = uniqueById([...own, ...ofSales, ...(await tables.byIds('payments', settlingIds))]);
  const paymentIds = payments.map(({ id }) => id);
  return {
    sales: inOrderOfIds(sales),
    payments: inOrderOfIds(payments),
    paymentAllocations: inOrderOfIds(await tables.byIndex('paymentAllocations', 'paymentId', paymentIds)),
  };
}
