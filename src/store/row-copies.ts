import { Dexie, type Table } from 'dexie';
import { byId } from '../domain/collections';
import { compareTexts } from '../domain/format/collation';
import { posDatabase } from './database';
import { answerOf, settled } from './plain-indexed-db';
import {
  type JournalEntry,
  type JournalHead,
  journalEntryId,
  journalHeadId,
  journalTable,
  newJournalHead,
  printOf,
  syncStateTable,
} from './row-journal';
import { readPack, writePack } from './row-packs';

interface Identified {
  id: string;
}

/** A table as it was after a certain entry of the journal, in the order of the keys. */
interface RowCopy {
  /** Fresh from its pack, and not compared with the table yet. */
  isUnpacked?: boolean;
  rows: readonly Identified[];
  journal: string | undefined;
  number: number;
  /** About how many rows the pack beside the database lacks; null without a pack. */
  unpackedRows: number | null;
}

/** The rows whose index holds one of the values. */
export interface TablePart {
  index: string;
  values: readonly string[];
}

const copies = new Map<string, Promise<RowCopy>>();

/** Smaller tables are read as fast without a pack. */
const minPackedRows = 5_000;
/** Commands change with every step of their way, so what waits of them is read anew at every start. */
const neverPacked: ReadonlySet<string> = new Set(['syncMutations']);
/** An older build adds to it and deletes from it without a note in the journal, but no build changes a row of it. */
const tableOfFixedRows = 'localPendingChanges';
const maxUnpackedRows = 2_000;
const maxJournalEntries = 2_000;

/**
 * The rows of a large table, from memory. Every call asks the journal first, in one transaction with the rows that
 * have changed since: the answer is what a plain read would give, only faster. Rows are shared, never change them, and
 * so is the list: as long as nothing changes it is the same one.
 */
export async function readCopiedRows<Row>(
  table: Table<Row, string>,
  part?: TablePart,
): Promise<readonly Row[]> {
  // Inside a transaction its own writes count, which nobody else can see yet.
  if (Dexie.currentTransaction) {
    return part ? table.where(part.index).anyOf(part.values).toArray() : table.toArray();
  }
  await watchTable(table);
  const key = copyKey(table.name, part);
  const current = bringUpToDate(table.name, copies.get(key), part);
  copies.set(key, current);
  const { rows } = await keepZone(current);
  return rows as readonly unknown[] as readonly Row[];
}

/** Whether the whole table has been read since the start of the app. */
export function isTableCopied(name: string): boolean {
  return copies.has(copyKey(name));
}

function copyKey(name: string, part?: TablePart): string {
  return [name, part?.index, ...(part?.values ?? [])].join(' ');
}

/** Reading one row over the whole range makes a live query run again when any row of the table changes. */
function watchTable<Row>(table: Table<Row, string>): PromiseLike<unknown> {
  return table.limit(1).toArray();
}

/** A live query only sees the reads that follow on promises of the database library. */
function keepZone<Result>(promise: Promise<Result>): PromiseLike<Result> {
  return new Dexie.Promise<Result>((resolve, reject) => {
    promise.then(resolve, reject);
  });
}

async function bringUpToDate(
  name: string,
  previous: Promise<RowCopy> | undefined,
  part: TablePart | undefined,
): Promise<RowCopy> {
  const copy = (await previous?.catch(() => undefined)) ?? (await unpack(name));
  const current = await readChanges(name, copy, part);
  if (current !== copy) schedulePack(name, current);
  return current;
}

async function unpack(name: string): Promise<RowCopy | null> {
  const pack = await readPack(name, posDatabase.verno).catch(() => null);
  return pack && { ...pack, rows: pack.rows as Identified[], unpackedRows: 0, isUnpacked: true };
}

async function readChanges(name: string, copy: RowCopy | null, part?: TablePart): Promise<RowCopy> {
  const transaction = posDatabase.backendDB().transaction([journalTable, syncStateTable, name], 'readonly');
  const journal = transaction.objectStore(journalTable);
  const table = transaction.objectStore(name);
  const [head, syncState] = await Promise.all([
    answerOf<JournalHead | undefined>(journal.get(journalHeadId)),
    answerOf<unknown>(transaction.objectStore(syncStateTable).get('sync')),
  ]);
  if (head?.syncStatePrint !== printOf(syncState)) {
    const isNoted = await noteUnknownChanges().then(
      () => true,
      () => false,
    );
    return isNoted ? readChanges(name, null, part) : readUntraceable(name, part);
  }
  const state = { journal: head?.journal, number: head?.number ?? 0 };
  const droppedThrough = head?.droppedThrough ?? 0;
  if (state.number - droppedThrough > maxJournalEntries) trimJournal().catch(() => undefined);
  // After a power cut a pack may even be newer than the database.
  const isTraceable =
    copy !== null &&
    copy.journal === state.journal &&
    copy.number >= droppedThrough &&
    copy.number <= state.number;
  const changed = isTraceable ? await changedSince(journal, name, copy.number) : 'all';
  if (!isTraceable || changed === 'all') {
    return { ...state, rows: await readAnew(table, part), unpackedRows: null };
  }
  if (copy.isUnpacked && name === tableOfFixedRows) {
    for (const id of await unlikeIds(table, copy.rows)) changed.add(id);
  }
  if (changed.size === 0) {
    return copy.number === state.number && !copy.isUnpacked ? copy : { ...copy, ...state, isUnpacked: false };
  }

  const ids = [...changed].sort(compareTexts);
  const fresh = await Promise.all(ids.map((id) => answerOf<Identified | undefined>(table.get(id))));
  const present = fresh.filter((row) => row !== undefined).filter((row) => belongsTo(row, part));
  const unpackedRows = copy.unpackedRows === null ? null : copy.unpackedRows + changed.size;
  return { ...state, rows: replaceRows(copy.rows, ids, byId(present)), unpackedRows };
}

