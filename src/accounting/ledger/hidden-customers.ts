import type { Customer } from '../../domain/records/customers';
import type { CustomerDebtProjection } from '../../domain/records/projections';

export function isCustomerDeleted(customer: Customer): boolean {
  return customer.deletedAt !== null && customer.deletedAt !== undefined;
}

export function withoutDeletedCustomers(customers: readonly Customer[]): Customer[] {
  return customers.filter((customer) => !isCustomerDeleted(customer));
}

export function hasOpenBalance({
  outstandingBalance,
  creditBalance,
}: Pick<CustomerDebtProjection, 'outstandingBalance' | 'creditBalance'>): boolean {
  return outstandingBalance > 0 || creditBalance > 0;
}

/**
 * Hiding is for customers with whom all is settled. Where a sale of another phone or a void has opened the balance again,
 * the customer is shown and pays or is paid like any other until it is closed; new sales to him stay refused.
 */
export function isCustomerHidden(customer: Customer, balance: Parameters<typeof hasOpenBalance>[0]): boolean {
  return isCustomerDeleted(customer) && !hasOpenBalance(balance);
}
