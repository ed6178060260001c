import type { z } from 'zod';
import type { SyncedTable } from '../domain/commands/wire';
import { appSettingsSchema } from '../domain/records/app-settings';
import { customerSchema } from '../domain/records/customers';
import { expenseCategorySchema, expenseSchema } from '../domain/records/expenses';
import { stockLocationSchema } from '../domain/records/locations';
import { paymentAllocationSchema, paymentSchema } from '../domain/records/payments';
import {
  procurementCargoItemSchema,
  procurementCargoSchema,
  procurementCorrectionSchema,
  purchaseLineSchema,
  purchaseReceiptSchema,
  purchaseSchema,
  purchaseShortageSchema,
  supplierPaymentSchema,
  supplierSchema,
} from '../domain/records/procurement';
import { productSchema, productVariantSchema } from '../domain/records/products';
import {
  customerDebtProjectionSchema,
  customerPurchaseLineSchema,
  customerPurchasePaymentAllocationSchema,
  customerPurchasePaymentSchema,
  customerPurchaseSaleSchema,
  stockAvailabilityProjectionSchema,
  stockOverviewLevelSchema,
  stockOverviewLocationSchema,
  stockOverviewStoreSchema,
} from '../domain/records/projections';
import { saleDraftSchema } from '../domain/records/sale-drafts';
import { saleLineLotAllocationSchema, saleLineSchema, saleSchema } from '../domain/records/sales';
import { stockLotSchema, stockMovementSchema } from '../domain/records/stock';
import {
  businessMembershipStoreAssignmentSchema,
  membershipStoreScopeEpochSchema,
  storeLocationAccessSchema,
  storeSchema,
  storeStoragePreferenceSchema,
} from '../domain/records/stores';
import { transferDraftSchema } from '../domain/records/transfer-drafts';
import { warehouseMapLevelSchema } from '../domain/records/warehouse-map';

const schemas = {
  products: productSchema,
  productVariants: productVariantSchema,
  customers: customerSchema,
  saleDrafts: saleDraftSchema,
  transferDrafts: transferDraftSchema,
  sales: saleSchema,
  saleLines: saleLineSchema,
  saleLineLotAllocations: saleLineLotAllocationSchema,
  payments: paymentSchema,
  paymentAllocations: paymentAllocationSchema,
  stockLocations: stockLocationSchema,
  warehouseMapLevels: warehouseMapLevelSchema,
  stockLots: stockLotSchema,
  stockMovements: stockMovementSchema,
  stores: storeSchema,
  storeLocationAccess: storeLocationAccessSchema,
  storeStoragePreferences: storeStoragePreferenceSchema,
  businessMembershipStoreAssignments: businessMembershipStoreAssignmentSchema,
  membershipStoreScopeEpochs: membershipStoreScopeEpochSchema,
  customerDebtProjections: customerDebtProjectionSchema,
  stockAvailabilityProjections: stockAvailabilityProjectionSchema,
  expenses: expenseSchema,
  expenseCategories: expenseCategorySchema,
  suppliers: supplierSchema,
  procurementCargoes: procurementCargoSchema,
  procurementCargoItems: procurementCargoItemSchema,
  purchases: purchaseSchema,
  purchaseLines: purchaseLineSchema,
  purchaseReceipts: purchaseReceiptSchema,
  purchaseShortages: purchaseShortageSchema,
  supplierPayments: supplierPaymentSchema,
  procurementCorrections: procurementCorrectionSchema,
  appSettings: appSettingsSchema,
  customerPurchaseSales: customerPurchaseSaleSchema,
  customerPurchaseLines: customerPurchaseLineSchema,
  customerPurchasePayments: customerPurchasePaymentSchema,
  customerPurchasePaymentAllocations: customerPurchasePaymentAllocationSchema,
  stockOverviewStores: stockOverviewStoreSchema,
  stockOverviewLocations: stockOverviewLocationSchema,
  stockOverviewLevels: stockOverviewLevelSchema,
};

/** The record type of each table that a change may name. */
export type TableRecords = { [Name in SyncedTable]: z.infer<(typeof schemas)[Name]> };

export const recordSchemas: { readonly [Name in SyncedTable]: z.ZodType<TableRecords[Name]> } = schemas;
