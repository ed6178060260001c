import { NotSignedInError, SessionChangedError, updateSyncState } from '../queue/sync-state';
import { isNetworkError } from './account-failures';
import { RequiredAppUpdateError } from './required-update';

/** The shell has to act on these: no repetition helps, and the sync state says already what is needed. */
export function needsSignInOrUpdate(error: unknown): boolean {
  return (
    error instanceof NotSignedInError ||
    error instanceof SessionChangedError ||
    error instanceof RequiredAppUpdateError
  );
}

export async function showOffline(failure: unknown): Promise<void> {
  const message = failure instanceof Error ? failure.message.trim() : '';
  await updateSyncState({
    status: 'offline',
    errorMessage: message || 'Сервер недоступен.',
    isServerReached: !isNetworkError(failure),
  });
}
