import { Dexie } from 'dexie';
import { expect } from 'vitest';
import { randomSource } from '../../../tests/random';
import type { LocalPendingChange } from '../../domain/commands/sync-records';
import { recordSchemas } from '../../domain/records/record-schemas';
import { PosDatabase, posDatabase, posDatabaseName } from '../database';
import { readKept } from '../kept-states';
import { startNewRun } from '../new-run-in-test';
import { overlayPendingChanges } from '../pending-changes';
import { type Identified, journalHeadId, journalTable } from '../row-journal';
import { deleteRowPacks } from '../row-packs';
import { type KeptCount, sourceOf } from './kept-counts';
import { tablesInTest } from './tables-in-test';

type PendingChanges = readonly LocalPendingChange[];

let random = randomSource(7);
export const upTo = (limit: number) => random.upTo(limit);
export const oneOf = <Item>(items: readonly Item[]) => items[upTo(items.length)] as Item;

/**
 * Phones keep figures and only count anew when the version is another one: whoever changes what is counted gives it the
 * next one, and puts the new print beside it.
 */
export async function printOfRule<Figure extends Identified>(
  count: KeptCount<Figure>,
  rowMakers: Readonly<Record<string, () => Identified>>,
): Promise<string> {
  random = randomSource(7);
  const rowsOf = (table: string) => {
    const rows = Array.from({ length: 150 }, () => (rowMakers[table] as () => Identified)());
    return [table, [...new Map(rows.map((row) => [row.id, row])).values()]];
  };
  const figures = await count.countAll(tablesInTest(Object.fromEntries(count.tables.map(rowsOf))));
  const text = new TextEncoder().encode(JSON.stringify(figures));
  const [print = 0] = new Uint32Array(await crypto.subtle.digest('SHA-256', text));
  return `version ${count.version}: ${print.toString(16)}`;
}

/**
 * Changes the tables in every way there is, from two windows and an older build, begins the app anew and trims the
 * journal, and holds the figures kept against a count that begins from nothing.
 */
export async function compareWithPlainCount<Figure extends Identified>(
  count: KeptCount<Figure>,
  rowMakers: Readonly<Record<string, () => Identified>>,
): Promise<void> {
  await deleteRowPacks();
  for (const name of count.tables) await posDatabase.table(name).clear();
  const otherWindow = await new PosDatabase().open();
  let waiting: PendingChanges = [];
  let read = readKept;
  const someRows = (table: string, most: number) =>
    Array.from({ length: 1 + upTo(most) }, () => (rowMakers[table] as () => Identified)());
  const someIds = (table: string, most: number) => someRows(table, most).map(({ id }) => id);
  const inSomeTable = (change: (table: Dexie.Table<Identified, string>) => Promise<unknown>) => () =>
    change(oneOf([posDatabase, posDatabase, otherWindow]).table(oneOf(count.tables)));
  const steps: (() => unknown)[] = [
    inSomeTable((table) => table.bulkPut(someRows(table.name, 5))),
    inSomeTable((table) => table.bulkPut(someRows(table.name, 120))),
    inSomeTable((table) => table.bulkDelete(someIds(table.name, 6))),
    inSomeTable((table) => table.filter(() => upTo(40) === 0).delete()),
    inSomeTable((table) => (upTo(10) === 0 ? table.clear() : Promise.resolve())),
    inSomeTable((table) =>
      table.db
        .transaction('rw', table, async () => {
          await table.bulkPut(someRows(table.name, 20));
          await table.bulkDelete(someIds(table.name, 3));
          await table.bulkPut(someRows(table.name, 3));
          if (upTo(3) === 0) throw new Error('Батарея села.');
        })
        .catch(() => undefined),
    ),
    () => {
      const come = Array.from({ length: 1 + upTo(4) }, () => {
        const table = oneOf(count.tables);
        return pendingChange(table, someRows(table, 0));
      });
      waiting = [...waiting, ...come];
    },
    () => {
      waiting = waiting.filter(() => upTo(3) > 0);
    },
    async () => {
      // What waited first has come back from the server, and still waits or not.
      const [sent, ...others] = waiting;
      if (sent?.operation === 'upsert') await posDatabase.table(sent.table).put(sent.payload);
      if (upTo(2) === 0) waiting = others;
    },
    async () => {
      read = (await startNewRun()).readKept;
    },
    () => (upTo(4) === 0 ? trimWholeJournal() : undefined),
    async () => {
      const olderBuild = await new Dexie(posDatabaseName).open();
      const table = oneOf(count.tables);
      await olderBuild.table(table).bulkPut(someRows(table, 3));
      await olderBuild.table('syncState').put({ id: 'sync', lastSyncAt: Math.random() });
      olderBuild.close();
      await posDatabase.syncState.update('sync', { status: 'syncing' });
    },
  ];
  for (let step = 0; step < 250; step += 1) {
    const index = upTo(steps.length);
    await steps[index]?.();
    if (upTo(4) === 0) continue;
    const { shown } = await read(sourceOf(count), waiting);
    expect(shown, `step ${step}, action ${index}`).toEqual(await countPlainly(count, waiting));
  }
  otherWindow.close();
}

function pendingChange(table: string, [payload]: readonly Identified[]): LocalPendingChange {
  const isUpsert = upTo(3) > 0;
  return {
    id: crypto.randomUUID(),
    mutationId: 'sale',
    changeIndex: 0,
    createdAt: 1,
    table,
    recordId: payload?.id,
    operation: isUpsert ? 'upsert' : 'delete',
    payload: isUpsert ? payload : null,
  } as LocalPendingChange;
}

async function countPlainly<Figure extends Identified>(
  count: KeptCount<Figure>,
  pendingChanges: PendingChanges,
): Promise<readonly Figure[]> {
  const rowsOf: Record<string, readonly Identified[]> = {};
  for (const table of count.tables) {
    const confirmedRecords = await posDatabase.table<Identified, string>(table).toArray();
    const parseRecord = (payload: unknown) => recordSchemas[table].parse(payload) as Identified;
    rowsOf[table] = overlayPendingChanges({ confirmedRecords, pendingChanges, table, parseRecord });
  }
  return count.countAll(tablesInTest(rowsOf));
}

async function trimWholeJournal(): Promise<void> {
  const journal = posDatabase.table(journalTable);
  const head = await journal.get(journalHeadId);
  if (!head) return;
  await journal.where('id').above(`${journalHeadId}:`).delete();
  await journal.put({ ...head, droppedThrough: head.number });
}
