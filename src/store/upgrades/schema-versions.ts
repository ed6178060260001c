import type { Dexie, Transaction } from 'dexie';
import {
  clearStagedSnapshot,
  fillMissingFields,
  queueOutboxCommands,
  reduceRolesToOwnerAndSeller,
} from './bookkeeping-steps';
import { collectProductColors, fillSearchTexts, rebuildCatalogue } from './catalogue-steps';
import {
  addVoidFieldsAndPaymentKinds,
  allocatePayments,
  cleanColorNotes,
  dropNicknamesAndAddSaleOrigins,
  restoreHistoricalSubtotals,
} from './sale-steps';
import { openStockLots } from './stock-steps';

interface SchemaVersion {
  version: number;
  /** The tables that this version adds or declares anew: primary key first, then every index. */
  tables?: Record<string, string>;
  upgrade?: (transaction: Transaction) => Promise<void>;
}

/** Devices in use hold databases of every age, so an entry never changes. Versions 12, 14 and 16 changed nothing. */
const schemaVersions: readonly SchemaVersion[] = [
  {
    version: 1,
    tables: {
      products: 'id, modelName, searchText, updatedAt',
      productVariants: 'id, productId, [productId+color+size], isActive, updatedAt',
      customers: 'id, name, searchText, updatedAt',
      saleDrafts: 'id, status, dayKey, updatedAt, customerId',
      sales: 'id, status, dayKey, customerId, finalizedAt, [dayKey+finalizedAt]',
      saleLines: 'id, saleId, variantId',
      payments: 'id, saleId, dayKey, createdAt, [dayKey+createdAt], method',
      stockMovements: 'id, variantId, dayKey, createdAt, [variantId+createdAt], movementType, refSaleId',
      appSettings: 'id, updatedAt',
    },
  },
  {
    version: 2,
    tables: {
      products: 'id, modelName, searchText, category, updatedAt',
      productVariants: 'id, productId, variantKey, [productId+variantKey], searchText, isActive, updatedAt',
    },
    upgrade: rebuildCatalogue,
  },
  {
    version: 3,
    tables: {
      payments:
        'id, saleId, customerId, dayKey, createdAt, [dayKey+createdAt], method, [customerId+createdAt]',
      paymentAllocations: 'id, paymentId, saleId, createdAt, [paymentId+saleId], [saleId+createdAt]',
    },
    upgrade: allocatePayments,
  },
  {
    version: 4,
    tables: {
      sales: 'id, status, dayKey, customerId, finalizedAt, [dayKey+finalizedAt], voidedBySaleId, voidsSaleId',
      payments:
        'id, saleId, customerId, dayKey, createdAt, [dayKey+createdAt], method, kind, [customerId+createdAt]',
    },
    upgrade: addVoidFieldsAndPaymentKinds,
  },
  {
    version: 5,
    tables: {
      saleLineLotAllocations: 'id, saleLineId, lotId, [saleLineId+lotId], [lotId+saleLineId]',
      stockLocations: 'id, key, kind, isActive, sortOrder',
      stockLots: 'id, variantId, createdAt, [variantId+createdAt]',
      stockMovements:
        'id, variantId, locationId, lotId, dayKey, createdAt, [variantId+createdAt], [variantId+locationId], [locationId+createdAt], movementType, refSaleId, transferGroupId',
    },
    upgrade: openStockLots,
  },
  {
    version: 6,
    tables: {
      authSession: 'id, user.id, expiresAt',
      syncState: 'id, lastCursor, lastSyncAt, status',
      syncOutbox: 'id, status, updatedAt, createdAt',
      syncEntityStatus: 'id, state, updatedAt',
    },
    upgrade: reduceRolesToOwnerAndSeller,
  },
  {
    version: 7,
    tables: {
      sales:
        'id, status, originType, dayKey, customerId, finalizedAt, [dayKey+finalizedAt], voidedBySaleId, voidsSaleId',
    },
    upgrade: dropNicknamesAndAddSaleOrigins,
  },
  { version: 8, upgrade: collectProductColors },
  { version: 9, upgrade: restoreHistoricalSubtotals },
  {
    version: 10,
    tables: {
      syncMutations:
        'id, status, createdAt, updatedAt, nextRetryAt, ackedAt, confirmedAt, userId, [status+createdAt], [status+nextRetryAt]',
      localPendingChanges:
        'id, mutationId, table, recordId, createdAt, [mutationId+changeIndex], [table+recordId]',
    },
    upgrade: queueOutboxCommands,
  },
  {
    version: 11,
    tables: {
      expenses: 'id, categoryId, businessId, dayKey, createdAt, [dayKey+createdAt], [businessId+dayKey]',
      expenseCategories: 'id, businessId, label, isActive, sortOrder, updatedAt',
    },
  },
  { version: 13, upgrade: fillMissingFields('customers', { deletedAt: null }) },
  {
    version: 15,
    tables: {
      suppliers: 'id, businessId, name, searchText, isActive, updatedAt',
      purchases:
        'id, businessId, supplierId, orderedDayKey, orderedAt, updatedAt, closedAt, [supplierId+orderedAt]',
      purchaseLines:
        'id, businessId, purchaseId, linkedVariantId, createdAt, [purchaseId+createdAt], [purchaseId+linkedVariantId]',
      purchaseReceipts:
        'id, businessId, purchaseId, purchaseLineId, variantId, receivedDayKey, receivedAt, [purchaseLineId+receivedAt], [purchaseId+receivedAt], [variantId+receivedAt]',
      purchaseShortages:
        'id, businessId, purchaseId, purchaseLineId, dayKey, shortageAt, [purchaseLineId+shortageAt], [purchaseId+shortageAt]',
      supplierPayments:
        'id, businessId, supplierId, dayKey, createdAt, [supplierId+createdAt], [dayKey+createdAt]',
      procurementCorrections:
        'id, businessId, purchaseId, purchaseLineId, dayKey, createdAt, variantId, [purchaseLineId+createdAt], [purchaseId+createdAt]',
    },
  },
  {
    version: 17,
    tables: {
      purchaseReceipts:
        'id, businessId, purchaseId, purchaseLineId, variantId, receivedDayKey, receivedAt, voidedAt, [purchaseLineId+receivedAt], [purchaseId+receivedAt], [variantId+receivedAt]',
    },
  },
  {
    version: 18,
    tables: {
      purchaseReceipts:
        'id, businessId, purchaseId, purchaseLineId, cargoItemId, variantId, receivedDayKey, receivedAt, voidedAt, [purchaseLineId+receivedAt], [purchaseId+receivedAt], [variantId+receivedAt], [cargoItemId+receivedAt]',
      procurementCargoes:
        'id, businessId, cargoKind, estimatedArrivalDayKey, updatedAt, createdAt, [cargoKind+estimatedArrivalDayKey]',
      procurementCargoItems:
        'id, businessId, cargoId, purchaseLineId, updatedAt, createdAt, [cargoId+createdAt], [purchaseLineId+createdAt]',
    },
  },
  { version: 19, upgrade: fillMissingFields('productVariants', { piecesPerPack: null }) },
  {
    version: 20,
    tables: {
      warehouseMapLevels: 'id, locationId, sortOrder, updatedAt',
    },
  },
  { version: 21, upgrade: fillSearchTexts },
  {
    version: 22,
    tables: {
      saleDrafts: 'id, status, dayKey, updatedAt, customerId, storeId, [storeId+dayKey]',
      sales:
        'id, status, originType, dayKey, customerId, finalizedAt, storeId, [dayKey+finalizedAt], [storeId+dayKey], voidedBySaleId, voidsSaleId',
      saleLines: 'id, saleId, variantId, storeId, [storeId+saleId]',
      saleLineLotAllocations:
        'id, saleLineId, lotId, storeId, [saleLineId+lotId], [lotId+saleLineId], [storeId+saleLineId]',
      payments:
        'id, saleId, customerId, dayKey, createdAt, storeId, [dayKey+createdAt], [storeId+dayKey], method, kind, [customerId+createdAt]',
      paymentAllocations:
        'id, paymentId, saleId, createdAt, storeId, [paymentId+saleId], [saleId+createdAt], [storeId+saleId]',
      stockMovements:
        'id, variantId, locationId, lotId, dayKey, createdAt, storeId, [variantId+createdAt], [variantId+locationId], [locationId+createdAt], [storeId+createdAt], movementType, refSaleId, transferGroupId',
      expenses:
        'id, categoryId, businessId, storeId, dayKey, createdAt, [dayKey+createdAt], [businessId+dayKey], [storeId+dayKey]',
      stores: 'id, businessId, status, sortOrder, primaryStockLocationId, [businessId+status]',
      storeLocationAccess: 'id, businessId, storeId, locationId, [storeId+locationId], [businessId+storeId]',
      storeStoragePreferences:
        'id, businessId, storeId, locationId, priority, isQuickAccess, [storeId+priority], [storeId+locationId]',
      businessMembershipStoreAssignments:
        'id, businessId, membershipId, storeId, isActive, [membershipId+isActive], [businessId+membershipId], [storeId+isActive]',
      membershipStoreScopeEpochs:
        'id, businessId, membershipId, scopeEpoch, updatedAt, [businessId+membershipId]',
      customerDebtProjections: 'id, businessId, customerId, updatedAt, [businessId+customerId]',
      stockAvailabilityProjections:
        'id, businessId, storeId, locationId, variantId, updatedAt, [locationId+variantId], [storeId+variantId]',
    },
  },
  {
    version: 23,
    tables: {
      localCurrentStoreContexts:
        'id, businessId, membershipId, deviceId, storeId, scopeEpoch, updatedAt, [businessId+membershipId+deviceId]',
    },
  },
  {
    version: 24,
    tables: {
      transferDrafts: 'id, status, storeId, updatedAt, deletedAt, [storeId+status]',
    },
  },
  { version: 25, upgrade: cleanColorNotes },
  {
    version: 26,
    tables: {
      localDataOwners: 'id, userId, businessId, updatedAt',
    },
  },
  {
    version: 27,
    tables: {
      syncSnapshotStageRecords:
        'id, snapshotId, pageIndex, [snapshotId+pageIndex], [snapshotId+pageIndex+changeIndex]',
      syncSnapshotStageState: 'id, snapshotId, userId, businessId, membershipId, updatedAt',
    },
  },
  { version: 28, upgrade: fillMissingFields('purchaseShortages', { voidedAt: null }) },
  { version: 29, upgrade: fillMissingFields('expenses', { voidedAt: null }) },
  {
    version: 30,
    tables: {
      syncSnapshotStageRecords:
        'id, snapshotId, pageIndex, [snapshotId+pageIndex], [snapshotId+pageIndex+chunkIndex]',
    },
    upgrade: clearStagedSnapshot,
  },
  {
    version: 31,
    tables: {
      businessStaffProfiles: 'membershipId, userId, updatedAt',
    },
  },
  {
    version: 32,
    upgrade: fillMissingFields('supplierPayments', { kind: 'payment', originalPaymentId: null }),
  },
  {
    version: 33,
    upgrade: fillMissingFields('purchases', {
      archivedAt: null,
      archivedByUserId: null,
      archiveReason: null,
    }),
  },
  {
    version: 34,
    tables: {
      customerPurchaseSales: 'id, customerId, storeId',
      customerPurchaseLines: 'id, saleId, storeId',
    },
  },
  {
    version: 35,
    tables: {
      stockOverviewStores: 'id',
      stockOverviewLocations: 'id',
      stockOverviewLevels: 'id, variantId, storeId',
    },
  },
  {
    version: 36,
    tables: {
      customerPurchasePayments: 'id, customerId, saleId, storeId',
      customerPurchasePaymentAllocations: 'id, paymentId, saleId, storeId',
    },
  },
];

export const latestSchemaVersion = Math.max(...schemaVersions.map(({ version }) => version));

/** Declares the database's history; `upTo` gives it the form that an older build left on a device. */
export function declareSchemaVersions(database: Dexie, upTo = latestSchemaVersion): void {
  for (const { version, tables, upgrade } of schemaVersions) {
    if (version > upTo) return;
    const declared = database.version(version).stores(tables ?? {});
    if (upgrade) declared.upgrade(upgrade);
  }
}

/**
 * Declares today's tables alone, for a database that is known to have them: the whole history takes a cheap phone
 * almost half a second at every start. Should the database be older after all, it stays as it is.
 */
export function declareLatestSchema(database: Dexie, onOlderDatabase: () => void): void {
  const tables = Object.assign({}, ...schemaVersions.map((entry) => entry.tables));
  database
    .version(latestSchemaVersion)
    .stores(tables)
    .upgrade(() => {
      onOlderDatabase();
      throw new Error('База данных старше, чем ожидалось. Приложение откроется заново.');
    });
}
