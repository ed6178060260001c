import { z } from 'zod';
import {
  limitCombinedCollectionSize,
  limitRecordKeyCount,
  payload,
  record,
  rejectDuplicateIdentifiers,
  timestampSchema,
  uuidSchema,
} from '../records/fields';
import { collectionSizeLimits } from '../records/limits';
import {
  procurementCorrectionSchema,
  purchaseLineSchema,
  purchaseReceiptSchema,
} from '../records/procurement';
import { type ProductVariant, productSchema, productVariantSchema } from '../records/products';
import { saleDraftSchema } from '../records/sale-drafts';
import { saleLineSchema } from '../records/sales';
import { stockLotSchema, stockMovementSchema } from '../records/stock';
import { warehouseMapLevelSchema } from '../records/warehouse-map';
import type { ChangeRecord } from './change-records';
import { baseTimesSchema, rejectRepeatedIds } from './collection-rules';
import { command, independent, nothing } from './command-kind';
import { type ProductDesktopIntent, productDesktopIntentSchema } from './desktop-intents';
import { collectLotRecordKeys, keys, type RecordKey } from './record-keys';
import { deletes, upserts } from './row-changes';

const savedVariantsSchema = z.array(productVariantSchema).min(1).max(collectionSizeLimits.productVariants);

export const productUpsertPayloadSchema = payload(() => ({ product: productSchema }));
export type ProductUpsertPayload = z.infer<typeof productUpsertPayloadSchema>;

export const productSavePayloadSchema = payload(() => ({
  product: productSchema,
  variants: savedVariantsSchema,
  baseVariantUpdatedAts: baseTimesSchema,
})).superRefine(checkSavedVariants);
export type ProductSavePayload = z.infer<typeof productSavePayloadSchema>;

function checkSavedVariants(
  saved: { readonly variants: readonly ProductVariant[]; readonly baseVariantUpdatedAts: object },
  context: z.RefinementCtx,
): void {
  rejectRepeatedIds(context, saved, 'variants');
  limitRecordKeyCount(context, saved.baseVariantUpdatedAts, collectionSizeLimits.productVariants, [
    'baseVariantUpdatedAts',
  ]);
}

export const productInitialStockEntrySchema = record(() => ({
  lot: stockLotSchema,
  movement: stockMovementSchema,
}));
export type ProductInitialStockEntry = z.infer<typeof productInitialStockEntrySchema>;

export const productSaveWithInitialStockPayloadSchema = payload(() => ({
  product: productSchema,
  variants: savedVariantsSchema,
  baseVariantUpdatedAts: baseTimesSchema,
  initialStock: z.array(productInitialStockEntrySchema).max(collectionSizeLimits.productVariants),
  desktopIntent: productDesktopIntentSchema.optional(),
})).superRefine((saved, context) => {
  const { product, variants, initialStock, desktopIntent } = saved;
  checkSavedVariants(saved, context);
  rejectDuplicateIdentifiers(context, initialStock, ({ lot }) => lot.id, ['initialStock']);
  rejectDuplicateIdentifiers(context, initialStock, ({ movement }) => movement.id, ['initialStock']);
  rejectDuplicateIdentifiers(context, initialStock, ({ movement }) => movement.variantId, ['initialStock']);
  if (desktopIntent && !isIntentTrueToSource(desktopIntent)) {
    context.addIssue({
      code: 'custom',
      message: 'Метаданные desktop-операции товара не соответствуют источнику.',
      path: ['desktopIntent'],
    });
  }

  const variantsById = new Map(variants.map((variant) => [variant.id, variant]));
  const origin = desktopIntent ? 'opening' : 'receive';
  for (const [index, entry] of initialStock.entries()) {
    const variant = variantsById.get(entry.movement.variantId);
    if (variant?.productId === product.id && isInitialStockOf(variant, entry, origin)) continue;
    context.addIssue({
      code: 'custom',
      message: 'Начальный остаток не соответствует создаваемой позиции товара.',
      path: ['initialStock', index],
    });
  }
});
export type ProductSaveWithInitialStockPayload = z.infer<typeof productSaveWithInitialStockPayloadSchema>;

function isIntentTrueToSource({ source, groupKey, rowCount }: ProductDesktopIntent): boolean {
  return source === 'product-form' ? groupKey === null && rowCount === 1 : groupKey !== null;
}

function isInitialStockOf(
  variant: ProductVariant,
  { lot, movement }: ProductInitialStockEntry,
  origin: 'opening' | 'receive',
): boolean {
  return (
    lot.variantId === variant.id &&
    lot.originType === origin &&
    lot.originRef === variant.productId &&
    lot.unitCost > 0 &&
    lot.unitCost === variant.defaultUnitCost &&
    movement.lotId === lot.id &&
    movement.movementType === origin &&
    movement.quantityDelta > 0 &&
    movement.reason === null &&
    movement.countedOnHand === null &&
    movement.refSaleId === null &&
    movement.transferGroupId === null
  );
}

const historyLimit = collectionSizeLimits.legacyProductMergeHistoryRows;

