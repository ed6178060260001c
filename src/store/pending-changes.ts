import { groupBy } from '../domain/collections';
import type { SyncedTable } from '../domain/commands/change-records';
import type { LocalPendingChange } from '../domain/commands/sync-records';
import { compareTexts } from '../domain/format/collation';
import { oncePerList } from '../domain/once-per-list';
import { recordSchemas, type TableRecords } from '../domain/records/record-schemas';
import { pauseBehindScreen } from '../platform/idle';
import { isKeptAsVoid, uniqueById, voidedRecord } from './record-lists';

/** The record schema's check of a pending payload; it throws when the payload does not fit. */
export type ParseRecord<Row> = (payload: unknown) => Row;

/** The order in which the commands were made, which is the order in which the server gets them. */
export function comparePendingChanges(left: LocalPendingChange, right: LocalPendingChange): number {
  return (
    left.createdAt - right.createdAt ||
    left.changeIndex - right.changeIndex ||
    compareTexts(left.id, right.id)
  );
}

/** Thousands may wait, and a screen asks table by table: they are gone through once. */
export function pendingChangesOfTable(
  pendingChanges: readonly LocalPendingChange[],
  table: SyncedTable,
): readonly LocalPendingChange[] {
  return byTable(pendingChanges).get(table) ?? [];
}

export function pendingIdsOf(
  table: SyncedTable,
  pendingChanges: readonly LocalPendingChange[],
): ReadonlySet<string> {
  return new Set(pendingChangesOfTable(pendingChanges, table).map(({ recordId }) => recordId));
}

const byTable = oncePerList((changes: readonly LocalPendingChange[]) =>
  groupBy(changes, ({ table }) => table),
);

const rowsPerStep = 100;
const checkedRows = new WeakMap<object, unknown>();

/** Every screen reads the waiting changes again, as the same objects: each is checked once. */
export function rowOf<Row>({ payload }: LocalPendingChange, parseRecord: ParseRecord<Row>): Row {
  if (typeof payload !== 'object' || payload === null) return parseRecord(payload);
  const known = checkedRows.get(payload) as Row | undefined;
  if (known !== undefined) return known;
  const row = parseRecord(payload);
  checkedRows.set(payload, row);
  return row;
}

const parserOf =
  <Name extends SyncedTable>(table: Name): ParseRecord<TableRecords[Name]> =>
  (payload) =>
    recordSchemas[table].parse(payload) as TableRecords[Name];

/** Beforehand, so that the first screen that shows thousands of them need not. */
export async function checkAhead(pendingChanges: readonly LocalPendingChange[]): Promise<void> {
  for (const [index, change] of pendingChanges.entries()) {
    if (index % rowsPerStep === 0) await pauseBehindScreen();
    if (change.operation === 'upsert') rowOf(change, parserOf(change.table));
  }
}

/** An upsert replaces the whole row, in its place when it is there, else at the end. */
export function applyPendingChanges<Row extends { id: string }>(
  confirmedRecords: readonly Row[],
  pendingChanges: readonly LocalPendingChange[],
  parseRecord: ParseRecord<Row>,
): readonly Row[] {
  // Mostly nothing waits, and a table may hold more than a hundred thousand rows.
  if (pendingChanges.length === 0) return confirmedRecords;
  const changesOf = groupBy(pendingChanges, ({ recordId }) => recordId);
  const records: Row[] = [];
  const add = (record: Row | undefined) => record && records.push(record);
  for (const record of confirmedRecords) {
    const changes = changesOf.get(record.id);
    if (changes) add(changedRecord(record, changes, parseRecord));
    else records.push(record);
    changesOf.delete(record.id);
  }
  for (const changes of changesOf.values()) add(changedRecord(undefined, changes, parseRecord));
  return records;
}

function changedRecord<Row extends { id: string }>(
  stored: Row | undefined,
  changes: readonly LocalPendingChange[],
  parseRecord: ParseRecord<Row>,
): Row | undefined {
  let record = stored;
  for (const change of changes) {
    if (change.operation === 'upsert') record = rowOf(change, parseRecord);
    else record = record && isKeptAsVoid(change.table) ? voidedRecord(record, change.createdAt) : undefined;
  }
  return record;
}

export function overlayPendingChanges<Row extends { id: string }>(input: {
  confirmedRecords: readonly Row[];
  pendingChanges: readonly LocalPendingChange[];
  table: SyncedTable;
  parseRecord: ParseRecord<Row>;
}): readonly Row[] {
  const changes = pendingChangesOfTable(input.pendingChanges, input.table);
  return applyPendingChanges(input.confirmedRecords, changes, input.parseRecord);
}

/**
 * The records wanted of a table: the confirmed ones with the changes that wait laid over, and the new ones. A record that
 * one change creates keeps all its changes, so that a later delete still removes it. After a day without a connection most
 * of them concern nobody here: only what is shown gets checked.
 */
export function asUserSees<Name extends SyncedTable>(
  table: Name,
  confirmedRecords: readonly TableRecords[Name][],
  pendingChanges: readonly LocalPendingChange[],
  isWanted: (record: TableRecords[Name]) => boolean,
): TableRecords[Name][] {
  const confirmed = uniqueById<TableRecords[Name]>(confirmedRecords);
  const changes = pendingChangesOfTable(pendingChanges, table);
  const relevantIds = new Set(changes.length === 0 ? [] : confirmed.map(({ id }) => id));
  for (const { operation, recordId, payload } of changes) {
    const isCreated = operation === 'upsert' && !relevantIds.has(recordId);
    if (isCreated && isWanted(payload as TableRecords[Name])) relevantIds.add(recordId);
  }
  const relevant = changes.filter(({ recordId }) => relevantIds.has(recordId));
  return applyPendingChanges(confirmed, relevant, parserOf(table)).filter(isWanted);
}
