import { keepZone } from '../platform/query-zone';
import { posDatabase } from './database';
import { type JournalPlace, noJournal, readWithJournal, type TableChanges } from './journal-reading';
import type { Identified } from './row-journal';
import { deleteOlderPacks, type PackVersion, readPack, writePack } from './row-packs';

/**
 * What is made of large tables, and follows them: kept in memory, and packed beside the database for the next start. It
 * knows the entry of the journal that it is good for, and takes over what has changed since.
 */
export interface KeptSource<State, Asked> {
  /** Of its place in memory, and of its pack. */
  name: string;
  /** One of another version is of no use. */
  version?: string;
  tables: readonly string[];
  /** As the tables are in the transaction, which is this state of theirs. */
  readAnew: (transaction: IDBTransaction, place: JournalPlace) => Promise<State>;
  /** Answers with the same state when it has not changed, and with null when it must be read anew. */
  takeOver: (
    state: State,
    changes: TableChanges,
    transaction: IDBTransaction,
    asked: Asked,
  ) => Promise<State | null>;
  /** Without it, everything is read anew at the next start. */
  pack?: {
    rowsOf: (state: State) => readonly Identified[];
    /** What the rows don't say. */
    noteOf?: (state: State) => unknown;
    stateOf: (rows: readonly Identified[], note: unknown) => State;
    /** How many changes lie between two states, if not just those of the tables. */
    countChanges?: (from: State, to: State, changes: TableChanges) => number;
    /** Fewer rows are read as fast without a pack. */
    minRows: number;
    /** So many changes are taken over at a start before it is worth to pack again. */
    maxUnpackedChanges: number;
    /** There may be many whose names begin alike, of which only some are worth their place on the disk. */
    family?: { beginning: string; keptCount: number };
    /** A thread of its own knows how to read it anew: after all others when screens can do without it. */
    apart?: 'at once' | 'last';
  };
}

export interface VariantsRequest {
  variantIds: readonly string[];
  place: JournalPlace;
}

interface Kept<State> extends JournalPlace {
  version: PackVersion;
  state: State;
  /** About how many changes the pack lacks; null without a pack. */
  unpackedChanges: number | null;
}

const keptByName = new Map<string, Promise<Kept<unknown>>>();
const readableAtOnce = new Set<string>();

/** Whether it has been read since the start of the app: whoever asks for it now does not wait long. */
export function isKept(name: string): boolean {
  return readableAtOnce.has(name);
}

/** Ten years have more of them than a cheap phone has room for. */
const manyRows = 20_000;

/** What was only brought up to date for later, and lies safe in its pack, leaves the memory again where it is large. */
export async function letGoIfLarge(name: string, rowCount: number): Promise<void> {
  const kept = await keptByName.get(name);
  if (rowCount >= manyRows && kept && kept.unpackedChanges !== null && !packing.has(name)) letGo(name);
}

export function letGo(name: string): void {
  keptByName.delete(name);
  readableAtOnce.delete(name);
}

/**
 * Every call asks the journal first, in one transaction with the rows that have changed since: the answer is what plain
 * reads would give, only faster. It is shared, never change it; as long as nothing changes it is the same one.
 * A live query runs again when what is watched changes.
 */
export async function readKept<State, Asked>(
  source: KeptSource<State, Asked>,
  asked: Asked,
  watch: () => Promise<unknown> = () => watchTables(source.tables),
): Promise<State> {
  const last = keptByName.get(source.name) as Promise<Kept<State>> | undefined;
  const current = bringUpToDate(source, last, asked);
  keptByName.set(source.name, current);
  const [{ state }] = await Promise.all([keepZone(current), watch()]);
  readableAtOnce.add(source.name);
  return state;
}

/** Reading one row over the whole range makes a live query run again when any row of the table changes. */
export function watchTables(tables: readonly string[]): Promise<unknown> {
  return Promise.all(tables.map((name) => posDatabase.table(name).limit(1).toArray()));
}

const versionOf = ({ version }: Pick<KeptSource<unknown, unknown>, 'version'>): PackVersion =>
  version === undefined ? posDatabase.verno : `${posDatabase.verno} ${version}`;

async function bringUpToDate<State, Asked>(
  source: KeptSource<State, Asked>,
  last: Promise<Kept<State>> | undefined,
  asked: Asked,
): Promise<Kept<State>> {
  const version = versionOf(source);
  const known = await last?.catch(() => undefined);
  let kept = known?.version === version ? known : await unpack(source, version);
  for (let isFresh = false; ; isFresh = true) {
    const current = await follow(source, kept, asked, isFresh);
    if (current) {
      if (current.state !== known?.state) schedulePack(source, current);
      return current;
    }
    kept = (await packedApart(source, version)) ?? (await readAnew(source, version));
  }
}

