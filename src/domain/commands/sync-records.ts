import { z } from 'zod';
import { userRoleSchema } from '../records/app-settings';
import {
  nonBlankTextSchema,
  nonNegativeSafeIntegerSchema,
  record,
  signedMoneySchema,
  timestampSchema,
  trimmedText,
  uuidSchema,
} from '../records/fields';
import { changeOperationSchema, changeRecordSchema, syncedTableSchema } from './change-records';
import { syncCommandSchema } from './wire';

export const dayMs = 86_400_000;
/** How long settled mutations are kept, by the server's clock. */
export const mutationRetentionMs = 21 * dayMs;
export const snapshotStageChunkSize = 2_000;
export const snapshotStageStateId = 'snapshot';

// The identity is compared as a whole, so members that it does not name must not get into it.

export const locationAccessSchema = z.object({
  locationId: uuidSchema,
  canViewStock: z.boolean(),
  canTransferFrom: z.boolean(),
  canReceiveInto: z.boolean(),
});
export type LocationAccess = z.infer<typeof locationAccessSchema>;

export const selectedStoreSourceSchema = z.enum(['owner-selected', 'owner-default', 'unresolved']);
export type SelectedStoreSource = z.infer<typeof selectedStoreSourceSchema>;

const memberFields = { userId: uuidSchema, businessId: uuidSchema, membershipId: uuidSchema };
const visibleStockFields = {
  primaryStockLocationId: uuidSchema.nullable(),
  activeStoreIds: z.array(uuidSchema),
  locationAccess: z.array(locationAccessSchema),
};

/** For whom, and for which stores, the local data were loaded. */
export const visibilityIdentitySchema = z.discriminatedUnion('role', [
  z.object({
    role: z.literal('owner'),
    ...memberFields,
    selectedStoreId: uuidSchema.nullable(),
    selectedStoreSource: selectedStoreSourceSchema,
    ...visibleStockFields,
  }),
  z.object({
    role: z.literal('seller'),
    ...memberFields,
    assignedStoreId: uuidSchema.nullable(),
    ...visibleStockFields,
  }),
]);
export type VisibilityIdentity = z.infer<typeof visibilityIdentitySchema>;

/** Equal members in the same order; a missing value equals nothing. */
export function isSameJsonValue(left: unknown, right: unknown): boolean {
  if (left === null || left === undefined || right === null || right === undefined) return false;
  return JSON.stringify(left) === JSON.stringify(right);
}

export const syncStatusSchema = z.enum(['idle', 'syncing', 'offline', 'error']);
export type SyncStatus = z.infer<typeof syncStatusSchema>;

export const syncStateSchema = record(() => ({
  id: z.literal('sync'),
  deviceId: uuidSchema,
  /** The server's changes are applied up to here; at 0 a full snapshot is needed. */
  lastCursor: nonNegativeSafeIntegerSchema,
  lastSyncAt: timestampSchema.nullable(),
  status: syncStatusSchema,
  errorMessage: nonBlankTextSchema.nullable(),
  /** While offline: the server did answer, only not with what was asked for. */
  isServerReached: z.boolean().optional(),
  businessGeneration: uuidSchema.nullish(),
  databaseEpoch: uuidSchema.nullish(),
  visibilityIdentity: visibilityIdentitySchema.nullish(),
  /** The latest server time seen; it never goes back. */
  trustedServerTime: timestampSchema.nullish(),
  lastMutationMaintenanceServerTime: timestampSchema.nullish(),
  cacheShapeVersion: nonNegativeSafeIntegerSchema.default(0),
  /** The build that could not read some of the rows that came; they are missing here. */
  unreadRowsBuild: nonBlankTextSchema.nullish(),
}));
export type SyncState = z.infer<typeof syncStateSchema>;

export const mutationStatusSchema = z.enum([
  'queued',
  'pushing',
  /** The server has taken it, but its own rows have not arrived yet. */
  'acked_needs_pull',
  /** Nobody has taken or refused it: it goes out again by itself. */
  'retryable',
  /** These two wait for somebody's decision: the server has newer data, or does not want them at all. */
  'conflict',
  'rejected',
  /** Given up, or another has taken its place. */
  'superseded',
  /** Waits until its maker signs in again. */
  'auth_blocked',
  /** The server's rows are here. */
  'confirmed',
]);
export type MutationStatus = z.infer<typeof mutationStatusSchema>;

