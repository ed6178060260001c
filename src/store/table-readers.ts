import type { Table } from 'dexie';
import type { SyncedTable } from '../domain/commands/change-records';
import type { LocalPendingChange } from '../domain/commands/sync-records';
import { type DayKey, isDayKeyInRange } from '../domain/format/days';
import type { AppSettings } from '../domain/records/app-settings';
import type { Expense } from '../domain/records/expenses';
import type { CustomerDebtProjection } from '../domain/records/projections';
import { recordSchemas, type TableRecords } from '../domain/records/record-schemas';
import type { BusinessStaffProfile } from '../domain/records/staff';
import type { StockMovement } from '../domain/records/stock';
import { posDatabase } from './database';
import { effectiveCustomerDebtProjections } from './debt-projections';
import { loadOverlayPendingChanges, loadRecordsWithOverlay, readIdsKnownOnlyHere } from './overlay';
import { asUserSees } from './pending-changes';
import { distinctNonEmptyStrings, isNotVoided, uniqueById } from './record-lists';
import { findRow, isTableCopied, readLargePart } from './row-copies';
import {
  countRows,
  isHeldInMemory,
  readAllRows,
  readRowsByIndex,
  readRowsByKeys,
  readRowsOfDays,
} from './rows';
import { type ProjectedStock, withLaterMovements } from './stock-balances';

type PreloadedChanges = readonly LocalPendingChange[];

/** Reads a whole table as the user sees it: stored rows with the changes of waiting commands laid over. */
export function tableReader<Name extends SyncedTable>(table: Name) {
  return (preloadedChanges?: PreloadedChanges): Promise<readonly TableRecords[Name][]> =>
    loadRecordsWithOverlay({
      table,
      loadConfirmed: () => readAllRows(posDatabase.table<TableRecords[Name], string>(table)),
      parseRecord: (payload) => recordSchemas[table].parse(payload),
      preloadedChanges,
    });
}

export const loadLocalProducts = tableReader('products');
export const loadLocalProductVariants = tableReader('productVariants');
export const loadLocalCustomers = tableReader('customers');
export const loadLocalSuppliers = tableReader('suppliers');
export const loadLocalProcurementCargoes = tableReader('procurementCargoes');
export const loadLocalProcurementCargoItems = tableReader('procurementCargoItems');
export const loadLocalPurchases = tableReader('purchases');
export const loadLocalPurchaseLines = tableReader('purchaseLines');
export const loadLocalPurchaseReceipts = tableReader('purchaseReceipts');
export const loadLocalPurchaseShortages = tableReader('purchaseShortages');
export const loadLocalSupplierPayments = tableReader('supplierPayments');
export const loadLocalProcurementCorrections = tableReader('procurementCorrections');
export const loadLocalTransferDrafts = tableReader('transferDrafts');
export const loadLocalStockLocations = tableReader('stockLocations');
export const loadLocalStores = tableReader('stores');
export const loadLocalStoreLocationAccess = tableReader('storeLocationAccess');
export const loadLocalStoreStoragePreferences = tableReader('storeStoragePreferences');
export const loadLocalWarehouseMapLevels = tableReader('warehouseMapLevels');
export const loadLocalExpenseCategories = tableReader('expenseCategories');

const loadLocalExpenses = tableReader('expenses');
const loadLocalAppSettingsRows = tableReader('appSettings');
const loadLocalDebtProjectionRows = tableReader('customerDebtProjections');

export async function loadLocalActiveExpenses(preloadedChanges?: PreloadedChanges): Promise<Expense[]> {
  return (await loadLocalExpenses(preloadedChanges)).filter(isNotVoided);
}

export async function loadLocalAppSettings(preloadedChanges?: PreloadedChanges): Promise<AppSettings | null> {
  const rows = await loadLocalAppSettingsRows(preloadedChanges);
  return rows.find(({ id }) => id === 'app') ?? null;
}

/** One projection for each customer, a pending one before a stored one. */
export async function loadLocalCustomerDebtProjections(
  preloadedChanges?: PreloadedChanges,
): Promise<CustomerDebtProjection[]> {
  const pendingChanges = preloadedChanges ?? (await loadOverlayPendingChanges());
  const projections = await loadLocalDebtProjectionRows(pendingChanges);
  return effectiveCustomerDebtProjections(projections, pendingChanges);
}

/** The names under which the members are shown; no command of this device changes them. */
export function loadBusinessStaffProfiles(): Promise<readonly BusinessStaffProfile[]> {
  return readAllRows(posDatabase.businessStaffProfiles);
}

/**
 * The server's own count of the stock, with what was moved here since and has not reached it: who sells without a
 * connection would else be told the morning's stock all day. Without variants, of all of them.
 */
export async function loadStockAvailabilityProjections(
  pendingChanges: PreloadedChanges,
  variantIds?: readonly string[],
): Promise<ProjectedStock[]> {
  const { stockAvailabilityProjections } = posDatabase;
  const projections = variantIds
    ? await readRecordsWhereAnyOf(stockAvailabilityProjections, 'variantId', variantIds)
    : await readAllRows(stockAvailabilityProjections);
  return withLaterMovements(projections, unsentMovements(pendingChanges, variantIds));
}