/** On a full disk nothing can be noted, so the next read starts anew as well. */
async function readUntraceable(name: string, part: TablePart | undefined): Promise<RowCopy> {
  const table = posDatabase.backendDB().transaction(name).objectStore(name);
  return { rows: await readAnew(table, part), journal: '', number: 0, unpackedRows: null };
}

async function readAnew(table: IDBObjectStore, part: TablePart | undefined): Promise<Identified[]> {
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

async function changedSince(
  journal: IDBObjectStore,
  name: string,
  number: number,
): Promise<Set<string> | 'all'> {
  const newer = IDBKeyRange.bound(journalEntryId(number), `${journalHeadId}:~`, true);
  const entries = await answerOf<JournalEntry[]>(journal.getAll(newer));
  const changes = entries.flatMap(({ tables }) => (tables[name] ? [tables[name]] : []));
  return changes.includes('all') ? 'all' : new Set(changes.flat());
}

/** An older build has been at work here: nobody knows what it changed, so everything counts as changed. */
async function noteUnknownChanges(): Promise<void> {
  const transaction = posDatabase.backendDB().transaction([journalTable, syncStateTable], 'readwrite');
  const journal = transaction.objectStore(journalTable);
  const head = await answerOf<JournalHead | undefined>(journal.get(journalHeadId));
  const syncStatePrint = printOf(await answerOf(transaction.objectStore(syncStateTable).get('sync')));
  if (head?.syncStatePrint === syncStatePrint) return;
  const number = (head?.number ?? 0) + 1;
  const next: JournalHead = { ...(head ?? newJournalHead()), number, droppedThrough: number, syncStatePrint };
  journal.put(next);
  await settled(transaction);
}

/** Both the ids and the rows are in the order of the keys. */
function replaceRows(
  rows: readonly Identified[],
  ids: readonly string[],
  freshRows: ReadonlyMap<string, Identified>,
): Identified[] {
  const replaced: Identified[] = [];
  let next = 0;
  for (const id of ids) {
    const position = positionOf(id, rows, next);
    for (; next < position; next += 1) replaced.push(rows[next] as Identified);
    if (rows[next]?.id === id) next += 1;
    const fresh = freshRows.get(id);
    if (fresh) replaced.push(fresh);
  }
  for (; next < rows.length; next += 1) replaced.push(rows[next] as Identified);
  return replaced;
}

/** Where the row stands, or would stand: found by halves, as a table may hold hundreds of thousands. */
export function positionOf(id: string, rows: readonly Identified[], from = 0): number {
  let [low, high] = [from, rows.length];
  while (low < high) {
    const middle = (low + high) >>> 1;
    if ((rows[middle] as Identified).id < id) low = middle + 1;
    else high = middle;
  }
  return low;
}

const packing = new Set<string>();

function schedulePack(name: string, copy: RowCopy): void {
  const isWorthIt =
    !neverPacked.has(name) &&
    copy.rows.length >= minPackedRows &&
    (copy.unpackedRows ?? Infinity) > maxUnpackedRows;
  if (!isWorthIt || packing.has(name)) return;
  packing.add(name);
  writePack(name, posDatabase.verno, copy)
    .then(() => markPacked(name, copy))
    // A full disk costs speed, nothing else.
    .catch(() => undefined)
    .finally(() => packing.delete(name));
}

async function markPacked(name: string, packed: RowCopy): Promise<void> {
  const current = await copies.get(name);
  if (current) current.unpackedRows = current === packed ? 0 : Math.max(0, current.number - packed.number);
}

/** Copies that are older than what is left of the journal are read anew. */
async function trimJournal(): Promise<void> {
  const transaction = posDatabase.backendDB().transaction(journalTable, 'readwrite');
  const journal = transaction.objectStore(journalTable);
  const head = await answerOf<JournalHead | undefined>(journal.get(journalHeadId));
  if (!head || head.number - head.droppedThrough <= maxJournalEntries) return;
  const droppedThrough = head.number - maxJournalEntries / 2;
  journal.delete(IDBKeyRange.bound(`${journalHeadId}:`, journalEntryId(droppedThrough)));
  journal.put({ ...head, droppedThrough } satisfies JournalHead);
  await settled(transaction);
}
