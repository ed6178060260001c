import type { SyncedTable } from '../domain/commands/change-records';
import type { LocalPendingChange } from '../domain/commands/sync-records';
import { keepZone } from '../platform/query-zone';
import { posDatabase } from './database';
import { watchTables } from './kept-states';
import { readIdsKnownOnlyHere } from './overlay';
import { storedTables, type Tables, withPendingChanges } from './stored-tables';

/**
 * For many rows of large tables, all in one state and as the user sees them. Nothing but the tables may be waited for. A
 * live query runs again when anything in one of them changes.
 */
export async function readTables<Result>(
  names: readonly SyncedTable[],
  pendingChanges: readonly LocalPendingChange[],
  read: (tables: Tables) => Promise<Result>,
): Promise<Result> {
  const [idsKnownOnlyHere] = await Promise.all([readIdsKnownOnlyHere(pendingChanges), watchTables(names)]);
  const transaction = posDatabase.backendDB().transaction([...names]);
  return keepZone(read(withPendingChanges(storedTables(transaction), pendingChanges, idsKnownOnlyHere)));
}
