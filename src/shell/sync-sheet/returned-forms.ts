import { returnedProductForm } from '../../catalog/new-product/use-unsaved-products';
import { returnedCustomerForm } from '../../customers/editing/new-customer-form';
import { returnedExpenseForm } from '../../daybook/expenses/use-expense-entry';
import type { SyncMutation } from '../../domain/commands/sync-records';
import { returnedProcurementForm } from '../../procurement/purchases/sheets/returned-forms';
import type { FormCommand } from '../../sync/queue/situation';
import type { ReturnedForm } from '../../ui/use-unsaved-form';

export { awaitedForm } from '../../procurement/purchases/sheets/returned-forms';

/** Each area knows how its command becomes its form again. */
export async function returnedFormOf(
  mutation: SyncMutation & { command: FormCommand },
): Promise<ReturnedForm> {
  const { command } = mutation;
  switch (command.type) {
    case 'product.save':
    case 'product.save-with-initial-stock':
      return returnedProductForm(command);
    case 'customer.upsert':
      return returnedCustomerForm(command.payload.customer);
    case 'expense.create':
      return returnedExpenseForm(command.payload.expense);
    case 'purchase.save':
    case 'purchase.receive':
    case 'cargo.save':
      return returnedProcurementForm({ ...mutation, command });
  }
}
