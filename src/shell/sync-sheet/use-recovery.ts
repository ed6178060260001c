import { useState } from 'react';
import type { SyncMutation } from '../../domain/commands/sync-records';
import type { SaleDraft } from '../../domain/records/sale-drafts';
import { localizedValidationMessage } from '../../domain/text/validation-texts';
import { findBlockingMutationsForRecords } from '../../store/blocked-records';
import {
  acknowledgeManualReconciliation,
  checkOverdueMutation,
  checkServerJournalAndDiscard,
  discardFailedMutation,
} from '../../sync/exchange/recovery';
import { fetchToday, resendRejectedMutation, sendWithoutEdits } from '../../sync/exchange/resend';
import { loadAwaitedEdits } from '../../sync/queue/awaited-edits';
import { sendColleaguesMutation } from '../../sync/queue/mutation-accounts';
import { loadUnresolvedMutations, OperationSettledError } from '../../sync/queue/mutation-store';
import { awaitsEdit, awaitsGround, isFailed } from '../../sync/queue/mutations';
import { recoveryRefusal } from '../../sync/queue/recovery-refusals';
import {
  type CartMutation,
  isCart,
  isSellersForm,
  returnsToCart,
  returnsToForm,
  situationOf,
} from '../../sync/queue/situation';
import { isNetworkError } from '../../sync/server/account-failures';
import { type AppShellTextKey, translateAppShellText } from '../../sync/status/app-shell-texts';
import { useLocale } from '../../ui/LocaleProvider';
import { useToast } from '../../ui/toasts';
import { useSingleRun } from '../../ui/use-single-run';
import { useStateUntil } from '../../ui/use-state-until';
import { useText } from '../../ui/use-text';
import { type FormPlace, type ReturnedForm, returnToForm } from '../../ui/use-unsaved-form';

interface RecoveryHost {
  path: string;
  isOwner: boolean;
  onAlreadySettled: () => Promise<void>;
  /** What was given up stands in its form again. */
  onReturned: (form: FormPlace) => Promise<void>;
  /** What was refused stands open again as a cart. */
  onReopened: (cart: SaleDraft) => Promise<void>;
}

async function loadUnresolved(mutationId: string): Promise<SyncMutation | undefined> {
  return (await loadUnresolvedMutations()).find(({ id }) => id === mutationId);
}

/** Null for what is entered again in a moment, or not by him. */
async function loadReturnedForm(mutation: SyncMutation, isOwner: boolean): Promise<ReturnedForm | null> {
  if (!returnsToForm(mutation) || !(isOwner || isSellersForm(mutation))) return null;
  // The forms bring the code of their areas along.
  const { returnedFormOf } = await import('./returned-forms');
  return returnedFormOf(mutation);
}

async function loadAwaitedForm(mutation: SyncMutation): Promise<FormPlace | undefined> {
  const { awaitedForm } = await import('./returned-forms');
  return awaitedForm(mutation);
}

/** One that it waits for stands in its form, or was saved again and is not settled yet. */
async function isEditUndecided(mutation: SyncMutation): Promise<boolean> {
  return (await loadAwaitedEdits(mutation)).length > 0 || (await loadAwaitedForm(mutation)) !== undefined;
}

/** Its records still wait for another decision. */
export async function isKeptShut(form: FormPlace, exceptId?: string): Promise<boolean> {
  return (await loadKeepingShut(form, exceptId)).length > 0;
}

async function loadKeepingShut({ recordIds, isEdit }: FormPlace, exceptId?: string): Promise<SyncMutation[]> {
  const blocking = await findBlockingMutationsForRecords(recordIds);
  return blocking.filter((mutation) => mutation.id !== exceptId && !(isEdit && awaitsEdit(mutation)));
}

/** Both at once, or nothing changes: the cart is open again and the command is given up. */
async function reopenCart(
  { id, command }: CartMutation,
  giveUp: typeof discardFailedMutation,
  onReopened: RecoveryHost['onReopened'],
): Promise<void> {
  // The checkout brings the code of its area along.
  const { returnCart } = await import('../../sales/checkout/returned-cart');
  const carts: SaleDraft[] = [];
  await giveUp(id, async () => {
    carts.push(await returnCart(command));
  });
  for (const cart of carts) await onReopened(cart);
}

