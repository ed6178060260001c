import type { UserRole } from '../domain/records/app-settings';
import type { AuthSession, LocalCurrentStoreContext, SessionUser } from '../domain/records/session';
import { keepPhoneFree } from '../platform/idle';
import { isRemoteSyncEnabled } from '../platform/run-mode';
import { refreshCurrentStoreContext } from '../store/store-context';
import { requireAuthSession } from '../sync/queue/sync-command';
import { loadAuthSession } from '../sync/queue/sync-state';
import { resolveSessionRole } from './roles';
import { type GuardedCapability, requireCapability } from './write-guard';

/** Who writes, and where. */
export interface Writer {
  /** Goes to `writeChange`; null without a server. */
  session: AuthSession | null;
  /** Null when nobody is signed in, as in the demo. */
  user: SessionUser | null;
  role: UserRole;
  businessId: string | null;
  storeId: string | null;
  storeContext: LocalCurrentStoreContext | null;
}

/**
 * Every mutator begins here: what it must know of the session and the current store is asked once, before its turn,
 * because nothing may ask for it inside a transaction.
 */
export async function beginWrite(capability: GuardedCapability | 'everyone'): Promise<Writer> {
  keepPhoneFree();
  const remoteEnabled = isRemoteSyncEnabled();
  const [signedIn, storeContext] = await Promise.all([
    remoteEnabled ? requireAuthSession() : loadAuthSession(),
    refreshCurrentStoreContext(),
  ]);
  if (capability !== 'everyone') await requireCapability(capability);
  const session = remoteEnabled ? signedIn : null;
  const user = signedIn?.user ?? null;
  return {
    session,
    user,
    role: resolveSessionRole(session, remoteEnabled),
    businessId: user?.businessId ?? null,
    storeId: storeContext?.storeId ?? null,
    storeContext,
  };
}
