import { posDatabase } from '../../store/database';
import { loadUnresolvedMutations } from '../queue/mutation-store';
import { loadAuthSession } from '../queue/sync-state';
import { resetLocalBusinessState, withSessionLocks } from './data-ownership';
import { loadUnfinishedWork } from './held-work';

const blockedMessages = {
  'signed-in': 'Phone demo cannot start while an account is signed in.',
  unsynced: 'Phone demo cannot start while account changes are waiting to sync.',
} as const;

/** The demo's data would take the place of an account's. */
export class PhoneDemoBlockedError extends Error {
  override readonly name = 'PhoneDemoBlockedError';
  readonly reason: keyof typeof blockedMessages;

  constructor(reason: keyof typeof blockedMessages) {
    super(blockedMessages[reason]);
    this.reason = reason;
  }
}

/** Makes room for the demo's data. */
export function startPhoneDemo(): Promise<void> {
  return withSessionLocks(async () => {
    if (await loadAuthSession()) throw new PhoneDemoBlockedError('signed-in');
    const [unresolved, pendingChanges] = await Promise.all([
      loadUnresolvedMutations(),
      posDatabase.localPendingChanges.count(),
    ]);
    const { hasOpenCart, hasForms } = await loadUnfinishedWork();
    const isUnsynced = unresolved.length > 0 || pendingChanges > 0 || hasOpenCart || hasForms;
    if (isUnsynced) throw new PhoneDemoBlockedError('unsynced');
    await resetLocalBusinessState();
  });
}

/** Takes the demo's data away again. */
export function wipeLocalBusinessData(): Promise<void> {
  return withSessionLocks(() => resetLocalBusinessState());
}
