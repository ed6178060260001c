import type { Payment } from '../domain/records/payments';
import type { AuthSession, SessionUser } from '../domain/records/session';
import { isRemoteSyncEnabled } from '../platform/run-mode';
import { type GuardedCapability, requireCapability } from '../session/write-guard';
import { refreshCurrentStoreContext } from '../store/store-context';
import { requireAuthSession } from '../sync/queue/sync-command';

/** Who writes and where; without a session the change goes straight into the tables of the demo. */
interface AccountingWrite {
  session: AuthSession | null;
  storeId: string | null;
}

export async function beginAccountingWrite(capability: GuardedCapability): Promise<AccountingWrite> {
  const session = isRemoteSyncEnabled() ? await requireAuthSession() : null;
  const context = await refreshCurrentStoreContext();
  await requireCapability(capability);
  return { session, storeId: context?.storeId ?? null };
}

export type RecorderFields = Required<
  Pick<Payment, 'recordedByUserId' | 'recordedByMembershipId' | 'recordedByUsername' | 'recordedByRole'>
>;

export function recorderFieldsOf(user: SessionUser): RecorderFields {
  return {
    recordedByUserId: user.id,
    recordedByMembershipId: user.membershipId ?? null,
    recordedByUsername: user.username,
    recordedByRole: user.role,
  };
}
