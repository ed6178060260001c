import { useState } from 'react';
import {
  acknowledgeManualReconciliation,
  checkServerJournalAndDiscard,
  discardFailedMutation,
  resendRejectedMutation,
} from '../../sync/exchange/recovery';
import type { AppShellTextKey } from '../../sync/status/app-shell-texts';
import { useStateUntil } from '../../ui/use-state-until';
import { useShellText } from '../use-shell-text';

/** What the user may do with a refused command; one at a time. */
export function useRecovery(path: string, isOwner: boolean) {
  const text = useShellText();
  const [recoveringMutationId, setRecoveringMutationId] = useState<string | null>(null);
  const [error, setError] = useStateUntil<string | null>(path, null);

  const action =
    (operation: (mutationId: string) => Promise<void>, fallback: AppShellTextKey) =>
    async (mutationId: string) => {
      setRecoveringMutationId(mutationId);
      setError(null);
      try {
        await operation(mutationId);
      } catch (failure) {
        const message = failure instanceof Error ? failure.message.trim() : '';
        setError(message || text(fallback));
      }
      setRecoveringMutationId(null);
    };

  const acknowledge = action(acknowledgeManualReconciliation, 'appShell.sync.recovery.ackFailed');

  return {
    recoveringMutationId,
    error,
    onDiscard: action(discardFailedMutation, 'appShell.sync.recovery.discardFailed'),
    onCancel: action(discardFailedMutation, 'appShell.sync.recovery.cancelFailed'),
    onRetry: action(resendRejectedMutation, 'appShell.sync.recovery.retryFailed'),
    onRecoverFromServer: action(checkServerJournalAndDiscard, 'appShell.sync.recovery.serverCheckFailed'),
    onAcknowledge: (mutationId: string) =>
      isOwner ? acknowledge(mutationId) : setError(text('appShell.sync.recovery.ownerOnly')),
  };
}
