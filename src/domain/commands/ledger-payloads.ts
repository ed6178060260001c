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
import { checkCreditOffsetAllocations, creditOffsetAllocationsSchema } from './credit-offsets';
import { ledgerDesktopIntentSchema } from './desktop-intents';
import { isUnpaidDebtEntry, type SaleVoidPayload, saleVoidPayloadSchema } from './sale-payloads';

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
