import { uniqueById } from '../../store/record-lists';
import { type CustomerRows, readRowsOfCustomer } from '../../store/rows-of-customers';
import type { Tables } from '../../store/stored-tables';
import type { AccountingRows } from './customer-ledger';

/**
 * The stored sales of a customer with all that was paid for them: each line in his cart asks for them, each check and
 * each payment.
 */
export function readStoredLedger(customerId: string): Promise<AccountingRows> {
  return readRowsOfCustomer(customerLedgers, customerId);
}

export const customerLedgers: CustomerRows<'sales' | 'payments' | 'paymentAllocations'> = {
  name: 'customerLedgers',
  links: { sales: ['customerId'], payments: ['customerId', 'saleId'], paymentAllocations: ['saleId'] },
};

export async function readLedgers(customerIds: readonly string[], tables: Tables): Promise<AccountingRows> {
  const sales = await tables.byIndex('sales', 'customerId', customerIds);
  const saleIds = sales.map(({ id }) => id);
  const [own, ofSales, paymentAllocations] = await Promise.all([
    tables.byIndex('payments', 'customerId', customerIds),
    tables.byIndex('payments', 'saleId', saleIds),
    tables.byIndex('paymentAllocations', 'saleId', saleIds),
  ]);
  return { sales, payments: uniqueById([...own, ...ofSales]), paymentAllocations };
}
