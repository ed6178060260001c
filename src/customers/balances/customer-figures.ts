import { changedCustomerIds, customerIdsOf } from '../../accounting/ledger/changed-ledger';
import { customerBalance } from '../../accounting/ledger/customer-balance';
import type { AccountingRows } from '../../accounting/ledger/customer-ledger';
import { readLedgers } from '../../accounting/ledger/stored-ledgers';
import { byId } from '../../domain/collections';
import type { LocalPendingChange } from '../../domain/commands/sync-records';
import type { Payment, PaymentAllocation } from '../../domain/records/payments';
import type { CustomerDebtProjection } from '../../domain/records/projections';
import type { Sale } from '../../domain/records/sales';
import { textSharer } from '../../domain/share-texts';
import { type KeptCount, readKeptCount } from '../../store/figures/kept-counts';
import { inOrderOfIds, replaceFigures } from '../../store/figures/sums';
import type { Tables, WholeTables } from '../../store/stored-tables';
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

/** All that the ledgers of these customers are made of. */
async function ledgerRowsOf(customerIds: readonly string[], tables: Tables): Promise<AccountingRows> {
  const { sales, payments: own, paymentAllocations: settling } = await readLedgers(customerIds, tables);
  const known = byId(own);
  const othersIds = settling.map(({ paymentId }) => paymentId).filter((id) => !known.has(id));
  const payments = [...own, ...(await tables.byIds('payments', othersIds))];
  const paymentIds = payments.map(({ id }) => id);
  return {
    sales: inOrderOfIds(sales),
    payments: inOrderOfIds(payments),
    paymentAllocations: inOrderOfIds(await tables.byIndex('paymentAllocations', 'paymentId', paymentIds)),
  };
}
