import type { Table } from 'dexie';
import type { SyncCommand } from '../../domain/commands/wire';
import type { CustomerDebtProjection } from '../../domain/records/projections';
import type { AuthSession } from '../../domain/records/session';
import type { LocalPendingChange } from '../../domain/records/sync';
import { withCrossTabLock } from '../../platform/locks';
import { applyChangeRecords } from '../../store/change-writer';
import { posDatabase } from '../../store/database';
import { projectCommandChanges } from '../../store/implied-changes';
import { loadOverlayPendingChanges } from '../../store/overlay';
import { writeTurnLockName } from './lock-names';
import { buildSyncCommand, type CommandRequest, submitSyncCommand } from './sync-command';

/** What a mutator answers once it has read and checked. */
export interface Change<Result> {
  request: CommandRequest;
  /** Balances that show until the server sends its own; the demo has only its rows. */
  balances?: readonly (CustomerDebtProjection | null | undefined)[];
  /** What changes on this device only, together with the command or not at all. */
  onDevice?: { tables: readonly Table[]; write: (commandTime: number) => Promise<void> };
  result: Result;
}

type Prepare<Result> = (pendingChanges: readonly LocalPendingChange[]) => Promise<Change<Result>>;

/**
 * The one way to change the business's records. The second of two equal taps, in whatever window, sees what the first
 * has written. A change inside another would wait for itself: join what prepares them.
 */
export function writeChange<Result>(session: AuthSession | null, prepare: Prepare<Result>): Promise<Result> {
  return session === null
    ? writeIntoTables(prepare)
    : withCrossTabLock(writeTurnLockName, () => queueChange(session, prepare));
}

async function queueChange<Result>(session: AuthSession, prepare: Prepare<Result>): Promise<Result> {
  const { request, balances = [], onDevice, result } = await prepare(await loadOverlayPendingChanges());
  const command = await buildSyncCommand(request);
  await submitSyncCommand({
    command,
    expectedSession: session,
    ...(onDevice && { tables: onDevice.tables, applyLocal: () => onDevice.write(command.createdAt) }),
    additionalPendingChanges: balances.flatMap((balance) =>
      balance
        ? {
            table: 'customerDebtProjections' as const,
            recordId: balance.id,
            operation: 'upsert' as const,
            payload: balance,
          }
        : [],
    ),
  });
  return result;
}

/** The demo has no server to ask: the rows that the command implies count at once. */
function writeIntoTables<Result>(prepare: Prepare<Result>): Promise<Result> {
  return posDatabase.transaction('rw', posDatabase.tables, async () => {
    const { request, onDevice, result } = await prepare([]);
    const createdAt = Date.now();
    await applyChangeRecords(projectCommandChanges({ ...request, createdAt } as unknown as SyncCommand));
    await onDevice?.write(createdAt);
    return result;
  });
}
