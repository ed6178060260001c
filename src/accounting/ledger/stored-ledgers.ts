import { type CustomerRows, findRowsOfCustomers, readRowsOfCustomer } from '../../store/rows-of-customers';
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

export function readLedgers(customerIds: readonly string[], tables: Tables): Promise<AccountingRows> {
  return findRowsOfCustomers(customerLedgers, customerIds, tables);
}
