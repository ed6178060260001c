import { z } from 'zod';
import {
  limitCombinedCollectionSize,
  limitRecordKeyCount,
  payload,
  timestampSchema,
  uuidSchema,
} from '../records/fields';
import { collectionSizeLimits } from '../records/limits';
import {
  type ProcurementCorrection,
  type Purchase,
  procurementCargoItemSchema,
  procurementCargoSchema,
  procurementCorrectionSchema,
  purchaseLineSchema,
  purchaseReceiptSchema,
  purchaseSchema,
  purchaseShortageSchema,
  supplierPaymentSchema,
  supplierSchema,
} from '../records/procurement';
import { productSchema, productVariantSchema } from '../records/products';
import { stockLotSchema, stockMovementSchema } from '../records/stock';
import { baseTimesSchema, rejectKeptAndDeleted, rejectRepeatedIds } from './collection-rules';
import { command, independent, nothing } from './command-kind';
import { purchaseReceiveDesktopIntentSchema } from './desktop-intents';
import { collectLotRecordKeys, collectMovementRecordKeys, keys } from './record-keys';
import { atCreation, atUpdate, deletes, upserts } from './row-changes';

const changeLimit = collectionSizeLimits.procurementChanges;
const changedIdsSchema = z.array(uuidSchema).max(changeLimit);

export const supplierUpsertPayloadSchema = payload(() => ({ supplier: supplierSchema }));
export type SupplierUpsertPayload = z.infer<typeof supplierUpsertPayloadSchema>;

export const cargoSavePayloadSchema = payload(() => ({
  cargo: procurementCargoSchema,
  items: z.array(procurementCargoItemSchema).max(changeLimit),
  deletedItemIds: changedIdsSchema.default([]),
  baseItemUpdatedAts: baseTimesSchema,
})).superRefine((saved, context) => {
  limitCombinedCollectionSize(context, changeLimit, ['items'], [saved.items, saved.deletedItemIds]);
  rejectRepeatedIds(context, saved, 'items', 'deletedItemIds');
  rejectKeptAndDeleted(context, saved, 'items', 'deletedItemIds');
  limitRecordKeyCount(context, saved.baseItemUpdatedAts, changeLimit, ['baseItemUpdatedAts']);
});
export type CargoSavePayload = z.infer<typeof cargoSavePayloadSchema>;

export const cargoDeletePayloadSchema = payload(() => ({
  cargoId: uuidSchema,
  itemIds: changedIdsSchema.default([]),
  deletedAt: timestampSchema,
})).superRefine((deletion, context) => rejectRepeatedIds(context, deletion, 'itemIds'));
export type CargoDeletePayload = z.infer<typeof cargoDeletePayloadSchema>;

export const purchaseSavePayloadSchema = payload(() => ({
  purchase: purchaseSchema,
  supplierBaseUpdatedAt: timestampSchema.nullable().default(null),
  lines: z.array(purchaseLineSchema).min(1).max(changeLimit),
  deletedLineIds: changedIdsSchema.default([]),
  baseLineUpdatedAts: baseTimesSchema,
})).superRefine((saved, context) => {
  limitCombinedCollectionSize(context, changeLimit, ['lines'], [saved.lines, saved.deletedLineIds]);
  rejectRepeatedIds(context, saved, 'lines', 'deletedLineIds');
  rejectKeptAndDeleted(context, saved, 'lines', 'deletedLineIds');
  limitRecordKeyCount(context, saved.baseLineUpdatedAts, changeLimit, ['baseLineUpdatedAts']);
});
export type PurchaseSavePayload = z.infer<typeof purchaseSavePayloadSchema>;

// A purchase with receipts, shortages or corrections is archived, not deleted: the server wants these lists,
// and wants them empty.
export const purchaseDeletePayloadSchema = payload(() => ({
  purchaseId: uuidSchema,
  lineIds: changedIdsSchema,
  receiptIds: z.array(uuidSchema).max(0).default([]),
  shortageIds: z.array(uuidSchema).max(0).default([]),
  correctionIds: z.array(uuidSchema).max(0).default([]),
  reversalLots: z.array(stockLotSchema).max(0).default([]),
  reversalMovements: z.array(stockMovementSchema).max(0).default([]),
  deletedAt: timestampSchema,
})).superRefine((deletion, context) => rejectRepeatedIds(context, deletion, 'lineIds'));
export type PurchaseDeletePayload = z.infer<typeof purchaseDeletePayloadSchema>;

export const purchaseArchivePayloadSchema = payload(() => ({
  purchase: purchaseSchema,
  supplierBalanceTreatment: z.literal('preserve'),
})).superRefine(({ purchase }, context) => checkArchived(purchase, context));
export type PurchaseArchivePayload = z.infer<typeof purchaseArchivePayloadSchema>;

