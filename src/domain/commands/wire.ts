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
   * The record's time when it was changed here: the server refuses a change of what has been changed since. A customer's
   * photo has a way of its own: it leaves that time as it is, and the `photoId` in a "customer.upsert" counts for nothing.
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

export const pushCommandStatusSchema = z.enum(['applied', 'rejected', 'duplicate', 'retryable', 'conflict']);
export type PushCommandStatus = z.infer<typeof pushCommandStatusSchema>;

export const pushCommandResultSchema = record(() => ({
  commandId: uuidSchema,
  status: pushCommandStatusSchema,
  errorCode: nonBlankTextSchema.nullable(),
  errorMessage: nonBlankTextSchema.nullable(),
}));
export type PushCommandResult = z.infer<typeof pushCommandResultSchema>;

export const pushResponseSchema = record(() => ({
  results: z.array(pushCommandResultSchema),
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
  businessGeneration: uuidSchema.optional(),
  databaseEpoch: uuidSchema.optional(),
  legacyTimelineClosed: z.boolean().optional(),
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
