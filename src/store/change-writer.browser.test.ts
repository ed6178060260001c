import { beforeEach, describe, expect, it } from 'vitest';
import type { ChangeRecord, SyncedTable } from '../domain/commands/change-records';
import { applyChangeRecords, applyChangeRecordsInBatches, businessDataTables } from './change-writer';
import { posDatabase } from './database';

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
