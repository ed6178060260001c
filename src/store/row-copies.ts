import { Dexie, type Table } from 'dexie';
import { byId } from '../domain/collections';
import { compareTexts } from '../domain/format/collation';
import { isKept, type KeptSource, letGo, readKept } from './kept-states';
import { answerOf } from './plain-indexed-db';
import type { Identified } from './row-journal';

/** The rows whose index holds one of the values. */
export interface TablePart {
  index: string;
  values: readonly string[];
}

/** A table in the order of the keys. */
interface RowCopy {
  rows: readonly Identified[];
  /** Fresh from its pack, and not compared with the table yet. */
  isUnpacked: boolean;
}

/** Commands change with every step of their way, so what waits of them is read anew at every start. */
const neverPacked: ReadonlySet<string> = new Set(['syncMutations']);
/** An older build adds to it and deletes from it without a note in the journal, but changes no row of it. */
const tableOfFixedRows = 'localPendingChanges';

/** The rows of a large table, or of a part of it, from memory. */
export async function readCopiedRows<Row>(
  table: Table<Row, string>,
  part?: TablePart,
  watch?: () => Promise<unknown>,
): Promise<readonly Row[]> {
  // Inside a transaction its own writes count, which nobody else can see yet.
  if (Dexie.currentTransaction) {
    return part ? table.where(part.index).anyOf(part.values).toArray() : table.toArray();
  }
  const { rows } = await readKept(copyOf(table.name, part), undefined, watch);
  return rows as readonly unknown[] as readonly Row[];
}

let lastPart = '';

/** A part that may be large, such as what was moved of a best seller in ten years: only the last one stays in memory. */
export function readLargePart<Row>(table: Table<Row, string>, part: TablePart): Promise<readonly Row[]> {
  const { name } = copyOf(table.name, part);
  if (name !== lastPart) letGo(lastPart);
  lastPart = name;
  return readCopiedRows(table, part);
}

/** Whether the table, or this part of it, has been read since the start of the app. */
export function isTableCopied(name: string, part?: TablePart): boolean {
  return isKept(copyOf(name, part).name);
}

export function copyOf(name: string, part?: TablePart): KeptSource<RowCopy, void> {
  return {
    name: part ? [name, part.index, ...part.values].join(' ') : name,
    tables: [name],
    readAnew: async (transaction) => ({
      rows: await readRows(transaction.objectStore(name), part),
      isUnpacked: false,
    }),
    takeOver: async (copy, changes, transaction) => {
      const table = transaction.objectStore(name);
      const changed = new Set(changes.get(name)?.keys());
      if (copy.isUnpacked && name === tableOfFixedRows) {
        for (const id of await unlikeIds(table, copy.rows)) changed.add(id);
      }
      if (changed.size === 0) return copy.isUnpacked ? { ...copy, isUnpacked: false } : copy;
      const ids = [...changed].sort(compareTexts);
      const fresh = await Promise.all(ids.map((id) => answerOf<Identified | undefined>(table.get(id))));
      const present = fresh.filter((row) => row !== undefined).filter((row) => belongsTo(row, part));
      return { rows: replaceRows(copy.rows, ids, byId(present)), isUnpacked: false };
    },
    ...(neverPacked.has(name) || part
      ? {}
      : {
          pack: {
            rowsOf: ({ rows }) => rows,
            stateOf: (rows) => ({ rows, isUnpacked: true }),
            minRows: 5_000,
            maxUnpackedChanges: 2_000,
          },
        }),
  };
}

async function readRows(table: IDBObjectStore, part: TablePart | undefined): Promise<Identified[]> {
  if (!part) return answerOf<Identified[]>(table.getAll());
  const index = table.index(part.index);
  const groups = await Promise.all(part.values.map((value) => answerOf<Identified[]>(index.getAll(value))));
  return groups.flat().sort((left, right) => compareTexts(left.id, right.id));
}

function belongsTo(row: Identified, part: TablePart | undefined): boolean {
  return !part || part.values.includes(Reflect.get(row, part.index));
}

/** The rows that only the table has, or only the copy. */
async function unlikeIds(table: IDBObjectStore, rows: readonly Identified[]): Promise<string[]> {
  const stored = new Set(await answerOf<string[]>(table.getAllKeys()));
  const copied = new Set(rows.map(({ id }) => id));
  return [...[...stored].filter((id) => !copied.has(id)), ...[...copied].filter((id) => !stored.has(id))];
}

/** Both the ids and the rows are in the order of the keys. */
export function replaceRows<Row extends Identified>(
  rows: readonly Row[],
  ids: readonly string[],
  freshRows: ReadonlyMap<string, Row>,
): Row[] {
  // Whole stretches at a time: row by row, hundreds of thousands take longer than all the rest.
  const stretches: (readonly Row[])[] = [];
  let next = 0;
  for (const id of ids) {
    const position = positionOf(id, rows, next);
    stretches.push(rows.slice(next, position));
    next = rows[position]?.id === id ? position + 1 : position;
    const fresh = freshRows.get(id);
    if (fresh) stretches.push([fresh]);
  }
  stretches.push(rows.slice(next));
  // A call takes only so many arguments, and `flat` several times as long.
  return stretches.length < 10_000 ? ([] as Row[]).concat(...stretches) : stretches.flat();
}

export function findRow<Row extends Identified>(id: string, rows: readonly Row[]): Row | undefined {
  const row = rows[positionOf(id, rows)];
  return row?.id === id ? row : undefined;
}

export function rowsBeginningWith<Row extends Identified>(text: string, rows: readonly Row[]): Row[] {
  const first = positionOf(text, rows);
  let end = first;
  while (rows[end]?.id.startsWith(text)) end += 1;
  return rows.slice(first, end);
}

/** Where the row stands, or would stand: found by halves, as a table may hold hundreds of thousands. */
function positionOf(id: string, rows: readonly Identified[], from = 0): number {
  let [low, high] = [from, rows.length];
  while (low < high) {
    const middle = (low + high) >>> 1;
    if ((rows[middle] as Identified).id < id) low = middle + 1;
    else high = middle;
  }
  return low;
}
