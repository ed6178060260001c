import { z } from 'zod';
import {
  nonBlankTextSchema,
  nonNegativeSafeIntegerSchema,
  payload,
  record,
  timestampSchema,
  uuidSchema,
} from '../records/fields';
import { changeRecordSchema } from './change-records';
import { commandTypeSchema, typedCommandPayloadSchema } from './command-payloads';

/** The shape of the local caches that this build expects; every pull request names it in the header. */
export const currentCacheShapeVersion = 7;
export const cacheShapeHeader = 'X-Quillet-Cache-Shape';

export const maxCommandsPerPush = 15;
export const maxPushBodyBytes = 1_900_000;

export const immutableHistoryRequiredCode = 'immutable-history-required';
export const immutableHistoryRequiredMessage =
  'Оформленную продажу нельзя редактировать. Аннулируйте исходную продажу и оформите новую — так сохранятся история, остатки и расчёты с клиентом.';

export const syncCursorAheadCode = 'sync-cursor-ahead';
export const syncSnapshotInvalidCode = 'sync-snapshot-invalid';
export const syncScopeChangedCode = 'sync-scope-changed';
export const syncGenerationChangedCode = 'sync-generation-changed';
export const syncDatabaseEpochChangedCode = 'sync-database-epoch-changed';
export const authSessionInvalidCode = 'auth-session-invalid';

export const syncCommandSchema = payload(() => ({
  commandId: uuidSchema,
  deviceId: uuidSchema,
  createdAt: timestampSchema,
  /**
   * The record's time when it was changed here: the server refuses a change of what has been changed since. It stores
   * the record's new `updatedAt` as it comes: the phone's next change already names it. A customer's photo has a way of
   * its own: it leaves that time as it is, and the `photoId` in a "customer.upsert" counts for nothing.
   */
  baseUpdatedAt: timestampSchema.nullable().default(null),
  payloadHash: nonBlankTextSchema.nullable().default(null),
})).and(typedCommandPayloadSchema);
export type SyncCommand = z.infer<typeof syncCommandSchema>;

/** A command travels as it is stored. */
export type PushCommand = SyncCommand;

export interface PushRequest {
  readonly commands: readonly PushCommand[];
}

/**
 * "conflict": somebody was faster, and over today's data the same may pass; "rejected": it never will; "duplicate": it
 * came again and was not applied twice.
 */
export const pushCommandStatusSchema = z.enum(['applied', 'rejected', 'duplicate', 'retryable', 'conflict']);
export type PushCommandStatus = z.infer<typeof pushCommandStatusSchema>;

export const pushCommandResultSchema = record(() => ({
  commandId: uuidSchema,
  status: pushCommandStatusSchema,
  /** "duplicate-sale" when the same cart has been sold already. Codes of other refusals are the server's own. */
  errorCode: nonBlankTextSchema.nullable(),
  /** Shown as it is, in Russian. For some sentences the app knows the remedy: `sync/queue/server-explanations.ts`. */
  errorMessage: nonBlankTextSchema.nullable(),
}));
export type PushCommandResult = z.infer<typeof pushCommandResultSchema>;

export const pushResponseSchema = record(() => ({
  results: z.array(pushCommandResultSchema),
  /**
   * Where the rows of these commands end, counted as in a pull. The one that follows at once must bring them: after it the
   * phone no longer shows its own.
   */
  latestCursor: nonNegativeSafeIntegerSchema,
}));
export type PushResponse = z.infer<typeof pushResponseSchema>;

export const serverCommandStateSchema = z.enum(['pending', 'applied', 'conflict', 'rejected']);
export type ServerCommandState = z.infer<typeof serverCommandStateSchema>;

/** What the server's journal says of one command. */
export const serverCommandStatusSchema = record(() => ({
  commandId: uuidSchema,
  deviceId: uuidSchema,
  type: commandTypeSchema,
  payloadHash: nonBlankTextSchema.nullable(),
  status: serverCommandStateSchema,
  errorCode: nonBlankTextSchema.nullable(),
  errorMessage: nonBlankTextSchema.nullable(),
}));
export type ServerCommandStatus = z.infer<typeof serverCommandStatusSchema>;

export const snapshotPhaseSchema = z.enum(['tables', 'catch-up']);
export type SnapshotPhase = z.infer<typeof snapshotPhaseSchema>;

export const pullResponseFields = {
  /** The rows of one command follow each other. */
  changes: z.array(changeRecordSchema),
  latestCursor: nonNegativeSafeIntegerSchema,
  hasMore: z.boolean().optional(),
  snapshotPhase: snapshotPhaseSchema.optional(),
  snapshotContinuation: z
    .string()
    .trim()
    .max(4_096)
    .regex(/^v1(\.[A-Za-z0-9_-]+){3}$/)
    .optional(),
  /** A new one only when other data have replaced the business's: phones then stop what they have not sent. */
  businessGeneration: uuidSchema.optional(),
  /** A new one only after a restore from a backup: phones then send again what they have sent in three weeks. */
  databaseEpoch: uuidSchema.optional(),
  legacyTimelineClosed: z.boolean().optional(),
  /** From page to page of one pull it never goes back. */
  serverTime: timestampSchema.optional(),
  cacheShapeVersion: nonNegativeSafeIntegerSchema.optional(),
};

export function checkGenerationPair(
  page: { readonly businessGeneration?: string | undefined; readonly databaseEpoch?: string | undefined },
  context: z.RefinementCtx,
): void {
  if ((page.businessGeneration === undefined) === (page.databaseEpoch === undefined)) return;
  context.addIssue({
    code: 'custom',
    message: 'Sync generation binding must include both generation fields.',
  });
}

export const pullResponseSchema = record(() => pullResponseFields).superRefine(checkGenerationPair);
export type PullResponse = z.infer<typeof pullResponseSchema>;
