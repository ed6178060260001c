import { z } from 'zod';
import { addSchemaIssue } from '../text/schema-issues';
import {
  businessIdSchema,
  dayKeySchema,
  int32Max,
  linkedIdSchema,
  localAmountSchema,
  moneySchema,
  nonNegativeInt32Schema,
  optionalCategorySchema,
  optionalShortTextSchema,
  positiveInt32Schema,
  positiveLocalAmountSchema,
  record,
  safeIntegerSchema,
  signedQuantitySchema,
  timestampSchema,
  trimmedText,
  uuidSchema,
} from './fields';
import { procurementTextLimits, textLengthLimits } from './limits';

// Amounts in the supplier's currency or in dollars, and exchange rates, are scaled by 10,000; amounts in
// sum are whole.

export const supplierRegionSchema = z.enum(['china', 'bishkek']);
export type SupplierRegion = z.infer<typeof supplierRegionSchema>;

export const supplierCurrencySchema = z.enum(['CNY', 'KGS']);
export type SupplierCurrency = z.infer<typeof supplierCurrencySchema>;

export const purchaseModeSchema = z.enum(['operational', 'historical']);
export type PurchaseMode = z.infer<typeof purchaseModeSchema>;

export const cargoKindSchema = z.enum(['bag', 'press']);
export type CargoKind = z.infer<typeof cargoKindSchema>;

export const procurementCorrectionKindSchema = z.enum(['manual']);
export type ProcurementCorrectionKind = z.infer<typeof procurementCorrectionKindSchema>;

export const supplierPaymentKindSchema = z.enum(['payment', 'reversal']);
export type SupplierPaymentKind = z.infer<typeof supplierPaymentKindSchema>;

const noteSchema = trimmedText(procurementTextLimits.note).nullable();

export const supplierSchema = record(() => ({
  id: uuidSchema,
  businessId: businessIdSchema,
  name: trimmedText(procurementTextLimits.supplierName),
  searchText: trimmedText(textLengthLimits.text),
  region: supplierRegionSchema,
  currency: supplierCurrencySchema,
  isActive: z.boolean(),
  note: noteSchema,
  createdAt: timestampSchema,
  updatedAt: timestampSchema,
}));
export type Supplier = z.infer<typeof supplierSchema>;

export const purchaseSchema = record(() => ({
  id: uuidSchema,
  businessId: businessIdSchema,
  supplierId: uuidSchema,
  mode: purchaseModeSchema,
  orderedDayKey: dayKeySchema,
  orderedAt: timestampSchema,
  note: noteSchema,
  createdAt: timestampSchema,
  updatedAt: timestampSchema,
  closedAt: timestampSchema.nullable().default(null),
  estimatedArrivalDayKey: dayKeySchema.nullable().default(null),
  archivedAt: timestampSchema.nullable().default(null),
  archivedByUserId: linkedIdSchema,
  archiveReason: noteSchema.default(null),
})).superRefine((purchase, context) => {
  const { archivedAt, archivedByUserId, archiveReason } = purchase;
  if (
    (archivedAt === null) !== (archiveReason === null) ||
    (archivedAt === null && archivedByUserId !== null)
  ) {
    addSchemaIssue(context, 'purchase.archiveMissingMetadata', ['archivedAt']);
  }
  if (archivedAt === null) return;
  if (purchase.businessId && archivedByUserId === null) {
    addSchemaIssue(context, 'purchase.sharedArchiveMissingAuthor', ['archivedByUserId']);
  }
  if (archivedAt > purchase.updatedAt) {
    addSchemaIssue(context, 'purchase.archiveAfterUpdate', ['archivedAt']);
  }
});
export type Purchase = z.infer<typeof purchaseSchema>;

