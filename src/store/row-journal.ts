import type { DBCore, DBCoreMutateRequest, DBCoreTable, DBCoreTransaction, Middleware } from 'dexie';
import type { SyncedTable } from '../domain/commands/change-records';
import { generateUuid } from '../domain/records/ids';

/**
 * Notes which rows of the large tables each transaction changes, in that transaction itself. So every window and
 * every later run can tell exactly what its copy of a table lacks, whatever was killed when.
 */

/** A table that stood empty since its entries became commands. */
export const journalTable = 'syncOutbox';
export const journalHeadId = 'journal';

/**
 * The tables that figures of whole years follow from. Of each changed row the journal also keeps what it was before, so
 * that a figure can be corrected without counting everything again.
 */
const countedTables = [
  'paymentAllocations',
  'payments',
  'productVariants',
  'products',
  'saleLines',
  'sales',
  'stockLots',
  'stockMovements',
] as const satisfies readonly SyncedTable[];
export type CountedTable = (typeof countedTables)[number];
const isCountedTable = (name: string) => (countedTables as readonly string[]).includes(name);

/** The tables that grow with every sale, also while no server can be reached. */
export const journaledTables: ReadonlySet<string> = new Set([
  ...countedTables,
  'customerDebtProjections',
  'customers',
  'localPendingChanges',
  'purchaseLines',
  'purchaseReceipts',
  'purchases',
  'saleLineLotAllocations',
  'stockAvailabilityProjections',
  'syncMutations',
]);

/**
 * A build from before there was a journal changes rows without a note. But no build gets rows from the server
 * without writing this table, so the journal keeps a print of it.
 */
export const syncStateTable = 'syncState';

/** Every command is queued together with its changes here. */
const enteredTable = 'localPendingChanges';

/** The database library's word for a range with two ends. */
const rangeBetween = 2;

/** Beyond this many rows it is faster to read the table anew. */
const maxNotedRows = 5_000;

export type ChangedRows = readonly string[] | 'all';

export interface Identified {
  id: string;
}

/** Each change of a transaction adds one under its number. */
export interface JournalEntry {
  id: string;
  tables: Record<string, ChangedRows>;
  /** Of each change noted in a counted table, in the same order, the row before it; null where there was none. */
  before?: Record<string, readonly (Identified | null)[]>;
  /** That of the head. */
  mark?: string | undefined;
}

export interface JournalHead {
  id: typeof journalHeadId;
  /** Tells this journal from one that was begun after it was cleared. */
  journal: string;
  /** The number of the newest entry. */
  number: number;
  /** Of the same entry: the numbers that a power cut has taken are given once more. */
  mark?: string | undefined;
  /** The entries up to this one are gone. */
  droppedThrough: number;
  syncStatePrint?: string | undefined;
}

export function newJournalHead(): JournalHead {
  return { id: journalHeadId, journal: generateUuid(), number: 0, droppedThrough: 0 };
}

export function printOf(syncState: unknown): string | undefined {
  return syncState === undefined ? undefined : JSON.stringify(syncState);
}

const entryId = (number: number) => `${journalHeadId}:${String(number).padStart(12, '0')}`;
const entryPartId = (number: number, part: number) => `${entryId(number)}:${String(part).padStart(6, '0')}`;
export const firstPartId = (number: number) => entryPartId(number, 1);

export const entriesUpTo = (number: number) => IDBKeyRange.bound(`${journalHeadId}:`, `${entryId(number)}:~`);
export const entriesAfter = (number: number) =>
  IDBKeyRange.bound(`${entryId(number)}:~`, `${journalHeadId}:~`);

export const rowJournal: Middleware<DBCore> = {
  stack: 'dbcore',
  name: 'rowJournal',
  create: (core) => (core.schema.tables.some(({ name }) => name === journalTable) ? journaled(core) : core),
};

/** What a transaction has noted so far. */
interface Notes {
  head: PromiseLike<JournalHead>;
  entryCount: number;
  /** By table; a table beyond the limit counts as changed as a whole. */
  rowCounts: Map<string, number>;
}

type ReplacedRows = readonly (Identified | null)[];

