import { z } from 'zod';
import { userRoleSchema } from '../records/app-settings';
import {
  dayKeySchema,
  localAmountSchema,
  moneySchema,
  nonNegativeInt32Schema,
  optionalTextSchema,
  positiveInt32Schema,
  positiveLocalAmountSchema,
  record,
  timestampSchema,
  uuidSchema,
} from '../records/fields';

// The desktop client of the same server attaches the request that it made to some commands. This client
// never does, but must read such commands.

const intentFields = {
  version: z.literal(1),
  intentId: uuidSchema,
  businessId: uuidSchema,
  userId: uuidSchema,
  createdAt: timestampSchema,
  membershipId: uuidSchema.nullable(),
  role: userRoleSchema,
};

export const productDesktopIntentSourceSchema = z.enum(['product-form', 'product-import']);
export type ProductDesktopIntentSource = z.infer<typeof productDesktopIntentSourceSchema>;

export const productDesktopIntentSchema = record(() => ({
  ...intentFields,
  storeId: uuidSchema,
  requestJson: z.string().min(1).max(250_000),
  source: productDesktopIntentSourceSchema,
  groupKey: z.string().min(1).max(400).nullable(),
  rowCount: positiveInt32Schema,
  createdProduct: z.boolean(),
}));
export type ProductDesktopIntent = z.infer<typeof productDesktopIntentSchema>;

export const ledgerDesktopIntentSourceSchema = z.enum(['settlement', 'customer-debt', 'expense']);
export type LedgerDesktopIntentSource = z.infer<typeof ledgerDesktopIntentSourceSchema>;

export const ledgerDesktopIntentSchema = record(() => ({
  ...intentFields,
  storeId: uuidSchema.nullable(),
  source: ledgerDesktopIntentSourceSchema,
  requestJson: z.string().min(1).max(10_000),
}));
export type LedgerDesktopIntent = z.infer<typeof ledgerDesktopIntentSchema>;

export const saleDesktopIntentSchema = record(() => ({
  ...intentFields,
  storeId: uuidSchema,
  requestJson: z.string().min(1).max(100_000),
}));
export type SaleDesktopIntent = z.infer<typeof saleDesktopIntentSchema>;

export const purchaseReceiveDesktopIntentSchema = record(() => ({
  receiptId: uuidSchema,
  purchaseId: uuidSchema,
  purchaseLineId: uuidSchema,
  cargoItemId: uuidSchema.nullable(),
  receivedDayKey: dayKeySchema,
  receivedQuantityPieces: positiveInt32Schema,
  receivedPackCount: nonNegativeInt32Schema,
  receivedLooseQuantity: nonNegativeInt32Schema,
  actualUnitPriceLocal: localAmountSchema,
  cargoUsdPerUnit: localAmountSchema,
  usdToLocalRate: positiveLocalAmountSchema,
  usdToUzsRate: positiveLocalAmountSchema,
  wholesalePriceUzs: moneySchema,
  retailPriceUzs: moneySchema,
  manualFinalUnitCostUzs: moneySchema.nullable(),
  locationId: uuidSchema.nullable(),
  existingProductId: uuidSchema.nullable(),
  existingVariantId: uuidSchema.nullable(),
  note: optionalTextSchema,
}));
export type PurchaseReceiveDesktopIntent = z.infer<typeof purchaseReceiveDesktopIntentSchema>;