/** A queued command and how far its delivery has come. */
export const syncMutationSchema = record(() => ({
  /** The id of the command. */
  id: uuidSchema,
  command: syncCommandSchema,
  /** Null for commands from before accounts were recorded. */
  userId: uuidSchema.nullable(),
  businessId: uuidSchema.nullish(),
  /** What the change was made over, as it was then: it tells what was changed here from what others changed. */
  basis: z.unknown().optional(),
  /** By how much it changes what customers owe, which the command does not tell. */
  balances: z.array(localPendingChangeSchema).optional(),
  payloadHash: nonBlankTextSchema,
  status: mutationStatusSchema,
  attemptCount: nonNegativeSafeIntegerSchema,
  lastErrorCode: nonBlankTextSchema.nullable(),
  lastErrorMessage: nonBlankTextSchema.nullable(),
  /** Since when the server has not taken it. */
  firstFailedAt: timestampSchema.nullish(),
  lastAttemptAt: timestampSchema.nullable(),
  nextRetryAt: timestampSchema.nullable(),
  ackedAt: timestampSchema.nullable(),
  /** How far the server's changes went when it last answered: a pull that has come so far has brought its rows. */
  answeredCursor: nonNegativeSafeIntegerSchema.optional(),
  confirmedAt: timestampSchema.nullable(),
  /** The server lost the command when its data were restored, and needs it again. */
  restoreReplayRequired: z.boolean().optional(),
  /** The purchases and cargoes, by their names, that stand in their forms again: it was made over them, and follows them. */
  awaitedEdits: z.record(z.string(), z.string()).optional(),
  /** When the local data were refreshed in full after the server refused the command. */
  authoritativeRefreshAt: timestampSchema.nullish(),
  retentionAnchoredAtServerTime: timestampSchema.nullish(),
  createdAt: timestampSchema,
  updatedAt: timestampSchema,
}));
export type SyncMutation = z.infer<typeof syncMutationSchema>;

/** What a queued command does to one row, shown until the server's own row arrives. */
export const localPendingChangeSchema = record(() => ({
  /** Mutation id and change index, joined by a colon. */
  id: nonBlankTextSchema,
  mutationId: uuidSchema,
  table: syncedTableSchema,
  recordId: nonBlankTextSchema,
  operation: changeOperationSchema,
  payload: changeRecordSchema.unwrap().shape.payload,
  changeIndex: nonNegativeSafeIntegerSchema,
  createdAt: timestampSchema,
  /** By how much the command changes what a customer owes; his balance in the payload follows from it. */
  balanceChange: signedMoneySchema.optional(),
}));
export type LocalPendingChange = z.infer<typeof localPendingChangeSchema>;

/** One chunk of a page of the snapshot that is being downloaded. */
export const syncSnapshotStageRecordSchema = record(() => ({
  id: trimmedText(256),
  snapshotId: uuidSchema,
  pageIndex: nonNegativeSafeIntegerSchema,
  chunkIndex: nonNegativeSafeIntegerSchema,
  changes: z.array(changeRecordSchema).min(1).max(snapshotStageChunkSize),
}));
export type SyncSnapshotStageRecord = z.infer<typeof syncSnapshotStageRecordSchema>;

/** Padded, so that the ids sort in the order in which the chunks are applied. */
export function formatStageRecordId(snapshotId: string, pageIndex: number, chunkIndex: number): string {
  return `${snapshotId}:${String(pageIndex).padStart(10, '0')}:${String(chunkIndex).padStart(6, '0')}`;
}

export const snapshotStageModeSchema = z.enum(['pending', 'paged-snapshot', 'catch-up', 'legacy']);
export type SnapshotStageMode = z.infer<typeof snapshotStageModeSchema>;

export const syncSnapshotStageStateSchema = record(() => ({
  id: z.literal(snapshotStageStateId),
  snapshotId: uuidSchema,
  ...memberFields,
  role: userRoleSchema,
  mode: snapshotStageModeSchema,
  /** What to send for the next page. */
  continuation: trimmedText(4_096).nullable(),
  latestCursor: nonNegativeSafeIntegerSchema,
  pageCount: nonNegativeSafeIntegerSchema,
  changeCount: nonNegativeSafeIntegerSchema,
  businessGeneration: uuidSchema.nullish(),
  databaseEpoch: uuidSchema.nullish(),
  legacyTimelineClosed: z.boolean().nullish(),
  serverTime: timestampSchema.nullish(),
  cacheShapeVersion: nonNegativeSafeIntegerSchema.nullish(),
  updatedAt: timestampSchema,
}));
export type SyncSnapshotStageState = z.infer<typeof syncSnapshotStageStateSchema>;

// Queue rows of old databases, which an upgrade turns into mutations.

export const syncOutboxStatusSchema = z.enum(['pending', 'processing', 'failed']);
export type SyncOutboxStatus = z.infer<typeof syncOutboxStatusSchema>;

export const syncOutboxEntrySchema = record(() => ({
  id: uuidSchema,
  command: syncCommandSchema,
  status: syncOutboxStatusSchema,
  attemptCount: nonNegativeSafeIntegerSchema,
  lastError: nonBlankTextSchema.nullable(),
  createdAt: timestampSchema,
  updatedAt: timestampSchema,
}));
export type SyncOutboxEntry = z.infer<typeof syncOutboxEntrySchema>;

export const syncEntityStateSchema = z.enum(['pending', 'failed']);
export type SyncEntityState = z.infer<typeof syncEntityStateSchema>;

export const syncEntityStatusSchema = record(() => ({
  id: nonBlankTextSchema,
  state: syncEntityStateSchema,
  message: nonBlankTextSchema.nullable(),
  updatedAt: timestampSchema,
}));
export type SyncEntityStatus = z.infer<typeof syncEntityStatusSchema>;