/** The record itself asks for the author, except in the demo, where nobody is signed in. */
function checkArchived(purchase: Purchase, context: z.RefinementCtx): void {
  if (purchase.archivedAt === null) {
    context.addIssue({
      code: 'custom',
      message: 'Архивирование закупа требует время и автора.',
      path: ['purchase', 'archivedAt'],
    });
  }
  if (purchase.archiveReason === null) {
    context.addIssue({
      code: 'custom',
      message: 'Укажите причину архивирования закупа.',
      path: ['purchase', 'archiveReason'],
    });
  }
}

export const purchaseArchiveDuplicatePayloadSchema = payload(() => ({
  purchase: purchaseSchema,
  offsetCorrections: z.array(procurementCorrectionSchema).max(changeLimit),
})).superRefine((archived, context) => {
  const { purchase, offsetCorrections } = archived;
  checkArchived(purchase, context);
  rejectRepeatedIds(context, archived, 'offsetCorrections');
  for (const [index, correction] of offsetCorrections.entries()) {
    if (correction.purchaseId === purchase.id && changesOnlyAmount(correction)) continue;
    context.addIssue({
      code: 'custom',
      message: 'Компенсация при архивации должна быть только суммовой и относиться к этому закупу.',
      path: ['offsetCorrections', index],
    });
  }
});
export type PurchaseArchiveDuplicatePayload = z.infer<typeof purchaseArchiveDuplicatePayloadSchema>;

function changesOnlyAmount(correction: ProcurementCorrection): boolean {
  return (
    correction.quantityDeltaPieces === 0 &&
    correction.amountLocalDelta !== 0 &&
    correction.locationId === null &&
    correction.variantId === null &&
    correction.stockLotId === null
  );
}

export const purchaseReceivePayloadSchema = payload(() => ({
  purchase: purchaseSchema,
  line: purchaseLineSchema,
  receipt: purchaseReceiptSchema,
  cargoItem: procurementCargoItemSchema.nullable(),
  product: productSchema.nullable(),
  productBaseUpdatedAt: timestampSchema.nullable().default(null),
  variant: productVariantSchema.nullable(),
  variantBaseUpdatedAt: timestampSchema.nullable().default(null),
  lot: stockLotSchema.nullable(),
  movement: stockMovementSchema.nullable(),
  desktopIntent: purchaseReceiveDesktopIntentSchema.optional(),
}));
export type PurchaseReceivePayload = z.infer<typeof purchaseReceivePayloadSchema>;

export const purchaseRecordShortagePayloadSchema = payload(() => ({
  purchase: purchaseSchema,
  shortage: purchaseShortageSchema,
}));
export type PurchaseRecordShortagePayload = z.infer<typeof purchaseRecordShortagePayloadSchema>;

export const purchaseDeleteShortagePayloadSchema = payload(() => ({
  shortageId: uuidSchema,
  purchaseId: uuidSchema,
  purchase: purchaseSchema,
  deletedAt: timestampSchema,
}));
export type PurchaseDeleteShortagePayload = z.infer<typeof purchaseDeleteShortagePayloadSchema>;

export const purchaseVoidReceiptPayloadSchema = payload(() => ({
  receipt: purchaseReceiptSchema,
  purchase: purchaseSchema,
  cargoItem: procurementCargoItemSchema.nullable(),
  reversalMovement: stockMovementSchema.nullable(),
}));
export type PurchaseVoidReceiptPayload = z.infer<typeof purchaseVoidReceiptPayloadSchema>;

export const purchaseSetEstimatedArrivalPayloadSchema = payload(() => ({ purchase: purchaseSchema }));
export type PurchaseSetEstimatedArrivalPayload = z.infer<typeof purchaseSetEstimatedArrivalPayloadSchema>;

export const procurementCorrectPayloadSchema = payload(() => ({
  purchase: purchaseSchema,
  correction: procurementCorrectionSchema,
  lot: stockLotSchema.nullable(),
  movements: z.array(stockMovementSchema).max(collectionSizeLimits.accountingMovements),
})).superRefine((corrected, context) => rejectRepeatedIds(context, corrected, 'movements'));
export type ProcurementCorrectPayload = z.infer<typeof procurementCorrectPayloadSchema>;

export const supplierPaymentCreatePayloadSchema = payload(() => ({
  supplierPayment: supplierPaymentSchema,
})).refine(({ supplierPayment }) => supplierPayment.kind === 'payment', {
  message: 'Команда создания оплаты принимает только обычную оплату.',
  path: ['supplierPayment', 'kind'],
});
export type SupplierPaymentCreatePayload = z.infer<typeof supplierPaymentCreatePayloadSchema>;

