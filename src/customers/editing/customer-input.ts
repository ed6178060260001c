import type { Customer } from '../../domain/records/customers';
import { customerTextLimits } from '../../domain/records/limits';
import { normalizeOptionalText } from '../../domain/records/names';
import { assertMaxLength, assertRequiredField } from '../../store/field-guards';

/** What the forms ask of a customer. */
export interface CustomerFields {
  name: string;
  shopName: string;
  phone: string;
}

export type CustomerInput = Pick<Customer, 'name'> & Partial<Pick<Customer, keyof CustomerFields>>;

export const emptyCustomerFields: CustomerFields = { name: '', shopName: '', phone: '' };

/** What a form over the customer opens with. */
export function customerFieldsOf({ name, shopName, phone }: Customer): CustomerFields {
  return { name, shopName: shopName ?? '', phone: phone ?? '' };
}

export function normalizeCustomerInput(input: CustomerInput): Pick<Customer, keyof CustomerFields> {
  const name = normalizeOptionalText(input.name) ?? '';
  const shopName = normalizeOptionalText(input.shopName);
  const phone = normalizeOptionalText(input.phone);
  assertRequiredField(name, 'Имя');
  assertMaxLength(name, customerTextLimits.name, 'Имя');
  assertMaxLength(shopName, customerTextLimits.shopName, 'Название магазина');
  assertMaxLength(phone, customerTextLimits.phone, 'Телефон');
  return { name, shopName, phone };
}
