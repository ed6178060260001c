import { Dexie, type Table } from 'dexie';
import type { DayKey } from '../domain/format/days';
import { readCopiedRows } from './row-copies';
import { journaledTables } from './row-journal';

// Every reader of business tables gets its stored rows here, and from nowhere else.

/** In ascending order of the keys. The rows are shared by all readers: never change one in place. */
export async function readAllRows<Row>(table: Table<Row, string>): Promise<readonly Row[]> {
  return isHeldInMemory(table) ? readCopiedRows(table) : table.toArray();
}

/** Inside a transaction its own writes count, which no copy has yet. */
export function isHeldInMemory<Row>(table: Table<Row, string>): boolean {
  return journaledTables.has(table.name) && !Dexie.currentTransaction;
}

/** In the order of the keys; a key without a row gives nothing. */
export async function readRowsByKeys<Row>(
  table: Table<Row, string>,
  keys: readonly string[],
): Promise<Row[]> {
  const rows = await table.bulkGet([...keys]);
  return rows.filter((row) => row !== undefined);
}

/** One look for each value: a single cursor steps from row to row, which takes far longer. */
export async function readRowsByIndex<Row>(
  table: Table<Row, string>,
  index: string,
  values: readonly string[],
): Promise<Row[]> {
  const groups = await table.db.transaction('r', table, async () =>
    Promise.all(values.map((value) => table.where(index).equals(value).toArray())),
  );
  return groups.flat();
}

export async function readKeysByIndex<Row>(
  table: Table<Row, string>,
  index: string,
  values: readonly string[],
): Promise<string[]> {
  const groups = await table.db.transaction('r', table, async () =>
    Promise.all(values.map((value) => table.where(index).equals(value).primaryKeys())),
  );
  return groups.flat();
}

/** Both days are included. */
export function readRowsOfDays<Row extends { dayKey: DayKey }>(
  table: Table<Row, string>,
  firstDay: DayKey,
  lastDay: DayKey,
): Promise<Row[]> {
  return table.where('dayKey').between(firstDay, lastDay, true, true).toArray();
}

export function countRows<Row>(table: Table<Row, string>): Promise<number> {
  return table.count();
}