export const purchaseLineSchema = record(() => ({
  id: uuidSchema,
  businessId: businessIdSchema,
  purchaseId: uuidSchema,
  modelName: trimmedText(procurementTextLimits.productModelName),
  category: optionalCategorySchema,
  color: trimmedText(procurementTextLimits.color).nullable(),
  sizeRangeText: trimmedText(procurementTextLimits.sizeRangeText).nullable(),
  piecesPerPack: positiveInt32Schema,
  orderedQuantityPieces: positiveInt32Schema,
  orderedUnitPriceLocal: localAmountSchema,
  linkedProductId: linkedIdSchema,
  linkedVariantId: linkedIdSchema,
  note: noteSchema,
  createdAt: timestampSchema,
  updatedAt: timestampSchema,
})).superRefine((line, context) => {
  // The product of two safe integers can lie where doubles no longer tell neighbours apart.
  const total = BigInt(line.orderedQuantityPieces) * BigInt(line.orderedUnitPriceLocal);
  if (total > BigInt(Number.MAX_SAFE_INTEGER)) {
    addSchemaIssue(context, 'purchaseLine.totalOutOfRange', ['orderedUnitPriceLocal']);
  }
  if (line.linkedVariantId !== null && line.linkedProductId === null) {
    addSchemaIssue(context, 'purchaseLine.variantMissingProduct', ['linkedProductId']);
  }
});
export type PurchaseLine = z.infer<typeof purchaseLineSchema>;

export const procurementCargoSchema = record(() => ({
  id: uuidSchema,
  businessId: businessIdSchema,
  cargoKind: cargoKindSchema,
  label: optionalShortTextSchema,
  estimatedArrivalDayKey: dayKeySchema.nullable().default(null),
  totalCostUsd: localAmountSchema,
  note: noteSchema,
  createdAt: timestampSchema,
  updatedAt: timestampSchema,
}));
export type ProcurementCargo = z.infer<typeof procurementCargoSchema>;

export const procurementCargoItemSchema = record(() => ({
  id: uuidSchema,
  businessId: businessIdSchema,
  cargoId: uuidSchema,
  purchaseLineId: uuidSchema,
  allocatedQuantityPieces: nonNegativeInt32Schema,
  createdAt: timestampSchema,
  updatedAt: timestampSchema,
}));
export type ProcurementCargoItem = z.infer<typeof procurementCargoItemSchema>;

export const purchaseReceiptSchema = record(() => ({
  id: uuidSchema,
  businessId: businessIdSchema,
  purchaseId: uuidSchema,
  purchaseLineId: uuidSchema,
  cargoItemId: linkedIdSchema,
  receivedDayKey: dayKeySchema,
  receivedAt: timestampSchema,
  receivedQuantityPieces: positiveInt32Schema,
  receivedPackCount: nonNegativeInt32Schema,
  receivedLooseQuantity: nonNegativeInt32Schema,
  piecesPerPackSnapshot: positiveInt32Schema,
  actualUnitPriceLocal: localAmountSchema,
  cargoUsdPerUnit: localAmountSchema,
  usdToLocalRate: positiveLocalAmountSchema,
  usdToUzsRate: positiveLocalAmountSchema,
  cargoType: optionalShortTextSchema,
  weightText: optionalShortTextSchema,
  volumeText: optionalShortTextSchema,
  calculatedUnitCostUzs: moneySchema,
  finalUnitCostUzs: moneySchema,
  wholesalePriceUzs: moneySchema,
  retailPriceUzs: moneySchema,
  locationId: linkedIdSchema,
  productId: linkedIdSchema,
  variantId: linkedIdSchema,
  stockLotId: linkedIdSchema,
  stockMovementId: linkedIdSchema,
  note: noteSchema,
  createdAt: timestampSchema,
  voidedAt: timestampSchema.nullable().default(null),
})).superRefine((receipt, context) => {
  const { locationId, productId, variantId, stockLotId, stockMovementId } = receipt;
  const pieces =
    BigInt(receipt.receivedPackCount) * BigInt(receipt.piecesPerPackSnapshot) +
    BigInt(receipt.receivedLooseQuantity);
  if (pieces > BigInt(int32Max) || pieces !== BigInt(receipt.receivedQuantityPieces)) {
    addSchemaIssue(context, 'purchaseReceipt.quantityMismatch', ['receivedQuantityPieces']);
  }
  if ((productId === null) !== (variantId === null)) {
    addSchemaIssue(context, 'purchaseReceipt.partialProductLink', ['productId']);
  }
  if ((stockLotId === null) !== (stockMovementId === null)) {
    addSchemaIssue(context, 'purchaseReceipt.partialStockLink', ['stockLotId']);
  }
  if (stockLotId !== null && (locationId === null || productId === null || variantId === null)) {
    addSchemaIssue(context, 'purchaseReceipt.stockMissingReferences', ['locationId']);
  }
});
export type PurchaseReceipt = z.infer<typeof purchaseReceiptSchema>;

