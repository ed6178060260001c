import { beforeEach, describe, expect, it } from 'vitest';
import type { SyncCommand, SyncedTable } from '../domain/commands/wire';
import type { Customer } from '../domain/records/customers';
import { generateUuid } from '../domain/records/ids';
import type { ProductVariant } from '../domain/records/products';
import type { LocalPendingChange, MutationStatus, SyncMutation } from '../domain/records/sync';
import { posDatabase } from './database';
import { buildPendingChangesForCommand } from './implied-changes';
import { loadOverlayPendingChanges, loadPendingChangesOfTables, loadRecordsWithOverlay } from './overlay';
import { readAllRows } from './rows';
import {
  loadLocalActiveExpenses,
  loadLocalAppSettings,
  loadLocalCustomers,
  loadLocalProductVariants,
  loadRecordsWithPendingChanges,
  readRecordsBetween,
  readRecordsByIds,
  readRecordsWhereAnyOf,
} from './table-readers';

const anna = '00000000-0000-4000-8000-00000000000a';
const boris = '00000000-0000-4000-8000-00000000000b';
const clara = '00000000-0000-4000-8000-00000000000c';

function customer(id: string, name: string): Customer {
  return {
    id,
    name,
    shopName: null,
    phone: null,
    searchText: name.toLowerCase(),
    photoId: null,
    createdAt: 1,
    updatedAt: 1,
    deletedAt: null,
  };
}

async function queueMutation(command: Partial<SyncCommand>, status: MutationStatus = 'queued') {
  const id = generateUuid();
  const mutation = { id, status, command, createdAt: command.createdAt } as SyncMutation;
  await posDatabase.syncMutations.add(mutation);
  await posDatabase.localPendingChanges.bulkAdd(buildPendingChangesForCommand(id, command as SyncCommand));
  return mutation;
}

function saveCustomer(createdAt: number, saved: Customer): Partial<SyncCommand> {
  return { type: 'customer.upsert', createdAt, payload: { customer: saved } };
}

function deleteCustomer(createdAt: number, customerId: string): Partial<SyncCommand> {
  return { type: 'customer.delete', createdAt, payload: { customerId } };
}

async function queueRawChange(table: SyncedTable, operation: 'upsert' | 'delete', row: { id: string }) {
  const mutationId = generateUuid();
  await posDatabase.syncMutations.add({ id: mutationId, status: 'queued', createdAt: 5 } as SyncMutation);
  await posDatabase.localPendingChanges.add({
    id: `${mutationId}:0`,
    mutationId,
    table,
    recordId: row.id,
    operation,
    payload: operation === 'upsert' ? row : null,
    changeIndex: 0,
    createdAt: 5,
  });
}

const namesOf = (customers: readonly Customer[]) => customers.map(({ name }) => name);

beforeEach(async () => {
  await Promise.all(posDatabase.tables.map((table) => table.clear()));
  await posDatabase.customers.bulkAdd([customer(boris, 'Борис'), customer(anna, 'Анна')]);
});

