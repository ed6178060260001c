import { z } from 'zod';
import {
  businessIdSchema,
  int32Schema,
  linkedIdSchema,
  moneySchema,
  nonNegativeInt32Schema,
  positiveInt32Schema,
  record,
  signedMoneySchema,
  timestampSchema,
  trimmedText,
  uuidSchema,
} from './fields';
import { textLengthLimits } from './limits';
import { locationKindSchema } from './locations';
import { paymentAllocationSchema, paymentSchema } from './payments';
import { saleLineSchema, saleSchema, saleStatusSchema, saleTypeSchema } from './sales';
import { storeColorSchema, storeNameSchema, storeStatusSchema } from './stores';

// What the server computes from records that this device may not hold.

export const customerDebtProjectionSchema = record(() => ({
  id: uuidSchema,
  businessId: businessIdSchema,
  customerId: uuidSchema,
  outstandingBalance: signedMoneySchema,
  creditBalance: moneySchema,
  updatedAt: timestampSchema,
}));
export type CustomerDebtProjection = z.infer<typeof customerDebtProjectionSchema>;

export const stockAvailabilityProjectionSchema = record(() => ({
  id: uuidSchema,
  businessId: businessIdSchema,
  storeId: linkedIdSchema,
  locationId: uuidSchema,
  variantId: uuidSchema,
  quantityOnHand: nonNegativeInt32Schema,
  /** The server's own key of the lot; it means nothing here. */
  opaqueLotKey: trimmedText(textLengthLimits.name).nullable().default(null),
  updatedAt: timestampSchema,
}));
export type StockAvailabilityProjection = z.infer<typeof stockAvailabilityProjectionSchema>;

// A customer's purchases in every store. Of stores that the member may not see, the server sends summaries.
// Readers know a full row by its amounts, so a summary keeps no members but its own.

export const customerPurchaseSaleSummarySchema = z.object({
  id: uuidSchema,
  storeId: linkedIdSchema,
  customerId: uuidSchema,
  status: saleStatusSchema,
  saleType: saleTypeSchema,
  finalizedAt: timestampSchema,
});
export type CustomerPurchaseSaleSummary = z.infer<typeof customerPurchaseSaleSummarySchema>;

export const customerPurchaseSaleSchema = z.union([saleSchema, customerPurchaseSaleSummarySchema]);
export type CustomerPurchaseSale = z.infer<typeof customerPurchaseSaleSchema>;

export const customerPurchaseLineSummarySchema = z.object({
  id: uuidSchema,
  storeId: linkedIdSchema,
  saleId: uuidSchema,
  variantId: uuidSchema,
  quantity: positiveInt32Schema,
});
export type CustomerPurchaseLineSummary = z.infer<typeof customerPurchaseLineSummarySchema>;

export const customerPurchaseLineSchema = z.union([saleLineSchema, customerPurchaseLineSummarySchema]);
export type CustomerPurchaseLine = z.infer<typeof customerPurchaseLineSchema>;

export const customerPurchasePaymentSchema = paymentSchema;
export type CustomerPurchasePayment = z.infer<typeof customerPurchasePaymentSchema>;

export const customerPurchasePaymentAllocationSchema = paymentAllocationSchema;
export type CustomerPurchasePaymentAllocation = z.infer<typeof customerPurchasePaymentAllocationSchema>;

// Stock of every store, for the overview.

export const stockOverviewStoreSchema = record(() => ({
  id: uuidSchema,
  name: storeNameSchema,
  color: storeColorSchema.default(null),
  status: storeStatusSchema,
  sortOrder: int32Schema,
  primaryStockLocationId: uuidSchema,
}));
export type StockOverviewStore = z.infer<typeof stockOverviewStoreSchema>;

export const stockOverviewLocationSchema = record(() => ({
  id: uuidSchema,
  label: trimmedText(textLengthLimits.short),
  kind: locationKindSchema,
  isActive: z.boolean(),
  sortOrder: int32Schema,
}));
export type StockOverviewLocation = z.infer<typeof stockOverviewLocationSchema>;

export const stockOverviewLevelSchema = record(() => ({
  id: uuidSchema,
  storeId: uuidSchema,
  locationId: uuidSchema,
  variantId: uuidSchema,
  quantityOnHand: nonNegativeInt32Schema,
}));
export type StockOverviewLevel = z.infer<typeof stockOverviewLevelSchema>;
