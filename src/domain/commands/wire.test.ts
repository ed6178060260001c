import { describe, expect, it } from 'vitest';
import { changeRecordSchema } from './change-records';
import { pullResponseSchema, pushCommandResultSchema, type SyncCommand, syncCommandSchema } from './wire';

const id = '11111111-1111-4111-8111-111111111111';

describe('command envelope', () => {
  const command = {
    commandId: id,
    deviceId: id,
    createdAt: 1,
    type: 'location.delete',
    payload: { locationId: ` ${id} `, deletedAt: 1, note: 'dropped' },
  };

  it('holds the payload as its type gives it', () => {
    expect(syncCommandSchema.parse(command)).toEqual({
      ...command,
      baseUpdatedAt: null,
      payloadHash: null,
      payload: { locationId: id, mapLevelIds: [], deletedAt: 1 },
    });
  });

  it('is refused as a whole when its payload fails', () => {
    expect(syncCommandSchema.safeParse({ ...command, payload: {} }).success).toBe(false);
  });

  it('ties the payload to the type for the compiler', () => {
    const locationOf = (sent: SyncCommand): string | null =>
      sent.type === 'location.delete' ? sent.payload.locationId : null;
    expect(locationOf(syncCommandSchema.parse(command))).toBe(id);
  });
});

describe('pull page', () => {
  const page = { changes: [], latestCursor: 0 };

  it.each([
    ['v1.a.b.c', true],
    [`v1.a.b.${'c'.repeat(4_089)}`, true],
    [`v1.a.b.${'c'.repeat(4_090)}`, false],
    ['v1.a.b', false],
    ['v1.a.b.', false],
    ['v2.a.b.c', false],
    ['v1.a=.b.c', false],
    ['v1.a+.b.c', false],
  ])('reads the continuation %.12s: %s', (snapshotContinuation, isAccepted) => {
    expect(pullResponseSchema.safeParse({ ...page, snapshotContinuation }).success).toBe(isAccepted);
  });

  it('names both parts of the generation or neither', () => {
    expect(pullResponseSchema.safeParse(page).success).toBe(true);
    expect(pullResponseSchema.safeParse({ ...page, businessGeneration: id, databaseEpoch: id }).success).toBe(
      true,
    );
    const { error } = pullResponseSchema.safeParse({ ...page, businessGeneration: id });
    expect(error?.issues).toMatchObject([
      { message: 'Sync generation binding must include both generation fields.', path: [] },
    ]);
  });
});

it('reads a deletion with or without an empty payload', () => {
  const change = { version: 0, table: 'sales', recordId: id, operation: 'delete', changedAt: 1 };
  expect(changeRecordSchema.parse(change)).toEqual(change);
  expect(changeRecordSchema.parse({ ...change, payload: null })).toEqual({ ...change, payload: null });
});

it('wants the error members of a push result, even when they are empty', () => {
  const result = { commandId: id, status: 'applied', errorMessage: null };
  expect(pushCommandResultSchema.safeParse(result).success).toBe(false);
  expect(pushCommandResultSchema.safeParse({ ...result, errorCode: null }).success).toBe(true);
});
