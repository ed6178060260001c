import { beforeEach, describe, expect, it, test } from 'vitest';
import type { ChangeRecord, SyncedTable } from '../domain/commands/change-records';
import { sampleLot, sampleMovement } from '../domain/commands/sample-records';
import { applyChangeRecords, applyChangeRecordsInBatches, businessDataTables } from './change-writer';
import { posDatabase } from './database';
import { type JournalPlace, readWithJournal } from './journal-reading';

const id = (digit: number) => `00000000-0000-4000-8000-00000000000${digit}`;

function upsert(table: SyncedTable, payload: object, recordId = id(1)): ChangeRecord {
  return { version: 1, table, recordId, operation: 'upsert', payload, changedAt: 50 };
}

function remove(table: SyncedTable, recordId: string): ChangeRecord {
  return { version: 1, table, recordId, operation: 'delete', payload: null, changedAt: 50 };
}

function customer(digit: number, name: string) {
  return { id: id(digit), name, searchText: name, shopName: null, phone: null, createdAt: 1, updatedAt: 1 };
}

function expense(voidedAt: number | null) {
  return {
    id: id(1),
    storeId: null,
    categoryId: null,
    categoryLabel: 'Обед',
    amount: 30_000,
    dayKey: '2026-12-22',
    note: null,
    createdAt: 1,
    voidedAt,
  };
}

beforeEach(() => Promise.all(businessDataTables.map((table) => table.clear())));

describe.each([
  ['one by one', applyChangeRecords],
  ['in batches', applyChangeRecordsInBatches],
])('changes applied %s', (_name, apply) => {
  it('leave the rows of the last change of each', async () => {
    await apply([
      upsert('customers', customer(1, 'Анна')),
      upsert('customers', customer(2, 'Борис')),
      upsert('customers', customer(1, 'Анна К.')),
      remove('customers', id(2)),
      remove('customers', id(9)),
      upsert('customers', customer(3, 'Клара'), 'another-id'),
      upsert('customers', customer(2, 'Борис снова')),
    ]);
    const rows = await posDatabase.customers.toArray();
    expect(rows.map(({ name }) => name)).toEqual(['Анна К.', 'Борис снова', 'Клара']);
  });

  it('stop at a row that does not fit its table', async () => {
    const changes = [upsert('customers', customer(1, '')), upsert('customers', customer(2, 'Борис'))];
    await expect(apply(changes)).rejects.toThrow();
    expect(await posDatabase.customers.count()).toBe(0);
  });

  it.each([
    ['keep a void that the server does not know', 40, upsert('expenses', expense(null)), 40],
    ["take the server's own time of a void", 40, upsert('expenses', expense(45)), 45],
    ['void an expense instead of removing it', null, remove('expenses', id(1)), 50],
    ['leave the void time of a deleted expense', 40, remove('expenses', id(1)), 40],
  ])('%s', async (_rule, storedVoidedAt, change, expected) => {
    await posDatabase.expenses.put(expense(storedVoidedAt));
    await apply([change, remove('expenses', id(2))]);
    expect((await posDatabase.expenses.toArray()).map(({ voidedAt }) => voidedAt)).toEqual([expected]);
  });

  it('delete only the one settings record', async () => {
    await posDatabase.table('appSettings').put({ id: 'app' });
    await apply([remove('appSettings', id(1))]);
    expect(await posDatabase.appSettings.count()).toBe(1);
    await apply([remove('appSettings', 'app')]);
    expect(await posDatabase.appSettings.count()).toBe(0);
  });
});

test('of rows that are written side by side the journal knows what each was before', async () => {
  const tables = ['stockMovements', 'stockLots', 'customers'];
  const sinceThen = (known: JournalPlace | null) =>
    readWithJournal(tables, known, async (_transaction, since) => since);
  const movement = sampleMovement({ quantityDelta: 1 });
  const lot = sampleLot();
  await posDatabase.stockMovements.put(movement);
  const { place } = await sinceThen(null);

  await posDatabase.transaction('rw', [...businessDataTables], () =>
    applyChangeRecordsInBatches([
      upsert('stockMovements', { ...movement, quantityDelta: 2 }),
      upsert('stockLots', lot),
      upsert('customers', customer(1, 'Анна')),
      remove('stockMovements', movement.id),
      upsert('stockMovements', { ...movement, quantityDelta: 3 }),
    ]),
  );
  const { changes } = await sinceThen(place);
  expect(changes?.get('stockMovements')).toEqual(new Map([[movement.id, movement]]));
  expect(changes?.get('stockLots')).toEqual(new Map([[lot.id, null]]));
  expect([...(changes?.get('customers')?.keys() ?? [])]).toEqual([id(1)]);
});
