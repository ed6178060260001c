import { z } from 'zod';
import { limitCombinedCollectionSize, payload, timestampSchema, uuidSchema } from '../records/fields';
import { collectionSizeLimits } from '../records/limits';
import { paymentAllocationSchema, paymentSchema } from '../records/payments';
import { saleDraftSchema } from '../records/sale-drafts';
import { type Sale, saleLineLotAllocationSchema, saleLineSchema, saleSchema } from '../records/sales';
import { stockLotSchema, stockMovementSchema } from '../records/stock';
import type { ChangeRecord } from './change-records';
import { rejectKeptAndDeleted, rejectRepeatedIds } from './collection-rules';
import { command, independent, nothing, within } from './command-kind';
import { checkCreditOffsetAllocations, creditOffsetAllocationsSchema } from './credit-offsets';
import { saleDesktopIntentSchema } from './desktop-intents';
import {
  collectAllocationRecordKeys,
  collectCustomerRecordKeys,
  collectLotRecordKeys,
  collectMovementRecordKeys,
  keys,
  type RecordKey,
} from './record-keys';
import { atCreation, atUpdate, buildPaymentAllocationChanges, upserts } from './row-changes';

const lineLimit = collectionSizeLimits.saleLines;
const allocationLimit = collectionSizeLimits.accountingAllocations;

const saleLinesSchema = z.array(saleLineSchema).max(lineLimit);
const lotAllocationsSchema = z.array(saleLineLotAllocationSchema).max(allocationLimit);
const deletedLotAllocationIdsSchema = z.array(uuidSchema).max(allocationLimit);
const paymentAllocationsSchema = z.array(paymentAllocationSchema).max(allocationLimit);
const stockLotsSchema = z.array(stockLotSchema).max(collectionSizeLimits.accountingLots);
const stockMovementsSchema = z.array(stockMovementSchema).max(collectionSizeLimits.accountingMovements);
const paymentsSchema = z.array(paymentSchema).max(collectionSizeLimits.payments);

/** Who makes a choice that a finalized sale needs: absent means the device, whose choice is in the payload. */
export const resolutionSideSchema = z.enum(['client', 'server']);
export type ResolutionSide = z.infer<typeof resolutionSideSchema>;

export const saleFinalizePayloadSchema = payload(() => ({
  finalizedDraft: saleDraftSchema.refine(({ status }) => status === 'finalized', { path: ['status'] }),
  sale: saleSchema,
  additionalDebtSale: saleSchema.nullish(),
  saleLines: saleLinesSchema.min(1),
  inventoryResolution: resolutionSideSchema.optional(),
  customerCreditResolution: resolutionSideSchema.optional(),
  saleLineLotAllocations: lotAllocationsSchema,
  stockLots: stockLotsSchema,
  payment: paymentSchema.nullable(),
  paymentAllocations: paymentAllocationsSchema,
  stockMovements: stockMovementsSchema.min(1),
  desktopIntent: saleDesktopIntentSchema.optional(),
  creditOffsetAllocations: creditOffsetAllocationsSchema,
})).superRefine((finalized, context) => {
  checkCreditOffsetAllocations(finalized, context);
  if (finalized.additionalDebtSale && !isDebtAddedTo(finalized.sale, finalized.additionalDebtSale)) {
    context.addIssue({
      code: 'custom',
      message: 'Доплата к долгу не соответствует оформляемой продаже.',
      path: ['additionalDebtSale'],
    });
  }
  rejectRepeatedIds(
    context,
    finalized,
    'saleLines',
    'saleLineLotAllocations',
    'stockLots',
    'paymentAllocations',
    'stockMovements',
  );
});
export type SaleFinalizePayload = z.infer<typeof saleFinalizePayloadSchema>;