export const productMergePayloadSchema = payload(() => ({
  sourceBaseUpdatedAt: timestampSchema.optional(),
  sourceVariantBaseUpdatedAt: timestampSchema.optional(),
  targetBaseUpdatedAt: timestampSchema.optional(),
  targetVariantBaseUpdatedAt: timestampSchema.optional(),
  sourceProduct: productSchema.optional(),
  sourceVariant: productVariantSchema.optional(),
  targetProduct: productSchema,
  targetVariant: productVariantSchema,
  updatedSaleDrafts: z.array(saleDraftSchema).max(collectionSizeLimits.productMergeDrafts),
  createdStockLots: z.array(stockLotSchema).max(collectionSizeLimits.productMergeStockRows).default([]),
  // Each lot that moves to the target leaves the source in one movement and arrives in another.
  createdStockMovements: z
    .array(stockMovementSchema)
    .max(2 * collectionSizeLimits.productMergeStockRows)
    .default([]),
  updatedSaleLines: z.array(saleLineSchema).max(historyLimit),
  updatedStockLots: z.array(stockLotSchema).max(historyLimit),
  updatedStockMovements: z.array(stockMovementSchema).max(historyLimit),
  updatedPurchaseLines: z.array(purchaseLineSchema).max(historyLimit),
  updatedPurchaseReceipts: z.array(purchaseReceiptSchema).max(historyLimit),
  updatedProcurementCorrections: z.array(procurementCorrectionSchema).max(historyLimit),
  updatedWarehouseMapLevels: z.array(warehouseMapLevelSchema).max(collectionSizeLimits.mapLevels),
  deletedProductId: uuidSchema,
  deletedVariantIds: z.array(uuidSchema).length(1),
})).superRefine((merge, context) => {
  limitCombinedCollectionSize(
    context,
    historyLimit,
    ['updatedSaleLines'],
    [
      merge.updatedSaleLines,
      merge.updatedStockLots,
      merge.updatedStockMovements,
      merge.updatedPurchaseLines,
      merge.updatedPurchaseReceipts,
      merge.updatedProcurementCorrections,
    ],
  );
  rejectRepeatedIds(
    context,
    merge,
    'updatedSaleDrafts',
    'updatedWarehouseMapLevels',
    'createdStockLots',
    'createdStockMovements',
  );
});
export type ProductMergePayload = z.infer<typeof productMergePayloadSchema>;

export const productDeletePayloadSchema = payload(() => ({
  productId: uuidSchema,
  variantIds: z.array(uuidSchema).max(collectionSizeLimits.productVariants),
})).superRefine((deletion, context) => rejectRepeatedIds(context, deletion, 'variantIds'));
export type ProductDeletePayload = z.infer<typeof productDeletePayloadSchema>;

export const skuUpsertPayloadSchema = payload(() => ({ variant: productVariantSchema }));
export type SkuUpsertPayload = z.infer<typeof skuUpsertPayloadSchema>;

export const skuSetActivePayloadSchema = payload(() => ({ variant: productVariantSchema }));
export type SkuSetActivePayload = z.infer<typeof skuSetActivePayloadSchema>;

function savedProductRows({ product, variants }: ProductSavePayload, createdAt: number): ChangeRecord[] {
  return [...upserts('products', [product], createdAt), ...upserts('productVariants', variants, createdAt)];
}

function collectProductSaveCreatedKeys(
  { product, variants, baseVariantUpdatedAts }: ProductSavePayload,
  isNewProduct: boolean,
): RecordKey[] {
  const knownVariantIds = new Set(Object.keys(baseVariantUpdatedAts ?? {}));
  const variantIds = variants.map(({ id }) => id);
  return [
    ...keys('products', isNewProduct ? [product.id] : []),
    ...keys(
      'productVariants',
      variantIds.filter((id) => !knownVariantIds.has(id)),
    ),
  ];
}

export const catalogCommands = {
  'product.upsert': command({
    payload: productUpsertPayloadSchema,
    rows: ({ product }, createdAt) => upserts('products', [product], createdAt),
    ...independent,
    stores: null,
  }),
  'product.save': command({
    payload: productSavePayloadSchema,
    rows: savedProductRows,
    creates: collectProductSaveCreatedKeys,
    needs: nothing,
    stores: null,
  }),
  'product.save-with-initial-stock': command({
    payload: productSaveWithInitialStockPayloadSchema,
    rows: (saved, createdAt) => [
      ...savedProductRows(saved, createdAt),
      ...saved.initialStock.flatMap(({ lot, movement }) => [
        ...upserts('stockLots', [lot], createdAt),
        ...upserts('stockMovements', [movement], createdAt),
      ]),
    ],
    creates: (saved, isNewProduct) => [
      ...collectProductSaveCreatedKeys(saved, isNewProduct),
      ...collectLotRecordKeys(saved.initialStock.map(({ lot }) => lot)),
    ],
    needs: nothing,
    stores: ['initialStock.movement.storeId'],
  }),
  'product.merge': command({
    payload: productMergePayloadSchema,
    rows: (merge, createdAt) => [
      ...upserts('products', [merge.sourceProduct], createdAt),
      ...upserts('productVariants', [merge.sourceVariant], createdAt),
      ...upserts('products', [merge.targetProduct], createdAt),
      ...upserts('productVariants', [merge.targetVariant], createdAt),
      ...upserts('saleDrafts', merge.updatedSaleDrafts, createdAt),
      ...upserts('warehouseMapLevels', merge.updatedWarehouseMapLevels, createdAt),
      ...upserts('stockLots', merge.createdStockLots, createdAt),
      ...upserts('stockMovements', merge.createdStockMovements, createdAt),
    ],
    ...independent,
    stores: null,
  }),
  'product.delete': command({
    payload: productDeletePayloadSchema,
    rows: ({ productId, variantIds }, createdAt) => [
      ...deletes('productVariants', variantIds, createdAt),
      ...deletes('products', [productId], createdAt),
    ],
    ...independent,
    stores: null,
  }),
  'sku.upsert': command({
    payload: skuUpsertPayloadSchema,
    rows: ({ variant }, createdAt) => upserts('productVariants', [variant], createdAt),
    ...independent,
    stores: null,
  }),
  'sku.setActive': command({
    payload: skuSetActivePayloadSchema,
    rows: ({ variant }, createdAt) => upserts('productVariants', [variant], createdAt),
    ...independent,
    stores: null,
  }),
};
