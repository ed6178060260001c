import { Dexie, type Table } from 'dexie';
import type {
  LocalPendingChange,
  SyncEntityStatus,
  SyncMutation,
  SyncOutboxEntry,
  SyncSnapshotStageRecord,
  SyncSnapshotStageState,
  SyncState,
} from '../domain/commands/sync-records';
import type { AppSettings } from '../domain/records/app-settings';
import type { Customer } from '../domain/records/customers';
import type { Expense, ExpenseCategory } from '../domain/records/expenses';
import type { StockLocation } from '../domain/records/locations';
import type { Payment, PaymentAllocation } from '../domain/records/payments';
import type {
  ProcurementCargo,
  ProcurementCargoItem,
  ProcurementCorrection,
  Purchase,
  PurchaseLine,
  PurchaseReceipt,
  PurchaseShortage,
  Supplier,
  SupplierPayment,
} from '../domain/records/procurement';
import type { Product, ProductVariant } from '../domain/records/products';
import type {
  CustomerDebtProjection,
  CustomerPurchaseLine,
  CustomerPurchasePayment,
  CustomerPurchasePaymentAllocation,
  CustomerPurchaseSale,
  StockAvailabilityProjection,
  StockOverviewLevel,
  StockOverviewLocation,
  StockOverviewStore,
} from '../domain/records/projections';
import type { SaleDraft } from '../domain/records/sale-drafts';
import type { Sale, SaleLine, SaleLineLotAllocation } from '../domain/records/sales';
import type { AuthSession, LocalCurrentStoreContext, LocalDataOwner } from '../domain/records/session';
import type { BusinessStaffProfile } from '../domain/records/staff';
import type { StockLot, StockMovement } from '../domain/records/stock';
import type {
  BusinessMembershipStoreAssignment,
  MembershipStoreScopeEpoch,
  Store,
  StoreLocationAccess,
  StoreStoragePreference,
} from '../domain/records/stores';
import type { TransferDraft } from '../domain/records/transfer-drafts';
import type { WarehouseMapLevel } from '../domain/records/warehouse-map';
import { persistentStore } from '../platform/key-value-store';
import { rowJournal } from './row-journal';
import { declareLatestSchema, declareSchemaVersions, latestSchemaVersion } from './upgrades/schema-versions';

export const posDatabaseName = 'quillet-pos';

/** The version that the database on this device had when it was last opened. */
export const openedVersionKey = 'quillet:database-version';

export class PosDatabase extends Dexie {
  declare readonly products: Table<Product, string>;
  declare readonly productVariants: Table<ProductVariant, string>;
  declare readonly customers: Table<Customer, string>;
  declare readonly saleDrafts: Table<SaleDraft, string>;
  declare readonly transferDrafts: Table<TransferDraft, string>;
  declare readonly sales: Table<Sale, string>;
  declare readonly saleLines: Table<SaleLine, string>;
  declare readonly saleLineLotAllocations: Table<SaleLineLotAllocation, string>;
  declare readonly payments: Table<Payment, string>;
  declare readonly paymentAllocations: Table<PaymentAllocation, string>;
  declare readonly stockLocations: Table<StockLocation, string>;
  declare readonly warehouseMapLevels: Table<WarehouseMapLevel, string>;
  declare readonly stockLots: Table<StockLot, string>;
  declare readonly stockMovements: Table<StockMovement, string>;
  declare readonly expenses: Table<Expense, string>;
  declare readonly expenseCategories: Table<ExpenseCategory, string>;
  declare readonly suppliers: Table<Supplier, string>;
  declare readonly procurementCargoes: Table<ProcurementCargo, string>;
  declare readonly procurementCargoItems: Table<ProcurementCargoItem, string>;
  declare readonly purchases: Table<Purchase, string>;
  declare readonly purchaseLines: Table<PurchaseLine, string>;
  declare readonly purchaseReceipts: Table<PurchaseReceipt, string>;
  declare readonly purchaseShortages: Table<PurchaseShortage, string>;
  declare readonly supplierPayments: Table<SupplierPayment, string>;
  declare readonly procurementCorrections: Table<ProcurementCorrection, string>;
  declare readonly stores: Table<Store, string>;
  declare readonly storeLocationAccess: Table<StoreLocationAccess, string>;
  declare readonly storeStoragePreferences: Table<StoreStoragePreference, string>;
  declare readonly businessMembershipStoreAssignments: Table<BusinessMembershipStoreAssignment, string>;
  declare readonly membershipStoreScopeEpochs: Table<MembershipStoreScopeEpoch, string>;
  declare readonly customerDebtProjections: Table<CustomerDebtProjection, string>;
  declare readonly stockAvailabilityProjections: Table<StockAvailabilityProjection, string>;
  declare readonly appSettings: Table<AppSettings, string>;

  // Computed by the server for screens that look beyond the current store.
  declare readonly customerPurchaseSales: Table<CustomerPurchaseSale, string>;
  declare readonly customerPurchaseLines: Table<CustomerPurchaseLine, string>;
  declare readonly customerPurchasePayments: Table<CustomerPurchasePayment, string>;
  declare readonly customerPurchasePaymentAllocations: Table<CustomerPurchasePaymentAllocation, string>;
  declare readonly stockOverviewStores: Table<StockOverviewStore, string>;
  declare readonly stockOverviewLocations: Table<StockOverviewLocation, string>;
  declare readonly stockOverviewLevels: Table<StockOverviewLevel, string>;

  /** Keyed by `membershipId`, as the only table without an `id`. */
  declare readonly businessStaffProfiles: Table<BusinessStaffProfile, string>;

  // This device's own bookkeeping.
  declare readonly authSession: Table<AuthSession, string>;
  declare readonly syncState: Table<SyncState, string>;
  declare readonly syncMutations: Table<SyncMutation, string>;
  declare readonly localPendingChanges: Table<LocalPendingChange, string>;
  declare readonly localCurrentStoreContexts: Table<LocalCurrentStoreContext, string>;
  declare readonly localDataOwners: Table<LocalDataOwner, string>;
  declare readonly syncSnapshotStageRecords: Table<SyncSnapshotStageRecord, string>;
  declare readonly syncSnapshotStageState: Table<SyncSnapshotStageState, string>;

  // Without entries since version 10; the first now keeps the journal of changed rows.
  declare readonly syncOutbox: Table<SyncOutboxEntry, string>;
  declare readonly syncEntityStatus: Table<SyncEntityStatus, string>;

  constructor() {
    super(posDatabaseName);
    this.#declareTables();
    this.use(rowJournal);
    this.on('versionchange', ({ newVersion }) => {
      if (newVersion !== null) return this.#giveWay();
    });
  }

  #declareTables(): void {
    const latest = String(latestSchemaVersion);
    if (persistentStore.read(openedVersionKey) === latest) {
      declareLatestSchema(this, () => {
        persistentStore.remove(openedVersionKey);
        window.location.reload();
      });
    } else {
      declareSchemaVersions(this);
      this.on('ready', () => void persistentStore.write(openedVersionKey, latest));
    }
  }

  /**
   * A newer build in another window waits until this one lets go of the database. This build must not
   * touch the upgraded rows either, so it closes for good and starts again as the new one. The answer
   * `false` keeps Dexie from opening the database again in the meantime.
   */
  #giveWay(): false {
    this.close();
    window.location.reload();
    return false;
  }
}

/** The one database handle of this window. */
export const posDatabase = new PosDatabase();
