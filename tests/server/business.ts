import {
  computeCreditOffsetPlan,
  toCreditOffsetAllocationRecords,
} from '../../src/accounting/ledger/credit-offset-rules';
import type { ChangeOperation, ChangeRecord, SyncedTable } from '../../src/domain/commands/change-records';
import type { UserRole } from '../../src/domain/records/app-settings';
import { generateUuid } from '../../src/domain/records/ids';
import { defaultStoreLocationId } from '../../src/domain/records/locations';
import type { Payment } from '../../src/domain/records/payments';
import { recordSchemas, type TableRecords } from '../../src/domain/records/record-schemas';
import { buildDemoDataSet } from '../../src/store/demo/demo-data-set';

export interface Member {
  userId: string;
  membershipId: string;
  username: string;
  displayName: string;
  email: string;
  password: string;
  role: UserRole;
  storeId: string | null;
  isActive: boolean;
  passwordChangeRequired: boolean;
}

/** The one business of this server, all in memory: its rows, and every change ever made to them. */
export interface Business {
  id: string;
  generation: string;
  epoch: string;
  members: Member[];
  rows: Map<SyncedTable, Map<string, unknown>>;
  changes: ChangeRecord[];
}

export const secondStoreLocationId = '00000000-0000-4000-8000-000000000099';

export function createBusiness(now = Date.now()): Business {
  const business: Business = {
    id: generateUuid(),
    generation: generateUuid(),
    epoch: generateUuid(),
    members: [],
    rows: new Map(),
    changes: [],
  };
  const stamps = { businessId: business.id, createdAt: now, updatedAt: now };
  const { appSettings, saleDrafts: _onDevices, ...tables } = buildDemoDataSet(now);
  const stores = [
    { name: 'Бозор', primaryStockLocationId: defaultStoreLocationId },
    { name: 'Чорсу', primaryStockLocationId: secondStoreLocationId },
  ].map((store, index) => ({ id: generateUuid(), ...store, status: 'active', sortOrder: index, ...stamps }));
  const [bozor, chorsu] = stores;

  for (const store of stores) writeRow(business, 'stores', store, now);
  writeRow(business, 'appSettings', appSettings, now);
  for (const [table, records] of Object.entries(tables)) {
    for (const record of records) {
      const place = table === 'stockLocations' || table === 'products' ? {} : { storeId: bozor?.id };
      const row = { ...record, businessId: business.id, ...('storeId' in record && place) };
      writeRow(business, table as SyncedTable, row, now);
    }
  }
  writeRow(
    business,
    'stockLocations',
    {
      id: secondStoreLocationId,
      key: 'chorsu',
      label: 'Чорсу',
      kind: 'store',
      isSystem: false,
      isActive: true,
      sortOrder: 5,
      createdAt: now,
      updatedAt: now,
    },
    now,
  );
  business.members = [
    member('owner', 'Мадина', 'madina@example.uz', null),
    member('owner', 'Рустам', 'rustam@example.uz', null),
    member('seller', 'Дилноза', 'dilnoza@example.uz', bozor?.id ?? null),
    member('seller', 'Жасур', 'jasur@example.uz', chorsu?.id ?? null),
  ];
  for (const seller of business.members)
    if (seller.storeId) assignStore(business, seller, seller.storeId, now);
  settleCustomers(business, [...rowsOf(business, 'customers').keys()], now);
  settleStock(business, [...rowsOf(business, 'productVariants').keys()], now);
  return business;
}

function member(role: UserRole, displayName: string, email: string, storeId: string | null): Member {
  return {
    userId: generateUuid(),
    membershipId: generateUuid(),
    username: email.split('@')[0] ?? email,
    displayName,
    email,
    password: 'parol-2026',
    role,
    storeId,
    isActive: true,
    passwordChangeRequired: false,
  };
}

export function assignStore(business: Business, seller: Member, storeId: string, now: number): void {
  seller.storeId = storeId;
  const { membershipId } = seller;
  const common = { businessId: business.id, membershipId, updatedAt: now };
  const epochs = rowsOf(business, 'membershipStoreScopeEpochs');
  const epoch = [...epochs.values()].find((row) => row.membershipId === membershipId);
  const assignments = rowsOf(business, 'businessMembershipStoreAssignments');
  const assignment = [...assignments.values()].find((row) => row.membershipId === membershipId);
  writeRow(
    business,
    'businessMembershipStoreAssignments',
    { id: assignment?.id ?? generateUuid(), storeId, isActive: true, createdAt: now, ...common },
    now,
  );
  writeRow(
    business,
    'membershipStoreScopeEpochs',
    { id: epoch?.id ?? generateUuid(), scopeEpoch: (epoch?.scopeEpoch ?? 0) + 1, ...common },
    now,
  );
}

export function rowsOf<Name extends SyncedTable>(
  business: Business,
  table: Name,
): ReadonlyMap<string, TableRecords[Name]> {
  return (business.rows.get(table) ?? new Map()) as ReadonlyMap<string, TableRecords[Name]>;
}

export function listOf<Name extends SyncedTable>(business: Business, table: Name): TableRecords[Name][] {
  return [...rowsOf(business, table).values()];
}

