import type { CommandType } from '../../domain/commands/command-payloads';
import type { SyncMutation } from '../../domain/commands/sync-records';
import { loadUnresolvedMutations } from '../../sync/queue/mutation-store';
import { isLeftByColleague } from '../../sync/queue/mutations';
import type { ReturnedForm } from '../../ui/use-unsaved-form';

const formCommandTypes: readonly CommandType[] = [
  'purchase.save',
  'purchase.receive',
  'cargo.save',
  'product.save',
  'product.save-with-initial-stock',
  'expense.create',
];

/** Typed in a long form: whoever gives it up finds it there again. */
export function returnsToForm(mutation: SyncMutation): boolean {
  const { type, baseUpdatedAt } = mutation.command;
  // Nothing of an edited product takes long to enter.
  const isShort = type === 'product.save' && (baseUpdatedAt ?? null) !== null;
  return formCommandTypes.includes(type) && !isShort && !isLeftByColleague(mutation);
}

/** Null for what is entered again in a moment. */
export async function loadReturnedForm(mutationId: string): Promise<ReturnedForm | null> {
  const mutation = (await loadUnresolvedMutations()).find(({ id }) => id === mutationId);
  if (!mutation || !returnsToForm(mutation)) return null;
  // The forms bring the code of their areas along.
  const { returnedFormOf } = await import('./returned-forms');
  return returnedFormOf(mutation);
}
