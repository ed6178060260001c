import { answerOf, openDatabase, settled } from './plain-indexed-db';

/**
 * Large tables once more, as a few long texts: a browser reads those several times faster than a hundred thousand
 * rows. A pack knows the entry of the journal that it is good for; it stands beside the database, and losing it
 * costs nothing but time.
 */
export interface RowPack {
  rows: readonly object[];
  journal: string | undefined;
  number: number;
}

interface PackHead {
  table: string;
  databaseVersion: number;
  journal: string | undefined;
  number: number;
  chunkIds: string[];
}

/** Rows of one shape are kept as lists of values behind the shape's position. */
interface PackedRows {
  shapes: string[][];
  rows: [shape: number, ...values: unknown[]][];
}

const heads = 'heads';
const chunks = 'chunks';
const rowsPerChunk = 4_000;

let opened: Promise<IDBDatabase> | null = null;
/** Rises when the packs are thrown away, so that one still being written does not come back. */
let deletions = 0;

/** Before the business's data leave the device, they leave the packs. */
export async function deleteRowPacks(): Promise<void> {
  deletions += 1;
  const transaction = (await openPacks()).transaction([heads, chunks], 'readwrite');
  transaction.objectStore(heads).clear();
  transaction.objectStore(chunks).clear();
  await settled(transaction);
}

function openPacks(): Promise<IDBDatabase> {
  opened ??= openDatabase('quillet-row-packs', 1, (database) => {
    database.createObjectStore(heads, { keyPath: 'table' });
    database.createObjectStore(chunks);
  });
  return opened;
}

export async function readPack(table: string, databaseVersion: number): Promise<RowPack | null> {
  const transaction = (await openPacks()).transaction([heads, chunks]);
  const head = await answerOf<PackHead | undefined>(transaction.objectStore(heads).get(table));
  if (head?.databaseVersion !== databaseVersion) return null;
  const store = transaction.objectStore(chunks);
  const texts = await Promise.all(head.chunkIds.map((id) => answerOf<string | undefined>(store.get(id))));
  if (texts.includes(undefined)) return null;
  return {
    journal: head.journal,
    number: head.number,
    rows: texts.flatMap((text) => unpackRows(JSON.parse(text ?? ''))),
  };
}

/** Works in small steps while the phone has nothing else to do; the old pack is good until the new one is whole. */
export async function writePack(
  table: string,
  databaseVersion: number,
  { rows, journal, number }: RowPack,
): Promise<void> {
  const database = await openPacks();
  const batch = crypto.randomUUID();
  const startedAfter = deletions;
  const chunkIds: string[] = [];
  for (let from = 0; from < rows.length; from += rowsPerChunk) {
    await idleMoment();
    if (deletions !== startedAfter) return;
    const id = `${table}:${batch}:${from}`;
    const text = JSON.stringify(packRows(rows.slice(from, from + rowsPerChunk)));
    const transaction = database.transaction(chunks, 'readwrite');
    transaction.objectStore(chunks).put(text, id);
    await settled(transaction);
    chunkIds.push(id);
  }
  const transaction = database.transaction([heads, chunks], 'readwrite');
  const store = transaction.objectStore(chunks);
  const known = await answerOf<IDBValidKey[]>(store.getAllKeys(IDBKeyRange.bound(`${table}:`, `${table}:~`)));
  for (const id of known) if (!String(id).startsWith(`${table}:${batch}:`)) store.delete(id);
  transaction
    .objectStore(heads)
    .put({ table, databaseVersion, journal, number, chunkIds } satisfies PackHead);
  await settled(transaction);
}

function idleMoment(): Promise<void> {
  return new Promise((done) => {
    if ('requestIdleCallback' in globalThis) requestIdleCallback(() => done(), { timeout: 2_000 });
    else setTimeout(done, 50);
  });
}

export function packRows(rows: readonly object[]): PackedRows {
  const shapes: string[][] = [];
  const positions = new Map<string, number>();
  return {
    shapes,
    rows: rows.map((row) => {
      const names = Object.keys(row);
      const key = names.join();
      const position = positions.get(key) ?? shapes.push(names) - 1;
      positions.set(key, position);
      return [position, ...Object.values(row)];
    }),
  };
}

export function unpackRows({ shapes, rows }: PackedRows): object[] {
  return rows.map((packed) => {
    const row: Record<string, unknown> = {};
    const names = shapes[packed[0]] ?? [];
    // A plain loop: this runs for every value of a year.
    for (let index = 0; index < names.length; index += 1) row[names[index] ?? ''] = packed[index + 1];
    return row;
  });
}