function isDebtAddedTo(sale: Sale, debt: Sale): boolean {
  return (
    isUnpaidDebtEntry(debt) &&
    debt.id !== sale.id &&
    debt.saleType === 'wholesale' &&
    debt.customerId !== null &&
    debt.customerId === sale.customerId &&
    debt.dayKey === sale.dayKey &&
    debt.storeId === sale.storeId &&
    debt.correctsSaleId === null &&
    debt.voidedBySaleId === null &&
    debt.voidsSaleId === null &&
    debt.voidReason === null &&
    sale.saleType !== 'return'
  );
}

/** A debt entered by hand, without goods, of which nothing is paid yet. */
export function isUnpaidDebtEntry(sale: Sale): boolean {
  return (
    sale.status === 'finalized' &&
    sale.originType === 'opening-balance' &&
    sale.total > 0 &&
    sale.subtotal === sale.total &&
    sale.paidTotal === 0 &&
    sale.debtRemaining === sale.total
  );
}

const saleVoidRecordsSchema = payload(() => ({
  originalSale: saleSchema,
  reversalSale: saleSchema,
  reversalSaleLines: saleLinesSchema,
  reversalPayment: paymentSchema.nullable(),
  reversalPaymentAllocations: paymentAllocationsSchema,
  reversalStockMovements: stockMovementsSchema,
  creditReleasePayments: paymentsSchema.optional(),
  creditReleasePaymentAllocations: z
    .array(paymentAllocationSchema)
    .max(collectionSizeLimits.payments)
    .optional(),
  creditOffsetAllocations: creditOffsetAllocationsSchema,
}));
export type SaleVoidPayload = z.infer<typeof saleVoidRecordsSchema>;

export const saleVoidPayloadSchema = saleVoidRecordsSchema.superRefine((voided, context) => {
  checkCreditOffsetAllocations(voided, context);
  const fitsOriginal =
    voided.originalSale.originType === 'opening-balance' ? reversesOnlyDebt(voided) : reversesGoods(voided);
  if (!fitsOriginal) {
    context.addIssue({
      code: 'custom',
      message: 'Записи отмены не соответствуют типу аннулируемой записи.',
      path: ['originalSale', 'originType'],
    });
  }
  rejectRepeatedIds(
    context,
    voided,
    'reversalSaleLines',
    'reversalPaymentAllocations',
    'reversalStockMovements',
    'creditReleasePayments',
    'creditReleasePaymentAllocations',
  );
});

function reversesOnlyDebt(voided: SaleVoidPayload): boolean {
  return (
    voided.reversalSaleLines.length === 0 &&
    voided.reversalStockMovements.length === 0 &&
    voided.reversalPaymentAllocations.length === 0 &&
    voided.reversalPayment === null
  );
}

function reversesGoods(voided: SaleVoidPayload): boolean {
  const { creditReleasePayments = [], creditReleasePaymentAllocations = [] } = voided;
  const releasesCredit = creditReleasePayments.length + creditReleasePaymentAllocations.length > 0;
  return (
    voided.reversalSaleLines.length > 0 &&
    voided.reversalStockMovements.length > 0 &&
    !(voided.originalSale.saleType === 'return' && releasesCredit)
  );
}

export const saleReplacePayloadSchema = payload(() => ({
  sourceSaleId: uuidSchema,
  draftBaseUpdatedAt: timestampSchema,
  voidRecords: saleVoidPayloadSchema,
  replacementRecords: saleFinalizePayloadSchema,
})).refine(
  ({ sourceSaleId, voidRecords, replacementRecords }) =>
    voidRecords.originalSale.id === sourceSaleId &&
    voidRecords.reversalSale.voidsSaleId === sourceSaleId &&
    replacementRecords.finalizedDraft.correctionSourceSaleId === sourceSaleId &&
    replacementRecords.sale.correctsSaleId === sourceSaleId,
  { message: 'Записи исправления ссылаются на разные исходные продажи.', path: ['sourceSaleId'] },
);
export type SaleReplacePayload = z.infer<typeof saleReplacePayloadSchema>;

