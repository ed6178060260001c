import { isStorageFull, rethrowInPlainWords } from '../platform/full-storage';
import { pause, untilIdle } from '../platform/idle';
import { answerOf, databaseOpener, settled } from './plain-indexed-db';

/**
 * Large tables once more, as a few blocks of columns: a browser reads those ten times faster than a hundred thousand
 * rows. A pack knows the entry of the journal that it is good for; it stands beside the database, and losing it
 * costs nothing but time.
 */
export interface RowPack {
  rows: readonly object[];
  /** What the rows don't say. */
  note?: unknown;
  journal: string | undefined;
  number: number;
  mark?: string | undefined;
}

/** That of the database, and for what follows from more than the tables, of that as well. */
export type PackVersion = number | string;

interface PackHead {
  table: string;
  databaseVersion: PackVersion;
  journal: string | undefined;
  number: number;
  mark?: string | undefined;
  chunkIds: string[];
  note?: unknown;
}

/** A row lacks the fields whose value is undefined. */
interface PackedRows {
  length: number;
  columns: Column[];
}

interface Column {
  name: string;
  values: unknown[];
  /** Where each row's value stands, when there are few of them; null when every row has its own. */
  positions: Uint16Array | null;
}

const heads = 'heads';
const chunks = 'chunks';
const rowsPerChunk = 4_000;

/** A key beside the chunks that changes when all packs are thrown away. */
const deletionKey = 'deletion';

const openPacks = databaseOpener('quillet-row-packs', (database) => {
  database.createObjectStore(heads, { keyPath: 'table' });
  database.createObjectStore(chunks);
});

/** When the business's data leave the device, they leave the packs. */
export async function deleteRowPacks(): Promise<void> {
  const database = await openPacks();
  // On a full phone there is no room for the key until the packs are gone.
  for (const deletion of [null, crypto.randomUUID()]) {
    const transaction = database.transaction([heads, chunks], 'readwrite');
    transaction.objectStore(heads).clear();
    transaction.objectStore(chunks).clear();
    // What any window is packing just now must not come back.
    if (deletion !== null) transaction.objectStore(chunks).put(deletion, deletionKey);
    await settled(transaction);
  }
}

let givingUp: Promise<boolean> | null = null;

/** On a full phone they make room for what somebody enters. Answers whether there were any. */
export function giveUpRowPacks(): Promise<boolean> {
  const giveUp = async () => {
    const packed = (await openPacks()).transaction(chunks).objectStore(chunks);
    // One that found no room itself has chunks, but no head.
    const hasAny = (await answerOf<IDBValidKey[]>(packed.getAllKeys())).some((key) => key !== deletionKey);
    if (hasAny) await deleteRowPacks();
    return hasAny;
  };
  // Both the writer and who tells of a full phone ask for it.
  givingUp ??= giveUp()
    .catch(() => false)
    .finally(() => {
      givingUp = null;
    });
  return givingUp;
}

/** Tries once more when there may be room, and fails in plain words. */
export async function writeWithRoom<Result>(write: () => PromiseLike<Result>): Promise<Result> {
  try {
    return await write();
  } catch (error) {
    if (!isStorageFull(error)) throw error;
    await giveUpRowPacks();
    return await Promise.resolve(write()).catch(rethrowInPlainWords);
  }
}

/** Of the packs whose names begin like this, only those made last stay. */
export async function deleteOlderPacks(beginning: string, keptCount: number): Promise<void> {
  const transaction = (await openPacks()).transaction([heads, chunks], 'readwrite');
  const ofThisKind = IDBKeyRange.bound(beginning, `${beginning}~`);
  const known = await answerOf<PackHead[]>(transaction.objectStore(heads).getAll(ofThisKind));
  for (const { table, chunkIds } of known.sort((a, b) => b.number - a.number).slice(keptCount)) {
    transaction.objectStore(heads).delete(table);
    for (const id of chunkIds) transaction.objectStore(chunks).delete(id);
  }
  await settled(transaction);
}

