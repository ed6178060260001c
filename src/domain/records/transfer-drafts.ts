import { z } from 'zod';
import { addSchemaIssue } from '../text/schema-issues';
import { userRoleSchema } from './app-settings';
import {
  linkedIdSchema,
  nonNegativeInt32Schema,
  optionalShortTextSchema,
  optionalTextSchema,
  positiveInt32Schema,
  record,
  rejectDuplicateIdentifiers,
  timestampSchema,
  trimmedText,
  uuidSchema,
} from './fields';
import { collectionSizeLimits, textLengthLimits } from './limits';

export const transferDraftStatusSchema = z.enum(['draft', 'completed', 'cancelled']);
export type TransferDraftStatus = z.infer<typeof transferDraftStatusSchema>;

/** Short: fewer pieces were found than planned; missing: none. */
export const transferDraftLineStatusSchema = z.enum(['planned', 'picked', 'short', 'missing']);
export type TransferDraftLineStatus = z.infer<typeof transferDraftLineStatusSchema>;

export const transferDraftLineSchema = record(() => ({
  id: uuidSchema,
  variantId: uuidSchema,
  fromLocationId: uuidSchema,
  toLocationId: uuidSchema,
  quantity: positiveInt32Schema,
  pickedQuantity: nonNegativeInt32Schema.default(0),
  status: transferDraftLineStatusSchema.default('planned'),
  note: optionalTextSchema,
})).superRefine((line, context) => {
  if (line.fromLocationId === line.toLocationId) {
    addSchemaIssue(context, 'transferDraft.sameLocation', ['toLocationId']);
  }
  if (line.pickedQuantity > line.quantity) {
    addSchemaIssue(context, 'transferDraft.pickedExceedsPlanned', ['pickedQuantity']);
  }
});
export type TransferDraftLine = z.infer<typeof transferDraftLineSchema>;

export const transferDraftSchema = record(() => ({
  id: uuidSchema,
  storeId: linkedIdSchema,
  status: transferDraftStatusSchema,
  title: trimmedText(textLengthLimits.name),
  note: optionalTextSchema,
  lines: z.array(transferDraftLineSchema).max(collectionSizeLimits.saleLines),
  createdAt: timestampSchema,
  updatedAt: timestampSchema,
  completedAt: timestampSchema.nullable().default(null),
  /** Shared by the stock movements that the execution made. */
  completedTransferGroupId: linkedIdSchema,
  completedByUserId: uuidSchema.nullish(),
  completedByMembershipId: uuidSchema.nullish(),
  completedByUsername: optionalShortTextSchema.optional(),
  completedByRole: userRoleSchema.nullish(),
  deletedAt: timestampSchema.nullable().default(null),
})).superRefine((draft, context) => {
  rejectDuplicateIdentifiers(context, draft.lines, (line) => line.id, ['lines']);
  const required = [draft.completedByUserId, draft.completedByUsername, draft.completedByRole];
  const hasCompleter = required.some(Boolean) || Boolean(draft.completedByMembershipId);
  if (hasCompleter && !required.every(Boolean)) {
    addSchemaIssue(context, 'transferDraft.incompleteCompleter', ['completedByUserId']);
  }
});
export type TransferDraft = z.infer<typeof transferDraftSchema>;
