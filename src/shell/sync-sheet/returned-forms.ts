import { returnedProductForm } from '../../catalog/new-product/use-unsaved-products';
import { returnedExpenseForm } from '../../daybook/expenses/use-expense-entry';
import type { SyncMutation } from '../../domain/commands/sync-records';
import { returnedProcurementForm } from '../../procurement/purchases/sheets/returned-forms';
import type { ReturnedForm } from '../../ui/use-unsaved-form';

/** Each area knows how its command becomes its form again. */
export async function returnedFormOf(mutation: SyncMutation): Promise<ReturnedForm | null> {
  const { command } = mutation;
  switch (command.type) {
    case 'product.save':
    case 'product.save-with-initial-stock':
      return returnedProductForm(command);
    case 'expense.create':
      return returnedExpenseForm(command.payload.expense);
    default:
      return returnedProcurementForm(mutation);
  }
}
