import type { Table } from 'dexie';
import { groupBy } from '../domain/collections';
import { type ChangeRecord, type SyncedTable, syncedTableSchema } from '../domain/commands/change-records';
import { type Expense, expenseSchema } from '../domain/records/expenses';
import { recordSchemas } from '../domain/records/record-schemas';
import { posDatabase } from './database';
import { isKeptAsVoid, isNotVoided, voidedRecord } from './record-lists';

// Nothing here opens a transaction. The caller holds one over all business tables, so that a page or a
// snapshot of the server is seen either whole or not at all.

/** A built file is named after all that it loads, so also after the forms of the records. */
export const currentBuild = import.meta.url;

/** Everything that the server sends about the business. */
export const businessDataTables: readonly Table[] = syncedTableSchema.options.map((name) =>
  posDatabase.table(name),
);

/** The tables whose changes can be written in bulk; the other two follow rules of their own. */
type BulkTable = Exclude<SyncedTable, 'expenses' | 'appSettings'>;
const { expenses: _expenses, appSettings: _appSettings, ...bulkSchemas } = recordSchemas;
export const syncedTableSchemas: Pick<typeof recordSchemas, BulkTable> = bulkSchemas;

export async function applyChangeRecords(changes: readonly ChangeRecord[]): Promise<void> {
  for (const change of changes) {
    await applyChangeRecord(change);
  }
}

/**
 * Gives the same rows as one by one, with one write for each run of like changes. The tables know nothing of each other
 * here, so that none waits for another; the changes of one keep their order.
 */
export async function applyChangeRecordsInBatches(changes: readonly ChangeRecord[]): Promise<void> {
  const tables = groupBy(changes, ({ table }) => table).values();
  await Promise.all([...tables].map(applyChangesOfTable));
}

async function applyChangesOfTable(changes: readonly ChangeRecord[]): Promise<void> {
  let start = 0;
  while (start < changes.length) {
    const end = endOfRun(changes, start);
    await applyRun(changes.slice(start, end));
    start = end;
  }
}

export async function upsertChangeRecord(change: ChangeRecord): Promise<void> {
  if (change.table === 'expenses') {
    await upsertExpense(expenseSchema.parse(change.payload));
    return;
  }
  await posDatabase.table(change.table).put(recordSchemas[change.table].parse(change.payload));
}

export async function deleteChangeRecord(change: ChangeRecord): Promise<void> {
  if (isKeptAsVoid(change.table)) {
    await voidRecord(change.table, change.recordId, change.changedAt);
  } else if (change.table !== 'appSettings' || change.recordId === 'app') {
    await posDatabase.table(change.table).delete(change.recordId);
  }
}

/** Whether this build can read the row. One that it can't stays as the phone knows it. */
export function isReadableChange({ table, operation, payload }: ChangeRecord): boolean {
  return operation === 'delete' || recordSchemas[table].safeParse(payload).success;
}

function applyChangeRecord(change: ChangeRecord): Promise<void> {
  return change.operation === 'delete' ? deleteChangeRecord(change) : upsertChangeRecord(change);
}

function endOfRun(changes: readonly ChangeRecord[], start: number): number {
  const first = changes[start];
  let end = start + 1;
  while (changes[end]?.operation === first?.operation) end += 1;
  return end;
}

async function applyRun(run: readonly ChangeRecord[]): Promise<void> {
  const [first] = run;
  if (!first) return;
  const { table, operation } = first;
  if (!isBulkTable(table) || (operation === 'delete' && isKeptAsVoid(table))) {
    await applyChangeRecords(run);
  } else if (operation === 'delete') {
    await posDatabase.table(table).bulkDelete(run.map(({ recordId }) => recordId));
  } else {
    const schema = syncedTableSchemas[table];
    await posDatabase.table(table).bulkPut(run.map(({ payload }) => schema.parse(payload)));
  }
}

function isBulkTable(table: SyncedTable): table is BulkTable {
  return table in syncedTableSchemas;
}

/** A row of the server that knows nothing of a void never revives an expense that is void here. */
async function upsertExpense(expense: Expense): Promise<void> {
  const stored = await posDatabase.expenses.get(expense.id);
  const isVoidOnlyHere = stored && !isNotVoided(stored) && isNotVoided(expense);
  await posDatabase.expenses.put(
    isVoidOnlyHere ? expenseSchema.parse({ ...expense, voidedAt: stored.voidedAt }) : expense,
  );
}

async function voidRecord(
  table: 'expenses' | 'purchaseShortages',
  recordId: string,
  voidedAt: number,
): Promise<void> {
  const stored = await posDatabase.table(table).get(recordId);
  if (stored) await posDatabase.table(table).put(voidedRecord(stored, voidedAt));
}
