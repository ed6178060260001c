import type { Customer } from '../../domain/records/customers';
import { customerDisplayName } from '../../domain/records/names';
import type { UiLocale } from '../../domain/text/translate';
import { translateSaleRecordText } from '../ledger/sale-record-texts';

/** Answers who a sale or payment belongs to, also when it has no customer or one not on this device. */
export function customerNamer(
  customers: readonly Customer[],
  locale: UiLocale,
): (customerId: string | null) => string {
  const customersById = new Map(customers.map((customer) => [customer.id, customer]));
  return (customerId) => {
    if (customerId === null) return translateSaleRecordText(locale, 'sales.history.customer.none');
    const customer = customersById.get(customerId);
    return customer
      ? customerDisplayName(customer.name, customer.shopName)
      : translateSaleRecordText(locale, 'sales.history.customer.known');
  };
}
