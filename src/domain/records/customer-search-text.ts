import type { Customer } from './customers';
import { joinSearchTexts } from './names';

export function buildCustomerSearchText(contact: Pick<Customer, 'name' | 'shopName' | 'phone'>): string {
  return joinSearchTexts([contact.name, contact.shopName, contact.phone]);
}
