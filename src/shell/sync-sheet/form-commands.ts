import type { CommandType } from '../../domain/commands/command-payloads';
import type { SyncMutation } from '../../domain/commands/sync-records';
import type { SyncCommand } from '../../domain/commands/wire';
import { loadUnresolvedMutations } from '../../sync/queue/mutation-store';
import { isLeftByColleague } from '../../sync/queue/mutations';
import type { ReturnedForm } from '../../ui/use-unsaved-form';

const formCommandTypes = [
  'purchase.save',
  'purchase.receive',
  'cargo.save',
  'product.save',
  'product.save-with-initial-stock',
  'expense.create',
] as const satisfies readonly CommandType[];
export type FormCommand = Extract<SyncCommand, { type: (typeof formCommandTypes)[number] }>;

/** Typed in a long form: whoever gives it up finds it there again. */
export function returnsToForm(mutation: SyncMutation): mutation is SyncMutation & { command: FormCommand } {
  const { type, baseUpdatedAt } = mutation.command;
  // Nothing of an edited product takes long to enter.
  const isShort = type === 'product.save' && (baseUpdatedAt ?? null) !== null;
  const types: readonly CommandType[] = formCommandTypes;
  return types.includes(type) && !isShort && !isLeftByColleague(mutation);
}

/** Null for what is entered again in a moment. */
export async function loadReturnedForm(mutationId: string): Promise<ReturnedForm | null> {
  const mutation = (await loadUnresolvedMutations()).find(({ id }) => id === mutationId);
  if (!mutation || !returnsToForm(mutation)) return null;
  // The forms bring the code of their areas along.
  const { returnedFormOf } = await import('./returned-forms');
  return returnedFormOf(mutation.command, mutation.basis);
}
