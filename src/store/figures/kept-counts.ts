// Figures that whole tables come to, as a short list. They are counted once, and then only corrected by what has
// changed, also over starts of the app: ten years open like one day.
import { isSameList } from '../../domain/collections';
import type { SyncedTable } from '../../domain/commands/change-records';
import type { LocalPendingChange } from '../../domain/commands/sync-records';
import { recordSchemas, type TableRecords } from '../../domain/records/record-schemas';
import { pauseBehindScreen } from '../../platform/idle';
import type { TableChanges } from '../journal-reading';
import { type KeptSource, readKept, sizeOf } from '../kept-states';
import { applyPendingChanges, pendingChangesOfTable } from '../pending-changes';
import type { CountedTable, Identified } from '../row-journal';
import {
  storedTables,
  type Tables,
  type WholeTables,
  wholeTables,
  withPendingChanges,
} from '../stored-tables';
import {
  type Counted,
  noteOfWaiting,
  unchanged,
  type WaitingNote,
  waitingCount,
  withNote,
  withPackedChanges,
} from './counted-figures';

export interface KeptCount<Figure extends Identified> {
  name: string;
  /** With another one all is counted anew: whoever changes the rule gives it the next number. */
  version: string;
  /** Only of these the journal knows what a changed row was before. */
  tables: readonly CountedTable[];
  /** In the order of the ids. */
  countAll: (tables: WholeTables) => Promise<readonly Figure[]>;
  /** What each changed row was before is in the changes, what it is now in the tables. */
  correct: (figures: readonly Figure[], changes: RowsBefore, tables: Tables) => Promise<readonly Figure[]>;
  /** With more changed rows it is quicker to count all anew. */
  maxChanges: number;
  /** For figures that hold whole rows: these are packed, and read again much faster, as rows of their own. */
  packedAs?: {
    rowsOf: (figures: readonly Figure[]) => readonly Identified[];
    figuresOf: (rows: readonly Identified[]) => readonly Figure[];
  };
}

export interface CountOfGoods<Figure extends Identified> extends KeptCount<Figure> {
  /**
   * What all rows of these variants come to, a figure perhaps in several parts: screens get it for their goods while the
   * first count goes on.
   */
  countOfVariants: (variantIds: readonly string[], tables: Tables) => Promise<readonly Figure[]>;
}

/** By table, the changed rows by their ids, as they were before; null where there was none. */
export type RowsBefore = ReadonlyMap<string, ReadonlyMap<string, Identified | null>>;

export function changedIds(table: SyncedTable, changes: RowsBefore): Iterable<string> {
  return changes.get(table)?.keys() ?? [];
}

/** These rows as they were before the changes, with those that have gone since or belonged elsewhere. */
export function rowsBefore<Name extends SyncedTable>(
  table: Name,
  rows: readonly TableRecords[Name][],
  changes: RowsBefore,
): TableRecords[Name][] {
  const before = (changes.get(table) ?? new Map()) as ReadonlyMap<string, TableRecords[Name] | null>;
  const changed = [...before.values()].filter((row) => row !== null);
  return [...rows.filter(({ id }) => !before.has(id)), ...changed];
}

/** As the user sees them. The changes must have been loaded before, so that none is missed that is confirmed meanwhile. */
export async function readKeptCount<Figure extends Identified>(
  count: KeptCount<Figure>,
  pendingChanges: readonly LocalPendingChange[],
): Promise<readonly Figure[]> {
  const tables: readonly SyncedTable[] = count.tables;
  const waiting = pendingChanges.filter(({ table }) => tables.includes(table));
  let counted = await readKept(sourceOf(count), waiting);
  for (let takenOver = 0; !isSameList(counted.pendingChanges, waiting); ) {
    // Without a journal, or where somebody else reads with another list, every step begins from nothing.
    const isGettingOn = counted.pendingChanges.length > takenOver;
    takenOver = counted.pendingChanges.length;
    await pauseBehindScreen();
    counted = await readKept(sourceOf(count, isGettingOn ? changesPerStep : Infinity), waiting);
  }
  return counted.shown;
}