/** What the user may do with a command that needs his decision; one at a time. */
export function useRecovery({ path, isOwner, onAlreadySettled, onReturned, onReopened }: RecoveryHost) {
  const { locale } = useLocale();
  const text = useText(translateAppShellText);
  const toast = useToast();
  const [startedMutationId, setStartedMutationId] = useState<string | null>(null);
  const { isRunning, run } = useSingleRun();
  const [error, setError] = useStateUntil<string | null>(path, null);

  const action =
    (operation: (mutationId: string) => Promise<void>, fallback: AppShellTextKey) => (mutationId: string) =>
      run(async () => {
        setStartedMutationId(mutationId);
        setError(null);
        try {
          await operation(mutationId);
        } catch (failure) {
          if (failure instanceof OperationSettledError) {
            toast.info(text('appShell.sync.recovery.alreadySettled'));
            await onAlreadySettled();
          } else {
            setError(
              isNetworkError(failure)
                ? text('appShell.sync.recovery.noConnection')
                : localizedValidationMessage(failure, locale, text(fallback)),
            );
          }
        }
      });

  const givingUp = (giveUp: typeof discardFailedMutation) => async (mutationId: string) => {
    const mutation = await loadUnresolved(mutationId);
    const form = mutation && (await loadReturnedForm(mutation, isOwner));
    if (!form) return giveUp(mutationId);
    // What waits with it keeps its form shut, where it would be forgotten.
    const isOneOfSeveral = awaitsEdit(mutation) && (await isKeptShut(form, mutationId));
    if (isOneOfSeveral && (await isEditUndecided(mutation))) throw recoveryRefusal('othersWait');
    let isReturned = false;
    await giveUp(mutationId, () => {
      returnToForm(form);
      isReturned = true;
    });
    if (isOneOfSeveral) await sendWithoutEdits(mutation);
    if (isReturned) await onReturned(form);
  };

  const discard = givingUp(discardFailedMutation);

  /** Sent now, it would follow the records as they were: an edit that it waits for is decided first, in its form. */
  async function retry(mutationId: string): Promise<void> {
    const mutation = await loadUnresolved(mutationId);
    if (!mutation || !awaitsEdit(mutation)) return resendRejectedMutation(mutationId);
    const refusedAgain = (await loadAwaitedEdits(mutation)).find(
      (edit) => isFailed(edit) && returnsToForm(edit),
    );
    if (refusedAgain && awaitsEdit(refusedAgain)) return retry(refusedAgain.id);
    if (refusedAgain && !awaitsGround(refusedAgain)) return discard(refusedAgain.id);
    const form = await loadAwaitedForm(mutation);
    if (form) {
      const others = await loadKeepingShut(form);
      if (others.length === 0) return onReturned(form);
      // Another refused edit opens first. What can still go out as it was entered must not be given up for that.
      const edit = others.find(
        (other) => returnsToForm(other) && situationOf(other) === 'refused-purchase-change',
      );
      if (!edit) throw recoveryRefusal('otherFirst');
      return discard(edit.id);
    }
    await fetchToday();
    await sendWithoutEdits(mutation);
  }

  const acknowledge = action(acknowledgeManualReconciliation, 'appShell.sync.recovery.ackFailed');

  async function reopen(mutationId: string): Promise<void> {
    const mutation = await loadUnresolved(mutationId);
    if (!mutation || !returnsToCart(mutation)) throw new OperationSettledError();
    await reopenCart(mutation, discardFailedMutation, onReopened);
  }

  async function recoverFromServer(mutationId: string): Promise<void> {
    const mutation = await loadUnresolved(mutationId);
    if (mutation && isCart(mutation)) await reopenCart(mutation, checkServerJournalAndDiscard, onReopened);
    else await givingUp(checkServerJournalAndDiscard)(mutationId);
  }

  return {
    recoveringMutationId: isRunning ? startedMutationId : null,
    error,
    onDiscard: action(discard, 'appShell.sync.recovery.discardFailed'),
    onCancel: action(discard, 'appShell.sync.recovery.cancelFailed'),
    onReopen: action(reopen, 'appShell.sync.recovery.discardFailed'),
    onRetry: action(retry, 'appShell.sync.recovery.retryFailed'),
    onSend: action(sendColleaguesMutation, 'appShell.sync.recovery.retryFailed'),
    onCheck: action(checkOverdueMutation, 'appShell.sync.recovery.serverCheckFailed'),
    onRecoverFromServer: action(recoverFromServer, 'appShell.sync.recovery.serverCheckFailed'),
    onAcknowledge: (mutationId: string) =>
      isOwner ? acknowledge(mutationId) : setError(text('appShell.sync.recovery.ownerOnly')),
  };
}