export function writeRow<Row extends { id: string }>(
  business: Business,
  table: SyncedTable,
  row: Row,
  now: number,
): void {
  change(business, table, row.id, 'upsert', recordSchemas[table].parse(row), now);
  const overview = overviews[table];
  if (!overview) return;
  const known = Object.entries(row).filter(([name]) => overview.fields.includes(name));
  const told = recordSchemas[overview.table].parse(Object.fromEntries(known));
  change(business, overview.table, row.id, 'upsert', told, now);
}

/** What sellers are told of the places that are not theirs. */
const overviews: Partial<Record<SyncedTable, { table: SyncedTable; fields: readonly string[] }>> = {
  stores: {
    table: 'stockOverviewStores',
    fields: ['id', 'name', 'color', 'status', 'sortOrder', 'primaryStockLocationId'],
  },
  stockLocations: {
    table: 'stockOverviewLocations',
    fields: ['id', 'label', 'kind', 'isActive', 'sortOrder'],
  },
};

/** Everything or nothing: a change that fails leaves the rows as they were. */
export function transact<Result>(business: Business, work: () => Result): Result {
  const rows = new Map([...business.rows].map(([table, records]) => [table, new Map(records)]));
  const { length } = business.changes;
  try {
    return work();
  } catch (error) {
    business.rows = rows;
    business.changes.length = length;
    throw error;
  }
}

export function deleteRow(business: Business, table: SyncedTable, id: string, now: number): void {
  change(business, table, id, 'delete', null, now);
}

function change(
  business: Business,
  table: SyncedTable,
  recordId: string,
  operation: ChangeOperation,
  payload: unknown,
  changedAt: number,
): void {
  const rows = business.rows.get(table) ?? new Map<string, unknown>();
  business.rows.set(table, rows);
  if (operation === 'upsert') rows.set(recordId, payload);
  else rows.delete(recordId);
  const version = business.changes.length + 1;
  business.changes.push({ version, table, recordId, operation, payload, changedAt });
}

/** Spends credit on open debt, and sends everybody the balance that follows from the records. */
export function settleCustomers(
  business: Business,
  customerIds: Iterable<string>,
  now: number,
  newPayments: readonly Payment[] = [],
): void {
  const madeAt = new Map(newPayments.map(({ id, createdAt }) => [id, createdAt]));
  for (const customerId of new Set(customerIds)) {
    const sales = listOf(business, 'sales');
    const plan = computeCreditOffsetPlan({
      customerId,
      sales,
      payments: listOf(business, 'payments'),
      paymentAllocations: listOf(business, 'paymentAllocations'),
    });
    const offsets = toCreditOffsetAllocationRecords({
      pairs: plan.allocations,
      sales,
      offsetAt: now,
      fallbackStoreId: null,
    });
    for (const offset of offsets) {
      // What a return pays at once has its time: by that it is told from an advance which is spent later.
      const createdAt = madeAt.get(offset.paymentId) ?? offset.createdAt;
      writeRow(business, 'paymentAllocations', { ...offset, createdAt }, now);
    }
    const known = listOf(business, 'customerDebtProjections').find((row) => row.customerId === customerId);
    const balance = {
      id: known?.id ?? generateUuid(),
      businessId: business.id,
      customerId,
      outstandingBalance: plan.outstandingBalance - plan.amount,
      creditBalance: plan.creditBalance - plan.amount,
      updatedAt: Math.max(now, (known?.updatedAt ?? 0) + 1),
    };
    writeRow(business, 'customerDebtProjections', balance, now);
  }
}

export function onHand(business: Business, variantId: string, locationId: string): number {
  return listOf(business, 'stockMovements')
    .filter((movement) => movement.variantId === variantId && movement.locationId === locationId)
    .reduce((sum, { quantityDelta }) => sum + quantityDelta, 0);
}

export function settleStock(business: Business, variantIds: Iterable<string>, now: number): void {
  const projections = listOf(business, 'stockAvailabilityProjections');
  const levels = listOf(business, 'stockOverviewLevels');
  const stores = listOf(business, 'stores');
  for (const variantId of new Set(variantIds)) {
    for (const { id: locationId } of listOf(business, 'stockLocations')) {
      const quantityOnHand = Math.max(0, onHand(business, variantId, locationId));
      const shop = stores.find(({ primaryStockLocationId }) => primaryStockLocationId === locationId);
      const level = levels.find((row) => row.variantId === variantId && row.locationId === locationId);
      if (quantityOnHand !== (level?.quantityOnHand ?? 0)) {
        const place = { storeId: (shop ?? stores[0])?.id, locationId, variantId };
        const id = level?.id ?? generateUuid();
        writeRow(business, 'stockOverviewLevels', { id, ...place, quantityOnHand }, now);
      }
      // What lies in a shop is counted for that shop, what lies in a warehouse for all.
      for (const { id: storeId } of shop ? [shop] : stores) {
        const known = projections.find(
          (row) => row.variantId === variantId && row.locationId === locationId && row.storeId === storeId,
        );
        if (known ? known.quantityOnHand === quantityOnHand : quantityOnHand === 0) continue;
        const id = known?.id ?? generateUuid();
        const place = { businessId: business.id, storeId, locationId, variantId };
        writeRow(
          business,
          'stockAvailabilityProjections',
          { id, ...place, quantityOnHand, updatedAt: now },
          now,
        );
      }
    }
  }
}
