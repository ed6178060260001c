import { describe, expect, it } from 'vitest';
import { sampleId } from './sample-records';
import {
  formatStageRecordId,
  isSameJsonValue,
  syncSnapshotStageRecordSchema,
  syncStateSchema,
  visibilityIdentitySchema,
} from './sync-records';

it('sorts stage records by page, then chunk', () => {
  const ids = [
    [3, 12],
    [10, 0],
    [3, 2],
  ].map(([page = 0, chunk = 0]) => formatStageRecordId(sampleId(1), page, chunk));
  expect(ids[0]).toBe(`${sampleId(1)}:0000000003:000012`);
  expect(ids.toSorted()).toEqual([ids[2], ids[0], ids[1]]);
});

it.each([
  [0, false],
  [1, true],
  [2_000, true],
  [2_001, false],
])('a stage record with %i changes: %s', (length, isValid) => {
  const change = {
    version: 1,
    table: 'products',
    recordId: 'a',
    operation: 'delete',
    payload: null,
    changedAt: 1,
  };
  const stage = {
    id: formatStageRecordId(sampleId(1), 0, 0),
    snapshotId: sampleId(1),
    pageIndex: 0,
    chunkIndex: 0,
    changes: Array(length).fill(change),
  };
  expect(syncSnapshotStageRecordSchema.safeParse(stage).success).toBe(isValid);
});

it('takes a state without a cache shape for an outdated one', () => {
  const state = {
    id: 'sync',
    deviceId: sampleId(1),
    lastCursor: 5,
    lastSyncAt: null,
    status: 'idle',
    errorMessage: null,
  };
  expect(syncStateSchema.parse(state).cacheShapeVersion).toBe(0);
});

describe('visibility identity', () => {
  const access = {
    locationId: sampleId(5),
    canViewStock: true,
    canTransferFrom: true,
    canReceiveInto: false,
  };
  const identity = {
    role: 'seller',
    userId: sampleId(1),
    businessId: sampleId(2),
    membershipId: sampleId(3),
    assignedStoreId: sampleId(4),
    primaryStockLocationId: sampleId(5),
    activeStoreIds: [sampleId(4), sampleId(6)],
    locationAccess: [access],
  };
  const parsed = visibilityIdentitySchema.parse(identity);

  it('is the same for the same view, however it was put together', () => {
    const { locationAccess, ...rest } = identity;
    const fromRows = {
      locationAccess: locationAccess.map((row) => ({ updatedAt: 7, ...row })),
      updatedAt: 7,
    };
    expect(isSameJsonValue(parsed, visibilityIdentitySchema.parse({ ...fromRows, ...rest }))).toBe(true);
  });

  it('differs in the order of stores, and from a missing one', () => {
    const reordered = { ...identity, activeStoreIds: identity.activeStoreIds.toReversed() };
    expect(isSameJsonValue(parsed, visibilityIdentitySchema.parse(reordered))).toBe(false);
    expect(isSameJsonValue(parsed, null)).toBe(false);
    expect(isSameJsonValue(undefined, undefined)).toBe(false);
  });
});