export async function readPack(table: string, databaseVersion: PackVersion): Promise<RowPack | null> {
  const transaction = (await openPacks()).transaction([heads, chunks]);
  const head = await answerOf<PackHead | undefined>(transaction.objectStore(heads).get(table));
  if (head?.databaseVersion !== databaseVersion) return null;
  const store = transaction.objectStore(chunks);
  const packed = await Promise.all(
    head.chunkIds.map((id) => answerOf<PackedRows | undefined>(store.get(id))),
  );
  const rows: object[] = [];
  for (const chunk of packed) {
    if (chunk === undefined) return null;
    rows.push(...unpackRows(chunk));
    // A tap must not wait for a year of rows.
    await pause();
  }
  const { journal, number, mark, note } = head;
  return { journal, number, mark, note, rows };
}

/** Works in small steps while the phone has nothing else to do; the old pack is good until the new one is whole. */
export async function writePack(
  table: string,
  databaseVersion: PackVersion,
  { rows, note, ...place }: RowPack,
): Promise<void> {
  const database = await openPacks();
  const lastDeletion = await answerOf<string | undefined>(
    database.transaction(chunks).objectStore(chunks).get(deletionKey),
  );
  /** Answers false when the packs were thrown away meanwhile. */
  const write = async (work: (transaction: IDBTransaction) => Promise<void> | void): Promise<boolean> => {
    const transaction = database.transaction([heads, chunks], 'readwrite');
    const deletion = await answerOf(transaction.objectStore(chunks).get(deletionKey));
    if (deletion !== lastDeletion) return false;
    await work(transaction);
    await settled(transaction);
    return true;
  };
  const batch = crypto.randomUUID();
  const chunkIds: string[] = [];
  for (let from = 0; from < rows.length; from += rowsPerChunk) {
    await untilIdle(2_000);
    const id = `${table}:${batch}:${from}`;
    const packed = packRows(rows.slice(from, from + rowsPerChunk));
    const isWritten = await write((transaction) => {
      transaction.objectStore(chunks).put(packed, id);
    });
    if (!isWritten) return;
    chunkIds.push(id);
  }
  await write(async (transaction) => {
    const store = transaction.objectStore(chunks);
    const known = await answerOf<IDBValidKey[]>(
      store.getAllKeys(IDBKeyRange.bound(`${table}:`, `${table}:~`)),
    );
    for (const id of known) if (!String(id).startsWith(`${table}:${batch}:`)) store.delete(id);
    transaction
      .objectStore(heads)
      .put({ table, databaseVersion, ...place, chunkIds, note } satisfies PackHead);
  });
}

export function packRows(rows: readonly object[]): PackedRows {
  const names = new Set(rows.flatMap((row) => Object.keys(row)));
  return { length: rows.length, columns: [...names].map((name) => packColumn(rows, name)) };
}

function packColumn(rows: readonly object[], name: string): Column {
  const values = rows.map((row) => Reflect.get(row, name));
  const distinct = new Map([...new Set(values)].map((value, position) => [value, position]));
  if (distinct.size > rows.length / 2) return { name, values, positions: null };
  const positions = Uint16Array.from(values, (value) => distinct.get(value) ?? 0);
  return { name, values: [...distinct.keys()], positions };
}

export function unpackRows({ length, columns }: PackedRows): object[] {
  const isFull = ({ values }: Column) => !values.includes(undefined);
  const [full, partial] = [columns.filter(isFull), columns.filter((column) => !isFull(column))];
  // Copying a row with all its fields is three times faster than letting each row grow field by field.
  const blank: Record<string, unknown> = Object.fromEntries(full.map(({ name }) => [name, null]));
  const rows: object[] = [];
  // Plain loops: this runs for every value of a year.
  for (let index = 0; index < length; index += 1) {
    const row = { ...blank };
    for (const column of full) row[column.name] = valueAt(column, index);
    for (const column of partial) {
      const value = valueAt(column, index);
      if (value !== undefined) row[column.name] = value;
    }
    rows.push(row);
  }
  return rows;
}

function valueAt({ values, positions }: Column, index: number): unknown {
  return values[positions === null ? index : (positions[index] ?? 0)];
}
