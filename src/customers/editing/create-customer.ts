import { buildCustomerSearchText } from '../../domain/records/customer-search-text';
import { type Customer, customerSchema } from '../../domain/records/customers';
import { generateUuid } from '../../domain/records/ids';
import { beginWrite } from '../../session/begin-write';
import { writeChange } from '../../sync/queue/write-change';
import { type CustomerInput, normalizeCustomerInput } from './customer-input';

/** Answers the id of the new customer: that of the form that he was typed in, or a new one. */
export async function createCustomer(input: CustomerInput, customerId = generateUuid()): Promise<string> {
  const { session } = await beginWrite('canCreateCustomers');
  const customer = buildCustomerRecord({ input, customerId, now: Date.now() });
  return writeChange(session, async () => ({
    commands: [{ type: 'customer.upsert', payload: { customer } }],
    result: customer.id,
  }));
}

/** An edit keeps what the forms don't show: the photo, the age and whether the customer is hidden. */
export function buildCustomerRecord({
  input,
  customerId,
  existing = null,
  now,
}: {
  input: CustomerInput;
  customerId?: string;
  existing?: Customer | null;
  now: number;
}): Customer {
  const contact = normalizeCustomerInput(input);
  return customerSchema.parse({
    photoId: null,
    createdAt: now,
    deletedAt: null,
    ...existing,
    ...contact,
    id: customerId ?? existing?.id ?? generateUuid(),
    searchText: buildCustomerSearchText(contact),
    updatedAt: now,
  });
}
