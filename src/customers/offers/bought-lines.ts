import type { LocalPendingChange } from '../../domain/commands/sync-records';
import type { Sale, SaleLine } from '../../domain/records/sales';
import { asUserSees } from '../../store/pending-changes';
import { type CustomerRows, readRowsOfCustomer } from '../../store/rows-of-customers';

/** The lines of all his sales. */
export async function loadBoughtLines(
  customerId: string | null,
  sales: readonly Sale[],
  pendingChanges: readonly LocalPendingChange[],
): Promise<readonly SaleLine[]> {
  if (customerId === null) return [];
  const { saleLines } = await readRowsOfCustomer(boughtLines, customerId);
  const saleIds = new Set(sales.map(({ id }) => id));
  return asUserSees('saleLines', saleLines, pendingChanges, ({ saleId }) => saleIds.has(saleId));
}

const boughtLines: CustomerRows<'saleLines'> = {
  name: 'boughtLines',
  links: { saleLines: ['saleId'] },
};