function journaled(core: DBCore): DBCore {
  const journal = core.table(journalTable);
  const notesByTransaction = new WeakMap<object, Notes>();

  /** The journal is in the scope of every transaction that writes to it, so entries are numbered as they commit. */
  function notesOf(trans: DBCoreTransaction): Notes {
    const head = () =>
      journal
        .get({ trans, key: journalHeadId })
        .then((stored?: JournalHead) => ({ ...(stored ?? newJournalHead()) }));
    const notes = notesByTransaction.get(trans) ?? { head: head(), entryCount: 0, rowCounts: new Map() };
    notesByTransaction.set(trans, notes);
    return notes;
  }

  /** Nobody waits for a note: it lies in the transaction of its change, and neither is kept without the other. */
  function write(trans: DBCoreTransaction, values: readonly (JournalHead | JournalEntry)[]): void {
    journal.mutate({ type: 'put', trans, values }).then(({ numFailures }) => {
      if (numFailures > 0) abort(trans);
    });
  }

  /** Null when nothing is left to note. */
  function prepareRowNote(table: DBCoreTable, request: DBCoreMutateRequest): PromiseLike<() => void> | null {
    const { name } = table;
    const { trans } = request;
    const notes = notesOf(trans);
    const noted = notes.rowCounts.get(name) ?? 0;
    if (noted > maxNotedRows) return null;
    const changed = changedRows(table, request);
    const count = changed === 'all' ? Infinity : noted + changed.length;
    notes.rowCounts.set(name, count);
    const rows = count > maxNotedRows ? 'all' : changed;
    const isCounted = rows !== 'all' && isCountedTable(name);
    const replaced: PromiseLike<ReplacedRows | null> = isCounted
      ? table.getMany({ trans, keys: [...rows] }).then((found) => found.map((row) => row ?? null))
      : notes.head.then(() => null);
    return notes.head.then((head) =>
      replaced.then((before) => () => {
        const isFirst = notes.entryCount === 0;
        if (isFirst) Object.assign(head, { number: head.number + 1, mark: generateUuid() });
        notes.entryCount += 1;
        const { number, mark } = head;
        const entry = { id: entryPartId(number, notes.entryCount), tables: { [name]: rows }, mark };
        const isCleared = request.type === 'deleteRange';
        if (isCleared) forgetEarlierEntries(trans, head);
        write(trans, [
          ...(isFirst || isCleared ? [head] : []),
          before ? { ...entry, before: { [name]: before } } : entry,
        ]);
      }),
    );
  }

  /** The rows that leave the device also leave the journal, which holds some of them as they were. */
  function forgetEarlierEntries(trans: DBCoreTransaction, head: JournalHead): void {
    head.droppedThrough = head.number - 1;
    const { lower, upper } = entriesUpTo(head.droppedThrough);
    journal.mutate({ type: 'deleteRange', trans, range: { type: rangeBetween, lower, upper } });
  }

  /** A print that did not fit before stays unfit, so that the next reader still learns of the older build. */
  function prepareSyncStateNote(table: DBCoreTable, request: DBCoreMutateRequest): PromiseLike<() => void> {
    const { trans } = request;
    const replaced = table.get({ trans, key: 'sync' });
    return notesOf(trans).head.then((head) =>
      replaced.then((before) => () => {
        if (head.syncStatePrint !== printOf(before)) return;
        head.syncStatePrint = 'values' in request ? printOf(request.values.at(-1)) : undefined;
        write(trans, [head]);
      }),
    );
  }

  return {
    ...core,
    transaction: (tables, mode, options) => {
      const isNoted =
        mode === 'readwrite' && tables.some((name) => journaledTables.has(name) || name === syncStateTable);
      const scope = isNoted ? [...new Set([...tables, journalTable])] : tables;
      // The browser calls a write done before it is on the disk. What somebody has entered must outlast a dead battery.
      const isEntered = mode === 'readwrite' && tables.includes(enteredTable);
      return core.transaction(scope, mode, isEntered ? { ...options, durability: 'strict' } : options);
    },
    table: (name) => {
      const table = core.table(name);
      const isSyncState = name === syncStateTable;
      if (!isSyncState && !journaledTables.has(name)) return table;
      const prepareNote = isSyncState ? prepareSyncStateNote : prepareRowNote;
      return {
        ...table,
        mutate: (request) => {
          // The browser answers in the order of the questions: when the change is made, its note is ready.
          const prepared = isUpgrade(request.trans) ? null : prepareNote(table, request);
          const written = table.mutate(request);
          if (prepared === null) return written;
          return written.then((response) =>
            prepared.then((note) => {
              note();
              return response;
            }),
          );
        },
      };
    },
  };
}

function abort(trans: DBCoreTransaction): void {
  try {
    trans.abort();
  } catch {
    // It has ended already.
  }
}

/** An upgrade changes the database's version, which every copy is bound to. */
function isUpgrade(trans: object): boolean {
  return 'mode' in trans && trans.mode === 'versionchange';
}

function changedRows({ schema }: DBCoreTable, request: DBCoreMutateRequest): ChangedRows {
  if (request.type === 'deleteRange') return 'all';
  if (request.type === 'delete') return request.keys;
  const idOf = schema.primaryKey.extractKey;
  return idOf ? request.values.map((row) => idOf(row)) : 'all';
}