describe('a table reader', () => {
  it('shows edits in their place, new rows at the end and no deleted ones', async () => {
    await queueMutation(saveCustomer(30, customer(clara, 'Клара')));
    await queueMutation(saveCustomer(20, customer(anna, 'Анна К.')));
    await queueMutation(saveCustomer(10, customer(anna, 'Анна старая')));
    expect(namesOf(await loadLocalCustomers())).toEqual(['Анна К.', 'Борис', 'Клара']);

    await queueMutation(deleteCustomer(40, anna));
    expect(namesOf(await loadLocalCustomers())).toEqual(['Борис', 'Клара']);
    expect(namesOf(await loadLocalCustomers([]))).toEqual(['Анна', 'Борис']);
  });

  it.each([
    ['queued', true],
    ['pushing', true],
    ['retryable', true],
    ['auth_blocked', true],
    ['acked_needs_pull', true],
    ['conflict', false],
    ['rejected', false],
    ['superseded', false],
    ['confirmed', false],
  ] as const)('with a "%s" command shows its change: %s', async (status, isShown) => {
    await queueMutation(deleteCustomer(10, anna), status);
    expect(namesOf(await loadLocalCustomers())).toEqual(isShown ? ['Борис'] : ['Анна', 'Борис']);
  });

  it('fails when a pending row does not fit its schema', async () => {
    await queueMutation(saveCustomer(10, { ...customer(clara, 'Клара'), name: '' }));
    await expect(loadLocalCustomers()).rejects.toThrow();
  });

  it('misses no row that the server confirms while it reads', async () => {
    const clarasRow = customer(clara, 'Клара');
    const mutation = await queueMutation(saveCustomer(10, clarasRow));
    const customers = await loadRecordsWithOverlay({
      table: 'customers',
      parseRecord: (payload) => payload as Customer,
      loadConfirmed: async () => {
        const rows = await readAllRows(posDatabase.customers);
        await posDatabase.customers.add(clarasRow);
        await posDatabase.syncMutations.update(mutation.id, { status: 'confirmed' });
        return rows;
      },
    });
    expect(namesOf(customers)).toContain('Клара');
  });

  it('misses no command that takes the place of another while it reads', async () => {
    const replaced = await queueMutation(saveCustomer(10, customer(anna, 'Анна К.')));
    const reading = loadLocalCustomers();
    const { syncMutations, localPendingChanges } = posDatabase;
    await posDatabase.transaction('rw', syncMutations, localPendingChanges, async () => {
      await syncMutations.update(replaced.id, { status: 'superseded' });
      await localPendingChanges.clear();
      await queueMutation(saveCustomer(20, customer(anna, 'Анна К.')));
    });
    expect(namesOf(await reading)).toContain('Анна К.');
  });

  it('shows the last edit, though an earlier one wrote a row of a time still to come', async () => {
    const variant: ProductVariant = {
      id: generateUuid(),
      productId: generateUuid(),
      mergedIntoVariantId: null,
      color: null,
      sizeRangeText: null,
      piecesPerPack: null,
      searchText: 'куртка',
      variantKey: 'default',
      defaultUnitCost: 90_000,
      defaultWholesalePrice: 150_000,
      defaultRetailPrice: 180_000,
      isActive: true,
      createdAt: 1,
      updatedAt: 1,
    };
    await posDatabase.productVariants.add(variant);
    const row = { id: generateUuid(), createdAt: 10_000, updatedAt: 61_001 };
    const received = { ...variant, defaultUnitCost: 100_000, updatedAt: 61_001 };
    await queueMutation({
      type: 'purchase.receive',
      createdAt: 10_000,
      payload: { purchase: row, line: row, receipt: row, variant: received },
    } as unknown as SyncCommand);
    await queueMutation({
      type: 'sku.upsert',
      createdAt: 20_000,
      payload: { variant: { ...received, defaultUnitCost: 120_000, updatedAt: 61_002 } },
    });
    const [shown] = await loadLocalProductVariants();
    expect(shown?.defaultUnitCost).toBe(120_000);
  });

  it('hides the settings that a waiting command deletes', async () => {
    const settings = { id: 'app', updatedAt: 1 } as NonNullable<
      Awaited<ReturnType<typeof loadLocalAppSettings>>
    >;
    await posDatabase.appSettings.add(settings);
    expect(await loadLocalAppSettings()).toEqual(settings);
    await queueRawChange('appSettings', 'delete', settings);
    expect(await loadLocalAppSettings()).toBeNull();
  });

  it('hides an expense as soon as its void waits', async () => {
    const expense = {
      id: generateUuid(),
      storeId: null,
      categoryId: null,
      categoryLabel: 'Обед',
      amount: 30_000,
      dayKey: '2026-12-22',
      note: null,
      createdAt: 1,
      voidedAt: null,
    };
    await posDatabase.expenses.add(expense);
    expect(await loadLocalActiveExpenses()).toHaveLength(1);
    const voided = { ...expense, voidedAt: 9 };
    await queueRawChange('expenses', 'upsert', voided);
    expect(await loadLocalActiveExpenses()).toEqual([]);
  });
});

