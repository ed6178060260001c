import type { DBCore, DBCoreMutateRequest, DBCoreTable, Middleware } from 'dexie';
import { generateUuid } from '../domain/records/ids';

/**
 * Notes which rows of the large tables each transaction changes, in that transaction itself. So every window and
 * every later run can tell exactly what its copy of a table lacks, whatever was killed when.
 */

/** A table that stood empty since its entries became commands. */
export const journalTable = 'syncOutbox';
export const journalHeadId = 'journal';

/** The tables that grow with every sale, also while no server can be reached. */
export const journaledTables: ReadonlySet<string> = new Set([
  'customerDebtProjections',
  'customers',
  'localPendingChanges',
  'paymentAllocations',
  'payments',
  'productVariants',
  'products',
  'purchaseLines',
  'purchaseReceipts',
  'purchases',
  'saleLineLotAllocations',
  'saleLines',
  'sales',
  'stockAvailabilityProjections',
  'stockLots',
  'stockMovements',
  'syncMutations',
]);

/**
 * A build from before there was a journal changes rows without a note. But no build gets rows from the server
 * without writing this table, so the journal keeps a print of it.
 */
export const syncStateTable = 'syncState';

/** Every command is queued together with its changes here. */
const enteredTable = 'localPendingChanges';

/** Beyond this many rows it is faster to read the table anew. */
const maxNotedRows = 5_000;

export type ChangedRows = string[] | 'all';

export interface JournalEntry {
  id: string;
  tables: Record<string, ChangedRows>;
}

export interface JournalHead {
  id: typeof journalHeadId;
  /** Tells this journal from one that was begun after it was cleared. */
  journal: string;
  /** The number of the newest entry. */
  number: number;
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

export function journalEntryId(number: number): string {
  return `${journalHeadId}:${String(number).padStart(12, '0')}`;
}

export const rowJournal: Middleware<DBCore> = {
  stack: 'dbcore',
  name: 'rowJournal',
  create: (core) => (core.schema.tables.some(({ name }) => name === journalTable) ? journaled(core) : core),
};

function journaled(core: DBCore): DBCore {
  const journal = core.table(journalTable);
  const openHeads = new WeakMap<object, PromiseLike<OpenHead>>();

  /** The journal is in the scope of every transaction that writes to it, so entries are numbered as they commit. */
  function headOf(trans: DBCoreMutateRequest['trans']): PromiseLike<OpenHead> {
    const opened =
      openHeads.get(trans) ??
      journal.get({ trans, key: journalHeadId }).then((stored?: JournalHead) => ({
        head: stored ?? newJournalHead(),
        entry: null,
      }));
    openHeads.set(trans, opened);
    return opened;
  }

  /** Notes the change in the transaction that has just made it. */
  function note(request: DBCoreMutateRequest, change: (open: OpenHead) => void): PromiseLike<unknown> {
    return headOf(request.trans).then((open) => {
      change(open);
      const values = open.entry ? [open.head, open.entry] : [open.head];
      return journal.mutate({ type: 'put', trans: request.trans, values });
    });
  }

  function noteRows(table: DBCoreTable, request: DBCoreMutateRequest) {
    return note(request, (open) => {
      if (open.entry === null) {
        open.head.number += 1;
        open.entry = { id: journalEntryId(open.head.number), tables: {} };
      }
      const { tables } = open.entry;
      tables[table.name] = joinChanges(tables[table.name], changedRows(table, request));
    });
  }

  /** A print that did not fit before stays unfit, so that the next reader still learns of the older build. */
  function noteSyncState(request: DBCoreMutateRequest, before: unknown) {
    return note(request, ({ head }) => {
      if (head.syncStatePrint !== printOf(before)) return;
      head.syncStatePrint = 'values' in request ? printOf(request.values.at(-1)) : undefined;
    });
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
      return {
        ...table,
        mutate: (request) => {
          if (isUpgrade(request.trans)) return table.mutate(request);
          const before = isSyncState ? table.get({ trans: request.trans, key: 'sync' }) : null;
          return table
            .mutate(request)
            .then((response) =>
              (before
                ? before.then((stored) => noteSyncState(request, stored))
                : noteRows(table, request)
              ).then(() => response),
            );
        },
      };
    },
  };
}

interface OpenHead {
  head: JournalHead;
  entry: JournalEntry | null;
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

function joinChanges(noted: ChangedRows | undefined, added: ChangedRows): ChangedRows {
  if (noted === 'all' || added === 'all') return 'all';
  const rows = [...(noted ?? []), ...added];
  return rows.length > maxNotedRows ? 'all' : rows;
}
