import { groupBy } from '../../domain/collections';
import type { SyncedTable } from '../../domain/commands/change-records';
import type { RecordKey } from '../../domain/commands/record-keys';
import { labelStoreLocations, type StockLocation } from '../../domain/records/locations';
import { defaultUiLocale } from '../../domain/text/translate';
import { posDatabase } from '../../store/database';
import { loadStockOverview } from '../../store/other-stores';
import { uniqueById } from '../../store/record-lists';
import { readRecordsByIds } from '../../store/table-readers';
import { pendingChangeKey } from '../queue/mutation-store';
import type { RecordLookup } from './card-writer';
import { type DisplayedMutation, describeMutationForDisplay } from './mutation-card';

/** What the cards of these commands ask for. A record that is found may lead to the next, as a variant to its product. */
export async function loadNamedRecords(mutations: readonly DisplayedMutation[]): Promise<RecordLookup> {
  const known = new Map<string, unknown>();
  for (;;) {
    const missing = new Map<string, RecordKey>();
    const recordOf: RecordLookup = (table, recordId) => {
      if (!recordId) return null;
      const key = pendingChangeKey({ table, recordId });
      if (!known.has(key)) missing.set(key, { table, recordId });
      return (known.get(key) ?? null) as never;
    };
    for (const mutation of mutations) describeMutationForDisplay({ ...mutation, recordOf }, defaultUiLocale);
    if (missing.size === 0) return recordOf;
    for (const key of missing.keys()) known.set(key, null);
    for (const [table, keys] of groupBy([...missing.values()], ({ table }) => table)) {
      const ids = keys.map(({ recordId }) => recordId);
      for (const record of await readNamed(table, ids)) {
        known.set(pendingChangeKey({ table, recordId: record.id }), record);
      }
    }
  }
}

async function readNamed(table: SyncedTable, ids: readonly string[]): Promise<{ id: string }[]> {
  const stored = await readRecordsByIds(posDatabase.table<{ id: string }, string>(table), ids);
  const storedIds = new Set(stored.map(({ id }) => id));
  const records = [
    ...(await readUnsent(
      table,
      ids.filter((id) => !storedIds.has(id)),
    )),
    ...stored,
  ];
  return table === 'stockLocations' ? namePlaces(records as StockLocation[], ids) : records;
}

/** A seller's phone knows the places of other stores from the stock overview only. */
async function namePlaces(
  known: readonly StockLocation[],
  ids: readonly string[],
): Promise<{ id: string }[]> {
  const [stores, overview] = await Promise.all([posDatabase.stores.toArray(), loadStockOverview([])]);
  const elsewhere = overview.locations.filter(({ id }) => ids.includes(id));
  return labelStoreLocations(uniqueById([...elsewhere, ...known]), [...overview.stores, ...stores]);
}

/** What only this phone knows yet, because its own command waits or was refused too. */
async function readUnsent(table: SyncedTable, ids: readonly string[]): Promise<{ id: string }[]> {
  if (ids.length === 0) return [];
  const changes = await posDatabase.localPendingChanges
    .where('[table+recordId]')
    .anyOf(ids.map((id) => [table, id]))
    .toArray();
  return changes.flatMap(({ payload }) => (payload ? [payload as { id: string }] : []));
}
