import { Dexie } from 'dexie';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { randomSource } from '../../tests/random';
import { sampleMovement } from '../domain/commands/sample-records';
import type { LocalPendingChange } from '../domain/commands/sync-records';
import type { StockMovement } from '../domain/records/stock';
import { waitMs } from '../platform/idle';
import { PosDatabase, posDatabase, posDatabaseName } from './database';
import { startNewRun } from './new-run-in-test';
import { copyOf, readCopiedRows, replaceRows } from './row-copies';
import { deleteOlderPacks, deleteRowPacks, packRows, readPack, unpackRows, writePack } from './row-packs';

const { stockMovements, sales } = posDatabase;
let otherWindow: PosDatabase;

beforeEach(async () => {
  await stockMovements.clear();
  otherWindow = new PosDatabase();
  await otherWindow.open();
});

afterEach(() => {
  vi.restoreAllMocks();
  otherWindow.close();
});

const movement = (number: number, quantityDelta: number): StockMovement =>
  sampleMovement({ id: `${String(number).padStart(8, '0')}-0000-4000-8000-000000000000`, quantityDelta });

test('the copy gives what a plain read gives, whoever has changed the table and however it ended', async () => {
  const { upTo } = randomSource(3);
  const some = (count: number) =>
    Array.from({ length: 1 + upTo(count) }, () => movement(upTo(400), 1 + upTo(50)));
  const steps: ((table: typeof stockMovements) => Promise<unknown>)[] = [
    (table) => table.bulkPut(some(5)),
    (table) => table.bulkPut(some(5)),
    (table) => table.bulkPut(some(120)),
    (table) => table.bulkDelete(some(4).map(({ id }) => id)),
    (table) => table.toCollection().limit(3).modify({ note: 'изменено' }),
    (table) => table.filter((row) => row.quantityDelta > 48).delete(),
    (table) => (upTo(12) === 0 ? table.clear() : Promise.resolve()),
    (table) =>
      table.db
        .transaction('rw', table, async () => {
          await table.bulkPut(some(20));
          throw new Error('Батарея села.');
        })
        .catch(() => undefined),
    (table) =>
      table.db.transaction('rw', table, async () => {
        await table.bulkPut(some(3));
        await table.bulkDelete(some(3).map(({ id }) => id));
      }),
  ];
  for (let step = 0; step < 300; step += 1) {
    const index = upTo(steps.length);
    await steps[index]?.(upTo(3) === 0 ? otherWindow.stockMovements : stockMovements);
    expect(await readCopiedRows(stockMovements), `step ${step}, action ${index}`).toEqual(
      await stockMovements.toArray(),
    );
  }
});

test('after weeks without a connection any number of rows is replaced', () => {
  const rows = Array.from({ length: 150_000 }, (_none, number) => ({ id: String(1_000_000 + number) }));
  const ids = rows.map(({ id }) => id);
  const fresh = new Map(ids.slice(1).map((id) => [id, { id, isFresh: true }]));
  expect(replaceRows(rows, ids, fresh)).toEqual([...fresh.values()]);
});

test('reads that run while the table is written see one state or the other', async () => {
  const rows = Array.from({ length: 200 }, (_none, number) => movement(number, 1));
  await stockMovements.bulkPut(rows);
  const reads = [readCopiedRows(stockMovements), readCopiedRows(stockMovements)];
  const write = stockMovements.bulkPut(rows.map((row) => ({ ...row, quantityDelta: 2 })));
  reads.push(readCopiedRows(stockMovements));
  await write;
  for (const read of await Promise.all(reads)) {
    expect(new Set(read.map(({ quantityDelta }) => quantityDelta)).size).toBe(1);
  }
  expect((await readCopiedRows(stockMovements)).every(({ quantityDelta }) => quantityDelta === 2)).toBe(true);
});

test('a read opens the database that the phone has closed, but not one that has given way to a newer build', async () => {
  await stockMovements.add(movement(1, 5));
  await readCopiedRows(stockMovements);
  posDatabase.backendDB().close();
  expect(await readCopiedRows(stockMovements)).toHaveLength(1);

  posDatabase.close();
  await expect(readCopiedRows(stockMovements)).rejects.toThrow();
  await waitMs(100);
  expect(posDatabase.isOpen()).toBe(false);
  await posDatabase.open();
});

test('a transaction sees its own writes', async () => {
  await posDatabase.transaction('rw', stockMovements, sales, async () => {
    await stockMovements.add(movement(1, 5));
    expect(await readCopiedRows(stockMovements)).toHaveLength(1);
  });
});

