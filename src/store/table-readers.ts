import { Dexie, type IndexableType, type Table } from 'dexie';
import type { SyncedTable } from '../domain/commands/wire';
import type { AppSettings } from '../domain/records/app-settings';
import type { Expense } from '../domain/records/expenses';
import type { CustomerDebtProjection } from '../domain/records/projections';
import type { LocalPendingChange } from '../domain/records/sync';
import { posDatabase } from './database';
import { effectiveCustomerDebtProjections } from './debt-projections';
import { loadOverlayPendingChanges, loadRecordsWithOverlay } from './overlay';
import {
  mergeRecordsWithPendingChanges,
  type ParseRecord,
  selectRelevantPendingChanges,
} from './pending-changes';
import { distinctNonEmptyStrings, isNotVoided } from './record-lists';
import { recordSchemas, type TableRecords } from './record-schemas';
import { countRows, readAllRows, readRowsBetween, readRowsByIndex, readRowsByKeys } from './rows';

type PreloadedChanges = readonly LocalPendingChange[];

/** Reads a whole table as the user sees it: stored rows with the changes of waiting commands laid over. */
function tableReader<Name extends SyncedTable>(table: Name) {
  return (preloadedChanges?: PreloadedChanges): Promise<TableRecords[Name][]> =>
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
export const loadLocalSales = tableReader('sales');
export const loadLocalTransferDrafts = tableReader('transferDrafts');
export const loadLocalSaleLines = tableReader('saleLines');
export const loadLocalPayments = tableReader('payments');
export const loadLocalPaymentAllocations = tableReader('paymentAllocations');
export const loadLocalStockLocations = tableReader('stockLocations');
export const loadLocalStores = tableReader('stores');
export const loadLocalStoreLocationAccess = tableReader('storeLocationAccess');
export const loadLocalStoreStoragePreferences = tableReader('storeStoragePreferences');
export const loadLocalWarehouseMapLevels = tableReader('warehouseMapLevels');
export const loadLocalStockLots = tableReader('stockLots');
export const loadLocalStockMovements = tableReader('stockMovements');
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

// A lookup of so many values reads a large part of the table anyway, and one scan is faster than as many
// steps through an index.
const fullScanMinValues = 1000;
const fullScanTableShare = 0.7;

export async function readRecordsByIds<Row>(
  table: Table<Row, string>,
  ids: Iterable<unknown>,
): Promise<Row[]> {
  const keys = distinctNonEmptyStrings(ids);
  return keys.length === 0 ? [] : readRowsByKeys(table, keys);
}

/** In no particular order. */
export async function readRecordsWhereAnyOf<Row extends object>(
  table: Table<Row, string>,
  index: string,
  values: Iterable<unknown>,
): Promise<Row[]> {
  const wanted = distinctNonEmptyStrings(values);
  if (wanted.length === 0) return [];
  if (await isFullScanFaster(table, index, wanted.length)) {
    const admitted = new Set<unknown>(wanted);
    const rows = await readAllRows(table);
    return rows.filter((row) => admitted.has(Dexie.getByKeyPath(row, index)));
  }
  return readRowsByIndex(table, index, wanted);
}

async function isFullScanFaster<Row>(
  table: Table<Row, string>,
  index: string,
  valueCount: number,
): Promise<boolean> {
  const isCompound = index.startsWith('[');
  if (isCompound || valueCount < fullScanMinValues) return false;
  return valueCount >= fullScanTableShare * (await countRows(table));
}

/** Both bounds are included; a compound index takes lists as bounds. */
export function readRecordsBetween<Row>(
  table: Table<Row, string>,
  index: string,
  lower: IndexableType,
  upper: IndexableType,
): Promise<Row[]> {
  return readRowsBetween(table, index, lower, upper);
}

/**
 * Reads the records that a screen needs, as the user sees them. The pending changes must have been loaded
 * before this call, so that none is missed that the server confirms meanwhile.
 */
export async function loadRecordsWithPendingChanges<Row extends { id: string }>(input: {
  loadConfirmed: () => PromiseLike<Row[]>;
  pendingChanges: readonly LocalPendingChange[];
  table: SyncedTable;
  parseRecord: ParseRecord<Row>;
  isInScope: (record: Row) => boolean;
}): Promise<Row[]> {
  const { table, parseRecord, isInScope } = input;
  const confirmedRecords = await input.loadConfirmed();
  const pendingChanges = selectRelevantPendingChanges({
    existingRecords: confirmedRecords,
    pendingChanges: input.pendingChanges,
    table,
    parseRecord,
    includeUpsert: isInScope,
  });
  return mergeRecordsWithPendingChanges({ confirmedRecords, pendingChanges, table, parseRecord }).filter(
    isInScope,
  );
}

/** The records whose field holds one of the values, as the user sees them. */
export function loadRecordsWhere<Name extends SyncedTable>(
  table: Name,
  field: keyof TableRecords[Name] & string,
  values: Iterable<unknown>,
  pendingChanges: PreloadedChanges,
): Promise<TableRecords[Name][]> {
  const wanted = new Set(distinctNonEmptyStrings(values));
  const rows = posDatabase.table<TableRecords[Name], string>(table);
  return loadRecordsWithPendingChanges<TableRecords[Name]>({
    loadConfirmed: () =>
      field === 'id' ? readRecordsByIds(rows, wanted) : readRecordsWhereAnyOf(rows, field, wanted),
    pendingChanges,
    table,
    parseRecord: (payload) => recordSchemas[table].parse(payload),
    isInScope: (record) => wanted.has(String(record[field])),
  });
}
