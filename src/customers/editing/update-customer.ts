import { isCustomerDeleted } from '../../accounting/ledger/hidden-customers';
import { type FormInput, mergeTypedValues } from '../../domain/form-changes';
import { beginWrite } from '../../session/begin-write';
import { loadRecordsWhere } from '../../store/table-readers';
import { writeChange } from '../../sync/queue/write-change';
import { buildCustomerRecord } from './create-customer';
import { type CustomerFields, customerFieldsOf } from './customer-input';

export async function updateCustomer(
  customerId: string,
  { opened, ...typed }: FormInput<CustomerFields>,
): Promise<void> {
  const { session } = await beginWrite('canEditCustomers');
  return writeChange(session, async (pendingChanges) => {
    const [existing] = await loadRecordsWhere('customers', 'id', [customerId], pendingChanges);
    if (!existing) throw new Error('Клиент не найден.');
    if (isCustomerDeleted(existing)) throw new Error('Скрытого клиента нельзя редактировать.');
    const input = mergeTypedValues({ typed, opened, stored: customerFieldsOf(existing) });
    const customer = buildCustomerRecord({ input, existing, now: Date.now() });
    return {
      commands: [{ type: 'customer.upsert', payload: { customer }, baseUpdatedAt: existing.updatedAt }],
      basis: [existing],
      result: undefined,
    };
  });
}