export const purchaseShortageSchema = record(() => ({
  id: uuidSchema,
  businessId: businessIdSchema,
  purchaseId: uuidSchema,
  purchaseLineId: uuidSchema,
  dayKey: dayKeySchema,
  shortageAt: timestampSchema,
  quantityPieces: positiveInt32Schema,
  note: noteSchema,
  createdAt: timestampSchema,
  voidedAt: timestampSchema.nullable().default(null),
}));
export type PurchaseShortage = z.infer<typeof purchaseShortageSchema>;

export const supplierPaymentSchema = record(() => ({
  id: uuidSchema,
  businessId: businessIdSchema,
  supplierId: uuidSchema,
  kind: supplierPaymentKindSchema.default('payment'),
  originalPaymentId: linkedIdSchema,
  dayKey: dayKeySchema,
  amountLocal: positiveLocalAmountSchema,
  note: noteSchema,
  createdAt: timestampSchema,
})).superRefine(({ id, kind, originalPaymentId }, context) => {
  if (kind === 'payment' && originalPaymentId !== null) {
    addSchemaIssue(context, 'supplierPayment.paymentHasOriginal', ['originalPaymentId']);
  }
  if (kind === 'reversal' && originalPaymentId === null) {
    addSchemaIssue(context, 'supplierPayment.reversalMissingOriginal', ['originalPaymentId']);
  }
  if (originalPaymentId === id) {
    addSchemaIssue(context, 'supplierPayment.selfReversal', ['originalPaymentId']);
  }
});
export type SupplierPayment = z.infer<typeof supplierPaymentSchema>;

export const procurementCorrectionSchema = record(() => ({
  id: uuidSchema,
  businessId: businessIdSchema,
  purchaseId: uuidSchema,
  purchaseLineId: uuidSchema,
  kind: procurementCorrectionKindSchema,
  dayKey: dayKeySchema,
  quantityDeltaPieces: signedQuantitySchema,
  amountLocalDelta: safeIntegerSchema,
  locationId: linkedIdSchema,
  variantId: linkedIdSchema,
  stockLotId: linkedIdSchema,
  note: noteSchema,
  createdAt: timestampSchema,
})).superRefine((correction, context) => {
  const { quantityDeltaPieces, amountLocalDelta, locationId, variantId, stockLotId } = correction;
  if (quantityDeltaPieces === 0 && amountLocalDelta === 0) {
    addSchemaIssue(context, 'procurementCorrection.noChange', ['quantityDeltaPieces']);
  }
  if (quantityDeltaPieces !== 0 && (locationId === null || variantId === null)) {
    addSchemaIssue(context, 'procurementCorrection.quantityMissingStock', ['locationId']);
  }
  if (quantityDeltaPieces === 0 && (locationId !== null || variantId !== null || stockLotId !== null)) {
    addSchemaIssue(context, 'procurementCorrection.amountHasStock', ['locationId']);
  }
  if (quantityDeltaPieces < 0 && stockLotId !== null) {
    addSchemaIssue(context, 'procurementCorrection.negativeHasNewLot', ['stockLotId']);
  }
});
export type ProcurementCorrection = z.infer<typeof procurementCorrectionSchema>;
