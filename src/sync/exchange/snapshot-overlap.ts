import type { ChangeRecord } from '../../domain/commands/change-records';
import {
  type SyncSnapshotStageState,
  syncSnapshotStageRecordSchema,
} from '../../domain/commands/sync-records';
import { pause } from '../../platform/idle';
import { businessDataTables, syncedTableSchemas } from '../../store/change-writer';
import { posDatabase } from '../../store/database';
import { journaledTables } from '../../store/row-journal';
import { readAllRows } from '../../store/rows';

/** What a snapshot brings as it is stored already, and which therefore need not be written. */
export interface SnapshotOverlap {
  /** The ids of such rows by table. */
  rows: ReadonlyMap<string, ReadonlySet<string>>;
  /** The stage records that hold nothing else, with the number of their changes. */
  stageRecords: ReadonlyMap<string, number>;
  /** The ids of the rows that this build can't read, by table. They stay as they are stored, if they are. */
  unreadRows?: ReadonlyMap<string, ReadonlySet<string>>;
}

export const noOverlap: SnapshotOverlap = { rows: new Map(), stageRecords: new Map() };

/** The tables that grow with every sale. Only pulls write them, so what is found here still holds when it is used. */
const comparedTables = businessDataTables.filter(({ name }) => journaledTables.has(name));

/** A tap waits for the comparison of so many rows at most. */
const changesPerStep = 200;

/**
 * Most full pulls bring what is here already. Writing all of it anew would hold up every sale for a minute, so it is
 * compared before, in small steps while the phone goes on selling.
 */
export async function findSnapshotOverlap({ snapshotId }: SyncSnapshotStageState): Promise<SnapshotOverlap> {
  const tables = await readComparedTables();
  if (tables.size === 0) return noOverlap;
  const stageRecords = new Map<string, number>();
  for (const id of await stageRecordIdsOf(snapshotId)) {
    const changes = await readStagedChanges(id);
    if (await areAllAsStored(changes, tables)) stageRecords.set(id, changes.length);
  }
  return { rows: new Map([...tables].map(([name, { unchanged }]) => [name, unchanged])), stageRecords };
}

interface ComparedTable {
  storedRows: ReadonlyMap<string, object>;
  unchanged: Set<string>;
}

async function readComparedTables(): Promise<ReadonlyMap<string, ComparedTable>> {
  const tables = new Map<string, ComparedTable>();
  for (const table of comparedTables) {
    const rows = await readAllRows<{ id: string }>(table);
    if (rows.length === 0) continue;
    const storedRows = new Map(rows.map((row) => [row.id, row]));
    tables.set(table.name, { storedRows, unchanged: new Set() });
  }
  return tables;
}

/** In the order in which they are applied. */
export async function stageRecordIdsOf(snapshotId: string): Promise<string[]> {
  const ids = await posDatabase.syncSnapshotStageRecords.where('snapshotId').equals(snapshotId).primaryKeys();
  return ids.sort();
}

export async function readStagedChanges(stageRecordId: string): Promise<readonly ChangeRecord[]> {
  const stored = await posDatabase.syncSnapshotStageRecords.get(stageRecordId);
  return stored ? syncSnapshotStageRecordSchema.parse(stored).changes : [];
}

async function areAllAsStored(
  changes: readonly ChangeRecord[],
  tables: ReadonlyMap<string, ComparedTable>,
): Promise<boolean> {
  let areAll = true;
  for (let start = 0; start < changes.length; start += changesPerStep) {
    await pause();
    for (const change of changes.slice(start, start + changesPerStep)) {
      const table = tables.get(change.table);
      if (!table || !noteWhetherAsStored(change, table)) areAll = false;
    }
  }
  return areAll;
}

/** A snapshot may bring a row more than once, and the last one counts. */
function noteWhetherAsStored(change: ChangeRecord, { storedRows, unchanged }: ComparedTable): boolean {
  const isAsStored = isSameRow(storedRows.get(change.recordId), change);
  if (isAsStored) unchanged.add(change.recordId);
  else unchanged.delete(change.recordId);
  return isAsStored;
}

function isSameRow(row: object | undefined, { table, operation, payload }: ChangeRecord): boolean {
  if (row === undefined || operation === 'delete' || !(table in syncedTableSchemas)) return false;
  const parsed = syncedTableSchemas[table as keyof typeof syncedTableSchemas].safeParse(payload);
  return parsed.success && JSON.stringify(parsed.data) === JSON.stringify(row);
}