export const saleCorrectCustomerPayloadSchema = payload(() => ({
  sale: saleSchema,
  payments: paymentsSchema,
})).superRefine((corrected, context) => rejectRepeatedIds(context, corrected, 'payments'));
export type SaleCorrectCustomerPayload = z.infer<typeof saleCorrectCustomerPayloadSchema>;

export const saleCorrectLineVariantPayloadSchema = payload(() => ({
  sale: saleSchema,
  saleLine: saleLineSchema,
  deletedSaleLineLotAllocationIds: deletedLotAllocationIdsSchema,
  saleLineLotAllocations: lotAllocationsSchema,
  stockLots: stockLotsSchema,
  stockMovements: stockMovementsSchema.min(2),
})).superRefine((corrected, context) => {
  limitCombinedCollectionSize(
    context,
    allocationLimit,
    ['saleLineLotAllocations'],
    [corrected.deletedSaleLineLotAllocationIds, corrected.saleLineLotAllocations],
  );
  rejectRepeatedIds(context, corrected, 'deletedSaleLineLotAllocationIds', 'saleLineLotAllocations');
  rejectKeptAndDeleted(context, corrected, 'saleLineLotAllocations', 'deletedSaleLineLotAllocationIds');
  rejectRepeatedIds(context, corrected, 'stockLots', 'stockMovements');
});
export type SaleCorrectLineVariantPayload = z.infer<typeof saleCorrectLineVariantPayloadSchema>;

export const saleCorrectLinesPayloadSchema = payload(() => ({
  sale: saleSchema,
  saleLines: saleLinesSchema.min(1),
  deletedSaleLineIds: z.array(uuidSchema).max(lineLimit),
  deletedSaleLineLotAllocationIds: deletedLotAllocationIdsSchema,
  saleLineLotAllocations: lotAllocationsSchema,
  stockLots: stockLotsSchema,
  stockMovements: stockMovementsSchema,
  payments: paymentsSchema.default([]),
  paymentAllocations: paymentAllocationsSchema.default([]),
})).superRefine((corrected, context) => {
  limitCombinedCollectionSize(
    context,
    lineLimit,
    ['saleLines'],
    [corrected.saleLines, corrected.deletedSaleLineIds],
  );
  limitCombinedCollectionSize(
    context,
    allocationLimit,
    ['saleLineLotAllocations'],
    [corrected.saleLineLotAllocations, corrected.deletedSaleLineLotAllocationIds],
  );
  rejectRepeatedIds(context, corrected, 'saleLines', 'deletedSaleLineIds');
  rejectKeptAndDeleted(context, corrected, 'saleLines', 'deletedSaleLineIds');
  rejectRepeatedIds(context, corrected, 'deletedSaleLineLotAllocationIds', 'saleLineLotAllocations');
  rejectKeptAndDeleted(context, corrected, 'saleLineLotAllocations', 'deletedSaleLineLotAllocationIds');
  rejectRepeatedIds(context, corrected, 'stockLots', 'stockMovements', 'payments', 'paymentAllocations');
});
export type SaleCorrectLinesPayload = z.infer<typeof saleCorrectLinesPayloadSchema>;

function finalizedRows(finalized: SaleFinalizePayload): ChangeRecord[] {
  return [
    ...upserts('sales', [finalized.sale, finalized.additionalDebtSale], atUpdate),
    ...upserts('saleLines', finalized.saleLines, finalized.sale.updatedAt),
    ...upserts('saleLineLotAllocations', finalized.saleLineLotAllocations, atCreation),
    ...upserts('stockLots', finalized.stockLots, atCreation),
    ...upserts('payments', [finalized.payment], atCreation),
    ...buildPaymentAllocationChanges(finalized.paymentAllocations),
    ...upserts('stockMovements', finalized.stockMovements, atCreation),
    ...buildPaymentAllocationChanges(finalized.creditOffsetAllocations),
  ];
}

