import type { Payment } from '../domain/records/payments';
import type { CustomerDebtProjection } from '../domain/records/projections';
import type { AuthSession, SessionUser } from '../domain/records/session';
import { withCrossTabLock } from '../platform/locks';
import { isRemoteSyncEnabled } from '../platform/run-mode';
import { type GuardedCapability, requireCapability } from '../session/write-guard';
import { refreshCurrentStoreContext } from '../store/store-context';
import type { SyncEnqueueRequest } from '../sync/queue';
import {
  buildSyncCommand,
  type CommandRequest,
  requireAuthSession,
  submitSyncCommand,
} from '../sync/sync-command';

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

/**
 * With a server, rows are read before the command is stored. One change at a time, also among the windows, so that
 * the second of two equal taps sees the first and is refused as it would be in the demo's transaction.
 */
export function inTurn<Result>(change: () => Promise<Result>): Promise<Result> {
  return withCrossTabLock('quillet:accounting-write', change);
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

/** Queues the command together with the balances that the screens show until the server sends its own. */
export async function queueAccountingCommand(
  session: AuthSession,
  request: CommandRequest,
  projections: readonly (CustomerDebtProjection | null)[],
  local: Pick<SyncEnqueueRequest, 'tables' | 'applyLocal'> = {},
): Promise<void> {
  const command = await buildSyncCommand(request);
  await submitSyncCommand({
    command,
    expectedSession: session,
    ...local,
    additionalPendingChanges: projections.flatMap((projection) =>
      projection
        ? [
            {
              table: 'customerDebtProjections' as const,
              recordId: projection.id,
              operation: 'upsert' as const,
              payload: projection,
            },
          ]
        : [],
    ),
  });
}
