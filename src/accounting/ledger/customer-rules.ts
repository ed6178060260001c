import { buildCustomerSearchText } from '../../domain/records/customer-search-text';
import type { Customer } from '../../domain/records/customers';
import { customerTextLimits } from '../../domain/records/limits';
import { normalizeForSearch, normalizeOptionalText, normalizeSearchText } from '../../domain/records/names';
import type { CustomerDebtProjection } from '../../domain/records/projections';
import { assertMaxLength, assertRequiredField } from '../../store/field-guards';

type CustomerContact = Pick<Customer, 'name' | 'shopName' | 'phone'>;

export const hideCustomerWithBalanceMessage =
  'Нельзя скрыть клиента, пока у него открытый долг или кредит. Сначала доведите баланс до нуля.';

export function normalizeCustomerInput(input: {
  name: string;
  shopName?: string | null;
  phone?: string | null;
}): CustomerContact {
  const name = normalizeOptionalText(input.name) ?? '';
  const shopName = normalizeOptionalText(input.shopName);
  const phone = normalizeOptionalText(input.phone);
  assertRequiredField(name, 'Имя');
  assertMaxLength(name, customerTextLimits.name, 'Имя');
  assertMaxLength(shopName, customerTextLimits.shopName, 'Название магазина');
  assertMaxLength(phone, customerTextLimits.phone, 'Телефон');
  return { name, shopName, phone };
}

export function customerSearchTextOf(customer: Customer): string {
  return customer.searchText?.trim()
    ? normalizeSearchText(customer.searchText)
    : buildCustomerSearchText(customer);
}

/** Numbers are typed and stored with all kinds of signs between the digits. */
export function phoneMatchesQuery(phone: string | null | undefined, query: string): boolean {
  if (!phone || !/^[\d\s+\-().]*$/.test(query)) return false;
  const digits = digitsOf(query);
  return digits !== '' && digitsOf(normalizeSearchText(phone)).includes(digits);
}

export const digitsOf = (text: string) => text.replace(/[^0-9]/g, '');

/** 0 when the name begins with the query, 1 when a later word does, 2 otherwise. */
export function customerNameMatchRank(customer: CustomerContact, query: string): 0 | 1 | 2 {
  const text = normalizeForSearch(customerDisplayName(customer.name, customer.shopName));
  if (text.startsWith(query)) return 0;
  for (let at = text.indexOf(query); at >= 0; at = text.indexOf(query, at + 1)) {
    if (!/[\p{L}\p{M}\p{N}]$/u.test(text.slice(0, at))) return 1;
  }
  return 2;
}

export function customerDisplayName(name: string, shopName: string | null | undefined): string {
  return shopName ? `${name} ${shopName}` : name;
}

export function customerContactLine({ shopName, phone }: CustomerContact): string {
  return [shopName, phone].filter(Boolean).join(' | ');
}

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
