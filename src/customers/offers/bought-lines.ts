import { customerIdsOf } from '../../accounting/ledger/changed-ledger';
import type { LocalPendingChange } from '../../domain/commands/sync-records';
import type { Sale, SaleLine } from '../../domain/records/sales';
import { asUserSees } from '../../store/pending-changes';
import { type CustomerRows, readRowsOfCustomer } from '../../store/rows-of-customers';
import { changedSales } from '../../store/sold-sums';

/** The lines of all his sales. */
export async function loadBoughtLines(
  customerId: string | null,
  sales: readonly Sale[],
  pendingChanges: readonly LocalPendingChange[],
): Promise<readonly SaleLine[]> {
  if (customerId === null) return [];
  const stored = await readRowsOfCustomer(boughtLines, customerId);
  const saleIds = new Set(sales.map(({ id }) => id));
  return asUserSees('saleLines', stored, pendingChanges, ({ saleId }) => saleIds.has(saleId));
}

const boughtLines: CustomerRows<readonly SaleLine[]> = {
  name: 'boughtLines',
  tables: ['sales', 'saleLines'],
  read: async (customerId, tables) => {
    const sales = await tables.byIndex('sales', 'customerId', [customerId]);
    const saleIds = sales.map(({ id }) => id);
    return tables.byIndex('saleLines', 'saleId', saleIds);
  },
  changedCustomerIds: async (changes, tables) => {
    const { before, now } = await changedSales(changes, tables);
    return customerIdsOf([...before.sales, ...now.sales]);
  },
};
