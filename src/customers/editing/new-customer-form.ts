import { useState } from 'react';
import { z } from 'zod';
import type { Customer } from '../../domain/records/customers';
import { generateUuid } from '../../domain/records/ids';
import {
  isReturnedForm,
  type ReturnedForm,
  type UnsavedForm,
  useUnsavedForm,
} from '../../ui/use-unsaved-form';
import { customerFieldsOf, emptyCustomerFields } from './customer-input';

export const newCustomerFormName = 'customer:v1';

const newCustomerSchema = z.object({
  /** Of the customer that comes of it: what he has bought before he was refused names it. */
  id: z.string(),
  name: z.string(),
  shopName: z.string(),
  phone: z.string(),
});
type NewCustomer = z.infer<typeof newCustomerSchema>;

/** Three fields are soon typed again: only who was refused is kept. */
export function useNewCustomer(): UnsavedForm<NewCustomer> {
  const [name] = useState(() => (isReturnedForm(newCustomerFormName) ? newCustomerFormName : null));
  return useUnsavedForm(name, newCustomerSchema, () => ({ id: generateUuid(), ...emptyCustomerFields }));
}

export function returnedCustomerForm(customer: Customer): ReturnedForm {
  const form: NewCustomer = { id: customer.id, ...customerFieldsOf(customer) };
  return { name: newCustomerFormName, form, path: '/customers', recordIds: [] };
}
