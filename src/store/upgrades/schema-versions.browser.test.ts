import { Dexie } from 'dexie';
import { afterEach, describe, expect, it } from 'vitest';
import { syncedTableSchema } from '../../domain/commands/change-records';
import { hashCommandPayload } from '../../domain/commands/payload-hash';
import { openedVersionKey, PosDatabase, posDatabaseName } from '../database';
import { declareSchemaVersions } from './schema-versions';

const opened: Dexie[] = [];

afterEach(deleteDatabase);

/** Chromium closes a connection a little later than asked; the next opening or deletion just waits for it. */
function expectWaiting<Database extends Dexie>(database: Database): Database {
  database.on('blocked', () => false);
  return database;
}

async function deleteDatabase(): Promise<void> {
  for (const database of opened.splice(0)) database.close();
  await expectWaiting(new Dexie(posDatabaseName)).delete();
}

const id = (number: number) => `00000000-0000-4000-9000-${String(number).padStart(12, '0')}`;
const times = { createdAt: 1_000, updatedAt: 1_000 };

type Rows = Record<string, object[]>;

async function storeOldDatabase(version: number, rows: Rows): Promise<void> {
  localStorage.removeItem(openedVersionKey);
  const old = new Dexie(posDatabaseName);
  declareSchemaVersions(old, version);
  for (const [table, records] of Object.entries(rows)) await old.table(table).bulkAdd(records);
  await old.open();
  old.close();
}

async function openToday(): Promise<PosDatabase> {
  const database = expectWaiting(new PosDatabase());
  opened.push(database);
  await database.open();
  return database;
}

async function describeStoredSchema(database: PosDatabase) {
  return database.transaction('r', database.tables, (transaction) =>
    Array.from(transaction.idbtrans.objectStoreNames, (name) => {
      const store = transaction.idbtrans.objectStore(name);
      const indexes = Array.from(store.indexNames, (indexName) => {
        const { keyPath, unique, multiEntry } = store.index(indexName);
        return { indexName, keyPath: JSON.stringify(keyPath), unique, multiEntry };
      });
      return { name, key: store.keyPath, indexes };
    }),
  );
}

const variant = {
  id: id(2),
  productId: id(1),
  color: 'Чёрный',
  defaultWholesalePrice: 250_000,
  defaultRetailPrice: 290_000,
  isActive: true,
  ...times,
};
const product = { id: id(1), modelName: 'Классик', searchText: 'классик', notes: null, ...times };
const sale = {
  id: id(4),
  saleType: 'wholesale',
  customerId: id(3),
  dayKey: '2025-01-01',
  note: null,
  subtotal: 600,
  total: 600,
  paidTotal: 600,
  debtRemaining: 0,
  finalizedAt: 1_000,
  ...times,
};
const saleLine = {
  id: id(5),
  saleId: id(4),
  variantId: id(2),
  itemLabel: 'Классик',
  quantity: 3,
  unitPrice: 200,
  lineTotal: 600,
};
const draft = { ...sale, id: id(6), status: 'draft', lines: [saleLine] };
const payment = {
  id: id(7),
  saleId: id(4),
  dayKey: '2025-01-01',
  amount: 600,
  method: 'cash',
  note: null,
  createdAt: 1_000,
};
const movement = {
  id: id(8),
  variantId: id(2),
  dayKey: '2025-01-01',
  movementType: 'opening',
  quantityDelta: 10,
  note: null,
  refSaleId: null,
  createdAt: 1_000,
};
const customer = { id: id(3), name: 'Анвар', shopName: null, phone: '+998', searchText: 'анвар', ...times };

