import type { IndexableType, Table } from 'dexie';
import { readCopiedRows } from './row-copies';
import { journaledTables } from './row-journal';

// Every reader of business tables gets its stored rows here, and from nowhere else.

/** In ascending order of the keys. The rows are shared by all readers: never change one in place. */
export async function readAllRows<Row>(table: Table<Row, string>): Promise<Row[]> {
  return journaledTables.has(table.name) ? readCopiedRows(table) : table.toArray();
}

/** In the order of the keys; a key without a row gives nothing. */
export async function readRowsByKeys<Row>(
  table: Table<Row, string>,
  keys: readonly string[],
): Promise<Row[]> {
  const rows = await table.bulkGet([...keys]);
  return rows.filter((row) => row !== undefined);
}

export function readRowsByIndex<Row>(
  table: Table<Row, string>,
  index: string,
  values: readonly string[],
): Promise<Row[]> {
  return table.where(index).anyOf(values).toArray();
}

/** Both bounds are included; a compound index takes lists as bounds. */
export function readRowsBetween<Row>(
  table: Table<Row, string>,
  index: string,
  lower: IndexableType,
  upper: IndexableType,
): Promise<Row[]> {
  return table.where(index).between(lower, upper, true, true).toArray();
}

export function readKeysByIndex<Row>(
  table: Table<Row, string>,
  index: string,
  values: readonly string[],
): Promise<string[]> {
  return table.where(index).anyOf(values).primaryKeys();
}

export function countRows<Row>(table: Table<Row, string>): Promise<number> {
  return table.count();
}
