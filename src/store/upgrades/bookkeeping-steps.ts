import type { Transaction } from 'dexie';
import { hashCommandPayload } from '../../domain/commands/payload-hash';
import {
  type SyncMutation,
  type SyncOutboxEntry,
  syncMutationSchema,
} from '../../domain/commands/sync-records';
import { syncCommandSchema } from '../../domain/commands/wire';
import type { AppSettings } from '../../domain/records/app-settings';

export async function reduceRolesToOwnerAndSeller(transaction: Transaction): Promise<void> {
  const table = transaction.table<AppSettings, string>('appSettings');
  const settings = await table.get('app');
  if (!settings) return;
  await table.put({
    ...settings,
    roleProfiles: settings.roleProfiles.map((profile) =>
      profile.role === 'owner'
        ? profile
        : {
            ...profile,
            role: 'seller',
            label: profile.label === 'Профиль сотрудника' ? 'Профиль продавца' : profile.label,
          },
    ),
    updatedAt: Date.now(),
  });
}

export async function queueOutboxCommands(transaction: Transaction): Promise<void> {
  const entries = await transaction.table<SyncOutboxEntry, string>('syncOutbox').toArray();
  await transaction.table<SyncMutation, string>('syncMutations').bulkPut(entries.map(buildMutation));
  await transaction.table('syncOutbox').clear();
  await transaction.table('syncEntityStatus').clear();
  await transaction.table('localPendingChanges').clear();
}

function buildMutation(entry: SyncOutboxEntry): SyncMutation {
  // Hashed as validated, because that is what will be stored and pushed.
  const command = syncCommandSchema.parse(entry.command);
  const payloadHash = command.payloadHash ?? hashCommandPayload(command);
  return syncMutationSchema.parse({
    id: entry.id,
    command: { ...command, payloadHash },
    userId: null,
    payloadHash,
    status: entry.status === 'failed' ? 'rejected' : 'queued',
    attemptCount: entry.attemptCount,
    lastErrorCode: null,
    lastErrorMessage: entry.lastError,
    lastAttemptAt: entry.attemptCount > 0 ? entry.updatedAt : null,
    nextRetryAt: null,
    ackedAt: null,
    confirmedAt: null,
    createdAt: entry.createdAt,
    updatedAt: entry.updatedAt,
  });
}

export async function clearStagedSnapshot(transaction: Transaction): Promise<void> {
  await transaction.table('syncSnapshotStageRecords').clear();
  await transaction.table('syncSnapshotStageState').clear();
}

/** A step that gives every row of a table the fields it lacks. */
export function fillMissingFields(
  table: string,
  defaults: Readonly<Record<string, unknown>>,
): (transaction: Transaction) => Promise<void> {
  return async (transaction) => {
    await transaction
      .table<Record<string, unknown>, string>(table)
      .toCollection()
      .modify((row) => {
        for (const [field, value] of Object.entries(defaults)) {
          if (row[field] === undefined) row[field] = value;
        }
      });
  };
}