export const supplierPaymentReversePayloadSchema = payload(() => ({
  reversalPayment: supplierPaymentSchema,
})).refine(({ reversalPayment }) => reversalPayment.kind === 'reversal', {
  message: 'Команда сторно принимает только компенсирующую оплату.',
  path: ['reversalPayment', 'kind'],
});
export type SupplierPaymentReversePayload = z.infer<typeof supplierPaymentReversePayloadSchema>;

/** No payment names its purchase, so it waits for all that was bought of the supplier before it. */
const accountOf = (supplierId: string) => keys('supplierPayments', [supplierId]);

/** What of a line is in a cargo can be neither missing nor loaded again: such commands of one line keep their order. */
const allocationOf = (lineIds: readonly (string | null)[]) => keys('procurementCargoItems', lineIds);

export const procurementCommands = {
  'supplier.upsert': command({
    payload: supplierUpsertPayloadSchema,
    rows: ({ supplier }, createdAt) => upserts('suppliers', [supplier], createdAt),
    // Purchases and payments name the version of the supplier that they were made for.
    creates: ({ supplier }) => keys('suppliers', [supplier.id]),
    needs: nothing,
    stores: null,
  }),
  'cargo.save': command({
    payload: cargoSavePayloadSchema,
    rows: ({ cargo, items, deletedItemIds }, createdAt) => [
      ...upserts('procurementCargoes', [cargo], atUpdate),
      ...upserts('procurementCargoItems', items, atUpdate),
      ...deletes('procurementCargoItems', deletedItemIds, createdAt),
    ],
    creates: ({ items }) => allocationOf(items.map(({ purchaseLineId }) => purchaseLineId)),
    needs: ({ items }) => {
      const lineIds = items.map(({ purchaseLineId }) => purchaseLineId);
      return [...keys('purchaseLines', lineIds), ...allocationOf(lineIds)];
    },
    stores: null,
  }),
  'cargo.delete': command({
    payload: cargoDeletePayloadSchema,
    rows: ({ cargoId, itemIds, deletedAt }) => [
      ...deletes('procurementCargoItems', itemIds, deletedAt),
      ...deletes('procurementCargoes', [cargoId], deletedAt),
    ],
    ...independent,
    stores: null,
  }),
  'purchase.save': command({
    payload: purchaseSavePayloadSchema,
    rows: ({ purchase, lines, deletedLineIds }, createdAt) => [
      ...upserts('purchases', [purchase], atUpdate),
      ...upserts('purchaseLines', lines, atUpdate),
      ...deletes('purchaseLines', deletedLineIds, createdAt),
    ],
    creates: ({ purchase, lines, baseLineUpdatedAts }, isNewPurchase) => [
      ...keys(
        'purchaseLines',
        lines.map(({ id }) => id).filter((id) => !(id in (baseLineUpdatedAts ?? {}))),
      ),
      ...(isNewPurchase ? [...keys('purchases', [purchase.id]), ...accountOf(purchase.supplierId)] : []),
    ],
    needs: ({ purchase, lines }) => [
      ...keys('suppliers', [purchase.supplierId]),
      ...keys(
        'products',
        lines.map(({ linkedProductId }) => linkedProductId),
      ),
    ],
    stores: null,
  }),
  'purchase.delete': command({
    payload: purchaseDeletePayloadSchema,
    rows: (deletion) => [
      ...upserts('stockLots', deletion.reversalLots, atCreation),
      ...upserts('stockMovements', deletion.reversalMovements, atCreation),
      ...deletes('purchaseReceipts', deletion.receiptIds, deletion.deletedAt),
      ...deletes('purchaseShortages', deletion.shortageIds, deletion.deletedAt),
      ...deletes('procurementCorrections', deletion.correctionIds, deletion.deletedAt),
      ...deletes('purchaseLines', deletion.lineIds, deletion.deletedAt),
      ...deletes('purchases', [deletion.purchaseId], deletion.deletedAt),
    ],
    ...independent,
    stores: ['reversalMovements.storeId'],
  }),
  'purchase.archive': command({
    payload: purchaseArchivePayloadSchema,
    rows: ({ purchase }) => upserts('purchases', [purchase], atUpdate),
    ...independent,
    stores: null,
  }),
  'purchase.archive-duplicate': command({
    payload: purchaseArchiveDuplicatePayloadSchema,
    rows: ({ purchase, offsetCorrections }) => [
      ...upserts('purchases', [purchase], atUpdate),
      ...upserts('procurementCorrections', offsetCorrections, atCreation),
    ],
    ...independent,
    stores: null,
  }),
  'purchase.receive': command({
    payload: purchaseReceivePayloadSchema,
    rows: (received) => [
      ...upserts('purchases', [received.purchase], atUpdate),
      ...upserts('purchaseLines', [received.line], atUpdate),
      ...upserts('purchaseReceipts', [received.receipt], atCreation),
      ...upserts('procurementCargoItems', [received.cargoItem], atUpdate),
      ...upserts('products', [received.product], atUpdate),
      ...upserts('productVariants', [received.variant], atUpdate),
      ...upserts('stockLots', [received.lot], atCreation),
      ...upserts('stockMovements', [received.movement], atCreation),
    ],
    creates: ({ receipt, product, productBaseUpdatedAt, variant, variantBaseUpdatedAt, lot }) => [
      ...allocationOf([receipt.purchaseLineId]),
      ...keys('products', productBaseUpdatedAt ? [] : [product?.id]),
      ...keys('productVariants', variantBaseUpdatedAt ? [] : [variant?.id]),
      ...collectLotRecordKeys([lot]),
    ],
    needs: ({ receipt, movement }) => [
      ...allocationOf([receipt.purchaseLineId]),
      ...collectMovementRecordKeys(movement ? [movement] : []),
    ],
    stores: ['movement.storeId'],
  }),
  'purchase.record-shortage': command({
    payload: purchaseRecordShortagePayloadSchema,
    rows: ({ purchase, shortage }) => [
      ...upserts('purchases', [purchase], atUpdate),
      ...upserts('purchaseShortages', [shortage], atCreation),
    ],
    creates: ({ shortage }) => allocationOf([shortage.purchaseLineId]),
    needs: ({ shortage }) => allocationOf([shortage.purchaseLineId]),
    stores: null,
  }),
  'purchase.delete-shortage': command({
    payload: purchaseDeleteShortagePayloadSchema,
    rows: ({ purchase, shortageId, deletedAt }) => [
      ...upserts('purchases', [purchase], atUpdate),
      ...deletes('purchaseShortages', [shortageId], deletedAt),
    ],
    ...independent,
    stores: null,
  }),
  'purchase.void-receipt': command({
    payload: purchaseVoidReceiptPayloadSchema,
    rows: ({ purchase, receipt, cargoItem, reversalMovement }) => [
      ...upserts('purchases', [purchase], atUpdate),
      ...upserts('purchaseReceipts', [receipt], ({ voidedAt, createdAt }) => voidedAt ?? createdAt),
      ...upserts('procurementCargoItems', [cargoItem], atUpdate),
      ...upserts('stockMovements', [reversalMovement], atCreation),
    ],
    creates: ({ receipt }) => allocationOf([receipt.purchaseLineId]),
    needs: ({ receipt }) => allocationOf([receipt.purchaseLineId]),
    stores: ['reversalMovement.storeId'],
  }),
  'purchase.set-estimated-arrival': command({
    payload: purchaseSetEstimatedArrivalPayloadSchema,
    rows: ({ purchase }) => upserts('purchases', [purchase], atUpdate),
    ...independent,
    stores: null,
  }),
  'procurement.correct': command({
    payload: procurementCorrectPayloadSchema,
    rows: ({ purchase, correction, lot, movements }) => [
      ...upserts('purchases', [purchase], atUpdate),
      ...upserts('procurementCorrections', [correction], atCreation),
      ...upserts('stockLots', [lot], atCreation),
      ...upserts('stockMovements', movements, atCreation),
    ],
    creates: ({ correction, lot }) => [
      ...allocationOf([correction.purchaseLineId]),
      ...collectLotRecordKeys([lot]),
    ],
    needs: ({ correction, movements }) => [
      ...allocationOf([correction.purchaseLineId]),
      ...collectMovementRecordKeys(movements),
    ],
    stores: ['movements.storeId'],
  }),
  'supplierPayment.create': command({
    payload: supplierPaymentCreatePayloadSchema,
    rows: ({ supplierPayment }) => upserts('supplierPayments', [supplierPayment], atCreation),
    creates: ({ supplierPayment }) => keys('supplierPayments', [supplierPayment.id]),
    needs: ({ supplierPayment: { supplierId } }) => [
      ...keys('suppliers', [supplierId]),
      ...accountOf(supplierId),
    ],
    stores: null,
  }),
  'supplierPayment.reverse': command({
    payload: supplierPaymentReversePayloadSchema,
    rows: ({ reversalPayment }) => upserts('supplierPayments', [reversalPayment], atCreation),
    creates: nothing,
    needs: ({ reversalPayment }) => keys('supplierPayments', [reversalPayment.originalPaymentId]),
    stores: null,
  }),
};