export function voidedRows(voided: SaleVoidPayload): ChangeRecord[] {
  return [
    ...upserts('sales', [voided.originalSale, voided.reversalSale], atUpdate),
    ...upserts('saleLines', voided.reversalSaleLines, voided.reversalSale.updatedAt),
    ...upserts('payments', [voided.reversalPayment], atCreation),
    ...buildPaymentAllocationChanges(voided.reversalPaymentAllocations),
    ...upserts('stockMovements', voided.reversalStockMovements, atCreation),
    ...upserts('payments', voided.creditReleasePayments, atCreation),
    ...buildPaymentAllocationChanges(voided.creditReleasePaymentAllocations),
    ...buildPaymentAllocationChanges(voided.creditOffsetAllocations),
  ];
}

function collectFinalizeCreatedKeys(finalized: SaleFinalizePayload): RecordKey[] {
  return [
    ...keys('sales', [finalized.sale.id, finalized.additionalDebtSale?.id]),
    ...keys('payments', [finalized.payment?.id]),
    ...collectLotRecordKeys(finalized.stockLots),
  ];
}

function collectFinalizeTouchedKeys(finalized: SaleFinalizePayload): RecordKey[] {
  return [
    ...collectCustomerRecordKeys(finalized.sale.customerId),
    ...collectAllocationRecordKeys(finalized.paymentAllocations),
    ...collectMovementRecordKeys(finalized.stockMovements),
  ];
}

const finalizedStores = [
  'finalizedDraft.storeId',
  'sale.storeId',
  'saleLines.storeId',
  'saleLineLotAllocations.storeId',
  'payment.storeId',
  'paymentAllocations.storeId',
  'stockMovements.storeId',
] as const;
const replacedSaleStores = [
  'reversalSale.storeId',
  'reversalSaleLines.storeId',
  'reversalPayment.storeId',
  'reversalPaymentAllocations.storeId',
  'reversalStockMovements.storeId',
] as const;
export const voidedStores = [
  ...replacedSaleStores,
  'creditReleasePayments.storeId',
  'creditReleasePaymentAllocations.storeId',
] as const;

export const saleCommands = {
  'sale.finalize': command({
    payload: saleFinalizePayloadSchema,
    rows: finalizedRows,
    creates: collectFinalizeCreatedKeys,
    needs: collectFinalizeTouchedKeys,
    stores: [...finalizedStores, 'additionalDebtSale.storeId'],
  }),
  'sale.void': command({
    payload: saleVoidPayloadSchema,
    rows: voidedRows,
    ...independent,
    stores: voidedStores,
  }),
  'sale.replace': command({
    payload: saleReplacePayloadSchema,
    rows: ({ voidRecords, replacementRecords }) => [
      ...voidedRows(voidRecords),
      ...finalizedRows(replacementRecords),
    ],
    creates: ({ replacementRecords }) => collectFinalizeCreatedKeys(replacementRecords),
    needs: ({ replacementRecords }) => collectFinalizeTouchedKeys(replacementRecords),
    stores: [...within('voidRecords', replacedSaleStores), ...within('replacementRecords', finalizedStores)],
  }),
  // Nobody records the corrections of old versions any more.
  'sale.correct-customer': command({
    payload: saleCorrectCustomerPayloadSchema,
    rows: nothing,
    ...independent,
    stores: [],
  }),
  'sale.correct-line-variant': command({
    payload: saleCorrectLineVariantPayloadSchema,
    rows: nothing,
    ...independent,
    stores: ['saleLineLotAllocations.storeId', 'stockMovements.storeId'],
  }),
  'sale.correct-lines': command({
    payload: saleCorrectLinesPayloadSchema,
    rows: nothing,
    ...independent,
    stores: [
      'saleLineLotAllocations.storeId',
      'stockMovements.storeId',
      'payments.storeId',
      'paymentAllocations.storeId',
    ],
  }),
};
