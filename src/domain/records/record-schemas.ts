import type { z } from 'zod';
import { appSettingsSchema } from './app-settings';
import { customerSchema } from './customers';
import { expenseCategorySchema, expenseSchema } from './expenses';
import { stockLocationSchema } from './locations';
import { paymentAllocationSchema, paymentSchema } from './payments';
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
} from './procurement';
import { productSchema, productVariantSchema } from './products';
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
} from './projections';
import { saleDraftSchema } from './sale-drafts';
import { saleLineLotAllocationSchema, saleLineSchema, saleSchema } from './sales';
import { stockLotSchema, stockMovementSchema } from './stock';
import {
  businessMembershipStoreAssignmentSchema,
  membershipStoreScopeEpochSchema,
  storeLocationAccessSchema,
  storeSchema,
  storeStoragePreferenceSchema,
} from './stores';
import { transferDraftSchema } from './transfer-drafts';
import { warehouseMapLevelSchema } from './warehouse-map';

/** Every table that a change may name; the last seven are read models that only the server writes. */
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
  stores: storeSchema,
  storeLocationAccess: storeLocationAccessSchema,
  storeStoragePreferences: storeStoragePreferenceSchema,
  businessMembershipStoreAssignments: businessMembershipStoreAssignmentSchema,
  membershipStoreScopeEpochs: membershipStoreScopeEpochSchema,
  customerDebtProjections: customerDebtProjectionSchema,
  stockAvailabilityProjections: stockAvailabilityProjectionSchema,
  warehouseMapLevels: warehouseMapLevelSchema,
  stockLots: stockLotSchema,
  stockMovements: stockMovementSchema,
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
export type TableRecords = { [Name in keyof typeof schemas]: z.infer<(typeof schemas)[Name]> };

export const recordSchemas: { readonly [Name in keyof TableRecords]: z.ZodType<TableRecords[Name]> } =
  schemas;
