import { liveQuery } from 'dexie';
import { afterEach, beforeAll, beforeEach, describe, expect, it } from 'vitest';
import type { SyncedTable } from '../domain/commands/change-records';
import { samplePayment } from '../domain/commands/sample-records';
import type { LocalPendingChange, MutationStatus, SyncMutation } from '../domain/commands/sync-records';
import type { SyncCommand } from '../domain/commands/wire';
import { addDaysToDayKey } from '../domain/format/days';
import type { Customer } from '../domain/records/customers';
import { generateUuid } from '../domain/records/ids';
import type { Payment } from '../domain/records/payments';
import type { ProductVariant } from '../domain/records/products';
import { waitMs } from '../platform/idle';
import { posDatabase } from './database';
import { buildPendingChangesForCommand } from './implied-changes';
import { loadLocalPayments } from './large-tables-in-test';
import {
  loadOverlayPendingChanges,
  loadPendingChangesOfTables,
  loadRecordsWithOverlay,
  readMutationsInStatuses,
  unresolvedMutationStatuses,
} from './overlay';
import { readAllRows } from './rows';
import {
  loadLocalActiveExpenses,
  loadLocalAppSettings,
  loadLocalCustomers,
  loadLocalProductVariants,
  loadRecordsBetween,
  loadRecordsWhere,
  loadRecordsWhereEither,
  readRecordsByIds,
} from './table-readers';
import { storedMutation, testId } from './test-device';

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
  // The payments are written once: the browser takes longer each time that so many are deleted and come again.
  const others = posDatabase.tables.filter(({ name }) => name !== 'payments');
  await Promise.all(others.map((table) => table.clear()));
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

  it('are read again when they come, go or are refused, not with each step on their way to the server', async () => {
    const { syncMutations } = posDatabase;
    const { id } = await queueMutation(saveCustomer(10, customer(anna, 'Анна К.')));
    await readMutationsInStatuses(unresolvedMutationStatuses);
    const found: string[][] = [];
    const subscription = liveQuery(async () => loadOverlayPendingChanges()).subscribe((changes) => {
      found.push(changes.map(({ recordId }) => recordId));
    });
    await expect.poll(() => found).toEqual([[anna]]);

    for (const status of ['pushing', 'acked_needs_pull', 'retryable'] satisfies MutationStatus[]) {
      await syncMutations.update(id, { status });
      await waitMs(50);
    }
    expect(found).toEqual([[anna]]);

    await syncMutations.update(id, { status: 'rejected' });
    await expect.poll(() => found).toEqual([[anna], []]);
    await syncMutations.update(id, { status: 'queued' });
    await expect.poll(() => found.at(-1)).toEqual([anna]);
    await queueMutation(saveCustomer(20, customer(boris, 'Борис К.')));
    await expect.poll(() => found.at(-1)).toEqual([anna, boris]);
    await posDatabase.localPendingChanges.where('recordId').equals(anna).delete();
    await expect.poll(() => found.at(-1)).toEqual([boris]);
    subscription.unsubscribe();
  });

  it('stay the same objects when others are settled', async () => {
    await queueMutation(saveCustomer(10, customer(anna, 'Анна К.')));
    const settled = await queueMutation(saveCustomer(20, customer(boris, 'Борис К.')));
    const [before] = await loadOverlayPendingChanges();
    const { syncMutations, localPendingChanges } = posDatabase;
    await posDatabase.transaction('rw', syncMutations, localPendingChanges, async () => {
      await localPendingChanges.where('mutationId').equals(settled.id).delete();
      expect(await loadOverlayPendingChanges()).toEqual([before]);
    });
    const after = await loadOverlayPendingChanges();
    expect(after).toHaveLength(1);
    expect(after[0]).toBe(before);
  });
});

