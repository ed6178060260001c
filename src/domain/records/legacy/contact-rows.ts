import { buildCustomerSearchText } from '../customer-search-text';
import { type Customer, customerSchema } from '../customers';
import { normalizeSearchText, normalizeSearchTextOrFallback } from '../names';
import { type Supplier, supplierSchema } from '../procurement';
import type { OldRow } from './old-row';

export type OldCustomer = OldRow<Customer, 'searchText' | 'photoId' | 'deletedAt'>;
export type OldSupplier = OldRow<Supplier, 'searchText'>;

export function upgradeCustomerSearchText(customer: OldCustomer): Customer {
  return customerSchema.parse({
    ...customer,
    searchText: normalizeSearchTextOrFallback(customer.searchText, buildCustomerSearchText(customer)),
  });
}

export function upgradeSupplierSearchText(supplier: OldSupplier): Supplier {
  return supplierSchema.parse({
    ...supplier,
    searchText: normalizeSearchTextOrFallback(supplier.searchText, normalizeSearchText(supplier.name)),
  });
}
