import { z } from 'zod';
import {
  nonNegativeInt32Schema,
  nonNegativeSafeIntegerSchema,
  payload,
  record,
  timestampSchema,
  uuidSchema,
} from '../records/fields';
import { collectionSizeLimits } from '../records/limits';
import { stockLocationSchema } from '../records/locations';
import { productVariantSchema } from '../records/products';
import { stockLotSchema, stockMovementSchema } from '../records/stock';
import { transferDraftSchema } from '../records/transfer-drafts';
import { warehouseMapLevelSchema } from '../records/warehouse-map';
import { rejectRepeatedIds } from './collection-rules';

export const transferDraftUpsertPayloadSchema = payload(() => ({ draft: transferDraftSchema }));
export type TransferDraftUpsertPayload = z.infer<typeof transferDraftUpsertPayloadSchema>;

export const transferDraftDeletePayloadSchema = payload(() => ({
  draftId: uuidSchema,
  deletedAt: timestampSchema,
}));
export type TransferDraftDeletePayload = z.infer<typeof transferDraftDeletePayloadSchema>;

export const transferDraftExecutePayloadSchema = payload(() => ({
  draft: transferDraftSchema,
  stockMovements: z.array(stockMovementSchema).max(collectionSizeLimits.transferDraftMovements).default([]),
})).superRefine((executed, context) => {
  if (executed.stockMovements.length === 1) {
    context.addIssue({
      code: 'custom',
      message: 'Transfer draft execution requires paired movements or server allocation.',
      path: ['stockMovements'],
    });
  }
  rejectRepeatedIds(context, executed, 'stockMovements');
});
export type TransferDraftExecutePayload = z.infer<typeof transferDraftExecutePayloadSchema>;

export const newContainerLocationSchema = record(() => ({
  ...stockLocationSchema.unwrap().shape,
  sortOrder: nonNegativeSafeIntegerSchema,
}));
export type NewContainerLocation = z.infer<typeof newContainerLocationSchema>;

export const locationCreateContainerPayloadSchema = payload(() => ({
  location: newContainerLocationSchema,
  storeId: uuidSchema.nullish(),
}));
export type LocationCreateContainerPayload = z.infer<typeof locationCreateContainerPayloadSchema>;

export const locationUpdatePayloadSchema = payload(() => ({ location: stockLocationSchema }));
export type LocationUpdatePayload = z.infer<typeof locationUpdatePayloadSchema>;

export const locationSetActivePayloadSchema = payload(() => ({ location: stockLocationSchema }));
export type LocationSetActivePayload = z.infer<typeof locationSetActivePayloadSchema>;

export const locationDeletePayloadSchema = payload(() => ({
  locationId: uuidSchema,
  mapLevelIds: z.array(uuidSchema).max(collectionSizeLimits.mapLevels).default([]),
  deletedAt: timestampSchema,
})).superRefine((deletion, context) => rejectRepeatedIds(context, deletion, 'mapLevelIds'));
export type LocationDeletePayload = z.infer<typeof locationDeletePayloadSchema>;

export const warehouseMapSaveLevelPayloadSchema = payload(() => ({ level: warehouseMapLevelSchema }));
export type WarehouseMapSaveLevelPayload = z.infer<typeof warehouseMapSaveLevelPayloadSchema>;

export const warehouseMapDeleteLevelPayloadSchema = payload(() => ({
  levelId: uuidSchema,
  deletedAt: timestampSchema,
}));
export type WarehouseMapDeleteLevelPayload = z.infer<typeof warehouseMapDeleteLevelPayloadSchema>;

export const inventoryReceivePayloadSchema = payload(() => ({
  variant: productVariantSchema,
  lot: stockLotSchema,
  movement: stockMovementSchema,
}));
export type InventoryReceivePayload = z.infer<typeof inventoryReceivePayloadSchema>;

export const inventoryTransferPayloadSchema = payload(() => ({
  initiatingStoreId: uuidSchema.nullish(),
  movements: z.array(stockMovementSchema).min(2).max(collectionSizeLimits.transferMovements),
})).superRefine((transfer, context) => rejectRepeatedIds(context, transfer, 'movements'));
export type InventoryTransferPayload = z.infer<typeof inventoryTransferPayloadSchema>;

export const inventoryAdjustPayloadSchema = payload(() => ({
  observedOnHand: nonNegativeInt32Schema.optional(),
  lot: stockLotSchema.nullable(),
  movements: z.array(stockMovementSchema).min(1).max(collectionSizeLimits.accountingMovements),
})).superRefine((adjustment, context) => rejectRepeatedIds(context, adjustment, 'movements'));
export type InventoryAdjustPayload = z.infer<typeof inventoryAdjustPayloadSchema>;
