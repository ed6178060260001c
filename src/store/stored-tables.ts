import type { SyncedTable } from '../domain/commands/change-records';
import type { LocalPendingChange } from '../domain/commands/sync-records';
import type { TableRecords } from '../domain/records/record-schemas';
import { pauseBehindScreen } from '../platform/idle';
import { type JournalPlace, readWithJournal } from './journal-reading';
import { asUserSees, pendingChangesOfTable } from './pending-changes';
import { answerOf } from './plain-indexed-db';
import { distinctNonEmptyStrings } from './record-lists';
import type { Identified } from './row-journal';

/** The tables in one state, which stays the same however long they are read. */
export interface Tables {
  byIds<Name extends SyncedTable>(table: Name, ids: Iterable<unknown>): Promise<TableRecords[Name][]>;
  byIndex<Name extends SyncedTable>(
    table: Name,
    index: keyof TableRecords[Name] & string,
    values: Iterable<unknown>,
  ): Promise<TableRecords[Name][]>;
}

/** A sale can be written while these are read, and still every row is handed out as it was at the beginning. */
export interface WholeTables extends Tables {
  /** The rows whose index holds one of the two values, or one between them; without a last one, any later one. */
  between<Name extends SyncedTable>(
    table: Name,
    index: keyof TableRecords[Name] & string,
    first: string,
    last?: string,
  ): Promise<TableRecords[Name][]>;
  /**
   * Some thousand rows at a time, the next when these are used: ten years do not fit into a cheap phone's memory. All
   * their ids, and no other ones but the first, lie between the two given.
   */
  inParts<Name extends SyncedTable>(
    table: Name,
    use: (rows: readonly TableRecords[Name][], firstId: string, lastId: string) => unknown,
  ): Promise<void>;
}

const rowsPerPart = 2_000;
const afterAllTexts = '\uffff';

export function storedTables(transaction: IDBTransaction): Tables {
  return {
    byIds: async (table, ids) => {
      const store = transaction.objectStore(table);
      const rows = await Promise.all(distinctNonEmptyStrings(ids).map((id) => answerOf(store.get(id))));
      return rows.filter((row) => row !== undefined) as never[];
    },
    byIndex: async (table, index, values) => {
      const source = transaction.objectStore(table).index(index);
      const requests = distinctNonEmptyStrings(values).map((value) => source.getAll(value));
      const last = requests.at(-1);
      // They are answered in their order: thousands of promises would take longer than the reading.
      if (last) await answerOf(last);
      return requests.flatMap(({ result }) => result);
    },
  };
}

/** The tables as they were at the given entry of the journal. */
export function wholeTables(place: JournalPlace): WholeTables {
  const readAsOf = async <Name extends SyncedTable>(
    table: Name,
    read: (stored: Tables, transaction: IDBTransaction) => Promise<TableRecords[Name][]>,
    isWanted: (row: TableRecords[Name]) => boolean,
  ) => {
    await pauseBehindScreen();
    return readWithJournal([table], place, async (transaction, { changes }) =>
      asBefore(await read(storedTables(transaction), transaction), changes?.get(table), isWanted),
    );
  };
  return {
    byIds: (table, ids) => {
      const wanted = new Set(ids);
      return readAsOf(
        table,
        (stored) => stored.byIds(table, wanted),
        ({ id }) => wanted.has(id),
      );
    },
    byIndex: (table, index, values) => {
      const wanted = new Set(values);
      return readAsOf(
        table,
        (stored) => stored.byIndex(table, index, wanted),
        (row) => wanted.has(row[index]),
      );
    },
    between: (table, index, first, last = afterAllTexts) =>
      readAsOf(
        table,
        (_stored, transaction) =>
          answerOf(transaction.objectStore(table).index(index).getAll(IDBKeyRange.bound(first, last))),
        (row) => String(row[index]) >= first && String(row[index]) <= last,
      ),
    inParts: async (table, use) => {
      let after = '';
      let part: TablePart | null = await readPart(table, after, place);
      while (part) {
        const { rows, lastId }: TablePart = part;
        // The database fetches the next ones while these are used.
        [part] = await Promise.all([
          lastId === null ? null : readPart(table, lastId, place),
          use(rows as never[], after, lastId ?? afterAllTexts),
        ]);
        after = lastId ?? afterAllTexts;
        await pauseBehindScreen();
      }
    },
  };
}

interface TablePart {
  rows: Identified[];
  /** Null at the end of the table. */
  lastId: string | null;
}

function readPart(table: string, after: string, place: JournalPlace): Promise<TablePart> {
  return readWithJournal([table], place, async (transaction, { changes }) => {
    const range = IDBKeyRange.lowerBound(after, true);
    const rows = await answerOf<Identified[]>(transaction.objectStore(table).getAll(range, rowsPerPart));
    const lastId = rows.length < rowsPerPart ? null : (rows.at(-1)?.id ?? null);
    const isInPart = ({ id }: Identified) => id > after && (lastId === null || id <= lastId);
    return { rows: asBefore(rows, changes?.get(table), isInPart), lastId };
  });
}

/** What was read, without the changes since; of the changed rows, those that would have been read. */
function asBefore<Row extends Identified>(
  rows: Row[],
  before: ReadonlyMap<string, Identified | null | undefined> | undefined,
  isWanted: (row: Row) => boolean,
): Row[] {
  if (!before) return rows;
  const changed = [...before.values()].filter((row) => row !== null && row !== undefined) as Row[];
  return [...rows.filter(({ id }) => !before.has(id)), ...changed.filter(isWanted)];
}

/**
 * The same tables as the user sees them: with what waits for the server. Of the ids that only this phone knows no stored
 * row can tell, so nothing is looked up for them: after a day without a connection that takes longer than all the rest.
 */
export function withPendingChanges(
  stored: Tables,
  pendingChanges: readonly LocalPendingChange[],
  idsKnownOnlyHere: ReadonlySet<unknown> = new Set(),
): Tables {
  if (pendingChanges.length === 0) return stored;
  return {
    byIds: async (table, ids) => {
      const wanted = new Set<unknown>(distinctNonEmptyStrings(ids));
      // Of a row that was written anew nobody needs what is stored.
      const asked = new Set(wanted);
      for (const { operation, recordId } of pendingChangesOfTable(pendingChanges, table)) {
        if (operation === 'upsert') asked.delete(recordId);
      }
      return asUserSees(table, await stored.byIds(table, asked), pendingChanges, ({ id }) => wanted.has(id));
    },
    byIndex: async (table, index, values) => {
      const wanted = new Set<unknown>(distinctNonEmptyStrings(values));
      const asked = [...wanted].filter((value) => !idsKnownOnlyHere.has(value));
      const confirmed = await stored.byIndex(table, index, asked);
      return asUserSees(table, confirmed, pendingChanges, (row) => wanted.has(row[index]));
    },
  };
}