describe('pending changes', () => {
  it('are loaded for the wanted tables and statuses, in the order of the commands', async () => {
    await queueMutation(deleteCustomer(20, anna));
    await queueMutation(deleteCustomer(10, boris), 'conflict');
    await queueMutation({ type: 'expense.delete', createdAt: 5, payload: { expenseId: clara } });
    const recordIds = (changes: LocalPendingChange[]) => changes.map(({ recordId }) => recordId);
    expect(recordIds(await loadOverlayPendingChanges())).toEqual([clara, anna]);
    expect(recordIds(await loadPendingChangesOfTables(['customers']))).toEqual([anna]);
    expect(recordIds(await loadPendingChangesOfTables(['customers'], ['conflict', 'queued']))).toEqual([
      boris,
      anna,
    ]);
    expect(await loadPendingChangesOfTables(['customers'], [])).toEqual([]);
  });
});

describe('a narrowed read', () => {
  async function loadNamed(name: string) {
    const pendingChanges = await loadOverlayPendingChanges();
    const found = await loadRecordsWithPendingChanges({
      loadConfirmed: () => readRecordsWhereAnyOf(posDatabase.customers, 'name', [name]),
      pendingChanges,
      table: 'customers',
      parseRecord: (payload) => payload as Customer,
      isInScope: (record) => record.name === name,
    });
    return found.map(({ id }) => id);
  }

  it('follows records that waiting commands move into and out of its scope', async () => {
    expect(await loadNamed('Анна')).toEqual([anna]);
    await queueMutation(saveCustomer(10, customer(anna, 'Анна К.')));
    await queueMutation(saveCustomer(20, customer(clara, 'Анна')));
    expect(await loadNamed('Анна')).toEqual([clara]);
    await queueMutation(deleteCustomer(30, clara));
    expect(await loadNamed('Анна')).toEqual([]);
  });

  it('gives the records of the ids, in their order and each once', async () => {
    const ids = [boris, '', null, clara, anna, boris];
    expect(namesOf(await readRecordsByIds(posDatabase.customers, ids))).toEqual(['Борис', 'Анна']);
    expect(await readRecordsByIds(posDatabase.customers, ['', undefined])).toEqual([]);
  });

  it('finds the same records by index and by full scan', async () => {
    const fillers = Array.from({ length: 1_427 }, (_, index) => `Покупатель ${index}`);
    await posDatabase.customers.bulkAdd(fillers.map((name) => customer(generateUuid(), name)));
    for (const wanted of [
      ['Анна', ...fillers.slice(0, 998)],
      ['Анна', ...fillers.slice(0, 999)],
      ['Анна', ...fillers.slice(0, 1_200)],
    ]) {
      const found = await readRecordsWhereAnyOf(posDatabase.customers, 'name', [...wanted, '', null]);
      expect(namesOf(found).sort()).toEqual([...wanted].sort());
    }
  });

  it('includes both ends of a range of a compound index', async () => {
    const draft = (dayKey: string, storeId: string) => ({ id: `${storeId} ${dayKey}`, dayKey, storeId });
    const drafts = ['2026-12-01', '2026-12-02', '2026-12-03', '2026-12-04'].map((day) => draft(day, 'a'));
    await posDatabase.table('saleDrafts').bulkAdd([...drafts, draft('2026-12-02', 'b')]);
    const found = await readRecordsBetween(
      posDatabase.saleDrafts,
      '[storeId+dayKey]',
      ['a', '2026-12-02'],
      ['a', '2026-12-03'],
    );
    expect(found.map(({ id }) => id)).toEqual(['a 2026-12-02', 'a 2026-12-03']);
  });
});
