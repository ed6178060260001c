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
import { type TransferDraft, transferDraftSchema } from '../records/transfer-drafts';
import { warehouseMapLevelSchema } from '../records/warehouse-map';
import { rejectRepeatedIds } from './collection-rules';
import { command, independent, nothing } from './command-kind';
import { collectLotRecordKeys, collectMovementRecordKeys, keys, type RecordKey } from './record-keys';
import { atCreation, atUpdate, deletes, upserts } from './row-changes';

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

function collectTransferRecordKeys({ lines }: TransferDraft): RecordKey[] {
  return lines.flatMap(({ variantId, fromLocationId, toLocationId }) => [
    ...keys('productVariants', [variantId]),
    ...keys('stockLocations', [fromLocationId, toLocationId]),
  ]);
}

export const stockCommands = {
  'transferDraft.upsert': command({
    payload: transferDraftUpsertPayloadSchema,
    rows: ({ draft }) => upserts('transferDrafts', [draft], atUpdate),
    creates: nothing,
    needs: ({ draft }) => collectTransferRecordKeys(draft),
    stores: ['draft.storeId'],
  }),
  'transferDraft.delete': command({
    payload: transferDraftDeletePayloadSchema,
    rows: ({ draftId, deletedAt }) => deletes('transferDrafts', [draftId], deletedAt),
    ...independent,
    stores: null,
  }),
  'transferDraft.execute': command({
    payload: transferDraftExecutePayloadSchema,
    rows: ({ draft, stockMovements }) => [
      ...upserts('transferDrafts', [draft], atUpdate),
      ...upserts('stockMovements', stockMovements, atCreation),
    ],
    creates: nothing,
    needs: ({ draft, stockMovements }) => [
      ...collectTransferRecordKeys(draft),
      ...collectMovementRecordKeys(stockMovements),
    ],
    stores: ['draft.storeId', 'stockMovements.storeId'],
  }),
  'location.createContainer': command({
    payload: locationCreateContainerPayloadSchema,
    rows: ({ location }, createdAt) => upserts('stockLocations', [location], createdAt),
    creates: ({ location }) => keys('stockLocations', [location.id]),
    needs: nothing,
    stores: null,
  }),
  'location.update': command({
    payload: locationUpdatePayloadSchema,
    rows: ({ location }, createdAt) => upserts('stockLocations', [location], createdAt),
    ...independent,
    stores: null,
  }),
  'location.setActive': command({
    payload: locationSetActivePayloadSchema,
    rows: ({ location }, createdAt) => upserts('stockLocations', [location], createdAt),
    ...independent,
    stores: null,
  }),
  'location.delete': command({
    payload: locationDeletePayloadSchema,
    rows: ({ locationId, mapLevelIds, deletedAt }) => [
      ...deletes('warehouseMapLevels', mapLevelIds, deletedAt),
      ...deletes('stockLocations', [locationId], deletedAt),
    ],
    ...independent,
    stores: null,
  }),
  'warehouseMap.saveLevel': command({
    payload: warehouseMapSaveLevelPayloadSchema,
    rows: ({ level }) => upserts('warehouseMapLevels', [level], atUpdate),
    creates: nothing,
    needs: ({ level: { locationId, cells } }) => [
      ...keys('stockLocations', [locationId]),
      ...keys(
        'productVariants',
        cells.flatMap(({ variantIds }) => variantIds),
      ),
    ],
    stores: null,
  }),
  'warehouseMap.deleteLevel': command({
    payload: warehouseMapDeleteLevelPayloadSchema,
    rows: ({ levelId, deletedAt }) => deletes('warehouseMapLevels', [levelId], deletedAt),
    ...independent,
    stores: null,
  }),
  'inventory.receive': command({
    payload: inventoryReceivePayloadSchema,
    rows: ({ lot, movement }) => [
      ...upserts('stockLots', [lot], atCreation),
      ...upserts('stockMovements', [movement], atCreation),
    ],
    creates: ({ lot }) => collectLotRecordKeys([lot]),
    needs: ({ movement }) => collectMovementRecordKeys([movement]),
    stores: ['movement.storeId'],
  }),
  'inventory.transfer': command({
    payload: inventoryTransferPayloadSchema,
    rows: ({ movements }) => upserts('stockMovements', movements, atCreation),
    creates: nothing,
    needs: ({ movements }) => collectMovementRecordKeys(movements),
    stores: ['initiatingStoreId', 'movements.storeId'],
  }),
  'inventory.adjust': command({
    payload: inventoryAdjustPayloadSchema,
    rows: ({ lot, movements }) => [
      ...upserts('stockLots', [lot], atCreation),
      ...upserts('stockMovements', movements, atCreation),
    ],
    creates: ({ lot }) => collectLotRecordKeys([lot]),
    needs: ({ movements }) => collectMovementRecordKeys(movements),
    stores: ['movements.storeId'],
  }),
};
