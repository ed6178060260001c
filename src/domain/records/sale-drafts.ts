import { z } from 'zod';
import { addSchemaIssue } from '../text/schema-issues';
import {
  dayKeySchema,
  linkedIdSchema,
  moneySchema,
  optionalTextSchema,
  record,
  rejectDuplicateIdentifiers,
  timestampSchema,
  uuidSchema,
} from './fields';
import { collectionSizeLimits } from './limits';
import { saleTypeSchema, soldGoodsFields } from './sales';

export const saleDraftStatusSchema = z.enum(['draft', 'finalized']);
export type SaleDraftStatus = z.infer<typeof saleDraftStatusSchema>;

export const saleDraftLineSchema = record(() => soldGoodsFields);
export type SaleDraftLine = z.infer<typeof saleDraftLineSchema>;

export const saleDraftSchema = record(() => ({
  id: uuidSchema,
  storeId: linkedIdSchema,
  /** The finalized sale that this draft is to replace. */
  correctionSourceSaleId: linkedIdSchema,
  status: saleDraftStatusSchema,
  saleType: saleTypeSchema,
  customerId: uuidSchema.nullable(),
  dayKey: dayKeySchema,
  note: optionalTextSchema,
  subtotal: moneySchema,
  total: moneySchema,
  paidTotal: moneySchema,
  debtRemaining: moneySchema,
  lines: z.array(saleDraftLineSchema).max(collectionSizeLimits.saleLines),
  createdAt: timestampSchema,
  updatedAt: timestampSchema,
})).superRefine((draft, context) => {
  rejectDuplicateIdentifiers(context, draft.lines, (line) => line.id, ['lines']);
  if (draft.correctionSourceSaleId !== null && draft.saleType === 'return') {
    addSchemaIssue(context, 'saleDraft.returnCorrection', ['correctionSourceSaleId']);
  }
});
export type SaleDraft = z.infer<typeof saleDraftSchema>;

/** Drafts from before there were corrections lack the field. */
export function isCorrectionDraft({ correctionSourceSaleId }: SaleDraft): boolean {
  return Boolean(correctionSourceSaleId);
}

/** A draft that nobody has put anything into does not count as work in progress. */
export function isOpenSaleDraft({ status, lines, total, customerId, note }: SaleDraft): boolean {
  const isEmpty = lines.length === 0 && total === 0 && !customerId && !note?.trim();
  return status === 'draft' && !isEmpty;
}