describe('a database of an older build', () => {
  it.each([1, 2, 9, 20, 35])('from version %i gets the tables and indexes of a new one', async (version) => {
    await storeOldDatabase(version, {});
    const upgraded = await describeStoredSchema(await openToday());
    await deleteDatabase();

    const fresh = await openToday();
    expect(fresh.tables.map(({ name }) => name)).toEqual(expect.arrayContaining(syncedTableSchema.options));
    expect(upgraded).toEqual(await describeStoredSchema(fresh));
  });

  it('from version 1 keeps every row in the form of today', async () => {
    await storeOldDatabase(1, {
      products: [{ ...product, category: ' Рубашки ' }],
      productVariants: [{ ...variant, size: 'XL' }],
      customers: [{ ...customer, nickname: 'Большой' }],
      sales: [sale],
      saleLines: [saleLine, { ...saleLine, id: id(15), variantId: id(99) }],
      saleDrafts: [draft],
      payments: [payment],
      stockMovements: [movement],
      appSettings: [
        {
          id: 'app',
          seedVersion: 0,
          roleProfiles: [
            { id: id(9), role: 'owner', label: 'Профиль сотрудника' },
            { id: id(10), role: 'staff', label: 'Профиль сотрудника' },
            { id: id(11), role: 'cashier', label: 'Касса' },
          ],
          ...times,
        },
      ],
    });

    const database = await openToday();

    expect(await database.products.toArray()).toMatchObject([{ category: 'Рубашки', colors: ['Чёрный'] }]);
    expect(await database.productVariants.toArray()).toMatchObject([
      { sizeRangeText: 'XL', searchText: 'классик чёрный xl', defaultUnitCost: 250_000, piecesPerPack: null },
    ]);
    const [storedCustomer] = await database.customers.toArray();
    expect(storedCustomer).toMatchObject({ name: 'Анвар', deletedAt: null });
    expect(storedCustomer).not.toHaveProperty('nickname');
    expect(await database.sales.toArray()).toMatchObject([
      { status: 'finalized', originType: 'sale', voidReason: null },
    ]);
    expect(await database.payments.toArray()).toMatchObject([{ customerId: id(3), kind: 'sale-time' }]);
    expect(await database.paymentAllocations.toArray()).toMatchObject([{ saleId: id(4), amount: 600 }]);
    expect(await database.saleDrafts.toArray()).toMatchObject([
      { lines: [{ baseUnitPrice: 200, finalUnitPrice: 200, unitDiscount: 0, colorNote: null }] },
    ]);

    const [lot, ...otherLots] = await database.stockLots.toArray();
    expect(lot).toMatchObject({ variantId: id(2), unitCost: 250_000, originType: 'legacy-import' });
    expect(otherLots).toEqual([]);
    expect(await database.stockMovements.toArray()).toMatchObject([{ lotId: lot?.id }]);
    expect(await database.stockLocations.count()).toBe(4);
    expect(await database.saleLines.toArray()).toMatchObject([
      { finalUnitPrice: 200, costTotal: 750_000, profitTotal: -749_400 },
      { finalUnitPrice: 200, costTotal: 0, profitTotal: 600 },
    ]);
    expect(await database.saleLineLotAllocations.toArray()).toMatchObject([
      { saleLineId: id(5), lotId: lot?.id, quantity: 3, costTotal: 750_000 },
    ]);
    const settings = await database.appSettings.get('app');
    expect(settings?.roleProfiles.map(({ role, label }) => [role, label])).toEqual([
      ['owner', 'Профиль сотрудника'],
      ['seller', 'Профиль продавца'],
      ['seller', 'Касса'],
    ]);
  });

  it('from version 2 keeps rows that no rule of today allows', async () => {
    const longColor = 'ч'.repeat(81);
    await storeOldDatabase(2, {
      products: [{ ...product, category: null, colors: ['Синий'] }],
      productVariants: [
        { ...variant, searchText: 'классик', variantKey: 'чёрный' },
        { ...variant, id: id(12), color: longColor, searchText: 'классик', variantKey: longColor },
      ],
      sales: [sale],
      payments: [
        { ...payment, id: id(20), amount: 0 },
        { ...payment, id: id(21), saleId: null, customerId: id(3) },
        { ...payment, id: id(22), saleId: null },
      ],
      stockMovements: [
        {
          ...movement,
          id: id(32),
          movementType: 'adjustment',
          reason: null,
          quantityDelta: -4,
          createdAt: 2_000,
        },
        { ...movement, id: id(31), createdAt: 1_000 },
        { ...movement, id: id(33), movementType: 'adjustment', quantityDelta: -9, createdAt: 3_000 },
        {
          ...movement,
          id: id(34),
          movementType: 'adjustment',
          countedOnHand: 5,
          quantityDelta: 8,
          createdAt: 4_000,
        },
      ],
    });

    const database = await openToday();

    expect(await database.payments.toArray()).toMatchObject([
      { id: id(20), kind: 'sale-time' },
      { id: id(21), kind: 'settlement', customerId: id(3) },
      { id: id(22), saleId: null, customerId: null, amount: 600 },
    ]);
    expect(await database.paymentAllocations.count()).toBe(0);
    expect(await database.stockMovements.toArray()).toMatchObject([
      { id: id(31), reason: null, countedOnHand: null },
      { id: id(32), reason: 'other', countedOnHand: 6 },
      { id: id(33), reason: 'other', countedOnHand: 0 },
      { id: id(34), reason: 'other', countedOnHand: 5 },
    ]);
    expect(await database.productVariants.get(id(12))).toMatchObject({ color: longColor });
    expect(await database.products.toArray()).toMatchObject([{ colors: ['Синий', 'Чёрный'] }]);
  });

  it('from version 8 gets back the discounts that were spread over two lines', async () => {
    const halves = [
      { ...saleLine, quantity: 1, baseUnitPrice: 200, finalUnitPrice: 199, unitDiscount: 1, lineTotal: 199 },
      { ...saleLine, id: id(15), quantity: 2, baseUnitPrice: 200, finalUnitPrice: 200, lineTotal: 400 },
    ];
    const finalized = {
      ...sale,
      status: 'finalized',
      originType: 'sale',
      subtotal: 599,
      total: 599,
      paidTotal: 599,
    };
    await storeOldDatabase(8, {
      sales: [{ ...finalized, voidedBySaleId: null, voidsSaleId: null, voidReason: null }],
      saleLines: halves,
      saleDrafts: [{ ...finalized, id: id(6), lines: halves }],
    });

    const database = await openToday();

    expect(await database.sales.toArray()).toMatchObject([{ subtotal: 600, total: 599 }]);
    expect(await database.saleDrafts.toArray()).toMatchObject([{ subtotal: 600, total: 599 }]);
  });

  it('from version 9 queues what its outbox had not sent', async () => {
    const command = (number: number) => ({
      commandId: id(number),
      deviceId: id(40),
      createdAt: 1_000,
      type: 'expense.delete',
      payload: { expenseId: id(41) },
    });
    await storeOldDatabase(9, {
      customers: [customer],
      productVariants: [
        { ...variant, searchText: 'классик', variantKey: 'чёрный', piecesPerPack: 6 },
        { ...variant, id: id(12), searchText: 'классик', variantKey: 'чёрный' },
      ],
      syncOutbox: [
        {
          id: id(42),
          command: command(42),
          status: 'processing',
          attemptCount: 0,
          lastError: null,
          ...times,
        },
        { id: id(43), command: command(43), status: 'failed', attemptCount: 2, lastError: 'Отказ', ...times },
      ],
      syncEntityStatus: [{ id: 'expenses', state: 'failed', message: null, updatedAt: 1 }],
    });

    const database = await openToday();

    const mutations = await database.syncMutations.toArray();
    expect(mutations).toMatchObject([
      { id: id(42), status: 'queued', lastAttemptAt: null, userId: null },
      { id: id(43), status: 'rejected', lastAttemptAt: 1_000, lastErrorMessage: 'Отказ' },
    ]);
    for (const mutation of mutations) {
      expect(mutation.payloadHash).toBe(hashCommandPayload(mutation.command));
      expect(mutation.command.payloadHash).toBe(mutation.payloadHash);
    }
    expect(await database.syncOutbox.count()).toBe(0);
    expect(await database.syncEntityStatus.count()).toBe(0);
    expect((await database.productVariants.toArray()).map((row) => row.piecesPerPack)).toEqual([6, null]);
    expect(await database.customers.toArray()).toMatchObject([{ deletedAt: null }]);
  });

  it('from version 20 gets search texts, clean colour notes and the missing fields', async () => {
    const pricedLine = { ...saleLine, baseUnitPrice: 200, finalUnitPrice: 200, unitDiscount: 0 };
    await storeOldDatabase(20, {
      products: [{ ...product, category: 'Рубашки', colors: ['Чёрный'], searchText: ' ' }],
      productVariants: [{ ...variant, sizeRangeText: 'XL', searchText: '', variantKey: 'чёрный' }],
      customers: [{ ...customer, searchText: '' }],
      suppliers: [
        {
          id: id(50),
          name: 'Гуанчжоу',
          searchText: '',
          region: 'china',
          currency: 'CNY',
          isActive: true,
          note: null,
          ...times,
        },
      ],
      saleDrafts: [{ ...draft, lines: [{ ...pricedLine, colorNote: '  ' }] }],
      saleLines: [{ ...pricedLine, colorNote: ' тёмно  синий ' }],
      purchaseShortages: [{ id: id(51), quantityPieces: 1 }],
      expenses: [
        { id: id(52), amount: 1 },
        { id: id(53), amount: 1, voidedAt: 5 },
      ],
      supplierPayments: [{ id: id(54), amountLocal: 1 }],
      purchases: [{ id: id(55), orderedAt: 1 }],
    });

    const database = await openToday();

    expect(await database.products.toArray()).toMatchObject([{ searchText: 'классик рубашки чёрный' }]);
    expect(await database.productVariants.toArray()).toMatchObject([
      { searchText: 'рубашки классик чёрный xl' },
    ]);
    expect(await database.customers.toArray()).toMatchObject([{ searchText: 'анвар +998' }]);
    expect(await database.suppliers.toArray()).toMatchObject([{ searchText: 'гуанчжоу' }]);
    expect(await database.saleDrafts.toArray()).toMatchObject([{ lines: [{ colorNote: null }] }]);
    expect(await database.saleLines.toArray()).toMatchObject([{ colorNote: 'тёмно синий' }]);
    expect(await database.purchaseShortages.toArray()).toMatchObject([{ voidedAt: null }]);
    expect((await database.expenses.toArray()).map((expense) => expense.voidedAt)).toEqual([null, 5]);
    expect(await database.supplierPayments.toArray()).toMatchObject([
      { kind: 'payment', originalPaymentId: null },
    ]);
    expect(await database.purchases.toArray()).toMatchObject([
      { archivedAt: null, archivedByUserId: null, archiveReason: null },
    ]);
  });

  it('from version 29 starts its half-loaded snapshot again', async () => {
    await storeOldDatabase(29, {
      syncSnapshotStageRecords: [{ id: 'old', snapshotId: id(60), pageIndex: 0, changeIndex: 0 }],
      syncSnapshotStageState: [{ id: 'snapshot', snapshotId: id(60) }],
    });
    const database = await openToday();
    expect(await database.syncSnapshotStageRecords.count()).toBe(0);
    expect(await database.syncSnapshotStageState.count()).toBe(0);
  });

  it('from version 35 keeps its rows untouched', async () => {
    const row = { id: id(70), writtenByNewerClient: { kept: true } };
    await storeOldDatabase(35, { products: [row], stockOverviewLevels: [row] });
    const database = await openToday();
    expect(await database.products.toArray()).toEqual([row]);
    expect(await database.stockOverviewLevels.toArray()).toEqual([row]);
  });

  it('stays as it was when one of its rows cannot be carried over', async () => {
    const rows = [product, { ...product, id: id(80), modelName: '' }];
    await storeOldDatabase(1, { products: rows });

    await expect(openToday()).rejects.toThrow(/modelName/);

    const old = new Dexie(posDatabaseName);
    opened.push(old);
    declareSchemaVersions(old, 1);
    await old.open();
    expect(old.backendDB().version).toBe(10);
    expect(await old.table('products').toArray()).toEqual(rows);
  });
});