export function unsentMovements(
  pendingChanges: PreloadedChanges,
  variantIds?: readonly string[],
): StockMovement[] {
  const wanted = variantIds && new Set(variantIds);
  const isWanted = ({ variantId }: StockMovement) => !wanted || wanted.has(variantId);
  return asUserSees('stockMovements', [], pendingChanges, isWanted);
}

// One look for each of so many values takes longer than going through the whole table, when they are much of it.
const fullScanMinValues = 1000;
const fullScanTableShare = 0.4;
/** For a table that another screen has brought into memory. */
const copyScanMinValues = 50;

export async function readRecordsByIds<Row extends { id: string }>(
  table: Table<Row, string>,
  ids: Iterable<unknown>,
): Promise<Row[]> {
  const keys = distinctNonEmptyStrings(ids);
  if (keys.length === 0) return [];
  if (!(await isFullScanFaster(table, keys.length))) return readRowsByKeys(table, keys);
  const rows = await readAllRows(table);
  return keys.flatMap((key) => findRow(key, rows) ?? []);
}

/** In no particular order. Also finds what has no index, though not as fast. */
export async function readRecordsWhereAnyOf<Row extends object>(
  table: Table<Row, string>,
  field: string,
  values: Iterable<unknown>,
): Promise<Row[]> {
  const wanted = distinctNonEmptyStrings(values);
  if (wanted.length === 0) return [];
  if (!table.schema.idxByName[field] || (await isFullScanFaster(table, wanted.length))) {
    const admitted = new Set<unknown>(wanted);
    const rows = await readAllRows(table);
    return rows.filter((row) => admitted.has(Reflect.get(row, field)));
  }
  return readRowsByIndex(table, field, wanted);
}

async function isFullScanFaster<Row>(table: Table<Row, string>, valueCount: number): Promise<boolean> {
  if (valueCount >= copyScanMinValues && isHeldInMemory(table) && isTableCopied(table.name)) return true;
  return valueCount >= fullScanMinValues && valueCount >= fullScanTableShare * (await countRows(table));
}

/**
 * The records whose field holds one of the values, as the user sees them. The pending changes must have been loaded
 * before, so that none is missed that the server confirms meanwhile.
 */
export async function loadRecordsWhere<Name extends SyncedTable>(
  table: Name,
  field: keyof TableRecords[Name] & string,
  values: Iterable<unknown>,
  pendingChanges: PreloadedChanges,
): Promise<TableRecords[Name][]> {
  const wanted = new Set(distinctNonEmptyStrings(values));
  const rows = posDatabase.table<TableRecords[Name], string>(table);
  const confirmed =
    field === 'id'
      ? await readRecordsByIds(rows, wanted)
      : await readRecordsWhereAnyOf(rows, field, await withoutKnownOnlyHere(wanted, pendingChanges));
  return asUserSees(table, confirmed, pendingChanges, (record) => wanted.has(String(record[field])));
}

/** So few are looked for sooner than it is found out which of them need not be. */
const fewIds = 50;

/** After a day without a connection, to look for stored rows of what waits takes longer than all the rest. */
async function withoutKnownOnlyHere(
  ids: ReadonlySet<string>,
  pendingChanges: PreloadedChanges,
): Promise<Iterable<string>> {
  if (ids.size < fewIds) return ids;
  const idsKnownOnlyHere = await readIdsKnownOnlyHere(pendingChanges);
  return [...ids].filter((id) => !idsKnownOnlyHere.has(id));
}

/** All that was moved of these variants. Of a best seller that is thousands of rows a year. */
export async function loadVariantMovements(
  variantIds: readonly string[],
  pendingChanges: PreloadedChanges,
): Promise<StockMovement[]> {
  const confirmed = await readLargePart(posDatabase.stockMovements, {
    index: 'variantId',
    values: variantIds,
  });
  const wanted = new Set(variantIds);
  return asUserSees('stockMovements', confirmed, pendingChanges, ({ variantId }) => wanted.has(variantId));
}

/** The records that any of the fields leads to, each once: `{ customerId: [customerId], saleId: saleIds }`. */
export async function loadRecordsWhereEither<Name extends SyncedTable>(
  table: Name,
  valuesByField: { [Field in keyof TableRecords[Name] & string]?: Iterable<unknown> },
  pendingChanges: PreloadedChanges,
): Promise<TableRecords[Name][]> {
  const fields = Object.keys(valuesByField) as (keyof TableRecords[Name] & string)[];
  const found = await Promise.all(
    fields.map((field) => loadRecordsWhere(table, field, valuesByField[field] ?? [], pendingChanges)),
  );
  return uniqueById(found.flat());
}

/** The records of the days from the first to the last, both included, as the user sees them. */
export async function loadRecordsBetween<Name extends 'sales' | 'payments' | 'expenses'>(
  table: Name,
  firstDay: DayKey,
  lastDay: DayKey,
  pendingChanges: PreloadedChanges,
): Promise<TableRecords[Name][]> {
  const rows = posDatabase.table<TableRecords[Name], string>(table);
  const confirmed = await readRowsOfDays(rows, firstDay, lastDay);
  return asUserSees(table, confirmed, pendingChanges, ({ dayKey }) =>
    isDayKeyInRange(dayKey, firstDay, lastDay),
  );
}
