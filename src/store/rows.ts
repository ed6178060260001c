import { Dexie, type IndexableType, type Table } from 'dexie';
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

/** One look for each value: a single cursor that jumps from value to value takes up to seventy times as long. */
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

/** Both bounds are included; a compound index takes lists as bounds. */
export function readRowsBetween<Row>(
  table: Table<Row, string>,
  index: string,
  lower: IndexableType,
  upper: IndexableType,
): Promise<Row[]> {
  return table.where(index).between(lower, upper, true, true).toArray();
}

/** For a few values that many rows share: `anyOf` would step from row to row, which takes far longer. */
export async function readRowsOfEach<Row>(
  table: Table<Row, string>,
  index: string,
  values: readonly string[],
): Promise<Row[]> {
  if (journaledTables.has(table.name) && !Dexie.currentTransaction) {
    return (await readAllRows(table)).filter((row) =>
      values.includes(Dexie.getByKeyPath(row as object, index)),
    );
  }
  return readRowsByIndex(table, index, values);
}

export async function readKeysOfEach<Row>(
  table: Table<Row, string>,
  index: string,
  values: readonly string[],
): Promise<string[]> {
  const groups = await table.db.transaction('r', table, async () =>
    Promise.all(values.map((value) => table.where(index).equals(value).primaryKeys())),
  );
  return groups.flat();
}

export async function isTableEmpty<Row>(table: Table<Row, string>): Promise<boolean> {
  return (await table.limit(1).primaryKeys()).length === 0;
}

export function countRows<Row>(table: Table<Row, string>): Promise<number> {
  return table.count();
}
