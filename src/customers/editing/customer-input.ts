import type { Customer } from '../../domain/records/customers';
import { customerTextLimits } from '../../domain/records/limits';
import { normalizeOptionalText } from '../../domain/records/names';
import { assertMaxLength, assertRequiredField } from '../../store/field-guards';

export interface CustomerInput {
  name: string;
  shopName?: string | null;
  phone?: string | null;
}

export function normalizeCustomerInput(input: CustomerInput): Pick<Customer, 'name' | 'shopName' | 'phone'> {
  const name = normalizeOptionalText(input.name) ?? '';
  const shopName = normalizeOptionalText(input.shopName);
  const phone = normalizeOptionalText(input.phone);
  assertRequiredField(name, 'Имя');
  assertMaxLength(name, customerTextLimits.name, 'Имя');
  assertMaxLength(shopName, customerTextLimits.shopName, 'Название магазина');
  assertMaxLength(phone, customerTextLimits.phone, 'Телефон');
  return { name, shopName, phone };
}
