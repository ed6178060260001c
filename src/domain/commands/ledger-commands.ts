import { z } from 'zod';
import {
  limitCombinedCollectionSize,
  moneySchema,
  payload,
  record,
  safeIntegerSchema,
  uuidSchema,
} from '../records/fields';
import { collectionSizeLimits } from '../records/limits';
import { creditPayoutVoidNote } from '../records/payment-links';
import { paymentAllocationSchema, paymentSchema } from '../records/payments';
import { type Sale, saleSchema } from '../records/sales';
import { rejectRepeatedIds } from './collection-rules';
import { command, nothing, within } from './command-kind';
import { checkCreditOffsetAllocations, creditOffsetAllocationsSchema } from './credit-offsets';
import { ledgerDesktopIntentSchema } from './desktop-intents';
import { collectAllocationRecordKeys, collectCustomerRecordKeys, keys } from './record-keys';
import { atCreation, atUpdate, buildPaymentAllocationChanges, upserts } from './row-changes';
import {
  isUnpaidDebtEntry,
  type SaleVoidPayload,
  saleVoidPayloadSchema,
  voidedRows,
  voidedStores,
} from './sale-commands';

const settlementLimit = collectionSizeLimits.settlementRecords;
const settlementAllocationsSchema = z.array(paymentAllocationSchema).max(settlementLimit);

export const paymentSettlePayloadSchema = payload(() => ({
  payment: paymentSchema,
  paymentAllocations: settlementAllocationsSchema,
  desktopIntent: ledgerDesktopIntentSchema.optional(),
  desktopResult: record(() => ({
    remainingOutstanding: moneySchema,
    balanceAfter: safeIntegerSchema,
  })).optional(),
  creditOffsetAllocations: creditOffsetAllocationsSchema,
})).superRefine((settled, context) => {
  checkCreditOffsetAllocations(settled, context);
  rejectRepeatedIds(context, settled, 'paymentAllocations');
});
export type PaymentSettlePayload = z.infer<typeof paymentSettlePayloadSchema>;

export const paymentVoidSettlementPayloadSchema = payload(() => ({
  paymentId: uuidSchema,
  paymentAllocationIds: z.array(uuidSchema).max(settlementLimit),
  // One for each allocation, and one for the part of the payment that no sale absorbed.
  reversalPayments: z
    .array(paymentSchema)
    .max(settlementLimit + 1)
    .default([]),
  reversalPaymentAllocations: settlementAllocationsSchema.default([]),
  creditOffsetAllocations: creditOffsetAllocationsSchema,
})).superRefine((voided, context) => {
  checkCreditOffsetAllocations(voided, context);
  limitCombinedCollectionSize(
    context,
    collectionSizeLimits.settlementVoidRecords,
    ['paymentAllocationIds'],
    [voided.paymentAllocationIds, voided.reversalPayments, voided.reversalPaymentAllocations],
  );
  rejectRepeatedIds(
    context,
    voided,
    'paymentAllocationIds',
    'reversalPayments',
    'reversalPaymentAllocations',
  );
});
export type PaymentVoidSettlementPayload = z.infer<typeof paymentVoidSettlementPayloadSchema>;

export const paymentCreditPayoutPayloadSchema = payload(() => ({ payment: paymentSchema })).refine(
  ({ payment }) =>
    payment.kind === 'credit-payout' &&
    payment.saleId === null &&
    payment.customerId !== null &&
    payment.amount > 0,
  { message: 'A credit payout is a positive customer payment of kind credit-payout.', path: ['payment'] },
);
export type PaymentCreditPayoutPayload = z.infer<typeof paymentCreditPayoutPayloadSchema>;

export const paymentVoidCreditPayoutPayloadSchema = payload(() => ({
  paymentId: uuidSchema,
  reversalPayment: paymentSchema,
  creditOffsetAllocations: creditOffsetAllocationsSchema,
})).superRefine((voided, context) => {
  const { paymentId, reversalPayment } = voided;
  checkCreditOffsetAllocations(voided, context);
  const reversesPayout =
    reversalPayment.kind === 'void-reversal' &&
    reversalPayment.saleId === null &&
    reversalPayment.customerId !== null &&
    reversalPayment.note === creditPayoutVoidNote(paymentId);
  if (!reversesPayout) {
    context.addIssue({
      code: 'custom',
      message: 'A credit payout void is one customer void-reversal row marked for that payout.',
      path: ['reversalPayment'],
    });
  }
});
export type PaymentVoidCreditPayoutPayload = z.infer<typeof paymentVoidCreditPayoutPayloadSchema>;