function readAnew<State, Asked>(
  source: KeptSource<State, Asked>,
  version: PackVersion,
): Promise<Kept<State>> {
  return readWithJournal(source.tables, null, async (transaction, { place }) => ({
    ...place,
    version,
    state: await source.readAnew(transaction, place),
    unpackedChanges: null,
  }));
}

export interface CountingThread {
  /** Answers whether it lies in its pack now. */
  pack: (name: string, isLast: boolean) => Promise<boolean>;
  /** What the rows of these variants came to in that state of the tables; null where it can't be told. */
  lookUp: (name: string, variants: VariantsRequest) => Promise<unknown>;
}

let apart: (CountingThread & { largeFrom: number }) | undefined;

/** Ten years take a minute to read. Where the app has a thread for that, they hold up none of the user's taps. */
export function countLargeStatesIn(thread: CountingThread, largeFrom = manyRows): void {
  apart = { ...thread, largeFrom };
}

export async function lookUpApart(name: string, variants: VariantsRequest): Promise<unknown> {
  return apart?.lookUp(name, variants) ?? null;
}

async function packedApart<State, Asked>(
  source: KeptSource<State, Asked>,
  version: PackVersion,
): Promise<Kept<State> | null> {
  const turn = source.pack?.apart;
  if (!apart || !turn) return null;
  const { pack, largeFrom } = apart;
  const further = source.tables.map((name) =>
    posDatabase.table(name).offset(largeFrom).limit(1).primaryKeys(),
  );
  const isLarge = (await Promise.all(further)).some((ids) => ids.length > 0);
  return isLarge && (await pack(source.name, turn === 'last')) ? unpack(source, version) : null;
}

/** The work of that thread. */
export async function packAnew<State, Asked>(source: KeptSource<State, Asked>): Promise<void> {
  await posDatabase.open();
  const kept = await readAnew(source, versionOf(source));
  const { changes } = await readWithJournal(source.tables, kept, async (_transaction, since) => since);
  // Whoever has signed out meanwhile leaves no figures behind.
  if (changes) await writeKept(source, kept);
}

/** Null when it must be read anew. */
function follow<State, Asked>(
  source: KeptSource<State, Asked>,
  kept: Kept<State> | null,
  asked: Asked,
  isFresh: boolean,
): Promise<Kept<State> | null> | null {
  return (
    kept &&
    readWithJournal(source.tables, kept, async (transaction, since) => {
      const { place } = since;
      // On a full disk there is no journal: what has just been read is taken as it is.
      const changes = since.changes ?? (isFresh && place.journal === noJournal ? new Map() : null);
      const state = changes && (await source.takeOver(kept.state, changes, transaction, asked));
      if (!changes || !state) return null;
      const changeCount = source.pack?.countChanges?.(kept.state, state, changes) ?? sizeOf(changes);
      const unpackedChanges = kept.unpackedChanges === null ? null : kept.unpackedChanges + changeCount;
      return { ...kept, ...place, state, unpackedChanges };
    })
  );
}

export const sizeOf = (changes: TableChanges) =>
  [...changes.values()].reduce((size, rows) => size + rows.size, 0);

async function unpack<State, Asked>(
  source: KeptSource<State, Asked>,
  version: PackVersion,
): Promise<Kept<State> | null> {
  const pack = source.pack && (await readPack(source.name, version).catch(() => null));
  if (!pack || !source.pack) return null;
  const { rows, note, ...place } = pack;
  const state = source.pack.stateOf(rows as Identified[], note);
  return { ...place, version, state, unpackedChanges: 0 };
}

const packing = new Set<string>();

function schedulePack<State, Asked>(source: KeptSource<State, Asked>, kept: Kept<State>): void {
  const { name, pack } = source;
  if (!pack || packing.has(name) || (kept.unpackedChanges ?? Infinity) <= pack.maxUnpackedChanges) return;
  if (pack.rowsOf(kept.state).length < pack.minRows) return;
  packing.add(name);
  writeKept(source, kept)
    .then(() => markPacked(name, kept))
    // A full disk costs speed, nothing else.
    .catch(() => undefined)
    .finally(() => packing.delete(name));
}

async function writeKept<State, Asked>(
  { name, pack }: KeptSource<State, Asked>,
  { version, state, journal, number, mark }: Kept<State>,
): Promise<void> {
  if (!pack) return;
  const [rows, note] = [pack.rowsOf(state), pack.noteOf?.(state)];
  await writePack(name, version, { rows, note, journal, number, mark });
  if (pack.family) await deleteOlderPacks(pack.family.beginning, pack.family.keptCount);
}

async function markPacked(name: string, packed: Kept<unknown>): Promise<void> {
  const current = await keptByName.get(name);
  if (current) current.unpackedChanges = current === packed ? 0 : Math.max(0, current.number - packed.number);
}