test('a later run starts from the pack, and still gives what a plain read gives', async () => {
  const many = Array.from({ length: 5_200 }, (_none, number) => movement(number, 1));
  await stockMovements.bulkPut(many);
  await readCopiedRows(stockMovements);
  await vi.waitFor(
    async () => expect((await readPack('stockMovements', posDatabase.verno))?.rows).toHaveLength(5_200),
    {
      timeout: 10_000,
    },
  );

  await stockMovements.bulkPut([movement(3, 70), movement(9_000, 1)]);
  await stockMovements.delete(movement(4, 1).id);
  const plainReads = vi.spyOn(IDBObjectStore.prototype, 'getAll');
  expect(await readInNewRun('stockMovements')).toEqual(await stockMovements.toArray());
  const wholeTables = (plainReads.mock.contexts as IDBObjectStore[]).filter(
    (store) => store.name === 'stockMovements',
  );
  // The one by which the live queries watch, and the comparison.
  expect(wholeTables.length).toBeLessThanOrEqual(2);
});

test('what an older build has queued or settled is found, although it notes nothing at all', async () => {
  const { localPendingChanges } = posDatabase;
  const change = (number: number): LocalPendingChange => ({
    id: movement(number, 1).id,
    mutationId: 'sale',
    changeIndex: number,
    createdAt: 1,
    table: 'stockMovements',
    recordId: movement(number, 1).id,
    operation: 'upsert',
    payload: movement(number, 1),
  });
  await localPendingChanges.bulkPut(Array.from({ length: 5_200 }, (_none, number) => change(number)));
  await readCopiedRows(localPendingChanges);
  await vi.waitFor(
    async () => expect((await readPack('localPendingChanges', posDatabase.verno))?.rows).toHaveLength(5_200),
    { timeout: 10_000 },
  );
  const olderBuild = await new Dexie(posDatabaseName).open();
  await olderBuild.table('localPendingChanges').delete(change(3).id);
  await olderBuild.table('localPendingChanges').put(change(9_000));
  olderBuild.close();

  expect(await readInNewRun('localPendingChanges')).toEqual(await localPendingChanges.toArray());
  await localPendingChanges.clear();
});

test('a pack still being written when all are thrown away does not come back', async () => {
  const rows = Array.from({ length: 9_000 }, (_none, number) => movement(number, 1));
  const writing = writePack('stockMovements', posDatabase.verno, { rows, journal: 'old', number: 1 });
  await deleteRowPacks();
  await writing;
  expect(await readPack('stockMovements', posDatabase.verno)).toBeNull();
});

test('rows of every shape come out of a pack as they went in', () => {
  const rows = [
    { id: 'a', note: null },
    { id: 'b', map: { shelf: [1, 2] } },
    { id: 'c', note: '' },
    { id: 'd' },
  ];
  expect(unpackRows(packRows([...rows, { id: 'e', note: undefined }]))).toStrictEqual([...rows, { id: 'e' }]);
});

test('of many packs of a kind those made last stay', async () => {
  const names = ['regular a', 'regular b', 'regular c', 'others'];
  for (const [number, name] of names.entries()) {
    await writePack(name, 1, { rows: [{ id: name }], journal: 'j', number: 9 - number });
  }
  await deleteOlderPacks('regular ', 2);
  const left = await Promise.all(names.map(async (name) => (await readPack(name, 1))?.rows));
  expect(left).toEqual([[{ id: 'regular a' }], [{ id: 'regular b' }], undefined, [{ id: 'others' }]]);
});

test('rows that an older build has changed are found, although it kept no journal', async () => {
  await stockMovements.bulkPut([movement(1, 1), movement(2, 1)]);
  await readCopiedRows(stockMovements);
  const olderBuild = await new Dexie(posDatabaseName).open();
  await olderBuild.table('stockMovements').put(movement(1, 50));
  await olderBuild.table('syncState').put({ id: 'sync', lastSyncAt: Date.now() });
  olderBuild.close();
  // Every start writes it before anybody looks.
  await posDatabase.syncState.update('sync', { status: 'syncing' });

  expect((await readCopiedRows(stockMovements))[0]?.quantityDelta).toBe(50);
});

/** With nothing in memory. */
async function readInNewRun(table: string): Promise<readonly unknown[]> {
  const { readKept } = await startNewRun();
  return (await readKept(copyOf(table), undefined)).rows;
}
