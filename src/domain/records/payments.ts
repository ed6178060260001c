import { z } from 'zod';
import { addSchemaIssue } from '../text/schema-issues';
import { paymentMethods, userRoleSchema } from './app-settings';
import {
  dayKeySchema,
  linkedIdSchema,
  moneySchema,
  optionalShortTextSchema,
  optionalTextSchema,
  positiveMoneySchema,
  record,
  timestampSchema,
  uuidSchema,
} from './fields';

export const paymentMethodSchema = z.enum(paymentMethods);
export type PaymentMethod = z.infer<typeof paymentMethodSchema>;

export const paymentKindSchema = z.enum([
  'sale-time',
  'settlement',
  'void-reversal',
  'return-cash',
  'return-debt-offset',
  'credit-payout',
]);
export type PaymentKind = z.infer<typeof paymentKindSchema>;

const paymentFieldsSchema = record(() => ({
  id: uuidSchema,
  storeId: linkedIdSchema,
  saleId: uuidSchema.nullable(),
  customerId: uuidSchema.nullable(),
  dayKey: dayKeySchema,
  /** Never negative: the kind says which way the money went. */
  amount: moneySchema,
  kind: paymentKindSchema,
  method: paymentMethodSchema,
  note: optionalTextSchema,
  recordedByUserId: uuidSchema.nullish(),
  recordedByMembershipId: uuidSchema.nullish(),
  recordedByUsername: optionalShortTextSchema.optional(),
  recordedByRole: userRoleSchema.nullish(),
  createdAt: timestampSchema,
}));
export type Payment = z.infer<typeof paymentFieldsSchema>;

export const paymentSchema = paymentFieldsSchema.superRefine((payment, context) => {
  checkRecorder(payment, context);
  checkSubject(payment, context);
});

function checkRecorder(payment: Payment, context: z.RefinementCtx): void {
  const recorder = [
    payment.recordedByUserId,
    payment.recordedByMembershipId,
    payment.recordedByUsername,
    payment.recordedByRole,
  ];
  if (recorder.some(Boolean) && !recorder.every(Boolean)) {
    addSchemaIssue(context, 'payment.incompleteRecorder', ['recordedByUserId']);
  }
}

function checkSubject({ kind, saleId, customerId }: Payment, context: z.RefinementCtx): void {
  if (saleId === null && customerId === null) {
    addSchemaIssue(context, 'payment.missingSubject', ['saleId']);
  }
  if (kind === 'sale-time' && saleId === null) {
    addSchemaIssue(context, 'payment.saleTimeMissingSale', ['saleId']);
  }
  if (kind === 'return-cash' && saleId === null) {
    addSchemaIssue(context, 'payment.returnCashMissingSale', ['saleId']);
  }
  if (kind === 'return-debt-offset' && customerId === null) {
    addSchemaIssue(context, 'payment.returnDebtOffsetMissingCustomer', ['customerId']);
  }
  if (kind === 'settlement' && customerId === null) {
    addSchemaIssue(context, 'payment.settlementMissingCustomer', ['customerId']);
  }
  if (kind === 'credit-payout' && (customerId === null || saleId !== null)) {
    addSchemaIssue(context, 'payment.creditPayoutCustomerOnly', ['customerId']);
  }
}

/** The part of a payment that covers the debt of one sale. */
export const paymentAllocationSchema = record(() => ({
  id: uuidSchema,
  storeId: linkedIdSchema,
  paymentId: uuidSchema,
  saleId: uuidSchema,
  amount: positiveMoneySchema,
  createdAt: timestampSchema,
}));
export type PaymentAllocation = z.infer<typeof paymentAllocationSchema>;