export const customerAddDebtPayloadSchema = payload(() => ({
  sale: saleSchema,
  desktopIntent: ledgerDesktopIntentSchema.optional(),
  creditOffsetAllocations: creditOffsetAllocationsSchema,
})).superRefine(checkCreditOffsetAllocations);
export type CustomerAddDebtPayload = z.infer<typeof customerAddDebtPayloadSchema>;

export const customerCorrectDebtPayloadSchema = payload(() => ({
  voidRecords: saleVoidPayloadSchema,
  replacementSale: saleSchema,
  creditOffsetAllocations: creditOffsetAllocationsSchema,
})).superRefine((corrected, context) => {
  checkCreditOffsetAllocations(corrected, context);
  if (!isDebtCorrectionOf(corrected.voidRecords, corrected.replacementSale)) {
    context.addIssue({
      code: 'custom',
      message: 'Исправленный долг должен быть новой записью долга того же клиента с другой суммой.',
      path: ['replacementSale'],
    });
  }
});
export type CustomerCorrectDebtPayload = z.infer<typeof customerCorrectDebtPayloadSchema>;

function isDebtCorrectionOf({ originalSale, reversalSale }: SaleVoidPayload, replacement: Sale): boolean {
  return (
    originalSale.originType === 'opening-balance' &&
    isUnpaidDebtEntry(replacement) &&
    replacement.id !== originalSale.id &&
    replacement.id !== reversalSale.id &&
    replacement.correctsSaleId === originalSale.id &&
    replacement.saleType === originalSale.saleType &&
    replacement.customerId !== null &&
    replacement.customerId === originalSale.customerId &&
    replacement.dayKey === originalSale.dayKey &&
    replacement.note === originalSale.note &&
    replacement.total !== originalSale.total
  );
}

export const ledgerCommands = {
  'payment.settle': command({
    payload: paymentSettlePayloadSchema,
    rows: ({ payment, paymentAllocations, creditOffsetAllocations }) => [
      ...upserts('payments', [payment], atCreation),
      ...buildPaymentAllocationChanges(paymentAllocations),
      ...buildPaymentAllocationChanges(creditOffsetAllocations),
    ],
    creates: ({ payment }) => keys('payments', [payment.id]),
    needs: ({ payment, paymentAllocations }) => [
      ...collectCustomerRecordKeys(payment.customerId),
      ...collectAllocationRecordKeys(paymentAllocations),
    ],
    stores: ['payment.storeId', 'paymentAllocations.storeId'],
  }),
  'payment.void-settlement': command({
    payload: paymentVoidSettlementPayloadSchema,
    rows: ({ reversalPayments, reversalPaymentAllocations, creditOffsetAllocations }) => [
      ...upserts('payments', reversalPayments, atCreation),
      ...buildPaymentAllocationChanges(reversalPaymentAllocations),
      ...buildPaymentAllocationChanges(creditOffsetAllocations),
    ],
    creates: nothing,
    needs: ({ paymentId }) => keys('payments', [paymentId]),
    stores: null,
  }),
  'payment.credit-payout': command({
    payload: paymentCreditPayoutPayloadSchema,
    rows: ({ payment }) => upserts('payments', [payment], atCreation),
    creates: ({ payment }) => keys('payments', [payment.id]),
    needs: ({ payment }) => collectCustomerRecordKeys(payment.customerId),
    stores: ['payment.storeId'],
  }),
  'payment.void-credit-payout': command({
    payload: paymentVoidCreditPayoutPayloadSchema,
    rows: ({ reversalPayment, creditOffsetAllocations }) => [
      ...upserts('payments', [reversalPayment], atCreation),
      ...buildPaymentAllocationChanges(creditOffsetAllocations),
    ],
    creates: ({ reversalPayment }) => keys('payments', [reversalPayment.id]),
    needs: ({ paymentId }) => keys('payments', [paymentId]),
    stores: null,
  }),
  'customer.add-debt': command({
    payload: customerAddDebtPayloadSchema,
    rows: ({ sale, creditOffsetAllocations }) => [
      ...upserts('sales', [sale], atUpdate),
      ...buildPaymentAllocationChanges(creditOffsetAllocations),
    ],
    creates: ({ sale }) => keys('sales', [sale.id]),
    needs: ({ sale }) => collectCustomerRecordKeys(sale.customerId),
    stores: ['sale.storeId'],
  }),
  'customer.correct-debt': command({
    payload: customerCorrectDebtPayloadSchema,
    rows: ({ voidRecords, replacementSale, creditOffsetAllocations }) => [
      ...voidedRows(voidRecords),
      ...upserts('sales', [replacementSale], atUpdate),
      ...buildPaymentAllocationChanges(creditOffsetAllocations),
    ],
    creates: ({ replacementSale }) => keys('sales', [replacementSale.id]),
    needs: nothing,
    stores: [...within('voidRecords', voidedStores), 'replacementSale.storeId'],
  }),
};
