import type { SyncMutation } from '../domain/commands/sync-records';
import type { SyncCommand } from '../domain/commands/wire';
import { type AuthSession, authSessionSchema } from '../domain/records/session';
import { type Store, storeSchema } from '../domain/records/stores';
import { posDatabase } from './database';

/** A readable number as an id that the schemas take. */
export function testId(number: number): string {
  return `00000000-0000-4000-8000-${String(number).padStart(12, '0')}`;
}

export const testBusinessId = testId(1);
export const testStoreId = testId(2);
export const testDeviceId = testId(3);
/** 22 December 2026, 12:00 UTC. */
export const testNow = Date.UTC(2026, 11, 22, 12);

export function testSession(user: Partial<AuthSession['user']> = {}): AuthSession {
  return authSessionSchema.parse({
    id: 'session',
    token: 'token',
    refreshToken: 'refresh',
    user: {
      id: testId(4),
      username: 'dilnoza',
      membershipId: testId(5),
      businessId: testBusinessId,
      role: 'owner',
      ...user,
    },
    issuedAt: testNow,
    expiresAt: testNow + 3_600_000,
  });
}

export function testStore(fields: Partial<Store> = {}): Store {
  return storeSchema.parse({
    id: testStoreId,
    businessId: testBusinessId,
    name: 'Бета',
    status: 'active',
    sortOrder: 10,
    primaryStockLocationId: testId(6),
    createdAt: 1,
    updatedAt: 1,
    ...fields,
  });
}

export async function clearDevice(): Promise<void> {
  await Promise.all(posDatabase.tables.map((table) => table.clear()));
}

/** An owner signed in on a device that holds the data of the business and has one store. */
export async function signInOnDevice(session = testSession()): Promise<AuthSession> {
  await clearDevice();
  await storeSignIn(session);
  return session;
}

export async function storeSignIn(session: AuthSession): Promise<void> {
  await posDatabase.authSession.put(session);
  await posDatabase.syncState.put({
    id: 'sync',
    deviceId: testDeviceId,
    lastCursor: 5,
    lastSyncAt: testNow,
    status: 'idle',
    errorMessage: null,
    cacheShapeVersion: 7,
  });
  await posDatabase.localDataOwners.put({
    id: 'owner',
    userId: session.user.id,
    businessId: session.user.businessId ?? null,
    snapshotCursor: 5,
    updatedAt: testNow,
  });
  await posDatabase.stores.put(testStore());
}

/** A stored command in any state. Only what a test looks at needs to be real. */
export function storedMutation(
  { type = 'expense.delete', payload = { expenseId: testId(90) } }: { type?: string; payload?: object },
  fields: Partial<SyncMutation> & Pick<SyncMutation, 'id'>,
): SyncMutation {
  const createdAt = fields.createdAt ?? testNow;
  const command = {
    commandId: fields.id,
    deviceId: testDeviceId,
    createdAt,
    baseUpdatedAt: null,
    payloadHash: 'hash',
    type,
    payload,
  } as SyncCommand;
  return {
    command,
    userId: testId(4),
    businessId: testBusinessId,
    payloadHash: 'hash',
    status: 'queued',
    attemptCount: 0,
    lastErrorCode: null,
    lastErrorMessage: null,
    lastAttemptAt: null,
    nextRetryAt: null,
    ackedAt: null,
    confirmedAt: null,
    createdAt,
    updatedAt: createdAt,
    ...fields,
  };
}
