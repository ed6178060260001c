import { z } from 'zod';
import { addSchemaIssue } from '../text/schema-issues';
import { userRoleSchema } from './app-settings';
import {
  dayKeySchema,
  linkedIdSchema,
  moneySchema,
  optionalShortTextSchema,
  optionalTextSchema,
  positiveInt32Schema,
  record,
  signedMoneySchema,
  timestampSchema,
  trimmedText,
  uuidSchema,
} from './fields';

export const saleStatusSchema = z.enum(['finalized', 'voided', 'void-reversal']);
export type SaleStatus = z.infer<typeof saleStatusSchema>;

export const saleTypeSchema = z.enum(['wholesale', 'retail', 'return']);
export type SaleType = z.infer<typeof saleTypeSchema>;

/** An opening balance is a debt entry without goods. */
export const saleOriginTypeSchema = z.enum(['sale', 'opening-balance', 'return']);
export type SaleOriginType = z.infer<typeof saleOriginTypeSchema>;

export const voidReasonSchema = z.enum([
  'entry-error',
  'cancelled-before-delivery',
  'duplicate-sale',
  'other',
]);
export type VoidReason = z.infer<typeof voidReasonSchema>;

const saleFieldsSchema = record(() => ({
  id: uuidSchema,
  storeId: linkedIdSchema,
  /** The sale that this one replaces. */
  correctsSaleId: linkedIdSchema,
  status: saleStatusSchema,
  saleType: saleTypeSchema,
  originType: saleOriginTypeSchema.default('sale'),
  customerId: uuidSchema.nullable(),
  dayKey: dayKeySchema,
  note: optionalTextSchema,
  subtotal: moneySchema,
  total: moneySchema,
  /** What was paid, and what was left as debt, when the sale was made. */
  paidTotal: moneySchema,
  debtRemaining: moneySchema,
  /** A voided sale and its reversal name each other. */
  voidedBySaleId: uuidSchema.nullable(),
  voidsSaleId: uuidSchema.nullable(),
  voidReason: voidReasonSchema.nullable(),
  finalizedByUserId: linkedIdSchema,
  finalizedByMembershipId: linkedIdSchema,
  finalizedByUsername: optionalShortTextSchema.default(null),
  finalizedByRole: userRoleSchema.nullable().default(null),
  createdAt: timestampSchema,
  updatedAt: timestampSchema,
  finalizedAt: timestampSchema,
}));
export type Sale = z.infer<typeof saleFieldsSchema>;

export const saleSchema = saleFieldsSchema.superRefine((sale, context) => {
  checkFinalizer(sale, context);
  checkCorrectionLink(sale, context);
  checkVoidFields(sale, context);
});

function checkFinalizer(sale: Sale, context: z.RefinementCtx): void {
  const { finalizedByUserId, finalizedByMembershipId, finalizedByUsername, finalizedByRole } = sale;
  const author = [finalizedByUserId, finalizedByMembershipId, finalizedByUsername, finalizedByRole];
  if (author.every((field) => field === null)) return;
  if (finalizedByUsername === null) {
    addSchemaIssue(context, 'sale.missingFinalizerName', ['finalizedByUsername']);
  }
  if (finalizedByUserId === null && finalizedByRole === null) {
    addSchemaIssue(context, 'sale.localFinalizerMissingRole', ['finalizedByRole']);
  }
  if (finalizedByUserId === null && finalizedByMembershipId !== null) {
    addSchemaIssue(context, 'sale.membershipMissingUser', ['finalizedByMembershipId']);
  }
}

function checkCorrectionLink(sale: Sale, context: z.RefinementCtx): void {
  if (sale.correctsSaleId === null) return;
  if (sale.correctsSaleId === sale.id) {
    addSchemaIssue(context, 'sale.selfCorrection', ['correctsSaleId']);
  }
  if (sale.originType === 'return' || sale.saleType === 'return') {
    addSchemaIssue(context, 'sale.invalidCorrectionLink', ['correctsSaleId']);
  }
}

function checkVoidFields(sale: Sale, context: z.RefinementCtx): void {
  const { voidedBySaleId, voidsSaleId, voidReason } = sale;
  switch (sale.status) {
    case 'finalized':
      if (voidedBySaleId !== null || voidsSaleId !== null || voidReason !== null) {
        addSchemaIssue(context, 'sale.finalizedHasVoidFields', ['status']);
      }
      return;
    case 'voided':
      if (voidedBySaleId === null) addSchemaIssue(context, 'sale.voidedMissingReversal', ['voidedBySaleId']);
      if (voidsSaleId !== null) addSchemaIssue(context, 'sale.voidedIsReversal', ['voidsSaleId']);
      if (voidReason === null) addSchemaIssue(context, 'sale.voidedMissingReason', ['voidReason']);
      return;
    case 'void-reversal':
      if (sale.correctsSaleId !== null) {
        addSchemaIssue(context, 'sale.reversalIsCorrection', ['correctsSaleId']);
      }
      if (voidsSaleId === null) addSchemaIssue(context, 'sale.reversalMissingSource', ['voidsSaleId']);
      if (voidedBySaleId !== null) addSchemaIssue(context, 'sale.reversalMarkedVoided', ['voidedBySaleId']);
      if (voidReason === null) addSchemaIssue(context, 'sale.reversalMissingReason', ['voidReason']);
      if (sale.debtRemaining !== 0) addSchemaIssue(context, 'sale.reversalCreatesDebt', ['debtRemaining']);
  }
}

/** What a line says about its goods, in a draft as in the sale made from it. */
export const soldGoodsFields = {
  id: uuidSchema,
  variantId: uuidSchema,
  itemLabel: trimmedText(180),
  colorNote: optionalShortTextSchema.default(null),
  quantity: positiveInt32Schema,
  baseUnitPrice: moneySchema.default(0),
  finalUnitPrice: moneySchema.default(0),
  unitDiscount: moneySchema.default(0),
  lineTotal: moneySchema,
};

export const saleLineSchema = record(() => ({
  ...soldGoodsFields,
  saleId: uuidSchema,
  storeId: linkedIdSchema,
  costTotal: moneySchema.default(0),
  profitTotal: signedMoneySchema.default(0),
}));
export type SaleLine = z.infer<typeof saleLineSchema>;

/** The pieces that a sale line took from one stock lot. */
export const saleLineLotAllocationSchema = record(() => ({
  id: uuidSchema,
  storeId: linkedIdSchema,
  saleLineId: uuidSchema,
  lotId: uuidSchema,
  quantity: positiveInt32Schema,
  unitCost: moneySchema,
  costTotal: moneySchema,
  createdAt: timestampSchema,
}));
export type SaleLineLotAllocation = z.infer<typeof saleLineLotAllocationSchema>;