export function sourceOf<Figure extends Identified>(
  count: KeptCount<Figure>,
  mostAtOnce = changesPerStep,
): KeptSource<Counted<Figure>, readonly LocalPendingChange[]> {
  return {
    name: count.name,
    version: count.version,
    tables: count.tables,
    readAnew: async (_transaction, place) => unchanged(await count.countAll(wholeTables(place))),
    takeOver: async (kept, changes, transaction, pendingChanges) => {
      const last = withPackedChanges(kept, pendingChanges);
      if (!isKnownBefore(changes) || sizeOf(changes) > count.maxChanges) return null;
      if (changes.size === 0 && isSameList(last.pendingChanges, pendingChanges)) return last;
      const tables = storedTables(transaction);
      const stored = changes.size === 0 ? last.stored : await count.correct(last.stored, changes, tables);
      const wanted = { pendingChanges, mostAtOnce };
      return last.pendingChanges.length === 0
        ? showPending(count, unchanged(stored), noChanges, wanted, tables)
        : showPending(count, { ...last, stored }, changes, wanted, tables);
    },
    pack: {
      rowsOf: ({ stored }) => count.packedAs?.rowsOf(stored) ?? stored,
      noteOf: noteOfWaiting,
      stateOf: (rows, note) => {
        const stored =
          count.packedAs?.figuresOf(rows) ?? (rows as readonly Identified[] as readonly Figure[]);
        return withNote(stored, note as WaitingNote<Figure> | undefined);
      },
      countChanges: (from, to, changes) => sizeOf(changes) + Math.abs(waitingCount(to) - waitingCount(from)),
      minRows: 0,
      // What takes long to take over is packed sooner.
      maxUnpackedChanges: count.maxChanges / 30,
      apart: 'countOfVariants' in count ? 'last' : 'at once',
    },
  };
}

const noChanges: RowsBefore = new Map();

export function isKnownBefore(changes: TableChanges): changes is RowsBefore {
  return [...changes.values()].every((rows) => ![...rows.values()].includes(undefined));
}

/** After a day without a connection thousands wait: between some of them the phone can answer a tap. */
const changesPerStep = 500;

/** Corrects what was shown last by the rows that the user now sees otherwise, be they stored or still waiting. */
async function showPending<Figure extends Identified>(
  count: KeptCount<Figure>,
  last: Counted<Figure>,
  changes: RowsBefore,
  { pendingChanges, mostAtOnce }: { pendingChanges: readonly LocalPendingChange[]; mostAtOnce: number },
  tables: Tables,
): Promise<Counted<Figure>> {
  const { stored } = last;
  if (pendingChanges.length === 0) return unchanged(stored);
  const [before, after] = [new Set(last.pendingChanges), new Set(pendingChanges)];
  const come = pendingChanges.filter((change) => !before.has(change)).slice(0, mostAtOnce);
  const gone = last.pendingChanges.filter((change) => !after.has(change));
  const comeOrGone = [...come, ...gone];
  const seenBefore = new Map<string, Map<string, Identified | null>>();
  for (const table of count.tables) {
    const storedBefore = new Map(changes.get(table));
    const ids = pendingChangesOfTable(comeOrGone, table).map(({ recordId }) => recordId);
    const others = ids.filter((id) => !storedBefore.has(id));
    for (const id of others) storedBefore.set(id, null);
    for (const row of await tables.byIds(table, others)) storedBefore.set(row.id, row);
    if (storedBefore.size === 0) continue;
    const rows = [...storedBefore.values()].filter((row) => row !== null);
    const wasWaiting = pendingChangesOfTable(last.pendingChanges, table).filter(({ recordId }) =>
      storedBefore.has(recordId),
    );
    const seen = applyPendingChanges(rows, wasWaiting, (payload) => recordSchemas[table].parse(payload));
    const seenById = new Map(seen.map((row) => [row.id, row]));
    seenBefore.set(table, new Map([...storedBefore.keys()].map((id) => [id, seenById.get(id) ?? null])));
  }
  const known = new Set([...before, ...come]);
  const nowWaiting = pendingChanges.filter((change) => known.has(change));
  const shown =
    seenBefore.size === 0
      ? last.shown
      : await count.correct(last.shown, seenBefore, withPendingChanges(tables, nowWaiting));
  return { stored, shown, pendingChanges: nowWaiting };
}
