// What has changed in the tables since a state that somebody knows, as the journal tells it.
import { posDatabase } from './database';
import { answerOf, settled } from './plain-indexed-db';
import {
  entriesAfter,
  entriesUpTo,
  firstPartId,
  type Identified,
  type JournalEntry,
  type JournalHead,
  journalHeadId,
  journalTable,
  newJournalHead,
  printOf,
  syncStateTable,
} from './row-journal';

/** The state of the tables after a certain entry. */
export interface JournalPlace {
  journal: string | undefined;
  number: number;
  mark?: string | undefined;
}

/** By table, the changed rows by their ids, as they were before; undefined where nobody noted that. */
export type TableChanges = ReadonlyMap<string, ReadonlyMap<string, Identified | null | undefined>>;

export interface Since {
  place: JournalPlace;
  /** Null when nobody knows what has changed. */
  changes: TableChanges | null;
}

const maxJournalEntries = 2_000;

/** In place of its name when nothing can be noted. */
export const noJournal = '';

/** Looks into the tables, and tells in the same transaction what has changed in them since the given state. */
export async function readWithJournal<Result>(
  tables: readonly string[],
  known: JournalPlace | null,
  read: (transaction: IDBTransaction, since: Since) => Promise<Result>,
): Promise<Result> {
  // Not by `open`: that would take the database back from a newer build, for which this window has closed it for good.
  if (!posDatabase.isOpen()) await posDatabase.transaction('r', posDatabase.syncState, () => undefined);
  const transaction = posDatabase.backendDB().transaction([journalTable, syncStateTable, ...tables]);
  const journal = transaction.objectStore(journalTable);
  const [head, syncState] = await Promise.all([
    answerOf<JournalHead | undefined>(journal.get(journalHeadId)),
    answerOf<unknown>(transaction.objectStore(syncStateTable).get('sync')),
  ]);
  if (head?.syncStatePrint !== printOf(syncState)) {
    const isNoted = await noteUnknownChanges().then(
      () => true,
      () => false,
    );
    if (isNoted) return readWithJournal(tables, null, read);
    // On a full disk nothing can be noted, so the next read starts anew as well.
    return read(posDatabase.backendDB().transaction(tables), {
      place: { journal: noJournal, number: 0 },
      changes: null,
    });
  }
  const place = { journal: head?.journal, number: head?.number ?? 0, mark: head?.mark };
  const droppedThrough = head?.droppedThrough ?? 0;
  if (place.number - droppedThrough > maxJournalEntries) trimJournal().catch(() => undefined);
  const isWithin =
    known !== null &&
    known.journal === place.journal &&
    known.number >= droppedThrough &&
    known.number <= place.number;
  if (!isWithin) return read(transaction, { place, changes: null });
  // Mostly nothing has changed, and the head says so already.
  const [mark, changes] =
    known.number === place.number
      ? [place.mark, new Map()]
      : await Promise.all([markOf(known.number, journal), changesSince(journal, known.number, tables)]);
  // After a power cut a pack may even be newer than the database, and what is written then has the same numbers.
  const isTraceable = known.number === droppedThrough || known.mark === mark;
  return read(transaction, { place, changes: isTraceable ? changes : null });
}

async function markOf(number: number, journal: IDBObjectStore): Promise<string | undefined> {
  return (await answerOf<JournalEntry | undefined>(journal.get(firstPartId(number))))?.mark;
}

async function changesSince(
  journal: IDBObjectStore,
  number: number,
  tables: readonly string[],
): Promise<TableChanges | null> {
  const entries = await answerOf<JournalEntry[]>(journal.getAll(entriesAfter(number)));
  const changes = new Map<string, Map<string, Identified | null | undefined>>();
  for (const { tables: changed, before } of entries) {
    for (const name of tables) {
      const ids = changed[name];
      if (ids === undefined) continue;
      if (ids === 'all') return null;
      const rows = changes.get(name) ?? new Map<string, Identified | null | undefined>();
      changes.set(name, rows);
      // What it was before the first change is what it was at the known state.
      for (const [index, id] of ids.entries()) if (!rows.has(id)) rows.set(id, before?.[name]?.[index]);
    }
  }
  return changes;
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

/** What is older than the rest of the journal is read anew. */
async function trimJournal(): Promise<void> {
  const transaction = posDatabase.backendDB().transaction(journalTable, 'readwrite');
  const journal = transaction.objectStore(journalTable);
  const head = await answerOf<JournalHead | undefined>(journal.get(journalHeadId));
  if (!head || head.number - head.droppedThrough <= maxJournalEntries) return;
  const droppedThrough = head.number - maxJournalEntries / 2;
  journal.delete(entriesUpTo(droppedThrough));
  journal.put({ ...head, droppedThrough } satisfies JournalHead);
  await settled(transaction);
}