describe('a narrowed read', () => {
  const saleOf = (number: number) => testId(100_000 + number);
  const noteOf = (number: number) => `Заметка ${number}`;

  /** Fifteen hundred payments, one for a sale, twenty-five a day. */
  function payment(number: number, fields: Partial<Payment> = {}): Payment {
    return samplePayment({
      id: testId(number),
      saleId: saleOf(number),
      customerId: number % 2 ? anna : boris,
      dayKey: addDaysToDayKey('2026-10-01', Math.floor(number / 25)),
      note: noteOf(number),
      ...fields,
    });
  }

  const moved = (from: number, to: number): Payment => ({ ...payment(to), id: testId(from) });
  /** In this order: gone; moved out of 700's place and into it; new; new and gone again. */
  const pendingChanges = [
    changeOf('delete', payment(10)),
    changeOf('upsert', moved(700, 2_000)),
    changeOf('upsert', moved(1_400, 700)),
    changeOf('upsert', payment(1_600, { ...payment(20), id: testId(1_600) })),
    changeOf('upsert', payment(1_601, { ...payment(20), id: testId(1_601) })),
    changeOf('delete', payment(1_601)),
  ];

  function changeOf(operation: 'upsert' | 'delete', row: Payment): LocalPendingChange {
    const payload = operation === 'upsert' ? row : null;
    return {
      id: generateUuid(),
      mutationId: anna,
      table: 'payments',
      recordId: row.id,
      operation,
      payload,
      changeIndex: 0,
      createdAt: 1,
    };
  }

  const farApart = [10, 20, 700, 1_399, 1_400, 1_450, 9_999];
  const many = Array.from({ length: 1_100 }, (_, index) => index);
  const sorted = (payments: readonly Payment[]) =>
    payments.toSorted((left, right) => (left.id < right.id ? -1 : 1));

  /** Also inside a transaction, where nothing comes from memory. */
  async function expectBothWays(
    read: () => Promise<Payment[]>,
    isExpected: (payment: Payment) => boolean,
  ): Promise<void> {
    const expected = sorted((await loadLocalPayments(pendingChanges)).filter(isExpected));
    expect(expected.length).toBeGreaterThan(0);
    expect(sorted(await read())).toEqual(expected);
    expect(sorted(await posDatabase.transaction('r', posDatabase.payments, async () => read()))).toEqual(
      expected,
    );
  }

  beforeAll(async () => {
    await posDatabase.payments.bulkAdd(Array.from({ length: 1_500 }, (_, index) => payment(index)));
  });
  afterEach(() => posDatabase.payments.delete(testId(5_000)));

  it.each([
    ['a few sales far apart', 'saleId', farApart.map(saleOf)],
    ['more than a thousand sales', 'saleId', many.map(saleOf)],
    ['a few ids', 'id', farApart.map(testId)],
    ['more than a thousand ids', 'id', many.map(testId)],
    ['a customer with half of all rows', 'customerId', [anna]],
    ['notes, which have no index', 'note', farApart.map(noteOf)],
  ] as const)('finds what the whole table holds of %s', async (_name, field, values) => {
    const wanted = new Set<unknown>(values);
    await expectBothWays(
      () => loadRecordsWhere('payments', field, [...values, '', null, ...values], pendingChanges),
      (row) => wanted.has(row[field]),
    );
  });

  it('follows what waiting changes move in and out, and shows nothing that they delete', async () => {
    const found = await loadRecordsWhere('payments', 'saleId', farApart.map(saleOf), pendingChanges);
    expect(sorted(found).map(({ id }) => id)).toEqual([20, 1_399, 1_400, 1_450, 1_600].map(testId));
  });

  const id = generateUuid();
  const sold = { type: 'sale.finalize', payload: { sale: { id: saleOf(20) }, stockLots: [] } };
  const renamed = { type: 'customer.upsert', payload: { customer: customer(boris, 'Борис') } };
  it.each([
    [
      'sent, though the answer was lost',
      'saleId',
      saleOf(20),
      storedMutation(sold, { id, lastAttemptAt: 7 }),
    ],
    ['refused and sent again', 'saleId', saleOf(20), { ...storedMutation(sold, { id }), createdAt: 1 }],
    ['only changed here', 'customerId', boris, storedMutation(renamed, { id })],
  ] as const)(
    'finds what is stored of a record that waits and was %s',
    async (_name, field, value, waiting) => {
      await posDatabase.syncMutations.put(waiting);
      await readMutationsInStatuses(unresolvedMutationStatuses);
      const others = many.slice(100, 160).map(saleOf);
      const found = await loadRecordsWhere('payments', field, [value, ...others], pendingChanges);
      expect(found).toContainEqual(payment(20));
    },
  );

  it('finds each record once that several fields lead to', async () => {
    const valuesByField = { saleId: [saleOf(20), saleOf(30)], id: [testId(20), testId(10), testId(40)] };
    const found = await loadRecordsWhereEither('payments', valuesByField, pendingChanges);
    expect(sorted(found).map(({ id }) => id)).toEqual([20, 30, 40, 1_600].map(testId));
  });

  it.each([
    ['a day', '2026-10-29', '2026-10-29'],
    ['a week', '2026-10-23', '2026-10-29'],
    ['a month', '2026-10-02', '2026-10-31'],
    ['all time', '0000-01-01', '2026-12-31'],
  ])('gives the records of %s, its ends included', (_name, firstDay, lastDay) =>
    expectBothWays(
      () => loadRecordsBetween('payments', firstDay, lastDay, pendingChanges),
      ({ dayKey }) => firstDay <= dayKey && dayKey <= lastDay,
    ),
  );

  it.each([
    ['a day', '2026-10-29'],
    ['a month', '2026-10-01'],
  ])('of %s sees the writes of its own transaction', async (_name, firstDay) => {
    const added = payment(5_000, { dayKey: '2026-10-29' });
    const load = () => loadRecordsBetween('payments', firstDay, '2026-10-29', []);
    const before = await load();
    const after = await posDatabase.transaction('rw', posDatabase.tables, async () => {
      await posDatabase.payments.add(added);
      return load();
    });
    expect(after).toHaveLength(before.length + 1);
    expect(after).toContainEqual(added);
  });

  it.each([
    ['a day', () => loadRecordsBetween('payments', '2026-10-29', '2026-10-29', [])],
    ['a month', () => loadRecordsBetween('payments', '2026-10-01', '2026-10-31', [])],
    ['a few sales', () => loadRecordsWhere('payments', 'saleId', [saleOf(700), saleOf(5_000)], [])],
    ['many sales', () => loadRecordsWhere('payments', 'saleId', [...many, 5_000].map(saleOf), [])],
  ])('of %s runs again in a live query when a row joins it', async (_name, load) => {
    const results: Payment[][] = [];
    const subscription = liveQuery(async () => load()).subscribe((payments) => void results.push(payments));
    await expect.poll(() => results.length).toBe(1);
    const added = payment(5_000, { dayKey: '2026-10-29' });
    await posDatabase.payments.add(added);
    await expect.poll(() => results.at(-1)).toContainEqual(added);
    subscription.unsubscribe();
  });

  it('gives the records of the ids, in their order and each once', async () => {
    const ids = [boris, '', null, clara, anna, boris];
    expect(namesOf(await readRecordsByIds(posDatabase.customers, ids))).toEqual(['Борис', 'Анна']);
    expect(await readRecordsByIds(posDatabase.customers, ['', undefined])).toEqual([]);
  });
});
